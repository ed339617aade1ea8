// Follows the row in which somebody begins an entry. What they have pressed there goes again when they leave it without words, or on into the next
// row where somebody else was first.
import { useEffect } from 'react'
import { isOnlyBegun, isRowWritten, leftRowPatch } from '../../../core/ledger/rows.ts'
import { insertEditKey } from '../../../store/edit-keys.ts'
import { begunIn, setBegun } from '../../../ui/state/begun-rows.ts'
import { onEditKeyChange } from '../../../ui/state/editing.ts'
import type { ShownInsert } from '../../inserts/shown-insert.ts'
import { storedSheet } from './stored-sheet.ts'

export function useBegunRow(page: ShownInsert): void {
  const { planner, bookId, pageId, live } = page
  useEffect(() => {
    if (!live) return
    const start = insertEditKey(pageId, 'l')
    const rowOf = (key: string | null) => {
      const row = key?.startsWith(start) && /^[ica](\d+)$/.exec(key.slice(start.length))?.[1]
      return row ? Number(row) : null
    }
    return onEditKeyChange((left, next) => {
      const [from, to] = [rowOf(left), rowOf(next)]
      const begun = from !== null && from !== to && begunIn(pageId, from)
      if (!begun) return
      const sheet = storedSheet(page)
      const patch = leftRowPatch(sheet, from, begun.category)
      if (patch) planner.inserts.compactLedgerRows(bookId, pageId, patch)
      setBegun(pageId, from, undefined)
      const goesOn = begun.isNew && to !== null && !isOnlyBegun(sheet, from, begun.category) && !isRowWritten(sheet, to)
      if (goesOn) setBegun(pageId, to, { kind: begun.kind, isNew: true })
    })
  }, [page, planner, bookId, pageId, live])
}
