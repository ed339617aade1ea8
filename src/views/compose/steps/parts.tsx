// Small pieces that several steps share.
import type { ReactNode } from 'react'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { radioKeys, radioTabIndex } from '../../../ui/input/radio-keys.ts'
import { weekdayShort } from '../../../core/page-plan/wizard-texts.ts'
import './steps.css'

export const GAP = 14

/** Of each of so many columns. */
export const columnWidth = (width: number, columns: number, gap = GAP): number =>
  (width - gap * (columns - 1)) / columns

interface OptionCardProps {
  readonly name: string
  readonly hint: string
  readonly on: boolean
  readonly onPick: () => void
  /** Its picture. */
  readonly children: ReactNode
}

/** The button lies over the whole card and not around it, since a page may hold buttons of its own. */
export const OptionCard = ({ name, hint, on, onPick, children }: OptionCardProps) => (
  <div className={`wz-card ${on ? 'on' : ''}`}>
    {children}
    <button type="button" className="qm-ui wz-over" aria-pressed={on} onClick={onPick}>
      <b>{name}</b>
      <small>{hint}</small>
    </button>
    {on && (
      <span className="wz-tick">
        <KitIcon name="checkmark" size={12} />
      </span>
    )}
  </div>
)

interface RadiosProps<Id> {
  readonly label: string
  readonly className: string
  readonly options: readonly Id[]
  readonly value: Id
  readonly nameOf: (id: Id) => ReactNode
  readonly onPick: (id: Id) => void
}

export function Radios<Id extends string | number>({
  label,
  className,
  options,
  value,
  nameOf,
  onPick,
}: RadiosProps<Id>) {
  const chosen = options.indexOf(value)
  return (
    <div
      className={className}
      role="radiogroup"
      aria-label={label}
      onKeyDown={(event) => event.altKey || radioKeys(event, chosen, (index) => onPick(options[index]!))}
    >
      {options.map((id, index) => (
        <button
          key={id}
          type="button"
          className="qm-ui"
          role="radio"
          aria-checked={id === value}
          tabIndex={radioTabIndex(index, chosen)}
          onClick={() => onPick(id)}
        >
          {nameOf(id)}
        </button>
      ))}
    </div>
  )
}

export const WeekdayName = ({ weekday }: { weekday: number }) => (
  <b className="wz-weekday" data-weekday={weekday}>
    {weekdayShort(weekday)}
  </b>
)
