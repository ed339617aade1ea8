// What a person does in the column, as acts for the host. The host decides where a pad goes.
import type { MouseEvent as ReactMouseEvent, PointerEvent as ReactPointerEvent } from 'react'
import { createStore } from 'zustand/vanilla'
import type { DeskPadsService } from '../../bridge/members/deskpads.ts'
import { insetRect, type Point, rectContains, rectXYWH } from '../../core/base/rect.ts'
import { DESK_NOTE_MS, type DrawnPad, type SideModel, type WrittenFromPaper } from '../../core/pads/desk/records.ts'
import { PAD_SIDE } from '../../core/pads/geometry.ts'
import { padMetrics } from '../../core/pads/paper-layout.ts'
import { MEMO_SPACING, MEMO_TIMING } from '../../core/pads/spacing.ts'
import { type PadCaret, padCaretAt } from '../../core/pads/text-region.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { alignShortcutOf } from '../../paper/fields/align-target.ts'
import { padRows } from '../../paper/pads/text-box.ts'
import { pressBelowField, pressHead } from '../../ui/input/below-words.ts'
import { awaitWindow } from '../../ui/input/coming-window.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { seenOfWindow } from '../../ui/overlays/note.ts'
import { deviceStore } from '../../ui/state/device.ts'
import { writing } from '../../ui/state/editing.ts'
import { endTypedAhead, type TypedAhead, typeAhead, typesAhead } from '../../ui/input/type-ahead.ts'
import { ARROW_DELTAS } from '../../ui/input/key-code.ts'
import { combinationOf, focusCycleKey, isModalOpen, undoWayOf } from '../keys/key-rules.ts'
import { emptyScene, nextScene, type SideScene } from './scene.ts'
import { createPadWriter } from './writer.ts'
import { currentHandFont } from '../../core/lettering/current-font.ts'

/**
 * Turns presses, keys and window events in the column into acts for the host, and the host's
 * models into the state that the column draws. The scene lies in one store and the words being
 * written in the writer; a change in either runs `restSoon`, which decides when the planner gets
 * the keys back. A press becomes a drag once it has moved far enough, and otherwise opens the pad
 * for writing on release. New pads are asked for here but arrive later through `show`, which joins
 * them with what was typed meanwhile. Nothing is listened to until `start` is called, and the
 * function it returns ends that.
 */
export type SideHost = Pick<
  DeskPadsService,
  | 'window'
  | 'act'
  | 'hover'
  | 'outline'
  | 'focusCycle'
  | 'onSide'
  | 'onEndWriting'
  | 'onWritten'
  | 'onFocusPad'
  | 'onCarryOff'
>

export interface SideState extends SideScene {
  /** The keys act on it. */
  readonly picked: string | null
  readonly fromPaper: WrittenFromPaper | null
  /** Held without moving. */
  readonly peeled: string | null
  readonly toast: SideModel['toast'] | null
  /** On their way into the tab. */
  readonly tucked: readonly DrawnPad[]
}

/** The pads that were pressed, the last one at the end. Those of other days and planners keep their order. */
export const pressedPads = deviceChoice<readonly string[]>('quillmoor:padPile', {
  read: (stored) => stored?.split('\n') ?? [],
  // An empty list is stored as null. As an empty string it would be read back as a list with one
  // empty id, because splitting "" gives [""].
  write: (ids) => ids.join('\n') || null,
})
const MOST_PRESSED = 300
/**
 * Moves the id to the end without doubling it: a, b, c becomes b, c, a when a is pressed. An id
 * that is last already causes no write, and beyond 300 the ones pressed longest ago fall out.
 */
const putOnTop = (id: string) =>
  pressedPads.get().at(-1) === id ||
  pressedPads.set([...pressedPads.get().filter((other) => other !== id), id].slice(-MOST_PRESSED))

const FOCUS_MS = 300
const NUDGE = { plain: 4, shift: 20 }

export type SideController = ReturnType<typeof createSideController>

export function createSideController(host: SideHost) {
  const store = createStore<SideState>(() => ({
    ...emptyScene,
    picked: null,
    fromPaper: null,
    peeled: null,
    toast: null,
    tucked: [],
  }))
  const { getState: state, setState: set } = store
  const writer = createPadWriter((act) => host.act(act))
  // Looks the pad up in the current model and lays the writer's newer words over it. The result is
  // undefined for a missing id and for a pad the model no longer has, which `show` uses to notice
  // that a pad is gone.
  const padOf = (id: string | null | undefined) => {
    const pad = state().model?.pads.find((other) => other.id === id)
    return pad && writer.newest(pad)
  }
  // Not null for as long as a pad is held. Aborting it removes the listeners of that press and
  // disarms its timer.
  let press: AbortController | null = null
  let hovering = false
  let resting: ReturnType<typeof setTimeout> | undefined
  // Remembers that something here needed the keys, so that `rest` is sent when the need ends and
  // not on every change without one.
  let neededKeys = false
  /** What is typed for pads that the host has not brought yet. */
  let asked: readonly TypedAhead[] = []

  function show(model: SideModel | null): void {
    const before = state()
    // The writer hears of the new pads and the scene is replaced before `padOf` is asked below. In
    // the other order the checks would look at the old model and keep writing on a pad that is
    // gone.
    writer.hear(model?.pads ?? [])
    set(nextScene(before, model))
    if (!padOf(writer.id())) writer.end()
    if (!padOf(before.picked)) set({ picked: null })
    if (!model) return hover(false)
    const { tab, toast, edit, reduced } = model
    const came = cameByItself(before.model, model)
    if (came) putOnTop(came)
    // `padOf` sees the new model by now, so this picks the pads of the old one that the collapse
    // has taken away.
    const tucked = tab?.why === 'collapsed' ? (before.model?.pads.filter(({ id }) => !padOf(id)) ?? []) : []
    if (tucked.length > 0 && before.model?.tab?.why !== 'collapsed' && !reduced && !prefersReducedMotion()) {
      // The pads keep the places of the old model, so they are moved by as much as the origin was:
      // from 100 to 40 gives -60, and a pad at 80 is drawn at 20.
      const [dx, dy] = [model.origin.x - before.model!.origin.x, model.origin.y - before.model!.origin.y]
      set({ tucked: tucked.map((pad) => ({ ...pad, x: pad.x + dx, y: pad.y + dy })) })
      setTimeout(() => set({ tucked: [] }), MEMO_TIMING.tuck)
    }
    if (toast) {
      set({ toast })
      // Compares the object, so the timer of an earlier note does not remove a later one.
      setTimeout(() => state().toast === toast && set({ toast: null }), DESK_NOTE_MS)
    }
    if (edit) writeNew(padOf(edit.id)!)
  }

  /** The next one may have been asked for by now. */
  function writeNew(pad: DrawnPad): void {
    // Takes the oldest request. Without one, or while its typing goes on, the pad is opened for
    // writing. If the person has finished already, the words are put in and ended at once, and the
    // next pad is asked for.
    const [ahead, ...others] = asked
    asked = others
    if (!ahead || ahead.waits()) return write(pad)
    ahead.orElse((words) => {
      writer.begin(pad)
      writer.type(words)
      writer.end()
    })
    if (others.length > 0) host.act({ t: 'new' })
  }

  const needsKeys = () => (writer.id() ?? state().picked ?? press) !== null || typesAhead()

  /** Once nothing here is written or picked any more, the planner has the keys again. */
  function restSoon(): void {
    // A new call restarts the timer, so ending one pad and picking the next in the same step, as
    // Tab does, sends no `rest` in between. The need is noted now, because it may be over when the
    // timer runs.
    clearTimeout(resting)
    neededKeys ||= needsKeys()
    resting = setTimeout(() => {
      if (!neededKeys || needsKeys() || isModalOpen()) return
      neededKeys = false
      if (document.hasFocus()) host.act({ t: 'rest' })
    })
  }

  /** The keyboard may come when the person has finished already, and what it comes for right behind it. */
  function onFocus(): void {
    // Sets the need even if nothing is picked, so a window that was given the keys for nothing
    // hands them back after the delay.
    setTimeout(() => {
      neededKeys = true
      restSoon()
    }, FOCUS_MS)
  }

  function askNew(): void {
    writer.end()
    pick(null)
    const ahead = typeAhead(() => {
      asked = []
      restSoon()
    })
    // Two requests before the first answer leave two entries here and one `new` sent. `writeNew`
    // sends the second once the first one's words are in place.
    asked = [...asked, ahead]
    // One after the other: the host tells only of the newest.
    if (asked.length === 1) host.act({ t: 'new' })
  }

  function pick(id: string | null): void {
    set({ picked: id })
    if (id) putOnTop(id)
  }

  function caretAt(pad: DrawnPad, at: Point): PadCaret {
    const hand = currentHandFont()
    // Scales the press back to the pad's nominal size, in which the rows are laid out: at twice
    // that size k is 2, and a press at 60, 80 is looked up at 30, 40.
    const k = pad.s / PAD_SIDE[pad.sz]
    return padCaretAt(pad, padRows(pad, k, hand), { x: at.x / k, y: at.y / k }, hand.id)
  }

  /** `at` is a press on the pad, from its corner. */
  function write(pad: DrawnPad, at?: Point): void {
    if (writer.id() === pad.id) return pressHead()
    // The press decides the caret only on the open words. On the glue, on a folded pad or without
    // a press, `writing.caret` is set instead, before `begin` starts the writing.
    const onWords = at && !pad.fold && !isOnGlue(pad, at)
    if (!onWords) writing.caret = 'next'
    writer.begin(pad, onWords ? caretAt(pad, at) : undefined)
    pick(pad.id)
  }

  function endPress(): void {
    press?.abort()
    press = null
    set({ peeled: null })
  }

  function pressPad(event: ReactPointerEvent, pad: DrawnPad): void {
    const { id } = pad
    const start = { x: event.clientX, y: event.clientY }
    const grab = { x: start.x - pad.x, y: start.y - pad.y }
    if (event.button !== 0 || event.target instanceof HTMLTextAreaElement) return
    // A pad that is being written takes the press as one for its text, except on the glue, where
    // it can still be dragged.
    if (writer.id() === id && !isOnGlue(pad, grab)) return pressBelowField(event)
    endPress()
    // The press gets its own signal, apart from the one in `start`. The capture below is left out
    // for events made by a script, since `setPointerCapture` throws when no such pointer is
    // active.
    const { signal } = (press = new AbortController())
    // The pad's own element makes way for the carried one.
    if (event.isTrusted) document.body.setPointerCapture(event.pointerId)
    host.act({ t: 'down', id })
    let moving = false
    if (writer.id() !== id) setTimeout(() => signal.aborted || moving || set({ peeled: id }), MEMO_TIMING.holdPeel)

    const onMove = ({ clientX, clientY }: PointerEvent) => {
      if (moving) return host.act({ t: 'dragMove', id })
      // Measured in a straight line from where the press began, so 3 across and 4 down count as 5.
      // A distance equal to the slop is still a press.
      if (Math.hypot(clientX - start.x, clientY - start.y) <= MEMO_SPACING.dragSlop) return
      moving = true
      if (writer.id() !== id) writer.end()
      // Picking puts the pad on top of the pile; the next line takes the pick away again, so the
      // keys do not act on a pad in hand.
      pick(id)
      set({ picked: null, peeled: null })
      host.act({ t: 'dragStart', id, grab })
    }
    const onEnd = (cancel: boolean) => () => {
      // Has to come before `endPress`, which clears `peeled`. `endPress` in turn comes before the
      // acts: releasing the pointer also fires `lostpointercapture`, which would otherwise end the
      // same press a second time as cancelled.
      if (state().peeled === id) set(({ cues }) => ({ cues: { ...cues, [id]: { move: 'stick' } } }))
      endPress()
      // Looked up again, because the pad may have changed or gone while it was held.
      const pressed = padOf(id)
      if (moving) host.act({ t: 'dragEnd', id, cancel })
      else if (!cancel && pressed) write(pressed, grab)
    }
    addEventListener('pointermove', onMove, { signal })
    addEventListener('pointerup', onEnd(false), { signal })
    for (const type of ['pointercancel', 'lostpointercapture']) addEventListener(type, onEnd(true), { signal })
    addEventListener('keydown', ({ key }) => key === 'Escape' && onEnd(true)(), { signal })
  }

  /** Of the tab, without a pad. */
  function askMenu(event: ReactMouseEvent, id: string | null): void {
    event.preventDefault()
    if (press) return
    writer.end()
    pick(id)
    keepMenusOnScreen()
    const at = { x: event.clientX, y: event.clientY }
    if (id !== null) host.act({ t: 'down', id })
    host.act(id === null ? { t: 'tabMenu', at } : { t: 'menu', id, at })
  }

  /** True when it has taken the key. */
  function onKey(event: KeyboardEvent): boolean {
    const { key, shiftKey } = event
    const pad = padOf(writer.id() ?? state().picked)
    // Focus cycling and undo are settled first, since they work without a picked pad. `back` is
    // compared with null because its value is a direction to pass on, not a yes or no.
    const [back, way] = [focusCycleKey(event), undoWayOf(event)]
    if (back !== null) {
      // A held key is taken but does not cycle again. `pad` was read before `writer.end()`, so the
      // host still learns which pad was left.
      if (event.repeat) return true
      awaitWindow()
      writer.end()
      host.focusCycle(back, pad?.id ?? null)
    } else if (way) host.act({ t: 'undo', redo: way === 'redo' })
    if (back !== null || way) return true
    if (combinationOf(event) === 'Ctrl+KeyN') {
      if (!event.repeat) askNew()
      return true
    }
    if (key === 'Escape' && typesAhead()) {
      endTypedAhead()
      restSoon()
      return true
    }
    // What is typed by then is meant for something else.
    if (!pad || typesAhead()) return false

    const { id } = pad
    const [al, arrow] = [alignShortcutOf(event), ARROW_DELTAS[key]]
    if (key === 'Enter' && (event.ctrlKey || event.metaKey)) {
      writer.end()
      host.act({ t: 'toTasks', id })
    } else if (al) host.act({ t: 'align', id, al })
    else if (key === 'Tab') {
      const { pads } = state().model!
      writer.end()
      // `at` counts negative places from the end: with three pads, Shift+Tab on the first gives -1
      // and so the last, and Tab on the last gives 3 % 3, the first.
      pick(pads.at((pads.findIndex((other) => other.id === id) + (shiftKey ? -1 : 1)) % pads.length)!.id)
    } else if (writer.id()) {
      // While a pad is written, keys that got this far belong to its field, apart from Escape. The
      // arrows and Delete below therefore act on a pad that is merely picked.
      if (key !== 'Escape') return false
      writer.end()
    } else if (arrow) {
      const step = shiftKey ? NUDGE.shift : NUDGE.plain
      host.act({ t: 'nudge', id, dx: arrow[0] * step, dy: arrow[1] * step })
    } else if (key === 'Delete' || key === 'Backspace') {
      host.act({ t: 'delete', id })
      pick(null)
    } else if (key === 'Enter') write(pad)
    else if (key === 'Escape') pick(null)
    else return false
    return true
  }

  function hover(on: boolean): void {
    // Reports changes, not every move of the mouse, and does so just for a clear window;
    // `hovering` is kept up to date for the others too.
    if (on !== hovering && host.window === 'clear') host.hover(on)
    hovering = on
  }

  function isOverSomething({ clientX: x, clientY: y }: MouseEvent): boolean {
    const { pads = [], tab } = state().model ?? {}
    // Negative insets make each box larger than its pad, by 8 on one side and 2 on the rest. The
    // pad being written counts with its full side instead of its drawn height.
    const boxes = pads.map((pad) =>
      insetRect(rectXYWH(pad.x, pad.y, pad.s, pad.id === writer.id() ? pad.s : pad.h), -8, -2, -2, -2),
    )
    return [...boxes, ...(tab ? [tab] : [])].some((box) => rectContains(box, { x, y }))
  }

  /** Returns a function that stops it. */
  function start(): () => void {
    const listening = new AbortController()
    const { signal } = listening
    const keys = (event: KeyboardEvent) => {
      // The browser's own action is stopped just for keys that `onKey` took. Keys of an open
      // composition are passed over, so an Enter or Escape that closes a syllable does not also
      // act on the pad.
      if (!event.defaultPrevented && !isComposing(event) && !isModalOpen() && onKey(event)) event.preventDefault()
    }
    const leave = () => {
      writer.end()
      pick(null)
      hover(false)
    }
    // Whoever is called away to another program comes back to the same word. The host tells when it is the planner that has the keys.
    const away = () => (writer.id() ? hover(false) : leave())
    addEventListener('keydown', keys, { signal })
    addEventListener('blur', away, { signal })
    addEventListener('focus', onFocus, { signal })
    addEventListener('pagehide', leave, { signal })
    addEventListener('mousemove', (event) => press || hover(isOverSomething(event)), { signal })
    document.documentElement.addEventListener('mouseleave', () => press || hover(false), { signal })
    const stops = [
      store.subscribe(restSoon),
      writer.store.subscribe(restSoon),
      host.onSide(show),
      host.onEndWriting(() => (document.hasFocus() ? writer.end() : leave())),
      host.onWritten((fromPaper) => {
        set({ fromPaper })
        if (fromPaper) putOnTop(fromPaper.id)
      }),
      host.onCarryOff(endPress),
      host.onFocusPad((id) => {
        endTypedAhead()
        writer.end()
        // The need is cleared after this, not before: ending and picking run `restSoon`, which
        // could note it again and take the keys from the palette.
        pick(id)
        // The host has given the keys to the planner or the palette.
        if (id === null) neededKeys = false
      }),
    ]
    // Sent after the subscriptions above, so that whatever the host answers finds its listener.
    host.act({ t: 'ready' })
    return () => {
      listening.abort()
      // The listeners of a held press hang on their own signal and would outlive `listening`
      // without this.
      endPress()
      for (const stop of stops) stop()
    }
  }

  return { store, writer, start, pressPad, askMenu, pressTab: () => host.act({ t: 'tab' }), cut: host.window === 'cut' }
}

/** A pad that joins those that lie here, or changes its zone. Another page brings other pads, which keep their order. */
function cameByItself(before: SideModel | null, { pads, settle }: SideModel): string | undefined {
  // One missing pad is enough to count as another page. Otherwise a, b followed by a, b, c names
  // c, while two new pads at once name none unless one is reported as flying.
  if (!before || before.pads.some(({ id }) => !pads.some((pad) => pad.id === id))) return undefined
  const added = pads.filter(({ id }) => !before.pads.some((pad) => pad.id === id))
  return added.length === 1 ? added[0]!.id : settle?.how === 'fly' ? settle.id : undefined
}

const isOnGlue = ({ sz, s }: DrawnPad, { y }: Point) => y < padMetrics(sz, s / PAD_SIDE[sz]).glue

/** The window may reach off the screen; a menu must not. */
function keepMenusOnScreen(): void {
  const { left, top, right, bottom } = seenOfWindow()
  // Insets are distances from each edge, so the far sides are turned round: an inner width of 400
  // with the visible part ending at 380 gives 20.
  deviceStore.setState({ insets: { left, top, right: innerWidth - right, bottom: innerHeight - bottom } })
}
