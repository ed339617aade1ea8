// Brings a person to a new planner: the first one after the program's first start, and every further one.
import { useEffect, useRef, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { PLANNER_ARRIVAL_WAIT_MS } from '../../core/first-run/steps.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useLockState } from '../../store/shared/lock.ts'
import { useSyncView } from '../../store/shared/sync-view.ts'
import { useDeviceFlags } from '../../store/tours/device-flags.ts'
import { useTourPresence } from '../../store/tours/presence.ts'
import { openOnboardingWindow, tutorialsOff } from '../../store/tours/tutorial-flags.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { firstRunChoice, type SyncJoinState, syncJoinStateOf } from './first-run-choice.ts'
import { useWaited } from './use-waited.ts'

/**
 * Counted from the moment the planners are loaded, not from the start of the program.
 */
const SYNC_UNKNOWN_WAIT_MS = 5000

const FirstRunCard = onFirstNeed(async () => (await import('./first-run-card.tsx')).FirstRunCard)
const FirstRunFlow = onFirstNeed(async () => (await import('./touch/flow.tsx')).FirstRunFlow)

/**
 * Gathers the facts and leaves the decision to firstRunChoice. With an empty shelf, no touch form
 * and sync at 'none', a planner is needed: if the greeting window can be opened, openWindow is
 * true and show is null, otherwise show is 'cardFirst'.
 */
export function FirstRunGate() {
  const { tutorial, snap } = getBridge()
  const loaded = usePlannerStore(({ status, blocked }) => status === 'ready' && blocked === null)
  // An unreadable library counts as well, or the first card could go on waiting for a flag that
  // stays false.
  const seeded = usePlannerStore(({ library, libraryUnreadable }) => library.sampleSeeded || libraryUnreadable)
  // `every` holds for an empty list, so a bare shelf and one with only samples are the same case.
  const noUserBook = usePlannerStore(({ library }) => library.books.every((book) => book.isSample))
  const forced = useOverlay((overlay) => overlay.onboarding)
  const locked = useLockState((lock) => lock.locked)
  const partnerFlowBusy = useTourPresence((presence) => presence.partnerFlowBusy)
  const material = isTouchForm()
  const settled = useDeviceFlags((flags) => flags.settled)
  const onboardingDone = useDeviceFlags((flags) => flags.onboardingDone !== false)
  const sync = useSyncJoinState(loaded)
  const [later, setLater] = useState(false)
  const { show, openWindow } = firstRunChoice({
    ready: loaded && !partnerFlowBusy && (settled || !material),
    noUserBook,
    forced,
    firstRunWindow: tutorial !== undefined && !snap.active && !tutorialsOff(),
    material,
    onboardingDone,
    sync,
    groupWaited: useWaited(sync === 'group' && noUserBook, PLANNER_ARRIVAL_WAIT_MS),
  })

  // Lets the window be asked for once per mount, even if openWindow drops and rises again. While
  // the program is locked the request is put off, not used up.
  const asked = useRef(false)
  useEffect(() => {
    if (!openWindow || locked || asked.current) return
    asked.current = true
    openOnboardingWindow()
  }, [openWindow, locked])

  if (show === 'material' || show === 'materialFirst') return <FirstRunFlow firstRun={show === 'materialFirst'} />
  // The card tells of the sample planner: it waits until that stands on the shelf.
  if (!show || (show === 'cardFirst' && (later || !seeded))) return null
  const close = () => {
    overlayStore.getState().setOnboarding(false)
    // Only 'cardFirst' heeds this; a planner asked for afterwards still gets its card through the
    // overlay flag.
    setLater(true)
  }
  // The key remounts the card when 'cardFirst' turns into 'card', so its offer is made again for
  // the new case.
  return <FirstRunCard key={show} firstRun={show === 'cardFirst'} onClose={close} />
}

/** A state that stays unknown holds the first run back once, and not for long. */
function useSyncJoinState(loaded: boolean): SyncJoinState {
  const { sync, snap } = getBridge()
  const state = useSyncView(syncJoinStateOf)
  const [patient, setPatient] = useState(sync !== undefined && !sync.unavailable && !snap.active)
  // Sets state during render, which React answers with another render at once. It cannot loop,
  // because the condition itself needs `patient`.
  if (useWaited(patient && loaded && state === 'unknown', SYNC_UNKNOWN_WAIT_MS)) setPatient(false)
  // Only 'unknown' is replaced once patience has run out; a state that becomes known later still
  // gets through.
  return state === 'unknown' && !patient ? 'none' : state
}
