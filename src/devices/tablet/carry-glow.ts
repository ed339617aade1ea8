// A task that is carried from the left page of the open book flies over to its new line on the right one.
import type { Rect } from '../../core/base/rect.ts'
import { dailyFaceKind, DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { readDayRecord } from '../../core/edits/day.ts'
import { currentHandFont, handFontSize } from '../../core/lettering/current-font.ts'
import { hexWithAlpha, PAPER_INK, paletteColour } from '../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { dayTaskLayout, partnerTaskIds, withNormalisedRows } from '../../core/tasks/rows.ts'
import { carriedTasks } from '../../core/tasks/carried.ts'
import type { TabletBook } from '../../core/touch/tablet-layout.ts'
import { toScreenRect } from '../../core/touch/zoom-view.ts'
import { deskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { zoomController } from './zoom.ts'

/** Told of edits, and not of another planner coming up. The answer ends it. */
export function onPlannerEdit(listener: (before: PlannerData, data: PlannerData) => void): () => void {
  return plannerStore.subscribe(({ data, dataOf }, before) => {
    // An edit replaces the data while dataOf stays the same; when another planner comes up, dataOf
    // changes too.
    if (data !== before.data && dataOf === before.dataOf) listener(before.data, data)
  })
}

/**
 * Each edit is compared with the data before it, and every task found to have been carried from
 * the left day to the right one gets its own flight. Nothing flies outside the daily view, while a
 * page is turning, or when either side has no day.
 */
export function flyCarriedTasks(book: TabletBook): () => void {
  return onPlannerEdit((before, data) => {
    const { view } = deskSpreadView.getState()
    const [from, to] = view?.kind === 'daily' && !view.turning ? view.dated : []
    if (!from || !to) return
    for (const { task, source } of carriedTasks(before, data, from, to)) {
      // Both places are worked out from the data after the edit, the source on the left page and
      // the new task on the right, each through the zoom of this moment.
      const start = taskRowPlace(data, from, source.id, toScreenRect(zoomController.view, book.verso))
      const end = taskRowPlace(data, to, task.id, toScreenRect(zoomController.view, book.recto))
      const { accent } = paletteColour(readDayRecord(data, to).theme ?? data.prefs.defaultTheme)
      // A task that has no place on its page gives null, and then the flight is left out.
      if (start && end) flyCarry(start.rect, end, accent)
    }
  })
}

interface RowPlace {
  readonly rect: Rect
  readonly fontSize: number
  /** The first line. */
  readonly text: string
}

/** Where a task is written on a daily page that lies at `page`. */
export function taskRowPlace(data: PlannerData, day: DayKey, id: string, page: Rect): RowPlace | null {
  // The row and the size depend on the face, the fit mode, the partner tasks and the hand, so the
  // layout is given all of them. A change in how the page is laid out must be followed here, or
  // the words land beside their line.
  const face = dailyFaceKind(dayFaceOf(data, day))
  const { tasks } = withNormalisedRows(readDayRecord(data, day))
  const { items, rows, scale } = dayTaskLayout(
    tasks,
    taskFitMode(),
    face,
    partnerTaskIds(data.ext),
    currentHandFont().id,
  )
  // The items run in the order of the tasks. An unknown id gives the index -1, hence no item, and
  // the answer is null.
  const item = items[tasks.findIndex((task) => task.id === id)]
  if (!item) return null
  // The scale from design units to the given page: a page twice as wide as its design gives 2, and
  // the text comes out twice as large.
  const [u, pitch] = [page.width / PAGE_DESIGN_SIZE.daily.width, P.taskPitch(rows)]
  // Still in design units: row 3 at a pitch of 20 lies 60 below the top of the grid. The scale is
  // applied only in the returned rectangle.
  const row = { x: P.taskTextX, y: P.gridTop + item.row * pitch, width: P.taskTextWidthFor(face), height: pitch }
  const [text, size, hand] = [item.lines[0] ?? '', P.taskFont * scale * item.fit, currentHandFont()]
  return {
    rect: toScreenRect({ ...page, z: u }, row),
    fontSize: handFontSize(size, hand) * u,
    text,
  }
}

/**
 * Up to three elements play: a glow on the new line, a cover that hides it, and the words in
 * flight. With reduced motion only the glow is left, and it begins at once.
 */
function flyCarry(from: Rect, { rect: to, fontSize, text }: RowPlace, accent: string): void {
  const still = prefersReducedMotion()
  // A little lower than the row and 4 wider on either side. A row at y 100 and 40 high gets a glow
  // from 103.2 to 136.8.
  const glow = { x: to.x - 4, y: to.y + 0.08 * to.height, width: to.width + 8, height: 0.84 * to.height }
  play(
    box('tb-carry-glow', glow, hexWithAlpha(accent, 0.22)),
    { opacity: [0, 1, 0], offset: [0, 0.25, 1] },
    {
      duration: 1100,
      delay: still ? 0 : 520,
      easing: 'ease-out',
    },
  )
  if (still) return
  // The new line is there already, and is hidden until its words land on it.
  const cover = { ...to, y: to.y + 0.06 * to.height, height: 0.82 * to.height }
  // The cover is opaque for 0.85 of 720 ms, which is 612 ms, and fades while the words land at 640
  // ms.
  play(box('tb-carry-glow', cover, PAPER_INK.paper), { opacity: [1, 1, 0], offset: [0, 0.85, 1] }, { duration: 720 })

  const words = box('tb-carry', to)
  words.textContent = text
  Object.assign(words.style, { fontSize: `${fontSize}px`, fontFamily: currentHandFont().stack, color: PAPER_INK.text })
  // The words' box lies at the new line, so the flight is an offset back to the start that shrinks
  // to nothing.
  const [dx, dy] = [from.x - to.x, from.y - to.y]
  // With a dx of -400 and a dy of 100 the rise is 48. At the third step that gives -180px across
  // and 45 - 48 = -3px down. A short way still rises by 28.
  const rise = Math.max(28, 0.12 * Math.abs(dx))
  const at = (offset: number, way: number, up: number, angle: number, scale: number, shadow: string) => ({
    offset,
    transform: `translate(${way * dx}px, ${way * dy - up * rise}px) rotate(${angle}deg) scale(${scale})`,
    opacity: offset > 0 ? 1 : 0,
    textShadow: shadow,
  })
  const flight = [
    at(0, 1, 0, 0, 1, 'none'),
    at(0.18, 0.88, 0.5, -2, 1.06, '0 6px 8px rgba(0, 0, 0, 0.18)'),
    at(0.55, 0.45, 1, -1, 1.08, '0 10px 12px rgba(0, 0, 0, 0.16)'),
    at(1, 0, 0, 0, 1, 'none'),
  ]
  // The fill holds the words at their landing place while they fade.
  words.animate(flight, { duration: 640, easing: 'cubic-bezier(0.3, 0, 0.2, 1)', fill: 'both' })
  // The fill here must not reach backwards: this later animation would then hold the words at full
  // opacity from the start and override their fading in.
  play(words, { opacity: [1, 0] }, { duration: 120, delay: 640, fill: 'forwards' })
}

/**
 * The element is added to the body straight away and hidden from screen readers, as the real line
 * already carries the text. Whoever calls it must play it, or it stays.
 */
function box(className: string, { x, y, width, height }: Rect, background = ''): HTMLElement {
  const element = Object.assign(document.createElement('div'), { className, ariaHidden: 'true' })
  Object.assign(element.style, {
    left: `${x}px`,
    top: `${y}px`,
    width: `${width}px`,
    height: `${height}px`,
    background,
  })
  return document.body.appendChild(element)
}

/** The element is gone with its animation. */
function play(element: HTMLElement, frames: PropertyIndexedKeyframes, timing: KeyframeAnimationOptions): void {
  // The caller's timing comes last, so its own fill replaces the usual one. That one reaches over
  // a delay too, which keeps the glow unseen until it begins.
  const animation = element.animate(frames, { fill: 'both', ...timing })
  animation.onfinish = animation.oncancel = () => element.remove()
}
