// The link between the open planner and a partner's study plan, and ending it.
import { useState } from 'react'
import { partnerLinkLiveText, partnerLinkText } from '../../../../core/settings/partner-texts.ts'
import { type ShellMirror, useMirror } from '../../../../store/shared/mirror.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { requestCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { ErrorLine, SettingsSection } from '../../../../ui/lists/setting-rows.tsx'

export function PartnerLinkRow() {
  const link = useMirror((mirror) => mirror.partner)
  return link && <PartnerLinkSection key={link.c} link={link} />
}

function PartnerLinkSection({ link }: { link: NonNullable<ShellMirror['partner']> }) {
  const [step, setStep] = useState<'idle' | 'asking' | 'busy' | 'done'>('idle')
  const [error, setError] = useState('')
  const named = { partner: link.n }
  const live = link.live && step !== 'done'
  async function disconnect() {
    setError('')
    setStep('busy')
    const { ok, message } = await requestCommand('partner.unlink')
    setStep(ok ? 'done' : 'idle')
    if (!ok) setError(message || partnerLinkText('failed'))
  }
  return (
    <>
      <SettingsSection title={partnerLinkText('title', named)} footer={partnerLinkText('note', named)}>
        <KitRow>
          <KitRowText
            title={partnerLinkText('title', named)}
            detail={live ? partnerLinkLiveText(link.n) : partnerLinkText('off')}
          />
          {live && (
            <SmallButton tone="danger" disabled={step === 'busy'} onClick={() => setStep('asking')}>
              {partnerLinkText('disconnect')}
            </SmallButton>
          )}
        </KitRow>
      </SettingsSection>
      <ErrorLine>{error}</ErrorLine>
      {step === 'asking' && (
        <ConfirmDialog
          danger
          title={partnerLinkText('askTitle', named)}
          message={partnerLinkText('askMessage', named)}
          confirmLabel={partnerLinkText('disconnect')}
          onCancel={() => setStep('idle')}
          onConfirm={() => void disconnect()}
        />
      )}
    </>
  )
}
