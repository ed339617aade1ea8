// Edits of single rules as the list of all rules sends them. Each answers the edits that take it back.
import { deepCopy, isRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { applyExtChanges, diffExt, type RecordChange } from '../cover/changes.ts'
import { type CoverChange, isCoverChange, resetCoverDesignIn, setCoverDesignIn, wholeWithin } from '../cover/design.ts'
import { noteLookOf } from '../inserts/kinds.ts'
import { extNamespace, extRecord, type HasExt } from '../records/ext-bag.ts'
import { isFlag } from '../records/reading.ts'
import type { ExtRecord, PlannerDraft } from '../records/types.ts'
import { weekdaysOff } from './composition.ts'
import {
  addBundleInsert,
  type BundleInsert,
  type CompositionResult,
  type PlanStamps,
  removeBundleInsert,
  setBaseFace,
  setDaysOff,
} from './operations.ts'
import { ISO_WEEKDAYS, LAYOUT, patchPagePlanRule, setHidesHolidays, WEEKEND } from './rules.ts'

/**
 * Checks edits that arrive as messages, applies them to a planner draft, and works out the edits
 * that undo a change. isCompositionEdit tests the shape, and runCompositionEdit then picks a
 * branch by the member that is present and answers with a result such as "done", "same" or
 * "missing". inverseEdits compares the data before and after and answers with "put" edits, which
 * go back through runCompositionEdit. This list binds both ends: "put" refuses other namespaces,
 * and inverseEdits looks at no others, so a change elsewhere would have no undo.
 */
const WRITABLE = [LAYOUT, 'cover', 'photo']

export type CompositionEdit =
  /** Null removes the rule. */
  | { readonly rule: string; readonly item: ExtRecord | null }
  /** Null removes a field. */
  | { readonly rule: string; readonly patch: ExtRecord }
  /** With `live` it does not bring back a record that is gone. */
  | { readonly put: { ns: string; id: string; item: ExtRecord | null; live?: boolean } }
  | { readonly bundle: BundleInsert | { readonly remove: string; readonly weekday?: number } }
  | { readonly base: { readonly face: string; readonly weekday?: number } }
  | { readonly dayOff: { readonly weekday: number; readonly off: boolean } }
  | { readonly weekendIncluded: boolean }
  | { readonly holidaysOff: boolean }
  | { readonly cover: CoverChange }
  | { readonly coverReset: true }
  /** Of the planner's entry on the shelf, which is no part of its data. */
  | { readonly book: { readonly name?: string; readonly cover?: number } }

const isText = (value: unknown) => typeof value === 'string'
const isItem = (value: unknown) => value === null || isRecord(value)
const isWeekday = (value: unknown) => ISO_WEEKDAYS.includes(value as number)

/** Whether a message of another window holds an edit. */
export function isCompositionEdit(edit: unknown): edit is CompositionEdit {
  if (!isRecord(edit)) return false
  const { rule, put, bundle, base, dayOff, book } = edit
  // A missing weekday is allowed, but a present one must be an integer from 1 to 7.
  const onDays = (part: ExtRecord) => part.weekday === undefined || isWeekday(part.weekday)
  if ('rule' in edit) return isText(rule) && ('patch' in edit ? isRecord(edit.patch) : isItem(edit.item))
  if ('put' in edit) return isRecord(put) && isText(put.ns) && isText(put.id) && isItem(put.item)
  // Removal needs the text in "remove", adding needs the kind in "k". The look is not checked
  // here; noteLookOf settles it when the edit runs.
  if ('bundle' in edit) return isRecord(bundle) && onDays(bundle) && isText(bundle.remove ?? bundle.k)
  if ('base' in edit) return isRecord(base) && onDays(base) && isText(base.face)
  if ('dayOff' in edit) return isRecord(dayOff) && isWeekday(dayOff.weekday) && isFlag(dayOff.off)
  if ('cover' in edit) return isCoverChange(edit.cover)
  if ('coverReset' in edit) return edit.coverReset === true
  if ('book' in edit) return isRecord(book) && isText(book.name ?? '') && wholeWithin([0, 8], book.cover ?? 0)
  return isFlag('weekendIncluded' in edit ? edit.weekendIncluded : edit.holidaysOff)
}

/**
 * An id is drawn for every edit, though only adding a bundle and setting a base face hand it on.
 */
export function runCompositionEdit(data: PlannerDraft, edit: CompositionEdit, stamps: PlanStamps): CompositionResult {
  const stamp = { ...stamps, id: stamps.newId() }
  // Starts from the days off now, so other days keep their state: with 3, 6 and 7 off, including
  // the weekend leaves 3.
  const switchDays = (days: readonly number[], off: boolean) =>
    setDaysOff(data, off ? [...weekdaysOff(data), ...days] : weekdaysOff(data).filter((day) => !days.includes(day)))
  if ('rule' in edit) {
    // The weekdays off share the namespace with the rules but are not one. "put" does reach that
    // record, which undoing a holidaysOff edit relies on.
    if (edit.rule === WEEKEND) return 'missing'
    if (!('patch' in edit)) return put(data, { ns: LAYOUT, id: edit.rule, after: edit.item })
    // Answers "done" for any existing rule, even if the patch changes no value.
    return patchPagePlanRule(data, edit.rule, deepCopy(edit.patch)) ? 'done' : 'missing'
  }
  if ('put' in edit) {
    const { ns, id, item, live } = edit.put
    return !WRITABLE.includes(ns) || (live && !extRecord(data, ns, id)) ? 'missing' : put(data, { ns, id, after: item })
  }
  if ('bundle' in edit) {
    const { bundle } = edit
    if ('remove' in bundle) return removeBundleInsert(data, bundle.remove, bundle.weekday)
    return addBundleInsert(data, { ...bundle, look: noteLookOf(bundle.look) }, stamp)
  }
  if ('base' in edit) return setBaseFace(data, edit.base, stamp)
  if ('dayOff' in edit) return switchDays([edit.dayOff.weekday], edit.dayOff.off)
  if ('weekendIncluded' in edit) return switchDays([6, 7], !edit.weekendIncluded)
  if ('holidaysOff' in edit) return setHidesHolidays(data, edit.holidaysOff) ? 'done' : 'same'
  if ('book' in edit) return 'same'
  // Photos count by id alone, so their contents are neither copied nor compared.
  const coverRecords = () => [extNamespace(data, 'cover'), Object.keys(extNamespace(data, 'photo'))]
  // The copy must come before the change, since the draft is edited in place and a mere reference
  // could show the new state on both sides.
  const before = deepCopy(coverRecords())
  if ('cover' in edit) setCoverDesignIn(data, edit.cover)
  else resetCoverDesignIn(data)
  return sameJson(before, coverRecords()) ? 'same' : 'done'
}

/**
 * Comparing first keeps an equal record from being written again. The copy keeps the draft from
 * sharing objects with the edit.
 */
function put(data: PlannerDraft, { ns, id, after }: Omit<RecordChange, 'before'>): CompositionResult {
  if (sameJson(extRecord(data, ns, id), after)) return 'same'
  applyExtChanges(data, [{ ns, id, after: deepCopy(after) }])
  return 'done'
}

/** The edits that lead from `after` back to `before`; none when nothing changed. */
export function inverseEdits(before: HasExt, after: HasExt): CompositionEdit[] {
  const written = (data: HasExt) => Object.fromEntries(WRITABLE.map((ns) => [ns, extNamespace(data, ns)]))
  // A record present on both sides gets live, so undoing its change answers "missing" if it has
  // been removed since. Undoing a removal has no live, because there the record must come back.
  return diffExt(written(before), written(after)).map(({ ns, id, before: item, after: now }) => ({
    put: { ns, id, item, live: item !== null && now !== null },
  }))
}
