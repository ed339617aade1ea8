// Reading and writing the fields of an inserted page.

import type { FieldAlign, FieldResult } from '../../core/inserts/fields.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { insertEditKey, isAmount } from '../../store/edit-keys.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { begunIn } from '../../ui/state/begun-rows.ts'
import type { InsertPlace, ShownInsert } from './shown-insert.ts'

/** One field; empty when it holds no text. Nobody looks for a blank behind an amount, and whoever corrects its last digit would only meet that. */
export function useInsertText({ pageId }: ShownInsert, field: string): string {
  return usePlannerStore((planner) => {
    const value = findInsertPage(planner.data, pageId)?.item[field]
    if (typeof value !== 'string') return ''
    return isAmount(insertEditKey(pageId, field)) ? value.trim() : value
  })
}

/** Says so when the month took no new page. A planner that takes no edits at all has said that by itself. */
export function tellIfMonthFull(result: { readonly ok: boolean; readonly refused?: string | undefined } | null): void {
  if (result?.refused === 'monthFull') showInfo(insertText('monthFull'))
}

export function saveInsertField(
  { planner, bookId, where }: ShownInsert,
  field: string,
  value: string,
  how: { readonly align?: FieldAlign; readonly typing?: boolean } = {},
): FieldResult | null {
  const { ref, pageId } = where()
  // Only a ledger's rows are begun with a sign.
  const kind = begunIn(pageId, Number(field.slice(2)))?.kind
  const result = planner.inserts.writeField(bookId, ref, field, value, { id: pageId, ...(kind && { kind }), ...how })
  tellIfMonthFull(result)
  return result
}

/** What is picked, not typed, is a step of its own also while a field is being written. */
export const pickInsertField = (page: ShownInsert, field: string, value: string) =>
  saveInsertField(page, field, value, { typing: false })

export interface InsertFieldPlace {
  readonly bookId: () => string
  readonly where: () => InsertPlace
  readonly write: (field: string, value: string, align?: FieldAlign) => FieldResult | null
  /** Takes empty lines off the end of a field that is left. */
  readonly trim: (field: string) => void
  readonly align: (field: string, align: FieldAlign) => void
}

export function insertFieldPlace(page: ShownInsert): InsertFieldPlace {
  const { planner, bookId, where } = page
  return {
    bookId: () => bookId,
    where,
    write: (field, value, align) => saveInsertField(page, field, value, align ? { align } : {}),
    trim: (field) => planner.inserts.trimField(bookId, where().ref.page, field),
    align: (field, align) => void planner.inserts.writeAlign(bookId, where().ref, field, align),
  }
}
