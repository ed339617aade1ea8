// Controls of the repeat editors that the touch forms show in another way than the desktop.
import type { ReactNode } from 'react'
import { KitCheck } from '../../ui/adaptive.tsx'
import { Button, KitButton } from '../../ui/controls/buttons.tsx'
import { isTouchForm } from '../../ui/state/device.ts'

/** A finger sees no tooltip, so there the help is written out. */
export const Help = ({ children }: { children: ReactNode }) => isTouchForm() && <p className="rp-note">{children}</p>

interface ExplainedCheckProps {
  readonly on: boolean
  readonly label: string
  readonly help: string
  readonly disabled?: boolean
  readonly onChange: (on: boolean) => void
}

export function ExplainedCheck({ help, ...check }: ExplainedCheckProps) {
  return (
    <div className="rp-check">
      <KitCheck {...check} title={help} />
      <Help>{help}</Help>
    </div>
  )
}

interface AnswerButtonProps {
  readonly kind?: 'normal' | 'primary'
  readonly disabled?: boolean
  readonly autoFocus?: boolean
  readonly title?: string
  readonly onClick: () => void
  readonly children: ReactNode
}

export function AnswerButton({ kind = 'normal', ...button }: AnswerButtonProps) {
  if (!isTouchForm()) return <KitButton kind={kind} {...button} />
  return <Button variant={kind === 'primary' ? 'filled' : 'tonal'} {...button} />
}
