// This device has asked to be let in: its digits, the look at the merge, and how it ended.
import { useState } from 'react'
import { deviceNamesText } from '../../../../core/sync/pane/lists.ts'
import { countdownText, flowExpired } from '../../../../core/sync/pane/modes.ts'
import type { JoinFlow } from '../../../../core/sync/view.ts'
import { requestCommand } from '../../../../ui/commands.ts'
import { useNow } from '../../../../ui/state/now.ts'
import { closeSyncFlow, useOneAtATime } from '../asking.ts'
import { BusyLine, spelled, Step, SyncNotice } from '../blocks.tsx'
import { useSyncLook } from '../surroundings.ts'
import { BackupFailedConfirm, BackupNotice, MergePreview, useEmptyPlanners } from './merge.tsx'

/**
 * Follows one join request through its stages, with a screen for each. The stage comes from the
 * flow, but a deadline that has passed overrides it, so the time-up screen appears without waiting
 * for a new flow. After approval, JoinAcceptPanel lets the user look at the merge and sends the
 * acceptance. The other endings share one button that closes the flow.
 */
export function JoinProgress({ flow }: { readonly flow: JoinFlow }) {
  const { text, said, Actions } = useSyncLook()
  const now = useNow(1000).getTime()
  // The single button of a final screen takes the focus, so Enter is enough to close the flow.
  const end = (label: string) => (
    <Actions actions={[{ label, role: 'primary', focused: true, onClick: closeSyncFlow }]} />
  )
  // Only the value switched on becomes "expired"; flow.stage keeps the stage that was reached, and
  // the time-up screen still needs it.
  switch (flowExpired(flow, now) ? 'expired' : flow.stage) {
    case 'waiting': {
      // Until the digits are there, four dashes hold their places. Without a deadline the
      // countdown is worked out from now to now, so no time is left on it.
      const { digits = '----', deadline = now } = flow
      return (
        <Step icon="lock" title={text('join.digitsTitle')} how={text('join.digitsHow')}>
          <div className="sy-digits" role="img" aria-label={`${text('join.digits')}: ${spelled(digits)}`}>
            {digits.split('').map((digit, at) => (
              <span key={at}>{digit}</span>
            ))}
          </div>
          <BusyLine role="timer">{text('join.waiting', { countdownText: countdownText(deadline, now) })}</BusyLine>
          <Actions actions={[{ label: text('stop'), role: 'close', onClick: closeSyncFlow }]} />
        </Step>
      )
    }
    // Both stages return the same component in the same place, so React keeps its state when
    // "approved" turns into "accepting". Splitting them would lose what was chosen for the merge.
    case 'approved':
    case 'accepting':
      return <JoinAcceptPanel flow={flow} now={now} />
    case 'done':
      return (
        <Step icon="check" tone="ok" title={text('join.done')} how={text('join.doneHow')}>
          <BackupNotice folder={flow.backupDir} />
          {end(text('ok'))}
        </Step>
      )
    case 'expired':
      // Time can run out on either side of the approval: a request that was already approved was
      // started too late, any other was approved too late.
      return (
        <Step
          icon="clock"
          title={text('timeUp')}
          how={text(flow.stage === 'approved' ? 'join.lateToStart' : 'join.lateToApprove')}
        >
          {end(text('join.startOver'))}
        </Step>
      )
    case 'denied':
      return (
        <Step icon="lock" title={text('notConnected')} how={text('join.deniedHow')}>
          {end(text('join.startOver'))}
        </Step>
      )
    case 'error':
      return (
        <Step icon="warning" tone="error" title={text('join.failed')}>
          <SyncNotice tone="error" title={text('tryAgain')}>
            {said(flow.error ?? '')}
          </SyncNotice>
          {end(text('join.startOver'))}
        </Step>
      )
  }
}

function JoinAcceptPanel({ flow, now }: { flow: JoinFlow; now: number }) {
  const { text, Actions } = useSyncLook()
  const merge = useEmptyPlanners()
  // Null means there is nothing to ask. A string is the reason the backup failed, and even an
  // empty one opens the question, hence the test against null below.
  const [noBackup, setNoBackup] = useState<string | null>(null)
  const [sending, run] = useOneAtATime()
  // The panel is busy during its own command and also while the flow says it is accepting, so the
  // buttons don't come back when the command returns before the stage has moved on.
  const busy = sending || flow.stage === 'accepting'
  // The first try asks for a backup. Only a "backup-failed" answer opens the question, and
  // confirming it runs this again with withoutBackup set and the same drop choice. The old reason
  // is cleared first, so the question doesn't return unless the backup fails again.
  const accept = (withoutBackup: boolean) =>
    run(async () => {
      setNoBackup(null)
      const { code, message = '' } = await requestCommand('sync.join.accept', { drop: merge.drop, withoutBackup })
      if (code === 'backup-failed') setNoBackup(message)
    })
  // Without known devices names should be empty, and the part of the sentence about them is then
  // left out; the same goes for the time when there is no deadline.
  const names = deviceNamesText(flow.groupDevices ?? [])
  const how = text('join.review', {
    0: names && text('join.devices', { names }),
    1: flow.deadline ? text('join.within', { countdownText: countdownText(flow.deadline, now) }) : '',
  })
  return (
    <Step icon="check" tone="ok" title={text('join.approved')} how={how}>
      <MergePreview localBooks={flow.localBooks} merge={merge} busy={busy} />
      <Actions
        actions={[
          { label: text('stop'), role: 'close', disabled: busy, onClick: closeSyncFlow },
          {
            label: text(busy ? 'join.accepting' : 'join.accept'),
            role: 'primary',
            busy,
            disabled: !merge.ready,
            onClick: () => accept(false),
          },
        ]}
      />
      {noBackup !== null && !busy && (
        <BackupFailedConfirm
          reason={noBackup}
          confirmLabel={text('join.withoutBackup')}
          onCancel={() => setNoBackup(null)}
          onConfirm={() => accept(true)}
        />
      )}
    </Step>
  )
}
