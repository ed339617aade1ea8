// The row in which somebody begins an entry. Its sign is theirs: it goes with their first words, whatever others do in that row until then, and on
// into the next one where somebody else was first.
import { type RefObject, useEffect, useRef } from 'react'
import { isOnlyBegun, leftRowPatch, type LedgerKind, ledgerKindOf } from '../../../core/ledger/rows.ts'
import { insertEditKey } from '../../../store/edit-keys.ts'
import { onEditKeyChange } from '../../../ui/state/editing.ts'
import type { ShownInsert } from '../../inserts/shown-insert.ts'
import { storedSheet } from './stored-sheet.ts'

interface Begun {
  readonly row: number
  readonly kind: LedgerKind
  /** With which a press has begun it. */
  readonly category?: string | undefined
  /** Nobody had written there. */
  readonly isNew: boolean
  /** Its person has pressed or written something there, which goes again when they leave the row without words. */
  readonly isOwn: boolean
}

export type BegunRow = RefObject<Begun | null>

/** `isOwn` for whoever has just pressed its sign or what begins a row. */
export function beginRow(
  begun: BegunRow,
  page: ShownInsert,
  row: number,
  isOwn: boolean,
  category = begun.current?.row === row ? begun.current.category : undefined,
): void {
  const sheet = storedSheet(page)
  const kind = ledgerKindOf(sheet?.[`lk${row}`])
  begun.current = { row, kind, category, isNew: isOnlyBegun(sheet, row, category), isOwn }
}

/** Somebody writes in the row: answers the sign that it gets with their first words. */
export function signOfFirstWords(begun: BegunRow, row: number): LedgerKind | null {
  const { current } = begun
  if (current?.row !== row) return null
  begun.current = { ...current, isNew: false, isOwn: true }
  return current.isNew ? current.kind : null
}

export function useBegunRow(page: ShownInsert): BegunRow {
  const begun = useRef<Begun>(null)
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
      if (from === to) return
      const was = begun.current?.row === from ? begun.current : null
      const patch = was?.isOwn && leftRowPatch(storedSheet(page), was.row, was.category)
      if (patch) planner.inserts.compactLedgerRows(bookId, pageId, patch)
      if (was) begun.current = null
      if (to === null || begun.current?.row === to) return
      const sheet = storedSheet(page)
      const goesOn = was?.isNew === true && !isOnlyBegun(sheet, was.row) && isOnlyBegun(sheet, to)
      if (goesOn) planner.inserts.compactLedgerRows(bookId, pageId, { [`lk${to}`]: was.kind === 'i' ? 'i' : null })
      beginRow(begun, page, to, goesOn)
    })
  }, [page, planner, bookId, pageId, live])
  return begun
}
