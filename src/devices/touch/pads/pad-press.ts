// One press on a pad of the desk: a tap that writes, a hold that peels it off and opens its menu, a drag that carries it.
import type { Point } from '../../../core/base/rect.ts'
import { type Later, PadPointerMachine, type PressPoint } from '../../../core/pads/desk/pad-press.ts'
import { rectOfSquare, type Square } from '../../../core/pads/desk/squares.ts'
import type { TouchSidePad } from '../../../core/pads/desk/touch-side.ts'
import { PAD_SIDE } from '../../../core/pads/geometry.ts'
import { normalizePad } from '../../../core/pads/records.ts'
import { padCaretAt } from '../../../core/pads/text-region.ts'
import { touchDesk } from '../../../paper/pads/desk-link.ts'
import { memoViewEvent } from '../../../paper/pads/desk/memo-view.ts'
import { queuePadFx } from '../../../paper/pads/motion/queue.ts'
import {
  clearPadSelection,
  editedPad,
  type PaperItemRef,
  samePad,
  selectedPad,
  selectPad,
} from '../../../paper/pads/selection.ts'
import { padRows } from '../../../paper/pads/text-box.ts'
import { beginPadWriting, recordOf } from '../../../paper/pads/writing.ts'
import { isTaken, peelEvents } from '../../../ui/input/events.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { editStore, endEdit } from '../../../ui/state/editing.ts'
import {
  type CarriedOverDesk,
  currentTouchDesk,
  deskFrame,
  judgeCarry,
  onDesk,
  onScreen,
  openMemoForCarry,
  showCarried,
} from './desk.ts'
import { followPress, leanMeter, skipMouseEcho } from './follow-press.ts'
import { closeDeskMenu, deskPadMenu, openDeskMenu } from './menus.ts'
import { padDragEnd } from './moves.ts'
import { currentHandFont } from '../../../core/lettering/current-font.ts'

/** A pad in the hand, in the scene's pixels. */
export interface HeldPad extends Point {
  readonly lean: number
  readonly refused: boolean
  /** Left of its middle. */
  readonly byLeft: boolean
}

const later: Later = (run, delayMs) => {
  const timer = setTimeout(run, delayMs)
  return () => clearTimeout(timer)
}

const pointOf = ({ clientX: x, clientY: y, timeStamp: t }: PointerEvent): PressPoint => ({ x, y, t })

export const isOnGlue = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('.tp-glue') !== null

/** `drawn` is where it lay when the finger came down: the desk may be laid out anew under it. Answers what calls the press off. */
export function pressDeskPad(
  down: PointerEvent,
  pad: PaperItemRef,
  drawn: TouchSidePad,
  show: (held: HeldPad | null) => void,
): () => void {
  const { clientX, clientY, pointerType, pointerId, target } = down
  const grab = onDesk(pointOf(down))
  const leanAt = leanMeter(down)
  const wasPicked = samePad(selectedPad(), pad)
  let held: HeldPad = { x: drawn.x, y: drawn.y, lean: 0, refused: false, byLeft: grab.x < drawn.x + drawn.s / 2 }
  let carrying = false

  /** Under the hand on the desk as it is by now: whoever has written on it sees the whole page come back. */
  function judge(dx: number, dy: number): CarriedOverDesk | null {
    const model = currentTouchDesk()?.model
    if (!model) return null
    const hand = onDesk({ x: clientX + dx, y: clientY + dy })
    const { s } = model.drawn.find(({ id }) => id === pad.id) ?? drawn
    const k = s / drawn.s
    const rect = rectOfSquare({ x: hand.x - k * (grab.x - drawn.x), y: hand.y - k * (grab.y - drawn.y), s })
    const from = drawn.zone === 'top' ? 'desk' : 'memo'
    return judgeCarry(model, { from, kind: 'pad', rect, travel: Math.hypot(dx, dy), old: recordOf(pad) })
  }
  function lift(): void {
    carrying = true
    closeDeskMenu()
    endEdit()
    selectPad(pad)
    openMemoForCarry()
  }
  function letGo(): void {
    showCarried(null)
    show(null)
  }
  function flyHome(): void {
    if (touchDesk().tablet) memoViewEvent('cancel')
    queuePadFx(pad.id, { move: 'back', from: onScreen(held), lean: held.lean })
    letGo()
  }

  const machine = new PadPointerMachine(
    {
      target: 'deskPad',
      selected: () => wasPicked,
      writing: () => samePad(editedPad(), pad),
      otherWriting: () => editStore.getState().key !== null && !samePad(editedPad(), pad),
      pass() {},
      peel() {
        if (isTaken(peelEvents, { clientX, clientY, pointerType, pointerId, target }) && !wasPicked) return false
        selectPad(pad)
        hapticFeedback.tap()
        show(held)
        return true
      },
      menu() {
        endEdit()
        selectPad(pad)
        openDeskMenu(down, deskPadMenu(pad))
      },
      lift,
      carry(dx, dy) {
        // A picked pad follows the finger at once.
        if (!carrying) lift()
        const carried = judge(dx, dy)
        if (!carried) return
        const { x, y } = carried.carry.rect
        show((held = { ...held, x, y, refused: carried.drop.act === 'back' }))
        showCarried(carried)
      },
      drop(dx, dy) {
        const carried = judge(dx, dy)
        if (!carried) return flyHome()
        padDragEnd(pad, carried, held.lean)
        letGo()
      },
      tap(result) {
        if (result === 'endOnly') endEdit()
        else if (result === 'write') tapToWrite(pad, drawn, isOnGlue(target) ? null : grab)
      },
      settle() {
        queuePadFx(pad.id, { move: 'stick' })
        show(null)
      },
      cancel: flyHome,
    },
    pointOf(down),
    later,
  )
  const stop = followPress(down, {
    move(event) {
      held = { ...held, lean: leanAt(event) }
      machine.move(pointOf(event))
    },
    up(event) {
      stop()
      machine.up(pointOf(event))
    },
    cancel,
  })
  function cancel(): void {
    stop()
    machine.cancel()
  }
  return cancel
}

export function approachPad({ x, y, s }: Square): (() => void) | null {
  const side = s * deskFrame().u
  return currentTouchDesk()?.surface.approach({ ...onScreen({ x, y }), width: side, height: side }) ?? null
}

/** `at` is null on its head, where no word is meant. */
function tapToWrite(pad: PaperItemRef, drawn: TouchSidePad, at: Point | null): void {
  const record = recordOf(pad)
  if (!record) return
  skipMouseEcho()
  // On a pad smaller than a finger no line can be aimed at: the first tap only brings it closer.
  if (drawn.tap === 'approach' && approachPad(drawn)) return clearPadSelection()
  const read = normalizePad(record)
  if (!at || read.fold) return void beginPadWriting(pad, 'next')
  const k = drawn.s / PAD_SIDE[read.sz]
  const hand = currentHandFont()
  const inside = { x: (at.x - drawn.x) / k, y: (at.y - drawn.y) / k }
  beginPadWriting(pad, padCaretAt(read, padRows(read, k, hand), inside, hand.id))
}
