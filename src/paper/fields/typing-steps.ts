// Typing in one field is one undo step, and is on the disk at once, whatever ends the program.
import { plannerStore } from '../../store/planner-store.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'

/** A few letters share one edit. */
const DRAFT_MS = 300

export function scopeTyping(): () => void {
  return onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true })
}

/** Some fields hand over what was typed only when they are left. */
export function saveWhileTyping(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const write = () => {
    timer = undefined
    plannerStore.writeDrafts()
  }
  // Not for a slider that is still being moved.
  const onInput = ({ target }: Event) => void (isEditableTarget(target) && (timer ??= setTimeout(write, DRAFT_MS)))
  addEventListener('input', onInput)
  return () => {
    clearTimeout(timer)
    removeEventListener('input', onInput)
  }
}
