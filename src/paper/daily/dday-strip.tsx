// The countdowns of a day, two at most.

import { type KeyboardEvent, memo, type SyntheticEvent } from 'react'
import { ddayLabel, ddayName } from '../../core/ddays/ddays.ts'
import { DailyPageGeometry as P, headerBoxInner } from '../../core/daily/layout.ts'
import type { DayKey, DDay } from '../../core/records/types.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { translate } from '../../core/texts/translate.ts'
import { BEGINS_WRITING } from '../../ui/input/press.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { openDDays } from '../ddays/open.ts'
import { usePaperView } from '../frame/page-context.ts'
import { handStyleOf, rectStyle, type DayColour } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'

/**
 * Lists the day's countdowns in the header box, each as a title with its count beside it, shrunk
 * until the pair fits the width. Font sizes follow first from the number of countdowns and then
 * from the length of each row. When interactive, the whole box acts as one button that opens the
 * D-day sheet for the day; otherwise it lets presses through.
 */
const box = headerBoxInner(P.ddayBox)
const gap = 14
/** Two devices may each have added two. More would cover the page. */
const MOST_SHOWN = 4

export interface DailyDDayStripProps {
  readonly day: DayKey
  readonly ddays: readonly DDay[]
  readonly colour: DayColour
  readonly interactive: boolean
}

export const DailyDDayStrip = memo(function DailyDDayStrip(props: DailyDDayStripProps) {
  const { day, colour, interactive } = props
  // Everything below works on this cut list, including the spoken label, so it names just the
  // countdowns that are drawn.
  const ddays = props.ddays.slice(0, MOST_SHOWN)
  // The "+ D-day" hint for an empty box is an invitation to press, so it appears in live mode
  // only.
  const still = usePaperView().mode !== 'live'
  const hand = useHand()
  // The box has room for two and a half.
  const part = Math.min(1, 2.6 / ddays.length)
  // Two rows keep the full 38 and 46, as 2.6 / 2 is capped at 1. Three rows get about 33 and 40,
  // four get 24.7 and 29.9. An empty list divides by zero, but the cap turns Infinity into 1.
  const [titleSize, countSize] = ddays.length > 1 ? [38 * part, 46 * part] : [48, 64]
  return (
    <div
      className="daily-dday"
      {...(interactive && asButton(day, ddays))}
      style={{
        ...rectStyle(box),
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        gap: ddays.length === 2 ? 2 : 0,
        ...(interactive ? { cursor: 'pointer' } : { pointerEvents: 'none' }),
      }}
    >
      {ddays.length === 0 && !still && <span style={handStyleOf(hand, 46 * hand.scale, PAPER_INK.faint)}>+ D-day</span>}
      {ddays.map((dday) => {
        const title = ddayName(dday)
        const count = ddayLabel(dday.date, day, dday.wd === true)
        const natural = TextFit.width(title, titleSize, hand.id) + gap + TextFit.width(count, countSize, hand.id)
        // With 400 units to fill, a row of 500 is drawn at 0.8. The gap was part of the measured
        // width, so it shrinks by the same factor. Below 0.5 the title is clipped instead.
        const scale = Math.max(0.5, Math.min(1, (box.width - 20) / natural))
        const drawn = hand.scale * scale
        return (
          <div key={dday.id} style={{ display: 'flex', alignItems: 'baseline', gap: gap * scale, maxWidth: '100%' }}>
            {/* A title that is too long even at half its size ends early, so that the count stays on the paper. */}
            <span
              style={{
                ...handStyleOf(hand, titleSize * drawn),
                minWidth: 0,
                overflowX: 'clip',
                textOverflow: 'ellipsis',
              }}
            >
              <CutWords text={title} />
            </span>
            <span style={{ ...handStyleOf(hand, countSize * drawn, colour.accent), flexShrink: 0 }}>{count}</span>
          </div>
        )
      })}
    </div>
  )
})

/**
 * Gives the props that turn the strip into a button. Click, context menu and keys share one
 * handler, so all of them open the same sheet.
 */
function asButton(day: DayKey, ddays: readonly DDay[]) {
  const touch = isTouchForm()
  const open = (event: SyntheticEvent) => {
    // Keeps the browser's own context menu away and stops Space from scrolling. The event also
    // goes no further up to handlers of the page.
    event.preventDefault()
    event.stopPropagation()
    // A touch form finds its own place for the sheet.
    openDDays(day, null, touch ? undefined : { rect: event.currentTarget.getBoundingClientRect() })
  }
  // An empty list joins to an empty string, which selects the label for an empty box below.
  const each = ddays.map((dday) => `${ddayName(dday)} ${ddayLabel(dday.date, day, dday.wd === true)}`).join(', ')
  return {
    role: 'button',
    tabIndex: touch ? 0 : undefined,
    title: translate('이 날의 D-day — 저장한 D-day 를 고르거나 새로 만들어 붙여요 (최대 2개)'),
    'aria-label': each
      ? translate('D-DAY: {each} — 눌러서 붙이거나 고쳐요', { each })
      : translate('D-DAY: 비어 있음 — 눌러서 D-day 를 붙여요'),
    ...(touch ? {} : BEGINS_WRITING),
    onClick: open,
    onContextMenu: open,
    // The strip is a div, which browsers do not click on Enter or Space as they do a real button.
    onKeyDown: (event: KeyboardEvent) => (event.key === 'Enter' || event.key === ' ') && open(event),
  }
}
