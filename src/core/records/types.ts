// The records of the library file and the planner files, as the program holds them in memory.
// Records are never changed in place: an edit makes a new record and shares all that stayed the same.

import type { Draft } from '../base/produce.ts'

/** A local calendar date written "YYYY-MM-DD". */
export type DayKey = string

/** A page of a planner: "d:" a day, "w:" a week's Monday, "m:" a month, "i:" an inserted page, or a word such as "cover". */
export type PageKey = string

/** A moment in UTC, to the whole second: "2026-03-01T15:00:00Z". */
export type IsoTime = string

export type PageKind = 'daily' | 'weekly' | 'monthly'

/** State of a task: none, done, partial, missed, moved. */
export type Mark = 0 | 1 | 2 | 3 | 4

export interface Library {
  readonly books: readonly BookEntry[]
  /** The open planner. */
  readonly activeID?: string
  /** Whether the sample planner was put on the shelf once. */
  readonly sampleSeeded: boolean
}

export interface BookEntry {
  readonly id: string
  readonly name: string
  /** Local midnight of the first day. */
  readonly start: IsoTime
  /** Local midnight of the last day; without it the planner goes on. */
  readonly end?: IsoTime
  readonly created: IsoTime
  /** One of the nine cover colours, 0 to 8. */
  readonly cover: number
  readonly isSample?: true
  readonly sampleKind?: string
}

/** The planner as an edit changes it (see `produce`). */
export type PlannerDraft = Draft<PlannerData>
export type DayDraft = Draft<Day>

export interface PlannerData {
  readonly days: Readonly<Record<DayKey, Day>>
  /** By the Monday of the week. */
  readonly weeks: Readonly<Record<DayKey, Week>>
  readonly prefs: Prefs
  readonly ext: ExtBag
}

export interface Day {
  readonly tasks: readonly Task[]
  /** 144 cells of ten minutes from 06:00: -1 or the id of a pen. */
  readonly slots: readonly number[]
  readonly comment: string
  readonly memoTags: readonly string[]
  readonly memos: readonly string[]
  readonly notes: readonly DayNote[]
  readonly ddays: readonly DDay[]
  readonly dayOff: boolean
  /** The day's own colour, 0 to 8. */
  readonly theme?: number
}

export type TaskFit = 'wrap' | 'shrink' | 'auto'

export interface Task {
  readonly id: string
  readonly text: string
  readonly mark: Mark
  /** The highlighter pen. */
  readonly cat?: number
  readonly carriedFrom?: string
  /** The line on the daily page, from 0. */
  readonly row?: number
  /** Shared text, mark, version and strike of a task that stands in several planners. */
  readonly st?: string
  readonly sm?: number
  readonly sv?: number
  readonly sx?: boolean
  /** What a text longer than its line does. */
  readonly fit?: TaskFit
  /** Progress from 0 to 100; -1 switched off. */
  readonly pr?: number
  /** Struck through. */
  readonly cx?: boolean
  /** Reminder. */
  readonly rm?: string
  /** Details. */
  readonly dt?: string
  /** Link to an event of the device's calendar. */
  readonly cl?: string
}

export interface DayNote {
  readonly id: string
  /** "meal" stands for every timetable marker; `mk` tells which. */
  readonly kind: 'text' | 'meal'
  readonly start: number
  readonly end: number
  readonly text: string
  readonly mk?: string
}

export interface DDay {
  readonly id: string
  readonly title: string
  readonly date: IsoTime
  /** The saved D-day that a day's copy came from. */
  readonly source?: string
  /** A repeat rule, null after repeating was switched off, or a rule of a later version. */
  readonly rep?: RepeatRule | Readonly<Record<string, unknown>> | null
  /** Stands on every day until its date. */
  readonly att?: boolean
  /** Counts working days only. */
  readonly wd?: boolean
}

export interface Week {
  readonly goal: string
  readonly review: string
  /** 0 to 5. */
  readonly stars: number
}

/** A highlighter pen. */
export interface Category {
  readonly id: number
  readonly name: string
  /** Six digits, upper case, without "#". */
  readonly hex: string
  /** Whether its time counts toward the total time. */
  readonly counts: boolean
}

export interface Prefs {
  readonly categories: readonly Category[]
  readonly lastKind: PageKind
  readonly ddays: readonly DDay[]
  readonly defaultTheme: number
  readonly ddaysPerDay: boolean
  readonly mottoText?: string
  readonly carryPartial?: boolean
  readonly carryMissed?: boolean
  readonly groupPens?: boolean
}

/** A record of the extension bag; its subject knows the fields. */
export type ExtRecord = Readonly<Record<string, unknown>>

/** Namespace, then record id. Read and written only through the functions of `extbag.ts`. */
export type ExtBag = Readonly<Record<string, Readonly<Record<string, ExtRecord>>>>

export interface RepeatRule {
  readonly freq: 'weekly' | 'monthly' | 'yearly'
  /** Every so many weeks, 1 to 4. */
  readonly every?: number
  /** Weekdays 1 to 7, days of the month (-1 the last), or dates "MM-DD". */
  readonly on: readonly (number | string)[]
  readonly start: DayKey
  readonly end?: DayKey
  /** An occurrence on an off day moves to the next working day. */
  readonly shift?: 'workday'
  /** False keeps a repeating D-day off the days. */
  readonly auto?: boolean
}
