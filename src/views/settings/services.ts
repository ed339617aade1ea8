// What runs for as long as the settings window is open. A new service is one line, and so is a new key.
import { getBridge } from '../../bridge/current.ts'
import { isRecoveryCodeShown, isSyncing } from '../../core/sync/view.ts'
import { busPost } from '../../store/shared/bus.ts'
import { subscribeMirror } from '../../store/shared/mirror.ts'
import { requestSyncView, syncViewStore } from '../../store/shared/sync-view.ts'
import { sendCommand } from '../../ui/commands.ts'
import { blurTextField } from '../../ui/input/focus.ts'
import { combinationOf } from '../keys/key-rules.ts'
import { startHostDrawings } from '../shell/host-questions.tsx'

/** Each answers whether it took the key. */
const keys: Readonly<Record<string, () => boolean>> = {
  'Ctrl+KeyW'() {
    blurTextField()
    getBridge().shell.closeSettings?.()
    return true
  },
  'Ctrl+Shift+KeyS'() {
    const syncing = isSyncing(syncViewStore.getState())
    if (syncing) sendCommand('sync.now')
    return syncing
  },
}

function listenKeys(): () => void {
  const onKey = (event: KeyboardEvent) => keys[combinationOf(event)]?.() && event.preventDefault()
  addEventListener('keydown', onKey)
  return () => removeEventListener('keydown', onKey)
}

function watchClosing(): () => void {
  const onHide = () => {
    // What is being typed is handed over when its field is left.
    blurTextField()
    // Where there is a host, it says so.
    if (getBridge().kind === 'browser') busPost('settings.closed')
  }
  addEventListener('pagehide', onHide, true)
  return () => removeEventListener('pagehide', onHide, true)
}

/** Whichever pane is shown: the code would be gone with the window. */
function guardRecoveryCode(): () => void {
  let guarded = false
  function guard(on: boolean): void {
    if (on !== guarded) getBridge().shell.guardSettingsClose?.((guarded = on))
  }
  guard(isRecoveryCodeShown(syncViewStore.getState()))
  const stop = syncViewStore.subscribe((view) => guard(isRecoveryCodeShown(view)))
  return () => {
    stop()
    guard(false)
  }
}

const services: readonly (() => () => void)[] = [
  subscribeMirror,
  requestSyncView,
  guardRecoveryCode,
  startHostDrawings,
  listenKeys,
  watchClosing,
]

export function startSettingsServices(): () => void {
  const stops = services.map((start) => start())
  return () => {
    for (const stop of stops) stop()
  }
}
