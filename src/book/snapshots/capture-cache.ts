// Pictures of live pages. The pages are laid out inside a canvas that nobody sees, and drawn into it as they are.

import { createStore } from 'zustand/vanilla'
import type { PagePosition } from '../../store/nav/position.ts'
import { arePartsLoading, partsLoaded } from '../../ui/first-need.tsx'
import type { PageCurlRenderer } from '../gpu/renderer.ts'
import { PictureCache, type PictureGeometry, type WantedPage } from './picture-cache.ts'

/** What the engine offers for it; not every engine does. */
interface ElementSurface extends CanvasRenderingContext2D {
  drawElementImage(element: Element, x: number, y: number): unknown
}
export interface CaptureSurface extends HTMLCanvasElement {
  layoutSubtree?: boolean
  requestPaint?(): void
}

export function canDrawElement(): boolean {
  return typeof CanvasRenderingContext2D === 'function' && 'drawElementImage' in CanvasRenderingContext2D.prototype
}

export interface CaptureState {
  readonly pages: readonly WantedPage[]
  /** Rises whenever other pages are mounted. */
  readonly generation: number
  readonly geometry: PictureGeometry | null
}

const CAPACITY = 4
const MOUNT_WAIT_MS = 700
export const FONT_WAIT_MS = 2000

export class PageCaptureCache extends PictureCache {
  /** The pages that the hidden canvas shows. */
  readonly mounts = createStore<CaptureState>(() => ({ pages: [], generation: 0, geometry: null }))
  private canvas: CaptureSurface | null = null
  private committed = 0
  private readonly attached = new Signal()
  private readonly mounted = new Signal()
  private readonly painted = new Signal()

  constructor(gl: PageCurlRenderer, identity: (position: PagePosition) => string) {
    super(gl, identity, CAPACITY)
  }

  override setGeometry(geometry: PictureGeometry): void {
    super.setGeometry(geometry)
    this.mounts.setState({ geometry: this.geometry })
  }

  attach(canvas: CaptureSurface | null): void {
    this.canvas?.removeEventListener('paint', this.painted.give)
    this.canvas = canvas
    canvas?.addEventListener('paint', this.painted.give)
    if (canvas) this.attached.give()
  }

  /** The canvas has the pages of this generation in it. */
  mountedCommitted(generation: number): void {
    this.committed = generation
    this.mounted.give()
  }

  protected override async render(pages: readonly WantedPage[]): Promise<void> {
    const { geometry } = this
    if (!geometry || this.gl.isLost) return this.skip(geometry ? 'context lost' : 'no geometry')
    if (!this.canvas) await this.attached.within(MOUNT_WAIT_MS)
    await within(FONT_WAIT_MS, document.fonts.ready)
    try {
      const generation = this.mounts.getState().generation + 1
      this.mounts.setState({ pages, generation })
      while (this.committed < generation)
        if (!(await this.mounted.within(MOUNT_WAIT_MS))) return this.skip('page not mounted')
      if (arePartsLoading()) {
        if (!(await within(FONT_WAIT_MS, partsLoaded()))) return this.skip('page not mounted')
        this.canvas?.requestPaint?.()
      }
      if (!(await this.painted.within(MOUNT_WAIT_MS))) return this.skip('the capture canvas did not paint')
      // A page may ask for letters that no page before it had.
      if (document.fonts.status === 'loading') {
        await within(FONT_WAIT_MS, document.fonts.ready)
        await this.paintAgain()
      }
      for (const page of pages) {
        // Laying out the page was one piece of work, sending its picture to the GPU is the next.
        await new Promise((done) => setTimeout(done))
        if (!this.isWanted(geometry)) return
        const canvas = await this.drawPage(page)
        // What was painted may be a page that was still without its paper.
        const again = () => this.paintAgain().then(() => this.drawPage(page))
        if (canvas && !(await this.keep(page, canvas, geometry, again))) return
      }
    } finally {
      this.mounts.setState(({ generation }) => ({ pages: [], generation: generation + 1 }))
    }
  }

  private async paintAgain(): Promise<void> {
    const painted = this.painted.within(MOUNT_WAIT_MS)
    this.canvas?.requestPaint?.()
    await painted
  }

  private async drawPage({ key }: WantedPage): Promise<HTMLCanvasElement | null> {
    for (let tries = 1; ; tries++) {
      const { canvas } = this
      const element = [...(canvas?.children ?? [])].find((child) => child.getAttribute('data-snap-key') === key)
      const surface = canvas?.getContext('2d') as ElementSurface | null | undefined
      if (!canvas || !surface || !element) {
        this.skip('page not mounted')
        return null
      }
      surface.reset()
      try {
        surface.drawElementImage(element, 0, 0)
        return canvas
      } catch (error) {
        if (!(error instanceof DOMException && error.name === 'InvalidStateError')) throw error
        // On a busy machine the paint that came may be one from before the page was there. Nothing is broken then.
        if (tries === 3) {
          this.skip('page not painted')
          return null
        }
      }
      await this.paintAgain()
    }
  }
}

/** Something that happens again and again, and can be waited for. */
class Signal {
  private waiting: (() => void)[] = []

  readonly give = (): void => {
    for (const done of this.waiting.splice(0)) done()
  }

  /** Whether it has come within the time. */
  within(ms: number): Promise<boolean> {
    return within(ms, new Promise<void>((done) => this.waiting.push(done)))
  }
}

/** Whether the promise has settled within the time. */
export function within(ms: number, promise: Promise<unknown>): Promise<boolean> {
  return new Promise((done) => {
    const timer = setTimeout(() => done(false), ms)
    const end = () => {
      clearTimeout(timer)
      done(true)
    }
    promise.then(end, end)
  })
}
