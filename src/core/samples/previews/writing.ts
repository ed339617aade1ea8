// Writing that the demo planners lack for a look that they do not use themselves.
import { addDaysToKey } from '../../calendar/day-key.ts'
import { writeMonthEvent } from '../../monthly/events.ts'
import { extRecord, extRemove, extSet } from '../../records/ext-bag.ts'
import type { DayKey, PlannerDraft } from '../../records/types.ts'
import { setTimeLogMemo, timeLogKey, timeLogNamespaceOf } from '../../time-log/time-log.ts'
import { type Mood, type Weather, weekDiaryNamespace } from '../../weekly/diary.ts'
import { type SampleText, say } from '../sample-text.ts'
import { PREVIEW_TIME } from './planners.ts'

/**
 * The position in the list is the distance in days from the first, so the order here is the order
 * in the week.
 */
const DIARY: readonly (readonly [SampleText, Weather, Mood])[] = [
  [
    ['아침 공기가 좋아서 한 정거장 먼저 내려 걸었다.', 'The air was so good that I got off a stop early and walked.'],
    'sun',
    'happy',
  ],
  [
    ['빌린 책을 다 읽었다. 마지막 장은 두 번.', 'Finished the library book. Read the last chapter twice.'],
    'cloud',
    'calm',
  ],
  [['빗소리를 들으며 수제비를 끓였다.', 'Made soup and listened to the rain.'], 'rain', 'calm'],
  [['오래 못 본 친구가 불쑥 전화를 했다!', 'An old friend called out of the blue!'], 'sun', 'excited'],
  [['창가 화분에 새 잎이 하나 났다.', 'The plant by the window has a new leaf.'], 'sun', 'happy'],
]

/** Five days from `first` on; what is written there stays. */
export function addSampleWeekDiary(data: PlannerDraft, first: DayKey): void {
  for (const [at, [words, wx, mood]] of DIARY.entries()) {
    const day = addDaysToKey(first, at)
    const stored = extRecord(data, weekDiaryNamespace(day), day)
    // Only a stored text protects a day. A record without one keeps its other fields, but gets the
    // text, weather, mood and time from here.
    if (!stored?.text)
      extSet(data, weekDiaryNamespace(day), day, { ...stored, text: say(words), wx, mood, t: PREVIEW_TIME })
  }
}

/** A day with notes, memos or links would show as the daily page, so these go. */
export function addSampleTimeLog(data: PlannerDraft): void {
  for (const [key, day] of Object.entries(data.days)) {
    Object.assign(day, { notes: [], memos: ['', '', ''], memoTags: ['', '', ''] })
    // Links lie in the extension records, not in the day itself, so emptying the day's fields
    // would leave them.
    extRemove(data, 'links', key)
    // Blank tasks are left out before the cut, so they do not use up any of the five places.
    const tasks = day.tasks.filter((task) => task.text.trim()).slice(0, 5)
    for (const [at, { id }] of tasks.entries()) {
      // The starts are 540, 630, 720, 810 and 900, and each span is 60 long. That leaves 30
      // between neighbours, so no two overlap.
      const s = 540 + 90 * at
      extSet(data, timeLogNamespaceOf(key), timeLogKey(key, id), { s, e: s + 60, t: PREVIEW_TIME })
    }
    // A day without written tasks has no spans, so it gets no memo either.
    if (tasks.length)
      setTimeLogMemo(
        data,
        key,
        say(['오후에 집중이 잘 됐다. 내일도 이 자리에서.', 'Focused well all afternoon. Same seat tomorrow.']),
      )
  }
}

/**
 * `from` and `to` are days counted from today, both included. With today on 2026-06-10, the exams
 * run from 4 to 7 June, and the birthday, with 0 and 0, is today alone.
 */
const EVENTS: readonly (readonly [SampleText, from: number, to: number, colour: number])[] = [
  [['바다 여행', 'Seaside trip'], 2, 4, 1],
  [['시험 기간', 'Exams'], -6, -3, 0],
  [['생일', 'Birthday'], 0, 0, 5],
  [['스터디 모임', 'Study group'], -1, -1, 4],
]

export function addSampleEvents(data: PlannerDraft, today: DayKey): void {
  for (const [at, [words, from, to, c]] of EVENTS.entries()) {
    const [s, e] = [addDaysToKey(today, from), addDaysToKey(today, to)]
    // The ids EV1 to EV4 follow from the position in the list, so they are the same at each build.
    writeMonthEvent(data, { id: `EV${at + 1}`, text: say(words), s, e, c }, PREVIEW_TIME)
  }
}
