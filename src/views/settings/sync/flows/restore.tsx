// Coming back into a group with its recovery code.
import { useEffect, useRef, useState } from 'react'
import { recoveryCodeHint } from '../../../../core/sync/pane/typed-codes.ts'
import type { RestoreFlow } from '../../../../core/sync/view.ts'
import { requestCommand } from '../../../../ui/commands.ts'
import { closeSyncFlow, failureText, hideSoftKeyboard, nameToSend, useOneAtATime } from '../asking.ts'
import { BusyLine, Step, SyncNotice, SyncToneLine } from '../blocks.tsx'
import { NAME_LENGTH } from '../outside.tsx'
import { useProtectScreen, useStepHold, useSyncLook } from '../surroundings.ts'
import { BackupFailedConfirm, BackupNotice, MergePreview, useEmptyPlanners } from './merge.tsx'

/**
 * The suggested name fills the name field at first and is passed along again when the name is
 * sent.
 */
interface RestoreFormProps {
  readonly suggestedName: string
  readonly localBooks: readonly string[]
  readonly onCancel: () => void
}

/**
 * Code, name and the planners to drop are held here for both steps, so going back from the merge
 * to the code loses none of them.
 */
export function RestoreByRecoveryForm({ suggestedName, localBooks, onCancel }: RestoreFormProps) {
  const { text, said, touch, Field, Actions } = useSyncLook()
  const [code, setCode] = useState('')
  const [name, setName] = useState(suggestedName)
  const [step, setStep] = useState<'code' | 'merge'>('code')
  const [error, setError] = useState('')
  // Null means that there is nothing to ask. An empty string is a backup failure without a message
  // and still opens the question, which is why the dialog tests for null and not for a truthy
  // value.
  const [noBackup, setNoBackup] = useState<string | null>(null)
  const [busy, run] = useOneAtATime()
  // Asked for as soon as the form opens, so the list can load while the code is being typed. The
  // merge cannot be started before it is ready.
  const merge = useEmptyPlanners()
  const isShown = useIsShown()
  useProtectScreen(touch)
  // The hold lasts as long as the command is under way.
  useStepHold('running', busy)
  const hint = recoveryCodeHint(code)
  const cancel = { label: text('cancel'), role: 'close', disabled: busy, onClick: onCancel } as const

  // Enter in either field calls this directly, so the hint is checked here as well as on the
  // button.
  function next(): void {
    if (!hint.ok) return
    hideSoftKeyboard()
    setStep('merge')
  }

  // Sends the restore and sorts its answers. A failed backup leads to a question on the merge
  // step, another failure leads back to the code step with its text, and a success leaves nothing
  // to do in this form.
  const restore = (withoutBackup: boolean) =>
    run(async () => {
      setError('')
      // Closes the question about the backup before a new attempt, so a second failure has to
      // raise it again.
      setNoBackup(null)
      const deviceName = nameToSend(name, suggestedName)
      const answer = await requestCommand('sync.restore', { code, deviceName, drop: merge.drop, withoutBackup })
      // A form that is still mounted tells the failure itself, so the flow is closed. If the
      // person has left the form meanwhile, the flow stays, and RestoreResult can tell them later.
      if (!answer.ok && isShown.current) closeSyncFlow()
      if (answer.code === 'backup-failed') return setNoBackup(answer.message ?? '')
      if (answer.ok) return
      setError(said(failureText(answer, text('restore.failed'))))
      // The error line is drawn in the code step alone, so the step has to change for the text to
      // be seen.
      setStep('code')
    })

  // The question about the backup waits until busy has ended, and saying yes to it runs the same
  // restore with withoutBackup set to true.
  if (step === 'merge')
    return (
      <Step key="merge" icon="key" title={text('restore.title')} how={text('restore.mergeHow')}>
        <MergePreview localBooks={localBooks} merge={merge} busy={busy} />
        <Actions
          actions={[
            { label: text('restore.back'), role: 'back', disabled: busy, onClick: () => setStep('code') },
            cancel,
            {
              label: text(busy ? 'restore.going' : 'restore.go'),
              role: 'primary',
              busy,
              disabled: !merge.ready,
              focused: true,
              // The first attempt asks for a backup; leaving it out takes the person's answer in
              // the dialog below.
              onClick: () => restore(false),
            },
          ]}
        />
        {noBackup !== null && !busy && (
          <BackupFailedConfirm
            reason={noBackup}
            confirmLabel={text('restore.withoutBackup')}
            onCancel={() => setNoBackup(null)}
            onConfirm={() => restore(true)}
          />
        )}
      </Step>
    )
  return (
    <Step icon="key" title={text('restore.title')} how={text('restore.how')}>
      <Field
        id="sync-recovery-code"
        kind="code"
        label={text('restore.field')}
        placeholder="XXXXX-XXXXX-XXXXX-XXXXX-XXXXX"
        note={
          <span
            id="sync-recovery-hint"
            aria-live="polite"
            data-tone={hint.ok ? 'ok' : hint.wrong ? 'error' : undefined}
          >
            {hint.text}
          </span>
        }
        describedBy="sync-recovery-hint"
        value={code}
        maxLength={40}
        invalid={hint.wrong || error !== ''}
        autoFocus
        onChange={(typed) => {
          // Upper case is applied to the state itself, so the hint and the command both get what
          // the field shows. A changed code also clears the error about the earlier one.
          setCode(typed.toUpperCase())
          setError('')
        }}
        onEnter={next}
      />
      <Field
        id="sync-recovery-name"
        label={text('name')}
        value={name}
        maxLength={NAME_LENGTH}
        width={280}
        onChange={setName}
        onEnter={next}
      />
      <SyncToneLine tone="error">{error}</SyncToneLine>
      <Actions
        actions={[cancel, { label: text('restore.next'), role: 'primary', disabled: !hint.ok, onClick: next }]}
      />
    </Step>
  )
}

/**
 * A ref and not a state, because the restore reads it after an await: its closure would hold an
 * old state value, while current tells whether the form is mounted at that moment.
 */
function useIsShown() {
  const isShown = useRef(true)
  useEffect(() => {
    // Set again here and not just in useRef, since React can run the cleanup and the effect once
    // more on the same ref, as StrictMode does in development.
    isShown.current = true
    return () => void (isShown.current = false)
  }, [])
  return isShown
}

/** For who comes back to the pane while a restore runs. */
export function Restoring() {
  const { text } = useSyncLook()
  return (
    <Step icon="key" title={text('restore.title')} how={text('restore.mergeHow')}>
      <BusyLine>{text('restore.going')}</BusyLine>
    </Step>
  )
}

/**
 * Covers the end of a restore: the failed stage has its own view, and any other stage is drawn as
 * done, so the caller must not mount this while a restore is running.
 */
export function RestoreResult({ flow }: { readonly flow: RestoreFlow }) {
  const { text, said, Actions } = useSyncLook()
  if (flow.stage === 'failed')
    return (
      <Step icon="warning" tone="error" title={text('restore.notDone')} how={said(flow.error ?? '')} alert>
        <Actions actions={[{ label: text('ok'), role: 'primary', focused: true, onClick: closeSyncFlow }]} />
      </Step>
    )
  // The sentence about evicted is added only when the flow reports it. The notice about the backup
  // below likewise disappears by itself if there is no folder.
  const how = text('restore.doneHow') + (flow.evicted ? text('restore.evicted') : '')
  return (
    <Step icon="check" tone="ok" title={text('restore.done')} how={how}>
      <BackupNotice folder={flow.backupDir} />
      <SyncNotice tone="info" icon="key" title={text('restore.renew')}>
        {text('restore.renewWhy')}
      </SyncNotice>
      <Actions actions={[{ label: text('ok'), role: 'primary', focused: true, onClick: closeSyncFlow }]} />
    </Step>
  )
}
