// Giving the controller a command from a button.
import { useRef, useState } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import { cleanDeviceName } from '../../../core/sync/device-names.ts'
import { isLockCanceled } from '../../../core/sync/error-texts.ts'
import { type CommandResult, sendCommand } from '../../../ui/commands.ts'
import { blurTextField } from '../../../ui/input/focus.ts'
import { isTouchForm } from '../../../ui/state/device.ts'

export const closeSyncFlow = (): void => sendCommand('sync.flow.close')

/** Work that is on its way is not begun again, however quickly the button is pressed. */
export function useOneAtATime(): readonly [busy: boolean, run: (work: () => Promise<unknown>) => void] {
  const [busy, setBusy] = useState(false)
  const running = useRef(false)
  function run(work: () => Promise<unknown>): void {
    if (running.current) return
    running.current = true
    setBusy(true)
    void work().finally(() => {
      running.current = false
      setBusy(false)
    })
  }
  return [busy, run]
}

/** Empty when there is nothing to tell. */
export const failureText = (answer: CommandResult, otherwise: string): string =>
  answer.ok || isLockCanceled(answer) ? '' : answer.message || otherwise

export const nameToSend = (typed: string, suggested: string): string => cleanDeviceName(typed) || suggested

/** The keyboard would cover what the command brings. */
export function hideSoftKeyboard(): void {
  if (!isTouchForm()) return
  blurTextField()
  getBridge().keyboard?.hide()
}
