// Before a step is shown, the planner under it is brought to what the step speaks of.
import { currentHandFontId } from '../../../core/lettering/current-font.ts'
import { addDaysToKey } from '../../../core/calendar/day-key.ts'
import { periodOf } from '../../../core/calendar/period.ts'
import { weekKeyOf } from '../../../core/calendar/weeks.ts'
import { DailyPageGeometry } from '../../../core/daily/layout.ts'
import { freeRows } from '../../../core/lettering/text-fit.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { rectMidY } from '../../../core/base/rect.ts'
import { dayTaskLayout } from '../../../core/tasks/rows.ts'
import { timePose, WRITE_FOCUS_FRACTION } from '../../../core/touch/camera-pose.ts'
import { fullDayUntil, sampleTourDays } from '../../../core/tours/days.ts'
import type { GuideTourStep } from '../../../core/tours/touch/steps.ts'
import type { TourReturn } from '../../../core/tours/way-back.ts'
import { activePaperCamera } from '../../../devices/phone/camera/paper-camera.ts'
import { taskFitMode } from '../../../store/device/task-fit.ts'
import { weekStart } from '../../../store/device/week-start.ts'
import { canFlip } from '../../../store/nav/flip.ts'
import { clampPositionToBook, todayKey } from '../../../store/nav/moves.ts'
import { activePlanner, currentPos } from '../../../store/nav/nav-store.ts'
import { openDay, openMonth, openWeek, showFront } from '../../../store/nav/open.ts'
import { bookRange, clampWeekToBook } from '../../../store/nav/position.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { getTimetableClock } from '../../../ui/state/timetable-clock.ts'
import { nextFrame, pause, waitUntil } from '../../../ui/state/waiting.ts'
import { pagesOnScreen } from '../anchors.ts'
import { pagesAtRest, screenSettled } from '../screen.ts'
import { inTurn, isOnShelf, openBookId, openForTour, shelfBooks } from '../way-back.ts'

/**
 * The longest a step waits for a change of planner. The change itself is not called off and goes
 * on in the queue.
 */
const SWITCH_MS = 8000

/**
 * Made once for each run and handed to all its steps. Only `start` may change, when
 * leaveRoomToTurn moves it to an earlier day.
 */
export interface GuidePlaces {
  readonly ownBook: string | null
  readonly ownDay: DayKey
  readonly tourBook: string | null
  /** The full day that is looked at, the day that is practised on, and the week. */
  start: DayKey
  readonly practice: DayKey
  readonly week: DayKey
}

/** With the tour's planner open. */
export function guidePlaces(back: TourReturn, usesSample: boolean): GuidePlaces {
  const own = shelfBooks().filter(({ isSample }) => !isSample)
  // Undefined when the tour began in the sample or that planner is gone. The first own planner
  // then stands in for it, and its day is today.
  const began = own.find(({ id }) => id === back.book)
  const today = todayKey()
  const { day, week, last } = usesSample
    ? sampleTourDays(periodOf(activePlanner()!), today, weekStart(), plannerStore.getState().data.days)
    : { day: today, week: today, last: today }
  // From the planner's last week one could not turn on.
  const isLastWeek = usesSample && week === weekKeyOf(last, weekStart())
  return {
    ownBook: (began ?? own[0])?.id ?? back.book,
    ownDay: began && back.kind === 'daily' && !back.front ? back.day : today,
    tourBook: openBookId(),
    start: day,
    practice: last,
    week: isLastWeek ? addDaysToKey(week, -7) : week,
  }
}

/** Gives up as soon as the step is no longer `wanted`. */
export async function prepareGuideScene(
  step: GuideTourStep,
  places: GuidePlaces,
  paintRow: number,
  wanted: () => boolean,
): Promise<void> {
  const book = step.scene === 'mine' ? places.ownBook : places.tourBook
  // The conditions are tested when the turn comes, not when it is queued: by then the step may
  // have been left or the planner be open already.
  const open = () => inTurn(async () => wanted() && isOnShelf(book) && book !== openBookId() && openForTour(book))
  // The order matters: pages come to rest and writing ends before the planner changes, the page is
  // turned before the camera aims at it, and the two frames give the result time to be drawn
  // before rest is asked for.
  const stages = [
    () => waitUntil(pagesAtRest, 3000),
    endEdit,
    () => Promise.race([open(), pause(SWITCH_MS)]),
    // A page that is zoomed into is not turned from.
    () => step.scene !== 'time' && step.scene !== 'write' && activePaperCamera()?.go('page', { haptic: false }),
    () => bringPage(step, places, wanted),
    () => leaveRoomToTurn(step, places, wanted),
    () => aimCamera(step, paintRow),
    () => nextFrame().then(nextFrame),
    async () => {
      // Leaving the step also ends this wait, without a warning. After 8 seconds the step is shown
      // regardless, so a restless page cannot hold the tour for ever.
      if (!(await waitUntil(() => !wanted() || screenSettled(), 8000)))
        console.warn(`[tour] ${step.id} is shown without its page having come to rest`)
    },
  ]
  // Asked anew before each stage. A stage that has begun runs on unless it asks for itself, which
  // is why some are handed `wanted`.
  for (const stage of stages) if (wanted()) await stage()
}

/**
 * A move may not arrive the first time, so the page is compared again after each one. It stops
 * once moveFor finds nothing to do, and after three tries the step goes on with whatever page is
 * there.
 */
async function bringPage(step: GuideTourStep, places: GuidePlaces, wanted: () => boolean): Promise<void> {
  for (let tries = 0; tries < 3 && wanted(); tries++) {
    const move = moveFor(step, places)
    if (!move) return
    move()
    await nextFrame()
    await waitUntil(() => !wanted() || screenSettled(), 2500)
  }
}

/** Null when the page is shown already. */
function moveFor({ scene, day, tries }: GuideTourStep, places: GuidePlaces): (() => void) | null {
  const at = currentPos()
  const book = activePlanner()
  if (scene === 'home') return at.kind === 'monthly' && !at.front ? null : () => openMonth(places.start)
  if (scene === 'front') return at.kind === 'daily' && at.front === 'motto' ? null : () => showFront('motto', 'daily')
  // A front page or a further slot of the same day does not count as being there, even when the
  // day matches.
  const plain = !at.front && !at.slot
  if (scene === 'weekly')
    return at.kind === 'weekly' && plain && at.week === clampWeekToBook(places.week, bookRange(book))
      ? null
      : () => openWeek(places.week)
  const onDay = at.kind === 'daily' && plain
  // One turns from the page that lies in front of one.
  if (tries === 'turn' && onDay && at.day <= places.start && canFlip(1)) return null
  const wantedDay = day ? places[day] : places.ownDay
  // Clamped before comparing: a day outside the planner would never equal the page shown, and all
  // three tries would be spent on it.
  const target = clampPositionToBook({ ...at, kind: 'daily', day: wantedDay, front: null, slot: 0 }, book).day
  return onDay && at.day === target ? null : () => openDay(target)
}

/** Where two pages lie open and the second is the planner's last, a turn would lead to the back cover. */
async function leaveRoomToTurn(step: GuideTourStep, places: GuidePlaces, wanted: () => boolean): Promise<void> {
  const { start, practice } = places
  // Without the sample both days are today, and there is no earlier day to make room with.
  if (step.day !== 'start' || start === practice || !pagesOnScreen('daily', start).length) return
  if (!pagesOnScreen('daily', practice).length) return
  const { days } = plannerStore.getState().data
  // If the 30th and 31st lie open and the 31st is the practice day, the search is given the 29th
  // as its latest day. The new start is kept in `places`, so later steps speak of the same day.
  places.start = fullDayUntil(addDaysToKey(start, -1), periodOf(activePlanner()!).start, days)
  // moveFor reads the changed start: the 30th now lies after it, so the page no longer passes as
  // one to turn from and is moved back.
  await bringPage(step, places, wanted)
}

function aimCamera({ scene }: GuideTourStep, paintRow: number): void {
  const camera = activePaperCamera()
  if (!camera) return
  const area = camera.aims.pageArea
  if (scene === 'write') {
    const layout = dayTaskLayout(
      plannerStore.getState().day(currentPos().day).tasks,
      taskFitMode(),
      'daily',
      undefined,
      currentHandFontId(),
    )
    // The first row without writing, or the last one when the page is full: with 10 rows that is
    // index 9.
    const row = DailyPageGeometry.taskRowRect(freeRows(layout)[0] ?? layout.rows - 1, layout.rows)
    camera.go('write', {
      haptic: false,
      focus: { designY: rectMidY(row), screenY: area.y + area.height * WRITE_FOCUS_FRACTION },
    })
  } else if (scene === 'time' && camera.reaim().shown.face === 'daily') {
    // `paintRow` is a stored row; the clock's settings decide at which row it is displayed.
    // Passing it as both ends aims the camera at that single row.
    const row = getTimetableClock().displayRow(paintRow)
    camera.moveTo('time', timePose(area, row, row), 'spring')
  } else if (camera.view !== 'page') camera.go('page', { haptic: false })
}
