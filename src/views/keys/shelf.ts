// The shelf's keys, and when it closes by itself.
import { watchPicker } from '../../book/shelf/planner-picker.ts'
import { lockedNow, lockStateStore } from '../../store/shared/lock.ts'
import { isModalOpen } from './key-rules.ts'

export function followShelf(): () => void {
  return watchPicker({
    // The planners' code is loaded only when a book is activated.
    activate: async (id) => (await import('../../book/shelf/planners.ts')).activateBookById(id),
    mayUseKeys: () => !lockedNow() && !isModalOpen(),
    // Calls back only on the step from unlocked to locked; other changes of the store pass
    // silently.
    onLock: (callback) => lockStateStore.subscribe((now, before) => now.locked && !before.locked && callback()),
  })
}
