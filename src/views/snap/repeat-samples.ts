// A planner with D-days and repeating tasks of every kind, for the scenes that show them.
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import type { RepeatRule } from '../../core/records/types.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { buildMirror } from '../../store/shared/send-mirror.ts'

export const sampleName = textTable({
  exam: ['기말고사', 'Finals'],
  trip: ['제주 여행', 'Trip to Jeju'],
  pay: ['월급날', 'Payday'],
  club: ['독서 모임', 'Book club'],
  birthday: ['엄마 생신', 'Mom’s birthday'],
  moved: ['이사한 날', 'Moving day'],
})

/**
 * `satisfies` checks the rules against `RepeatRule` but keeps their exact shapes. The yearly one
 * includes 29 February, a date that most years lack, and the monthly one ends 400 days after the
 * sample day.
 */
export const sampleRules = {
  weekly: { freq: 'weekly', on: [1, 5], start: sampleDay, every: 2 },
  monthly: { freq: 'monthly', on: [15, -1], start: sampleDay, shift: 'workday', end: addDaysToKey(sampleDay, 400) },
  yearly: { freq: 'yearly', on: ['02-29', '11-03'], start: sampleDay },
} satisfies Record<string, RepeatRule>

/** Opens the sample planner without any D-day. */
export function openWithoutDDays(): void {
  const { entry, data } = samplePlanner(currentLanguage())
  // D-days are kept in two places, in the day records and in the preferences, so both are emptied.
  // The spreads make new objects and leave the sample's own records as they were.
  const days = Object.fromEntries(Object.entries(data.days).map(([day, record]) => [day, { ...record, ddays: [] }]))
  plannerStore.useMemoryBook(entry, { ...data, days, prefs: { ...data.prefs, ddays: [] } })
}

/** One-time ones lie around `from`. Answers the ids. */
export function saveSampleDDays(from: string) {
  // Without further arguments this makes a one-time D-day: no rule, and `att` off.
  const save = (name: Parameters<typeof sampleName>[0], days: number, rule: RepeatRule | null = null, att = false) =>
    plannerStore.addLibraryDDay(sampleName(name), addDaysToKey(from, days), rule, att)
  // The offsets count from `from`: the exam lies 23 days after it and the move 40 days before. The
  // repeating ones use offset 0 but start their rules on `sampleDay`. The club takes over `every:
  // 2` from the weekly sample and changes only its `on`.
  return {
    exam: save('exam', 23, null, true),
    trip: save('trip', 104),
    pay: save('pay', 0, { freq: 'monthly', on: [25], start: sampleDay }),
    club: save('club', 0, { ...sampleRules.weekly, on: [4], auto: false }),
    moved: save('moved', -40),
  }
}

/**
 * Takes the planner's state as it is at this moment, so call it after the edits that the mirror
 * should show.
 */
export const mirrorPlanner = (): void => mirrorStore.setState(buildMirror(plannerStore.getState()), true)
