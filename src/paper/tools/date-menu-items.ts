// The menu of a page's date as the rows of a context menu.

import { DATE_STYLE_NAMES, DATE_STYLE_TITLE, bookDateLang, dateStyleOf } from '../../core/calendar/date-style.ts'
import { DATE_STYLES, dateLineText } from '../../core/calendar/date-texts.ts'
import type { SwapChoice } from '../../core/edits/date-menu.ts'
import { insertHint, insertName } from '../../core/inserts/catalog-texts.ts'
import { insertKindChoice } from '../../core/inserts/kinds.ts'
import { dayOfInsertAnchor } from '../../core/inserts/shown.ts'
import { pageKindName } from '../../core/page-plan/kind-names.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { plannerStore, type PlannerStore } from '../../store/planner-store.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import type { PageMenuRequest } from '../../ui/state/overlay-requests.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import {
  addInsertFromMenu,
  addInsertGroups,
  chooseDateStyle,
  DATE_MENU_SCREENS,
  type Group,
  offeredRows,
  opensScreen,
  runPageDateAction,
  swapPageChoice,
} from './date-actions.ts'
import { openDateMenu } from './open-date-menu.ts'

/**
 * Builds the entries of a page's context menu from the rows that offeredRows gives for one reading
 * of the planner's state, so labels and check marks are those of the moment of building. A row
 * becomes a separator, a nested submenu or a plain item, and a plain item either opens the date
 * menu on a screen of its own or runs its action at once. For a page that an insert shows,
 * insertDateMenuTarget makes the request that such a menu starts from.
 */
export function pageDateMenuItems(target: PageMenuRequest, planner: PlannerStore = plannerStore): MenuItem[] {
  const { day } = target
  const state = planner.getState()
  const { rows, swap } = offeredRows(state, target)
  return rows.map(({ row, on }): MenuItem => {
    if (row === '—') return { kind: 'separator' }
    if (row === 'dateStyle') return dateStyleSubmenu(state.data, day)
    if (row === 'swap') return submenu(datePageText(row), swap, (choice) => dateMenuKindRow(day, choice))
    if (row === 'addOne')
      return submenu(datePageText(row), addInsertGroups(), (item) => ({
        label: insertName(item.id),
        hint: insertHint(item.id),
        onSelect: () => addInsertFromMenu(day, item, planner),
      }))
    return {
      label: datePageText(row),
      disabled: !on,
      danger: row === 'pageDelete',
      // The request is passed on whole with only its screen replaced, so the date menu opens for
      // the same page but starts past its first list.
      onSelect: () =>
        opensScreen(row)
          ? openDateMenu({ ...target, screen: DATE_MENU_SCREENS[row] })
          : runPageDateAction(row, target, planner),
    }
  })
}

/**
 * The insert's own day wins over the day it is shown on. Without a swap the place is 'insertDay'
 * or 'insertSpan', depending on whether there is such a day; with one it is 'kept' or 'page'.
 */
export function insertDateMenuTarget({ entry, day, look }: ShownInsert): PageMenuRequest {
  const own = dayOfInsertAnchor(entry.at)
  const page = { day: own ?? day, insertKind: entry.kind, ...(entry.page && { pageId: entry.page }) }
  if (!entry.swap) return { ...page, where: own ? 'insertDay' : 'insertSpan' }
  // PageDateMenu hands keptChoice to the swap when 'useThis' is picked and names the page by it,
  // so a kept page must carry it.
  return entry.kept
    ? { ...page, where: 'kept', keptChoice: insertKindChoice(entry.kind, look) }
    : { ...page, where: 'page' }
}

/**
 * Flattens the groups into one list, since a submenu has no levels of its own: a heading becomes a
 * header entry before its items, and a group without one adds just its items.
 */
function submenu<Item>(label: string, groups: readonly Group<Item>[], rowOf: (item: Item) => MenuItem): MenuItem {
  const items = groups.flatMap(({ heading, items }): MenuItem[] => [
    ...(heading ? [{ kind: 'header', label: heading } as const] : []),
    ...items.map(rowOf),
  ])
  return { kind: 'submenu', label, nest: true, items }
}

function dateMenuKindRow(day: DayKey, { choice, current, written, unknownKind }: SwapChoice): MenuItem {
  const name = pageKindName(unknownKind ? 'unknown' : choice)
  // The current choice has its check mark, so the note that something is written is added just to
  // the others.
  return {
    label: written && !current ? `${name} · ${datePageText('written')}` : name,
    checked: current,
    disabled: unknownKind === true,
    onSelect: () => swapPageChoice(day, choice),
  }
}

function dateStyleSubmenu(data: PlannerData, day: DayKey): MenuItem {
  const language = currentLanguage()
  const present = dateStyleOf(data)
  // The date is written in the book's date language if it has one, while the hint beside it names
  // the style in the interface language.
  const written = (style: string) => dateLineText(day, style, bookDateLang(data) ?? language)
  const items = DATE_STYLES.map((style) => ({
    label: written(style),
    hint: DATE_STYLE_NAMES[style][language],
    checked: style === present,
    onSelect: () => chooseDateStyle(style),
  }))
  return { kind: 'submenu', label: `${DATE_STYLE_TITLE[language]} · ${written(present)}`, nest: true, items }
}
