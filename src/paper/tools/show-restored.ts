// What an undo or redo has changed is seen: its page opens when it is not in sight, and what stands on no page is named.
import { editedKeys } from '../../core/base/tables.ts'
import { changedPages, EVERY_PAGE, LEDGER, PADS_OF, PLAN_OF } from '../../core/page-plan/changed-pages.ts'
import { weekDays } from '../../core/calendar/weeks.ts'
import { isDayHidden } from '../../core/page-plan/hidden-days.ts'
import { partPageKey, splitPartKey } from '../../core/inserts/attachments.ts'
import { DECO_NS_RE, PAD_NS_RE } from '../../core/pads/records.ts'
import { insertAtSlot, pagesAroundDay } from '../../core/page-plan/sequence.ts'
import { type DatedPage, pageShowsChange } from '../../core/page-plan/shown-changes.ts'
import type { DayKey, PageKey, PageKind } from '../../core/records/types.ts'
import { withCopiesOf } from '../../core/tasks/shared.ts'
import { translate } from '../../core/texts/translate.ts'
import type { Restored } from '../../store/history/undo.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { activePlanner, currentPos, isMorphing, isTurning } from '../../store/nav/nav-store.ts'
import { goToPage, openInsert, openMonth, openOwnPage, positionOfPage } from '../../store/nav/open.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { deskSideNow } from '../../store/shared/desk-side.ts'
import { openUnasked } from '../../ui/input/unasked-page.ts'
import { showInfo, showToast } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { editStore } from '../../ui/state/editing.ts'
import { goToPageKey } from '../bookmarks/operations.ts'
import { touchDesk } from '../pads/desk-link.ts'
import { arePadsShown, showBesidePaper } from '../pads/desk/requests.ts'
import { showHiddenPads } from '../pads/notices.ts'
import { changesOutOfWindow } from './near-change.ts'

/** Before the key of a day: any page that stands there. */
const BESIDE = 'by:'
const PINNED = `${PADS_OF}pin`

/** The answer ends it. */
export function showWhatIsRestored(): () => void {
  let isOutOfWindow = Promise.resolve(false)
  // The page is drawn anew before the step is told.
  const unsubscribe = plannerStore.subscribe(({ data, isRestored }, before) => {
    if (isRestored && data !== before.data) isOutOfWindow = changesOutOfWindow()
  })
  const stop = plannerStore.onRestored(
    (step) => void show({ ...step, after: withCopiesOf(step.before, step.after) }, isOutOfWindow),
  )
  return () => {
    unsubscribe()
    stop()
  }
}

async function show(restored: Restored, isOutOfWindow: Promise<boolean>): Promise<void> {
  let isNamed = false
  const name = () => {
    if (!isNamed) nameStep(restored)
    isNamed = true
  }
  await bringIntoSight(restored, isOutOfWindow, name)
  // A finger may have meant another button. Whoever writes is led to the line.
  if (isTouchForm() && editStore.getState().key === null) name()
}

/** The page comes first, and then the pads beside it, if they are out of sight there. */
async function bringIntoSight(restored: Restored, isOutOfWindow: Promise<boolean>, name: () => void): Promise<void> {
  const nameUnseen = () => unseenPage(restored) !== null && name()
  const open = () => {
    if (editedKeys(restored.before.ext, restored.after.ext).some((ns) => PAD_NS_RE.test(ns) || DECO_NS_RE.test(ns))) {
      showHiddenPads()
      // It may have changed one that has no room beside the paper.
      if (deskSideNow().noRoom) name()
    }
    const page = unseenPage(restored)
    if (page === undefined) name()
    if (page) openPage(page, restored)
    return Boolean(page) && (!isBeside(page!) || isTurning() || isMorphing())
  }
  if (await openUnasked(open)) return void nameUnseen()
  const pads = unseenPage(restored)
  if (!pads || !isBeside(pads)) {
    if (await isOutOfWindow) await openUnasked(() => touchDesk().showWhole?.() ?? false)
    return
  }
  await openUnasked(() => showBesidePaper(placeBeside(pads)))
  nameUnseen()
}

const isBeside = (page: PageKey) => page.startsWith(PADS_OF)
const placeBeside = (page: PageKey) => page.slice(PADS_OF.length)

const showsIt = (page: DatedPage, { before, after }: Restored) =>
  pageShowsChange(page, before, after, {
    period: activePlanner() ?? null,
    weekStart: weekStartDay(),
    today: todayKey(),
  })

/** Where the change is seen; null while it is in sight, and undefined for one that stands on no page. */
function unseenPage(restored: Restored): PageKey | null | undefined {
  const pages = pagesInSight()
  if (pages.some(({ dated }) => dated && showsIt(dated, restored))) return null
  const all = changedPages(restored.before, restored.after).map((shown) =>
    shown.flatMap((page) => standingPages(page, restored)),
  )
  // A tab that goes along with its page does not show where that is.
  const onPages = all.filter((shown) => shown.length && !shown.includes(EVERY_PAGE) && !shown.includes(PINNED))
  const changes = onPages.length ? onPages : all
  const seen = new Set([EVERY_PAGE, ...pages.flatMap(({ keys }) => keys)])
  const isSeen = (page: PageKey) => (isBeside(page) ? arePadsShown(placeBeside(page)) : seen.has(page))
  return changes.some((shown) => shown.some(isSeen)) ? null : changes.flat().find(canOpen)
}

function openPage(page: PageKey, restored: Restored): void {
  if (page === PINNED) return
  if (isBeside(page)) return goToPageKey(placeBeside(page))
  const { at, part } = splitPartKey(page)
  if (at.startsWith('i:')) return void openInsert(at.slice(2), part, restored.before)
  if (at.startsWith('w:')) return goToPage('weekly', at.slice(2), part - 1)
  if (at.startsWith('d:')) return openDayIn(currentPos().kind, at.slice(2), restored)
  if (!at.startsWith('m:')) return goToPageKey(at)
  // Of what repeats, rather the month that the person is in than the one where it began.
  const here: DatedPage = { kind: 'monthly', day: currentPos().day, slot: part - 1 }
  openMonth(showsIt(here, restored) ? here.day : `${at.slice(2)}-01`, part - 1)
}

/** Whoever looks at weeks or months goes on with them, where they show it. */
function openDayIn(kind: PageKind, day: DayKey, restored: Restored): void {
  if (kind === 'daily' || !showsIt({ kind, day }, restored)) openOwnPage(day)
  else if (kind === 'weekly') goToPage(kind, day)
  else openMonth(day)
}

/** An inserted page that has gone was seen among those of a day. One that was only promised before it was written on is still there. */
function standingPages(page: PageKey, { before, after }: Restored): readonly PageKey[] {
  if (!page.startsWith('i:')) return [page]
  const id = splitPartKey(page).at.slice(2)
  if (positionOfPage(id, after, before)) return [page]
  const stood = positionOfPage(id, before)
  return stood ? [`${BESIDE}d:${stood.day}`, `d:${stood.day}`] : []
}

/** The touch forms have no key at hand that leads back. */
function nameStep({ label, way }: Restored): void {
  const { text } = label
  const said =
    way === 'undo'
      ? translate('되돌리기 — {undoLabel}', { undoLabel: text })
      : translate('다시 하기 — {redoLabel}', { redoLabel: text })
  if (isTouchForm()) showToast(said, { glyph: way, [way === 'undo' ? 'redo' : 'undo']: plannerStore })
  else showInfo(said)
}

function canOpen(page: PageKey): boolean {
  if (isBeside(page)) return page === PINNED || canOpen(placeBeside(page))
  if (page.startsWith('d:')) return !isDayHidden(plannerStore.getState().data, page.slice(2), activePlanner())
  return /^(?:[wmi]:|cover$|motto$)/.test(page)
}

interface PageInSight {
  readonly keys: readonly PageKey[]
  /** Null for the front pages and the inserted ones. */
  readonly dated: DatedPage | null
}

/** Two pages may lie side by side, and others wait behind them. */
export function pagesInSight(): PageInSight[] {
  const pages = document.querySelectorAll<HTMLElement>('[data-page-pos]:not([inert] *)')
  return Array.from(pages, (page) => pageAt(page.dataset.pagePos!))
}

/** `position` is what `positionKey` makes of one. */
function pageAt(position: string): PageInSight {
  const [kind, place, number = '0'] = position.split(':') as [PageKind, string, string?]
  const slot = Number(number)
  const part = slot === 1 ? 2 : 1
  if (kind === 'monthly') return { keys: [partPageKey(`m:${place}`, part)], dated: { kind, day: `${place}-01`, slot } }
  if (!/^\d/.test(place)) return { keys: [place], dated: null }
  const days = weekDays(place, weekStartDay())
  const week = days.map((day) => `w:${day}`)
  if (kind === 'weekly') return { keys: week.map((key) => partPageKey(key, part)), dated: { kind, day: place, slot } }
  const [{ data }, book] = [plannerStore.getState(), activePlanner()]
  const insert = book && insertAtSlot(pagesAroundDay(data, book, place, weekStartDay()), slot)
  const beside = `${BESIDE}d:${place}`
  if (!insert) return { keys: [`d:${place}`, beside], dated: { kind, day: place } }
  const months = (insert.kind === 'ledgerw' ? days : [place]).map((day) => LEDGER + day.slice(0, 7))
  const keys = [
    partPageKey(`i:${insert.page ?? insert.id}`, insert.part),
    ...(insert.kind.startsWith('ledger') ? [LEDGER, ...months] : []),
    // The goal and the review are the week's own.
    ...(insert.kind === 'wplan' || insert.kind === 'wsum' ? week : []),
    ...(insert.kind === 'wplan' ? days.map((day) => PLAN_OF + day) : []),
    beside,
  ]
  return { keys, dated: null }
}
