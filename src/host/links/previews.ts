// Previews of the links in a planner: title, site, picture and icon of the page behind each.
import { mkdir, readFile } from 'node:fs/promises'
import { existsSync } from 'node:fs'
import { dirname } from 'node:path'
import type { LinkPreview } from '../../bridge/contract.ts'
import { iconKeyOf, imageKeyOf, normaliseDayLink, parseLinkMeta, sniffCharset } from '../../core/links/links.ts'
import { atomicWriteNow } from '../data/write.ts'
import type { Host } from '../services/host.ts'
import { type Fetched, fetchPublic, type Network } from './public-fetch.ts'

export const linkPreviewLimits = { timeoutMs: 5000, pageBytes: 1_048_576, imageBytes: 4_194_304, imageWidth: 600 }
const iconWidth = 64

export class LinkPreviewService {
  readonly #host: Host
  readonly #network: Network | undefined
  /** One request for an address that several cards show. */
  readonly #running = new Map<string, Promise<LinkPreview | null>>()

  constructor(host: Host, network?: Network) {
    this.#host = host
    this.#network = network
  }

  async preview(text: string): Promise<LinkPreview | null> {
    const address = normaliseDayLink(text)
    if (address === null || this.#host.snapshots) return null
    const running = this.#running.get(address) ?? this.#fetch(address).finally(() => this.#running.delete(address))
    this.#running.set(address, running)
    return running
  }

  /** A cached picture as a data address. */
  async image(id: string): Promise<string | null> {
    try {
      const bytes = await readFile(this.#host.folder.cachedPicture(id))
      return `data:image/jpeg;base64,${bytes.toString('base64')}`
    } catch {
      return null
    }
  }

  async #fetch(address: string): Promise<LinkPreview | null> {
    const { timeoutMs, pageBytes, imageWidth } = linkPreviewLimits
    const accept = 'text/html,application/xhtml+xml'
    const page = await fetchPublic(address, { timeoutMs, mostBytes: pageBytes, accept, network: this.#network })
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

  /** Fetches a picture unless it is there; it is decoded away from the host, and only what comes back is kept. */
  async #keepPicture(address: string, id: string, width: number): Promise<string | null> {
    const path = this.#host.folder.cachedPicture(id)
    if (existsSync(path)) return id
    const picture = await fetchPublic(address, {
      timeoutMs: linkPreviewLimits.timeoutMs,
      mostBytes: linkPreviewLimits.imageBytes,
      whole: true,
      accept: 'image/*',
      network: this.#network,
    })
    try {
      const small = picture && (await this.#host.desktop.shrinkPicture(picture.bytes, width))
      if (!small) return null
      await mkdir(dirname(path), { recursive: true })
      await atomicWriteNow(path, small)
      return id
    } catch (error) {
      console.warn(`[links] a preview picture was not kept: ${String(error)}`)
      return null
    }
  }
}

function decodePage({ type, bytes }: Fetched): string {
  const named = /charset\s*=\s*"?([\w-]+)/.exec(type)?.[1] ?? sniffCharset(bytes.toString('latin1'))
  try {
    return new TextDecoder(named ?? 'utf-8').decode(bytes)
  } catch {
    return bytes.toString('utf8')
  }
}

export function servePreviews(host: Host): void {
  const service = new LinkPreviewService(host)
  host.bridge.serve({
    'links.preview': (_, address) => service.preview(address),
    'links.image': (_, id) => service.image(id),
  })
}
