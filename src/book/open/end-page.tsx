// The leaves of a book that are no pages of the planner: the insides of its covers, blank paper and the back cover.

import type { CSSProperties } from 'react'
import { coverFaceLayout } from '../../core/front/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK, paletteColour } from '../../core/page/colours.ts'
import { endPageCaption } from '../../core/page-plan/book-texts.ts'
import type { BookLeafRef } from '../../core/page-plan/leaves.ts'
import type { PageKind } from '../../core/records/types.ts'
import { Wordmark, wordmarkLength } from '../../paper/cover/cover-head.tsx'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import { PageFrame } from '../../paper/frame/page-frame.tsx'
import { PaperGrain } from '../../paper/frame/paper-sheet.tsx'
import { usePlannerStore } from '../../store/planner-store.ts'

/** Styles stand on the elements: a picture of the page takes no others along. */
export function EndPage({ kind, leaf, atEnd = true }: { kind: PageKind; leaf: BookLeafRef; atEnd?: boolean }) {
  const planner = usePlannerStore((state) => state.activeBook())
  // Without an active book the first palette colour is used, so the page can still be drawn.
  const { accent } = paletteColour(planner?.cover ?? 0)
  // All positions below are in the units of this layout, the one the cover face uses, so the band
  // and the wordmark here stay in line with those of the cover.
  const { W, H, band, wordmark, portrait } = coverFaceLayout(kind)
  const { type } = leaf
  // The caption goes by the leaf and the planner, not by the type checks below, so it can lie over
  // any of the backgrounds. With atEnd false it is left out whatever the leaf is.
  const caption = atEnd ? endPageCaption(leaf, planner) : null
  // Needed twice for the wordmark: to draw it, and to measure its length for centring.
  const size = type === 'backCover' ? 31.5 : 24
  // Takes the font size for a portrait page first, then the one for a landscape page: line(0, 52,
  // 44) gives 52 upright and 44 across.
  const line = (marginTop: number, upright: number, across: number): CSSProperties => ({
    marginTop,
    fontSize: portrait ? upright : across,
  })
  // The band is mirrored for the back cover: with W = 1000, a band at x = 50 and 80 wide moves to
  // 870. The wordmark is placed by its right end, so a length of 200 puts that end at 600 and
  // centres it between 400 and 600. Blank paper shows the same mark fainter, and the insides of
  // the covers get a thin tint of the accent instead.
  return (
    <PageFrame kind={kind}>
      {(type === 'insideCover' || type === 'insideBack') && (
        <div style={{ position: 'absolute', inset: 0, background: hexWithAlpha(accent, 0.08) }}>
          <PaperGrain opacity={0.35} />
        </div>
      )}
      {type === 'backCover' && (
        <div style={{ ...rectStyle({ ...band, x: W - band.x - band.width }), background: accent }}>
          <PaperGrain opacity={0.55} />
        </div>
      )}
      {(type === 'blank' || type === 'backCover') && (
        <svg width={W} height={H} style={{ position: 'absolute', inset: 0, opacity: type === 'blank' ? 0.55 : 1 }}>
          <Wordmark right={(W + wordmarkLength(size)) / 2} baseline={wordmark.y} size={size} />
        </svg>
      )}
      {caption && (
        <div
          data-book-end=""
          style={{
            position: 'absolute',
            left: 0.14 * W,
            right: 0.14 * W,
            top: (portrait ? 0.36 : 0.3) * H,
            color: PAPER_INK.soft,
            fontFamily: FONT_STACKS.ui,
            textAlign: 'center',
            wordBreak: 'keep-all',
            overflowWrap: 'anywhere',
          }}
        >
          <div style={{ ...line(0, 52, 44), color: PAPER_INK.print, fontWeight: 600, lineHeight: 1.3 }}>
            {caption.title}
          </div>
          <div style={{ ...line(28, 38, 32), color: PAPER_INK.text, fontWeight: 500 }}>{caption.name}</div>
          <div style={line(10, 34, 28)}>{caption.period}</div>
          <div
            style={{
              width: 120,
              height: 3,
              margin: '40px auto',
              borderRadius: 2,
              background: hexWithAlpha(accent, 0.5),
            }}
          />
          <div style={{ ...line(0, 32, 28), lineHeight: 1.45 }}>{caption.next}</div>
        </div>
      )}
    </PageFrame>
  )
}
