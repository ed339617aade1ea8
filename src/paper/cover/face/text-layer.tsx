// A text box of a free cover on its card.
import { memo } from 'react'
import type { TextLayer } from '../../../core/cover/layer-records.ts'
import { COLUMN_PITCH } from '../../../core/cover/title-layout.ts'
import { hexWithAlpha, PAPER_INK, paletteColour } from '../../../core/page/colours.ts'
import { rectStyle } from '../../frame/page-drawing.tsx'
import { textTape } from '../tape.ts'
import { WashiStrip } from '../washi-strip.tsx'
import {
  boxPlacement,
  haloOf,
  isLightInk,
  type LayerProps,
  useIsWritten,
  useShownLayer,
  VerticalGlyphs,
} from './layer-parts.tsx'
import { fontStyle, padTextCardLayout } from './lettering.ts'

/**
 * The stored layer first becomes the one to show, then a layout, and then elements placed relative
 * to the layout's box. The card comes before the words in the markup, so the words are painted
 * over it.
 */
export const CoverTextLayer = memo(function CoverTextLayer({ stored, level, look }: LayerProps<TextLayer>) {
  const layer = useShownLayer(stored, look.editing)
  // Card and words both disappear while this holds. Hooks must stay above this return, or their
  // number would differ between renders.
  if (useIsWritten(layer.id, look.editing)) return null
  const { id, fs, col, card } = layer
  const layout = padTextCardLayout(layer, look.hand)
  const { box, cardRect, font, padX, padY, pitch, lines, vertical } = layout
  const { accent, tint } = paletteColour(look.concept)
  // Light ink gets a dark halo and other ink one of paper colour, both growing with the letters.
  // It is used only without a card, where nothing else parts the words from the background.
  const halo = isLightInk(col)
    ? haloOf(hexWithAlpha(PAPER_INK.text, 0.35), 0.22 * fs)
    : haloOf(PAPER_INK.paper, 0.24 * fs, 0.08 * fs)
  // The ring is an inset shadow, so it takes no room from the card. Its width follows the letters
  // but stops at 1.2 pixels: a size of 40 would give 1 and gets 1.2, while 100 gives 2.5.
  const ring = `inset 0 0 0 ${Math.max(1.2, 0.025 * fs)}px ${hexWithAlpha(accent, 0.45)}`
  // The leading comma joins this to the ring in one shadow list. Without grain the empty string
  // leaves the ring alone.
  const shadow = look.grain ? `, 0 ${0.05 * fs}px ${0.14 * fs}px rgba(40, 34, 28, 0.16)` : ''
  return (
    <div
      data-cover-layer="text"
      data-layer-id={id}
      data-card={card}
      data-cover-font={font}
      style={{
        ...boxPlacement(box, level),
        ...fontStyle(font, fs),
        color: `#${col}`,
        textShadow: card === 'none' ? halo : undefined,
      }}
    >
      {card === 'label' && (
        <div
          style={{
            ...rectStyle(cardRect),
            borderRadius: 0.18 * fs,
            background: PAPER_INK.paper,
            boxShadow: ring + shadow,
          }}
        />
      )}
      {card === 'tape' && <WashiStrip rect={cardRect} tape={textTape(accent, fs)} grain={look.grain} />}
      {card === 'mark' &&
        markBars(layout).map((bar, at) => (
          <div
            key={at}
            style={{ ...rectStyle(bar), borderRadius: 0.08 * pitch, background: hexWithAlpha(tint, 0.85) }}
          />
        ))}
      {lines.map(({ text, x, y }, at) => (
        <div key={at} style={{ position: 'absolute', left: x, top: y, lineHeight: `${pitch}px`, whiteSpace: 'pre' }}>
          {text}
        </div>
      ))}
      {vertical && <VerticalGlyphs grid={vertical} at={{ x: padX, y: padY }} font={font} />}
    </div>
  )
})

/** The strokes of a highlighter behind each line or column. */
export function markBars({ lines, vertical, pitch, padX, padY }: ReturnType<typeof padTextCardLayout>) {
  // Empty lines get no bar, and the others keep their own places. With a pitch of 50, a line at x
  // 10, y 0 and 200 wide gets a bar at x 6, y 25, 208 wide and 18 high: it sticks out a little at
  // both ends and lies behind the lower half.
  if (!vertical)
    return lines
      .filter(({ text }) => text)
      .map(({ x, y, width }) => ({
        x: x - 0.08 * pitch,
        y: y + 0.5 * pitch,
        width: width + 0.16 * pitch,
        height: 0.36 * pitch,
      }))
  const { columns, cell, w } = vertical
  // Columns run from right to left, so each further one moves the bar left by a column's pitch.
  // With padX 10, w 100 and a cell of 20, the first bar starts at x 100 and is 7.6 wide; three
  // cells make it 60 high.
  return columns.map(({ length }, at) => ({
    x: padX + w - cell / 2 - at * COLUMN_PITCH * cell,
    y: padY,
    width: 0.38 * cell,
    height: length * cell,
  }))
}
