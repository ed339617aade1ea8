// A pad on the board: a small sheet in its colours that grows with its words.
import type { ComponentProps, CSSProperties, MouseEvent, ReactNode } from 'react'
import { padLookColors } from '../../core/art/look-facts.ts'
import type { BoardEntry } from '../../core/pads/desk/lists.ts'
import { dayOfPlace } from '../../core/pads/paper-page.ts'
import { PAD_LIMITS } from '../../core/pads/records.ts'
import { padText } from '../../core/pads/texts.ts'
import { monthDaySlash } from '../../core/texts/dates.ts'
import { padPatternBackground } from '../../paper/pads/art/pattern-background.ts'
import { useHand } from '../../paper/text/use-hand-font.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { TextArea } from '../../ui/controls/text-area.tsx'
import { beginNext } from '../../ui/state/editing.ts'

/**
 * Line height in pixels, and also both sizes given to the paper's pattern, so that pattern and
 * lines of writing keep the same step.
 */
const LINE = 22
/**
 * Letter size in pixels before the hand's scale. At a scale of 1.2 the letters get 20.4px, while
 * the line stays at 22px.
 */
const LETTERS = 17

interface MemoBoardCardProps extends ComponentProps<typeof TextArea> {
  readonly look: string | null
  readonly onGlue?: ReactNode
}

/**
 * The look gives the card its colours, className goes to the card, and the rest, a ref included,
 * goes to the text area. The order of the props counts: a caller can replace spellCheck and the
 * limit, but not the style, which comes after the spread.
 */
export function MemoBoardCard({ look, onGlue, className = '', ...field }: MemoBoardCardProps) {
  const { bg, glue, pattern, unknown } = padLookColors(look)
  const hand = useHand()
  return (
    <div
      className={`db-card ${unknown ? 'unknown' : ''} ${className}`}
      style={{ '--paper': bg, '--glue': glue } as CSSProperties}
      onMouseDown={writeOnPaper}
    >
      <div className="db-glue">{onGlue}</div>
      <TextArea
        data-limit={PAD_LIMITS.textScalars}
        spellCheck={false}
        {...field}
        style={{
          font: `${LETTERS * hand.scale}px/${LINE}px ${hand.stack}`,
          background: padPatternBackground(pattern, LINE, LINE) ?? 'none',
        }}
      />
    </div>
  )
}

/** All of the paper can be written on, also around the field. */
function writeOnPaper(press: MouseEvent<HTMLElement>): void {
  // Presses in the text keep their normal effect, such as placing the caret, and buttons keep
  // their click.
  if (press.button !== 0 || (press.target as Element).closest('button, textarea')) return
  // It would take the keys from the field again.
  press.preventDefault()
  writeOn(press.currentTarget.querySelector('textarea')!)
}

/** Whoever comes to a pad goes on below its last words. */
export function writeOn(field: HTMLTextAreaElement): void {
  field.focus()
  beginNext(field)
}

/**
 * A pad whose place has no day counts as pinned: the button is then pressed, has the filled icon
 * and takes the other label.
 */
export function PinButton({ pad, onPress }: { readonly pad: BoardEntry; readonly onPress: () => void }) {
  const day = dayOfPlace(pad.at)
  const label = day ? padText('pin.a11y.day', { md: monthDaySlash(day) }) : padText('pin.a11y.pinned')
  return (
    <button type="button" className="db-pin" aria-pressed={!day} aria-label={label} title={label} onClick={onPress}>
      <KitIcon name={day ? 'pin' : 'pinFill'} size={15} />
    </button>
  )
}
