// One of several choices as a card: a picture of what it does, and its name with a tick below.
import type { CSSProperties, ReactNode } from 'react'
import { hapticFeedback } from '../input/haptics.ts'
import { KitIcon } from '../icons/icon.tsx'
import { kitColors } from '../look/colours.ts'
import { isTouchForm } from '../state/device.ts'
import { Radios } from './radios.tsx'
import './choice-card.css'

interface ChoiceCardsProps<Id> {
  readonly label: string
  readonly options: readonly Id[]
  readonly value: Id
  readonly onChange: (id: Id) => void
  readonly columns: number
  /**
   * Called once for the button's attributes and again for its content, so it must give the same
   * card for the same id both times.
   */
  readonly cardOf: (id: Id) => ChoiceCard
  readonly style?: CSSProperties
}

export interface ChoiceCard {
  readonly picture: ReactNode
  readonly name: string
  readonly detail?: string
  /** Of its border and tick while it is chosen. */
  readonly accent?: string
  /** Tooltip. */
  readonly help?: string
  /** For a screen reader, where the name alone says too little. */
  readonly spoken?: string
}

export function ChoiceCards<Id extends string | number>(props: ChoiceCardsProps<Id>) {
  const { label, options, value, onChange, columns, cardOf, style } = props
  // Custom properties set on the group, for its cards to inherit.
  const colours = {
    '--cd-card': kitColors.card,
    '--cd-line': kitColors.cardLine,
    '--cd-hover': kitColors.cardLineHover,
    '--cd-ring': kitColors.ring,
  }
  // With `columns` 3 the grid is `repeat(3, minmax(0, 1fr))`: the zero minimum keeps the columns
  // equal even where a long name would widen one. The caller's `style` is spread last and so wins
  // over both the columns and the colours.
  return (
    <Radios
      className={`cd-cards ${isTouchForm() ? 'touch' : ''}`}
      label={label}
      style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`, ...colours, ...style }}
      options={options}
      value={value}
      onPick={(id, how) => {
        // Only a press gives the tick; a choice made in another way still reaches `onChange`, but
        // without it.
        if (how === 'press') hapticFeedback.tick()
        onChange(id)
      }}
      buttonOf={(id) => {
        // The `aria-label` takes the place of the card's content for a screen reader, so `detail`
        // is heard only if `spoken` contains it.
        const { name, accent = kitColors.accent, help, spoken = name } = cardOf(id)
        const style = { '--cd-accent': accent } as CSSProperties
        return { className: 'qm-ui cd-card', 'aria-label': spoken, title: help, style }
      }}
      draw={(id) => {
        // The tick is matched with `===`: a `value` of "1" would not mark the option 1.
        const { picture, name, detail } = cardOf(id)
        return (
          <>
            <span className="cd-picture" aria-hidden>
              {picture}
            </span>
            <span className="cd-words">
              <span>
                <b>{name}</b>
                {detail && <small>{detail}</small>}
              </span>
              <span className="cd-tick">{id === value && <KitIcon name="checkmark" size={11} />}</span>
            </span>
          </>
        )
      }}
    />
  )
}
