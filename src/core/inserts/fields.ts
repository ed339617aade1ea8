// Writing on inserted pages. The first text written on a promised page makes it.

import { isRecord } from '../base/json.ts'
import { cutAfter } from '../base/text.ts'
import { type LedgerKind, signOfFirstWords } from '../ledger/rows.ts'
import { extPatch, extRecord, extRemove, extSet, nullsRemoved } from '../records/ext-bag.ts'
import type { ExtRecord, IsoTime, PlannerDraft } from '../records/types.ts'
import { ALIGNABLE_INSERT_FIELDS, alignFieldKey, cutInsertValue, INSERT_FIELDS, ledgerRowFields } from './kinds.ts'
import { ensurePlanPage, findInsertPage, type MadePage, type PageRequest } from './pages.ts'

export type FieldResult =
  | MadePage
  | { readonly ok: true; readonly made: false; readonly ns?: undefined; readonly id?: undefined }
  | { readonly ok: false; readonly refused?: undefined }

/** Left alignment is the absence of a stored one. */
export type FieldAlign = 'l' | 'c' | 'r'

function storedAlign(align: string | undefined): 'c' | 'r' | undefined {
  return align === 'c' || align === 'r' ? align : undefined
}

/** Writes a field, cut to what it holds; an empty text removes it. Only a page that is not stored yet can be refused. */
export function writeInsertField(
  data: PlannerDraft,
  request: PageRequest,
  field: string,
  value: string,
  now: Date,
  id: string,
  timeZone?: string,
  align?: FieldAlign,
  kind?: LedgerKind,
): FieldResult {
  if (!INSERT_FIELDS.includes(field)) return { ok: false }
  if (!value && !(request.page && findInsertPage(data, request.page))) return { ok: true, made: false }
  const page = ensurePlanPage(data, request, now, id, timeZone)
  if (!page.ok) return page
  const alignKey = alignFieldKey(field)
  const before = extRecord(data, page.ns, page.id)
  const written = cutAfter(before?.[field], value, (text) => cutInsertValue(field, text, request.k))
  const fields: Record<string, unknown> = {
    [field]: written || undefined,
    ...signOfFirstWords(before ?? undefined, field, written, kind),
    ...(request.ws && { ws: request.ws }),
  }
  if (!value) fields[alignKey] = undefined
  else if (align && ALIGNABLE_INSERT_FIELDS.includes(field)) fields[alignKey] = storedAlign(align)
  extPatch(data, page.ns, page.id, fields)
  return page
}

/** Only a written field can be aligned. Tells whether that changed anything. */
export function setInsertFieldAlign(
  data: PlannerDraft,
  request: PageRequest,
  field: string,
  align: FieldAlign,
): boolean {
  const page = request.page ? findInsertPage(data, request.page) : null
  const key = alignFieldKey(field)
  const next = storedAlign(align)
  if (!page?.item[field] || !ALIGNABLE_INSERT_FIELDS.includes(field) || page.item[key] === next) return false
  extPatch(data, page.ns, page.id, { [key]: next })
  return true
}

/** Merges fields into a page's record; null removes one. */
export function patchInsertPage(data: PlannerDraft, id: string, patch: ExtRecord): boolean {
  const page = findInsertPage(data, id)
  if (!page) return false
  extPatch(data, page.ns, id, nullsRemoved(patch))
  return true
}

// Ledger pages

const LEDGER = 'lgr'
const LEDGER_CONFIG = 'cfg'

/** Empties a line of a daily ledger page. */
export function clearInsertRow(data: PlannerDraft, pageId: string, row: number): boolean {
  const page = findInsertPage(data, pageId)
  const written = ledgerRowFields(row).filter((field) => page?.item[field] !== undefined)
  if (!page || !written.length) return false
  extPatch(data, page.ns, pageId, Object.fromEntries(written.map((field) => [field, undefined])))
  return true
}

/** Marks a day's sheet as a day without spending; taking the mark off makes no sheet. */
export function markPlanPageNs(
  data: PlannerDraft,
  request: PageRequest,
  noSpending: boolean,
  now: Date,
  id: string,
  timeZone?: string,
): FieldResult {
  const page = request.page ? findInsertPage(data, request.page) : null
  if (!noSpending && !page) return { ok: true, made: false }
  const made = ensurePlanPage(data, request, now, id, timeZone)
  if (made.ok) extPatch(data, made.ns, made.id, { ns: noSpending || undefined })
  return made
}

export function setLedgerRecord(data: PlannerDraft, id: string, record: ExtRecord): boolean {
  extSet(data, LEDGER, id, { ...record })
  return true
}

/** The settings are no record of their own and stay. */
export function removeLedgerRecord(data: PlannerDraft, id: string): boolean {
  if (id === LEDGER_CONFIG || !extRecord(data, LEDGER, id)) return false
  extRemove(data, LEDGER, id)
  return true
}

/** The category list `cl` is replaced whole, even by an empty one; anything else that is empty is removed. */
export function saveLedgerConfig(data: PlannerDraft, change: ExtRecord, time: IsoTime): void {
  const before = extRecord(data, LEDGER, LEDGER_CONFIG)
  const config: Record<string, unknown> = isRecord(before) ? { ...before } : {}
  for (const [key, value] of Object.entries(change)) {
    const isEmpty = value === null || value === undefined || (Array.isArray(value) && !value.length && key !== 'cl')
    if (isEmpty) delete config[key]
    else if (key !== '__proto__') config[key] = value
  }
  extSet(data, LEDGER, LEDGER_CONFIG, { ...config, t: time })
}
