// What is drawn and written on each kind of inserted page.

import { type InsertKind, isInsertKind } from '../../../core/inserts/kinds.ts'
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

/**
 * The Record type asks for a row for each InsertKind, so a kind added there does not compile until
 * it has its row here. Only insertKindRow reads the table, and it asks isInsertKind first: 'wsum'
 * finds weekReviewKind, while a string that is no known kind gets unknownKind instead of
 * undefined.
 */
const rows: Readonly<Record<InsertKind, InsertKindRow>> = {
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

/** A kind of a later version can be seen and deleted. */
export const insertKindRow = (kind: string): InsertKindRow => (isInsertKind(kind) ? rows[kind] : unknownKind)
