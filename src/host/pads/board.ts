// The memo board: a small window above every program, for a note in passing.
import { rectContains } from '../../core/base/rect.ts'
import type { BoardModel } from '../../core/pads/desk/lists.ts'
import { freePlaces, USUAL_K } from '../../core/pads/desk/placements.ts'
import type { BoardAct, BoardPush } from '../../core/pads/desk/records.ts'
import { PAD_DEFAULTS, padNamespaceAt } from '../../core/pads/records.ts'
import { defaultDeskLoc } from '../../core/pads/desk/side-column.ts'
import { spotOf } from '../../core/pads/desk/squares.ts'
import { boardBounds } from '../../core/pads/shortcut/board-rules.ts'
import { quickMemoText } from '../../core/pads/shortcut/texts.ts'
import { cardRegion } from '../../core/window/region.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import { isAppLocked } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'
import { hasKeys } from '../windows/place.ts'
import { loadAgain, logViewEvents, viewAddress } from '../windows/view-loader.ts'
import type { QuickMemoStore } from './settings.ts'
import type { DeskParts } from './side.ts'

/** A view that does not say that it has closed is not waited for any longer. */
const CLOSING_MS = 1500
const CARD = { colour: '#FBF7EE', radius: 14 }
const MOST_RELOADS = 4
/** So long after the planner is there, when nothing of its start is left to hold up, the board is made for its first call. */
const AHEAD_MS = 1500

export interface Board {
  watch(planner: DesktopWindow): void
  book(): BoardModel['book'] | 'unknown'
  /** Runs the work once it is known which planner is open: now, or the newest of those that had to wait. */
  whenKnown(work: () => void): void
  shown(): DesktopWindow | null
  /**
   * Ends when it has the keyboard. With a new pad it shows that one as its fresh sheet; `here` leaves the keyboard to the planner
   * window, which writes it.
   */
  open(pad?: string | null, here?: boolean | null): Promise<DesktopWindow | null>
  /** The planner window writes no pad any more. */
  endedElsewhere(): void
  /** Ends when its texts are handed over and it is out of sight. `quiet` asks nothing afterwards. */
  close(quiet?: boolean): Promise<void>
}

interface Neighbours extends DeskParts {
  readonly settings: QuickMemoStore
  readonly attach: (window: DesktopWindow) => void
  /** A person has closed it. */
  readonly closed: () => void
}

interface Opening {
  readonly bookId: string
  readonly look: string
  readonly fromPlanner: boolean
  /** The new pad that the planner has no room for. Left empty, it goes again. */
  readonly pad: string | null
  /** The planner window has the keyboard, and writes that pad. */
  readonly writtenThere: boolean
}

export function serveBoard(host: Host, neighbours: Neighbours): Board {
  const { bridge, clock, desktop, windows } = host
  const { column, requests, texts, acts, settings } = neighbours
  let model: BoardModel | null = null
  let opened: Promise<DesktopWindow> | null = null
  let window: DesktopWindow | null = null
  let loaded = false
  /** The planner that it shows, and the look of its fresh sheet; kept after closing, for texts that come late. */
  let opening: Opening = { bookId: '', look: PAD_DEFAULTS.look, fromPlanner: false, pad: null, writtenThere: false }
  let wanted = false
  /** What was asked for before it was known which planner is open. */
  let waiting = () => {}
  let makeAhead: (() => void) | null = null
  /** The number of the first text of whoever writes here. */
  let writtenSince = -1
  let closing: { readonly done: Promise<void>; readonly viewClosed: () => void } | null = null

  /** One that has an id but is not there yet is being read. */
  const book = () => (!model || (model.book === 'none' && model.bookId !== null) ? 'unknown' : model.book)

  function whenKnown(work: () => void): void {
    const isKnown = book() !== 'unknown'
    waiting = isKnown ? () => {} : work
    if (isKnown) work()
  }

  const padOf = (id: string) =>
    model?.bookId === opening.bookId ? [...model.pinned, ...model.day].find((pad) => pad.id === id) : undefined

  function push(more: Pick<BoardPush, 'opening'> = {}): void {
    if (window && model)
      bridge.push(window, 'deskpads.onBoard', { model, hand: column.snapshot()?.hand ?? null, ...more })
  }

  /** It is seen once it says that it has opened. */
  function beginSheet(): void {
    const { look, pad } = opening
    push({ opening: { look, pad } })
  }

  async function makeWindow(): Promise<DesktopWindow> {
    const address = viewAddress('deskboard')
    const made = await desktop.windows.open({
      view: address,
      title: quickMemoText('boardWindow'),
      bounds: boundsAtPointer(),
      limits: { resizable: false, minimizable: false, maximizable: false },
      look: {
        frame: false,
        transparent: true,
        shadow: false,
        ...(!desktop.can.transparent && { background: CARD.colour }),
      },
    })
    window = made
    made.setLayer({ onTop: true, offTaskbar: true, everyWorkspace: true })
    logViewEvents(made, 'quickmemo')
    neighbours.attach(made)
    let reloads = 0
    made.on('gone', () => {
      loaded = false
      texts.restore(opening.bookId, column.written?.id)
      if (reloads++ < MOST_RELOADS) loadAgain(clock, made, address)
      else made.destroy()
    })
    // The lock hides every window, and shows them again.
    made.on('hidden', () => void (wanted && close(true)))
    made.on('shown', () => void (wanted || made.hide()))
    made.on('focused', () => {
      if (opening.writtenThere) requests.post('endWriting', {})
      opening = { ...opening, writtenThere: false }
    })
    made.on('closeAsked', ({ hold }) => {
      hold()
      void close()
    })
    made.on('closed', () => {
      opened = window = null
      loaded = wanted = false
    })
    if (!windows.of('main')) made.destroy()
    return made
  }

  const windowThere = () =>
    (opened ??= makeWindow()).catch((error: unknown) => {
      console.error('[quickmemo] board did not open', error)
      return (opened = null)
    })

  function boundsAtPointer() {
    const [screens, pointer] = [desktop.screens(), desktop.pointer()]
    return boardBounds((screens.find(({ bounds }) => rectContains(bounds, pointer)) ?? screens[0]!).workArea)
  }

  function dropEmptyPad(): void {
    const { bookId, pad: id } = opening
    if (id !== null) requests.post('menu', { bookId, id, act: { a: 'delete' }, quiet: true })
  }

  async function open(pad: string | null = null, here: boolean | null = false): Promise<DesktopWindow | null> {
    await closing?.done
    if (model?.book !== 'ready' || !model.bookId || isAppLocked()) return null
    if (wanted) dropEmptyPad()
    const fromPlanner = ['main', 'deskside'].includes(desktop.windows.focused()?.view() ?? '')
    const look = settings.get().lastLook ?? PAD_DEFAULTS.look
    opening = { bookId: model.bookId, look, fromPlanner, pad, writtenThere: here === true }
    if (wanted) {
      if (loaded) beginSheet()
      return window
    }
    wanted = true
    const made = await windowThere()
    if (!made) wanted = false
    if (!made || !wanted) return null
    const bounds = boundsAtPointer()
    made.setBounds(bounds)
    if (!desktop.can.transparent) made.setShape(cardRegion({ ...bounds, x: 0, y: 0 }, CARD.radius))
    if (loaded) beginSheet()
    return hasKeys(made)
  }

  function close(quiet = false, viewIsDone = false): Promise<void> {
    if (closing || !wanted) return closing?.done ?? Promise.resolve()
    let viewClosed = () => {}
    const handedOver = new Promise<void>((done) => {
      if (viewIsDone || !loaded || !window) return done()
      viewClosed = done
      clock.after(CLOSING_MS, done)
      bridge.push(window, 'deskpads.onBoard', null)
    })
    const done = handedOver.then(requests.saveNow).then(() => {
      dropEmptyPad()
      const hadKeyboard = window?.state().focused
      wanted = false
      closing = null
      window?.hide()
      const planner = windows.of('main')
      if (hadKeyboard && opening.fromPlanner && planner?.state().visible && !planner.state().minimized) planner.focus()
      if (!quiet && !isAppLocked()) neighbours.closed()
    })
    closing = { done, viewClosed }
    return done
  }

  function makePad(id: string, text: string): void {
    const { bookId, look } = opening
    const at = `d:${model?.today}` as const
    const sz = settings.get().lastSize ?? PAD_DEFAULTS.deskSize
    const layout = column.layoutAnyway()
    const loc = layout ? freePlaces(layout, [{ id, sz, at }])[0]!.loc : defaultDeskLoc(at, USUAL_K, model?.day.length)
    texts.keep(bookId, id, text, { ...loc, ns: padNamespaceAt(clock.now()), sz, look, text })
    requests.post('create', { bookId, id, ...spotOf(loc), sz, look, text })
  }

  function togglePin(id: string): void {
    const pad = padOf(id)
    if (!pad || !model || isAppLocked()) return
    const { today } = model
    if (!acts.moveToZone(id, pad.at === 'pin' ? `d:${today}` : 'pin'))
      requests.post('pin', { bookId: opening.bookId, id, day: today })
  }

  async function leaveForPlanner(then: () => void): Promise<void> {
    await close()
    windows.bringUp('main')
    then()
  }

  function hear(act: BoardAct, from: DesktopWindow): void {
    const { bookId } = opening
    switch (act.t) {
      case 'ready':
        loaded = true
        return void (wanted && !closing && beginSheet())
      case 'opened':
        return void (wanted && !closing && window?.show({ focus: !opening.writtenThere }))
      case 'text':
        // Its person comes back to what was written in the planner, unless they have written here.
        if (!act.done && act.since !== writtenSince) requests.post('endWriting', {})
        writtenSince = act.since
        return void (bookId && texts.take(bookId, act, padOf(act.id)))
      case 'newText':
        requests.post('endWriting', {})
        return void (bookId && makePad(act.id, act.text))
      case 'pin':
        return togglePin(act.id)
      case 'toTasks': {
        const { text = '', hasInk = false } = padOf(act.id) ?? {}
        return void acts.askToTasks({ bookId, id: act.id, text, hasInk }, from)
      }
      case 'undo':
        return void (isAppLocked() || requests.post('undo', { redo: act.redo }))
      case 'closed':
        return closing ? closing.viewClosed() : void close(false, true)
      case 'reveal':
        return void leaveForPlanner(() => act.id !== null && requests.post('reveal', { id: act.id }))
      case 'allPads':
        return void leaveForPlanner(() => requests.post('allPads', {}))
    }
  }

  bridge.serve({
    'deskpads.boardAct': ({ window: from }, act) => hear(act, from),
    'deskpads.publishBoard'(_, next) {
      model = next
      whenKnown(waiting)
      if (model.book === 'ready' && desktop.can.quietOpening)
        makeAhead ??= clock.after(AHEAD_MS, () => void (windows.of('main') && windowThere()))
      if (wanted && next.bookId !== opening.bookId) void close(true)
      else if (wanted && loaded && !closing) push()
    },
  })

  return {
    watch: (planner) =>
      void planner.on('closed', () => {
        model = null
        waiting = () => {}
        makeAhead?.()
        makeAhead = null
        // It has no parent, and would keep the program running.
        window?.destroy()
      }),
    book,
    whenKnown,
    shown: () => (wanted ? window : null),
    open,
    endedElsewhere: () => void (opening.writtenThere && !window?.state().focused && close()),
    close: (quiet) => close(quiet),
  }
}
