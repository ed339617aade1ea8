// A small button in a row of settings, in the look of the device.
import type { ReactNode } from 'react'
import type { IconName } from '../icons/icon.tsx'
import { isTouchForm } from '../state/device.ts'
import { Button, KitButton } from './buttons.tsx'

interface SmallButtonProps {
  children: ReactNode
  onClick: () => void
  /** Less weight than the button beside it. */
  plain?: boolean
  /** More weight: what the row is there for, or what destroys something. */
  tone?: 'primary' | 'danger'
  pressed?: boolean
  icon?: IconName
  title?: string | undefined
  'aria-label'?: string
  disabled?: boolean
}

const variants = { primary: 'filled', danger: 'dangerText' } as const

export function SmallButton({ plain = false, tone, pressed, icon, disabled = false, ...rest }: SmallButtonProps) {
  const common = { small: true, disabled, ...(icon && { icon }), ...rest }
  return isTouchForm() ? (
    <Button variant={tone ? variants[tone] : plain ? 'text' : 'quiet'} {...common} />
  ) : (
    <KitButton kind={tone ?? (plain ? 'plain' : 'normal')} {...common} {...(pressed !== undefined && { pressed })} />
  )
}
