// The paper note in which a step of the touch tour explains itself.
import { useEffect, useRef } from 'react'
import { insetRect, type Rect, rectBottom } from '../../../core/base/rect.ts'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { phoneTopBarRect } from '../../../core/touch/phone-bars.ts'
import { placeGuideBubble } from '../../../core/tours/touch/place.ts'
import {
  GUIDE_SECTION_TINTS,
  type GuideTourStep,
  isTurnStep,
  stepHasPractice,
} from '../../../core/tours/touch/steps.ts'
import { guideText as text } from '../../../core/tours/touch/texts.ts'
import { usePhoneScreen } from '../../../devices/phone/screen.ts'
import { Icon, SettingsTile } from '../../../ui/icons/icon.tsx'
import { hostFontScale } from '../../../ui/look/fonts.ts'
import { keyboardTopOf, useDevice, useDeviceKind } from '../../../ui/state/device.ts'
import { handTextStyle, Marked, SectionLabel } from '../../onboarding/kit/lettering.tsx'
import { paneTitleOf, TOUCH_PANE_ICONS } from '../../settings/touch-panes.ts'
import { SettingsPaneRegistry } from '../../settings/registry.ts'
import { BubblePaper, usePlacedBubble } from '../stage-parts.tsx'
import { turnForMe } from './practice.ts'
import { backGuideStep, nextGuideStep, openStepPane, skipGuideTour } from './run.ts'
import { useGuideTour } from './state.ts'

/**
 * The words are drawn twice. The copy in `tour-measure` is there from the first render, and
 * `usePlacedBubble` measures it at the widths that `placeGuideBubble` tries; the dialog is drawn
 * only once that has given a place. Both must get the same `step` and `compact`, or the measured
 * height would not fit the words shown.
 */
export function GuideBubble({ step, holes, screen }: { step: GuideTourStep; holes: readonly Rect[]; screen: Rect }) {
  const { done, wish } = useGuideTour((tour) => tour)
  const phone = usePhoneScreen()
  const tablet = useDeviceKind() !== 'phone'
  const keyboardTop = useDevice(keyboardTopOf)
  const { top, left, bottom, right } = phone.insets
  const typing = keyboardTop !== null
  // A bar whose top lies in the lower half of the phone takes nothing from above, so
  // `headerBottom` is then 0, as on a tablet. Otherwise it is the lower edge of the bar.
  const head = phoneTopBarRect(phone)
  // While a keyboard is up, the space under its top replaces the bottom inset: a screen 800 high
  // with the keyboard at 500 loses 300 below. The `Math.max` keeps that from going negative when
  // the keyboard's top lies beyond the screen's height.
  const input = {
    usable: insetRect(screen, top, left, typing ? Math.max(0, screen.height - keyboardTop) : bottom, right),
    holes,
    tablet,
    typing,
    headerBottom: tablet || head.y > phone.height / 2 ? 0 : rectBottom(head),
    largeText: hostFontScale() >= 1.3,
  }
  // The hook places again only when this string changes or a font has loaded, so what alters the
  // size or the place of the bubble has to be part of it. As text it compares `holes` by their
  // numbers, and a new array of equal rectangles measures nothing. `done` belongs to it because
  // the footer then swaps its dots for words.
  const [place, copy] = usePlacedBubble(JSON.stringify([input, step.body, done, hostFontScale()]), (heightAt) =>
    placeGuideBubble({ ...input, heightAt }),
  )
  const bubble = useRef<HTMLDivElement>(null)
  const isPlaced = place !== null
  // The effect hangs on the boolean and not on `place`, so a bubble that merely moves does not
  // pull the focus back to its title. A place and its dialog come in the same render, which is why
  // the ref is set by the time this runs. The title is sought inside `bubble`, since the hidden
  // copy has an `h2` too.
  useEffect(() => void (isPlaced && bubble.current!.querySelector('h2')!.focus({ preventScroll: true })), [isPlaced])
  // A step with practice is not modal, as the person has to reach the planner behind it. The
  // exception is a turn step with a screen reader, where a button within the bubble makes the
  // turn. `inert` keeps the measured copy, with its second set of buttons, from focus and from
  // being read out.
  return (
    <>
      {place && (
        <div
          ref={bubble}
          className={`tour-bubble mt-bubble ${place.docked ? 'docked' : ''}`}
          role="dialog"
          aria-modal={!stepHasPractice(step) || (wish.screenReader && isTurnStep(step))}
          aria-label={step.title}
          aria-description={step.body}
          data-tour-step={step.id}
          data-back-none
          style={{ width: place.width, height: place.height, translate: `${place.x}px ${place.y}px` }}
        >
          <BubblePaper {...place} />
          <div className="mt-scroll">
            <Content step={step} compact={typing} />
          </div>
        </div>
      )}
      <div ref={copy} className="tour-measure" inert>
        <Content step={step} compact={typing} />
      </div>
    </>
  )
}

/**
 * `fontSize` has to follow the spread to win over the size in `handTextStyle`. Only six tenths of
 * the size follow the font scale: a scale of 1.5 gives 0.4 + 0.9 = 1.3 times the size, and a scale
 * of 1 leaves it as it is.
 */
export const MarkedTitle = ({ words, tint, size }: { words: string; tint: string; size: number }) => (
  <Marked
    text={words}
    tint={tint}
    style={{
      ...handTextStyle(size),
      fontSize: `calc(${size * FONT_STACKS.handScale}px * (0.4 + 0.6 * var(--qm-font-scale, 1)))`,
    }}
  />
)

/** All that has room beside the keyboard. */
const firstSentence = (words: string): string => /^.+?[.!?](?=\s)/.exec(words)?.[0] ?? words

/**
 * `compact` leaves out the pane button and cuts the body to its first sentence: "Tap here. Then
 * write." becomes "Tap here.", while words with no stop before a space stay whole.
 */
function Content({ step, compact }: { step: GuideTourStep; compact: boolean }) {
  const { index, steps, done, wish } = useGuideTour((tour) => tour)
  // `index` counts from 0, so the third of nine steps reads "3 / 9". The visible count is hidden
  // from screen readers, as the label of the title already speaks it.
  const counted = `${index + 1} / ${steps.length}`
  // The button to go on is there whether or not `done` is set, so practice never holds anybody up.
  // The one to go back is missing at the first step.
  return (
    <div className="mt-content">
      <SectionLabel text={step.head} size="calc(9.5px * var(--qm-font-scale, 1))">
        <span aria-hidden>{counted}</span>
        <QuietButton className="mt-skip" title={text('skip')} onClick={skipGuideTour} />
      </SectionLabel>
      <h2 tabIndex={-1} aria-label={text('count', { n: index + 1, count: steps.length, title: step.title })}>
        <MarkedTitle words={step.title} tint={GUIDE_SECTION_TINTS[step.head]} size={22} />
      </h2>
      {compact ? <p className="compact">{firstSentence(step.body)}</p> : <p>{step.body}</p>}
      {step.opens && !compact && <OpenPaneButton pane={step.opens} />}
      <footer>
        {done ? (
          <b className="mt-done" role="status">
            <Icon name="checkmarkCircleFill" font={15} />
            {text(step.tries === 'write' ? 'wrote' : 'nice')}
          </b>
        ) : (
          <span className="mt-dots" role="img" aria-label={counted}>
            {steps.map(({ id }) => (
              <i key={id} className={id === step.id ? 'on' : undefined} />
            ))}
          </span>
        )}
        {index > 0 && <QuietButton title={text('back')} onClick={backGuideStep} />}
        {wish.screenReader && isTurnStep(step) && (
          <QuietButton className="mt-try" title={text('tryForMe')} onClick={turnForMe} />
        )}
        <InkButton title={text('next')} onClick={nextGuideStep} />
      </footer>
    </div>
  )
}

export const QuietButton = ({
  title,
  onClick,
  className = '',
}: {
  title: string
  onClick: () => void
  className?: string
}) => (
  <button type="button" className={`qm-ui paper-quiet mt-quiet ${className}`} onClick={onClick}>
    {title}
  </button>
)

export const InkButton = ({ title, onClick }: { title: string; onClick: () => void }) => (
  <button type="button" className="qm-ui paper-primary mt-ink" onClick={onClick}>
    {title}
  </button>
)

/**
 * `pane` has to have an entry in `TOUCH_PANE_ICONS`, or reading its icon throws while the bubble
 * renders. The registry is more lenient: a pane that it lacks hands an empty title to
 * `paneTitleOf`.
 */
function OpenPaneButton({ pane }: { pane: string }) {
  const { icon, tint } = TOUCH_PANE_ICONS[pane]!
  const title = paneTitleOf(pane, SettingsPaneRegistry.find(({ id }) => id === pane)?.title() ?? '')
  return (
    <button
      type="button"
      className="qm-ui paper-quiet mt-open"
      aria-label={`${text('open')}, ${title}`}
      title={text('openHint')}
      onClick={openStepPane}
    >
      <SettingsTile icon={icon} tint={tint} size={22} />
      {text('open')}
      <Icon name="chevronRight" font={10} weight="bold" style={{ opacity: 0.4 }} />
    </button>
  )
}
