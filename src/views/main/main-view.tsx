// The planner window: the open page on its desk, with the shell around it.
import { useEffect } from 'react'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useLockState } from '../../store/shared/lock.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { LockScreen } from '../lock/lock-screen.tsx'
import { AppShell } from '../shell/app-shell.tsx'
import { FoldedStrip } from './chrome/folded-strip.tsx'
import { MorphFade } from './chrome/morph-fade.tsx'
import { windowIsPaper, WindowChrome } from './chrome/window-chrome.tsx'
import { loadPlanner } from './load-planner.ts'
import { OpenPage } from './open-page.tsx'

export function MainView() {
  const locked = useLockState((lock) => lock.locked)
  const folded = useShared((shared) => shared.folded === true)
  const ready = usePlannerStore((planner) => planner.status === 'ready')
  // Before there is a planner an empty page lies on the desk, behind the card that makes the first one.
  const noPlanner = usePlannerStore((planner) => planner.dataOf === null)
  useEffect(() => void loadPlanner(), [])
  return (
    <>
      <main inert={locked || folded || noPlanner}>{ready && <OpenPage />}</main>
      <AppShell hidden={locked} inert={locked || folded} />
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
