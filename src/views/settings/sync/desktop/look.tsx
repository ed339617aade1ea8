// The blocks of a step in the settings window.
import { useEffect, useRef } from 'react'
import { paneText } from '../../../../core/sync/pane/texts.ts'
import { FlatOptionButton, KitButton } from '../../../../ui/controls/buttons.tsx'
import { CodeInput } from '../code-input.tsx'
import type { FieldProps, PairOfferProps, StepAction, SyncLook } from '../look.ts'

/**
 * Draws the desktop parts that sync steps are built from: a labelled field, a row of buttons and
 * the offer for pairing. They are bundled in one SyncLook object, and the field and the button row
 * are also exported for direct use. A row turns each StepAction into a StepButton, which works out
 * its own look, disabled state and focus.
 */
export const desktopLook: SyncLook = {
  touch: false,
  text: paneText,
  // Messages go through said before they are shown; on the desktop they come out unchanged.
  said: (text) => text,
  device: () => ({ icon: 'laptop', start: paneText('create.title'), startHow: paneText('off.startHow') }),
  Field: SyncCodeField,
  Actions: SyncButtonRow,
  PairOffer,
}

export function SyncCodeField({ note, width, ...input }: FieldProps) {
  return (
    <div className="sy-field">
      <label htmlFor={input.id}>{input.label}</label>
      <div style={{ maxWidth: width }}>
        <CodeInput {...input} className="kit-field" />
      </div>
      {note && <p className="sy-note">{note}</p>}
    </div>
  )
}

export function SyncButtonRow({ actions }: { readonly actions: readonly StepAction[] }) {
  return (
    // An Enter that is still held from the step before must not press on.
    <div className="sy-actions" onKeyDown={(event) => event.repeat && event.key === 'Enter' && event.preventDefault()}>
      {actions.map((action, at) => (
        <StepButton key={at} {...action} />
      ))}
    </div>
  )
}

/**
 * A busy action is disabled even if its caller leaves disabled unset.
 */
function StepButton({ label, role, icon, onClick, disabled = false, busy = false, focused }: StepAction) {
  const button = useRef<HTMLButtonElement>(null)
  const off = disabled || busy
  // A disabled button can't take the focus. With off among the dependencies, a button that was
  // busy when focused was set gets the focus as soon as it is enabled.
  useEffect(() => {
    // The head of a long step stays in view.
    if (focused && !off) button.current?.focus({ preventScroll: true })
  }, [focused, off])
  return (
    <KitButton
      ref={button}
      kind={role === 'primary' ? 'primary' : role === 'back' ? 'plain' : 'normal'}
      disabled={off}
      style={role === 'back' ? { marginRight: 'auto' } : {}}
      {...(icon && { icon })}
      onClick={onClick}
    >
      {label}
    </KitButton>
  )
}

function PairOffer({ flow, offer, countdown, steps, onMode }: PairOfferProps) {
  // Without a QR text the class "beside" is left out. Each mode also picks its own texts: "qr"
  // reads pair.qr and pair.qrHelp.
  return (
    <div className={`sy-offer ${flow.qrText ? 'beside' : ''}`}>
      <div className="sy-buttons" role="group" aria-label={paneText('pair.way')}>
        {(['qr', 'code'] as const).map((mode) => (
          <FlatOptionButton
            key={mode}
            title={paneText(`pair.${mode}`)}
            help={paneText(`pair.${mode}Help`)}
            on={mode === flow.mode}
            onClick={() => onMode(mode)}
          />
        ))}
      </div>
      {offer}
      {steps}
      {countdown}
    </div>
  )
}
