// The window with the part of the rings that hangs over the edge of the paper.
import type { RingsLayout } from '../../bridge/contract.ts'
import type { Point, Rect, Size } from '../../core/base/rect.ts'
import { ringSideOf, ringStripWidths } from '../../core/page/rings.ts'
import { glueMargins } from '../../core/window/companions.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { displayMostOverlapping, roundedRect } from '../../core/window/rects.ts'
import { type RingsOutline, ringsRegion } from '../../core/window/region.ts'
import {
  paperStrandsWanted,
  ringsFrame,
  ringsWanted,
  type RingsPlacement,
  sameRingsLayout,
} from '../../core/window/rings.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import { type Move, openCompanion } from './companion.ts'
import type { Glued } from './follow.ts'
import type { Paper } from './paper.ts'

export interface RingsWindow {
  /** Where it goes with the page. `live` while the planner moves: only its place changes then. */
  moves(page: Rect, live: boolean): Move[]
  hide(): void
  /** Its view is there: it hears what it has missed. */
  listens(): void
  /** The rings go before the planner glides. */
  fade(instant: boolean): void
  setCovered(on: boolean): void
  /** As it goes along with the planner; null while it can't, empty while there are no rings. */
  glued(): Glued[] | null
  /** Where they were last told to go: the column is laid out before they have moved. */
  room(): Rect | null
}

export function createRings(paper: Paper): RingsWindow & { readonly opened: Promise<void> } {
  const { host, shared, window: planner } = paper
  const { desktop, clock, bridge } = host
  const { device } = desktop.windows
  let rings: DesktopWindow | null = null
  let last: RingsLayout | null = null
  let shape = ''
  let stopHiding = () => {}
  let underGallery = false
  let wanted = false
  let cut = false
  /** Until its view is there, the window holds only the flat colour of the wires. */
  let hasView = false
  let tellListens = () => {}
  /** The window system may make no window as thin as the rings. */
  let least = { scale: 0, across: 0 }
  let asked: Rect | null = null

  async function open() {
    // The colour of the wires, where they are cut out of their window.
    const look = { background: '#8A8D95' }
    rings = await openCompanion(paper, 'rings', { title: 'Quillmoor', bounds: { width: 40, height: 400 }, look })
    if (!rings) return
    rings.setLayer({ clickThrough: true, focusable: false, offTaskbar: true })
    rings.on('resized', ({ bounds }) => {
      const across = ringSideOf(paper.kind) === 'left' ? 'width' : 'height'
      const scale = device ? least.scale : 1
      const given = (device?.fromDesktop(bounds) ?? bounds)[across]
      if (!asked || given - Math.round(asked[across] * scale) <= 3 || Math.ceil(given / scale) <= least.across) return
      least = { ...least, across: Math.ceil(given / scale) }
      paper.layout()
    })
    rings.on('focused', () => planner.focus())
    rings.on('closed', () => void (rings = null))
    rings.on('loaded', () => {
      last = null
      paper.layout()
    })
    // It lies in its place before it is seen.
    paper.layout()
    await new Promise<void>((done) => (tellListens = done))
  }

  function placement(page: Rect): RingsPlacement {
    const { visible, minimized, maximized } = planner.state()
    const { kind, morphing } = paper
    // Two pages have their coil between them.
    const covered = paper.spread || underGallery
    return { page, kind, workArea: paper.area(page), minimized, hidden: !visible, maximized, morphing, covered }
  }
  /** With a scale it is measured on the screen: a drag leaves the paper between two pixels of the desktop, and the wires must meet. */
  function distance(strip: Rect, page: Rect, scale: number | null): Point {
    if (!device || scale === null) return { x: page.x - strip.x, y: page.y - strip.y }
    const [from, frame] = [device.fromDesktop(strip), paper.frame()]
    const corner = device.cornerOf(planner) ?? device.fromDesktop(frame)
    return { x: (corner.x - from.x) / scale + page.x - frame.x, y: (corner.y - from.y) / scale + page.y - frame.y }
  }
  function send(layout: RingsLayout) {
    if (!rings || (last && sameRingsLayout(last, layout))) return
    last = layout
    bridge.push(rings, 'rings.onLayout', layout)
  }
  function cutOut({ kind, u, outside, along }: RingsOutline, size: Size, scale: number) {
    if (desktop.can.transparent) return
    const next = [kind, u, outside, along, size.width, size.height, scale].join()
    if (next === shape) return
    shape = next
    rings!.setShape(ringsRegion({ kind, u, outside, along }, size, scale))
  }
  function hide() {
    stopHiding()
    wanted = false
    if (rings?.state().visible) rings.hide()
  }
  function showStrands(on: boolean) {
    if (shared.get().paperStrands !== on) shared.set({ paperStrands: on })
  }

  return {
    opened: open(),
    moves(page, live) {
      const place = placement(page)
      if (!paper.morphing) showStrands(paperStrandsWanted(place))
      if (!rings) return []
      const scale = displayMostOverlapping(page, desktop.screens())?.scale ?? 1
      if (least.scale !== scale) least = { scale, across: 0 }
      const found = ringsWanted(place) ? ringsFrame(page, paper.kind, place.workArea, scale, least.across) : null
      if (!found) {
        if (!paper.morphing) hide()
        return []
      }
      stopHiding()
      wanted = true
      cut = found.cut
      const bounds = roundedRect(found.frame)
      asked = bounds
      const { x: dx, y: dy } = distance(bounds, page, live ? null : scale)
      const upright = ringSideOf(paper.kind) === 'left'
      const measured = {
        kind: paper.kind,
        u: ringStripWidths(paper.kind, page.width).u,
        outside: upright ? dx : dy,
        along: upright ? dy : dx,
        visible: true,
        clip: Math.round(found.clip),
      }
      // While everything moves together nothing changes but the place.
      const keeps = live && last?.u === measured.u && last.kind === measured.kind && last.visible
      const layout = keeps ? { ...measured, outside: last!.outside, along: last!.along ?? 0 } : measured
      send(layout)
      cutOut(layout, bounds, scale)
      if (hasView && !rings.state().visible) rings.show({ focus: false })
      return [{ window: rings, bounds }]
    },
    hide,
    listens() {
      if (rings && last) bridge.push(rings, 'rings.onLayout', last)
      hasView = true
      paper.layout()
      tellListens()
    },
    fade(instant) {
      showStrands(false)
      if (instant || !rings?.state().visible || !last) return hide()
      send({ ...last, visible: false })
      stopHiding = clock.after(MORPH_TIMINGS.ringsOut + 30, () => paper.morphing && hide())
    },
    setCovered: (on) => void (underGallery = on),
    glued() {
      if (!wanted) return []
      if (!rings?.state().visible || cut) return null
      const rect = rings.bounds()
      return [{ window: rings, rect, room: rect, margin: (scale) => glueMargins.rings(paper.kind, scale) }]
    },
    room: () => (rings?.state().visible ? asked : null),
  }
}
