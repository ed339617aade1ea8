// Asks once whether detailed usage statistics may be sent.
import { defaultConsentFor } from '../../core/usage/gate.ts'
import { usageText } from '../../core/usage/texts.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useLockState } from '../../store/shared/lock.ts'
import { anyTourUp, useTourPresence } from '../../store/tours/presence.ts'
import { Button, KitButton } from '../../ui/controls/buttons.tsx'
import { DeskModal } from '../../ui/overlays/dialogs.tsx'
import { Sheet } from '../../ui/overlays/sheet.tsx'
import { useUnasked } from '../../ui/overlays/unasked.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { useEditKey } from '../../ui/state/editing.ts'
import { useNewsCardState } from '../news/turns.ts'
import { setUsageConsent, shouldPromptUsage, usageConsentStore, useUsageConsent } from './consent.ts'
import { UsageJsonPreview, useUsagePreview } from './preview.tsx'

/**
 * The question shows only when it is due, a planner is open and none of the busy signs is up. When
 * one of them comes up, the condition is false again.
 */
export function UsageOptInPrompt() {
  const due = useUsageConsent(shouldPromptUsage)
  const open = usePlannerStore(
    ({ status, blocked, library }) => status === 'ready' && blocked === null && !!library.activeID,
  )
  // A key that was meant for the paper must not answer it.
  const busy = [
    useLockState(({ locked }) => locked),
    useTourPresence((presence) => anyTourUp(presence) || presence.partnerFlowBusy),
    useNewsCardState(({ card }) => card !== null),
    useEditKey() !== null,
  ]
  // useUnasked stands first so that it runs on every render, as hooks must; only the question
  // itself is conditional.
  return useUnasked(due && open && !busy.includes(true)) && <Question />
}

function Question() {
  const gate = useUsageConsent(({ state }) => state)
  const pinged = useUsageConsent((consent) => consent.pinged)
  const preview = useUsagePreview()
  // Where the gate asks for an opt-in, each text has a variant of its own: 'decline' becomes
  // 'declineOptIn'.
  const [title, decline, accept] = (['askTitle', 'decline', 'accept'] as const).map((id) =>
    usageText(gate.optIn ? `${id}OptIn` : id),
  )
  // Neither closes anything. The answer is stored, the gate is worked out anew, and the prompt
  // goes when shouldPromptUsage turns false.
  const [yes, no] = [() => void setUsageConsent('yes'), () => void setUsageConsent('no')]
  // Leaving without a choice is stored as an answer as well, namely the default that belongs to
  // this gate.
  const dismiss = () => void setUsageConsent(defaultConsentFor(gate))
  const touch = isTouchForm()
  // One body serves both frames; touch changes the class, the note and the kind of buttons.
  const content = (
    <div className={`usage-prompt ${touch ? 'touch' : ''}`} data-usage-prompt tabIndex={-1} data-autofocus>
      <h2>{title}</h2>
      <p>{usageText('askBody')}</p>
      <small>{usageText(touch ? 'askNoteTouch' : 'askNote')}</small>
      {pinged && <small>{usageText('askPing')}</small>}
      <button type="button" className="usage-link" aria-expanded={preview.text !== null} onClick={preview.toggle}>
        {preview.label}
      </button>
      {preview.text !== null && <UsageJsonPreview text={preview.text} />}
      <footer>
        {touch ? (
          <Button variant="quiet" onClick={no}>
            {decline}
          </Button>
        ) : (
          <KitButton onClick={no}>{decline}</KitButton>
        )}
        {touch ? (
          <Button variant="filled" onClick={yes}>
            {accept}
          </Button>
        ) : (
          <KitButton kind="primary" onClick={yes}>
            {accept}
          </KitButton>
        )}
      </footer>
    </div>
  )
  // On touch, closing the sheet has no way to put the question off: it stores the default.
  if (touch)
    return (
      <Sheet label={title!} width={480} onClose={dismiss}>
        {content}
      </Sheet>
    )
  // Escape is pressed without reading: it is no answer, and the next start asks again.
  const putOff = () => usageConsentStore.setState({ held: true })
  // Unlike putOff, which sets a flag in memory and stores no consent, this settles the question
  // for later starts too.
  const answer = () => {
    dismiss()
    return false
  }
  // The two ways out must stay apart: onClose postpones, onLeave answers.
  return (
    <DeskModal label={title} width={440} onClose={putOff} onLeave={answer}>
      {content}
    </DeskModal>
  )
}
