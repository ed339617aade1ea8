// Page pictures on the GPU, a few of them, by what the pages show. How a page becomes a picture is left to those who build on
// this; here they are asked for one after the other, kept, judged and let go.

import type { Rect } from '../../core/base/rect.ts'
import { blankProbeRects, pixelProbe } from '../../paper/picture/probe.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { nowMs } from '../../ui/input/motion.ts'
import type { PageCurlRenderer } from '../gpu/renderer.ts'
import type { CurlTexture } from '../gpu/textures.ts'

/** Where a page lies in the window, and the size of its picture in device pixels. */
export interface PictureGeometry extends Rect {
  readonly pixelWidth: number
  readonly pixelHeight: number
}

/** A position of the window, or whatever else names a page to its owner. */
export type Pictured = Pick<PagePosition, 'kind'>

export interface WantedPage<Page = PagePosition> {
  readonly key: string
  readonly position: Page
}

/** One failure may be a hiccup of a busy machine. */
const FIRST_BACKOFF_MS = 1000
const BACKOFF_MS = 20_000
const LONGEST_BACKOFF_MS = 600_000

/** How long to wait after so many failures in a row. */
const backoffMs = (failures: number): number =>
  failures === 1 ? FIRST_BACKOFF_MS : Math.min(LONGEST_BACKOFF_MS, BACKOFF_MS * 2 ** (failures - 2))

export abstract class PictureCache<Page extends Pictured = PagePosition> {
  captures = 0
  lastError = ''
  protected readonly gl: PageCurlRenderer
  protected geometry: PictureGeometry | null = null
  protected disposed = false
  private isMoving = false
  private readonly identity: (position: Page) => string
  private readonly capacity: number
  /** The least recently used first. */
  private readonly kept = new Map<string, CurlTexture>()
  /** Those on the screen now; they are only let go when they leave it. */
  private pinned: ReadonlySet<CurlTexture> = new Set()
  private readonly retired = new Set<CurlTexture>()
  private queue: Promise<unknown> = Promise.resolve()
  private failures = 0
  private brokenUntil = 0

  constructor(gl: PageCurlRenderer, identity: (position: Page) => string, capacity: number) {
    this.gl = gl
    this.identity = identity
    this.capacity = capacity
  }

  /** Pictures of these pages. A page that gives none is left out. */
  protected abstract render(pages: readonly WantedPage<Page>[]): Promise<void>

  /** After a failure pages turn without pictures for a while. */
  get broken(): boolean {
    return nowMs() < this.brokenUntil
  }

  /** The page lies elsewhere already, of which `setGeometry` tells soon: what is pictured meanwhile fits neither place. */
  awaitGeometry(): void {
    this.isMoving = true
  }

  /** A page in another place or size has other pictures, and is tried again at once. */
  setGeometry(geometry: PictureGeometry): void {
    this.isMoving = false
    const before = this.geometry
    if (before && sameGeometry(before, geometry)) return
    this.geometry = geometry
    this.brokenUntil = 0
    this.leaveGeometry(before)
  }

  /** Whether a picture that was begun for this geometry is still wanted. */
  protected isWanted(geometry: PictureGeometry): boolean {
    return !this.disposed && !this.gl.isLost && !this.isMoving && this.geometry === geometry
  }

  /** Where a picture of the page cannot be all of one colour. */
  protected probeLines({ kind }: Page, width: number, height: number): readonly Rect[] {
    return blankProbeRects(kind, width, height)
  }

  protected leaveGeometry(_before: PictureGeometry | null): void {
    this.clear()
  }

  key(position: Page): string | null {
    return this.geometry && this.identity(position) + sizeTag(this.geometry)
  }

  /** The memory of the pictures. */
  get bytes(): number {
    return [...this.kept.values()].reduce((sum, { bytes }) => sum + bytes, 0)
  }

  /** Lets go of all pictures but those that are to stay, asked from the latest used one on. */
  protected keepOnly(stays: (key: string, texture: CurlTexture) => boolean): void {
    for (const [key, texture] of [...this.kept].toReversed())
      if (!stays(key, texture)) {
        this.kept.delete(key)
        this.letGo(texture)
      }
  }

  has(position: Page): boolean {
    const key = this.key(position)
    return key !== null && this.kept.has(key)
  }

  get(position: Page): CurlTexture | null {
    const key = this.key(position)
    const found = key === null ? undefined : this.kept.get(key)
    if (!found) return null
    this.kept.delete(key!)
    this.kept.set(key!, found)
    return found
  }

  pin(textures: readonly CurlTexture[]): void {
    this.pinned = new Set(textures)
    for (const texture of this.retired) if (!this.pinned.has(texture)) this.letGo(texture)
  }

  /** One picture for each position, or null. Pages are pictured in the order in which they were asked for. */
  capture(positions: readonly Page[]): Promise<(CurlTexture | null)[]> {
    const run = async () => {
      const missing = new Map<string, WantedPage<Page>>()
      for (const position of positions) {
        const key = this.key(position)
        if (key !== null && !this.kept.has(key)) missing.set(key, { key, position })
      }
      if (missing.size > 0 && !this.broken && !this.disposed && !this.isMoving)
        await this.renderTimed([...missing.values()])
      return positions.map((position) => this.get(position))
    }
    const answer = this.queue.then(run)
    this.queue = answer
    return answer
  }

  private async renderTimed(pages: readonly WantedPage<Page>[]): Promise<void> {
    const [start, before] = [performance.now(), this.captures]
    try {
      await this.render(pages)
    } catch (error) {
      console.warn('[curl] page capture failed:', error)
      this.fail(String(error))
    }
    const detail = { pages: pages.length, ok: this.captures - before === pages.length }
    performance.measure('curl:capture', { start, detail })
  }

  clear(): void {
    this.keepOnly(() => false)
  }

  dispose(): void {
    this.disposed = true
    this.pinned = new Set()
    this.clear()
    for (const texture of this.retired) this.letGo(texture)
  }

  /**
   * Sends a picture to the GPU and keeps it when it is one; `again` may give a second one when it is none. False when the pages after
   * it need not be tried.
   */
  protected async keep(
    page: WantedPage<Page>,
    source: TexImageSource,
    geometry: PictureGeometry,
    again?: () => Promise<TexImageSource | null>,
  ): Promise<boolean> {
    if (!this.isWanted(geometry)) return false
    const { key, position } = page
    const { pixelWidth, pixelHeight } = geometry
    const texture = this.gl.upload(source, pixelWidth, pixelHeight)
    if (!texture) {
      this.lastError = `texture upload failed (GL ${this.gl.lastUploadError})`
      return true
    }
    const lines = this.probeLines(position, pixelWidth, pixelHeight)
    const verdict = pixelProbe(await this.gl.probeRects(texture, lines))
    if (verdict !== 'page' || !this.isWanted(geometry)) {
      this.gl.release(texture)
      const second = this.isWanted(geometry) && (await again?.())
      if (second) return this.keep(page, second, geometry)
      if (this.isWanted(geometry)) {
        console.warn(`[curl] a page came back ${verdict}: pages turn flat for a while`)
        this.fail(`capture came back ${verdict}`)
      }
      return false
    }
    this.captures++
    this.failures = 0
    this.store(key, texture)
    return true
  }

  /** Without pictures of these pages they turn flat; the next ones are tried at once. */
  protected skip(reason: string): void {
    this.lastError = reason
  }

  protected fail(reason: string): void {
    this.lastError = reason
    this.failures++
    this.brokenUntil = nowMs() + backoffMs(this.failures)
  }

  private store(key: string, texture: CurlTexture): void {
    const before = this.kept.get(key)
    if (before) this.letGo(before)
    this.kept.delete(key)
    this.kept.set(key, texture)
    // Pictures of another size wait for it to come back.
    const tag = sizeTag(this.geometry!)
    let count = [...this.kept.keys()].filter((each) => each.endsWith(tag)).length
    for (const [old, unused] of this.kept) {
      if (count <= this.capacity) break
      if (old === key || !old.endsWith(tag) || this.pinned.has(unused)) continue
      count--
      this.kept.delete(old)
      this.letGo(unused)
    }
  }

  private letGo(texture: CurlTexture): void {
    if (this.pinned.has(texture)) this.retired.add(texture)
    else {
      this.retired.delete(texture)
      this.gl.release(texture)
    }
  }
}

export const sizeTag = ({ pixelWidth, pixelHeight }: PictureGeometry): string => `|${pixelWidth}x${pixelHeight}`

function sameGeometry(a: PictureGeometry, b: PictureGeometry): boolean {
  return (['x', 'y', 'width', 'height', 'pixelWidth', 'pixelHeight'] as const).every((name) => a[name] === b[name])
}
