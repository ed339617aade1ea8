// One press on a pad or sticker, from the moment it goes down: a tap, a hold that peels it off, a drag, a menu.
import type { MouseEvent as ReactMouseEvent, PointerEvent as ReactPointerEvent } from 'react'
import { createStore } from 'zustand/vanilla'
import { smoothLean } from '../../../core/pads/motion.ts'
import { inkText } from '../../../core/ink/texts.ts'
import { itemPoint, type PageItem } from '../../../core/pads/page-items.ts'
import { type PaperPage, samePaperPage } from '../../../core/pads/paper-page.ts'
import { placeOnPage, shapeOf } from '../../../core/pads/placing.ts'
import { type Point } from '../../../core/base/rect.ts'
import { MEMO_TIMING, PAD_PRESS } from '../../../core/pads/spacing.ts'
import { isEscapeKey } from '../../../ui/input/composition.ts'
import { isTaken, peelEvents } from '../../../ui/input/events.ts'
import { blurTextField } from '../../../ui/input/focus.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { editStore, endEdit } from '../../../ui/state/editing.ts'
import { padInkMenuItems } from '../../ink/picking.ts'
import { clearInkPick } from '../../ink/session-store.ts'
import { padCarry } from '../carry/session.ts'
import { setDecoAngle, setDecoScale } from '../changing.ts'
import { deskSpreadShown, touchDesk } from '../desk-link.ts'
import { paperPageAt, stickerLanding } from '../hit-test.ts'
import { putDown } from '../moving.ts'
import { watchPressBreaks } from '../press-breaks.ts'
import { type PaperItemRef, samePad, selectedPad, selectPad } from '../selection.ts'
import { drawnOf } from '../sticking.ts'
import { boxOnScreen, carryStartOf, centreOnScreen, handleAngle, handleScale, type Held, outsideBy } from './held.ts'
import { land, landAcross, landCarried, settle } from './landing.ts'
import { frameOf, type LayerFrame, onLayer, topBandOf } from './live-layers.ts'
import { LiveWrites } from './live-writes.ts'
import { tapItem } from './tap.ts'

export interface ItemMenuAsk extends Point {
  readonly dim: boolean
  /** Of the strokes under the pointer. */
  readonly ink: readonly MenuItem[] | null
}

/** By the item itself, or by a handle of a sticker. */
type Mode = 'body' | 'scale' | 'turn'

/**
 * All that one press gathers between going down and `stop`. Each press has an object of its own,
 * so answers that come late can compare it with `current` and tell that their press is over.
 */
interface Press {
  readonly target: PaperItemRef
  readonly mode: Mode
  page: PaperPage
  readonly down: PointerEvent
  readonly element: Element
  readonly touch: boolean
  readonly wasPicked: boolean
  /** The hand from the item's point, in units of the page. */
  readonly grip: Point
  /**
   * Changes reach the store while the drag still runs, so each end of a press has to close these.
   */
  readonly writes: LiveWrites
  readonly listening: AbortController
  readonly timers: ReturnType<typeof setTimeout>[]
  /**
   * Replaced as a whole, never changed in place: `letGo` compares by identity.
   */
  held: Held
  last: PointerEvent
  moving: boolean
  menu: boolean
  /** The host follows it, as it may leave the window. */
  carrying: boolean
}

/** So far outside its page an item is offered to the windows beside the planner. */
const CARRY_OUT_PX = 8

export class PaperDrag {
  /** The item as it is drawn before anything is written. */
  readonly shown = createStore<{ readonly held: Held | null }>(() => ({ held: null }))
  private place: { readonly layer: HTMLElement; readonly page: PaperPage } | null = null
  private current: Press | null = null
  private readonly showMenu: (menu: ItemMenuAsk | null) => void

  constructor(showMenu: PaperDrag['showMenu']) {
    this.showMenu = showMenu
  }

  readonly frame = (): LayerFrame | null => frameOf(this.place?.layer ?? null)

  /** A press does not outlast its page. */
  attach(layer: HTMLElement, page: PaperPage): () => void {
    const place = (this.place = { layer, page })
    // A day off has its column only while something is on it, so the drag itself can change a week's columns.
    if (this.current && samePaperPage(this.current.page, page)) this.current.page = page
    return () => {
      this.place = null
      // A redraw may take the layer away and attach one for the same page at once. The check waits
      // for that, so only a real change of page cancels the press.
      queueMicrotask(() => {
        if (!samePaperPage(this.place?.page, place.page)) this.cancel()
      })
    }
  }

  press(event: ReactPointerEvent, target: PaperItemRef, mode: Mode): void {
    const down = event.nativeEvent
    const touch = isTouchForm() && down.pointerType !== 'mouse'
    const frame = this.frame()
    const page = this.place?.page
    const item = page && drawnOf(page, target)
    // Turns away a press without a layer, on an item that is gone, during another press, or with a
    // button other than the main one. The button is not asked of a touch.
    if (!frame || !item || this.current || (!touch && down.button !== 0)) return
    const wasPicked = samePad(selectedPad(), target)
    // With the hand at (340, 720) and the item's point at (300, 700) the grip is (40, 20). `under`
    // subtracts it at each move, so the item does not jump to the pointer.
    const [hand, at] = [onLayer(frame, down), itemPoint(item)]
    const press: Press = {
      target,
      mode,
      page,
      down,
      element: event.currentTarget,
      touch,
      wasPicked,
      grip: { x: hand.x - at.x, y: hand.y - at.y },
      writes: new LiveWrites(target),
      listening: new AbortController(),
      timers: [],
      held: heldAtRest(item, frame, down),
      last: down,
      moving: false,
      menu: false,
      carrying: false,
    }
    this.current = press
    // A finger on an item that is not picked may still mean the page under it.
    if (!touch || wasPicked || mode !== 'body') {
      event.stopPropagation()
      capture(press)
    }
    if (!touch) {
      event.preventDefault()
      // A press inside the pads leaves the focus alone, so it does not end the writing of a pad by
      // itself.
      if (!document.activeElement?.closest('[data-paper-pads]')) blurTextField()
    }
    // Holding still lifts the item, and by touch also opens the menu. Handles get neither timer.
    if (mode === 'body') press.timers.push(setTimeout(() => this.peel(press), MEMO_TIMING.holdPeel))
    if (mode === 'body' && touch) press.timers.push(setTimeout(() => this.holdMenu(press), PAD_PRESS.android.hold))
    this.listen(press)
  }

  askMenu(event: ReactMouseEvent, target: PaperItemRef): void {
    event.preventDefault()
    event.stopPropagation()
    // A hold may have opened the menu already when the browser's own event comes, and then this
    // one is dropped. During a press it goes through `holdMenu`, so that letting go is not taken
    // for a tap.
    if (this.current?.menu || this.current?.moving) return
    if (this.current) this.holdMenu(this.current)
    else this.openMenu(target, event.nativeEvent, false)
  }

  /**
   * Listens on the window, so the press goes on outside its element, and hangs each listener on
   * one signal that `stop` aborts. Events of other pointers are ignored by `own`.
   */
  private listen(press: Press): void {
    const options = { capture: true, signal: press.listening.signal }
    const own = (run: (event: PointerEvent) => void) => (event: PointerEvent) => {
      if (event.pointerId === press.down.pointerId) run(event)
    }
    addEventListener(
      'pointermove',
      own((event) => this.move(press, event)),
      options,
    )
    addEventListener(
      'pointerup',
      own((event) => {
        // Letting go may happen at a point that no move has reported, so the place is taken once
        // more from this event. A carried item keeps the place it last had.
        if (press.moving && press.mode === 'body' && !press.carrying) this.show(press, this.under(press, event))
        this.release(press)
      }),
      options,
    )
    addEventListener(
      'pointercancel',
      own(() => this.cancel()),
      options,
    )
    // Not in the capture phase like its neighbours: `blur` does not bubble, so this hears the
    // window alone, while capture would also hear each field that loses the focus, and cancel.
    addEventListener('blur', () => this.cancel(), { signal: press.listening.signal })
    watchPressBreaks(() => this.cancel(), press.listening.signal)
    const onKey = (event: KeyboardEvent) => {
      // Escape is taken only when there is a drag or a lifted item to call off; else it goes on to
      // other listeners.
      if (!isEscapeKey(event) || !(press.moving || press.held.lifted)) return
      event.preventDefault()
      event.stopImmediatePropagation()
      this.cancel()
    }
    addEventListener('keydown', onKey, options)
  }

  private show(press: Press, change: Partial<Held>): void {
    press.held = { ...press.held, ...change }
    this.shown.setState({ held: press.held })
  }

  private peel(press: Press): void {
    if (press.touch) {
      const { clientX, clientY, pointerType, pointerId } = press.down
      // Something else may claim a held finger. It then wins over an item that is not picked,
      // while a picked one is peeled all the same.
      const claimed = isTaken(peelEvents, { clientX, clientY, pointerType, pointerId, target: press.element })
      if (claimed && !press.wasPicked) return this.cancel()
      selectPad(press.target)
      capture(press)
      hapticFeedback.tap()
    }
    this.show(press, { lifted: true })
  }

  /**
   * `press.menu` keeps letting go from counting as a tap, and tells `beginMoving` to close the
   * menu if the drag goes on.
   */
  private holdMenu(press: Press): void {
    press.menu = true
    this.openMenu(press.target, press.down, press.touch)
  }

  private openMenu(target: PaperItemRef, event: MouseEvent, dim: boolean): void {
    const ink = target.kind === 'pad' ? padInkMenuItems(target.id, event) : null
    if (editStore.getState().key !== null) endEdit()
    if (!ink) selectPad(target)
    this.showMenu({ x: event.clientX, y: event.clientY, dim, ink })
  }

  /** The paper may move meanwhile, as when the keyboard goes that it had made way for. */
  private under(press: Press, at: Pick<PointerEvent, 'clientX' | 'clientY'>): Pick<Held, 'x' | 'y' | 'frame'> {
    const frame = this.frame() ?? press.held.frame
    const hand = onLayer(frame, at)
    return { x: hand.x - press.grip.x, y: hand.y - press.grip.y, frame }
  }

  private move(press: Press, event: PointerEvent): void {
    // The button went up where the window did not see it.
    if (event.pointerType === 'mouse' && event.buttons === 0) return this.release(press)
    const { down, target, page, held } = press
    const [dx, dy] = [event.clientX - down.clientX, event.clientY - down.clientY]
    if (!press.moving) {
      if (Math.hypot(dx, dy) <= PAD_PRESS[press.touch ? 'android' : 'mouse'].slop) {
        if (held.lifted) this.show(press, this.under(press, event))
        return
      }
      // A finger that sets off before the item is peeled or the menu is open means the page, so
      // the press ends and nothing moves.
      if (press.touch && press.mode === 'body' && !press.wasPicked && !held.lifted && !press.menu) {
        // It was meant as a stroke, and what lies there covers handwriting.
        if (down.pointerType === 'pen' && press.element.closest('[data-insert-page]'))
          showInfo(inkText('inkUnderItems'))
        return this.cancel()
      }
      this.beginMoving(press)
    }
    if (press.mode === 'scale') {
      // Measured from the size and the distance at the start, so moves do not add up: a sticker at
      // 100 whose handle goes from 50 to 75 pixels off the centre becomes 150.
      const s = handleScale(held, down, event)
      this.show(press, { s })
      return press.writes.soon(() => setDecoScale(target, s))
    }
    if (press.mode === 'turn') {
      const r = handleAngle(held, event)
      this.show(press, { r })
      return press.writes.soon(() => setDecoAngle(target, r))
    }

    // At least 1, as two events may carry the same time. 12 pixels in 16 ms make a speed of 750
    // pixels a second.
    const dt = Math.max(1, event.timeStamp - press.last.timeStamp)
    const speed = ((event.clientX - press.last.clientX) * 1000) / dt
    press.last = event
    const now = {
      ...held,
      ...this.under(press, event),
      lifted: true,
      lean: smoothLean(held.lean, speed, dt, prefersReducedMotion()),
    }
    const beyond = outsideBy(now, page)
    if (press.carrying) void padCarry.move().then((away) => this.showAway(press, away))
    else if (!press.touch && beyond > CARRY_OUT_PX && padCarry.can()) this.carryOut(press, now)
    // A finger counts as across once the other page lies under the item's centre; a mouse only
    // once the item is carried, which begins more than 8 pixels out.
    const cross = beyond > 0 && deskSpreadShown() && (press.touch ? isOverOtherPage(now, page) : press.carrying)
    this.show(press, { ...now, cross, refuse: isRefused(now, page, cross) })
    // Across the edge the item's own page goes back to how it was, and only letting go writes the
    // new place.
    if (cross) press.writes.restore()
    else if (!press.carrying) press.writes.soon(() => putDown(page, target, now.x, now.y, topBandOf(now.frame), true))
    if (goesToTouchDesk(press)) touchDesk().carry?.(target, boxOnScreen(now))
  }

  /**
   * Runs once, when the slop is passed. Timers left running would open the menu in the middle of
   * the drag.
   */
  private beginMoving(press: Press): void {
    for (const timer of press.timers) clearTimeout(timer)
    if (press.menu) {
      this.showMenu(null)
      clearInkPick()
    }
    press.menu = false
    press.moving = true
    if (editStore.getState().key !== null) endEdit()
    selectPad(press.target)
    capture(press)
  }

  /** While it travels the page keeps the item where it was. */
  private carryOut(press: Press, held: Held): void {
    const start = carryStartOf(held, press.page)
    if (!start) return
    press.carrying = true
    press.writes.restore()
    const onEnded = (point: Point | null) => {
      // An answer for a press that is over is dropped, and one without a point calls the drag off.
      if (this.current !== press) return
      if (!point) return this.cancel()
      this.show(press, this.under(press, { clientX: point.x, clientY: point.y }))
      this.release(press)
    }
    void padCarry.start(start, onEnded).then((away) => this.showAway(press, away))
  }

  private showAway(press: Press, away: boolean): void {
    if (this.current === press && press.held.away !== away) this.show(press, { away })
  }

  private release(press: Press): void {
    this.stop(press)
    const { target, page, held, writes } = press
    if (press.carrying) {
      writes.close()
      // The host answers after `current` is free again, so another press may be running by then.
      // `letGo` clears `shown` only if it still shows this one.
      return void padCarry.end().then((answer) => {
        landCarried(page, target, held, answer)
        this.letGo(press)
      })
    }
    try {
      this.setDown(press)
    } finally {
      // An undo step that stayed open would take in every later edit.
      writes.close()
      this.letGo(press)
    }
  }

  private setDown(press: Press): void {
    const { target, page, held, writes } = press
    if (!press.moving) {
      // Peeled but never moved: it settles where it lies, and a press without a menu still counts
      // as a tap.
      if (held.lifted) settle(held, 'stick')
      if (press.mode === 'body' && !press.menu) tapItem(target, held, press.down)
    } else if (press.mode === 'scale') writes.now(() => setDecoScale(target, held.s!))
    else if (press.mode === 'turn') writes.now(() => setDecoAngle(target, held.r!))
    else {
      // The desk is asked first. Only if it gives no answer is the item put on the paper, and
      // 'back' from either takes the live writes back.
      const byDesk = goesToTouchDesk(press) && writes.now(() => touchDesk().drop?.(target, boxOnScreen(held)))
      if (byDesk === 'back') settle(held, 'back')
      const onPaper = () => (held.cross ? landAcross(target, held) : land(page, target, held))
      if ((byDesk || writes.now(onPaper)) === 'back') writes.restore()
    }
  }

  /**
   * Many things may call this, so it does nothing when no press is left. An item that was never
   * lifted needs no flight back.
   */
  private cancel(): void {
    const press = this.current
    if (!press) return
    this.stop(press)
    if (press.carrying) void padCarry.end(true)
    if (press.held.lifted) settle(press.held, 'back')
    press.writes.restore()
    press.writes.close()
    this.letGo(press)
  }

  private stop(press: Press): void {
    this.current = null
    press.listening.abort()
    for (const timer of press.timers) clearTimeout(timer)
    const { element, down } = press
    if (element.hasPointerCapture(down.pointerId)) element.releasePointerCapture(down.pointerId)
    if (press.moving && goesToTouchDesk(press)) touchDesk().carry?.(press.target, null)
  }

  private letGo({ held }: Press): void {
    if (this.shown.getState().held === held) this.shown.setState({ held: null })
  }
}

function heldAtRest(item: PageItem, frame: LayerFrame, { clientX, clientY }: PointerEvent): Held {
  const held = { item, frame, ...itemPoint(item), lean: 0, lifted: false, away: false, cross: false, refuse: false }
  const centre = centreOnScreen(held)
  // In pixels from the item's centre, unlike `grip`, which is in units of the page from its point.
  return { ...held, grab: { x: clientX - centre.x, y: clientY - centre.y } }
}

function isOverOtherPage(held: Held, page: PaperPage): boolean {
  const { x, y } = centreOnScreen(held)
  const over = paperPageAt(x, y)
  return over !== null && !samePaperPage(over.page, page) && carryStartOf(held, page) !== null
}

/**
 * Pads are never refused here. A sticker is when it finds no place, on the page under it if it is
 * across, else on its own.
 */
function isRefused(held: Held, page: PaperPage, cross: boolean): boolean {
  const { item } = held
  if (item.kind !== 'deco') return false
  const { x, y } = centreOnScreen(held)
  return !(cross ? stickerLanding(x, y, item.read.s, item.read.pr) : placeOnPage(page, shapeOf(item), held.x, held.y))
}

const goesToTouchDesk = ({ touch, held: { item } }: Press) => touch && item.kind === 'pad' && !item.box

function capture({ element, down }: Press): void {
  try {
    element.setPointerCapture(down.pointerId)
  } catch {
    // The pointer is up already; the press ends with its next event.
  }
}
