// The zoom and pan of the phone's paper: which view it is in, and the moves between views.
import { mobileCurlSession } from '../../../book/turn/raster-curl.ts'
import { clamp } from '../../../core/base/numbers.ts'
import {
  type Point,
  type Rect,
  rectBottom,
  rectCentre,
  rectHolds,
  rectMidX,
  rectRight,
} from '../../../core/base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { CameraAims, type CameraView, type PaperGeometry } from '../../../core/touch/camera-aims.ts'
import { pinchRest } from '../../../core/touch/camera-pinch.ts'
import {
  type CameraPose,
  cornellNotesPose,
  designPointAt,
  designRectAt,
  deskClamp,
  MAX_PAPER_ZOOM,
  poseShowing,
  REVEAL_MARGIN,
  revealShift,
  revealShiftX,
  type RowFocus,
  screenRectOf,
  WRITE_FOCUS_FRACTION,
  WRITE_VIEW_CENTRE_X,
} from '../../../core/touch/camera-pose.ts'
import { clipAboveKeyboard, isLying, shownBars } from '../../../core/touch/phone-bars.ts'
import { coversViewport } from '../../../core/touch/zoom-view.ts'
import { ZOOM_FLOOR } from '../../../core/touch/zoom.ts'
import { editTaskRow } from '../../../paper/tasks/row-editing.ts'
import { partnerTaskAt, partnerTaskTap } from '../../../paper/tasks/partner-tasks.ts'
import { writeZoomOn } from '../../../store/device/desk.ts'
import { taskEditKey } from '../../../store/edit-keys.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { shownInsert } from '../../../store/nav/shown-insert.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { bringPages, leadWhenThere } from '../../../ui/input/gate.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { wordBegins } from '../../../ui/input/still-writing.ts'
import { setDeskFade, setWorldMode, zoomOutProgress } from '../../../ui/state/desk-fade.ts'
import { deviceStore, keyboardTopOf } from '../../../ui/state/device.ts'
import { beginEdit } from '../../../ui/state/editing.ts'
import { phoneUiStore, setRest, setRestU, setView, setWeekCol } from '../../../ui/state/phone-ui.ts'
import { writingEnd } from '../../touch/caret-line.ts'
import { firstWeekColumn, shownPaper } from './shown-paper.ts'
import { followers, type MoveMode, relativePose, snapToPixels, Stage } from './stage.ts'

let active: PaperCamera | null = null

export const activePaperCamera = (): PaperCamera | null => active

/** The element moves as the desk under the page does. Answers what ends it. */
export function followCamera(element: HTMLElement): () => void {
  followers.add(element)
  active?.stage.paintFollowers()
  return () => {
    followers.delete(element)
    element.style.transform = ''
  }
}

interface GoOptions {
  readonly col?: number
  readonly focus?: RowFocus
  readonly animate?: boolean
  readonly haptic?: boolean
}

const PREWARM_AFTER_ZOOM_MS = 80

/** A line of a whole week or month is wider than what is near: only its caret has to show. */
function followCaret(area: Rect, caret: () => Rect | null, arrived: (rect: Rect) => Rect): number {
  const on = caret()
  const box = on && arrived(on)
  return !box || (box.x >= area.x && rectRight(box) <= rectRight(area)) ? 0 : revealShiftX(area, box)
}

/** Under what is tapped on the whole page. */
function lineAt({ x, y }: Point): HTMLElement | undefined {
  const lines = '[data-free-row], [data-writing-place]:not([data-writing-place=""])'
  return document.elementsFromPoint(x, y).find((each) => each.matches(lines)) as HTMLElement | undefined
}

/** As a second tap would. */
function writeOn({ dataset: { freeRow, writingPlace } }: HTMLElement, day: DayKey): void {
  if (writingPlace) beginEdit(writingPlace)
  else editTaskRow(plannerStore, day, Number(freeRow))
}

export class PaperCamera {
  readonly stage: Stage
  aims: CameraAims
  view: CameraView = 'page'
  #col = 0
  #deskOff = false
  #telling = 0
  readonly #stopBringing: () => void
  /** The poses between which the keyboard has pushed the page. */
  #pushed: { readonly from: CameraPose; readonly to: CameraPose } | null = null
  /** On the page, what is written while the head bar is away: the field, and what the keyboard has left in sight down to its caret. */
  #written: { readonly field: Rect; readonly seen: Rect } | null = null

  constructor(stage: HTMLElement, tiltBox: HTMLElement, geometry: PaperGeometry) {
    this.aims = new CameraAims(geometry, shownPaper())
    this.stage = new Stage(stage, tiltBox, {
      home: () => this.pageViewCam,
      posed: (pose) => this.#showDesk(pose),
      rested: (zoomed) => this.rest(zoomed),
    })
    // What lies over the whole page to be tapped takes no stroke that is meant for the near one.
    this.#stopBringing = bringPages({
      isComing: () => this.#telling !== 0 && phoneUiStore.getState().view === 'page',
      land: () => this.commitView(this.view),
    })
    // oxlint-disable-next-line no-this-alias
    active = this
    this.#begin()
  }

  dispose(): void {
    cancelAnimationFrame(this.#telling)
    this.#stopBringing()
    this.stage.stop()
    if (active !== this) return
    active = null
    for (const { style } of followers) style.transform = ''
    setDeskFade(0)
    setWorldMode(false)
  }

  /** The day of a week that is aimed at; a diary has an eighth cell. */
  get col(): number {
    return this.#col
  }

  set col(col: number) {
    this.#col = col
    setWeekCol(Math.min(col, 6))
  }

  get pageViewCam(): CameraPose | null {
    return this.aims.kind === 'monthly' ? null : snapToPixels(this.aims.whole)
  }

  get inDeskView(): boolean {
    return this.view === 'free' && this.aims.isBelowFit(this.stage.pose.u)
  }

  designAt(point: Point): Point {
    return designPointAt(this.stage.current(), point)
  }

  /** Looks anew at what the page shows. */
  reaim(geometry = this.aims.geometry): CameraAims {
    return (this.aims = new CameraAims(geometry, shownPaper(), this.#deskOff))
  }

  setGeometry(geometry: PaperGeometry): void {
    const before = this.aims
    const { pose } = this.stage
    this.reaim(geometry)
    if (before.kind !== geometry.kind || before.geometry.front !== geometry.front) return this.#begin()
    // A keyboard alone moves nothing: the field that raised it is revealed.
    if (before.geometry.screen === geometry.screen) return
    const [view, target] = this.aims.carriedOver(before, this.view, pose, this.#col)
    this.commitView(view)
    this.stage.apply(target)
  }

  setDeskOff(off: boolean): void {
    const onDesk = this.inDeskView
    this.#deskOff = off
    this.reaim()
    if (off && onDesk) this.go('page', { animate: false })
  }

  go(wanted: CameraView, { col, focus, animate = true, haptic = true }: GoOptions = {}): void {
    if (mobileCurlSession()?.isIdle === false) return
    const view = this.reaim().possible(wanted)
    const from = this.stage.current()
    if (col !== undefined) this.col = col
    const kept = this.view === 'write' ? this.aims.centreFocus(this.stage.pose) : null
    this.moveTo(view, this.aims.targetFor(view, from, this.#col, focus ?? kept), animate ? 'spring' : 'jump')
    if (haptic && animate && this.stage.pose.u > from.u + 0.01) hapticFeedback.tap()
  }

  /** Back into the target of its view. */
  settle(mode: MoveMode = 'glide'): void {
    const view = this.reaim().possible(this.view)
    const { pose } = this.stage
    const focus = this.view === 'write' ? this.aims.centreFocus(pose) : null
    this.moveTo(view, this.aims.targetFor(view, pose, this.#col, focus), mode, mode === 'glide' ? 260 : undefined)
  }

  /**
   * After writing, in the same view or back in another. Lines stay where they are, unless the keyboard had pushed the page beyond its
   * limits, or the bars that come back would cover what was written and seen; hours are looked at as a whole, and go back under the
   * finger that paints them.
   */
  comeBack(view = this.view): void {
    const { stage } = this
    const aims = this.reaim({ ...this.aims.geometry, keyboardUp: false })
    const [pushed, written] = [this.#pushed, this.#written]
    this.#pushed = this.#written = null
    if (stage.isHeld || (view !== this.view && mobileCurlSession()?.isIdle === false)) return
    const before = view === 'time' && pushed?.to === stage.pose ? pushed.from : null
    const pose =
      view === 'page'
        ? { ...aims.targetFor(view, stage.pose, this.#col) }
        : { ...stage.pose, y: aims.clampAny(stage.pose, view).y }
    if (written) {
      const [area, field] = [aims.areaFor(view), screenRectOf(pose, written.field)]
      pose.x += this.#revealSideways(area, field)
      pose.y += revealShift(area, field, () => screenRectOf(pose, written.seen))
    }
    this.moveTo(view, before ?? pose, 'glide', 260)
  }

  settlePinched(): void {
    const { view, pose, col } = pinchRest(this.aims, this.stage.current(), this.#col)
    this.col = col
    this.moveTo(view, pose, 'spring')
  }

  moveTo(view: CameraView, pose: CameraPose, mode: MoveMode, ms?: number): void {
    this.stage.apply(pose, mode, ms)
    this.commitView(view, this.stage.isAnimating)
  }

  /** `deferred` lets a move begin before the bars are drawn for its view. */
  commitView(view: CameraView, deferred = false): void {
    cancelAnimationFrame(this.#telling)
    this.#telling = 0
    this.view = view
    if (!deferred) return setView(view)
    this.#telling = requestAnimationFrame(
      () => void (this.#telling = requestAnimationFrame(() => this.commitView(view))),
    )
  }

  /** For the desk's tilt: sets a pose at once, and with a view ends the motion in it. */
  drive(pose: CameraPose, view?: 'page' | 'free'): void {
    if (view) return this.moveTo(view, view === 'page' ? this.aims.targetFor(view, pose, this.#col) : pose, 'jump')
    this.stage.set(pose)
    this.stage.setMoving(true)
  }

  /** Tells the page and the bars where it lies now. */
  rest(zoomed: boolean): void {
    const { pose } = this.stage
    setRestU(pose.u)
    setRest({ ...pose, fitU: this.aims.fitU })
    mobileCurlSession()?.prewarmIn(zoomed ? PREWARM_AFTER_ZOOM_MS : 350)
  }

  /** A tap on a whole day leads to the half that it hit. */
  tapPage(point: Point): void {
    const { shown, pageArea } = this.reaim()
    const at = this.designAt(point)
    const notes = writeZoomOn() && shownInsert()?.kind === 'cornell' ? cornellNotesPose(pageArea, at) : null
    if (notes) {
      this.moveTo('free', notes, 'spring')
      hapticFeedback.tap()
    } else if (at.x >= WRITE_VIEW_CENTRE_X && shown.hours) this.go('time')
    else if (writeZoomOn()) this.tapTasks(point)
  }

  tapTasks(point: Point): void {
    const { y, height } = this.aims.pageArea
    const [at, { day }] = [this.designAt(point), navStore.getState()]
    const planned = shownInsert() ? null : partnerTaskAt(day, at)
    if (planned && partnerTaskTap(day, planned) === 'handled') return
    const line = lineAt(point)
    this.go('write', { focus: { designX: at.x, designY: at.y, screenY: y + height * WRITE_FOCUS_FRACTION } })
    if (planned) beginEdit(taskEditKey(day, planned))
    else if (line) wordBegins(() => leadWhenThere(() => writeOn(line, day)))
  }

  /** Moves the page until a field, or the line of its caret, shows above the keyboard. */
  reveal(field: Rect, withBar: boolean, caret: () => Rect | null): void {
    const device = deviceStore.getState()
    const keyboardTop = keyboardTopOf(device)
    const whole = withBar ? this.aims.writingAreaFor(this.view) : this.aims.areaFor(this.view)
    const clear =
      keyboardTop === null && !withBar
        ? whole
        : clipAboveKeyboard(whole, keyboardTop ?? device.viewport.height, withBar)
    const area = { ...clear, height: writingEnd(rectBottom(clear)) - clear.y }
    // The field was measured on the way; what counts is where the page will be.
    const [now, to] = [this.stage.current(), this.stage.pose]
    const arrived = (rect: Rect) => screenRectOf(to, designRectAt(now, rect))
    let written = field
    const shift = revealShift(area, arrived(field), () => {
      const line = caret()
      if (line) written = line
      return line && arrived(line)
    })
    const y = Math.min(
      area.y + 8,
      Math.max(to.y + shift, rectBottom(area) - 8 - PAGE_DESIGN_SIZE[this.aims.kind].height * to.u),
    )
    const down = Math.abs(shift) >= 1 && Math.abs(y - to.y) >= 1
    const x = to.x + (this.aims.isDay ? this.#revealSideways(area, arrived(field)) : followCaret(area, caret, arrived))
    if (down || Math.abs(x - to.x) >= 1) {
      this.stage.apply({ u: to.u, x, y: down ? y : to.y }, 'glide', 220)
      this.#pushed = { from: this.#pushed?.to === to ? this.#pushed.from : to, to: this.stage.pose }
    }
    if (shownBars(this.aims.geometry).topBar) return void (this.#written = null)
    const [box, line] = [designRectAt(now, field), designRectAt(now, written)]
    const seenFrom = designPointAt(this.stage.pose, { x: 0, y: area.y + REVEAL_MARGIN }).y
    const from = (rect: Rect) => {
      const y = this.#pushed ? Math.min(rect.y, seenFrom) : rect.y
      return { ...rect, y, height: rectBottom(rect) - y }
    }
    this.#written = { field: from(box), seen: from(line) }
  }

  #revealSideways(area: Rect, field: Rect): number {
    const { aims, view, stage } = this
    const shift = aims.isDay && aims.movesSideways(view) ? revealShiftX(area, field) : 0
    if (Math.abs(shift) < 1 || view === 'free' || isLying(aims.geometry.screen)) return shift
    const { x: designX } = designPointAt(stage.pose, { x: rectRight(field), y: 0 })
    const half = aims.targetFor(view, stage.pose, this.#col, { ...aims.centreFocus(stage.pose), designX })
    return half.x - stage.pose.x
  }

  /** Zooms until a box on the screen takes `share` of the width, and all of it shows. Answers the way back, or null when nothing moved. */
  approach(box: Rect, share: number): (() => void) | null {
    const { pageArea: area, kind, deskOff, geometry } = this.aims
    const near = !writeZoomOn() || box.width >= 0.95 * share * area.width
    if (deskOff || (near && rectHolds(area, box))) return null
    const [{ view }, from] = [this, this.stage.current()]
    const u = near ? from.u : Math.min(MAX_PAPER_ZOOM, (from.u * area.width * share) / Math.max(1, box.width))
    const closer = poseShowing(u, designPointAt(from, rectCentre(box)), {
      x: rectMidX(area),
      y: area.y + 0.38 * area.height,
    })
    this.moveTo('free', deskClamp(kind, closer, area), 'spring')
    return () => {
      // On a phone that was turned meanwhile the pose would lie elsewhere.
      if (this.aims.geometry.screen !== geometry.screen)
        return this.go(view === 'free' ? 'page' : view, { haptic: false })
      this.moveTo(view, view === 'free' ? this.aims.clampAny(from) : from, 'spring')
    }
  }

  /** Zooms out to a share of the fit, with a box on the screen in the middle. */
  revealDesk(z: number, box: Rect): void {
    const { pageArea: area, kind, deskOff, fitU } = this.aims
    if (deskOff) return
    const pose = poseShowing(clamp(z, ZOOM_FLOOR.zMin, 0.98) * fitU, this.designAt(rectCentre(box)), rectCentre(area))
    this.moveTo('free', deskClamp(kind, pose, area), 'spring')
  }

  #begin(): void {
    this.col = this.aims.isWeek ? firstWeekColumn() : 0
    this.moveTo('page', this.aims.targetFor('page', this.stage.pose, this.#col), 'jump')
  }

  #showDesk(pose: CameraPose): void {
    const { deskOff, fitU, geometry } = this.aims
    const [tilted, home] = [this.stage.prefix !== '', this.pageViewCam]
    const world = home && relativePose(pose, home)
    if (followers.size > 0)
      setWorldMode(tilted || (world !== null && !coversViewport({ ...world, z: world.u }, geometry.screen)))
    setDeskFade(tilted ? 1 : deskOff ? 0 : zoomOutProgress(pose.u / fitU))
  }
}
