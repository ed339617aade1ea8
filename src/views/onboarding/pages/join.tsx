// The second page for somebody whose planners are on another device. The forms give their commands to the planner window.
import { useState } from 'react'
import { welcomeText as text } from '../../../core/first-run/texts.ts'
import { hasFailedToRestore } from '../../../core/sync/view.ts'
import { useSyncView } from '../../../store/shared/sync-view.ts'
import { BusyLine } from '../../settings/sync/blocks.tsx'
import { JoinByCodeForm } from '../../settings/sync/desktop/join-form.tsx'
import { JoinProgress } from '../../settings/sync/flows/join-progress.tsx'
import { RestoreByRecoveryForm } from '../../settings/sync/flows/restore.tsx'

/**
 * Shows whichever stage of joining the sync view reports, and the forms only when nothing is under
 * way. The checks run in order: no connection yet, sync unavailable, a join in progress, another
 * flow, then a form. The code form comes first, and a link switches to the recovery form.
 */
export function OnboardingJoinPage({ onCancel }: { onCancel: () => void }) {
  const { ready, available, unavailableReason = '', flow, suggestedName, localBooks } = useSyncView((view) => view)
  const [restoring, setRestoring] = useState(false)
  if (!ready) return <BusyLine>{text('join.connecting')}</BusyLine>
  if (!available) return <p>{text('join.unavailable', { reason: unavailableReason })}</p>
  // A join that is done falls through to the next check and shows the receiving line.
  if (flow?.kind === 'join' && flow.stage !== 'done') return <JoinProgress flow={flow} />
  // The form says itself that a restore failed.
  if (flow && !hasFailedToRestore(flow)) return <BusyLine>{text('join.receiving')}</BusyLine>
  // A failed restore gets past the checks above and lands here again, because `restoring` is kept
  // while the busy line is shown.
  if (restoring)
    return (
      <RestoreByRecoveryForm
        suggestedName={suggestedName}
        localBooks={localBooks}
        onCancel={() => setRestoring(false)}
      />
    )
  return (
    <>
      <JoinByCodeForm suggestedName={suggestedName} onCancel={onCancel} />
      <p className="sy-note">
        {text('join.lost')}{' '}
        <button type="button" className="qm-ui sy-link" onClick={() => setRestoring(true)}>
          {text('join.restore')}
        </button>
      </p>
    </>
  )
}
