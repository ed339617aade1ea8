// Choosing the pages of a plan's weekdays: all at once, the working days, or one by one.
import type { BaseFace, PagePlan } from './page-plan.ts'
import { ISO_WEEKDAYS } from './rules.ts'

export const QUICK_MODES = ['same', 'weekdays', 'perDay'] as const
export type QuickMode = (typeof QUICK_MODES)[number]

export const isWorkingDay = (weekday: number): boolean => weekday <= 5

export function quickModeOf({ base, off }: PagePlan): QuickMode {
  if (!off.length && new Set(base).size === 1) return 'same'
  const weekendOff = ISO_WEEKDAYS.every((weekday) => off.includes(weekday) !== isWorkingDay(weekday))
  return weekendOff && new Set(base.slice(0, 5)).size === 1 ? 'weekdays' : 'perDay'
}

/** Monday's page is the one that the others take. */
export function withQuickMode(plan: PagePlan, mode: QuickMode): PagePlan {
  if (mode === 'perDay') return plan
  const base = plan.base.map((face, at) => (mode === 'same' || isWorkingDay(at + 1) ? plan.base[0]! : face))
  return { ...plan, base, off: mode === 'same' ? [] : [6, 7] }
}

export function withFace(plan: PagePlan, mode: QuickMode, weekday: number, face: BaseFace): PagePlan {
  const follows = (other: number) =>
    other === weekday || (mode === 'same' && !plan.off.includes(other)) || (mode === 'weekdays' && isWorkingDay(other))
  return { ...plan, base: plan.base.map((before, at) => (follows(at + 1) ? face : before)) }
}

/** Null when no day would be left. */
export function withDayOff(plan: PagePlan, weekday: number, isOff: boolean): PagePlan | null {
  const off = ISO_WEEKDAYS.filter((other) => (other === weekday ? isOff : plan.off.includes(other)))
  return off.length < 7 ? { ...plan, off } : null
}

/** A planner with sheets of a ledger gets its looks too: its budget is set on the monthly page. */
export const usesLedger = ({ base, w, m, inserts }: Omit<PagePlan, 'off'>): boolean =>
  [...base, w, m, ...inserts.map(({ card }) => card)].includes('ledger')
