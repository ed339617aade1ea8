// Typing in one field is one undo step.
import { plannerStore } from '../../store/planner-store.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'

export function scopeTyping(): () => void {
  return onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true })
}
