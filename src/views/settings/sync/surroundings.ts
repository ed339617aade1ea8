// What a step knows of the pane around it. Without one, as in the welcome's window, it has the desktop's look and nobody to tell.
import { createContext, useContext, useLayoutEffect } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import { desktopLook } from './desktop/look.tsx'
import type { SyncLook } from './look.ts'

export const SyncLookContext = createContext<SyncLook>(desktopLook)
export const useSyncLook = (): SyncLook => useContext(SyncLookContext)

/** Why a step must not simply go: its command is running, or it shows a code that is shown once. */
export type StepHold = 'running' | 'secret'

export const StepHoldContext = createContext<(hold: StepHold | null) => void>(() => {})

export function useStepHold(hold: StepHold, active = true): void {
  const tell = useContext(StepHoldContext)
  useLayoutEffect(() => {
    if (!active) return
    tell(hold)
    return () => tell(null)
  }, [tell, hold, active])
}

/** Before the secret is painted, and always in pairs: a phone counts the calls. */
export function useProtectScreen(active = true): void {
  useLayoutEffect(() => {
    if (!active) return
    const { shell } = getBridge()
    shell.protectScreen?.(true)
    return () => shell.protectScreen?.(false)
  }, [active])
}
