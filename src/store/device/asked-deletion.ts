// The planner that the shelf asks to delete. The question stands in the settings, which may lie in another window.
import { deviceChoice } from './device-choice.ts'

export const askedDeletion = deviceChoice<string | null>('quillmoor:askedDeletion', {
  read: (id) => id,
  write: (id) => id,
})
