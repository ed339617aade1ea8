// Says, before it is saved, what becomes of the pages of weekdays that were turned off.
import { countHiddenWrittenDays } from '../../../core/page-plan/hidden-days.ts'
import { weekdayListText, wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { ConfirmDialog } from '../../../ui/overlays/dialogs.tsx'
import { useFirstWeekday, useSession } from './context.ts'

/**
 * Saves nothing itself: both answers go straight to the dialog, and the caller decides what
 * follows.
 */
export function DaysOffQuestion(answers: { readonly onConfirm: () => void; readonly onCancel: () => void }) {
  const { daysGoingOff, draft } = useSession()
  // A snapshot without a subscription, so a later change of the draft does not redraw the question
  // by itself.
  const planner = draft.getState()
  const days = weekdayListText(daysGoingOff, useFirstWeekday())
  // Zero written days picks the other message, which is given no count.
  const n = countHiddenWrittenDays(planner.data, daysGoingOff, planner.activeBook())
  return (
    <ConfirmDialog
      title={`${wizardText('dayOff')} — ${days}`}
      message={n ? wizardText('dayOffAsk', { days, n }) : wizardText('dayOffAskNone', { days })}
      confirmLabel={wizardText('save')}
      cancelLabel={wizardText('keep')}
      {...answers}
    />
  )
}
