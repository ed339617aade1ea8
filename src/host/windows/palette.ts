// The window of the palette, on the side of the page that its owner has chosen, or on the other where there is more room.
import type { Edge } from '../../bridge/contract.ts'
import {
  EDGE_HANDLE,
  isSideEdge,
  lengthened,
  oppositeSide,
  overflowOn,
  paletteBesidePage,
  paletteHandleRect,
  type PaletteSide,
  placePaletteBeside,
} from '../../core/window/palette-edge.ts'
import { type Point, type Rect, sameRect, type Size } from '../../core/base/rect.ts'
import { translate } from '../../core/texts/translate.ts'
import { glueMargins } from '../../core/window/companions.ts'
import { frameAt, MORPH_TIMINGS } from '../../core/window/motion.ts'
import { rectsOverlap, roundedRect } from '../../core/window/rects.ts'
import { cardRegion } from '../../core/window/region.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import { isAppLocked, runWhenUnlocked } from '../lock/gate.ts'
import { type Move, openCompanion } from './companion.ts'
import type { Glued } from './follow.ts'
import type { Paper } from './paper.ts'

export interface PaletteWindow {
  moves(page: Rect): Move[]
  hide(): void
  setSize(
    size: Size,
    options: {
      edge?: Edge | undefined
      shrunk?: boolean | undefined
      spare?: number | undefined
      drawn?: boolean | undefined
    },
  ): void
  /** Kept out of sight, or shown again. */
  hold(hidden: boolean): void
  setFocusable(on: boolean): void
  setGalleryOpen(open: boolean): void
  /** As it goes along with the planner; null while it can't, empty while it is hidden. */
  glued(): Glued[] | null
  /** What it takes on the desktop, also while only its handle shows. */
  room(): Rect | null
}

const HANDLE_RADIUS = 13
const WAIT_FOR_ROOM_MS = 4000
/** Who presses it again and again does so within this time. */
const HAND_MS = 1500
const STEP_MS = 1000 / 60

export function createPalette(
  paper: Paper,
  pageRect: () => Rect,
): PaletteWindow & { open(): Promise<void>; readonly drawn: Promise<void> } {
  const { host, shared, window: planner } = paper
  const { desktop } = host
  let palette: DesktopWindow | null = null
  /** The palette's full size and the edge it has drawn itself for; null until its view has told. */
  let full: Size | null = null
  let drawnEdge: PaletteSide | null = null
  let placed: { readonly frame: Rect; readonly free: boolean } | null = null
  let shrunk = false
  let held = false
  let focusable = false
  let galleryOpen = false
  let waitsForUnlock = false
  /** From where it follows a page that has taken another shape, and since when. */
  let left: { readonly at: Point; readonly since: number } | null = null
  let stopFollowing = () => {}
  let tellDrawn = () => {}
  const drawn = new Promise<void>((done) => (tellDrawn = done))

  async function open() {
    const title = translate('Quillmoor 팔레트')
    const look = { background: '#FFFEFB' }
    const bounds = isSideEdge(paper.edge()) ? { width: 90, height: 560 } : { width: 560, height: 90 }
    palette = await openCompanion(paper, 'palette', { title, bounds, look })
    palette?.setLayer({ focusable: false, offTaskbar: true })
    // Whoever presses a pen goes on in the planner. Window systems also like to give the keyboard to a new window.
    palette?.on('focused', () => focusable || planner.focus())
    palette?.on('closed', () => {
      palette = null
      drawnEdge = null
    })
  }
  function hide() {
    if (palette?.state().visible) palette.hide()
  }
  function show() {
    if (!isAppLocked()) return palette?.show({ focus: false })
    if (waitsForUnlock) return
    waitsForUnlock = true
    runWhenUnlocked(() => {
      waitsForUnlock = false
      paper.layout()
    })
  }
  /** Round the card there is nothing of the window. */
  function cutOut({ width, height }: Size) {
    if (desktop.can.transparent) return
    const { margin, radius } = EDGE_HANDLE
    const card = { x: margin, y: margin, width: width - 2 * margin, height: height - 2 * margin }
    palette!.setShape(cardRegion(card, shrunk ? HANDLE_RADIUS : radius))
  }
  /** A hand that presses it in a quick row finds it where it was: it follows the page once the hand has left it, or rests. */
  function afterHand(to: Rect): Rect {
    stopFollowing()
    const lies = palette!.bounds()
    const now = host.clock.now().getTime()
    const hand = { ...desktop.pointer(), width: 1, height: 1 }
    const isPressed = paper.bus.pressedAgoMs(palette!) < HAND_MS && rectsOverlap(lies, hand)
    if (isPressed && (left || paper.morphing)) left = { at: lies, since: now }
    if (!left) return to
    const from = { ...to, x: left.at.x, y: left.at.y }
    const length = isPressed || !desktop.reducedMotion() ? MORPH_TIMINGS.makeRoom : 0
    const next = frameAt(from, to, now - left.since, length)
    // Who goes to press it at that moment means no part of the page.
    const area = { ...lies, x: left.at.x, y: left.at.y }
    if (!isPressed && rectsOverlap(area, hand)) paper.bus.tell(planner, 'input.uncovered', area)
    if (sameRect(next, to)) left = null
    else stopFollowing = host.clock.after(STEP_MS, () => paper.layout())
    return next
  }
  /** Moves the planner aside, or makes it smaller, for a palette that has no room on its new edge. */
  async function makeRoom(edge: PaletteSide) {
    const page = pageRect()
    if (!full || planner.state().minimized || paper.fold) return
    if (overflowOn(edge, paletteBesidePage(full, edge, page, paper.kind), paper.area()) <= 0) return
    await paper.changes.glide(paper.clamped(edge), MORPH_TIMINGS.makeRoom)
    paper.applyLimits()
    paper.remember(false)
  }

  return {
    open,
    drawn,
    moves(page) {
      if (!palette || !full || !drawnEdge) return []
      const now = shared.get().paletteSide
      const stays = paper.morphing && (now === drawnEdge || now === oppositeSide[drawnEdge])
      const edge = stays ? now : drawnEdge
      const { frame, side } = placePaletteBeside(full, page, paper.area(page), edge, paper.kind, !stays)
      const usual = roundedRect(paletteBesidePage(full, drawnEdge, page, paper.kind))
      placed = { frame, free: side === drawnEdge && sameRect(frame, usual) }
      if (side !== now) shared.set({ paletteSide: side })
      const bounds = shrunk ? paletteHandleRect(frame, side) : frame
      const overPage = galleryOpen && rectsOverlap(bounds, page)
      if (held || overPage || !planner.state().visible) hide()
      else if (!palette.state().visible) show()
      return [{ window: palette, bounds: afterHand(bounds) }]
    },
    hide,
    setSize({ width, height }, options) {
      if (!palette) return
      const size = { width: Math.max(20, Math.round(width)), height: Math.max(20, Math.round(height)) }
      if (options.drawn === false) {
        if (!palette.state().visible) palette.setBounds(size)
        return
      }
      const edge = options.edge ?? paper.edge()
      const before = drawnEdge
      full = size
      drawnEdge = edge
      shrunk = options.shrunk === true
      const { handleThickness, handleLength, margin } = EDGE_HANDLE
      const [across, along] = [handleThickness + 2 * margin, handleLength + 2 * margin]
      const handle = isSideEdge(edge) ? { width: across, height: along } : { width: along, height: across }
      cutOut(shrunk ? handle : lengthened(full, edge, -(options.spare ?? 0)))
      tellDrawn()
      if (before === null || before === edge) return paper.layout()
      void paper.changes
        .soon(() => makeRoom(edge), WAIT_FOR_ROOM_MS)
        .then(() => {
          paper.layout()
          paper.tellFitted()
          paper.bus.tell(palette, 'palette.placed', { side: shared.get().paletteSide })
        })
    },
    hold(hidden) {
      held = hidden
      if (!hidden && !palette) void open()
      paper.layout()
    },
    setFocusable(on) {
      // A window that takes no keys is not said to have them.
      const hadKeys = palette?.state().focused
      focusable = on
      palette?.setLayer({ focusable: on })
      if (on) palette?.focus()
      else if (hadKeys) planner.focus()
    },
    setGalleryOpen: (on) => void (galleryOpen = on),
    glued() {
      if (!palette?.state().visible) return []
      if (!placed?.free) return null
      const margin = (scale: number) => glueMargins.palette(shared.get().paletteSide, scale)
      return [{ window: palette, rect: palette.bounds(), room: placed.frame, margin }]
    },
    room: () => (palette?.state().visible && placed ? placed.frame : null),
  }
}
