// Over a skipped day that another device wrote on: its writing can be read but not changed.

import { FONT_STACKS } from '../../core/page/fonts.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/ink.ts'
import { translate } from '../../core/texts/translate.ts'

export function SkippedDayVeil({ interactive }: { interactive: boolean }) {
  const note = translate('생략한 날이에요. 다른 기기에서 적은 것이 있어 보여 드려요.')
  return (
    <div
      role="group"
      aria-label={note}
      onPointerDown={(event) => event.stopPropagation()}
      onContextMenu={(event) => event.preventDefault()}
      style={{
        position: 'absolute',
        inset: 0,
        zIndex: 20,
        display: 'grid',
        placeItems: 'center',
        background: hexWithAlpha(PAPER_INK.paper, 0.55),
      }}
    >
      {interactive && (
        <div
          style={{
            maxWidth: 560,
            padding: '34px 44px',
            borderRadius: 24,
            background: hexWithAlpha(PAPER_INK.paper, 0.96),
            boxShadow: '0 2px 6px rgba(60, 51, 87, 0.08), 0 18px 50px rgba(60, 51, 87, 0.14)',
            font: `500 26px/1.4 ${FONT_STACKS.ui}`,
            color: PAPER_INK.text,
            textAlign: 'center',
            wordBreak: 'keep-all',
            textWrap: 'balance',
          }}
        >
          {note}
        </div>
      )}
    </div>
  )
}
