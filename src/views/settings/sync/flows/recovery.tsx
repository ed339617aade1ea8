// A new recovery code: it is shown once, and two of its groups are typed back.
import { useEffect, useState } from 'react'
import {
  groupOrdinalLabel,
  pickCheckGroups,
  sameCodeGroup,
  splitCodeGroups,
} from '../../../../core/sync/pane/typed-codes.ts'
import type { RecoveryFlow } from '../../../../core/sync/view.ts'
import { type CommandResult, requestCommand } from '../../../../ui/commands.ts'
import { closeSyncFlow, useOneAtATime } from '../asking.ts'
import { BusyLine, spelled, Step, SyncNotice, SyncToneLine } from '../blocks.tsx'
import { useProtectScreen, useStepHold, useSyncLook } from '../surroundings.ts'
import { KeepCode } from './keep-code.tsx'

interface RecoveryProps {
  readonly flow: RecoveryFlow
  readonly deviceName: string
}

/**
 * What has been revealed goes before the stage. Once a code is in hand it stays on the screen
 * whatever stage is published next, and only without an answer do the failed and the working views
 * get their turn.
 */
export function RecoveryCodeFlow({ flow, deviceName }: RecoveryProps) {
  const { text, said, Actions } = useSyncLook()
  const { stage, reason } = flow
  // Null until a reveal has answered. A failed answer is kept as well, since it carries the
  // message for the view of the missing code.
  const [revealed, setRevealed] = useState<CommandResult | null>(null)
  const [busy, run] = useOneAtATime()
  // Runs when the stage turns to show, and at once if the flow is mounted in that stage.
  useEffect(() => {
    if (stage === 'show') void requestCommand('sync.recovery.reveal').then(setRevealed)
  }, [stage])
  // If the stage was show when the button was pressed and is show again afterwards, the effect
  // above sees no change and does not run, so the new code has to be fetched here. From any other
  // stage the effect fetches it when show arrives.
  async function makeAnother(command: 'sync.recovery.retry' | 'sync.recovery.rotate'): Promise<void> {
    const { ok } = await requestCommand(command)
    // A quick server may be done before any other stage was published.
    if (ok && stage === 'show') setRevealed(await requestCommand('sync.recovery.reveal'))
  }
  // Builds the primary button for both views with trouble: rotate when a code cannot be shown,
  // retry when making one failed.
  const again = (label: string, command: Parameters<typeof makeAnother>[0]) =>
    ({ label, role: 'primary', busy, focused: true, onClick: () => run(() => makeAnother(command)) }) as const

  if (revealed?.ok && revealed.value)
    return <RecoveryCodeShow code={revealed.value} flow={flow} deviceName={deviceName} />
  // Reached after a failed reveal, and also after one that succeeded without a value. There is no
  // code to show then, so the way on is to make a new one.
  if (revealed)
    return (
      <Step icon="key" tone="warn" title={text('code.missing')} how={said(revealed.message || text('code.missingWhy'))}>
        <Actions
          actions={[
            { label: text('close'), role: 'close', onClick: closeSyncFlow },
            again(text('makeNew'), 'sync.recovery.rotate'),
          ]}
        />
      </Step>
    )
  if (stage === 'failed')
    return (
      <Step icon="key" tone="warn" title={text('code.failed')} how={text('code.failedWhy')}>
        <SyncNotice tone="error" title={text('tryAgain')}>
          {said(flow.error ?? '')}
        </SyncNotice>
        <Actions
          actions={[{ label: text('later'), onClick: closeSyncFlow }, again(text('code.retry'), 'sync.recovery.retry')]}
        />
      </Step>
    )
  // The remaining case, in which the code is still being made or its reveal has not answered yet.
  return (
    <Step icon="key" title={text(`code.working.${reason}`)} how={text(`code.workingHow.${reason}`)}>
      <BusyLine>{text('code.making')}</BusyLine>
    </Step>
  )
}

/**
 * Both the showing and the typing back live in this one component. Going back to look at the code
 * therefore keeps the groups that were asked and what was typed so far.
 */
function RecoveryCodeShow({ code, flow: { reason }, deviceName }: RecoveryProps & { code: string }) {
  const { text, touch, Field, Actions } = useSyncLook()
  const groups = splitCodeGroups(code)
  // Taken once, so that the file and the printed card bear the same moment however often the step
  // is drawn.
  const [at] = useState(() => new Date())
  // Holds positions in groups, picked once at mount. A new pick on each render would change the
  // question while the person types.
  const [asked] = useState(() => pickCheckGroups(groups.length, Math.random))
  const [checking, setChecking] = useState(false)
  // Runs parallel to asked, not to groups: the first entry belongs to the first question,
  // whichever group that is.
  const [typed, setTyped] = useState<readonly string[]>(['', ''])
  // Keeps the fields from being marked wrong before the first attempt to confirm.
  const [tried, setTried] = useState(false)
  const [busy, run] = useOneAtATime()
  useProtectScreen()
  useStepHold('secret')

  // On touch the spoken label spells each group out; elsewhere it reads the groups as they are.
  // KeepCode gets them joined by hyphens, so the kept code has the same grouping as the one on the
  // screen.
  if (!checking)
    return (
      <Step
        key="show"
        icon="key"
        tone="warn"
        title={text(`code.write.${reason}`)}
        how={text('code.how') + (reason === 'rotate' ? text('code.oldIsVoid') : '')}
      >
        <div
          className="sy-groups"
          role="img"
          aria-label={text('code.label', { join: (touch ? groups.map(spelled) : groups).join(', ') })}
        >
          {groups.map((group, index) => (
            <code key={index} data-number={index + 1}>
              {group}
            </code>
          ))}
        </div>
        <KeepCode code={groups.join('-')} origin={{ at, deviceName: deviceName || text('code.unnamed') }} />
        <SyncNotice tone="warn" title={text('code.warning')}>
          {text('code.warningWhy')}
        </SyncNotice>
        <Actions
          actions={[{ label: text('code.written'), role: 'primary', focused: true, onClick: () => setChecking(true) }]}
        />
      </Step>
    )

  // With asked as [1, 3], typed[0] is compared with groups[1] and typed[1] with groups[3].
  const matches = asked.map((group, index) => sameCodeGroup(typed[index]!, groups[group]!))
  const right = matches.every(Boolean)
  // Sets tried even when nothing is sent, which makes the wrong fields show. The done command goes
  // out only if both groups match.
  function confirm(): void {
    setTried(true)
    if (right) run(() => requestCommand('sync.recovery.done'))
  }
  const how = text('check.how', { ordinal: groupOrdinalLabel(asked[0]), ordinal2: groupOrdinalLabel(asked[1]) })
  // On touch, Enter in the first field moves on to the second, found by its id; elsewhere, and in
  // the second field, it confirms. Each change makes a new array with one entry replaced, as state
  // must not be altered in place.
  return (
    <Step icon={touch ? 'shield' : 'key'} title={text('check.title')} how={how}>
      <div className="sy-pair-of-fields">
        {asked.map((group, index) => (
          <Field
            key={group}
            id={`recovery-check-${index}`}
            kind="code"
            label={text('check.group', { ordinal: groupOrdinalLabel(group) })}
            placeholder="XXXXX"
            value={typed[index]!}
            maxLength={7}
            invalid={tried && !matches[index]}
            autoFocus={index === 0}
            onChange={(next) => setTyped(typed.with(index, next.toUpperCase()))}
            onEnter={touch && index === 0 ? () => document.getElementById('recovery-check-1')?.focus() : confirm}
          />
        ))}
      </div>
      <SyncToneLine tone={right ? 'ok' : 'error'}>
        {right ? text('check.right') : tried ? text('check.wrong') : ''}
      </SyncToneLine>
      <Actions
        actions={[
          { label: text('check.showAgain'), role: 'back', onClick: () => setChecking(false) },
          { label: text('check.done'), role: 'primary', icon: 'check', busy, onClick: confirm },
        ]}
      />
    </Step>
  )
}
