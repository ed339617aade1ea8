// Previews of the links in a planner: title, site, picture and icon of the page behind each.
import type { LinkPreview } from '../../bridge/contract.ts'
import {
  iconKeyOf,
  imageKeyOf,
  LINK_PREVIEW_LIMITS,
  normaliseDayLink,
  parseLinkMeta,
  sniffCharset,
} from '../../core/links/links.ts'
import { type Fetched, fetchPublic, type Web } from './public-fetch.ts'

const iconWidth = 64
const idForm = /^[0-9a-f]{32}$/

/** Where a host keeps the pictures of previews, each under an id of 32 hex digits. */
export interface PictureCache {
  has(id: string): Promise<boolean>
  /** As a data address; null when it is not there. */
  read(id: string): Promise<string | null>
  /** Keeps the picture at most so wide; false when it is none. */
  keep(id: string, picture: Fetched, width: number): Promise<boolean>
}

export class LinkPreviewService {
  readonly #web: Web
  readonly #cache: PictureCache
  /** One request for an address that several cards show. */
  readonly #running = new Map<string, Promise<LinkPreview | null>>()

  constructor(web: Web, cache: PictureCache) {
    this.#web = web
    this.#cache = cache
  }

  async preview(text: string): Promise<LinkPreview | null> {
    const address = normaliseDayLink(text)
    if (address === null) return null
    const running = this.#running.get(address) ?? this.#fetch(address).finally(() => this.#running.delete(address))
    this.#running.set(address, running)
    return running
  }

  /** A cached picture as a data address. */
  async image(id: string): Promise<string | null> {
    return idForm.test(id) ? this.#cache.read(id) : null
  }

  async #fetch(address: string): Promise<LinkPreview | null> {
    const { timeoutMs, pageBytes, imageWidth } = LINK_PREVIEW_LIMITS
    const accept = 'text/html,application/xhtml+xml;q=0.9,*/*;q=0.5'
    const page = await fetchPublic(this.#web, address, { timeoutMs, mostBytes: pageBytes, accept })
    if (!page || !/^(text\/html|application\/xhtml\+xml)/.test(page.type)) return null
    const { title, site, image, icon } = parseLinkMeta(decodePage(page), page.address)
    const [imageId, iconId] = await Promise.all([
      image && this.#keepPicture(image, imageKeyOf(image), imageWidth),
      icon && this.#keepPicture(icon, iconKeyOf(new URL(page.address).hostname), iconWidth),
    ])
    return {
      ...(title ? { title } : {}),
      ...(site ? { site } : {}),
      ...(imageId ? { image: imageId } : {}),
      ...(iconId ? { icon: iconId } : {}),
    }
  }

  async #keepPicture(address: string, id: string, width: number): Promise<string | null> {
    if (await this.#cache.has(id)) return id
    const { timeoutMs, imageBytes } = LINK_PREVIEW_LIMITS
    const picture = await fetchPublic(this.#web, address, {
      timeoutMs,
      mostBytes: imageBytes,
      whole: true,
      accept: 'image/*',
    })
    try {
      return picture && (await this.#cache.keep(id, picture, width)) ? id : null
    } catch (error) {
      console.warn(`[links] a preview picture was not kept: ${String(error)}`)
      return null
    }
  }
}

function decodePage({ type, bytes }: Fetched): string {
  const start = String.fromCharCode(...bytes.subarray(0, 4096))
  const named = /charset\s*=\s*"?([\w-]+)/.exec(type)?.[1] ?? sniffCharset(start)
  try {
    return new TextDecoder(named ?? 'utf-8').decode(bytes)
  } catch {
    return new TextDecoder().decode(bytes)
  }
}
