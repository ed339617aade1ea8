// Whoever asks for the backups is led to them, and not to the top of their pane. The settings may lie in another window.
import { deviceChoice } from '../../store/device/device-choice.ts'

export const askedBackups = deviceChoice('quillmoor:askedBackups', {
  read: (stored) => stored !== null,
  write: (asked) => (asked ? '1' : null),
})
