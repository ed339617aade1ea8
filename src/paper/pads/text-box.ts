// The box that shows or edits the words of a pad, wherever the pad lies. The same style for both, so that no letter moves when
// writing begins.
import type { CSSProperties } from 'react'
import { PAD_INK } from '../../core/art/look-facts.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import type { HandFont } from '../../core/lettering/fonts.ts'
import { alignOf, alignWord } from '../../core/lettering/ruled-text.ts'
import type { PadSize } from '../../core/pads/geometry.ts'
import { fitFontSize, padTextRegion, scaleRegion, type TextSize } from '../../core/pads/text-region.ts'

export interface TextBoxOptions {
  /** Of the page that a memo box lies on. */
  readonly face?: string | undefined
  readonly tsz?: TextSize | undefined
  readonly al?: string | undefined
  readonly fold?: boolean | undefined
  readonly hand: HandFont
  /** A text that shrinks until its widest line fits. */
  readonly fit?: string | undefined
}

export function padTextBoxStyle(look: string | null, sz: PadSize, k: number, options: TextBoxOptions): CSSProperties {
  const { face, tsz, al, fold, hand, fit } = options
  const region = scaleRegion(padTextRegion(look, sz, face, tsz), k)
  return {
    position: 'absolute',
    left: region.left,
    top: region.top,
    width: region.width,
    height: (fold ? 1 : region.count) * region.pitch,
    color: PAD_INK,
    fontFamily: hand.stack,
    fontSize: handFontSize(fit === undefined ? region.fs : fitFontSize(fit, region, hand.id), hand),
    fontWeight: 400,
    letterSpacing: 0,
    lineHeight: `${region.pitch}px`,
    textAlign: alignWord(alignOf(al)),
    whiteSpace: fold || fit !== undefined ? 'pre' : 'pre-wrap',
    wordBreak: 'keep-all',
    overflowWrap: 'anywhere',
    overflow: 'hidden',
    boxSizing: 'border-box',
    margin: 0,
    padding: 0,
    border: 0,
  }
}
