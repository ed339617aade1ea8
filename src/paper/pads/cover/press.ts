// One press on a pad or sticker of the cover: a hold peels it off, a drag carries it, and only letting it go writes.
import type { MouseEvent as ReactMouseEvent, PointerEvent as ReactPointerEvent } from 'react'
import { createStore } from 'zustand/vanilla'
import type { Point } from '../../../core/base/rect.ts'
import type { CoverDecoration } from '../../../core/cover/design.ts'
import { coverDecoLoc, coverDropSpot, type CoverFaceKind, coverPadLoc, coverSpot } from '../../../core/cover/places.ts'
import { PAD_SIDE } from '../../../core/pads/geometry.ts'
import { smoothLean } from '../../../core/pads/motion.ts'
import { mergeLoc } from '../../../core/pads/records.ts'
import { MEMO_TIMING, PAD_PRESS } from '../../../core/pads/spacing.ts'
import { extRecord } from '../../../core/records/ext-bag.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { isEscapeKey } from '../../../ui/input/composition.ts'
import { isTaken, peelEvents } from '../../../ui/input/events.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { padInkMenuItems } from '../../ink/picking.ts'
import { clearInkPick } from '../../ink/session-store.ts'
import { frameOf, type LayerFrame, onLayer, topBandOf } from '../layer/live-layers.ts'
import { queuePadFx } from '../motion/queue.ts'
import { readyBookId } from '../page-in-front.ts'
import { watchPressBreaks } from '../press-breaks.ts'

/** The point is the item's own, in units of the face. */
export interface HeldOnCover extends Point {
  /**
   * As it was when the press began; a change to the record during the drag does not show here.
   */
  readonly item: CoverDecoration
  /**
   * Where the cover lay at the last move. It is kept with the point because the two have meaning
   * only together.
   */
  readonly frame: LayerFrame
  /** The pointer from the item's middle, in pixels. */
  readonly grab: Point
  /**
   * Follows the sideways speed of the pointer and is 0 until the first move.
   */
  readonly lean: number
}

/**
 * Both can be set at once: a long touch peels the item and then opens its menu. The first real
 * move closes the menu.
 */
interface Shown {
  readonly held: HeldOnCover | null
  readonly menu: (Point & { readonly id: string; readonly ink: readonly MenuItem[] | null }) | null
}

/**
 * What one press needs from pointer down to its end. `moving` is not the same as being held: a
 * hold peels the item without a move, and a quick drag moves it before the hold is over.
 */
interface Press {
  readonly down: PointerEvent
  readonly face: CoverFaceKind
  /**
   * The base for the whole drag. Moves are measured from here and from `down`, so rounding and
   * skipped events do not add up.
   */
  readonly atRest: HeldOnCover
  readonly listening: AbortController
  readonly timers: ReturnType<typeof setTimeout>[]
  last: PointerEvent
  moving: boolean
}

/**
 * Runs one press at a time: `begin` starts timers and listeners, `peel` or `move` puts the item
 * into `shown`, and `end` is the single way out. What the components draw is in `shown`; the press
 * itself stays private, and the planner is not written to before the drop.
 */
export class CoverPress {
  readonly shown = createStore<Shown>(() => ({ held: null, menu: null }))
  private layer: HTMLElement | null = null
  private current: Press | null = null

  readonly attach = (layer: HTMLElement | null): void => void (this.layer = layer)
  readonly frame = (): LayerFrame | null => frameOf(this.layer)
  readonly closeMenu = (): void => this.shown.setState({ menu: null })

  begin(event: ReactPointerEvent, item: CoverDecoration, face: CoverFaceKind): void {
    const down = event.nativeEvent
    const frame = this.frame()
    // A second finger is ignored while a press runs. Touch and pen contacts also report button 0,
    // so they pass.
    if (!frame || this.current || down.button !== 0) return
    event.stopPropagation()
    endEdit()
    const spot = coverSpot(item, face)
    // `coverSpot` gives the corner of a pad but the middle of a sticker. The full side counts even
    // for a folded pad.
    const half = item.kind === 'pad' ? PAD_SIDE[item.sz] / 2 : 0
    const middle = onScreen({ x: spot.x + half, y: spot.y + half }, frame)
    // For a pad at 400, 800 with a side of 600, the middle is 700, 1100. A press at 600, 1000
    // gives -100 in both directions, times the scale. A negative x makes the left corner peel.
    const grab = { x: down.clientX - middle.x, y: down.clientY - middle.y }
    const atRest = { ...spot, item, frame, grab, lean: 0 }
    const press: Press = { down, face, atRest, listening: new AbortController(), timers: [], last: down, moving: false }
    this.current = press
    press.timers.push(setTimeout(() => this.peel(press), MEMO_TIMING.holdPeel))
    // A pen counts as touch here. A mouse has no such timer and gets its menu through `askMenu`.
    if (isTouch(down)) press.timers.push(setTimeout(() => this.openMenu(item, down), PAD_PRESS.android.hold))
    this.listen(press)
  }

  /**
   * A long touch can raise `contextmenu` as well, so nothing is done when the timer has opened the
   * menu already or a drag is under way.
   */
  askMenu(event: ReactMouseEvent, item: CoverDecoration): void {
    event.preventDefault()
    event.stopPropagation()
    if (!this.shown.getState().menu && !this.current?.moving) this.openMenu(item, event.nativeEvent)
  }

  /** Unless it is `dropped`, the item flies back and nothing is stored. */
  end(dropped = false): void {
    const press = this.current
    if (!press) return
    // Cleared before anything else, so that a break set off by the steps below finds no press and
    // returns.
    this.current = null
    press.listening.abort()
    press.timers.forEach(clearTimeout)
    const { held } = this.shown.getState()
    // Not held means a short click: there is no motion to play and nothing to store.
    if (!held) return
    const { item, frame, lean, grab } = held
    // Queued while the held point is still known, since the motion starts from that place on the
    // screen.
    queuePadFx(item.id, { move: dropped ? 'stick' : 'back', from: onScreen(held, frame), lean, grab })
    // Stored before `held` is cleared. The other way round, the item would be drawn at its old
    // spot in between. A hold without a move counts as dropped but stores nothing.
    if (dropped && press.moving) moveOnCover(item, landingSpot(held, press.face))
    this.shown.setState({ held: null })
  }

  private listen(press: Press): void {
    // Listens on the window in the capture phase, so handlers further down cannot keep the events
    // from the press. Aborting the signal removes the lot.
    const options = { capture: true, signal: press.listening.signal }
    const own = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (event: PointerEvent) => void) =>
      addEventListener(type, (event) => event.pointerId === press.down.pointerId && run(event), options)
    own('pointermove', (event) => this.move(press, event))
    own('pointerup', () => this.end(true))
    own('pointercancel', () => this.end())
    // Without `capture`, unlike the others: focus leaving an element in the page would otherwise
    // be caught here too and end the press.
    addEventListener('blur', () => this.end(), { signal: press.listening.signal })
    watchPressBreaks(() => this.end(), press.listening.signal)
    const onKey = (event: KeyboardEvent) => {
      // Before the drag has begun, Escape is left to others. During it the key is used up, so it
      // does not also close something else.
      if (!isEscapeKey(event) || !press.moving) return
      event.stopImmediatePropagation()
      this.end()
    }
    addEventListener('keydown', onKey, options)
  }

  private peel({ down, atRest }: Press): void {
    // Others may claim a hold by touch or pen. The press then ends before anything is held, so the
    // item neither moves nor flies back, and the menu timer is cleared too.
    if (isTouch(down)) {
      const { clientX, clientY, pointerType, pointerId } = down
      if (isTaken(peelEvents, { clientX, clientY, pointerType, pointerId, target: down.target as Element }))
        return this.end()
      hapticFeedback.tap()
    }
    this.shown.setState({ held: atRest })
  }

  private openMenu({ kind, id }: CoverDecoration, event: MouseEvent): void {
    // Null means that the item's own rows are shown, as they are for stickers.
    const ink = kind === 'pad' ? padInkMenuItems(id, event) : null
    this.shown.setState({ menu: { id, x: event.clientX, y: event.clientY, ink } })
  }

  private move(press: Press, event: PointerEvent): void {
    // The button went up where the window did not see it.
    if (event.pointerType === 'mouse' && event.buttons === 0) return this.end(true)
    const { down, last, atRest } = press
    const [dx, dy] = [event.clientX - down.clientX, event.clientY - down.clientY]
    // The wider or narrower play depends on the pointer and on the form of the device; touch on a
    // device without the touch form uses the mouse's value.
    const { slop } = PAD_PRESS[isTouch(down) && isTouchForm() ? 'android' : 'mouse']
    if (!press.moving && Math.hypot(dx, dy) <= slop) return
    // The drag has decided what the press is, so neither the hold nor the menu may come any more.
    // Emptying the list makes later moves find nothing to clear.
    press.timers.splice(0).forEach(clearTimeout)
    // The menu may have been opened on picked ink; the pick goes along with it.
    if (this.shown.getState().menu) clearInkPick()
    press.moving = true
    press.last = event
    // Two events can carry the same time, and the speed below divides by this.
    const dt = Math.max(1, event.timeStamp - last.timeStamp)
    // Pixels per second between the last two events: 12 pixels in 16 ms give 750.
    const speed = ((event.clientX - last.clientX) * 1000) / dt
    const lean = smoothLean(this.shown.getState().held?.lean ?? 0, speed, dt, prefersReducedMotion())
    // Also sets `held` when the hold timer had not fired yet, so a quick drag needs no peel before
    // it.
    this.shown.setState({ held: { ...atRest, ...this.under(press, event), lean }, menu: null })
  }

  /** The cover may move meanwhile, as when the keyboard goes that it had made way for. */
  private under({ down, atRest }: Press, event: PointerEvent): Pick<HeldOnCover, 'x' | 'y' | 'frame'> {
    const frame = this.frame() ?? atRest.frame
    // Each pointer place is read in the frame of its own moment. If the cover shifts under a still
    // pointer, the difference moves the item back under it.
    const [from, to] = [onLayer(atRest.frame, down), onLayer(frame, event)]
    return { x: atRest.x + to.x - from.x, y: atRest.y + to.y - from.y, frame }
  }
}

const isTouch = ({ pointerType }: PointerEvent) => pointerType !== 'mouse'
const onScreen = ({ x, y }: Point, { left, top, u }: LayerFrame): Point => ({ x: left + x * u, y: top + y * u })

/** What is stored when it is let go. */
export const landingSpot = ({ item, x, y, frame }: HeldOnCover, face: CoverFaceKind): Point =>
  coverDropSpot({ ...item, x, y }, face, topBandOf(frame))

/**
 * Stores the drop, or nothing when no book is ready.
 */
function moveOnCover({ kind, ns, id }: CoverDecoration, spot: Point): void {
  const bookId = readyBookId()
  if (!bookId) return
  // Read at the drop and not taken from the held item, so that fields of the place which this code
  // does not know are merged back in.
  const stored = extRecord(plannerStore.getState().data, ns, id)
  if (kind === 'pad') plannerStore.pads.move(bookId, ns, id, coverPadLoc(spot))
  else plannerStore.pads.moveDeco(bookId, ns, id, { loc: mergeLoc(stored?.loc, coverDecoLoc(spot)) })
}
