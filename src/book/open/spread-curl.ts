// The curl of the open book: a canvas over it, on which a leaf is drawn from the pictures of its pages.

import { paletteColour } from '../../core/page/colours.ts'
import { type BookPage, isBoard, pagesOfTurn, type TurnPages } from '../../core/page-plan/book-layout.ts'
import { isHandwriting } from '../../paper/ink/session-store.ts'
import { hasPadSelection, padSelectionStore } from '../../paper/pads/selection.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { editStore } from '../../ui/state/editing.ts'
import { hasNoteSelection, noteSelectionStore } from '../../ui/state/selected-note.ts'
import { PageCurlController } from '../curl/controller.ts'
import type { CurlSpreadGeometry } from '../curl/spread-leaf.ts'
import type { CurlHost, LeafPictures } from '../curl/types.ts'
import { PageCurlRenderer } from '../gpu/renderer.ts'
import type { CurlTexture } from '../gpu/textures.ts'
import { PageBitmapCache } from '../snapshots/bitmap-cache.ts'
import { keepCurl } from '../turn/curl-upkeep.ts'
import { curlIsSwitchedOff, windowClock } from '../turn/paper-curl.ts'
import { Prewarm, PREWARM_MS } from '../turn/prewarm.ts'
import { bookRaster, pictureIdentity } from './book-pictures.ts'
import type { TurnDirector } from './turn-director.ts'

/** The open pages and those of the spreads before and behind them. */
const KEPT_PICTURES = 6
const BOARD_STIFFNESS = 2.4
/** The desktop has no flat leaf to fall back on. */
const DESK_WAIT_MS = 1500
/** The pages around a new spread are laid out by then. */
const TURNED_MS = 180

export class SpreadCurl {
  readonly controller: PageCurlController<CurlTexture>
  readonly snapshots: PageBitmapCache<BookPage>
  readonly renderer: PageCurlRenderer
  private readonly canvas: HTMLCanvasElement
  private readonly director: TurnDirector
  readonly prewarm: Prewarm<BookPage>
  private readonly offs: (() => void)[]
  private laidOut = false

  /** Null where leaves have to turn flat. */
  static create(canvas: HTMLCanvasElement, director: TurnDirector, pointerDown: () => boolean): SpreadCurl | null {
    const renderer = curlIsSwitchedOff() ? null : PageCurlRenderer.create(canvas, { alpha: true })
    return renderer && new SpreadCurl(canvas, renderer, director, pointerDown)
  }

  private constructor(
    canvas: HTMLCanvasElement,
    renderer: PageCurlRenderer,
    director: TurnDirector,
    pointerDown: () => boolean,
  ) {
    this.canvas = canvas
    this.renderer = renderer
    this.director = director
    renderer.warmSpread()
    const identity = (page: BookPage) => pictureIdentity(director, page)
    this.snapshots = new PageBitmapCache(renderer, identity, bookRaster(director), KEPT_PICTURES)
    this.controller = new PageCurlController(this.host(pointerDown))
    this.prewarm = new Prewarm(
      this.snapshots,
      () => this.mayPrewarm(),
      () => this.nextPages(),
    )
    const edited = () => this.prewarm.schedule(PREWARM_MS.edited)
    this.offs = [keepCurl(this, edited), padSelectionStore.subscribe(edited), noteSelectionStore.subscribe(edited)]
  }

  takesTurns(): boolean {
    return this.laidOut && !this.snapshots.broken && !document.hidden && this.renderer.spreadReady
  }

  /** Whether the pictures for a turn either way are at hand. */
  get isWarm(): boolean {
    return this.nextPages().every((page) => this.snapshots.has(page))
  }

  layout(geometry: CurlSpreadGeometry, pixelRatio: number): void {
    const { canvas } = this
    const pixels = (length: number) => Math.max(1, Math.round(length * pixelRatio))
    const { overlaySize, rectoRect } = geometry
    this.controller.layoutSpread(geometry)
    if (canvas.width !== pixels(overlaySize.width)) canvas.width = pixels(overlaySize.width)
    if (canvas.height !== pixels(overlaySize.height)) canvas.height = pixels(overlaySize.height)
    this.snapshots.setGeometry({
      ...rectoRect,
      pixelWidth: pixels(rectoRect.width),
      pixelHeight: pixels(rectoRect.height),
    })
    this.laidOut = true
    this.prewarm.schedule(PREWARM_MS.started)
  }

  /** The book has been drawn with other pages. */
  pageShown(): void {
    this.controller.pageShown()
    this.prewarm.schedule(PREWARM_MS.moved)
  }

  dispose(): void {
    this.controller.reset()
    this.prewarm.stop()
    for (const off of this.offs) off()
    this.snapshots.dispose()
    this.renderer.dispose()
  }

  private host(pointerDown: () => boolean): CurlHost<CurlTexture> {
    const { director, canvas } = this
    return {
      ...windowClock,
      pointerDown,
      snapshot: (delta) => {
        const pages = director.curlTakes(delta)
        return pages && this.picturesOf(pages)
      },
      missWait: () => (director.stage?.host ? DESK_WAIT_MS : undefined),
      willTurn: () => director.willTurn(),
      lift: (direction) => director.curlLift(direction),
      commit: (delta) => director.curlCommit(delta, this.controller.isActive),
      drawLeaf: (leaf, pictures) => {
        const { front, back, revealed } = pictures
        this.snapshots.pin([front, back, revealed ?? front])
        if (this.renderer.drawSpread(leaf, pictures, canvas)) director.curlFrame(leaf)
      },
      setVisible: (shown) => {
        canvas.style.visibility = shown ? 'visible' : 'hidden'
        if (shown) return
        this.snapshots.pin([])
        director.curlFrame(null)
      },
      idle: () => {
        director.curlIdle()
        this.prewarm.schedule(TURNED_MS)
      },
    }
  }

  picturesOf(pages: TurnPages): LeafPictures<CurlTexture> | Promise<LeafPictures<CurlTexture> | null> {
    const board = isBoard(pages.front.leaf)
    const rim = board ? unitRgb(paletteColour(this.director.place.now.planner?.cover ?? 0).accent) : null
    const whole = (found: readonly (CurlTexture | null)[]): LeafPictures<CurlTexture> | null => {
      const [front, back, revealed = null] = found
      if (!front || !back || found.includes(null)) return null
      return { front, back, revealed, stiffness: board ? BOARD_STIFFNESS : 1, rim }
    }
    const wanted = pagesOfTurn(pages)
    return whole(wanted.map((page) => this.snapshots.get(page))) ?? this.snapshots.capture(wanted).then(whole)
  }

  private nextPages(): BookPage[] {
    return [1, -1].flatMap((dir) => {
      const pages = this.director.pagesOf(dir)
      return pages ? pagesOfTurn(pages) : []
    })
  }

  private mayPrewarm(): boolean {
    const atWork = editStore.getState().key !== null || isHandwriting() || hasPadSelection() || hasNoteSelection()
    return !atWork && !this.director.busy() && !prefersReducedMotion() && this.takesTurns()
  }
}

function unitRgb(hex: string): readonly [number, number, number] {
  const channel = (at: number) => Number.parseInt(hex.slice(at, at + 2), 16) / 255
  return [channel(1), channel(3), channel(5)]
}
