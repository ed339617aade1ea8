// Hears what the planner window publishes and asks, and what a person does in the column.
import { freePlaces, newPadPlace } from '../../core/pads/desk/placements.ts'
import type { SideAct } from '../../core/pads/desk/records.ts'
import { spotOf } from '../../core/pads/desk/squares.ts'
import { normalizePad } from '../../core/pads/records.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Host } from '../services/host.ts'
import type { Board } from './board.ts'
import { serveCarrying } from './carry.ts'
import type { Column } from './column.ts'
import type { PadActs } from './pad-acts.ts'
import type { Requests } from './requests.ts'
import type { KnownPad, TypedTexts } from './typed-texts.ts'

/**
 * Stands between the planner window, the column's page and the board. Snapshots from the planner
 * go into the column, and acts from the column become requests, carries or typed texts, because
 * the pads themselves belong to the planner. Which pad is being written changes in `setWritten`,
 * which also releases those who wait in `endWriting`. `watch` opens the column for a planner
 * window and clears the state when that window goes.
 */
const LAST_TEXT_MS = 1000

export interface DeskParts {
  readonly column: Column
  readonly requests: Requests
  readonly texts: TypedTexts
  readonly acts: PadActs
}

export interface Side {
  watch(planner: DesktopWindow): void
  writingShortcutPad(): boolean
  /** Ends when the column has sent its last text, or has not in time. */
  endWriting(): Promise<void>
}

export function serveSide(
  host: Host,
  { column, requests, texts, acts }: DeskParts,
  board: Pick<Board, 'open' | 'endedElsewhere'>,
): Side {
  const { bridge, clock } = host
  const carrying = serveCarrying(host, column, requests)
  // Emptied only when the writing really ends, not when a waiter's time has run out.
  // `deskpads.cameBack` reads from it that an end was already asked for.
  const waitingForEnd: (() => void)[] = []
  let restoredFor: string | null = null
  let shortcutPad: string | null = null
  /** The written pad as it was last seen: it may be deleted meanwhile, or another planner opened. */
  let lastSeen: KnownPad | undefined
  let hovering = false

  // A carry keeps the mouse even when the pointer has left the pads; going by the hover alone
  // would lose it halfway.
  const takeMouse = () => column.window.takeMouse(hovering || carrying.running())

  function known(id: string): KnownPad | undefined {
    const pad = column.pad(id)
    return pad && { ...normalizePad(pad.item), ns: pad.ns }
  }

  // An id without an open planner counts as nothing written, since a text could not be assigned to
  // any book.
  function setWritten(id: string | null): void {
    const before = column.written
    const bookId = column.snapshot()?.bookId
    column.written = id !== null && bookId ? { id, bookId } : null
    lastSeen = id === null ? undefined : known(id)
    // A pad made by the key gets a quiet delete once the writing leaves it. `before` names its own
    // planner too, so the request stays right when another one is open by now, and clearing
    // `shortcutPad` first keeps it to one request.
    if (before && before.id !== id && before.id === shortcutPad) {
      shortcutPad = null
      requests.post('menu', { ...before, act: { a: 'delete' }, quiet: true })
    }
    // `splice(0)` empties the list before anyone is called, so whoever joins meanwhile waits for
    // the next end.
    if (id === null) for (const ended of waitingForEnd.splice(0)) ended()
    column.refresh()
  }

  function hear(act: SideAct, window: DesktopWindow): void {
    switch (act.t) {
      case 'ready':
        column.window.ready()
        return column.refresh()
      case 'text': {
        const written = column.written?.id === act.id ? column.written : null
        // A text belongs to the planner in which its writing began. If that was B and another is
        // open now, `bookId` stays 'B', the pad is not looked up among those of the other planner,
        // and `lastSeen` goes along instead.
        const bookId = written?.bookId ?? column.snapshot()?.bookId
        if (!bookId) return
        const inOpenPlanner = bookId === column.snapshot()?.bookId ? known(act.id) : undefined
        return texts.take(bookId, act, inOpenPlanner ?? (written ? lastSeen : undefined))
      }
      case 'editing':
        // The planner window may have a pad open for writing as well; it is asked to stop before
        // this one takes over.
        if (act.id !== null) requests.post('endWriting', {})
        return setWritten(act.id)
      case 'down':
        // A press shows that the pointer is on the column, even if no hover was reported first.
        hovering = true
        requests.post('endWriting', {})
        // Without a window manager a press does not bring the keyboard.
        if (column.window.shown() && !window.state().focused) window.focus()
        return
      case 'dragStart':
        return carrying.start(act.id, act.grab)
      case 'dragMove':
        return carrying.move(act.id)
      case 'dragEnd':
        return carrying.end(act.id, act.cancel)
      case 'menu':
        return void acts.popMenu(act.id, act.at)
      case 'tabMenu':
        requests.post('endWriting', {})
        // Whoever has gone on to another program stays there.
        return void acts.popMenu(null, act.at).then(() => window.state().focused && column.window.handBack())
      case 'align':
        return acts.run(act.id, { a: 'align', al: act.al })
      case 'toTasks':
      case 'delete':
        return acts.run(act.id, { a: act.t })
      case 'nudge':
        return acts.nudge(act.id, act.dx, act.dy)
      case 'undo':
        return void (column.layout() && requests.post('undo', { redo: act.redo }))
      case 'tab':
        // A pad that is written in the planner window would have the words that come behind the press.
        requests.post('endWriting', {})
        if (!column.collapsed()) return void board.open()
        column.setCollapsed(false)
        return column.window.handBack()
      case 'new':
        requests.post('newPad', {})
        // Beside two pages it comes on the paper.
        return column.layout()?.scene.pinOnly ? column.window.handBack() : undefined
      case 'rest':
        return column.window.handBack()
    }
  }

  bridge.serve({
    'deskpads.publish'(_, snapshot) {
      column.setSnapshot(snapshot)
      const bookId = snapshot.ready ? snapshot.bookId : null
      // The same planner published again restores nothing. A snapshot that is not ready resets
      // `restoredFor`, so the next ready one does it again.
      if (bookId && bookId !== restoredFor) texts.restore(bookId, column.written?.id)
      restoredFor = bookId
    },
    'deskpads.placeNew'(_, pad) {
      const layout = column.layoutAnyway()
      if (!layout) return null
      const place = newPadPlace(layout, pad)
      // A place out of sight gets no cue and no caret, and the pad is not remembered as the key's.
      if (place.unseen) return place
      const { id, edit = true, shortcut } = pad
      column.cue({ settle: { id, how: 'appear' }, ...(edit && { edit: { id } }) })
      if (shortcut) shortcutPad = id
      return place
    },
    'deskpads.place'(_, { bookId, id, sz, at }) {
      const [snapshot, layout] = [column.snapshot(), column.layoutAnyway()]
      // The request may come from before a change of planner; its ids would mean nothing among the
      // pads of this one.
      if (bookId !== snapshot?.bookId) return []
      const all = snapshot.pads.map((pad) => ({ ...normalizePad(pad.item), id: pad.id }))
      // The size and place asked for win over the pad's own. An id that the snapshot lacks, with
      // neither given, is placed as 'm' at 'pin'.
      const one = all.find((pad) => pad.id === id)
      const pads =
        id === undefined
          ? all.filter((pad) => !layout?.scene.pinOnly || pad.at === 'pin')
          : [{ id, sz: sz ?? one?.sz ?? 'm', at: at ?? one?.at ?? 'pin' }]
      if (id !== undefined && !one) column.cue({ settle: { id, how: 'appear' } })
      return freePlaces(layout, pads).map(({ id: placed, loc, room }) => ({
        id: placed,
        side: 'l',
        ...spotOf(loc),
        ...(!room && { noRoom: true }),
      }))
    },
    'deskpads.written'(_, pad) {
      column.window.push('deskpads.onWritten', pad)
      if (!pad) board.endedElsewhere()
    },
    'deskpads.cameBack'({ window }, pressed) {
      if (!column.written) return
      if (pressed) {
        // Not awaited: the press was meant for the planner, which should not go without the
        // keyboard for up to a second.
        void endWriting()
        // The press may come so late that the pad was given the keyboard again: with nothing picked, the column hands it back.
        column.window.push('deskpads.onFocusPad', null)
        window.focus()
      } else if (waitingForEnd.length === 0) column.window.shown()?.focus()
    },
    'deskpads.collapse': (_, on) => column.setCollapsed(on ?? !column.collapsed()),
    'deskpads.act'({ window }, act) {
      hear(act, window)
      // Comes after the act, because starting or ending a carry changes the answer.
      takeMouse()
    },
    'deskpads.hover'(_, on) {
      hovering = on
      takeMouse()
    },
  })

  // Ends with `setWritten(null)` or after 1000 ms, whichever comes first. The waiter is listed
  // before the column is asked, so that a quick reply finds it. One that has timed out stays
  // listed, and calling it again does nothing, as a promise settles only once.
  async function endWriting(): Promise<void> {
    if (!column.written) return
    await new Promise<void>((done) => {
      waitingForEnd.push(done)
      clock.after(LAST_TEXT_MS, done)
      column.window.push('deskpads.onEndWriting')
    })
  }

  // Another program in front leaves a pad its caret, and the planner tells by itself whether it is meant.
  bridge.onWindow((window) => {
    if (window.view() !== 'main' && window.view() !== 'deskside') window.on('focused', () => void endWriting())
  })

  return {
    watch(planner) {
      // The order matters: `bookId` is read before `setWritten(null)` clears it, and `shortcutPad`
      // is cleared before that call, or the crash would pass for leaving the pad and ask for its
      // deletion.
      const crashed = () => {
        carrying.callOff()
        const bookId = column.written?.bookId
        shortcutPad = null
        setWritten(null)
        if (bookId) texts.restore(bookId)
      }
      void column.window
        .open(planner, { crashed, heldBack: column.refresh })
        .catch((error: unknown) => console.error('[deskside] did not open', error))
      for (const end of ['gone', 'closed'] as const)
        planner.on(end, () => {
          // Forgotten so that the same planner, opened again in a new window, has its drafts
          // restored.
          restoredFor = null
          column.setSnapshot(null)
        })
    },
    // `shortcutPad` is set when the place is given out, before the column reports the writing, so
    // both have to agree.
    writingShortcutPad: () => shortcutPad !== null && column.written?.id === shortcutPad,
    endWriting,
  }
}
