// A note: a title, and text on lines, on squares or on blank paper.

import { insertKindName, insertText } from '../../../core/inserts/texts.ts'
import { padTextLineCount } from '../../../core/lettering/ruled-text.ts'
import { INSERT_PAGE_METRICS as M, type SquaredGrid } from '../../../core/page/regions.ts'
import { GridBoxMaker } from '../../boxes/text-boxes.tsx'
import { useHandFontId } from '../../text/use-hand-font.ts'
import { InsertTextField, InsertTitleField } from '../fields.tsx'
import type { Ruler } from '../ruler.ts'
import type { InsertProps } from '../shown-insert.ts'
import { type InsertKindRow, regionOfField } from './kind.ts'

/**
 * Describes a page with a title and one body of text, whose region decides the paper: a grid gives
 * squares, mode 'sit' gives ruled rows, and anything else stays blank below the title band.
 * NoteInsert reads the same region, so the field's behaviour follows the ruling; squares also get
 * a box maker while the page is live.
 */
export const noteKind: InsertKindRow = {
  head: 'NOTES',
  lines(ruler, { form }) {
    const region = regionOfField(form, 'text')
    ruler.titleBand()
    if (region.grid) ruleSquares(ruler, region.grid)
    else if (region.mode === 'sit') ruler.rows(region)
  },
  Body: NoteInsert,
  // An anchor such as 'b:3' is spoken as note 3 of the book; other anchors return null.
  spokenName: ({ entry: { at } }) => (at.startsWith('b:') ? insertText('noteOfBook', { n: at.slice(2) }) : null),
}

/**
 * One shared array, so the field gets the same reference on every render.
 */
const NONE: readonly [] = []

function NoteInsert({ page }: InsertProps) {
  const region = regionOfField(page.form, 'text')
  const font = useHandFontId()
  // On squares only the written rows are the page's own text.
  const written = (text: string) => (text ? padTextLineCount(text, region.fs, region.width, font) : 0)
  return (
    <>
      <InsertTitleField page={page} below="text" />
      {page.live && region.grid && <GridBoxMaker page={page} grid={region.grid} />}
      <InsertTextField
        page={page}
        field="text"
        region={region}
        label={insertKindName('note')}
        {...(region.grid ? { hitRows: written, beside: NONE } : { freeAbove: M.bodyTop - M.titleRuleY })}
      />
    </>
  )
}

function ruleSquares(ruler: Ruler, { x0, y0, cell, cols, rows }: SquaredGrid): void {
  // Both loops include the end, as 20 columns need 21 lines. The horizontals run 0.5 past each
  // side to cover the outer verticals at the corners.
  for (let row = 0; row <= rows; row++) ruler.across('fine', y0 + cell * row, x0 - 0.5, x0 + cell * cols + 0.5)
  for (let column = 0; column <= cols; column++) ruler.down('fine', x0 + cell * column, y0, y0 + cell * rows)
}
