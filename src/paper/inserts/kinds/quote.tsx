// One saying in the middle of a page, between large quotation marks, and where it comes from.

import { INSERT_LIMITS } from '../../../core/inserts/kinds.ts'
import { insertKindName, insertText } from '../../../core/inserts/texts.ts'
import { QUOTE_MARK_SIZE, quoteMarkPath } from '../../../core/lettering/quote-marks.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import { TextFit } from '../../../core/lettering/text-fit.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { HandTextField } from '../../fields/hand-field.tsx'
import { rectStyle } from '../../frame/page-drawing.tsx'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { useHand } from '../../text/use-hand-font.ts'
import type { InsertProps } from '../shown-insert.ts'
import { saveInsertField, useInsertText } from '../writing.ts'
import { insertEditKey } from '../../../store/edit-keys.ts'
import { type InsertKindRow, regionOfField } from './kind.ts'

/**
 * The two rules that frame the saying, each at a height y and running from one x to another. They
 * are offset from each other: the upper starts further left, the lower ends further right. The
 * quotation marks and the source line take their places from these ends, so moving a rule takes
 * them along.
 */
const TOP = { y: 650, from: 191.55, to: 957.75 }
const BOTTOM = { y: 1290, from: 319.25, to: 1123.76 }
const MARK_GAP = 30
const HINT_SIZE = 50
const SOURCE = { baseline: 1360, size: 40, height: 60, narrowest: 120, widest: 560 }

export const quoteKind: InsertKindRow = {
  head: null,
  // The opening mark starts at the left end of the upper rule, 30 below it, at y 680. The closing
  // mark is also placed by its top left corner, so its own width and height are taken off to make
  // it end at the right end of the lower rule and 30 above it.
  lines(ruler) {
    for (const { y, from, to } of [TOP, BOTTOM]) ruler.across('hair', y, from, to, 2)
    const { width, height } = QUOTE_MARK_SIZE
    ruler.shape('dots', quoteMarkPath('open', TOP.from, TOP.y + MARK_GAP))
    ruler.shape('dots', quoteMarkPath('close', BOTTOM.to - width, BOTTOM.y - MARK_GAP - height))
  },
  Body: ({ page }) => (
    <>
      <Saying page={page} />
      <Source page={page} />
    </>
  ),
  spokenName: () => insertKindName('quote'),
}

function Saying({ page }: InsertProps) {
  const hand = useHand()
  useFontsVersion()
  const text = useInsertText(page, 'text')
  // The region's pitch serves as the height of the whole box, since the saying is one block here
  // and not a row of a list.
  const { fs, left, top, width, pitch: height } = regionOfField(page.form, 'text')
  // Fitted to a box 16 narrower and 6 lower than the field. The scale counts only while there is
  // text; an empty field takes HINT_SIZE, so that the hint keeps one size.
  const scale = TextFit.fitScale(text, fs, width - 16, height - 6, 99, 0.4, hand.id)
  return (
    <div
      title={page.live && !isTouchForm() ? insertText('quoteHelp') : undefined}
      style={rectStyle(rectXYWH(left, top, width, height))}
    >
      <HandTextField
        value={text}
        editKey={insertEditKey(page.pageId, 'text')}
        size={text ? fs * scale : HINT_SIZE}
        lines={14}
        max={INSERT_LIMITS.quoteText}
        align="center"
        placeholder={insertText('quoteHint')}
        readOnly={!page.live}
        onChange={(next) => saveInsertField(page, 'text', next)}
      />
    </div>
  )
}

function Source({ page }: InsertProps) {
  const hand = useHand()
  useFontsVersion()
  const by = useInsertText(page, 'by')
  const hint = insertText('quoteBy')
  const { baseline, size, height, narrowest, widest } = SOURCE
  // As wide as the name, or as the hint while no name is there, with 24 to spare. A measured 200
  // gives 224, while 50 is raised to 120 and 600 is held at 560.
  const width = Math.min(Math.max(TextFit.width(by || hint, size, hand.id) + 24, narrowest), widest)
  // The right edge stays at the end of the lower rule, so a longer name grows to the left. The top
  // is 1360 − 1.15 × 40 = 1314, which is 24 below that rule.
  return (
    <div style={rectStyle(rectXYWH(BOTTOM.to - width, baseline - 1.15 * size, width, height))}>
      <HandTextField
        value={by}
        editKey={insertEditKey(page.pageId, 'by')}
        size={size}
        max={INSERT_LIMITS.by}
        placeholder={hint}
        readOnly={!page.live}
        onChange={(next) => saveInsertField(page, 'by', next)}
      />
    </div>
  )
}
