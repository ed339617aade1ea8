// Cornell notes: cues beside the notes, and a summary below both.

import { insertKindName, insertText } from '../../../core/inserts/texts.ts'
import { CORNELL_BODY } from '../../../core/inserts/regions.ts'
import { InsertTextField, InsertTitleField } from '../fields.tsx'
import { LABEL_LEFT } from '../ruler.ts'
import type { InsertProps } from '../shown-insert.ts'
import { type InsertKindRow, regionOfField } from './kind.ts'

export const cornellKind: InsertKindRow = {
  head: 'CORNELL NOTES',
  lines(ruler, { form }) {
    // The same regions place the fields in `CornellInsert`, so the writing sits on the lines drawn
    // here. `regionOfField` throws if the form lacks one.
    const notes = regionOfField(form, 'text')
    const sum = regionOfField(form, 'sum')
    ruler.titleBand()
    ruler.caption('CUES', LABEL_LEFT, notes.top - 12)
    ruler.caption('NOTES', notes.left, notes.top - 12)
    ruler.across('heavy', notes.top)
    ruler.rows(notes)
    // The line between cues and notes ends at the top plus pitch times count: from 100, with 20
    // rows of 30, that would be 700.
    ruler.down('medium', CORNELL_BODY.cueX, notes.top, notes.top + notes.pitch * notes.count)
    ruler.heading('SUMMARY', sum.top)
    // One row line fewer than there are rows, because the heavy rule below closes the last row.
    ruler.rows(sum, sum.count - 1)
    ruler.across('heavy', sum.top + sum.pitch * sum.count)
  },
  Body: CornellInsert,
  spokenName: () => insertKindName('cornell'),
}

function CornellInsert({ page }: InsertProps) {
  // One name picks both the region and the field that is written, so the two cannot drift apart.
  const field = (name: string) => ({ page, field: name, region: regionOfField(page.form, name) })
  const [cue, sum] = [insertText('cornellCueHint'), insertText('cornellSumHint')]
  return (
    <>
      <InsertTitleField page={page} below="text" />
      <InsertTextField {...field('cue')} noAlign label={cue} placeholder={cue} />
      <InsertTextField {...field('text')} label={insertKindName('cornell')} />
      <InsertTextField {...field('sum')} noAlign label={sum} placeholder={sum} />
    </>
  )
}
