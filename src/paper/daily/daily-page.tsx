// One day of the planner on its page: which layers it shows, in which order, and what each is given. The layers draw themselves
// and are drawn again only when what they are given changes.

import { memo, useEffect, useMemo } from 'react'
import { bookDateLang, dateStyleOf } from '../../core/calendar/date-style.ts'
import { isoWeekdayOfKey } from '../../core/calendar/daykey.ts'
import { dailyFaceKind, DailyPageGeometry as P, TIME_LOG_LAYOUT, type DailyFace } from '../../core/page/daily.ts'
import { paletteColour } from '../../core/page/ink.ts'
import { dayFaceOf } from '../../core/pageplan/faces.ts'
import {
  hiddenWeekdays,
  holidayHidesDay,
  isSkipped,
  isSkippedButWritten,
  weekdayHidesDay,
} from '../../core/pageplan/hiddendays.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { Category, DayKey, PlannerData, Task } from '../../core/records/types.ts'
import { dayTaskLayout, withNormalisedRows } from '../../core/tasks/rows.ts'
import type { RowLayout } from '../../core/text/text-fit.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { editStore, endEdit } from '../../ui/state/editing.ts'
import { PaperLayer } from '../frame/layer.tsx'
import { usePageScale, usePaperView } from '../frame/page-context.ts'
import { DailyRuling } from '../ruling/daily-ruling.tsx'
import { GatedNowLine } from '../ruling/now-line.tsx'
import { TimeLogRuling } from '../ruling/time-log-ruling.tsx'
import { DailyTaskLines } from '../tasks/task-lines.tsx'
import { PaintedCells } from '../timetable/painted-cells.tsx'
import { CommentBox } from './comment-box.tsx'
import { DailyDateHeader } from './date-header.tsx'
import { CommentDayOffToggle, DayOffStamp } from './day-off.tsx'
import { DailyDDayStrip } from './dday-strip.tsx'
import { HiddenDayTag, type HiddenDayReason } from './header-tags.tsx'
import { SkippedDayVeil } from './skipped-veil.tsx'
import { installFieldTidying } from './tidy.ts'
import { MarkerStats, TaskCountStat } from './total-time.tsx'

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

export const DailyPage = memo(function DailyPage({ day, interactive = true }: DailyPageProps) {
  const still = usePaperView().mode !== 'live'
  const scale = usePageScale()
  const stored = usePlannerStore((planner) => planner.day(day))
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  const defaultTheme = usePlannerStore((planner) => planner.data.prefs.defaultTheme)
  const dateStyle = usePlannerStore((planner) => dateStyleOf(planner.data))
  const language = usePlannerStore((planner) => bookDateLang(planner.data)) ?? currentLanguage()
  const face = usePlannerStore((planner) => dayFaceOf(planner.data, day))
  const skipped = usePlannerStore((planner) => isSkipped(planner.data, day))
  const veiled = usePlannerStore((planner) => isSkippedButWritten(planner.data, day))
  const hidden = usePlannerStore((planner) => hiddenReason(planner.data, day))

  const record = useMemo(() => withNormalisedRows(stored), [stored])
  const layout = dayTaskLayout(record.tasks, undefined, dailyFaceKind(face))
  const minutes = useMemo(() => countedMinutes(record.slots, pens), [record.slots, pens])
  const colour = paletteColour(record.theme ?? defaultTheme)
  const live = interactive && !still

  useEffect(installFieldTidying, [])
  useEffect(() => {
    // Writing on a day ends when its page is turned.
    if (live) return () => endEditsOfDay(day)
  }, [day, live])

  return (
    <div data-daily-day={day} data-daily-face={face} style={{ position: 'absolute', inset: 0 }}>
      <PaperLayer name="ruling">
        {face === 'tlog' ? (
          <TimeLogRuling taskRows={layout.rows} commentMenu={!still} contRows={continuedRows(layout)} />
        ) : (
          <DailyRuling taskRows={layout.rows} commentMenu={!still} face={face} />
        )}
      </PaperLayer>
      <PaperLayer name="date">
        <DailyDateHeader day={day} dateStyle={dateStyle} language={language} colour={colour} />
      </PaperLayer>
      <PaperLayer name="D-days">
        <DailyDDayStrip day={day} ddays={record.ddays} colour={colour} />
      </PaperLayer>
      <PaperLayer name="comment">
        <div data-share-comment="" style={{ display: 'contents' }}>
          {record.dayOff ? (
            <DayOffStamp accent={colour.accent} />
          ) : (
            <CommentBox day={day} comment={record.comment} interactive={live} />
          )}
        </div>
        {!still && (
          <CommentDayOffToggle day={day} dayOff={record.dayOff} accent={colour.accent} interactive={interactive} />
        )}
      </PaperLayer>
      <PaperLayer name="total">
        {face === 'tasks' ? (
          <TaskCountStat {...checkedTasks(record.tasks)} accent={colour.accent} />
        ) : (
          <MarkerStats minutes={minutes} accent={colour.accent} />
        )}
      </PaperLayer>
      <PaperLayer name="tasks">
        <DailyTaskLines day={day} face={face} accent={colour.accent} boxShift={boxShifts[face]} interactive={live} />
      </PaperLayer>
      {face === 'daily' && (
        <PaperLayer name="timetable">
          <PaintedCells slots={record.slots} pens={pens} />
          <GatedNowLine day={day} u={scale} accent={colour.accent} shown={live && !veiled} />
        </PaperLayer>
      )}
      {hidden && !skipped && !still && <HiddenDayTag reason={hidden} />}
      {veiled && <SkippedDayVeil interactive={live} />}
    </div>
  )
})

/** Ten minutes for every cell of a pen that counts. */
function countedMinutes(slots: readonly number[], pens: readonly Category[]): number {
  const counting = new Set(pens.filter((pen) => pen.counts).map((pen) => pen.id))
  return slots.reduce((minutes, pen) => (counting.has(pen) ? minutes + 10 : minutes), 0)
}

function checkedTasks(tasks: readonly Task[]): { done: number; marked: number } {
  const counted = tasks.filter((task) => !task.cx && task.mark !== 0)
  return { done: counted.filter((task) => task.mark === 1).length, marked: counted.length }
}

/** Rows below the first one of a task that takes several. */
function continuedRows({ items }: RowLayout): string {
  return items.flatMap(({ row, span }) => Array.from({ length: span - 1 }, (_, more) => row + more + 1)).join(',')
}

/** Why a shown day is one of the planner's days off. */
function hiddenReason(data: PlannerData, day: DayKey): HiddenDayReason | null {
  const list = hiddenWeekdays(data)
  if (!weekdayHidesDay(day, list)) return null
  if (holidayHidesDay(day, list)) return 'holiday'
  return isoWeekdayOfKey(day) >= 6 ? 'weekend' : 'offDay'
}

function endEditsOfDay(day: DayKey): void {
  if (editStore.getState().key?.split('|')[1] === day) endEdit()
}
