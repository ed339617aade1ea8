// What runs for as long as the settings window is open. A new service is one line, and so is a new key.
import { getBridge } from '../../bridge/current.ts'
import { busPost } from '../../store/shared/bus.ts'
import { subscribeMirror } from '../../store/shared/mirror.ts'
import { requestSyncView } from '../../store/shared/sync-view.ts'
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

const services: readonly (() => () => void)[] = [
  subscribeMirror,
  requestSyncView,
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
