// Moving, widening and sizing a text box with the pointer. It is shown where it would land, and written once, when it is let go.
import { type PointerEvent, useRef, useState } from 'react'
import { moveTextBox, resizeTextBox, textBoxFrame, textBoxRuling } from '../../core/boxes/placing.ts'
import type { TextBoxPlace } from '../../core/inserts/attachments.ts'
import type { PageForm } from '../../core/inserts/forms.ts'
import type { TextBoxEntry } from '../../core/inserts/text-boxes.ts'
import { editStore, endEdit } from '../../ui/state/editing.ts'
import { DRAG_SLOP } from '../gestures/picked.ts'
import type { PagePoint, ShownInsert } from '../inserts/shown-insert.ts'
import { placeBox } from './changes.ts'
import { pickTextBox, wboxKey } from './state.ts'

export type BoxDragMode = 'move' | 'width' | 'size'

/**
 * One gesture of one pointer. It lives in a ref, since the handlers need it at once and without a
 * redraw; what is drawn comes from `preview`.
 */
interface Drag {
  readonly mode: BoxDragMode
  readonly pointerId: number
  readonly pressed: { readonly clientX: number; readonly clientY: number }
  readonly from: PagePoint
  /**
   * Null until the pointer has left the slop, so a mere press picks the box and writes nothing.
   */
  to: TextBoxPlace | null
}

/** On free paper the writing grows a step for so many units. */
const FREE_SIZE_STEP = 30

/** `width` is that of the frame, whose edge is dragged. */
export function useBoxDrag(page: ShownInsert, box: TextBoxEntry | null, width: number) {
  const drag = useRef<Drag | null>(null)
  const [preview, setPreview] = useState<TextBoxPlace | null>(null)
  const end = ({ pointerId }: PointerEvent, kept: boolean) => {
    const ended = drag.current
    // Other pointers are ignored. Letting go is followed by a lost capture for the same pointer,
    // which finds the drag already cleared and so cannot drop or write it a second time.
    if (ended?.pointerId !== pointerId) return
    drag.current = null
    setPreview(null)
    if (kept && box && ended.to) placeBox(page, box, ended.to, ended.mode === 'move' ? 'move' : 'size')
  }
  const handlers = (mode: BoxDragMode) => ({
    onPointerDown(event: PointerEvent<HTMLElement>) {
      const { pointerId, button, clientX, clientY } = event
      if (button !== 0) return
      event.preventDefault()
      event.stopPropagation()
      // Comes after the event is stopped, so a second finger, or a press on a box without a
      // record, does not reach the page either.
      if (!box || drag.current) return
      // Writing in another field ends here, but who drags the box that they write in keeps the
      // field open.
      if (editStore.getState().key !== wboxKey(box.id)) endEdit()
      pickTextBox(page.pageKey, box.id)
      // Moves keep coming to this handle even when the pointer has run off it.
      event.currentTarget.setPointerCapture(pointerId)
      drag.current = { mode, pointerId, pressed: { clientX, clientY }, from: page.pointOf(event), to: null }
    },
    onPointerMove(event: PointerEvent) {
      const now = drag.current
      if (!box || now?.pointerId !== event.pointerId) return
      // Measured in pixels on screen, and only until the first place is set. After that, moves
      // back towards the start are followed too.
      if (!now.to && Math.hypot(event.clientX - now.pressed.clientX, event.clientY - now.pressed.clientY) < DRAG_SLOP)
        return
      const { x, y } = page.pointOf(event)
      // Reckoned from the stored place and the whole way since the press, so the snapping of
      // single moves does not add up.
      setPreview((now.to = draggedPlace(page.form, box.read, width, now.mode, x - now.from.x, y - now.from.y)))
    },
    onPointerUp: (event: PointerEvent) => end(event, true),
    // Unless the page takes the finger away, which means something else then.
    onPointerCancel: (event: PointerEvent) => end(event, event.isTrusted),
    onLostPointerCapture: (event: PointerEvent) => end(event, false),
  })
  return { preview, handlers }
}

/**
 * The place that the box would take after a way of `dx`, `dy` in page units. Nothing is stored
 * here.
 */
function draggedPlace(
  form: PageForm,
  box: TextBoxPlace,
  width: number,
  mode: BoxDragMode,
  dx: number,
  dy: number,
): TextBoxPlace {
  if (mode === 'move') return moveTextBox(form, box, dx, dy)
  if (mode === 'width') return textBoxFrame(form, box, width + dx)
  const { step } = textBoxRuling(form, box)
  // The longer of the two ways decides, with its sign. On free paper 70 across and 20 down give 70
  // / 30, so 2 steps larger; -50 across gives 2 steps smaller.
  const steps = Math.round((Math.abs(dx) > Math.abs(dy) ? dx : dy) / (step ?? FREE_SIZE_STEP))
  let sized = box
  for (let done = 0; done < Math.abs(steps); done++) sized = resizeTextBox(form, sized, steps > 0 ? 1 : -1)
  return sized
}
