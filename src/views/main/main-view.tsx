// The planner window in every form: the open page with the shell and the lock around it.
import { type ComponentType, type ReactNode, useEffect } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useLockState } from '../../store/shared/lock.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { beforeFirstNeed } from '../../ui/after-start.ts'
import { LockScreen } from '../lock/lock-screen.tsx'
import { AppShell } from '../shell/app-shell.tsx'
import { useIsGliding } from './chrome/morph.ts'
import { MorphFade } from './chrome/morph-fade.tsx'
import { DragBands, windowIsPaper, WindowChrome } from './chrome/window-chrome.tsx'
import { loadPlanner } from './load-planner.ts'
import { pageIsMounted } from './page-stands.ts'

const useFolded = () => useShared((shared) => shared.folded === true)
const FoldedStrip = beforeFirstNeed(async () => (await import('./chrome/folded-strip.tsx')).FoldedStrip, useFolded)

interface MainViewProps {
  /** The open page, as the device's form shows it. */
  readonly children: ReactNode
  /** Those that only this form has. */
  readonly overlays?: Readonly<Record<string, ComponentType>>
}

export function MainView({ children, overlays }: MainViewProps) {
  const locked = useLockState((lock) => lock.locked)
  const folded = useFolded()
  const ready = usePlannerStore((planner) => planner.status === 'ready')
  // Before there is a planner an empty page lies on the desk, behind the card that makes the first one.
  const noPlanner = usePlannerStore((planner) => planner.dataOf === null)
  useEffect(() => void loadPlanner(), [])
  useEffect(() => {
    if (ready || locked) getBridge().system?.ready?.()
  }, [ready, locked])
  useEffect(() => {
    if (ready) pageIsMounted()
  }, [ready])
  return (
    <>
      {windowIsPaper() && <DragBands />}
      <Paper inert={locked || folded || noPlanner}>{ready && children}</Paper>
      <AppShell hidden={locked} inert={locked || folded} further={overlays} />
      <LockScreen />
      {windowIsPaper() && (
        <>
          <MorphFade />
          <WindowChrome />
          <FoldedStrip />
        </>
      )}
    </>
  )
}

const Paper = ({ inert, children }: { inert: boolean; children: ReactNode }) => (
  <main inert={inert} style={{ opacity: useIsGliding() ? 0 : undefined }}>
    {children}
  </main>
)
