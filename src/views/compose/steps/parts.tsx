// Small pieces that several steps share.
import type { ReactNode } from 'react'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { comesWithEnd, INSERT_PLACES } from '../../../core/inserts/places.ts'
import { weekdayShort, wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { useHasEnd, useWizard } from '../wizard/context.ts'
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

/** Says of pages that were chosen why they would not be in the book. */
export function PagesWithoutEnd() {
  const hasEnd = useHasEnd()
  const needsEnd = useWizard(({ plan }) => plan.inserts.some(({ place }) => comesWithEnd(INSERT_PLACES[place])))
  return (
    needsEnd &&
    !hasEnd && (
      <p className="wz-note wz-no-end" role="status">
        {wizardText('comesWithEnd')}
      </p>
    )
  )
}

export const WeekdayName = ({ weekday }: { weekday: number }) => (
  <b className="wz-weekday" data-weekday={weekday}>
    {weekdayShort(weekday)}
  </b>
)
