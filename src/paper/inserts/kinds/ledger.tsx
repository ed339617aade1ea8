// The sheets of the household ledger: one to write a day on, and two that sum a week and a month.

import { rectXYWH } from '../../../core/base/rect.ts'
import { monthOfInsertAnchor } from '../../../core/inserts/shown.ts'
import { LEDGER_LAYOUT } from '../../../core/ledger/layout.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { monthLabel } from '../../../core/texts/dates.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { ruleDaySheet, ruleMonthSheet, ruleWeekSheet } from '../../ledger/sheets/ruling.ts'
import type { InsertKindRow } from './kind.ts'

/**
 * Rows that describe the ledger sheets as insert kinds, each pairing a function that rules the
 * lines with a body that is imported dynamically behind onFirstNeed. The day sheet has no head and
 * places its date box from the ledger's own head layout; the week and month sheets carry a printed
 * heading instead.
 */
const { date, dateRule, midRule } = LEDGER_LAYOUT.day.head

/**
 * The date box overhangs the date column by 6 on both sides and stays 8 clear of dateRule above
 * and midRule below.
 */
export const ledgerDayKind: InsertKindRow = {
  head: null,
  lines: ruleDaySheet,
  Body: onFirstNeed(async () => (await import('../../ledger/sheets/day-sheet.tsx')).DailyLedgerRows),
  dateBox: rectXYWH(date.x0 - 6, dateRule + 8, date.x1 - date.x0 + 12, midRule - dateRule - 16),
  inkRows: () => ({ top: 0, pitch: 50, count: 40 }),
  painted: true,
}

export const ledgerWeekKind: InsertKindRow = {
  head: 'WEEKLY BUDGET',
  lines: ruleWeekSheet,
  Body: onFirstNeed(async () => (await import('../../ledger/sheets/period-sheets.tsx')).LedgerWeekSheet),
}

export const ledgerMonthKind: InsertKindRow = {
  head: 'MONTHLY BUDGET',
  lines: ruleMonthSheet,
  Body: onFirstNeed(async () => (await import('../../ledger/sheets/period-sheets.tsx')).LedgerMonthSheet),
  spokenName({ entry, day }) {
    // The month is cut by position: '2031-04' gives 2031, and Number turns '04' into 4.
    const month = monthOfInsertAnchor(entry.at, day)
    return ledgerText('a11y.ledgerm', { month: monthLabel(Number(month.slice(0, 4)), Number(month.slice(5))) })
  },
}
