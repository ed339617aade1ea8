// The window that greets a new owner.
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { getBridge } from '../../bridge/current.ts'
import { firstRunJoining, firstRunNextStep } from '../../core/first-run/steps.ts'
import { translate } from '../../core/texts/translate.ts'
import { waitPaperFonts } from '../../paper/text/font-waits.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { isComposing } from '../../ui/input/composition.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { QuestionDialogHost } from '../../ui/overlays/question.tsx'
import { composerSheetStore, useComposerSheet } from '../../ui/state/composer.ts'
import { PlannerWizardPortal } from '../compose/portal.tsx'
import { Notices } from '../shell/notices.tsx'
import { OnboardingPageStack } from './page-stack.tsx'
import { createWelcome, type WelcomeSession } from './session.ts'
import { mirroredShelf, ownShelf } from './shelf.ts'

/**
 * Hosts the welcome: one session, made on first use, gives its state and actions to the component
 * and to the key handler alike. The pages appear once there is a state and the paper fonts have
 * been waited for. While the composer is open they are hidden but stay mounted, and the key
 * handler stands back.
 */
const query = new URLSearchParams(location.search)
let running: WelcomeSession | undefined
/**
 * Later calls get the same session, so a remount or a key press does not start the welcome over.
 * The query decides which shelf it reads.
 */
const welcome = () => (running ??= createWelcome(query.get('owner') === '1' ? ownShelf() : mirroredShelf(), query))

export function OnboardingWindow() {
  const { store, actions, start } = welcome()
  const { state, shelf } = useStore(store)
  const [hasFonts, setHasFonts] = useState(false)
  const composing = useComposerSheet(({ open }) => open !== null)
  const now = useSeconds(state?.ready === 'waiting')
  const { tutorial, palette } = getBridge()

  useEffect(() => {
    document.title = translate('Quillmoor 시작하기')
    void waitPaperFonts().then(() => setHasFonts(true))
    addEventListener('keydown', onKey)
    // `start` hands back its own undo, which runs on unmount together with the removal of the key
    // listener.
    const stop = start()
    return () => {
      stop()
      removeEventListener('keydown', onKey)
    }
  }, [start])
  useEffect(() => {
    if (!composing) return
    // The cleanup runs when the composer closes and also on unmount, so the wizard size is not
    // left switched on.
    tutorial?.wizardSize(true)
    return () => tutorial?.wizardSize(false)
  }, [composing, tutorial])

  // A missing parameter becomes 0 and a word becomes NaN; both fall back to 1, as does 2. Only
  // values between 0 and 1, such as 0.8, take effect.
  const zoom = Number(query.get('zoom'))
  return (
    <div className="ob-root" data-see-through={palette.window === 'clear' || undefined}>
      {state && hasFonts && (
        <div hidden={composing} style={{ zoom: zoom > 0 && zoom < 1 ? zoom : 1 }}>
          <OnboardingPageStack state={state} shelf={shelf} actions={actions} active={!composing} now={now} />
        </div>
      )}
      <Boundary name="PlannerWizardPortal">
        <PlannerWizardPortal />
      </Boundary>
      <QuestionDialogHost />
      <Notices />
    </div>
  )
}

/** The time, anew each second for as long as something is waited for. */
function useSeconds(ticking: boolean): number {
  // `Date.now` is passed as a function, so React calls it for the first value only. When ticking
  // stops, the last time stays.
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (!ticking) return
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [ticking])
  return now
}

function onKey(event: KeyboardEvent): void {
  const { store, actions } = welcome()
  const { state } = store.getState()
  if (!state || composerSheetStore.getState().open || event.defaultPrevented) return
  if (event.ctrlKey || event.metaKey || event.altKey || isComposing(event)) return
  const target = event.target as HTMLElement
  const typing = isEditableTarget(target)
  const joining = firstRunJoining(state)
  // A button that was reached with Tab keeps its own Enter.
  const tabbedTo = target instanceof HTMLButtonElement && reachedByKey
  // Stays set from a Tab until the next pointer press. Enter on a button after a click therefore
  // runs the primary action instead of that button.
  reachedByKey ||= event.key === 'Tab'
  // A false entry leaves the key to the browser. Escape in a field maps to an empty function
  // instead: the key is taken and the field loses focus, but the page does not go back. While
  // joining, only Escape works.
  const run: Partial<Record<string, false | (() => void)>> = {
    Enter: !joining && !tabbedTo && actions.primary,
    Escape: typing ? () => {} : actions.back,
    ArrowLeft: !typing && !joining && actions.back,
    ArrowRight: !typing && !joining && (() => actions.go(firstRunNextStep(state))),
  }
  const action = run[event.key]
  if (!action) return
  event.preventDefault()
  // Leaving the field first lets its blur handling run before the action changes the page.
  if (typing) target.blur()
  // Repeats of a held key are swallowed above but not acted on, so holding an arrow moves one
  // page.
  if (!event.repeat) action()
}

let reachedByKey = false
addEventListener('pointerdown', () => (reachedByKey = false))
