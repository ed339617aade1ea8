// How a planner's weekly and monthly pages look.
import { remembered } from '../base/produce.ts'
import { extRecord, type HasExt } from '../records/ext-bag.ts'
import type { ExtBag, ExtRecord, IsoTime } from '../records/types.ts'

export const WEEKLY_LOOKS = ['todo', 'diary', 'both', 'none', 'ledger'] as const
export const MONTHLY_LOOKS = ['todo', 'events', 'ledger'] as const
export type WeeklyLook = (typeof WEEKLY_LOOKS)[number]
export type MonthlyLook = (typeof MONTHLY_LOOKS)[number]

export interface PageLooks {
  /** "both" is a to-do page and a diary page; "none" a planner without weekly pages. */
  readonly w: WeeklyLook
  readonly m: MonthlyLook
  /** Of a budget month: two pages, or the summary alone. */
  readonly mv: 'two' | 'sum'
  /** What the days of a budget month show. */
  readonly mc: 'sched' | 'amt'
}

/** The record "pages" of the namespace "looks". */
export const pageLooks = (ext: ExtBag | undefined): PageLooks => (ext ? looksOf(ext) : looksIn({}))

const looksOf = remembered((ext: ExtBag) => looksIn({ ext }))

function looksIn(data: HasExt): PageLooks {
  const stored = extRecord(data, 'looks', 'pages') ?? {}
  const weekly = (['todo', 'diary', 'none', 'ledger'] as const).find((look) => look === stored.w) ?? 'todo'
  return {
    w: weekly === 'todo' && stored.w2 === 'diary' ? 'both' : weekly,
    m: MONTHLY_LOOKS.find((look) => look === stored.m) ?? 'todo',
    mv: stored.mv === 'sum' ? 'sum' : 'two',
    mc: stored.mc === 'amt' ? 'amt' : 'sched',
  }
}

export const weeklyHasPage = (ext: ExtBag | undefined): boolean => pageLooks(ext).w !== 'none'

/** Pages of one week; 1 also for a planner without weekly pages. */
export const weekPageCount = (ext: ExtBag | undefined): 1 | 2 => (pageLooks(ext).w === 'both' ? 2 : 1)

export function monthPageCount(ext: ExtBag | undefined): 1 | 2 {
  const { m, mv } = pageLooks(ext)
  return m === 'ledger' && mv === 'two' ? 2 : 1
}

/** The look of one of a week's pages. */
export function weeklyLookOfSlot(ext: ExtBag | undefined, slot: number): Exclude<WeeklyLook, 'both' | 'none'> {
  const { w } = pageLooks(ext)
  if (w === 'both') return slot === 1 ? 'diary' : 'todo'
  return w === 'none' ? 'todo' : w
}

/** Whose calendar one of a month's pages shows; null for the summary of a budget month. */
export function monthCalendarOfSlot(ext: ExtBag | undefined, slot: number): 'month' | 'ledger' | null {
  const { m, mv } = pageLooks(ext)
  if (m !== 'ledger') return 'month'
  return mv === 'sum' || slot === 1 ? null : 'ledger'
}

/** The looks that a person chose, as the record keeps them. The record itself when nothing changes, null when none is needed. */
export function mergePageLooks(current: ExtRecord | null, wanted: Partial<PageLooks>, now: IsoTime): ExtRecord | null {
  const before = looksIn({ ext: current ? { looks: { pages: current } } : {} })
  const w = WEEKLY_LOOKS.find((look) => look === wanted.w) ?? before.w
  const m = MONTHLY_LOOKS.find((look) => look === wanted.m) ?? before.m
  if (!current && w === 'todo' && m === 'todo') return null
  const { w2: _w2, ...kept } = current ?? {}
  const stored = {
    w: w === 'both' ? 'todo' : w,
    m,
    ...(wanted.mv === 'two' || wanted.mv === 'sum' ? { mv: wanted.mv } : {}),
    ...(wanted.mc === 'sched' || wanted.mc === 'amt' ? { mc: wanted.mc } : {}),
  }
  const isSame = w === before.w && Object.entries(stored).every(([name, value]) => current?.[name] === value)
  return current && isSame ? current : { ...kept, ...stored, ...(w === 'both' ? { w2: 'diary' } : {}), t: now }
}
