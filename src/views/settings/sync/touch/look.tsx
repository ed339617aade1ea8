// The blocks of a step on a phone or a tablet.
import { useState } from 'react'
import { deviceWording } from '../../../../core/sync/pane/device-wording.ts'
import { touchPaneText as text, touchText } from '../../../../core/sync/pane/touch-texts.ts'
import { Button } from '../../../../ui/controls/buttons.tsx'
import { Segmented } from '../../../../ui/controls/switches.tsx'
import { Footer, Row, Section } from '../../../../ui/lists/grouped.tsx'
import { formFactor } from '../../../../ui/state/device.ts'
import { CodeInput } from '../code-input.tsx'
import type { FieldProps, PairOfferProps, StepAction, SyncLook } from '../look.ts'
import './touch.css'

/**
 * Gives the shared sync steps their touch appearance. The pane puts this object into
 * SyncLookContext, and a step draws its fields, actions and pairing offer through it; the touch
 * forms also use the field and the action bar directly. Apart from the Hangul note of a field, the
 * blocks keep no state: values and handlers come from the caller.
 */
export const touchLook: SyncLook = {
  touch: true,
  text,
  said: deviceWording,
  // Worked out at each call. Whatever isn't a phone counts as a tablet, and the same word serves
  // as icon name and text key.
  device() {
    const form = formFactor() === 'phone' ? 'phone' : 'tablet'
    const noun = touchText(form)
    return { icon: form, start: touchText('start', { noun }), startHow: touchText('startHow', { noun }) }
  },
  Field: CodeInputField,
  Actions: ActionBar,
  PairOffer,
}

/**
 * A field with a `kind` is named by its section's heading, with the label standing in for a
 * missing title. One without shows the label in its row.
 */
export function CodeInputField({ title, note, ...input }: FieldProps & { readonly title?: string }) {
  // Never set back, so the note stays while the field does.
  const [sawHangul, setSawHangul] = useState(false)
  const { id, kind, label } = input
  // Joins the ids of both descriptions: "hint" on a field "code" becomes "hint code-ko". With
  // neither, undefined leaves the attribute out.
  const describedBy = [input.describedBy, sawHangul && `${id}-ko`].filter(Boolean).join(' ') || undefined
  return (
    <Section title={kind && (title ?? label)} footer={note}>
      <Row>
        {!kind && <label htmlFor={id}>{label}</label>}
        <CodeInput {...input} className="qm-field" describedBy={describedBy} onHangul={() => setSawHangul(true)} />
      </Row>
      {sawHangul && (
        <Row>
          <p id={`${id}-ko`} className="sy-note">
            {touchText('hangulKeys')}
          </p>
        </Row>
      )}
    </Section>
  )
}

const variants = { primary: 'filled', danger: 'dangerText', back: 'text', close: 'text' } as const

export function ActionBar({ actions }: { readonly actions: readonly StepAction[] }) {
  // Closing belongs to the sheet's bar. The rest is turned round, so [back, primary] is drawn with
  // the primary one first.
  const shown = actions.filter(({ role }) => role !== 'close').toReversed()
  // A step whose single action is "close" gets no empty bar.
  if (shown.length === 0) return null
  return (
    <div className="sy-bar">
      {shown.map(({ label, role = 'back', icon, busy = false, disabled = false, onClick }, at) => (
        <Button
          key={at}
          variant={variants[role]}
          busy={busy}
          disabled={disabled}
          {...(icon && { icon })}
          onClick={onClick}
        >
          {label}
        </Button>
      ))}
    </div>
  )
}

/**
 * The offer, countdown and steps arrive ready drawn; only the choice between QR and code is made
 * here, and the flow holds its value.
 */
function PairOffer({ flow: { mode }, offer, countdown, steps, onMode }: PairOfferProps) {
  const options = (['qr', 'code'] as const).map((id) => ({
    id,
    title: text(`pair.${id}`),
    help: text(`pair.${id}Help`),
  }))
  return (
    <>
      <div>
        <Segmented label={text('pair.way')} options={options} value={mode} onChange={onMode} />
        <Footer>{touchText(`way.${mode}`)}</Footer>
      </div>
      {offer}
      {countdown}
      <Section title={touchText('onNewDevice')}>
        <Row>{steps}</Row>
      </Section>
    </>
  )
}
