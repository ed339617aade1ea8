// The two lines of a week's and of a month's note. Every key is written at once, to the record that the lines were drawn for.
import { ledgerRecord, noteLineRoom, noteLines, withNoteLine } from '../../../core/ledger/records.ts'
import type { ExtRecord, IsoTime } from '../../../core/records/types.ts'
import { ledgerNoteEditKey } from '../../../store/edit-keys.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { RuledTextField } from '../../fields/ruled-field.tsx'
import type { RuledSlots } from '../../fields/ruled-slots.ts'

/**
 * Edits a note of two lines that is stored as one string in a ledger record. The caller supplies
 * read and write, so the same fields serve different kinds of record; both must cope with null,
 * for a record that doesn't exist yet. A change in either field goes through save, which puts that
 * line back into the whole note.
 */
interface LedgerNoteProps {
  /** Of the record among the ledger's own. */
  readonly id: string
  readonly read: (record: ExtRecord | null) => string
  readonly write: (record: ExtRecord | null, note: string, time: IsoTime) => ExtRecord
  readonly region: Omit<RuledSlots, 'count'>
  readonly hint: string
  readonly live: boolean
}

export function LedgerNote({ id, read, write, region, hint, live }: LedgerNoteProps) {
  const planner = usePlanner()
  const book = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  const note = usePlannerStore(({ data }) => read(ledgerRecord(data, id)))
  const save = (line: 0 | 1, text: string) => {
    // Read afresh from the store and not from the render, so that a change to one line is merged
    // with the latest text of the other.
    const record = ledgerRecord(planner.getState().data, id)
    const next = withNoteLine(read(record), line, text)
    // A text that leaves the note as it was isn't saved, so the record gets no new time for
    // nothing.
    if (next !== read(record))
      planner.inserts.saveLedgerRec(book, id, write(record, next, new Date().toISOString()), true)
  }
  return ([0, 1] as const).map((line) => (
    <RuledTextField
      key={`${book} ${id} ${line}`}
      value={noteLines(note)[line]}
      fieldKey={ledgerNoteEditKey(id, line)}
      slots={{ ...region, top: region.top + line * region.pitch, count: 1 }}
      max={noteLineRoom(note, line)}
      interactive={live}
      oneLine
      fitOneLine
      nextKey={() => (line === 0 ? ledgerNoteEditKey(id, 1) : null)}
      label={hint}
      {...(!note && line === 0 && { placeholder: hint })}
      onChange={(text) => save(line, text)}
    />
  ))
}
