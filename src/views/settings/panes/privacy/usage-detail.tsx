// The detailed usage statistics: the consent, what would be sent, and being forgotten.
import { useState } from 'react'
import { usageText } from '../../../../core/usage/texts.ts'
import { setUsageConsent, useUsageConsent } from '../../../../online/usage/consent.ts'
import { UsageJsonPreview, useUsagePreview } from '../../../../online/usage/preview.tsx'
import { requestCommand, sendCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { ActionRow } from '../../../../ui/lists/grouped.tsx'
import { SettingsRowLine, SettingsSection, SwitchRow } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'

/**
 * Offers the consent switch, a preview of the data, and requests for a new number and for
 * deletion. Consent comes from the shared usage state, while the outcome of a request is kept here
 * as a status line. An answer or a finished request hides the preview, so a text made before it
 * does not stay on screen. Touch and other forms draw the same action objects with different
 * controls.
 */
export function UsageDetailSection() {
  const { host, ping, consent } = useUsageConsent((state) => state)
  const preview = useUsagePreview()
  const [message, setMessage] = useState('')
  const [deleting, setDeleting] = useState(false)

  // The consent is not awaited; the command goes out at once with the same answer.
  function answerWith(on: boolean) {
    const answer = on ? 'yes' : 'no'
    void setUsageConsent(answer)
    sendCommand('usage.consent', { answer })
    preview.hide()
  }
  // Success has its own text. On failure the message of the reply is shown, and a reply without
  // one leaves no status line.
  async function renew() {
    const { ok, message: why = '' } = await requestCommand('usage.newNumber')
    setMessage(ok ? usageText('newNumberMade') : why)
    preview.hide()
  }
  async function erase() {
    // Disables both number buttons until the reply is in, so neither request can be started during
    // a deletion.
    setDeleting(true)
    // The await sits inside the call, so the old message stays until the reply arrives.
    setMessage(usageText((await requestCommand('usage.delete')).ok ? 'deleted' : 'notDeleted'))
    setDeleting(false)
    preview.hide()
  }

  // Has the same shape as the entries of `numbers`, so one ActionRow can take either by spreading.
  const look = { label: preview.label, onClick: preview.toggle, disabled: false }
  // The labels also serve as React keys, so they must differ.
  const numbers = [
    { label: usageText('newNumber'), onClick: () => void renew(), disabled: deleting },
    // Without the ping nothing leaves, not even this wish.
    { label: usageText('delete'), onClick: () => void erase(), disabled: deleting || !ping },
  ]
  // Only null means hidden; an empty text would still be drawn.
  const shown = preview.text !== null && <UsageJsonPreview text={preview.text} />
  const said = message && (
    <p className="pv-said" role="status">
      {message}
    </p>
  )
  // The first match wins: no host or no flag, then the 'mock' target, then the usual text. Testing
  // the flag first also makes host.target safe to read.
  const footer = usageText(!host?.flag ? 'qaSilent' : host.target === 'mock' ? 'qaLocal' : 'detailFoot')
  return (
    <div data-usage-settings>
      <SettingsSection title={usageText('detailTitle')} footer={footer}>
        <SwitchRow
          title={usageText('detailSwitch')}
          detail={usageText(ping ? 'detailOn' : 'detailNeedsPing')}
          on={ping && consent === 'yes'}
          disabled={!ping}
          onChange={answerWith}
        />
        {isTouchForm() ? (
          <>
            <ActionRow {...look} />
            {shown && <SettingsRowLine wrap>{shown}</SettingsRowLine>}
            {numbers.map((action) => (
              <ActionRow key={action.label} {...action} />
            ))}
            {said && <SettingsRowLine>{said}</SettingsRowLine>}
          </>
        ) : (
          <>
            <SettingsRowLine wrap>
              <SmallButton onClick={look.onClick}>{look.label}</SmallButton>
              {shown}
            </SettingsRowLine>
            <SettingsRowLine wrap>
              {numbers.map(({ label, ...action }) => (
                <SmallButton key={label} {...action}>
                  {label}
                </SmallButton>
              ))}
              {said}
            </SettingsRowLine>
          </>
        )}
      </SettingsSection>
    </div>
  )
}
