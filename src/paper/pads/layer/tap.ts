// A press that did not move: it picks a sticker, writes in a pad where it fell, and twice on the glue strip folds the pad.
import type { PadPageItem } from '../../../core/pads/page-items.ts'
import { padCaretAt } from '../../../core/pads/text-region.ts'
import { padTilt } from '../../../core/pads/tilt.ts'
import { pressBelowField, pressHead } from '../../../ui/input/below-words.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { togglePadFold } from '../changing.ts'
import { editedPad, type PaperItemRef, samePad, selectPad } from '../selection.ts'
import { padRows } from '../text-box.ts'
import { beginPadWriting } from '../writing.ts'
import type { Held } from './held.ts'
import type { LayerFrame } from './live-layers.ts'
import { currentHandFont } from '../../../core/lettering/current-font.ts'

/**
 * Both limits still count as a double press.
 */
const DOUBLE_PRESS = { ms: 500, px: 6 }

/**
 * Kept outside the components, so it outlasts the redraw that the first press causes. A press off
 * the glue clears it, and so does a completed pair, so a third press starts a new pair.
 */
let lastOnGlue: { readonly id: string; readonly down: PointerEvent } | null = null

/**
 * The first press on the glue already begins writing; the second ends that edit before it folds
 * the pad and selects it. By touch, or on a pad with a box, two presses never fold. A pad that is
 * being written in already keeps its field, and the press is handed on to it.
 */
export function tapItem(target: PaperItemRef, { item, frame }: Held, down: PointerEvent): void {
  const onGlue = down.target instanceof Element && down.target.hasAttribute('data-pad-glue')
  const folds = onGlue && item.kind === 'pad' && !item.box && down.pointerType !== 'touch'
  const twice = folds && lastOnGlue?.id === item.id && follows(lastOnGlue.down, down)
  lastOnGlue = onGlue && !twice ? { id: item.id, down } : null
  if (item.kind === 'deco' || twice) {
    endEdit()
    if (item.kind === 'pad') togglePadFold(target)
    return selectPad(target)
  }
  if (!samePad(editedPad(), target))
    beginPadWriting(target, onGlue || item.read.fold ? 'next' : caretOf(item, frame, down))
  else if (onGlue) pressHead()
  else pressBelowField(down)
}

/**
 * Measured on the screen, so the page scale plays no part: 3 and 4 pixels apart make 5 and pass, 5
 * and 5 make about 7.1 and do not.
 */
const follows = (first: PointerEvent, second: PointerEvent) =>
  second.timeStamp - first.timeStamp <= DOUBLE_PRESS.ms &&
  Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) <= DOUBLE_PRESS.px

function caretOf(
  { id, read, k, box, ...pad }: PadPageItem,
  { left, top, u }: LayerFrame,
  { clientX, clientY }: PointerEvent,
) {
  // The pad hangs a little askew from the middle of its top edge.
  const back = box ? 0 : (-padTilt(id) * Math.PI) / 180
  // From the screen to the page, then from the middle of the pad's top edge, about which it is
  // turned back. With the frame at 100 and a scale of 0.5, a press at 400 is at 600 on the page;
  // for a pad at 400 that is 300 wide, dx is 50.
  const [dx, dy] = [(clientX - left) / u - pad.x - pad.w / 2, (clientY - top) / u - pad.y]
  const x = pad.w / 2 + dx * Math.cos(back) - dy * Math.sin(back)
  const y = dx * Math.sin(back) + dy * Math.cos(back)
  const hand = currentHandFont()
  return padCaretAt(read, padRows(read, k, hand, box), { x: x / k, y: y / k }, hand.id)
}
