// The kinds of inserted pages, the fields that are written on them, and how much each field holds.

import { cutCharacters } from '../base/text.ts'
import { NAMESPACE_BYTES } from '../records/ext-bag.ts'
import { INSERT_ROWS, insertRow } from './table.ts'

export type InsertKind = (typeof INSERT_ROWS)[number]['k']
export const INSERT_KINDS: readonly InsertKind[] = [...new Set(INSERT_ROWS.map(({ k }) => k))]

export function isInsertKind(kind: unknown): kind is InsertKind {
  return (INSERT_KINDS as readonly unknown[]).includes(kind)
}

export function isRetiredKind(kind: string): boolean {
  return insertRow(kind)?.retired ?? false
}

/** Characters that a field holds, and the other limits of inserted pages. */
export const INSERT_LIMITS = {
  title: 40,
  text: 4000,
  day: 300,
  cell: 60,
  line: 60,
  quoteText: 300,
  by: 30,
  cm: 30,
  cue: 1000,
  sum: 600,
  monthBytes: NAMESPACE_BYTES,
  taskRows: 22,
  taskText: 120,
} as const

/** A line of a daily ledger page: kind, item, category, amount, pen. */
export const LEDGER_ROW_FIELDS = { lk: 1, li: 40, lc: 12, la: 20, lp: 8 } as const
export const LEDGER_ROWS = 15

const numbered = (prefix: string, from: number, count: number) =>
  Array.from({ length: count }, (_, i) => `${prefix}${from + i}`)

/** "d0" is another Sunday than "d7". */
const weekFields = numbered('d', 0, 8)
const monthFields = numbered('c', 1, 31)
const ledgerFields = Object.keys(LEDGER_ROW_FIELDS).flatMap((prefix) => numbered(prefix, 0, LEDGER_ROWS))
export const isLedgerRowField = (field: string): boolean => ledgerFields.includes(field)

export const INSERT_FIELDS: readonly string[] = [
  ...'title text line wx mood by cm cue sum'.split(' '),
  ...weekFields,
  ...monthFields,
  ...ledgerFields,
]

export const ALIGNABLE_INSERT_FIELDS: readonly string[] = ['title', 'text', 'line', ...weekFields, ...monthFields]

const limits = new Map<string, number>([
  ...(['title', 'text', 'line', 'by', 'cm', 'cue', 'sum'] as const).map((name) => [name, INSERT_LIMITS[name]] as const),
  ...monthFields.map((name) => [name, INSERT_LIMITS.cell] as const),
])

export function insertFieldLimit(field: string, kind: string): number {
  if (kind === 'ledger' && isLedgerRowField(field))
    return LEDGER_ROW_FIELDS[field.slice(0, 2) as keyof typeof LEDGER_ROW_FIELDS]
  if (kind === 'quote' && field === 'text') return INSERT_LIMITS.quoteText
  return limits.get(field) ?? INSERT_LIMITS.day
}

export function cutInsertValue(field: string, value: string, kind: string): string {
  return cutCharacters(value, insertFieldLimit(field, kind))
}

/** Where the alignment of a field stands beside it. */
export function alignFieldKey(field: string): string {
  return `a-${field}`
}

/** Everything that is stored of a ledger's row. */
export function ledgerRowFields(row: number): string[] {
  const fields = Object.keys(LEDGER_ROW_FIELDS).map((prefix) => `${prefix}${row}`)
  return [...fields, ...fields.map(alignFieldKey)]
}

export type NoteLook = 'line' | 'grid' | 'blank'

export function noteLookOf(look: unknown): NoteLook {
  return look === 'grid' || look === 'blank' ? look : 'line'
}

/** The word of a page kind in pickers: notes carry their look, lined ones none. */
export function insertKindChoice(kind: string, look?: unknown): string {
  const noteLook = noteLookOf(look)
  return kind === 'note' && noteLook !== 'line' ? `note/${noteLook}` : kind
}

/** The kind and the look that a picker's word stands for. */
export function kindOfChoice(choice: string): { readonly k: string; readonly look?: NoteLook } {
  const [k, look] = choice.split('/') as [string, string | undefined]
  return k === 'note' ? { k, look: noteLookOf(look) } : { k }
}
