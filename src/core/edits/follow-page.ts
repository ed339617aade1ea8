// What somebody has added to a page while another person moved that to another day goes there, too.
import { deepCopy } from '../base/json.ts'
import { sameWords } from '../base/text-changes.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { hasDDay, MAX_DDAYS } from '../ddays/ddays.ts'
import { mergeWords } from '../joint-text/merge-words.ts'
import { dayLinks, MOST_LINKS, storedDayLinks, writeDayLinks } from '../links/day-links.ts'
import { joinedDay } from '../merge/planner.ts'
import { dayRecordOf } from '../page-plan/written-days.ts'
import { emptyDay } from '../records/day.ts'
import type { DayDraft, DayKey, DDay, PlannerDraft } from '../records/types.ts'
import { untouchedRuleOf } from '../repeats/repeating-tasks.ts'
import { addTaskAtRow, partnerTaskIds } from '../tasks/rows.ts'
import { cutTimeLogMemo, setTimeLogMemo, timeLogMemo } from '../time-log/time-log.ts'
import { editDayRecord, readDayRecord, takeTaskTo } from './day.ts'
import { handmadeDDays } from './dday-stamps.ts'
import { moveAttached } from './redate.ts'

/** The page lies on its new day already, and keeps all that is there. What finds no room stays where it was written. */
export function followPage(data: PlannerDraft, from: DayKey, to: DayKey, weekStart: WeekStartNumber): void {
  const partner = partnerTaskIds(data.ext)
  for (const task of readDayRecord(data, from).tasks)
    if (!untouchedRuleOf(data, from, task))
      takeTaskTo(data, from, task.id, to, (day, moved) =>
        addTaskAtRow(day, moved, task.row ?? 0, 'wrap', 'daily', partner),
      )
  moveAttached(data, from, to, weekStart)
  followOwn(data, from, to)
}

/** What the day says itself, without its tasks and what is stuck on its page. */
export function followOwn(data: PlannerDraft, from: DayKey, to: DayKey): void {
  followLinks(data, from, to)
  followMemo(data, from, to)
  followRest(data, from, to)
}

function followLinks(data: PlannerDraft, from: DayKey, to: DayKey): void {
  const left = storedDayLinks(data, from) ?? []
  if (!left.length) return
  const page = readDayRecord(data, to)
  const there = dayLinks(data, to, page, 'daily')
  const more = left.filter(({ u }) => !there.some((link) => link.u === u))
  const room = Math.max(0, MOST_LINKS - there.length)
  writeDayLinks(data, to, [...there, ...more.slice(0, room)], page)
  writeDayLinks(data, from, more.slice(room))
}

/** It came back whole for what was added, and so may begin with the words that have moved. */
function followMemo(data: PlannerDraft, from: DayKey, to: DayKey): void {
  const [there, left] = [to, from].map((day) => timeLogMemo(data, day)) as [string, string]
  const [words, others] = [there, left].map((memo) => memo.split(/\s+/)) as [string[], string[]]
  const known = sameWords(words, others).map(([at]) => words[at])
  const both = mergeWords(there, known.join(' '), left)
  if (!left || cutTimeLogMemo(both) !== both) return
  setTimeLogMemo(data, from, '')
  setTimeLogMemo(data, to, both)
}

/** The hours, the texts and the D-days of the day itself, but for those that write themselves: each day has its own. */
function followRest(data: PlannerDraft, from: DayKey, to: DayKey): void {
  const left = dayRecordOf(data, from)
  if (!left) return
  const page = readDayRecord(data, to)
  const room = Math.max(0, MAX_DDAYS - page.ddays.length)
  const othersThan = ({ id }: DDay) => page.ddays.filter((dday) => dday.id !== id)
  const ddays = handmadeDDays(data, from)
    .filter((dday) => !hasDDay(othersThan(dday), dday))
    .slice(0, room)
  const joined = joinedDay(page, { ...left, tasks: [], ddays })
  const staying = left.ddays.filter(({ id }) => !ddays.some((dday) => dday.id === id))
  const stays = deepCopy({ ...emptyDay(), tasks: left.tasks, ddays: staying }) as DayDraft
  editDayRecord(data, to, (day) => void Object.assign(day, deepCopy(joined)))
  editDayRecord(data, from, (day) => {
    delete day.theme
    Object.assign(day, stays)
  })
}
