// What is chosen in the wizard lies on the disk until it closes, and is there again after a sudden end.
import { composerSheetStore } from '../../../ui/state/composer.ts'
import { HOLD_MS, keptForm } from '../../../ui/state/form.ts'
import type { WizardChoices, WizardSession } from './session.ts'

const keptOf = ({ book }: WizardSession) => keptForm(`compose ${book.id}`)

/** An earlier form that has asked already asks anew. */
const isKept = ({ request }: WizardSession) => !request.draft

export function resumeChoices(session: WizardSession): void {
  const held = isKept(session) ? keptOf(session).begin<Partial<WizardChoices>>({}) : {}
  if (held.plan) session.resume(held as WizardChoices)
}

export function keepChoices(session: WizardSession): () => void {
  if (!isKept(session)) return () => {}
  const kept = keptOf(session)
  const hold = () => {
    const { coverDiff, ...choices } = session.choices
    // Pictures are too large for what every window knows.
    const hasPicture = coverDiff.some(({ ns }) => /^(?:photo$|cimg-)/.test(ns))
    kept.hold({ ...choices, coverDiff: hasPicture ? [] : coverDiff })
  }
  const timer = setInterval(() => (session.changed ? hold() : kept.forget()), HOLD_MS)
  const stop = composerSheetStore.subscribe(({ open }) => open === null && kept.forget())
  return () => {
    clearInterval(timer)
    stop()
  }
}
