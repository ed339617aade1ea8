// Keeps the host told of the pads beside the page in front, and of those on the memo board.
import type { DeskPadsService } from '../../../bridge/members/deskpads.ts'
import { bookHandFont } from '../../../core/lettering/current-font.ts'
import type { PadSnapshot } from '../../../core/pads/desk/records.ts'
import { deskPadsBeside } from '../../../core/pads/desk/snapshot.ts'
import { recentUndoPadIds } from '../../../store/history/undo-note.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { deskPadPrefs, deskPadsHidden } from '../desk-prefs.ts'
import { buildBoardModel, recentlyBack, shownPageView } from '../desk/requests.ts'
import { deskSpreadView, spreadMemoFrameStore, spreadPageRectsStore, spreadPagesNow } from '../desk/spread-state.ts'
import { withTextSeq } from '../desk/text-order.ts'
import { readyBookId } from '../page-in-front.ts'

/**
 * Changes within this time go to the host as one.
 */
const GATHER_MS = 40
/** So that the day rolls over. */
const AGAIN_MS = 60_000

export function buildPadSnapshot(today = todayKey()): PadSnapshot {
  const planner = plannerStore.getState()
  const bookId = readyBookId()
  // Without a ready book the host still gets a full record, hidden and without pads, so it does
  // not go on showing those of the book before.
  if (!bookId) return { bookId: planner.dataOf, ready: false, hidden: true, today, page: { kind: 'home' }, pads: [] }
  const { data } = planner
  const page = shownPageView()
  const hidden = deskPadsHidden()
  // On the shelf the pads are left out, while `hidden` goes on telling only what the person has
  // chosen.
  const atShelf = sharedStore.getState().ext.deskHome === true
  const pads = hidden || atShelf ? [] : deskPadsBeside(data, planner.activeBook() ?? null, page, today)
  // The ids from before the last undo, if there was one lately. When those were only a and the
  // page now has a and b, b counts as come back and is named in `back`. With no pads to show, this
  // is not looked up.
  const beforeUndo = pads.length > 0 && recentUndoPadIds()
  return {
    bookId,
    ready: true,
    hidden,
    today,
    page,
    pads: pads.map(withTextSeq),
    hand: bookHandFont(data.ext),
    back: pads.flatMap(({ id }) => (recentlyBack(id) || (beforeUndo && !beforeUndo.has(id)) ? id : [])),
    memo: spreadMemoFrameStore.getState().shown,
    pages: spreadPagesNow(),
  }
}

/** All that the two records are made of. The days are not among it: a key typed on a page builds nothing. */
function sources(): unknown[] {
  // The values are compared one by one by identity and position, so the list needs the same order
  // and length each time. A new source of the snapshot or the board belongs in here, or a change
  // of it is sent only with the next other one or at the next round.
  const planner = plannerStore.getState()
  const { name, start, end } = planner.activeBook() ?? {}
  const { kind, ext } = sharedStore.getState()
  const { status, blocked, data, library } = planner
  return [status, blocked, library.activeID, readyBookId(), data.ext, data.prefs, name, start, end, kind, ext.deskHome]
}

export interface Publisher {
  /** Without the usual wait, for a change that a person is looking for. */
  now(): void
  stop(): void
}

/** By timers: a planner in the tray gets no animation frames. */
export function startPublishing(host: Pick<DeskPadsService, 'publish' | 'publishBoard'>): Publisher {
  const sent = { snapshot: '', board: '' }
  let timer: ReturnType<typeof setTimeout> | undefined
  let seen = sources()

  function now(): void {
    // A waiting timer is dropped, for this call sends what it would have sent.
    clearTimeout(timer)
    timer = undefined
    const [snapshot, board] = [buildPadSnapshot(), buildBoardModel()]
    // Both are built each time, but only one whose text differs from the last is sent. That makes
    // it cheap for the host when now is called without a change.
    const texts = { snapshot: JSON.stringify(snapshot), board: JSON.stringify(board) }
    if (texts.snapshot !== sent.snapshot) host.publish(snapshot)
    if (texts.board !== sent.board) host.publishBoard(board)
    Object.assign(sent, texts)
  }
  // The first change starts the timer and later ones do not push it back. Changes at 0, 10 and 30
  // ms go out together at about 40, so steady changes cannot hold the host up.
  const soon = () => void (timer ??= setTimeout(now, GATHER_MS))
  function soonIfChanged(): void {
    const before = seen
    seen = sources()
    if (seen.some((source, at) => source !== before[at])) soon()
  }

  const again = setInterval(soon, AGAIN_MS)
  // The planner and the shared view change often for other reasons, so they pass through the
  // comparison. Any change of the other stores counts.
  const stops = [
    plannerStore.subscribe(soonIfChanged),
    sharedStore.subscribe(soonIfChanged),
    ...[navStore, deskPadPrefs, deskSpreadView, spreadMemoFrameStore, spreadPageRectsStore].map((store) =>
      store.subscribe(soon),
    ),
  ]
  // The host gets the first state at once and not only after a change.
  now()
  return {
    now,
    stop() {
      clearTimeout(timer)
      clearInterval(again)
      for (const stop of stops) stop()
    },
  }
}
