// Which rows the menu of a page's date offers and what they do, for its panel and for its flat form alike.

import { type DateMenuItem, type DateMenuRow, dayMenuRows, type SwapChoice } from '../../core/edits/date-menu.ts'
import { DATE_STYLE_TITLE, setDateStyleIn } from '../../core/calendar/date-style.ts'
import type { DateStyle } from '../../core/calendar/date-texts.ts'
import { daySummary, isDaySummaryEmpty } from '../../core/edits/skip.ts'
import { catalogLevelName } from '../../core/inserts/catalog-texts.ts'
import { isInsertKind, kindOfChoice } from '../../core/inserts/kinds.ts'
import { findInsertPage, insertPageWritten } from '../../core/inserts/pages.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { type CatalogItem, catalogPicker, isDayPageKind, swapPageCheck } from '../../core/page-plan/faces.ts'
import { swapQuestion } from '../../core/page-work/sentences.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { openDay, openInsert } from '../../store/nav/open.ts'
import { plannerStore, type PlannerStore } from '../../store/planner-store.ts'
import type { PlannerState } from '../../store/types.ts'
import { askQuestion } from '../../ui/overlays/question.tsx'
import { deleteWithUndo, showInfo } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { openComposerEdit } from '../../ui/state/composer.ts'
import type { PageMenuRequest } from '../../ui/state/overlay-requests.ts'
import { tellIfMonthFull } from '../inserts/writing.ts'
import { finishWriting } from './open-date-menu.ts'
import {
  deletePageWithJournal,
  restoreDayWithJournal,
  sayIfRefused,
  skipDayWithJournal,
  swapPageWithJournal,
} from './page-work.ts'
import { skipAskStore } from './skip-request.ts'

/**
 * Of these, 'menu' and 'dateStyle' are not reached through DATE_MENU_SCREENS: no row there leads
 * to them.
 */
export type DateMenuScreen = 'menu' | 'move' | 'calendar' | 'swap' | 'addOne' | 'dateStyle'

/**
 * Two rows may share a screen, as move and moveDay do. A row belongs either here or in `actions`;
 * one that is in neither is dropped by offeredRows.
 */
export const DATE_MENU_SCREENS = {
  move: 'move',
  moveDay: 'move',
  calendar: 'calendar',
  swap: 'swap',
  addOne: 'addOne',
} as const satisfies Partial<Record<DateMenuRow, DateMenuScreen>>

/**
 * Asks for own keys only, so an inherited name such as 'toString' does not count as a row. The row
 * 'dateStyle' answers false, although a screen bears that name.
 */
export const opensScreen = (row: string): row is keyof typeof DATE_MENU_SCREENS => Object.hasOwn(DATE_MENU_SCREENS, row)

/** The week stays in view when one of its days is skipped, or its page moved. */
export const followsPage = ({ where }: PageMenuRequest): boolean => where !== 'weekHead'

const skip = (target: PageMenuRequest) => askSkipDay(target.day, followsPage(target))

/** A row that neither opens a screen nor stands here is not offered. */
const actions: Partial<Record<DateMenuRow, (target: PageMenuRequest, planner: PlannerStore) => unknown>> = {
  skip,
  skipDay: skip,
  openDay: ({ day }) => openDay(day),
  // Without a kept choice nothing happens. With one, the swap takes the same way as any other and
  // may ask first.
  useThis: ({ day, keptChoice }) => keptChoice && swapPageChoice(day, keptChoice),
  pageDelete: ({ pageId }, planner) => pageId && askDeletePage(planner, pageId),
  restore: ({ day }) => restoreDayWithJournal(day),
  arrange: () => openComposerEdit(),
  writeDay: ({ day }, planner) => planner.setDayShown(day, true),
}

/**
 * A row without an action does nothing, and whatever an action returns is dropped. Only pageDelete
 * and writeDay make use of the planner handed in; useThis and the skips work on plannerStore.
 */
export function runPageDateAction(row: DateMenuRow, target: PageMenuRequest, planner = plannerStore): void {
  actions[row]?.(target, planner)
}

export interface Group<Item> {
  /** Null over the present type when the catalogue does not offer it. */
  readonly heading: string | null
  readonly items: readonly Item[]
}

export interface OfferedRows {
  /**
   * The `why?: never` lets a reader ask any row for its `why` without first telling the two shapes
   * apart.
   */
  readonly rows: readonly (DateMenuItem | { readonly row: 'dateStyle'; readonly on: true; readonly why?: never })[]
  readonly swap: readonly Group<SwapChoice>[]
}

export function offeredRows(state: PlannerState, { day, where, pageId }: PageMenuRequest): OfferedRows {
  // An id whose page is no longer in the data counts as no written page.
  const writtenPage = pageId !== undefined && findInsertPage(state.data, pageId) !== null
  const { rows, swap = [] } = dayMenuRows(state.data, state.activeBook() ?? null, day, where, { writtenPage })
  return {
    rows: rows.flatMap((item) => [
      ...(item.row === 'arrange' ? [{ row: 'dateStyle', on: true } as const] : []),
      ...(item.row === '—' || opensScreen(item.row) || item.row in actions ? [item] : []),
    ]),
    swap: dateMenuKindGroups(swap),
  }
}

/**
 * Sorts the choices into the levels of the catalogue, in its order. Say A is current but not in
 * the catalogue, and B and C stand in its second level: the result is A under a null heading, then
 * B and C under that level's name. A choice that is neither current nor in the catalogue is left
 * out.
 */
function dateMenuKindGroups(choices: readonly SwapChoice[]): Group<SwapChoice>[] {
  const canShow = ({ choice }: SwapChoice) => isDayPageKind(choice) || isInsertKind(kindOfChoice(choice).k)
  const levels = catalogPicker('date:page').groups.map(({ level, items }) => ({
    heading: catalogLevelName(level),
    items: items.flatMap((item) => choices.filter((one) => one.choice === item.choice && canShow(one))),
  }))
  // Compares by identity, which works because the levels hold the very objects of `choices`. A
  // current choice that canShow turned down lands here too, so the present type stays visible.
  const apart = choices.filter((one) => one.current && !levels.some(({ items }) => items.includes(one)))
  // Groups left empty go, so the null heading appears only when something stands apart.
  return [{ heading: null, items: apart }, ...levels].filter(({ items }) => items.length)
}

export function addInsertGroups(): Group<CatalogItem>[] {
  return catalogPicker('date:add')
    .groups.map(({ level, items }) => ({
      heading: catalogLevelName(level),
      items: items.filter(({ k = '' }) => isInsertKind(k)),
    }))
    .filter(({ items }) => items.length)
}

/** One more page right behind the day's others, which then lies open. */
export function addInsertFromMenu(day: DayKey, { k = '', look }: CatalogItem, planner = plannerStore): void {
  const book = planner.getState().dataOf ?? ''
  if (!isInsertKind(k)) return
  const made = planner.inserts.addOne(book, day, k, look ? { look } : {})
  tellIfMonthFull(made)
  // A page made in another planner than the shared one is added but not opened, and neither is one
  // that was refused.
  if (made?.ok && planner === plannerStore) openInsert(made.id)
}

export function skipWouldErase(day: DayKey): boolean {
  const state = plannerStore.getState()
  return !isDaySummaryEmpty(daySummary(state.data, state.activeBook() ?? null, day))
}

/**
 * Writing is finished before the day is looked at, so that what this puts into the store counts. A
 * day with something to lose is only put into skipAskStore; nothing is skipped here until that is
 * answered.
 */
export function askSkipDay(day: DayKey, follow: boolean): void {
  finishWriting()
  if (skipWouldErase(day)) skipAskStore.setState({ ask: { day, follow } })
  else skipDayWithJournal(day, follow)
}

/** Changes the page at once, or says why it cannot; answers true when that must be asked first. */
export function swapPageUnlessAsked(day: DayKey, choice: string): boolean {
  finishWriting()
  // False covers both a page swapped and a swap refused with a message; only 'ask' leaves the day
  // untouched and the question to the caller.
  const check = swapPageCheck(plannerStore.getState().data, day, choice)
  if (check === 'go') swapPageWithJournal(day, choice)
  if (check === 'cannot') showInfo(datePageText(choice === 'tasks' ? 'swapCannot.tasks' : 'swapCannot.tlog'))
  return check === 'ask'
}

export function swapPageChoice(day: DayKey, choice: string): void {
  if (!swapPageUnlessAsked(day, choice)) return
  // Remembers whose data the question is about. If `dataOf` has changed by the time of the answer,
  // the swap is not tried and sayIfRefused gets false.
  const { data, dataOf } = plannerStore.getState()
  askQuestion({
    ...swapQuestion(data, day, choice),
    onOk: () => sayIfRefused(plannerStore.getState().dataOf === dataOf && swapPageWithJournal(day, choice)),
  })
}

/** Chosen on a page it is a step like all that is done there; in the settings it is none. */
export function chooseDateStyle(style: DateStyle): void {
  // The step gets its name in the language in use at the moment of choosing.
  plannerStore.stepWithCross({ text: DATE_STYLE_TITLE[currentLanguage()] }, (data) => setDateStyleIn(data, style))
}

/** An empty page goes at once. */
function askDeletePage(planner: PlannerStore, pageId: string): void {
  const { data, dataOf } = planner.getState()
  // The page may be gone by the time the row is pressed; then there is nothing to ask or delete.
  if (dataOf === null || !findInsertPage(data, pageId)) return
  // Keeps the `dataOf` read before the question, so a late answer still names the book the page
  // was found in. Only the shared planner deletes by way of the journal.
  const remove = () =>
    void deleteWithUndo(() =>
      (planner === plannerStore ? deletePageWithJournal : planner.inserts.deletePage)(dataOf, pageId),
    )
  if (!insertPageWritten(data, pageId)) return remove()
  askQuestion({
    body: insertText(isTouchForm() ? 'pageDeleteAskTouch' : 'pageDeleteAsk'),
    ok: insertText('pageDelete'),
    danger: true,
    onOk: remove,
  })
}
