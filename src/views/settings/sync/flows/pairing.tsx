// This device lets a new one in: it shows a code, and takes the four digits that the new one shows.
import { memo, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import { cleanConfirmDigits, CONFIRM_DIGITS } from '../../../../core/sync/codes.ts'
import { platformLabel } from '../../../../core/sync/device-names.ts'
import { countdownText, flowExpired } from '../../../../core/sync/pane/modes.ts'
import { pairingQrPath } from '../../../../core/sync/pane/qr-path.ts'
import type { PairFlow } from '../../../../core/sync/view.ts'
import { requestCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { useNow } from '../../../../ui/state/now.ts'
import { closeSyncFlow, useOneAtATime } from '../asking.ts'
import { BusyLine, spelled, Step, stressed, SyncNotice, SyncToneLine } from '../blocks.tsx'
import { useProtectScreen, useSyncLook } from '../surroundings.ts'

/**
 * The blank margin on each side of the QR code, counted in modules; scanners need it to find the
 * edge of the code.
 */
const QUIET_MODULES = 4
/**
 * The least time that a copied link stays on the clipboard, for when the deadline is very near.
 */
const LEAST_CLIPBOARD_MS = 5000

/**
 * Draws again every second, and judges the expiry here by the clock of this device, ahead of the
 * stage that the flow reports. A request that ran out is therefore shown as expired although
 * flow.stage still says request.
 */
export function PairingPanel({ flow }: { readonly flow: PairFlow }) {
  const now = useNow(1000).getTime()
  const stage = flowExpired(flow, now) ? 'expired' : flow.stage
  // Both stages use one component without a key, so the typed digits are still there while the
  // approval is under way.
  if (stage === 'request' || stage === 'approving') return <PairApproval flow={flow} now={now} />
  // A change of stage or mode mounts a new step, so no busy state is carried over from the one
  // before.
  return <PairingStep key={`${stage} ${flow.mode}`} flow={flow} stage={stage} now={now} />
}

/**
 * The two approval stages are taken out of the type, as PairingPanel has already sent them to
 * PairApproval; the switch below covers those that are left.
 */
interface StepProps {
  readonly flow: PairFlow
  readonly stage: Exclude<PairFlow['stage'], 'request' | 'approving'>
  readonly now: number
}

function PairingStep({ flow, stage, now }: StepProps) {
  const { text, said, touch, Actions, PairOffer } = useSyncLook()
  const [busy, run] = useOneAtATime()
  // Asked for while the step is waiting, the stage in which the QR code or the typed code is on
  // the screen.
  useProtectScreen(stage === 'waiting')
  // Without an argument the new code is made in the mode of the old one; the mode switch in the
  // offer passes the other.
  const restart = (mode = flow.mode) => run(() => requestCommand('sync.pair.start', { mode }))
  const head = { icon: 'qr', title: text('pair.title'), how: text('pair.how') } as const
  const stop = <Actions actions={[{ label: text('stop'), role: 'close', onClick: closeSyncFlow }]} />
  // The flag moves the focus between the two buttons. It lies on the retry after an expiry or an
  // error, and on close after a denial or a withdrawal, so that Enter does not start a new pairing
  // there.
  const closeOrAgain = (label: string, focusAgain: boolean) => (
    <Actions
      actions={[
        { label: text('close'), role: 'close', focused: !focusAgain, onClick: closeSyncFlow },
        { label, role: 'primary', busy, focused: focusAgain, onClick: () => restart() },
      ]}
    />
  )
  switch (stage) {
    case 'opening':
      return (
        <Step {...head}>
          <BusyLine>{text('pair.opening')}</BusyLine>
          {stop}
        </Step>
      )
    case 'waiting': {
      // A flow without a deadline takes now in its place, so the countdown has no time left to
      // show. The presence of qrText decides both the picture and the second step: scan with it,
      // type the code without it.
      const { qrText, deadline = now } = flow
      const code = flow.code ?? ''
      const steps = [
        text('pair.stepOpen'),
        qrText ? text('pair.stepScan') : text('pair.stepType', { 0: code }),
        text('pair.stepDigits'),
      ]
      return (
        <Step {...head}>
          <PairOffer
            flow={flow}
            offer={
              qrText ? (
                <PairingQr text={qrText} size={touch ? 244 : 196} label={text('pair.qrLabel')} />
              ) : (
                <code className="sy-pair-code" role="img" aria-label={text('pair.codeLabel', { join: spelled(code) })}>
                  {code}
                </code>
              )
            }
            countdown={
              <BusyLine role="timer">{text('pair.waiting', { countdownText: countdownText(deadline, now) })}</BusyLine>
            }
            steps={
              <ol className="sy-steps">
                {steps.map((step, at) => (
                  <li key={at}>{stressed(step)}</li>
                ))}
              </ol>
            }
            onMode={(mode) => mode !== flow.mode && restart(mode)}
          />
          {qrText && <PairingLinkText key={deadline} link={qrText} deadline={deadline} />}
          {stop}
        </Step>
      )
    }
    case 'expired': {
      // Looks at flow.stage because the local stage is already 'expired' here. If the time ran out
      // during a request, the text speaks of the request; in any other stage it speaks of the
      // code.
      const why = text(flow.stage === 'request' ? 'pair.requestExpired' : 'pair.codeExpired')
      return (
        <Step icon="clock" title={text('timeUp')} how={text('pair.renew', { 0: why })}>
          {closeOrAgain(text('makeNew'), true)}
        </Step>
      )
    }
    case 'approved': {
      const how = text('pair.approvedHow', { platformLabel: platformLabel(flow.request?.platform ?? null) })
      return (
        <Step icon="check" tone="ok" title={text('pair.approved')} how={how}>
          <Actions actions={[{ label: text('close'), role: 'primary', focused: true, onClick: closeSyncFlow }]} />
        </Step>
      )
    }
    // Both endings share the explanation and the buttons, and differ in the title alone.
    case 'denied':
    case 'withdrawn':
      return (
        <Step
          icon="lock"
          title={text(stage === 'denied' ? 'notConnected' : 'pair.withdrawn')}
          how={text('pair.deniedHow')}
        >
          {closeOrAgain(text('pair.reconnect'), false)}
        </Step>
      )
    case 'error':
      return (
        <Step {...head}>
          <SyncNotice tone="error" title={text('pair.failed')}>
            {said(flow.error ?? '')}
          </SyncNotice>
          {closeOrAgain(text('pair.retry'), true)}
        </Step>
      )
  }
}

/** Remembered: the countdown beside it is drawn every second. */
const PairingQr = memo(function PairingQr({ text, size, label }: { text: string; size: number; label: string }) {
  // The path is drawn in units of one module from the origin, and the viewBox scales it to the
  // wanted size. With 25 modules, side is 25 + 2 * 4 = 33 and the box runs from -4 to 29, which
  // leaves four blank modules all around.
  const { size: modules, d } = pairingQrPath(text)
  const side = modules + 2 * QUIET_MODULES
  return (
    <svg
      className="sy-qr"
      role="img"
      aria-label={label}
      width={size}
      height={size}
      viewBox={`${-QUIET_MODULES} ${-QUIET_MODULES} ${side} ${side}`}
    >
      <path d={d} fill="#1E1C24" shapeRendering="crispEdges" />
    </svg>
  )
})

/**
 * The caller keys this by the deadline, so a renewed link starts with a button that does not claim
 * to be copied.
 */
function PairingLinkText({ link, deadline }: { link: string; deadline: number }) {
  const { text } = useSyncLook()
  const [copied, setCopied] = useState(false)
  // The link stays on the clipboard as long as it is valid, but never under five seconds: with 90
  // seconds left it is 90,000 ms, with 2 seconds left 5,000 ms. The time is read at the click, not
  // taken from the last tick.
  const copy = () =>
    void getBridge()
      .shell.copySecret(link, Math.max(LEAST_CLIPBOARD_MS, deadline - Date.now()))
      .then(setCopied)
  return (
    <div className="sy-link-row">
      <p className="sy-note">{text('pair.linkHow')}</p>
      <SmallButton icon={copied ? 'check' : 'copy'} onClick={copy}>
        {text(copied ? 'copied' : 'pair.copyLink')}
      </SmallButton>
    </div>
  )
}

function PairApproval({ flow: { stage, request }, now }: { flow: PairFlow; now: number }) {
  const { text, said, Field, Actions } = useSyncLook()
  const [digits, setDigits] = useState('')
  const [mismatch, setMismatch] = useState('')
  const [sending, run] = useOneAtATime()
  // Busy covers the command sent from here as well as an approval that the flow reports, so the
  // buttons are also locked when this component was mounted during one.
  const busy = sending || stage === 'approving'
  const complete = digits.length === CONFIRM_DIGITS
  function approve(): void {
    // Enter in the field comes here without passing the button, so the button's disabled state is
    // not enough to hold back incomplete digits or a second send.
    if (!complete || busy) return
    run(async () => {
      setMismatch('')
      const { code, message } = await requestCommand('sync.pair.approve', { digits })
      // Wrong digits are the one answer handled in this form. After any other code the field stays
      // as it is, and what follows is drawn from the flow.
      if (code !== 'digits-mismatch') return
      // The field is emptied and focused again so that the digits can be typed anew at once. The
      // focus depends on the id given to the Field below.
      setDigits('')
      setMismatch(said(message || text('pair.mismatch')))
      document.getElementById('sync-pair-digits')?.focus()
    })
  }
  // The answer to the last try goes first; without it, a request that has seen wrong digits shows
  // how many tries are left. An empty string means no error and also sets invalid to false.
  const error = mismatch || (request?.wrong ? text('pair.triesLeft', { triesLeft: request.triesLeft }) : '')
  // Without a request the deadline falls back to now, which leaves no time in the countdown.
  const decide = text('pair.decide', { countdownText: countdownText(request?.deadline ?? now, now) })
  const title = text('pair.request', { who: platformLabel(request?.platform ?? null) })
  return (
    <Step icon="lock" title={title} how={text('pair.requestHow')} alert>
      <Field
        id="sync-pair-digits"
        kind="digits"
        label={text('pair.digits')}
        note={`${text('pair.stranger')}\n${decide}`}
        placeholder="0000"
        symbols={CONFIRM_DIGITS}
        value={digits}
        width={120}
        invalid={error !== ''}
        autoFocus
        onChange={(typed) => {
          // The input is cleaned on every change, so complete can simply compare the length with
          // CONFIRM_DIGITS. Typing also takes away the message about the last try.
          setDigits(cleanConfirmDigits(typed))
          setMismatch('')
        }}
        onEnter={approve}
      />
      <SyncToneLine tone="error">{error}</SyncToneLine>
      <Actions
        actions={[
          {
            label: text('pair.deny'),
            role: 'danger',
            disabled: busy,
            // Needs no digits: a request can be turned down with the field still empty.
            onClick: () => void requestCommand('sync.pair.deny'),
          },
          {
            label: text(busy ? 'pair.approving' : 'pair.approve'),
            role: 'primary',
            icon: 'check',
            busy,
            disabled: !complete,
            onClick: approve,
          },
        ]}
      />
    </Step>
  )
}
