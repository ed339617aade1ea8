// One of several choices as a card: a picture of what it does, and its name with a tick below.
import type { CSSProperties, ReactNode } from 'react'
import { hapticFeedback } from '../input/haptics.ts'
import { KitIcon } from '../icons/icon.tsx'
import { radioKeys, radioTabIndex } from '../input/radio-keys.ts'
import { kitColors } from '../look/colours.ts'
import { isTouchForm } from '../state/device.ts'
import './choice-card.css'

interface ChoiceCardsProps<Id> {
  readonly label: string
  readonly options: readonly Id[]
  readonly value: Id
  readonly onChange: (id: Id) => void
  readonly columns: number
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
  const chosen = options.indexOf(value)
  const colours = {
    '--cd-card': kitColors.card,
    '--cd-line': kitColors.cardLine,
    '--cd-hover': kitColors.cardLineHover,
    '--cd-ring': kitColors.ring,
  }
  return (
    <div
      className={`cd-cards ${isTouchForm() ? 'touch' : ''}`}
      role="radiogroup"
      aria-label={label}
      style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`, ...colours, ...style }}
      onKeyDown={(event) => {
        if (event.altKey || event.ctrlKey || event.metaKey) return
        // The choice may still be on its way through another window: the keys go on from the focus.
        const focused = [...event.currentTarget.children].indexOf(event.target as Element)
        radioKeys(event, focused < 0 ? chosen : focused, (index) => onChange(options[index]!))
      }}
    >
      {options.map((id, index) => {
        const { picture, name, detail, accent = kitColors.accent, help, spoken = name } = cardOf(id)
        return (
          <button
            key={id}
            type="button"
            role="radio"
            className="qm-ui cd-card"
            aria-checked={index === chosen}
            aria-label={spoken}
            tabIndex={radioTabIndex(index, chosen)}
            title={help}
            style={{ '--cd-accent': accent } as CSSProperties}
            onClick={() => {
              hapticFeedback.tick()
              onChange(id)
            }}
          >
            <span className="cd-picture" aria-hidden>
              {picture}
            </span>
            <span className="cd-words">
              <span>
                <b>{name}</b>
                {detail && <small>{detail}</small>}
              </span>
              <span className="cd-tick">{index === chosen && <KitIcon name="checkmark" size={11} />}</span>
            </span>
          </button>
        )
      })}
    </div>
  )
}
