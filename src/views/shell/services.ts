// What runs for as long as the planner window shows its shell. A new service is one line.
import { watchPicker } from '../../book/shelf/planner-picker.ts'
import { activateBookById } from '../../book/shelf/planners.ts'
import { startReminders } from '../../paper/reminders/service.ts'
import { startSharedTasks } from '../../paper/tasks/sharing/engine.ts'
import { saveBeforeClosing } from '../../store/files/closing.ts'
import { setTodayNotice } from '../../store/nav/nav-store.ts'
import { startNavSync, startWeeklyLookGuard } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { startRepeats } from '../../store/actions/repeat-writer.ts'
import { lockStateStore, lockedNow } from '../../store/shared/lock.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { listenSharedSettings, loadSharedSettings } from '../../store/shared/settings.ts'
import { holdPenListeners } from '../../ui/input/pen-mode.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { editStore, onEditKeyChange } from '../../ui/state/editing.ts'
import { syncAutoPen } from '../../ui/state/tool.ts'
import { listenCommands } from '../commands/listen.ts'
import { followMorph } from '../main/chrome/morph.ts'
import { isModalOpen } from '../keys/key-rules.ts'
import { installWheelTurns } from '../keys/navigation.ts'
import { installShortcuts } from '../keys/shortcuts.ts'
import { startLockWiring } from '../lock/lock-wiring.ts'
import { startHostDrawings } from './host-questions.tsx'
import { followToday } from './new-day.ts'

/** Starts a service and answers what stops it. */
type Service = () => () => void

/** Typing in one field is one undo step. */
const scopeTyping = () => onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true })

const writeRepeats = () => {
  const isBeingWritten = (day: string) => editStore.getState().key?.startsWith(`t|${day}|`) ?? false
  const repeats = startRepeats(isBeingWritten)
  const stopHearing = onEditKeyChange((before) => before?.startsWith('t|') && repeats.write())
  return () => {
    stopHearing()
    repeats.stop()
  }
}

const showTodayNotice = () => {
  setTodayNotice(showInfo)
  return () => setTodayNotice(null)
}

/** A pen that is no longer there is not held any more. */
const followPens = () => {
  const follow = () => syncAutoPen(plannerStore.getState().data.prefs.categories)
  follow()
  return plannerStore.subscribe((now, before) => {
    if (now.data.prefs.categories !== before.data.prefs.categories) follow()
  })
}

const followSharedSettings = () => {
  listenSharedSettings()
  void loadSharedSettings()
  return () => {}
}

const startSharing = () => startSharedTasks(plannerStore)

/** The shelf's keys, and when it closes by itself. */
const followShelf = () =>
  watchPicker({
    activate: activateBookById,
    mayUseKeys: () => !lockedNow() && !isModalOpen(),
    onLock: (callback) => lockStateStore.subscribe((now, before) => now.locked && !before.locked && callback()),
  })

const services: readonly Service[] = [
  saveBeforeClosing,
  listenCommands,
  startHostDrawings,
  startReminders,
  startSharing,
  startLockWiring,
  scopeTyping,
  writeRepeats,
  showTodayNotice,
  startNavSync,
  followPens,
  followSharedSettings,
  holdPenListeners,
  startWeeklyLookGuard,
  publishMirror,
  followMorph,
  followShelf,
  followToday,
  installShortcuts,
  installWheelTurns,
]

/** Starts them in order and answers what stops them all. One that fails does not keep the others from running. */
export function startServices(): () => void {
  const stops = services.flatMap((start) => {
    try {
      return [start()]
    } catch (error) {
      console.error(`[shell] ${start.name} did not start`, error)
      return []
    }
  })
  return () => {
    for (const stop of stops.reverse()) stop()
  }
}
