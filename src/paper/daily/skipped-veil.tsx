// Over a skipped day on which something is written: it can be read but not changed until the day is restored.

import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { formFactor, isTouchForm } from '../../ui/state/device.ts'
import { usePaperColour, usePaperView } from '../frame/page-context.ts'
import { useVeiled } from './veiled.ts'
import './daily.css'

const buttonHeight = 52

export function SkippedDayLayer({ day }: { day: DayKey }) {
  const veiled = useVeiled(day)
  return veiled && <SkippedDayVeil day={day} />
}

function SkippedDayVeil({ day }: { day: DayKey }) {
  const { mode, scale } = usePaperView()
  const paper = usePaperColour()
  const note = translate('생략한 날이에요. 적은 것이 있어 보여 드려요.')
  // The card grows on small pages, so that it can still be read and pressed.
  const grown = Math.max(1, (isTouchForm() ? 48 : 26) / buttonHeight / Math.max(0.05, scale))
  const grownText = Math.min(grown, 1.6)
  return (
    <div
      role="group"
      aria-label={note}
      className="dp-veil"
      onPointerDown={(event) => event.stopPropagation()}
      onClick={(event) => event.stopPropagation()}
      onContextMenu={(event) => event.preventDefault()}
      style={{ background: hexWithAlpha(paper, 0.55) }}
    >
      {mode === 'live' && (
        <div
          className="dp-veil-card"
          style={{
            maxWidth: 560 * grownText,
            background: hexWithAlpha(PAPER_INK.paper, 0.96),
            font: `500 ${26 * grownText}px/1.4 ${FONT_STACKS.ui}`,
            color: PAPER_INK.text,
          }}
        >
          {note}
          <button
            type="button"
            className="qm-ui"
            // The phone has its button on a card of its own, where a thumb reaches it at any zoom.
            hidden={formFactor() === 'phone'}
            style={{ height: buttonHeight * grown, fontSize: 24 * grownText, background: PAPER_INK.plum }}
            onClick={() => void import('../tools/page-work.ts').then((work) => work.restoreDayWithJournal(day))}
          >
            {translate('이 날 되살리기')}
          </button>
        </div>
      )}
    </div>
  )
}
