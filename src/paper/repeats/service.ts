// What repeats writes itself into the days on screen, but waits while a task of the day is being written.
import { startRepeats } from '../../store/actions/repeat-writer.ts'
import { editedTaskId, isDDayEditKey, isTaskEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { busListen } from '../../store/shared/bus.ts'
import { editStore, onEditKeyChange } from '../../ui/state/editing.ts'

export function writeRepeats(): () => void {
  const repeats = startRepeats((day) => {
    const { key } = editStore.getState()
    // The name of a D-day goes to the other days once it is whole.
    return isDDayEditKey(key) || editedTaskId(day, key) !== null
  })
  const stopHearing = onEditKeyChange((before) => (isTaskEditKey(before) || isDDayEditKey(before)) && repeats.write())
  // The settings window may close over a name that is being typed, and then says no more about it.
  const stopBus = busListen(({ type }) => type === 'settings.closed' && plannerStore.setEditingDDay(null))
  return () => {
    stopBus()
    stopHearing()
    repeats.stop()
  }
}
