// A small button in a row of the pane, in the look of the device.
import type { ReactNode } from 'react'
import { Button, KitButton } from '../../../../ui/controls/buttons.tsx'
import type { IconName } from '../../../../ui/icons/icon.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'

interface SmallButtonProps {
  children: ReactNode
  onClick: () => void
  /** Less weight than the button beside it. */
  plain?: boolean
  pressed?: boolean
  icon?: IconName
  disabled?: boolean
}

export function SmallButton({ plain = false, pressed, icon, disabled = false, ...rest }: SmallButtonProps) {
  const common = { small: true, disabled, ...(icon && { icon }), ...rest }
  return isTouchForm() ? (
    <Button variant={plain ? 'text' : 'quiet'} {...common} />
  ) : (
    <KitButton kind={plain ? 'plain' : 'normal'} {...common} {...(pressed !== undefined && { pressed })} />
  )
}
