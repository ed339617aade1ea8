// The desktop's form for joining: a typed code, or the link text pasted in its place.
import { paneText as text } from '../../../../core/sync/pane/texts.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { Step, SyncToneLine } from '../blocks.tsx'
import { useJoinRequest } from '../flows/join-request.ts'
import { SyncButtonRow, SyncCodeField } from './look.tsx'

/**
 * Shows either the code field or, once a link has been taken in, a line that says so with a button
 * to let go of it again. What is typed, held and sent lives in useJoinRequest; the form lays out
 * the two fields and the error it gets back, and puts its own cancel button before the action from
 * the hook. Clearing the link and cancelling are both disabled while a request runs.
 */
export function JoinByCodeForm({
  suggestedName,
  onCancel,
}: {
  readonly suggestedName: string
  readonly onCancel: () => void
}) {
  const { link, hold, busy, error, codeField, nameField, action } = useJoinRequest(suggestedName)
  return (
    <Step icon="link" title={text('join.title')} how={text('join.how')}>
      {link ? (
        <div className="sy-field" role="group" aria-label={text('join.link')}>
          <label>{text('join.link')}</label>
          <div className="sy-held">
            <SyncToneLine tone="ok">{text('join.pasted')}</SyncToneLine>
            <KitButton small kind="plain" disabled={busy} onClick={() => hold(null)}>
              {text('join.clear')}
            </KitButton>
          </div>
        </div>
      ) : (
        <SyncCodeField {...codeField} width={280} autoFocus />
      )}
      <SyncCodeField {...nameField} width={280} />
      <SyncToneLine tone="error">{error}</SyncToneLine>
      <SyncButtonRow actions={[{ label: text('cancel'), disabled: busy, onClick: onCancel }, action]} />
    </Step>
  )
}
