// Buttons: the flat ones of the desktop windows and the rounder ones of the touch forms.
import type { CSSProperties, MouseEventHandler, ReactNode, Ref } from 'react'
import { Icon, type IconName, type IconWeight, KitIcon, Spinner } from '../icons/icon.tsx'
import { besideText } from '../input/press.ts'
import './buttons.css'

type Click = MouseEventHandler<HTMLButtonElement>

interface ButtonProps {
  variant?: 'text' | 'tonal' | 'filled' | 'dangerText' | 'quiet'
  children: ReactNode
  onClick: Click
  disabled?: boolean
  small?: boolean
  icon?: IconName
  /** Shows that the action is running; the button can't be pressed meanwhile. */
  busy?: boolean
  title?: string
  style?: CSSProperties
  autoFocus?: boolean
}

/** The button of the touch forms, and of sheets in both forms. */
export function Button({ variant = 'text', small, icon, busy, disabled, children, ...rest }: ButtonProps) {
  return (
    <button
      type="button"
      className={`qm-ui qm-btn ${variant} ${small ? 'small' : ''}`}
      disabled={disabled || busy}
      aria-busy={busy || undefined}
      {...rest}
    >
      {busy ? <Spinner size={16} /> : icon && <Icon name={icon} font={small ? 14 : 16} weight="semibold" />}
      {children}
    </button>
  )
}

export type KitButtonKind = 'normal' | 'primary' | 'plain' | 'danger' | 'icon'

interface KitButtonProps {
  kind?: KitButtonKind
  small?: boolean
  icon?: IconName
  children?: ReactNode
  /** Tooltip; also the name of a button that shows an icon alone. */
  title?: string
  disabled?: boolean
  autoFocus?: boolean
  pressed?: boolean
  onClick?: Click
  style?: CSSProperties
  ref?: Ref<HTMLButtonElement>
}

/** The flat button of the desktop windows. */
export function KitButton({ kind = 'normal', small, icon, children, title, pressed, ...rest }: KitButtonProps) {
  const bare = children === undefined || children === null
  return (
    <button
      type="button"
      className={`qm-ui kit-btn ${kind} ${small ? 'small' : ''} ${bare ? 'bare' : ''}`}
      title={title}
      aria-label={bare ? title : undefined}
      aria-pressed={pressed}
      {...rest}
    >
      {icon && <KitIcon name={icon} size={small ? 13 : 15} />}
      {children}
    </button>
  )
}

interface GlassButtonProps {
  children: ReactNode
  onClick: Click
  /** The action that the sheet is there for. */
  strong?: boolean
  disabled?: boolean
  label?: string
}

/** A text or icon button in the bar of a sheet. */
export function GlassButton({ children, strong, label, ...rest }: GlassButtonProps) {
  return (
    <button type="button" className={`qm-ui qm-glass ${strong ? 'strong' : ''}`} aria-label={label} {...rest}>
      {children}
    </button>
  )
}

interface OptionProps {
  title: string
  on: boolean
  onClick: Click
  help?: string | undefined
  disabled?: boolean
}

/** One of several choices that stand in a row as pills. */
export const OptionButton = (props: OptionProps) => <Option {...props} look="qm-option" />
export const FlatOptionButton = (props: OptionProps) => <Option {...props} look="kit-option" />

function Option({ title, on, help, look, ...rest }: OptionProps & { look: string }) {
  return (
    <button type="button" className={`qm-ui ${look} ${on ? 'on' : ''}`} aria-pressed={on} title={help} {...rest}>
      {title}
    </button>
  )
}

interface TouchIconButtonProps {
  name: IconName
  size: number
  weight?: IconWeight
  label: string
  disabled?: boolean
  /** Leaves the focus to the field that is being written. */
  keep?: boolean
  className?: string
  onClick: () => void
  children?: ReactNode
}

export function TouchIconButton(props: TouchIconButtonProps) {
  const { name, size, weight = 'medium', label, disabled, keep, className = '', onClick, children } = props
  return (
    <button
      type="button"
      className={`qm-ui ph-ib ph-press ${className}`}
      aria-label={label}
      disabled={disabled}
      {...(keep ? besideText(onClick) : { onClick: () => onClick() })}
    >
      <Icon name={name} font={size} weight={weight} />
      {children}
    </button>
  )
}
