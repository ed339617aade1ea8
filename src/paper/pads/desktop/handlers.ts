// Carries out what the host asks for the pads on the desktop. Each edit is one step.
import type { Command } from '../../../bridge/commands/command.ts'
import { type DeskRequest, type DeskRequestName, deskRequests } from '../../../bridge/desk-requests.ts'
import type { PlainRecord } from '../../../core/base/json.ts'
import type { PadChange } from '../../../core/pads/desk/menu-rows.ts'
import { changedLoc, deskLoc } from '../../../core/pads/desk/squares.ts'
import type { PadSize } from '../../../core/pads/geometry.ts'
import { seenDayOfView } from '../../../core/pads/on-page.ts'
import { topZ } from '../../../core/pads/page-items.ts'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { pagePointToLoc } from '../../../core/pads/placing.ts'
import { normalizePad, type PadLoc, padNamespaceOf, type PadView } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import type { PageKey } from '../../../core/records/types.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { tellWhoTypesOn } from '../../../ui/input/still-writing.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { leaveForWindow } from '../../../ui/state/editing.ts'
import { takeShownCarry } from '../carry/session.ts'
import { removeItem, setPadAlign, setPadFold, setPadLook, setPadSize, setPadTextSize } from '../changing.ts'
import { deskLink, focusDeskSpreadAt } from '../desk-link.ts'
import { deskPadPrefs } from '../desk-prefs.ts'
import { openAllPadsSheet } from '../desk/all-pads-store.ts'
import { deskUndo, placePadOnDesk, revealPad, shownPageView } from '../desk/requests.ts'
import { paperPageAt } from '../hit-test.ts'
import { type FxAsk, queuePadFx } from '../motion/queue.ts'
import { padPaperNow, readyBookId } from '../page-in-front.ts'
import { clearPadSelection, type PaperItemRef } from '../selection.ts'
import { freePlaceOn, pageCheck, stackOn } from '../sticking.ts'
import { applyToTasksRequest } from '../to-tasks.ts'
import { recordOf } from '../writing.ts'
import { createDeskPad } from './new-pads.ts'
import { applyTextRequest, refusedPads } from './texts.ts'

/**
 * A pad as the planner has it now: ref is what the edits need to address it, read its record with
 * the defaults settled.
 */
interface FoundPad {
  readonly ref: PaperItemRef
  readonly read: PadView
}

/**
 * The host knows a pad by its id, so the namespace is looked up in the planner's data at each
 * request. Null when no namespace holds the id, no book is ready or the record is gone. Without a
 * bookId the ready book counts.
 */
function find({ bookId = readyBookId(), id }: { bookId?: string | null; id: string }): FoundPad | null {
  const ns = padNamespaceOf(plannerStore.getState().data, id)
  const ref = ns !== null && bookId !== null ? ({ kind: 'pad', bookId, ns, id } as const) : null
  const record = ref && recordOf(ref)
  return record && { ref, read: normalizePad(record) }
}

/** The host may not know yet that the pad has left the desk. */
function onDesk<Request extends { bookId: string; id: string }>(work: (pad: FoundPad, request: Request) => boolean) {
  return (request: Request) => {
    // Looked up when the request arrives, not when the handler is built. A pad that is gone or
    // lies on the paper gives false, and the work is not run.
    const pad = find(request)
    return pad?.read.where === 'desk' && work(pad, request)
  }
}

/** Where there is an answer, true says that it is done; the host hears that once it is saved as well. */
const handlers: { readonly [Name in DeskRequestName]: (request: DeskRequest<Name>) => boolean | void } = {
  move: onDesk(({ ref }, { at, dx, dy, onMemo }) => {
    // A drop where the pad already lies must not become a step to undo. A pad at the pin with 30
    // and 500 that is moved to the same spot ends here with false.
    const isElsewhere = changedLoc(recordOf(ref), deskLoc(at, 'l', dx, dy, onMemo)) !== null
    return isElsewhere && placePadOnDesk(ref.id, { at, dx, dy, onMemo })
  }),
  pin: onDesk(({ ref: { bookId, ns, id }, read }, { day = seenDayOfView(shownPageView(), todayKey()) }) =>
    plannerStore.pads.pin(bookId, ns, id, read.at === 'pin' ? `d:${day}` : 'pin'),
  ),
  text: applyTextRequest,
  restore: applyTextRequest,
  create({ bookId, id, at, dx, dy, onMemo, sz, look, text }) {
    // A request that comes twice finds the pad and makes no second one. If the pad could not be
    // made, its id is kept in refusedPads, which the handling of texts shares.
    if (!find({ bookId, id }) && !createDeskPad(bookId, { id, loc: deskLoc(at, 'l', dx, dy, onMemo), sz, look, text }))
      refusedPads.add(id)
  },
  // Nothing to do here: the link saves the planner before it passes on the answer, and the host
  // hears true only if that went well.
  saveNow: () => true,
  toTasks: (request) => void applyToTasksRequest(request, shownPageView()),
  menu: onDesk((pad, { act, quiet }) => {
    // A quiet request may only delete, and only a pad without words. With 'milk' in it the pad
    // stays and the answer is false.
    const { bookId, ns, id } = pad.ref
    return quiet ? act.a === 'delete' && !pad.read.text && plannerStore.pads.remove(bookId, ns, id) : change(pad, act)
  }),
  toPaper: onDesk((pad, { x, y }) => {
    // Asked for before the checks below, so this happens also where the pad was dropped beside
    // every page.
    const from = takeShownCarry(pad.ref.id)
    const hit = paperPageAt(x, y)
    const placed = hit && pagePointToLoc(hit.page, hit, pad.read.sz, hit.topBand, pad.read.pr)
    if (!placed) return false
    focusDeskSpreadAt(x, y)
    // With a known carry the pad sticks on from where it was shown; otherwise it just appears.
    return stickOn(hit.page, pad.ref, placed.loc, from ? { move: 'stick', from } : { move: 'appear' })
  }),
  newPad: ({ shortcut }) => deskLink()?.newPad({ shortcut }),
  endWriting() {
    leaveForWindow()
    clearPadSelection()
    tellWhoTypesOn()
  },
  allPads: () => void openAllPadsSheet(),
  reveal({ id }) {
    const pad = find({ id })
    if (pad) revealPad(pad.read)
  },
  undo: deskUndo,
  notice: ({ message }) => void (message && showInfo(message)),
}

export function runDeskRequest(name: string, payload: PlainRecord): boolean {
  // Own keys only, since a name like 'toString' would otherwise be found on the prototype and be
  // called as a request.
  if (!Object.hasOwn(deskRequests, name)) return false
  const request = (deskRequests[name as DeskRequestName] as Command).read(payload)
  // A payload that cannot be read never reaches a handler. The comparison turns the handlers that
  // return nothing into false.
  return request !== null && handlers[name as DeskRequestName](request as never) === true
}

function change({ ref, read }: FoundPad, act: PadChange): boolean {
  switch (act.a) {
    case 'look':
      return setPadLook(ref, act.look)
    case 'size':
      // Kept before the pad is changed, so the choice holds for the next new pad even if this one
      // has that size already.
      deskPadPrefs.setState({ lastSize: act.sz })
      if (!setPadSize(ref, act.sz)) return false
      // Not awaited: the size is changed and the answer goes out while the host is still being
      // asked for room.
      void tellUnseen(ref, read.at, act.sz)
      return true
    case 'fold':
      // A pad that is folded already and is to be folded gives false and no step.
      return act.on !== read.fold && setPadFold(ref, act.on)
    case 'align':
      return setPadAlign(ref, act.al)
    case 'textSize':
      return setPadTextSize(ref, act.ts)
    case 'delete':
      return removeItem(ref)
    case 'toPaper': {
      // From the menu there is no point to drop on, so a free place on the page in front is looked
      // for. Without a page or a place the pad stays on the desk.
      const page = padPaperNow()
      const placed = page && freePlaceOn(page, { kind: 'pad', sz: read.sz, pr: read.pr })
      return !!placed && stickOn(page, ref, placed.loc, { move: 'appear' })
    }
  }
}

/** It goes behind the tab where the column is narrower than its new size. */
async function tellUnseen({ bookId, id }: PaperItemRef, at: PageKey, sz: PadSize): Promise<void> {
  // Asks with the new size at the place where the pad lies. Without a link there is no column, and
  // nothing is said.
  const place = await deskLink()?.placeFor({ bookId, id, sz, at })
  if (place?.unseen) showInfo(sideText('tab.noRoom'))
}

function stickOn(page: PaperPage, { bookId, ns, id }: PaperItemRef, loc: PadLoc, fx: FxAsk): boolean {
  // Queued before the move, so the effect is already waiting when the planner changes.
  queuePadFx(id, fx)
  // One above the highest of the stack: if that has z 7, the pad gets 8 and covers what lies
  // there.
  return plannerStore.pads.move(bookId, ns, id, { ...loc, on: 'page' }, topZ(stackOn(page)) + 1, pageCheck(page))
}
