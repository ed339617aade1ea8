// The screens of a device that is in no group, or has lost it.
import { useState } from 'react'
import { plannerListText } from '../../../core/sync/pane/lists.ts'
import { syncStatusText } from '../../../core/sync/status-texts.ts'
import { canBeginSync, type SyncView } from '../../../core/sync/view.ts'
import { KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { type CommandResult, requestCommand } from '../../../ui/commands.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { SettingsSection } from '../../../ui/lists/setting-rows.tsx'
import { failureText, hideSoftKeyboard, nameToSend, useOneAtATime } from './asking.ts'
import { Step, SyncNotice, SyncToneLine, Tile } from './blocks.tsx'
import { useStepHold, useSyncLook } from './surroundings.ts'

export const NAME_LENGTH = 40

/**
 * Each pair is an icon and the stem of two text keys: `encrypted` gives `off.encrypted` for the
 * title and `off.encryptedHow` for the detail. `as const` keeps the stems as literals, so the
 * composed keys can be checked against the known texts. A new row needs both texts.
 */
const features = [
  ['lock', 'encrypted'],
  ['key', 'noAccount'],
  ['sync', 'overlap'],
] as const

/** What stands above the choices while sync is off. */
export function SyncFeatures({ view }: { readonly view: SyncView }) {
  const { text, said } = useSyncLook()
  const [busy, run] = useOneAtATime()
  // Handed to the notice about unreadable credentials alone. It sends the same `sync.forget` as
  // the panel of a lost group, but shows nothing of the answer: the notice goes once the view no
  // longer reports the problem.
  const cleanUp = (
    <SmallButton disabled={busy} onClick={() => run(() => requestCommand('sync.forget'))}>
      {text('off.cleanUp')}
    </SmallButton>
  )
  return (
    <>
      {view.unavailableReason && (
        <SyncNotice tone="info" title={text('off.unavailable')}>
          {said(view.unavailableReason)}
        </SyncNotice>
      )}
      {view.available && !canBeginSync(view) && (
        <SyncNotice tone="info" title={text('off.noServer')}>
          {text('off.noServerHow')}
        </SyncNotice>
      )}
      {view.credsProblem === 'unreadable' && (
        <SyncNotice tone="warn" icon="lock" title={text('off.unreadable')} actions={cleanUp}>
          {text('off.unreadableWhy')}
        </SyncNotice>
      )}
      <SettingsSection title={text('off.title')}>
        {features.map(([icon, id]) => (
          <KitRow key={id}>
            <Tile icon={icon} />
            <KitRowText title={<b>{text(`off.${id}`)}</b>} detail={text(`off.${id}How`)} />
          </KitRow>
        ))}
      </SettingsSection>
    </>
  )
}

export function CreateGroupForm({ view, onCancel }: { readonly view: SyncView; readonly onCancel: () => void }) {
  const { text, said, device, touch, Field, Actions } = useSyncLook()
  // The suggestion is read on the first render, so a later one does not overwrite what was typed.
  // `create` still passes the current suggestion to `nameToSend` beside the typed name.
  const [name, setName] = useState(view.suggestedName)
  const [error, setError] = useState('')
  const [busy, run] = useOneAtATime()
  // Keeps this form in place while the command runs. `usePaneState` drops the chosen form as soon
  // as the view is in a group, unless a `running` hold says that the answer is still to come;
  // without it a late failure would have no form left to show it.
  useStepHold('running', busy)
  const create = () =>
    run(async () => {
      hideSoftKeyboard()
      setError('')
      const answer = await requestCommand('sync.create', { deviceName: nameToSend(name, view.suggestedName) })
      setError(said(failureText(answer, text('create.failed'))))
    })
  // An empty list text counts as no planners and picks `create.noBooks`; otherwise the list is set
  // into `create.books`, and that sentence into `create.how`.
  const books = plannerListText(view.localBooks)
  const how = text('create.how', { 0: books ? text('create.books', { books }) : text('create.noBooks') })
  return (
    <Step icon={device().icon} title={device().start} how={how}>
      <Field
        id="sync-start-name"
        label={text('name')}
        note={text('nameNote')}
        value={name}
        maxLength={NAME_LENGTH}
        width={280}
        autoFocus={!touch}
        selects
        onChange={setName}
        onEnter={create}
      />
      <SyncToneLine tone="error">{error}</SyncToneLine>
      <Actions
        actions={[
          { label: text('cancel'), role: 'close', disabled: busy, onClick: onCancel },
          { label: text(busy ? 'create.going' : 'create.go'), role: 'primary', busy, onClick: create },
        ]}
      />
    </Step>
  )
}

export function SyncGonePanel({ view }: { readonly view: SyncView }) {
  const { text, said, Actions } = useSyncLook()
  // The whole answer is kept, not just an error, because a success has a message to show too.
  // Before the first answer the line has the error tone but an empty text.
  const [answer, setAnswer] = useState<CommandResult | null>(null)
  const [busy, run] = useOneAtATime()
  const { title, detail } = syncStatusText(view, 0)
  const forget = () =>
    run(async () => {
      // Takes the old message away first, so that a second try which fails alike is seen to have
      // run.
      setAnswer(null)
      setAnswer(await requestCommand('sync.forget'))
    })
  return (
    <Step icon="warning" tone="error" title={said(title)} how={said(detail)} alert>
      <p className="sy-note">{text('gone.how')}</p>
      <SyncToneLine tone={answer?.ok ? 'ok' : 'error'}>{said(answer?.message ?? '')}</SyncToneLine>
      <Actions actions={[{ label: text(busy ? 'gone.going' : 'gone.go'), role: 'primary', busy, onClick: forget }]} />
    </Step>
  )
}
