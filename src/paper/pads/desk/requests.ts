// What the planner window answers to the windows that show pads beside it. Only this window writes.
import { daysOfView, monthOfAnchor, type PageView, seenDayOfView } from '../../../core/pads/on-page.ts'
import { TURN_END_MS } from '../../../core/base/waits.ts'
import { stuckToast } from '../../../core/pads/desk/carry.ts'
import { type BoardModel, boardModelOf } from '../../../core/pads/desk/lists.ts'
import type { NewPadPlace } from '../../../core/pads/desk/records.ts'
import type { Zone } from '../../../core/pads/desk/side-column.ts'
import { deskLoc } from '../../../core/pads/desk/squares.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { dayOfPlace } from '../../../core/pads/paper-page.ts'
import { padText } from '../../../core/pads/texts.ts'
import { normalizePad, PAD_DEFAULTS, padNamespaceOf, type PadPlace } from '../../../core/pads/records.ts'
import { MEMO_SPACING } from '../../../core/pads/spacing.ts'
import { isDayHidden } from '../../../core/page-plan/hidden-days.ts'
import { extRecord } from '../../../core/records/ext-bag.ts'
import type { DayKey, PageKey } from '../../../core/records/types.ts'
import { type NewPad, PAD_UNDO_LABELS } from '../../../store/actions/pads.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { activePlanner, currentPos, isMorphing, isTurning } from '../../../store/nav/nav-store.ts'
import { goToPage, openInsert, openMonth, openOwnPage, showFront } from '../../../store/nav/open.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { deskSideNow } from '../../../store/shared/desk-side.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { nowMs } from '../../../ui/input/motion.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { nextFrame, waitUntil } from '../../../ui/state/waiting.ts'
import { deskLink, deskSpreadShown, touchDesk } from '../desk-link.ts'
import { deskPadPrefs, deskPadsHidden } from '../desk-prefs.ts'
import { endWithPage, showHiddenPads } from '../notices.ts'
import { pageViewNow, readyBookId } from '../page-in-front.ts'
import { openAllPadsSheet } from './all-pads-store.ts'
import { closeDeskSpreadMemo, deskSpreadView, openDeskSpreadMemo } from './spread-state.ts'
import { withTextSeq } from './text-order.ts'

export function shownPageView(): PageView {
  const { view } = deskSpreadView.getState()
  const days = view?.kind === 'daily' ? view.dated.filter((day) => day !== null) : []
  if (days.length > 0) return { kind: 'dailyBook', days: [...new Set(days)] }
  return pageViewNow()
}

export function buildBoardModel(today = todayKey()): BoardModel {
  const planner = plannerStore.getState()
  const bookId = planner.library.activeID ?? null
  const failed = planner.blocked !== null || (planner.status === 'ready' && !readyBookId())
  const book = bookId === null ? 'none' : failed ? 'unreadable' : readyBookId() ? 'ready' : 'none'
  const model = boardModelOf(planner.data, { book, bookId, planner: planner.activeBook()?.name ?? '', today })
  return { ...model, pinned: model.pinned.map(withTextSeq), day: model.day.map(withTextSeq) }
}

/** Reaches pad steps only. */
export function deskUndo({ redo = false } = {}): boolean {
  if (!readyBookId()) return false
  if (!redo) return plannerStore.undo(PAD_UNDO_LABELS)
  const { redoLabel } = plannerStore.getState()
  return PAD_UNDO_LABELS.some(({ text }) => text === redoLabel) && plannerStore.redo()
}

/** Puts one pad, or all of them, back beside the planner. */
export function placeDeskPads(id: string | null, today = todayKey()): Promise<boolean> {
  const lostAt = seenPlace(today)
  return askForPlaces(id, id !== null && storedPad(id)?.read.lost ? lostAt : undefined, { lostAt })
}

export function moveToZone(id: string, zone: Zone, today = todayKey()): Promise<boolean> {
  const toAt = zone === 'top' ? 'pin' : seenPlace(today)
  return askForPlaces(id, toAt, { toAt })
}

async function askForPlaces(id: string | null, at: PageKey | undefined, days: { toAt?: PageKey; lostAt?: PageKey }) {
  const bookId = readyBookId()
  const places = bookId && (await deskLink()?.place?.({ bookId, id: id ?? undefined, at }))
  if (id !== null && places && places.some(({ noRoom }) => noRoom)) showInfo(sideText('tab.noRoom'))
  return !!places && plannerStore.pads.applyDeskPlacements(bookId, places, days)
}

const seenPlace = (today: DayKey) => `d:${seenDayOfView(shownPageView(), today)}`

function storedPad(id: string) {
  const { data } = plannerStore.getState()
  const ns = padNamespaceOf(data, id)
  return ns === null ? null : { ns, read: normalizePad(extRecord(data, ns, id)!) }
}

/** Turns to the page that the pad lies on or beside. */
export function revealPad({ at, pg, pk }: Pick<PadPlace, 'at' | 'pg' | 'pk'>): void {
  const [day, month] = [dayOfPlace(at), monthOfAnchor(at)]
  if (at === 'cover') showFront('cover')
  else if (month) openMonth(`${month}-01`, pk)
  else if (at.startsWith('i:')) openInsert(at.slice(2), pg === 'i2' ? 2 : 1)
  else if (day && pg === 'w') goToPage('weekly', day, pk)
  else if (day && pg) openOwnPage(day)
  // A week may leave no room beside it.
  else if (day && (deskSideNow().noRoom || !arePadsShown(at))) goToPage('daily', day)
  if (!pg) showBesidePaper(at)
}

/** For a pad that was found by its words, once its page lies there. */
export function showFoundPad(id: string): void {
  const { at, pg } = storedPad(id)?.read ?? {}
  if (at && !pg) showBesidePaper(at)
}

/**
 * Nothing that was put out of sight holds back a pad that someone looks for. Beside two pages those of a day have a page of their own. The answer
 * takes away again what has come in place of a page.
 */
export function showBesidePaper(at: PageKey): () => void {
  let takeBack = () => {}
  const looking = new AbortController()
  const show = async () => {
    while (isTurning() || isMorphing()) await nextFrame()
    if (isTouchForm()) await touchDeskOf(at)
    if (looking.signal.aborted) return
    if (isTouchForm()) takeBack = touchDesk().showPads?.(at) ?? takeBack
    else if (daysOfView(shownPageView(), '').includes(at.slice(2)) && openDeskSpreadMemo())
      takeBack = closeDeskSpreadMemo
  }
  showHiddenPads()
  deskLink()?.unfold()
  void show()
  return () => {
    looking.abort()
    takeBack()
  }
}

/**
 * Right after the step that has put a pad there without a hand to carry it. What has come into sight for it goes again with that step. Where its
 * column has no room, a notice leads to the page that has, or to the list of all pads for a day without one.
 */
export function showPutBeside(at: PageKey, unseen: NewPadPlace['unseen']): void {
  let takeBack = showBesidePaper(at)
  plannerStore.addCrossEffect({ undo: () => takeBack(), redo: () => void (takeBack = showBesidePaper(at)) })
  if (deskSpreadShown() ? shownPageView().kind === 'dailyBook' : !unseen) return
  const hasPage = !isDayHidden(plannerStore.getState().data, at.slice(2), activePlanner())
  const action = hasPage
    ? { label: padText('list.goTo'), run: () => revealPad({ at }) }
    : { label: padText('allPads'), run: openAllPadsSheet }
  const notice = plannerStore.pushNotice({ level: 'info', message: stuckToast(at), action })
  plannerStore.tellOfNewest(notice)
  endWithPage(notice)
}

/** Until the desk lies there on which they are. */
function touchDeskOf(at: PageKey): Promise<boolean> {
  // Beside the months of a phone lies none.
  if (at === 'pin' && !touchDesk().showPads) goToPage('daily', currentPos().day)
  return waitUntil(() => touchDesk().arePadsShown?.(at) !== undefined, TURN_END_MS)
}

/** Whether one sees the pads that belong beside that page, or "pin" for those that always lie there. */
export function arePadsShown(at: PageKey): boolean {
  if (deskPadsHidden()) return false
  if (isTouchForm()) return touchDesk().arePadsShown?.(at) ?? false
  const day = at.slice(2)
  if (at !== 'pin' && sharedStore.getState().spread)
    return deskSpreadView.getState().view?.memo?.days.includes(day) ?? false
  return !deskSideNow().collapsed && (at === 'pin' || daysOfView(pageViewNow(), '').includes(day))
}

export function deskPadRecordFor(day: DayKey): NewPad {
  const loc = deskLoc(`d:${day}`, 'l', MEMO_SPACING.defaultDx, MEMO_SPACING.split)
  return { loc, sz: PAD_DEFAULTS.deskSize, look: deskPadPrefs.getState().lastLook ?? PAD_DEFAULTS.look }
}

interface Spot {
  readonly at: PageKey
  readonly dx: number
  readonly dy: number
  readonly onMemo?: boolean | undefined
}

export function placePadOnDesk(id: string, { at, dx, dy, onMemo }: Spot): boolean {
  const [bookId, pad] = [readyBookId(), storedPad(id)]
  const usable = Number.isInteger(dx) && dx >= 0 && Number.isInteger(dy)
  return !!bookId && !!pad && usable && plannerStore.pads.move(bookId, pad.ns, id, deskLoc(at, 'l', dx, dy, onMemo))
}

/** Null once it is gone. */
export const deskPadText = (id: string): string | null => storedPad(id)?.read.text ?? null

const BACK_FOR_MS = 1000
const backUntil = new Map<string, number>()

/** So that the column beside the planner shows the pad's return. */
export function markBackToDesk(id: string): void {
  for (const other of backUntil.keys()) if (!recentlyBack(other)) backUntil.delete(other)
  backUntil.set(id, nowMs() + BACK_FOR_MS)
}

export const recentlyBack = (id: string): boolean => (backUntil.get(id) ?? 0) > nowMs()
