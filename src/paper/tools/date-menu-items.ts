// The rows of the menu that belongs to the date of a page.

import { type DateMenuPlace, type DateMenuRow, dayMenuRows } from '../../core/edits/date-menu.ts'
import { catalogLevelName, insertHint, insertName } from '../../core/inserts/catalog-texts.ts'
import { insertKindChoice } from '../../core/inserts/kinds.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { dayOfInsertAnchor } from '../../core/inserts/shown.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { catalogPicker } from '../../core/page-plan/faces.ts'
import type { DayKey } from '../../core/records/types.ts'
import { plannerStore, type PlannerStore } from '../../store/planner-store.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { hasKindRow } from '../inserts/kinds/table.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import { askDeleteInsertPage, tellIfMonthFull } from '../inserts/writing.ts'

export interface DateMenuTarget {
  readonly day: DayKey
  readonly where: DateMenuPlace
  /** The type of a kept page. */
  readonly keptChoice?: string
  /** Of an inserted page that is stored. */
  readonly pageId?: string
}

type RowItem = (target: DateMenuTarget, planner: PlannerStore) => MenuItem

/** A row without an item here is not offered. */
const rowItems: Partial<Record<DateMenuRow | '—', RowItem>> = {
  '—': () => ({ kind: 'separator' }),
  addOne: ({ day }, planner) => addInsertMenu(planner, day),
  pageDelete: ({ pageId }, planner) => ({
    label: insertText('pageDelete'),
    danger: true,
    onSelect: () => askDeleteInsertPage(planner, pageId!),
  }),
}

export function pageDateMenuItems(target: DateMenuTarget, planner: PlannerStore = plannerStore): MenuItem[] {
  const { day, where, pageId } = target
  const state = planner.getState()
  const writtenPage = pageId !== undefined && findInsertPage(state.data, pageId) !== null
  const { rows } = dayMenuRows(state.data, state.activeBook() ?? null, day, where, { writtenPage })
  return rows.flatMap(({ row }) => rowItems[row]?.(target, planner) ?? [])
}

export function insertDateMenuTarget({ entry, day, look }: ShownInsert): DateMenuTarget {
  const own = dayOfInsertAnchor(entry.at)
  const page = { day: own ?? day, ...(entry.page && { pageId: entry.page }) }
  if (!entry.swap) return { ...page, where: own ? 'insertDay' : 'insertSpan' }
  return entry.kept
    ? { ...page, where: 'kept', keptChoice: insertKindChoice(entry.kind, look) }
    : { ...page, where: 'page' }
}

/** One more page right behind the day's others. */
export function addInsertMenu(planner: PlannerStore, day: DayKey): MenuItem {
  const bookId = planner.getState().dataOf ?? ''
  const items = catalogPicker('date:add').groups.flatMap((group): MenuItem[] => {
    const rows = group.items.flatMap(({ id, k = '', look }): MenuItem[] => {
      if (!hasKindRow(k)) return []
      const add = () => tellIfMonthFull(planner.inserts.addOne(bookId, day, k, look ? { look } : {}))
      return [{ label: insertName(id), hint: insertHint(id), onSelect: add }]
    })
    return rows.length ? [{ kind: 'header', label: catalogLevelName(group.level) }, ...rows] : []
  })
  return { kind: 'submenu', label: insertText('addOne'), nest: true, items }
}
