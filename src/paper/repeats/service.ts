// What repeats writes itself into the days on screen, but waits while a task of the day is being written.
import { startRepeats } from '../../store/actions/repeat-writer.ts'
import { editedTaskId, isTaskEditKey } from '../../store/edit-keys.ts'
import { editStore, onEditKeyChange } from '../../ui/state/editing.ts'

export function writeRepeats(): () => void {
  const repeats = startRepeats((day) => editedTaskId(day, editStore.getState().key) !== null)
  const stopHearing = onEditKeyChange((before) => isTaskEditKey(before) && repeats.write())
  return () => {
    stopHearing()
    repeats.stop()
  }
}
