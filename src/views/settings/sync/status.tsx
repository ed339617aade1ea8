// What the view of a device in its group does, and the parts of it that both forms show alike.
import { type ReactNode, useState } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import { syncStatusText } from '../../../core/sync/status-texts.ts'
import type { SyncView, SyncWarning } from '../../../core/sync/view.ts'
import { syncWarningText } from '../../../core/sync/warning-texts.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { ConfirmDialog, KitRowText } from '../../../ui/adaptive.tsx'
import { requestCommand, sendCommand } from '../../../ui/commands.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { useNow } from '../../../ui/state/now.ts'
import { failureText, useOneAtATime } from './asking.ts'
import { SyncBusyDot, SyncNotice } from './blocks.tsx'
import { useSyncLook } from './surroundings.ts'

/** The three questions about leaving differ in whether other devices stay. */
type Question = 'rotate' | 'leave.last' | 'leave.others' | 'leave.unknown' | 'wipe' | 'wipeWord'

export interface StatusProps {
  readonly view: SyncView
  readonly onHistory: () => void
}

export interface WipeConfirmProps {
  readonly onCancel: () => void
  readonly onConfirm: () => void
}

/**
 * Holds what both forms need to act on a group: the open question, the last error and the
 * commands. A form passes the result on to `StatusNotices` and `StatusQuestion`, which open and
 * answer questions through the same `ask` and `act`, so it is to be called once for a pane and
 * shared.
 */
export function useGroupStatus(view: SyncView) {
  const { text, said } = useSyncLook()
  // One value for all the dialogs, so two of them cannot be open together; asking the next
  // question replaces the one before.
  const [question, ask] = useState<Question | null>(null)
  const [error, setError] = useState('')
  // Three separate guards: a running sync or a look at the device list does not set `busy`, which
  // stands for the commands sent by `act`.
  const [syncing, runSync] = useOneAtATime()
  const [checkingDevices, runCheck] = useOneAtATime()
  const [busy, run] = useOneAtATime()
  // `view.live` alone is not enough: with the state `offline` or `error` the line says
  // `status.polling` even while the flag is still set.
  const live = view.live && view.state !== 'offline' && view.state !== 'error'
  return {
    question,
    ask,
    error,
    busy,
    checkingDevices,
    syncing: syncing || view.state === 'syncing',
    hasPlanners: useMirror(({ books }) => books.some(({ isSample }) => !isSample)),
    here: `${view.deviceName || text('status.noName')} · ${text(live ? 'status.live' : 'status.polling')}`,
    serverName: view.server.url.replace(/^\w+:\/\//, ''),
    syncNow: () => runSync(() => requestCommand('sync.now')),
    askToLeave: () =>
      runCheck(async () => {
        // The list is fetched at the moment of asking, since the wording hangs on it. One device
        // gives `leave.last`, three give `leave.others`, and an answer without data gives
        // `leave.unknown`, so a failed request still lets the user leave.
        const count = (await requestCommand('sync.devices')).data?.devices.length
        ask(count === undefined ? 'leave.unknown' : count === 1 ? 'leave.last' : 'leave.others')
      }),
    // Closes the dialog and clears the old error before the command starts, so an error that shows
    // afterwards belongs to this command.
    act(command: 'sync.recovery.rotate' | 'sync.leave' | 'sync.wipe'): void {
      ask(null)
      setError('')
      run(async () => setError(said(failureText(await requestCommand(command), text('failed')))))
    },
  }
}

type GroupStatus = ReturnType<typeof useGroupStatus>

export function StatusLine({ view }: { readonly view: SyncView }) {
  const { said } = useSyncLook()
  // The ticking clock renders the line anew, so a text that depends on the time does not go stale
  // while the view stays the same.
  const { tone, title, detail } = syncStatusText(view, useNow(15_000).getTime())
  return (
    <div className="sy-state" role="status">
      <SyncBusyDot tone={tone} />
      <KitRowText
        title={<b>{said(title)}</b>}
        detail={
          detail && <span data-tone={tone === 'warn' || tone === 'error' ? tone : undefined}>{said(detail)}</span>
        }
      />
    </div>
  )
}

interface NoticesProps {
  readonly view: SyncView
  readonly status: GroupStatus
  /** Where the program comes from a store: what to do in place of a button that looks for an update. */
  readonly howToUpdate?: string
}

export function StatusNotices({ view, status, howToUpdate }: NoticesProps) {
  const { text, said } = useSyncLook()
  // An `update-required` warning has two shapes. With `howToUpdate` that text takes the place of
  // the detail and the update button is left out; without it the button asks the bridge to check.
  // Closing sends the warning's id and hides nothing here: the notice goes when the view no longer
  // lists it.
  function noticeOf(warning: SyncWarning): ReactNode {
    const { title, detail } = syncWarningText(warning)
    const outdated = warning.code === 'update-required'
    return (
      <SyncNotice
        key={warning.id}
        tone={outdated || warning.code === 'record-too-large' ? 'warn' : 'info'}
        icon={outdated ? 'download' : 'info'}
        title={said(title)}
        actions={
          <>
            {outdated && !howToUpdate && (
              <SmallButton onClick={() => void getBridge().updates.check()}>{text('status.update')}</SmallButton>
            )}
            <SmallButton onClick={() => sendCommand('sync.warning.dismiss', { id: warning.id })}>
              {text('close')}
            </SmallButton>
          </>
        }
      >
        {(outdated && howToUpdate) || said(detail)}
      </SyncNotice>
    )
  }
  // Leaves out the wrapper as well, so no empty block takes up room.
  if (!view.recoveryPending && view.warnings.length === 0) return null
  // Opens the question and no more; the new code is made after `StatusQuestion` has its
  // confirmation.
  const renew = <SmallButton onClick={() => status.ask('rotate')}>{text('rotate.title')}</SmallButton>
  return (
    <div className="sy-notices">
      {view.recoveryPending && (
        <SyncNotice tone="warn" icon="key" title={text('status.unconfirmed')} actions={renew}>
          {text('status.unconfirmedWhy')}
        </SyncNotice>
      )}
      {view.warnings.map(noticeOf)}
    </div>
  )
}

export function StatusQuestion({
  status,
  WipeConfirm,
}: {
  status: GroupStatus
  WipeConfirm: (props: WipeConfirmProps) => ReactNode
}) {
  const { text } = useSyncLook()
  const { question, ask, act } = status
  const onCancel = () => ask(null)
  switch (question) {
    case null:
      return null
    case 'wipeWord':
      return <WipeConfirm onCancel={onCancel} onConfirm={() => act('sync.wipe')} />
    case 'rotate':
      return (
        <ConfirmDialog
          title={text('rotate.ask')}
          message={text('rotate.askWhy')}
          confirmLabel={text('makeNew')}
          onCancel={onCancel}
          onConfirm={() => act('sync.recovery.rotate')}
        />
      )
    // The first of two steps. Confirming sends no command but moves on to `wipeWord`, where the
    // form's own `WipeConfirm` has to confirm again before `sync.wipe` goes out.
    case 'wipe':
      return (
        <ConfirmDialog
          title={text('wipe.ask')}
          message={text('wipe.askWhy')}
          confirmLabel={text('wipe.continue')}
          danger
          onCancel={onCancel}
          onConfirm={() => ask('wipeWord')}
        />
      )
    // The three `leave.` questions, whose names are also the keys of their messages. A new kind of
    // question needs a case of its own above, or confirming it would send `sync.leave`.
    default:
      return (
        <ConfirmDialog
          title={text('leave.ask')}
          message={text(question)}
          confirmLabel={text('leave.go')}
          danger
          onCancel={onCancel}
          onConfirm={() => act('sync.leave')}
        />
      )
  }
}
