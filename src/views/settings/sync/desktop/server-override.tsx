// For developers: which server is spoken to, and another address for it.
import { useState } from 'react'
import { paneText as text } from '../../../../core/sync/pane/texts.ts'
import type { SyncView } from '../../../../core/sync/view.ts'
import { type CommandResult, requestCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { failureText, useOneAtATime } from '../asking.ts'
import { SyncStack, SyncToneLine } from '../blocks.tsx'
import { SyncCodeField } from './look.tsx'

/**
 * Shows the address of the server in use and where it comes from, and sends another one with the
 * command sync.server.override. The typed text and the last answer are kept here, while the
 * address shown above the field comes from the view. So the line at the top changes only when a
 * new view arrives, not when a command is answered.
 */
export function SyncServerOverride({ view: { server, inGroup }, onClose }: { view: SyncView; onClose: () => void }) {
  // The override is read only on the first render; a later view doesn't overwrite what is being
  // typed.
  const [typed, setTyped] = useState(server.override)
  // Null until the first command is answered, so no result line is shown before that. The old
  // answer stays visible until the next one replaces it.
  const [answer, setAnswer] = useState<CommandResult | null>(null)
  const [busy, run] = useOneAtATime()
  // The field is set as well as the command sent, so after a reset it shows what was sent and not
  // the old address.
  function apply(url: string): void {
    setTyped(url)
    run(async () => setAnswer(await requestCommand('sync.server.override', { url })))
  }
  const close = (
    <SmallButton plain onClick={onClose}>
      {text('close')}
    </SmallButton>
  )
  return (
    <SettingsSection title={text('developer.title')} action={close} bare>
      <SyncStack>
        <p className="sy-note">
          {text('developer.now')} <code>{server.url}</code> ({server.source})
          {server.ignored && text('developer.ignored', server.ignored)}
        </p>
        <SyncCodeField
          id="sync-dev-url"
          label={text('developer.field')}
          placeholder="http://localhost:8787"
          value={typed}
          autoFocus
          onChange={setTyped}
          onEnter={() => apply(typed)}
        />
        <div className="sy-buttons">
          <SmallButton disabled={inGroup || busy} onClick={() => apply(typed)}>
            {text('developer.apply')}
          </SmallButton>
          <SmallButton plain disabled={inGroup || busy || !server.override} onClick={() => apply('')}>
            {text('developer.reset')}
          </SmallButton>
        </div>
        {answer && (
          <SyncToneLine tone={answer.ok ? 'ok' : 'error'}>
            {answer.ok
              ? text('developer.applied', { value: answer.value ?? '' })
              : failureText(answer, text('developer.failed'))}
          </SyncToneLine>
        )}
      </SyncStack>
    </SettingsSection>
  )
}
