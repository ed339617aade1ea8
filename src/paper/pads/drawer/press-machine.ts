// One press on an item of the drawer. It ends in exactly one way: as a click, as a drop, or with the item going back in.
import { createStore } from 'zustand/vanilla'
import type { Point } from '../../../core/base/rect.ts'
import type { PadSize } from '../../../core/pads/geometry.ts'
import { smoothLean } from '../../../core/pads/motion.ts'
import { MEMO_SPACING, MEMO_TIMING } from '../../../core/pads/spacing.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import type { StickerFinish } from '../carry/carry-ghost.tsx'
import { padCarry } from '../carry/session.ts'
import type { CarryAnswer, CarryStart } from '../desk-link.ts'
import { watchPageTurns, watchPressBreaks } from '../press-breaks.ts'
import { padDrawerStore } from './drawer-store.ts'

/**
 * Follows a pointer from the press on an item to its end and draws what is carried through a ghost
 * in a store. The machine decides when something happens, and the item's spec decides what. One
 * press is live at a time, and each ending first takes it out through `close`, so that nothing can
 * end it twice. The ghost may outlive its press while it waits for a verdict or goes back in, and
 * answers that arrive late are matched to it by the number of the press.
 */
export type DrawerArt =
  | { readonly kind: 'pad'; readonly look: string; readonly sz: PadSize }
  | { readonly kind: 'deco'; readonly k: string; readonly accent: string; readonly s: number; finish?: StickerFinish }

/**
 * A click calls `press`. A drag that ends away from the bar calls `letGo` and then `drop`, perhaps
 * with a wait between them.
 */
export interface DrawerItemSpec {
  readonly art: DrawerArt
  /** Names the cell that it comes from: "pad:" with the look, "deco:" with the sticker. */
  readonly src: string
  press(): void
  /** Before anybody knows what lies there. */
  letGo?(): void
  /** True when the item was placed. */
  drop(at: Point, verdict: CarryAnswer | null, lean: number): boolean
  /**
   * Asked once, when the item peels off. Without it, or with null, the item is still carried
   * inside the window and `drop` gets no verdict.
   */
  carry?(): CarryStart | null
}

export interface Ghost extends Point {
  /** The number of its press: what comes late for an earlier one leaves it alone. */
  readonly n: number
  readonly art: DrawerArt
  readonly src: string
  readonly lean: number
  /** Outside the window something else draws it. */
  readonly outside: boolean
  readonly leaving: boolean
  readonly seen: boolean
}

/**
 * The phase belongs to the press and the ghost to the picture, so a ghost can be there while the
 * phase is already idle.
 */
interface CarryState {
  readonly phase: 'idle' | 'pressed' | 'carrying'
  readonly ghost: Ghost | null
}

export const padCarryStore = createStore<CarryState>(() => ({ phase: 'idle', ghost: null }))

/**
 * `peeled` and `dragged` are separate: holding still peels the item off, yet letting go without
 * having moved is still a click.
 */
interface Press {
  readonly n: number
  readonly spec: DrawerItemSpec
  readonly down: PointerEvent
  readonly stop: () => void
  last: PointerEvent
  lean: number
  dragged: boolean
  peeled: boolean
  carrying: boolean
}

/** In a hidden window the way back is never played to its end. */
const LEAVE_MS = MEMO_TIMING.drawerReturn + 400

/**
 * False without a bar, for one that is sliding out and for one without width. The margin makes the
 * bar a little larger on each side.
 */
export function overPadBar({ x, y }: Point, margin = 4): boolean {
  const bar = document.querySelector('[data-pad-bar]:not(.leaving)')?.getBoundingClientRect()
  if (!bar?.width) return false
  return x >= bar.left - margin && x <= bar.right + margin && y >= bar.top - margin && y <= bar.bottom + margin
}

const pointOf = ({ clientX, clientY }: PointerEvent): Point => ({ x: clientX, y: clientY })

class PadPressMachine {
  private live: Press | null = null
  private presses = 0

  /**
   * True as soon as a press has ended, even while its ghost is still on the way back.
   */
  get idle(): boolean {
    return this.live === null
  }

  down(event: PointerEvent, spec: DrawerItemSpec): void {
    if (event.button !== 0) return
    this.cancel()
    // `press` is declared further down, which is fine because the timer cannot run before this
    // method is through.
    const hold = setTimeout(() => this.peel(press), MEMO_TIMING.holdPeel)
    const stops = [
      () => clearTimeout(hold),
      this.listen(event.pointerId),
      padDrawerStore.subscribe(({ open }) => open === null && this.cancel()),
    ]
    const press: Press = {
      n: ++this.presses,
      spec,
      down: event,
      stop: () => stops.forEach((stop) => stop()),
      last: event,
      lean: 0,
      dragged: false,
      peeled: false,
      carrying: false,
    }
    this.live = press
    padCarryStore.setState({ phase: 'pressed' })
  }

  cancel(): void {
    // With no live press this gives null and the rest does nothing, so cancelling more than once
    // is harmless.
    const press = this.close()
    if (press?.carrying) void padCarry.end(true)
    if (press) this.leave(press.n)
  }

  gone(n: number): void {
    if (padCarryStore.getState().ghost?.n === n) padCarryStore.setState({ ghost: null })
  }

  /** The peel is played once, not again when the item comes back into the window. */
  seen(n: number): void {
    this.update(n, { seen: true })
  }

  /**
   * One signal removes all the listeners together. They look at the pointer of this press alone,
   * so a second finger neither moves nor ends it.
   */
  private listen(pointerId: number): () => void {
    const listening = new AbortController()
    const { signal } = listening
    const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
      addEventListener(type, (event) => event.pointerId === pointerId && run(event), { capture: true, signal })
    on('pointermove', (event) => this.move(event))
    on('pointerup', (event) => this.up(pointOf(event)))
    on('pointercancel', () => this.cancel())
    const onKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return
      event.preventDefault()
      // Caught on the way down and stopped here, so the drawer's own Escape handler does not see
      // the key: the item goes back and the drawer stays open.
      event.stopImmediatePropagation()
      this.cancel()
    }
    addEventListener('keydown', onKey, { capture: true, signal })
    addEventListener('blur', () => this.cancel(), { signal })
    watchPressBreaks(() => this.cancel(), signal)
    watchPageTurns(() => this.cancel(), signal)
    return () => listening.abort()
  }

  private move(event: PointerEvent): void {
    const press = this.live!
    // The button went up where the window did not see it.
    if (event.pointerType === 'mouse' && event.buttons === 0) return this.up(pointOf(event))
    const { down, last, n } = press
    // Measured from where the press began, and once true it stays true, so coming back to the
    // start does not turn a drag into a click.
    press.dragged ||= Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY) > MEMO_SPACING.dragSlop
    if (!press.dragged) return
    // Two events can bear the same time, and at least 1 ms keeps the division below finite. 8
    // pixels in 16 ms make a speed of 500 pixels a second.
    const dt = Math.max(1, event.timeStamp - last.timeStamp)
    press.lean = smoothLean(press.lean, ((event.clientX - last.clientX) * 1000) / dt, dt, prefersReducedMotion())
    press.last = event
    // Moving far enough peels at once without waiting for the hold. `last` has been set before, so
    // the ghost appears under the pointer.
    if (!press.peeled) return this.peel(press)
    this.update(n, { ...pointOf(event), lean: press.lean })
    if (press.carrying) void padCarry.move().then((outside) => this.update(n, { outside }))
  }

  /**
   * Reached from the hold timer and from a move, whichever is first; the other then finds it done.
   * The ghost is shown before a carry session is asked for, so it does not wait for one.
   */
  private peel(press: Press): void {
    if (press.peeled) return
    press.peeled = true
    const { n, spec, lean } = press
    const ghost = { n, art: spec.art, src: spec.src, ...pointOf(press.last), lean }
    padCarryStore.setState({ phase: 'carrying', ghost: { ...ghost, outside: false, leaving: false, seen: false } })
    const start = padCarry.can() ? spec.carry?.() : null
    if (!start) return
    press.carrying = true
    // The session can end the press from its side: a point counts as letting go there, null as
    // cancelling. It is ignored once another press is live or none is.
    const onEnded = (point: Point | null) => this.live === press && (point ? this.up(point) : this.cancel())
    void padCarry.start(start, onEnded).then((outside) => this.update(n, { outside }))
  }

  private up(at: Point): void {
    // Closed before the spec runs. A click may close the drawer, whose store then calls `cancel`,
    // and that must find nothing left to cancel.
    const { n, spec, lean, dragged, carrying } = this.close()!
    if (!dragged) {
      if (carrying) void padCarry.end(true)
      this.gone(n)
      return spec.press()
    }
    if (overPadBar(at)) {
      if (carrying) void padCarry.end(true)
      return this.leave(n, at)
    }
    spec.letGo?.()
    // An error while dropping is logged and treated like a refusal, so the ghost still goes back
    // and does not stay hanging.
    const drop = (verdict: CarryAnswer | null) => {
      try {
        if (spec.drop(at, verdict, lean)) return this.gone(n)
      } catch (error) {
        console.error('[drawer] drop failed', error)
      }
      this.leave(n, at)
    }
    if (carrying) void padCarry.end().then(drop)
    else drop(null)
  }

  private close(): Press | null {
    const press = this.live
    this.live = null
    press?.stop()
    if (press) padCarryStore.setState({ phase: 'idle' })
    return press
  }

  /**
   * Without a point the ghost leaves from where it was last. The timer removes it even if nothing
   * else reports the end of the way back.
   */
  private leave(n: number, at?: Point): void {
    this.update(n, { ...at, outside: false, leaving: true })
    setTimeout(() => this.gone(n), LEAVE_MS)
  }

  private update(n: number, change: Partial<Ghost>): void {
    const { ghost } = padCarryStore.getState()
    // A ghost that is leaving takes no more changes, so a late answer about the window cannot
    // disturb its return.
    if (ghost?.n === n && !ghost.leaving) padCarryStore.setState({ ghost: { ...ghost, ...change } })
  }
}

/**
 * The one machine that is shared, which is what keeps presses on different items from running side
 * by side.
 */
export const padCarrier = new PadPressMachine()
