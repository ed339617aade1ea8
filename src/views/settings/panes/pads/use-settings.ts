// The host's settings for pads on the desktop, as a pane shows them.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import { QUICK_MEMO_DEFAULTS, type QuickMemoPatch } from '../../../../core/pads/shortcut/settings.ts'
import { usageSettingChanged } from '../../../../core/usage/usage.ts'

const unanswered = (error: unknown) => console.warn('[settings] the host did not answer about pads', error)

export function useQuickMemoSettings() {
  const { deskpads } = getBridge()
  const [settings, setSettings] = useState(QUICK_MEMO_DEFAULTS)
  // What onSettings returns is handed to React as the cleanup, to be run on unmount or when
  // deskpads changes. Without deskpads both optional calls are skipped and the defaults stay on
  // show.
  useEffect(() => {
    deskpads?.settingsGet().then((stored) => stored && setSettings(stored), unanswered)
    return deskpads?.onSettings(setSettings)
  }, [deskpads])
  function set(patch: QuickMemoPatch): void {
    if ('openAtLogin' in patch) usageSettingChanged('quickpad_login')
    // The patch shows before the host has answered; a stored answer then replaces the whole
    // object.
    setSettings({ ...settings, ...patch })
    deskpads?.settingsSet(patch).then((stored) => stored && setSettings(stored), unanswered)
  }
  return [settings, set] as const
}
