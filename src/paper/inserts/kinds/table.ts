// The kinds of inserted pages that can be shown. Only these are offered.

import { type InsertKind, isInsertKind } from '../../../core/inserts/kinds.ts'
import { kindNames } from '../../../core/page-plan/kind-names.ts'
import { cornellKind } from './cornell.tsx'
import { diaryKind } from './diary.tsx'
import type { InsertKindRow } from './kind.ts'
import { ledgerDayKind, ledgerMonthKind, ledgerWeekKind } from './ledger.tsx'
import { monthPlanKind } from './month-plan.tsx'
import { monthReviewKind } from './month-review.tsx'
import { monthTasksKind } from './month-tasks.tsx'
import { noteKind } from './note.tsx'
import { quoteKind } from './quote.tsx'
import { todoKind } from './todo.tsx'
import { unknownKind } from './unknown.tsx'
import { weekPlanKind } from './week-plan.tsx'
import { weekReviewKind } from './week-review.tsx'

const rows: Partial<Record<InsertKind, InsertKindRow>> = {
  note: noteKind,
  diary: diaryKind,
  cornell: cornellKind,
  quote: quoteKind,
  todo: todoKind,
  mtask: monthTasksKind,
  wplan: weekPlanKind,
  wsum: weekReviewKind,
  mplan: monthPlanKind,
  msum: monthReviewKind,
  ledger: ledgerDayKind,
  ledgerw: ledgerWeekKind,
  ledgerm: ledgerMonthKind,
}

export const hasKindRow = (kind: string): kind is InsertKind => isInsertKind(kind) && kind in rows

/** A kind that has a name but no row shows its head alone. */
export function insertKindRow(kind: string): InsertKindRow {
  if (!isInsertKind(kind)) return unknownKind
  return rows[kind] ?? { head: kindNames.in('en', kind).toUpperCase() }
}
