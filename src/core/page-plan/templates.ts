// The compositions that a new planner can start from.
import type { BaseFace, PagePlan } from './page-plan.ts'
import { planInsertFromCard as insert } from './placements.ts'

export const TEMPLATE_IDS = ['basic', 'diary', 'work', 'tlog', 'ledger', 'notes'] as const
export type TemplateId = (typeof TEMPLATE_IDS)[number]

interface PlannerTemplate {
  readonly plan: PagePlan
  /** What a planner made from it is counted as. */
  readonly usageSet: string
}

/**
 * Seven entries, one for each weekday from Monday: daysSummary reads them as base[weekday - 1].
 */
const everyDay = (face: BaseFace): BaseFace[] => Array.from({ length: 7 }, () => face)

export const defaultPagePlan: PagePlan = { base: everyDay('daily'), off: [], w: 'todo', m: 'todo', inserts: [] }

/**
 * The spread is shallow: a given field replaces the default one whole, and a field left out shares
 * its array with defaultPagePlan. Changing such an array in place would change the default and
 * other templates too.
 */
const template = (usageSet: string, plan: Partial<PagePlan>): PlannerTemplate => ({
  usageSet,
  plan: { ...defaultPagePlan, ...plan },
})

/**
 * Record<TemplateId, …> makes the compiler ask for an entry whenever an id is added to
 * TEMPLATE_IDS.
 */
export const PLANNER_TEMPLATES: Readonly<Record<TemplateId, PlannerTemplate>> = {
  basic: template('basic', {}),
  diary: template('diaryonly', { base: everyDay('diary'), w: 'diary', m: 'events' }),
  work: template('work', { base: everyDay('tasks'), off: [6, 7], inserts: [insert('wplan'), insert('mplan')] }),
  tlog: template('custom', { base: everyDay('tlog'), inserts: [insert('wplan')] }),
  ledger: template('custom', { base: everyDay('ledger'), w: 'ledger', m: 'ledger' }),
  notes: template('notes', {
    base: ['daily', 'daily', 'daily', 'daily', 'daily', 'tasks', 'diary'],
    inserts: [insert('mplan'), insert('lined', { place: 'wdAfter', wd: [2, 4] }), insert('grid')],
  }),
}

export const templatePlan = (id: TemplateId): PagePlan => PLANNER_TEMPLATES[id].plan
