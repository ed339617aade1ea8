// Brings a person to a new planner: the first one after the program's first start, and every further one.
import { useEffect, useRef, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { FirstRunCard } from './first-run-card.tsx'
import { firstRunChoice } from './first-run-choice.ts'

export function FirstRunGate() {
  const ready = usePlannerStore(({ status, blocked }) => status === 'ready' && blocked === null)
  const seeded = usePlannerStore(({ library, libraryUnreadable }) => library.sampleSeeded || libraryUnreadable)
  const noUserBook = usePlannerStore(({ library }) => library.books.every((book) => book.isSample))
  const forced = useOverlay((overlay) => overlay.onboarding)
  const [later, setLater] = useState(false)
  const { tutorial, snap } = getBridge()
  const firstRunWindow = tutorial !== undefined && !snap.active
  const { show, openWindow } = firstRunChoice({ ready, noUserBook, forced, firstRunWindow })

  const asked = useRef(false)
  useEffect(() => {
    if (!openWindow || asked.current) return
    asked.current = true
    tutorial?.openOnboarding()
  }, [openWindow, tutorial])

  // The card tells of the sample planner: it waits until that stands on the shelf.
  if (!show || (show === 'cardFirst' && (later || !seeded))) return null
  const close = () => {
    overlayStore.getState().setOnboarding(false)
    setLater(true)
  }
  return <FirstRunCard key={show} firstRun={show === 'cardFirst'} onClose={close} />
}
