// Which page a widget may be set to, and where that page stands on a day.
import { noteLookOf } from '../inserts/kinds.ts'
import { listInsertPages } from '../inserts/pages.ts'
import { insertLookOf } from '../inserts/shown.ts'
import { INSERT_ROWS, type InsertWith } from '../inserts/table.ts'
import { dayFaceOf } from '../page-plan/faces.ts'
import { listPagePlanRules } from '../page-plan/rules.ts'
import { insertAtSlot, type PagesAroundDay } from '../page-plan/sequence.ts'
import type { DayKey, PlannerData } from '../records/types.ts'

type InsertLook = InsertWith<'widget'>
export type WidgetLook = 'base' | 'first' | InsertLook | 'weekly' | 'monthly'

const INSERT_LOOKS = INSERT_ROWS.filter(({ widget }) => widget !== null)
  .sort((a, b) => a.widget! - b.widget!)
  .map(({ id }) => id as InsertLook)
export const WIDGET_LOOKS: readonly WidgetLook[] = ['base', 'first', ...INSERT_LOOKS, 'weekly', 'monthly']

export const widgetPageKind = (value: unknown): WidgetLook => WIDGET_LOOKS.find((look) => look === value) ?? 'base'

export interface DayPage {
  /** 0 is the day's main page. */
  readonly slot: number
  /** The kind of an inserted page, or the day's own face. */
  readonly face: string
  /** The choice that means it; null for the day's own page and the second page of a diary. */
  readonly look: string | null
}

/** The pages of a day in their order. */
export function widgetDailyFace(data: PlannerData, pages: PagesAroundDay, day: DayKey): DayPage[] {
  return Array.from({ length: pages.before.length + 1 + pages.after.length }, (_, index) => {
    const slot = index - pages.before.length
    const insert = insertAtSlot(pages, slot)
    if (!insert) return { slot, face: dayFaceOf(data, day), look: null }
    return { slot, face: insert.kind, look: insert.part ? null : lookOf(insert.kind, insertLookOf(data, insert)) }
  })
}

/** A day without the chosen page shows its main one. */
export function widgetPageFor(pages: readonly DayPage[], choice: WidgetLook): { slot: number; fallback: boolean } {
  if (choice === 'base') return { slot: 0, fallback: false }
  const page = choice === 'first' ? pages[0] : pages.find(({ look }) => look === choice)
  return { slot: page?.slot ?? 0, fallback: !page }
}

/** The choices that mean something in this planner. */
export function widgetLooks(data: PlannerData): WidgetLook[] {
  const rules = listPagePlanRules(data).filter(({ on }) => on)
  const pages = listInsertPages(data).map(({ item }) => item)
  const used = new Set([...rules, ...pages].map(({ k, look }) => lookOf(k, look)))
  return WIDGET_LOOKS.filter((look) => used.has(look) || !INSERT_LOOKS.some((insert) => insert === look))
}

function lookOf(kind: string, look: unknown): string {
  const note = noteLookOf(look)
  return kind !== 'note' ? kind : note === 'grid' || note === 'blank' ? note : 'lined'
}
