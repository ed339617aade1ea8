// What a new planner starts with: its name, its cover, and the pens that come along from another one.
import { deepCopy } from '../../core/base/json.ts'
import { sameJson } from '../../core/base/same.ts'
import { CATEGORY_PALETTE } from '../../core/page/colours.ts'
import { DEFAULT_CATEGORIES, localizedDefaultCategories } from '../../core/records/planner.ts'
import { extRecord } from '../../core/records/ext-bag.ts'
import type { Category, PlannerData, Prefs } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'

const MOST_NAMES = 99

/** The base name when no planner has it, else with the first free number. */
export function newPlannerName(names: readonly string[], base: string = translate('새 플래너')): string {
  if (!names.includes(base)) return base
  let n = 2
  while (names.includes(`${base} ${n}`)) n++
  return `${base} ${n}`
}

/** For the planner that is made when none can be opened. */
export function fallbackPlannerName(names: readonly string[]): string {
  const base = translate('새 플래너')
  if (!names.includes(base)) return base
  for (let n = 2; n <= MOST_NAMES; n++) {
    const name = translate('새 플래너 {n}', { n })
    if (!names.includes(name)) return name
  }
  return base
}

const COVERS = CATEGORY_PALETTE.map((colour) => colour.id)

/** The first cover colour that no planner has; when all are taken they go round. */
export function freeCoverId(used: readonly number[]): number {
  return COVERS.find((cover) => !used.includes(cover)) ?? COVERS[used.length % COVERS.length]!
}

/** The first id that is not in use, else 0. */
export function firstFreeCover(used: readonly number[], all: readonly number[] = COVERS): number {
  return all.find((cover) => !used.includes(cover)) ?? 0
}

/** The preferences that a new planner takes over. Pens of a partner's plan stay with it. */
export function carryPrefsForNewBook(source: PlannerData | null, open: PlannerData | null): Partial<Prefs> {
  const isPartner = source !== null && typeof extRecord(source, 'partner', 'link')?.c === 'string'
  const pens = source && !isPartner ? source.prefs.categories : DEFAULT_CATEGORIES
  return {
    categories: isDefault(pens) ? localizedDefaultCategories() : (deepCopy(pens) as Category[]),
    ...(source && { defaultTheme: source.prefs.defaultTheme }),
    lastKind: open?.prefs.lastKind ?? 'daily',
  }
}

function isDefault(pens: readonly Category[]): boolean {
  return sameJson(pens, DEFAULT_CATEGORIES) || sameJson(pens, localizedDefaultCategories())
}
