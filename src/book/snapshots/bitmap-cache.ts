// Pictures of pages that are written out with their fonts and drawn from that. Slower than picturing live pages, but it works in
// every engine and for pages that lie anywhere.

import type { Rect } from '../../core/base/rect.ts'
import { renderPagePicture, type PictureSteps } from '../../paper/picture/page-picture.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import type { PageCurlRenderer } from '../gpu/renderer.ts'
import { FONT_WAIT_MS, within } from './capture-cache.ts'
import { PictureCache, sizeTag, type Pictured, type PictureGeometry, type WantedPage } from './picture-cache.ts'

/** Finds or mounts the pages to be pictured. Paths and drawings are in units of the page. */
export interface RasterHost<Page = PagePosition> {
  /** The page that is in the window already. */
  element(position: Page): HTMLElement | null
  /** Lays pages out where nobody sees them; those that did not come in time are missing. */
  mount(pages: readonly WantedPage<Page>[]): Promise<ReadonlyMap<string, HTMLElement>>
  unmount(): void
  probe?(position: Page, pixelWidth: number, pixelHeight: number): readonly Rect[]
  /** Only this part of the page is painted. */
  clip?(position: Page): string | null
  /** SVG drawn over the page. */
  decorate?(position: Page): string
}

/** Bytes of pictures that wait for a former size of the window. */
const PARKED_BYTES = 24_000_000

export class PageBitmapCache<Page extends Pictured = PagePosition> extends PictureCache<Page> {
  /** How long the last picture took, by steps, and what travelled along. */
  lastSteps: PictureSteps = {}
  private readonly host: RasterHost<Page>
  private readonly canvas = document.createElement('canvas')
  private readonly clearCanvas = document.createElement('canvas')

  constructor(gl: PageCurlRenderer, identity: (position: Page) => string, host: RasterHost<Page>, capacity = 3) {
    super(gl, identity, capacity)
    this.host = host
  }

  /** A window that gets its former size back finds its latest pictures again. */
  protected override leaveGeometry(before: PictureGeometry | null): void {
    const now = sizeTag(this.geometry!)
    const former = before && sizeTag(before)
    let room = PARKED_BYTES
    this.keepOnly((key, { bytes }) => {
      if (key.endsWith(now)) return true
      if (!former || !key.endsWith(former) || bytes > room) return false
      room -= bytes
      return true
    })
  }

  protected override probeLines(position: Page, width: number, height: number): readonly Rect[] {
    return this.host.probe?.(position, width, height) ?? super.probeLines(position, width, height)
  }

  protected override async render(pages: readonly WantedPage<Page>[]): Promise<void> {
    const { geometry, host } = this
    if (!geometry || this.gl.isLost) return this.skip(geometry ? 'context lost' : 'no geometry')
    await within(FONT_WAIT_MS, document.fonts.ready)
    const missing = pages.filter(({ position }) => !host.element(position))
    try {
      const mounted = missing.length > 0 ? await host.mount(missing) : new Map<string, HTMLElement>()
      if (missing.length > 0) await within(FONT_WAIT_MS, document.fonts.ready)
      for (const page of pages) {
        if (!this.isWanted(geometry)) return
        const element = host.element(page.position) ?? mounted.get(page.key)
        if (!element) this.skip('page not mounted')
        else if (!(await this.draw(page, element, geometry))) return
      }
    } finally {
      if (missing.length > 0) host.unmount()
    }
  }

  private async draw(page: WantedPage<Page>, element: HTMLElement, geometry: PictureGeometry): Promise<boolean> {
    const { position } = page
    const clip = this.host.clip?.(position) ?? null
    this.lastSteps = {}
    const picture = await renderPagePicture(element, geometry, {
      canvas: clip ? this.clearCanvas : this.canvas,
      extra: this.host.decorate?.(position) ?? '',
      clip,
      steps: this.lastSteps,
    })
    if (picture.ok) return this.keep(page, picture.canvas, geometry)
    this.fail(picture.error)
    return false
  }
}
