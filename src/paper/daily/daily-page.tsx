// One day of the planner on its page: which layers it shows, in which order, and what each is given. The layers draw themselves
// and are drawn again only when what they are given changes.

import type { HandFontId } from '../../core/lettering/hand-fonts.ts'
import { useHandFontId } from '../text/use-hand-font.ts'
import { memo, useEffect } from 'react'
import { remembered } from '../../core/base/produce.ts'
import { bookDateLang, dateStyleOf } from '../../core/calendar/date-style.ts'
import { isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { dailyFaceLabel } from '../../core/daily/texts.ts'
import { dailyFaceKind, DailyPageGeometry as P, TIME_LOG_LAYOUT, type DailyFace } from '../../core/daily/layout.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { dayFaceOf } from '../../core/page-plan/faces.ts'
import { hiddenWeekdays, holidayHidesDay, isSkipped, weekdayHidesDay } from '../../core/page-plan/hidden-days.ts'
import { pagesAroundDay } from '../../core/page-plan/sequence.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey, PlannerData, Task } from '../../core/records/types.ts'
import { partnerTaskIds, dayTaskLayout, withNormalisedRows, type LongTaskMode } from '../../core/tasks/rows.ts'
import type { RowLayout } from '../../core/lettering/text-fit.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { countedMinutes, dayMarkerTotals, statsHeadlineOf, todayTaskCount } from '../../core/timetable/day-options.ts'
import { doneOfMarked } from '../../core/tasks/marks.ts'
import { placeOfEditKey } from '../../store/edit-keys.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { useLiveDays } from '../../store/nav/live-days.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { useTaskFitMode } from '../../store/device/task-fit.ts'
import type { PlannerState } from '../../store/types.ts'
import { beforeFirstNeed } from '../../ui/after-start.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { editStore, endEdit, whileShown } from '../../ui/state/editing.ts'
import { useTimetableClock } from '../../ui/state/timetable-clock.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { usePageScale, usePaperView } from '../frame/page-context.ts'
import { DayLinkBox } from '../links/link-box.tsx'
import { DailyRuling } from '../ruling/daily-ruling.tsx'
import { GatedNowLine } from '../ruling/now-line.tsx'
import { DailyTaskLines } from '../tasks/task-lines.tsx'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { DailyTimetable } from '../timetable/daily-timetable.tsx'
import { TimetableMenu } from '../timetable/start-hour-menu.tsx'
import { useShownSlots } from '../timetable/stroke-draft.ts'
import { CommentBox } from './comment-box.tsx'
import { dailyPageTasks } from '../calendar-link/state.ts'
import { DailyDateHeader } from './date-header.tsx'
import { CommentDayOffToggle, DayOffStamp } from './day-off.tsx'
import { DailyDDayStrip } from './dday-strip.tsx'
import { DailyHabits } from './habit-row.tsx'
import { HiddenDayTag, KeptTag, type HiddenDayReason } from './header-tags.tsx'
import { MarkerStats, TaskCountStat } from './total-time.tsx'
import { useVeiled } from './veiled.ts'
import { WordmarkLink } from './wordmark-link.tsx'

/**
 * These four parts belong to the tlog face alone and come through dynamic imports, so the other
 * faces can be drawn without their code. Each loader picks the named export out of its module.
 */
const TimeLogRuling = beforeFirstNeed(async () => (await import('../ruling/time-log-ruling.tsx')).TimeLogRuling)
const TimeLogLabels = beforeFirstNeed(async () => (await import('../timetable/log/labels.tsx')).TimeLogLabels)
const TimeLogMemo = beforeFirstNeed(async () => (await import('../timetable/log/memo.tsx')).TimeLogMemo)
const TimeLogStrip = beforeFirstNeed(async () => (await import('../timetable/log/strip.tsx')).TimeLogStrip)

export interface DailyPageProps {
  readonly day: DayKey
  /** False for a page that is only looked at. */
  readonly interactive?: boolean
}

/** How far right of the daily face the check boxes stand. */
const boxShifts: Record<DailyFace, number> = {
  daily: 0,
  tasks: P.timeRight - P.leftEnd,
  tlog: TIME_LOG_LAYOUT.tasks.boxShift,
}

/**
 * Works out once what the day permits and hands the answers down as plain props, so the memoised
 * layers can compare them cheaply. The order of the layers matters, since a later one lies over an
 * earlier one and takes the press: the heading menu stands before the timetable on touch forms and
 * after it elsewhere. Which layers exist depends on the face: links are left out of tlog, the
 * timetable belongs to daily, and the tasks face has neither a timetable nor its menu.
 */
export const DailyPage = memo(function DailyPage({ day, interactive = true }: DailyPageProps) {
  // Any view other than the live one counts as still. There the toggle of the comment, the heading
  // menu, the line of the current time and the tag of a hidden day are left out, and no layer
  // takes input.
  const still = usePaperView().mode !== 'live'
  // Both must hold, and they are not the same: a page with interactive set to false in a live view
  // still shows its menus' places, but they do not react.
  const live = interactive && !still
  const scale = usePageScale()
  // Each selects a part that keeps its identity while something else on the day is written.
  const accent = usePlannerStore((planner) => dayColour(planner, day).accent)
  const face = usePlannerStore((planner) => dayFaceOf(planner.data, day))
  const skipped = usePlannerStore((planner) => isSkipped(planner.data, day))
  const veiled = useVeiled(day)
  const hidden = usePlannerStore((planner) => hiddenReason(planner.data, day))
  const kept = usePlannerStore((planner) => isKeptPage(planner, day))
  // Nobody writes under the veil, and what has a gesture of its own rests on every skipped day.
  const writable = live && !veiled
  // The two part ways on a skipped day without the veil. There writable is true, so comment, tasks
  // and links take input, while editable is false and the date button, the habits, the heading
  // menu, the time log and the wordmark link stay off.
  const editable = live && !skipped
  const clock = useTimetableClock()
  // A skipped day gets no tag for being hidden, even when its weekday is on the list. The tag for
  // a kept page also receives this value, so it knows what stands beside it.
  const shownAsHidden = skipped || still ? null : hidden
  // Its letters reach into the first hour. There a mouse means the letter that it points at, and a finger the time.
  const heading = face !== 'tasks' && !still && (
    <TimetableMenu accent={accent} interactive={editable} strip={face === 'tlog'} />
  )

  // The hook runs in each render, as React requires, and learns through its second argument
  // whether the day counts as live.
  useLiveDays([day], live)
  // What whileShown returns becomes the cleanup of the effect. React runs it when the day or live
  // changes and when the page is unmounted. A page that is not live registers nothing.
  useEffect(() => {
    // Writing on a day ends when its page is turned.
    if (live) return whileShown(`daily ${day}`, () => endEditsOfDay(day))
  }, [day, live])

  return (
    <div
      data-daily-day={day}
      data-daily-face={face}
      role={face === 'daily' ? undefined : 'group'}
      aria-label={dailyFaceLabel(face, day)}
      style={{ position: 'absolute', inset: 0 }}
    >
      <Boundary name="ruling">
        <Ruling day={day} face={face} still={still} />
      </Boundary>
      <Boundary name="head">
        <Head day={day} writable={writable} movable={editable} kept={kept} />
      </Boundary>
      <Boundary name="comment">
        <Comment day={day} accent={accent} interactive={writable} still={still} />
      </Boundary>
      <Boundary name="total">
        {face === 'tasks' ? <CheckedTasks day={day} accent={accent} /> : <DayTotal day={day} accent={accent} />}
      </Boundary>
      <Boundary name="tasks">
        <DailyTaskLines day={day} face={face} accent={accent} boxShift={boxShifts[face]} interactive={writable} />
      </Boundary>
      {face !== 'tlog' && (
        <Boundary name="links">
          <div data-share-memo="" style={{ display: 'contents' }}>
            <DayLinkBox day={day} face={face} interactive={writable} />
          </div>
        </Boundary>
      )}
      <Boundary name="habits">
        <DailyHabits day={day} interactive={editable} />
      </Boundary>
      {isTouchForm() && heading}
      {face === 'daily' && (
        <Boundary name="timetable">
          <DailyTimetable day={day} accent={accent} interactive={writable} />
          <GatedNowLine day={day} u={scale} accent={accent} clock={clock} shown={!still && !veiled} />
        </Boundary>
      )}
      {face === 'tlog' && (
        <Boundary name="time log">
          <TimeLogLabels day={day} accent={accent} interactive={editable} />
          <TimeLogStrip day={day} accent={accent} interactive={editable} />
          <TimeLogMemo day={day} interactive={editable} />
        </Boundary>
      )}
      {!isTouchForm() && heading}
      {shownAsHidden && <HiddenDayTag reason={shownAsHidden} />}
      {kept && <KeptTag beside={shownAsHidden} accent={accent} />}
      {editable && <WordmarkLink />}
    </div>
  )
})

/**
 * Remembered, because layoutOf runs inside store selectors. A selector that built a new object on
 * each call would look changed after every write to the store.
 */
const orderedDay = remembered(withNormalisedRows)

/**
 * Turns the tasks of a day into rows: the rows are normalised, the tasks to show are picked for a
 * live or still view, and these are laid out for the face, the mode for long tasks and the font.
 * Mode, view and font come in as arguments because they live outside the planner state. Whatever
 * else the layout should depend on has to be passed in the same way.
 */
function layoutOf(
  planner: PlannerState,
  day: DayKey,
  face: DailyFace,
  mode: LongTaskMode,
  still: boolean,
  font: HandFontId,
): RowLayout {
  const { shown } = dailyPageTasks(orderedDay(planner.day(day)).tasks, still)
  return dayTaskLayout(shown, mode, dailyFaceKind(face), partnerTaskIds(planner.data.ext), font)
}

/**
 * The day's own theme goes first, and the default from the preferences steps in when it is null or
 * undefined. The page selects just the accent from the result, while Head selects the whole colour
 * and so relies on getting the same object back for the same theme.
 */
function dayColour(planner: PlannerState, day: DayKey) {
  return paletteColour(planner.day(day).theme ?? planner.data.prefs.defaultTheme)
}

/**
 * Gives the ruling the row layout of the day's tasks, so that its lines agree with tasks that take
 * several rows. It selects the results of the layout and not the tasks, so an edit that leaves the
 * rows as they were need not draw the ruling again.
 */
const Ruling = memo(function Ruling({ day, face, still }: { day: DayKey; face: DailyFace; still: boolean }) {
  // The returned value is not needed. The call makes this component draw again when the version of
  // the fonts changes, and the selectors below then ask for the layout anew.
  useFontsVersion()
  const mode = useTaskFitMode()
  const clock = useTimetableClock()
  const font = useHandFontId()
  const rows = usePlannerStore((planner) => layoutOf(planner, day, face, mode, still, font).rows)
  // Selected as text, so that two layouts with the same continued rows compare as equal. A task at
  // row 4 with a span of 3 adds 5 and 6, giving "5,6", and a task with a span of 1 adds nothing.
  const continued = usePlannerStore((planner) => continuedRows(layoutOf(planner, day, face, mode, still, font)))
  // Reduced to a boolean inside the selector, so the ruling hears of the setting when the answer
  // flips and not for other changes to the planner.
  const countsTasks = usePlannerStore((planner) => statsHeadlineOf(planner.data) === 'tasks')
  const form = { taskRows: rows, commentMenu: !still, timetableMenu: !still, clock, doneLabel: countsTasks }
  // The continued rows go to the time log alone. DailyRuling serves both other faces and therefore
  // needs to be told which one it draws.
  return face === 'tlog' ? <TimeLogRuling {...form} contRows={continued} /> : <DailyRuling {...form} face={face} />
})

/**
 * Two permissions, because they differ on a skipped day without the veil: writable opens the D-day
 * strip, while movable, which is the page's editable, decides whether the date is a button.
 */
interface HeadProps {
  readonly day: DayKey
  readonly writable: boolean
  readonly movable: boolean
  readonly kept: boolean
}

const Head = memo(function Head({ day, writable, movable, kept }: HeadProps) {
  const colour = usePlannerStore((planner) => dayColour(planner, day))
  const dateStyle = usePlannerStore((planner) => dateStyleOf(planner.data))
  // A planner without a date language of its own falls back to the language of the app, which is
  // read while drawing.
  const language = usePlannerStore((planner) => bookDateLang(planner.data)) ?? currentLanguage()
  const ddays = usePlannerStore((planner) => planner.day(day).ddays)
  return (
    <>
      <DailyDateHeader
        day={day}
        dateStyle={dateStyle}
        language={language}
        colour={colour}
        movable={movable}
        kept={kept}
      />
      <DailyDDayStrip day={day} ddays={ddays} colour={colour} interactive={writable} />
    </>
  )
})

interface CommentProps {
  readonly day: DayKey
  readonly accent: string
  readonly interactive: boolean
  readonly still: boolean
}

/**
 * The toggle stands outside the shared wrapper and stays on a day off, so the day can be switched
 * back from the same place. A still view leaves it out but keeps the stamp or the comment.
 */
const Comment = memo(function Comment({ day, accent, interactive, still }: CommentProps) {
  const comment = usePlannerStore((planner) => planner.day(day).comment)
  // A day off changes what is drawn and not what is stored. The comment remains in the record and
  // shows again once the flag is cleared.
  const dayOff = usePlannerStore((planner) => planner.day(day).dayOff)
  return (
    <>
      {!still && <CommentDayOffToggle day={day} dayOff={dayOff} accent={accent} interactive={interactive} />}
      <div data-share-comment="" style={{ display: 'contents' }}>
        {dayOff ? (
          <DayOffStamp accent={accent} />
        ) : (
          <CommentBox day={day} comment={comment} interactive={interactive} />
        )}
      </div>
    </>
  )
})

/** The painted time, which follows a stroke while it is drawn, or the day's done tasks; below them the times of the markers. */
const DayTotal = memo(function DayTotal({ day, accent }: { day: DayKey; accent: string }) {
  const slots = useShownSlots(day)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const headline = usePlannerStore((planner) => statsHeadlineOf(planner.data))
  // While the headline is the time, the tasks are not needed, and the constant stands in for them.
  // Ticking a task then leaves this selection unchanged.
  const tasks = usePlannerStore((planner) => (headline === 'tasks' ? planner.day(day).tasks : noTasks))
  const { startHour } = useTimetableClock()
  const catalog = useMarkerCatalog()
  // The last of the hooks. They stay above the early return below, since React needs the same
  // hooks in the same order whichever headline is chosen.
  const markers = usePlannerStore((planner) => dayMarkerTotals(planner.data, day, startHour, catalog))
  // Painting fades the figure in; another page just shows its own.
  if (headline === 'time')
    return <MarkerStats key={day} minutes={countedMinutes(slots, pens)} accent={accent} markers={markers} />
  const { done, total } = todayTaskCount(tasks)
  return <TaskCountStat done={done} marked={total} accent={accent} ring={false} markers={markers} />
})

/**
 * One shared array. A literal inside the selector would be a new object on each call and would
 * look like a change.
 */
const noTasks: readonly Task[] = []

/**
 * Stands in for DayTotal on the tasks face. It counts done tasks among the marked ones whatever
 * the headline setting says, and passes no marker times.
 */
const CheckedTasks = memo(function CheckedTasks({ day, accent }: { day: DayKey; accent: string }) {
  const tasks = usePlannerStore((planner) => planner.day(day).tasks)
  return <TaskCountStat {...doneOfMarked(tasks)} accent={accent} />
})

/** Rows below the first one of a task that takes several. */
const continuedRows = remembered(({ items }: RowLayout) =>
  items.flatMap(({ row, span }) => Array.from({ length: span - 1 }, (_, more) => row + more + 1)).join(','),
)

/** Why a shown day is one of the planner's days off. */
function hiddenReason(data: PlannerData, day: DayKey): HiddenDayReason | null {
  // The checks run from the general to the particular. A day that the list does not hide has no
  // reason at all, and a holiday is named before the weekday is looked at, so a holiday on a
  // Saturday gives 'holiday' and not 'weekend'.
  const list = hiddenWeekdays(data)
  if (!weekdayHidesDay(day, list)) return null
  if (holidayHidesDay(day, list)) return 'holiday'
  // ISO weekdays run from 1 for Monday to 7 for Sunday, so 6 and 7 are the weekend. A hidden
  // Wednesday is 3 and gives 'offDay'.
  return isoWeekdayOfKey(day) >= 6 ? 'weekend' : 'offDay'
}

/** Whether another page stands in the day's place, and this one was written before. */
function isKeptPage(planner: PlannerState, day: DayKey): boolean {
  // Without an open book there is no sequence of pages to ask, and the answer is false. The result
  // is a plain boolean, so the selector stays stable even if the lookup builds a new object.
  const book = planner.activeBook()
  return !!book && pagesAroundDay(planner.data, book, day, weekStartDay()).main !== undefined
}

function endEditsOfDay(day: DayKey): void {
  // Ends the edit only when its key belongs to this day. In leafing from the 11th to the 12th, the
  // cleanup for the 11th leaves an edit alone that has already begun on the 12th.
  if (placeOfEditKey(editStore.getState().key) === day) endEdit()
}
