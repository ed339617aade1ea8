// The kinds of inserted pages that can be shown. Only these are offered.

import { type InsertKind, isInsertKind } from '../../../core/inserts/kinds.ts'
import { kindNames } from '../../../core/page-plan/kind-names.ts'
import { cornellKind } from './cornell.tsx'
import { diaryKind } from './diary.tsx'
import type { InsertKindRow } from './kind.ts'
import { noteKind } from './note.tsx'
import { quoteKind } from './quote.tsx'
import { unknownKind } from './unknown.tsx'

const rows: Partial<Record<InsertKind, InsertKindRow>> = {
  note: noteKind,
  diary: diaryKind,
  cornell: cornellKind,
  quote: quoteKind,
}

export const hasKindRow = (kind: string): kind is InsertKind => isInsertKind(kind) && kind in rows

/** A kind that has a name but no row shows its head alone. */
export function insertKindRow(kind: string): InsertKindRow {
  if (!isInsertKind(kind)) return unknownKind
  return rows[kind] ?? { head: kindNames.in('en', kind).toUpperCase() }
}
