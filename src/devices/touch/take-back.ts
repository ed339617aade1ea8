// A touch that the page has begun to follow turns out to be the first finger of a gesture.
import { cancelStroke } from '../../paper/timetable/stroke-draft.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editStore } from '../../ui/state/editing.ts'

/** Lets the page give the pointer up, and takes back what it writes in doing so. */
export function takeBackTouch(target: Element, pointerId: number): void {
  // A cancelled pointer writes its stroke.
  cancelStroke()
  if (!target.isConnected) return
  const { data } = plannerStore.getState()
  // A field that is left hands its words over, and those must stay.
  const writing = editStore.getState().key !== null
  target.dispatchEvent(
    new PointerEvent('pointercancel', { pointerId, pointerType: 'touch', isPrimary: true, bubbles: true }),
  )
  if (!writing && plannerStore.getState().data !== data) plannerStore.retract(data)
}
