// The windows that stand beside the planner's and move with it: its rings and its palette.
import { isBuilt } from '../../bridge/built-views.ts'
import type { Edge, RingsLayout } from '../../bridge/contract.ts'
import {
  EDGE_HANDLE,
  isSideEdge,
  oppositeSide,
  paletteBesidePage,
  paletteHandleRect,
  type PaletteSide,
  overflowOn,
  placePaletteBeside,
} from '../../core/page/palette-edge.ts'
import type { Rect, Size } from '../../core/page/rect.ts'
import { ringStripWidths } from '../../core/page/rings.ts'
import { fitPage } from '../../core/page/sizes.ts'
import { translate } from '../../core/texts/translate.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { clampFrameToArea, paperBox } from '../../core/window/page-frames.ts'
import { rectsOverlap, roundedRect } from '../../core/window/rects.ts'
import { cardRegion, ringsRegion } from '../../core/window/region.ts'
import {
  paperStrandsWanted,
  ringsFrame,
  ringsWanted,
  type RingsPlacement,
  sameRingsLayout,
} from '../../core/window/rings.ts'
import type { DesktopWindow, WindowOptions } from '../desktop/contract.ts'
import { isAppLocked, runWhenUnlocked } from '../lock/gate.ts'
import type { Paper } from './paper.ts'
import { logViewEvents, viewAddress } from './view-loader.ts'

type Move = { window: DesktopWindow; bounds: Rect }

/** Another window that keeps beside the page, such as the column of memo pads. */
export interface SideCompanion {
  follow(page: Rect): void
}

export interface Companions {
  /** Where they go with the planner's window at that frame. `live` while it moves: only their places change then. */
  movesFor(frame: Rect, live: boolean): Move[]
  pageRect(frame?: Rect): Rect
  hide(): void
  /** The view of the rings is there: it hears what it has missed. */
  ringsListen(): void
  /** The rings fade before the window glides. */
  fadeRings(): void
  setPaletteSize(size: Size, options: { edge?: Edge | undefined; shrunk?: boolean | undefined }): void
  holdPalette(hidden: boolean): void
  setPaletteFocusable(on: boolean): void
  setGalleryOpen(open: boolean): void
  attachSide(side: SideCompanion): void
  /** What the column has to keep clear of. */
  sideAttachments(): Rect[]
}

const HANDLE_RADIUS = 13
const WAIT_FOR_ROOM_MS = 4000

export function openCompanions(paper: Paper): Companions {
  const { host, shared, window: planner } = paper
  const { desktop, clock, bridge } = host
  let rings: DesktopWindow | null = null
  let palette: DesktopWindow | null = null
  let lastRings: RingsLayout | null = null
  let ringsSize: Size | null = null
  let stopHiding = () => {}
  /** The palette's full size and the edge it has drawn itself for; null until its view has told. */
  let full: Size | null = null
  let drawnEdge: PaletteSide | null = null
  let shrunk = false
  let paletteHidden = false
  let galleryOpen = false
  let side: SideCompanion | null = null

  async function open(view: 'rings' | 'palette', options: Partial<WindowOptions>): Promise<DesktopWindow | null> {
    if (!isBuilt(view)) return null
    const window = await desktop.windows.open({
      view: viewAddress(view),
      parent: planner,
      limits: { resizable: false, movable: false, minimizable: false, maximizable: false },
      ...options,
    })
    if (planner.destroyed()) {
      window.destroy()
      return null
    }
    logViewEvents(window, view)
    return window
  }
  const look = (background: string) => ({ frame: false, transparent: true, shadow: false, background }) as const

  async function openRings() {
    // The colour of the wires, where they are cut out of their window.
    rings = await open('rings', { title: 'Quillmoor', bounds: { width: 40, height: 400 }, look: look('#8A8D95') })
    rings?.setLayer({ clickThrough: true, focusable: false, offTaskbar: true })
    rings?.on('loaded', () => {
      lastRings = null
      paper.layout()
    })
  }
  async function openPalette() {
    const title = translate('Quillmoor 팔레트')
    palette = await open('palette', { title, bounds: { width: 90, height: 560 }, look: look('#FFFEFB') })
    palette?.setLayer({ focusable: false, offTaskbar: true })
  }
  void openRings().then(openPalette)

  function pageRect(frame = paper.frame()): Rect {
    return fitPage(paper.kind, paperBox(frame, paper.viewport))
  }

  function placement(page: Rect): RingsPlacement {
    const { visible, minimized, maximized } = planner.state()
    const { kind, morphing } = paper
    const workArea = paper.area(page)
    return { page, kind, workArea, minimized, hidden: !visible, maximized, morphing, covered: galleryOpen }
  }

  function ringsMove(page: Rect, live: boolean): Move[] {
    const place = placement(page)
    if (!paper.morphing) showStrands(paperStrandsWanted(place))
    if (!rings) return []
    const scale = desktop.screens()[0]?.scale ?? 1
    const found = ringsWanted(place) ? ringsFrame(page, paper.kind, place.workArea, scale) : null
    if (!found) {
      if (!paper.morphing) hideRings()
      return []
    }
    stopHiding()
    const bounds = roundedRect(found.frame)
    const daily = paper.kind === 'daily'
    const measured = {
      kind: paper.kind,
      u: ringStripWidths(paper.kind, page.width).u,
      outside: daily ? page.x - bounds.x : page.y - bounds.y,
      along: daily ? page.y - bounds.y : page.x - bounds.x,
      visible: true,
      clip: Math.round(found.clip),
    }
    // While everything moves together nothing changes but the place.
    const keeps = live && lastRings?.u === measured.u && lastRings.kind === measured.kind && lastRings.visible
    const layout = keeps ? { ...measured, outside: lastRings!.outside, along: lastRings!.along ?? 0 } : measured
    sendRings(layout)
    cutRings(layout, bounds)
    if (!rings.state().visible) rings.show({ focus: false })
    return [{ window: rings, bounds }]
  }

  function sendRings(layout: RingsLayout) {
    if (!rings || (lastRings && sameRingsLayout(lastRings, layout))) return
    if (lastRings && lastRings.u !== layout.u) ringsSize = null
    lastRings = layout
    bridge.push(rings, 'rings.onLayout', layout)
  }
  function cutRings(layout: Required<RingsLayout>, { width, height }: Size) {
    if (desktop.can.transparent || (ringsSize?.width === width && ringsSize.height === height)) return
    ringsSize = { width, height }
    rings!.setShape(ringsRegion(layout, ringsSize))
  }
  function hideRings() {
    stopHiding()
    if (rings?.state().visible) rings.hide()
  }
  function showStrands(on: boolean) {
    if (shared.get().paperStrands !== on) shared.set({ paperStrands: on })
  }

  function paletteMove(page: Rect): Move[] {
    if (!palette || !full || !drawnEdge) return []
    const now = shared.get().paletteSide
    const stays = paper.morphing && (now === drawnEdge || now === oppositeSide[drawnEdge])
    const placed = placePaletteBeside(full, page, paper.area(page), stays ? now : drawnEdge, paper.kind, !stays)
    if (placed.side !== now) shared.set({ paletteSide: placed.side })
    const bounds = shrunk ? paletteHandleRect(placed.frame, placed.side) : placed.frame
    const overPage = galleryOpen && rectsOverlap(bounds, page)
    if (paletteHidden || overPage || !planner.state().visible) hidePalette()
    else if (!palette.state().visible) showPalette()
    return [{ window: palette, bounds }]
  }
  function hidePalette() {
    if (palette?.state().visible) palette.hide()
  }
  let waitsForUnlock = false
  function showPalette() {
    if (!isAppLocked()) return palette?.show({ focus: false })
    if (waitsForUnlock) return
    waitsForUnlock = true
    runWhenUnlocked(() => {
      waitsForUnlock = false
      paper.layout()
    })
  }
  /** Round the card there is nothing of the window. */
  function cutPalette({ width, height }: Size) {
    if (desktop.can.transparent) return
    const { margin, radius } = EDGE_HANDLE
    const card = { x: margin, y: margin, width: width - 2 * margin, height: height - 2 * margin }
    palette!.setShape(cardRegion(card, shrunk ? HANDLE_RADIUS : radius))
  }

  /** Moves the planner aside, or makes it smaller, for a palette that has no room on its new edge. */
  async function makeRoom(edge: PaletteSide) {
    const page = pageRect()
    if (!full || planner.state().minimized || paper.fold) return
    if (overflowOn(edge, paletteBesidePage(full, edge, page, paper.kind), paper.area()) <= 0) return
    await paper.changes.glide(clampFrameToArea(paper.frame(), paper.kind, edge, paper.area()), MORPH_TIMINGS.makeRoom)
    paper.applyLimits()
    paper.remember(true)
  }

  return {
    pageRect,
    movesFor(frame, live) {
      const { minimized } = planner.state()
      if (paper.fold || minimized) {
        hidePalette()
        hideRings()
        return []
      }
      const page = pageRect(frame)
      const moves = [...paletteMove(page), ...ringsMove(page, live)]
      try {
        side?.follow(page)
      } catch (error) {
        console.warn(`[window] left space layout failed: ${error instanceof Error ? error.message : String(error)}`)
      }
      return moves
    },
    hide() {
      hidePalette()
      hideRings()
    },
    ringsListen() {
      if (rings && lastRings) bridge.push(rings, 'rings.onLayout', lastRings)
    },
    fadeRings() {
      showStrands(false)
      if (!rings?.state().visible || !lastRings) return hideRings()
      sendRings({ ...lastRings, visible: false })
      stopHiding = clock.after(MORPH_TIMINGS.ringsOut + 30, () => paper.morphing && hideRings())
    },
    setPaletteSize({ width, height }, options) {
      if (!palette) return
      const edge = options.edge ?? paper.edge()
      const before = drawnEdge
      full = { width: Math.max(20, Math.round(width)), height: Math.max(20, Math.round(height)) }
      drawnEdge = edge
      shrunk = options.shrunk === true
      const { handleThickness, handleLength, margin } = EDGE_HANDLE
      const [across, along] = [handleThickness + 2 * margin, handleLength + 2 * margin]
      const handle = isSideEdge(edge) ? { width: across, height: along } : { width: along, height: across }
      cutPalette(shrunk ? handle : full)
      if (before === null || before === edge) return paper.layout()
      void paper.changes
        .soon(() => makeRoom(edge), WAIT_FOR_ROOM_MS)
        .then(() => {
          paper.layout()
          paper.tellFitted()
          paper.bus.tell(palette, 'palette.placed', { side: shared.get().paletteSide })
        })
    },
    holdPalette(hidden) {
      paletteHidden = hidden
      paper.layout()
    },
    setPaletteFocusable(on) {
      palette?.setLayer({ focusable: on })
      if (on) palette?.focus()
      else if (palette?.state().focused) planner.focus()
    },
    setGalleryOpen(open) {
      if (galleryOpen === open) return
      galleryOpen = open
      paper.layout()
    },
    attachSide(next) {
      side = next
      paper.layout()
    },
    sideAttachments() {
      const shown = [rings, palette].filter((window) => window?.state().visible)
      return shown.map((window) => window!.bounds())
    },
  }
}
