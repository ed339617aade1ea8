// What the pages of the welcome have in common.
import type { CSSProperties } from 'react'
import {
  FIRST_RUN_STEP_INFO,
  type FirstRunShelf,
  type FirstRunState,
  type FirstRunStep,
} from '../../../core/first-run/steps.ts'
import { welcomeText as text } from '../../../core/first-run/texts.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import type { WelcomeActions } from '../session.ts'
import { fittedHandStyle, LineIcon, Marked } from '../kit/lettering.tsx'

/**
 * Gives the pages of the welcome their common props and the small pieces they share: a fitted
 * headline, a handwritten note and the link for joining by sync. State, shelf and time come in
 * from outside, and a page answers through `actions`, so the pieces here hold no state of their
 * own.
 */
export interface PageProps {
  readonly state: FirstRunState
  readonly shelf: FirstRunShelf
  readonly actions: WelcomeActions
  /** Its drawing moves. */
  readonly active: boolean
  /**
   * Milliseconds since the epoch, as `new Date(now)` on the planner page needs. It is handed in,
   * so today's date and the test for a wait that ran out use the same moment.
   */
  readonly now: number
}

export const HandHeadline = ({
  words,
  step,
  size = 36,
  room = 360,
}: {
  words: string
  step: FirstRunStep
  size?: number
  room?: number
}) => (
  <h1 className="ob-headline">
    <Marked text={words} tint={FIRST_RUN_STEP_INFO[step].tint} style={fittedHandStyle(words, size, room)} />
  </h1>
)

/**
 * `style` is spread after the fitted style, so a caller's values win where both set the same
 * property.
 */
export const HandNote = ({ words, style }: { words: string; style?: CSSProperties }) => (
  <p className="ob-note" style={{ ...fittedHandStyle(words, 18, 360), ...style }}>
    <LineIcon name="turnDownRight" size={11} weight={2.2} />
    {words}
  </p>
)

/**
 * `stacked` adds the small question above the link and changes the link's own words with it; the
 * help in the tooltip stays the same.
 */
export const SyncJoinLink = ({ onClick, stacked = false }: { onClick: () => void; stacked?: boolean }) => (
  <button
    type="button"
    className={`qm-ui ob-join ${stacked ? 'ob-join-stacked' : ''}`}
    title={text('join.help')}
    onClick={onClick}
  >
    {stacked && <small>{text('join.ask')}</small>}
    <span>
      <u>{text(stacked ? 'join.go' : 'join.inline')}</u>
      <KitIcon name="arrowRight" size={11} />
    </span>
  </button>
)
