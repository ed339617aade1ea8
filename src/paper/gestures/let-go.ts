// What is still in somebody's hand as the window closes, or as another planner opens, stays where it was last seen: it is let go there.
import { plannerStore } from '../../store/planner-store.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { putBackForClosing, takeFromHand } from '../timetable/cut-notes.ts'

/** What comes out of the drawer lies nowhere yet, and goes back in. */
const LIES_NOWHERE = '[data-pad-drawer]'

export function letGoWithPlanner(): () => void {
  const held = new Map<number, PointerEvent>()
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  const press = (event: PointerEvent) =>
    void ((event.target as Element).closest?.(LIES_NOWHERE) || held.set(event.pointerId, event))
  addEventListener('pointerdown', press, options)
  addEventListener(
    'pointermove',
    (event) => void (held.has(event.pointerId) && held.set(event.pointerId, event)),
    options,
  )
  for (const type of ['pointerup', 'pointercancel'] as const)
    addEventListener(type, ({ pointerId }) => void held.delete(pointerId), options)
  const paste = ({ target, clipboardData }: ClipboardEvent) => {
    const text = clipboardData?.getData('text/plain') ?? ''
    // Anywhere else nothing is written, or the timetable does it. In a field it is a step once the text stands there.
    if (isEditableTarget(target)) setTimeout(() => takeFromHand(plannerStore, text))
  }
  addEventListener('paste', paste, options)
  const stop = plannerStore.beforeLeaving((closes) => {
    for (const { target, pointerId, pointerType, clientX, clientY, isPrimary } of held.values()) {
      const at = { pointerId, pointerType, clientX, clientY, isPrimary, bubbles: true, cancelable: true }
      target!.dispatchEvent(new PointerEvent('pointerup', at))
    }
    // A press may begin to write where it ends.
    endEdit()
    if (closes) putBackForClosing(plannerStore)
  })
  return () => {
    stop()
    listening.abort()
  }
}
