// What the phone's camera aims at, for one page on one screen: the area and the pose of each view, and its limits.
import { clamp } from '../base/numbers.ts'
import { type Point, type Rect, rectBottom, rectCentre } from '../base/rect.ts'
import type { PageKind } from '../records/types.ts'
import {
  type CameraPose,
  clampPose,
  designPointAt,
  deskClamp,
  fitPose,
  MAX_PAPER_ZOOM,
  PAGE_BOX,
  pageFitCam,
  poseShowing,
  type RowFocus,
  screenPointOf,
  type ShownFace,
  timeLogPose,
  timePose,
  writePose,
  zoomAbout,
} from './camera-pose.ts'
import { weekColumnPose, weekModePose, weekNeedsColumns, type WeekSheet } from './camera-week.ts'
import {
  isLying,
  type PaperGeometry,
  phonePageArea,
  type PhoneScreen,
  phoneWeekBarLayout,
  shownBars,
} from './phone-bars.ts'
import { ZOOM_FLOOR } from './zoom.ts'

/** The whole page, its writing side, its timetable, or wherever fingers have left it. */
export type CameraView = 'page' | 'write' | 'time' | 'free'

export type { PaperGeometry }

export interface ShownPaper {
  readonly face: ShownFace
  readonly sheet: WeekSheet
  /** The page has hours to paint. */
  readonly hours: boolean
  /** Shown rows of the timetable: that of the present on today's page, and where a day usually begins. */
  readonly nowRow: number | null
  readonly usualRow: number
  /** The shown cell of a time log that matters most. */
  readonly logCell: number
}

export class CameraAims {
  readonly geometry: PaperGeometry
  readonly shown: ShownPaper
  /** A screen reader runs: the desk is no place for it. */
  readonly deskOff: boolean
  readonly kind: PageKind
  readonly isDay: boolean
  readonly isWeek: boolean
  readonly pageArea: Rect
  /** A week that is wider than the screen is seen by columns, and has views for writing and painting. */
  readonly byColumns: boolean
  /** The whole page, whether or not the view of that name shows it all. */
  readonly whole: CameraPose
  readonly fitU: number
  readonly uMin: number

  constructor(geometry: PaperGeometry, shown: ShownPaper, deskOff = false) {
    const { kind, front, screen } = geometry
    this.geometry = geometry
    this.shown = shown
    this.deskOff = deskOff
    this.kind = kind
    this.isDay = kind === 'daily' && !front
    this.isWeek = kind === 'weekly' && !front
    const bars = shownBars(geometry)
    const area = phonePageArea(screen, bars)
    this.pageArea = bars.weekStrip ? clearOfWeekBars(area, screen, false) : area
    this.byColumns = this.isWeek && !isLying(screen) && weekNeedsColumns(this.pageArea)
    this.whole = front ? fitPose(kind, this.pageArea) : pageFitCam(kind, this.pageArea, screen.width / 2)
    this.fitU = this.whole.u
    this.uMin = deskOff ? 0.9 * fitPose(kind, this.pageArea).u : ZOOM_FLOOR.zMin * this.fitU
  }

  areaFor(view: CameraView): Rect {
    return this.byColumns && view === 'time'
      ? clearOfWeekBars(this.pageArea, this.geometry.screen, true)
      : this.pageArea
  }

  /** The room for a line that is being written: the pen case at the side of a lying phone is away meanwhile. */
  writingAreaFor(view: CameraView): Rect {
    const { kind, screen } = this.geometry
    const area = this.areaFor(view)
    return kind === 'daily' && isLying(screen) ? { ...area, width: screen.width - screen.insets.right - area.x } : area
  }

  /** The view that this page has for a wanted one. */
  possible(view: CameraView): CameraView {
    if (view === 'page' || view === 'free') return view
    if (!this.isDay && !this.byColumns) return 'page'
    return this.shown.hours ? view : 'write'
  }

  /** `from` is the pose that the free view keeps. Without a `focus` writing begins at the top. */
  targetFor(view: CameraView, from: CameraPose, col: number, focus: RowFocus | null = null): CameraPose {
    const { face, sheet, nowRow, usualRow, logCell } = this.shown
    const area = this.areaFor(view)
    if (view === 'free') return this.clampAny(from)
    if (this.byColumns && view !== 'page') return weekModePose(view, area, col, sheet)
    if (this.byColumns) return weekColumnPose(area, Math.min(col, 6), sheet)
    if (view === 'page' || !this.isDay) return this.whole
    if (view === 'write') return writePose(area, face, focus)
    return face === 'tlog' ? timeLogPose(area, logCell) : timePose(area, nowRow, usualRow)
  }

  /** What a pose has in the middle of the area. */
  centreFocus(pose: CameraPose): RowFocus {
    const centre = rectCentre(this.pageArea)
    const { x, y } = designPointAt(pose, centre)
    return { designX: x, designY: y, screenY: centre.y }
  }

  /** A day's halves move only up and down, but the rows of a ledger are wider than an upright phone. */
  movesSideways(view: CameraView): boolean {
    return view === 'free' || this.kind !== 'daily' || (view === 'write' && this.shown.face === 'ledger')
  }

  isBelowFit(u: number): boolean {
    return !this.deskOff && u < 0.999 * this.fitU
  }

  /** Within the limits of the zoom and of the page. The desk is for the free view: others may show less than the fit on a lying phone. */
  clampAny(pose: CameraPose, view: CameraView = 'free'): CameraPose {
    const area = this.areaFor(view)
    const held = zoomAbout(pose, clamp(pose.u, this.uMin, Math.max(MAX_PAPER_ZOOM, this.fitU)), rectCentre(area))
    return view === 'free' && this.isBelowFit(held.u)
      ? deskClamp(this.kind, held, area)
      : clampPose(this.kind, held, area)
  }

  /** The point of the page about which it shrinks to the desk. A lying phone has a day's own centre below its screen. */
  get centre(): Point {
    const { x, y } = rectCentre(PAGE_BOX[this.kind])
    return { x, y: Math.min(y, this.centreFocus(this.whole).designY) }
  }

  /** The whole page at another zoom. */
  centredCam(u: number): CameraPose {
    return poseShowing(u, this.centre, screenPointOf(this.whole, this.centre))
  }

  /** What a view that was aimed on another screen becomes on this one. */
  carriedOver(before: CameraAims, view: CameraView, from: CameraPose, col: number): [CameraView, CameraPose] {
    if (view === 'free' && before.isBelowFit(from.u)) {
      const [larger, centred] = [this.fitU / before.fitU, before.centredCam(from.u)]
      const pose = this.centredCam(from.u * larger)
      // What the paper has made way for, such as a pad beside it, stays in sight.
      const [x, y] = [pose.x + (from.x - centred.x) * larger, pose.y + (from.y - centred.y) * larger]
      return [view, this.clampAny({ ...pose, x, y })]
    }
    // What was a close look may be less than this screen's whole page.
    const now = view === 'free' && from.u <= this.fitU ? 'page' : this.possible(view)
    const seen = designPointAt(from, rectCentre(before.pageArea))
    const kept = poseShowing(from.u, seen, rectCentre(this.pageArea))
    return [now, this.targetFor(now, kept, col, this.centreFocus(kept))]
  }

  get deskMinCam(): CameraPose {
    return deskClamp(this.kind, this.centredCam(ZOOM_FLOOR.zMin * this.fitU), this.pageArea)
  }
}

/** Also around the whole week: its mode bar would lie on the days' totals. */
function clearOfWeekBars(area: Rect, screen: PhoneScreen, withPens: boolean): Rect {
  const { up, limit } = phoneWeekBarLayout(screen, withPens)
  const top = up ? Math.max(area.y, limit) : area.y
  const bottom = up ? rectBottom(area) : Math.min(rectBottom(area), limit)
  return { ...area, y: top, height: Math.max(1, bottom - top) }
}
