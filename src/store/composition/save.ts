// Writing what the planner wizard has chosen: a new planner, a changed one, or single rules.
import type { CommandResult } from '../../bridge/commands/command.ts'
import { randomUuid } from '../../core/base/ids.ts'
import { cutCharacters } from '../../core/base/text.ts'
import { formatDayKey, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { applyExtChanges } from '../../core/cover/changes.ts'
import { coverExtOf, isCoverExtChange } from '../../core/cover/cover-ext.ts'
import { type BookFields, bookFieldsOf, tidyBookFields, withBookFields } from '../../core/page-plan/draft.ts'
import { applyPlanInserts, type CompositionResult, type PlanStamps } from '../../core/page-plan/operations.ts'
import type { PagePlan } from '../../core/page-plan/page-plan.ts'
import {
  type CompositionEdit,
  inverseEdits,
  isCompositionEdit,
  runCompositionEdit,
} from '../../core/page-plan/rule-edits.ts'
import { wizardText } from '../../core/page-plan/wizard-texts.ts'
import { readSharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import type { DayKey, ExtBag, PlannerDraft } from '../../core/records/types.ts'
import { MAX_PLANNER_NAME } from '../../core/shelf/planner-form.ts'
import { translate } from '../../core/texts/translate.ts'
import { applied } from '../edit.ts'
import { stepLabels } from '../history/step-label.ts'
import { findBook, isEditable } from '../kernel.ts'
import { createPlanner } from '../library/planner-requests.ts'
import type { PlannerStore } from '../planner-store.ts'
import type { CrossEffect } from '../types.ts'

/**
 * A function of the language, not a fixed string: `label('arrange')` is worked out when the step
 * is made.
 */
const label = stepLabels({ arrange: ['플래너 구성하기', 'Arrange Planner'] })

/**
 * `today` can be handed in so that a wizard keeps the day it was opened with, while `now` is read
 * afresh on each call. `newId` is the function itself, so every record made with one set of stamps
 * can draw its own id.
 */
export function planStamps(today: DayKey = formatDayKey(new Date())): PlanStamps {
  return { today, now: toIsoSeconds(new Date()), newId: randomUuid }
}

/**
 * Trimming comes before cutting, so that spaces in front do not use up the permitted length. New
 * planners and changed ones both pass through here and so get the same names.
 */
const cutName = (fields: BookFields) =>
  tidyBookFields({ ...fields, name: cutCharacters(fields.name.trim(), MAX_PLANNER_NAME) })

interface NewComposition extends BookFields {
  readonly plan: PagePlan
  readonly penSet?: object | undefined
  readonly coverExt?: ExtBag | undefined
  readonly usageSet?: string | undefined
}

/** The value is the new planner's id. */
export async function createComposed(order: NewComposition): Promise<CommandResult<never>> {
  // `usageSet` and `plan` go on as they are, while a missing cover design becomes an empty bag
  // before `coverExtOf` reads it.
  const { plan, coverExt = {}, usageSet } = order
  const penSet = readSharedPenSet(order.penSet) ?? undefined
  try {
    // Two failures are told apart: null means that the name or start date was not accepted, which
    // the person can mend, while anything thrown is logged and answered with a general message.
    const id = await createPlanner(cutName(order), { plan, penSet, coverExt: coverExtOf(coverExt), usageSet })
    return id === null ? { ok: false, message: translate('이름과 시작일을 확인해 주세요.') } : { ok: true, value: id }
  } catch (error) {
    console.error('[compose] the planner was not made', error)
    return { ok: false, message: wizardText('notMade') }
  }
}

export interface CompositionChange {
  readonly bookId: string
  /** What the wizard began with; only what differs from it is written. */
  readonly from: PagePlan
  readonly plan: PagePlan
  readonly today: DayKey
  readonly book?: BookFields | undefined
  readonly coverDiff?: readonly unknown[] | undefined
}

/** Plan, name, dates and colour become one undo step; the cover's design, as everywhere, none. */
export async function saveComposition(store: PlannerStore, change: CompositionChange): Promise<CommandResult<never>> {
  const { bookId, from, plan, today, book, coverDiff = [] } = change
  // The state is read only after this wait. Read earlier, it could be out of date, and another
  // planner may have been opened meanwhile, which is why `dataOf` is compared with `bookId` below.
  await store.settled()
  const state = store.getState()
  const entry = state.activeBook()
  if (!entry || state.dataOf !== bookId) return { ok: false, code: 'notOpen', message: wizardText('otherOpen') }

  // Both sides go through `bookFieldsOf`, so that they are compared in the same form. Without
  // `book` they are the same object, and no field can differ.
  const before = bookFieldsOf(entry)
  const after = book ? bookFieldsOf(withBookFields(entry, cutName(book))) : before
  const entryChanges = BOOK_FIELDS.some((name) => before[name] !== after[name])
  // Entries that are no cover change are dropped silently, not answered with an error.
  const cover = coverDiff.filter(isCoverExtChange)
  const arrange = (data: PlannerDraft) => applyPlanInserts(data, from, plan, planStamps(today))
  // A trial run on the present data, only to learn what would change and what would be refused.
  // The lasting write is the later `stepWithCross`, which runs `arrange` again with fresh stamps,
  // so ids drawn here must not be kept.
  const { changed, refused } = applied(state.data, arrange).result
  // Fails only if something was refused and nothing else is left to write. With one refused insert
  // and a new name, saving goes on and the refusal becomes a warning; with no change and no
  // refusal it simply succeeds.
  const writesNothing = refused.length > 0 && !changed && !entryChanges && !cover.length
  // The cover comes first, since it alone can still be refused.
  if (writesNothing || !store.applyLinked((data) => applyExtChanges(data, cover)))
    return { ok: false, message: wizardText('notSaved') }

  // Name, dates and colour lie in the book entry, outside the planner data that `arrange` edits,
  // so they join the undo step as an effect of their own.
  const effect = entryChanges ? bookMetaUndo(store, bookId, before, after) : undefined
  store.stepWithCross(label('arrange'), arrange, effect)
  // This first `redo` is what writes the new fields. The effect only describes both directions,
  // and redoing the step later runs the same function.
  void effect?.redo()
  // A refusal without a text of its own is passed over. The answer stays ok, since the rest has
  // been stored.
  for (const id of refused.map((refusal) => `limit.${refusal}` as const))
    if (wizardText.has(id)) store.pushNotice({ level: 'warning', message: wizardText(id) })
  return { ok: true }
}

const BOOK_FIELDS = ['name', 'start', 'end', 'cover'] as const

/** What was changed once more in the meantime stays. */
function bookMetaUndo(store: PlannerStore, id: string, before: BookFields, after: BookFields): CrossEffect {
  // Works field by field: one is moved only while it still holds the value this step left. If the
  // name went from A to B and was then changed to C, undo finds C instead of B and leaves it, but
  // still takes back the start date.
  const move = (from: BookFields, to: BookFields) => () => {
    const entry = findBook(store.getState(), id)
    if (!entry) return
    const present = bookFieldsOf(entry)
    const moved = BOOK_FIELDS.filter((name) => present[name] === from[name]).map((name) => [name, to[name]])
    writeBookFields(store, id, { ...present, ...Object.fromEntries(moved) })
  }
  return { undo: move(after, before), redo: move(before, after) }
}

/**
 * Does nothing when the planner is no longer in the library. An undo can come that late.
 */
export function writeBookFields(store: PlannerStore, id: string, fields: BookFields): void {
  const entry = findBook(store.getState(), id)
  if (!entry) return
  const { name, start, end, cover } = withBookFields(entry, fields)
  store.updateBook(id, (book) => {
    Object.assign(book, { name, start, cover })
    // A planner without an end must lose the property. `Object.assign` above leaves `end` out, so
    // an old end date would otherwise survive.
    if (end) book.end = end
    else delete book.end
  })
}

/**
 * All of them or none, outside the undo history. Answers the edits that take them back; null when the planner takes none now, is
 * another than the one meant, or one of them is no edit.
 */
export function applyCompositionEdits(
  store: PlannerStore,
  edits: readonly unknown[],
  bookId?: string,
): CompositionEdit[] | null {
  // Kept from before the write, because `inverseEdits` finds the way back by comparing it with the
  // data afterwards.
  const { data: before, dataOf } = store.getState()
  // Every edit is checked before the first one runs, so one bad entry among ten leaves the planner
  // untouched. Without a `bookId` the planner that is open is meant.
  if ((bookId !== undefined && bookId !== dataOf) || !edits.every(isCompositionEdit)) return null
  const taken = store.applyLinked((data) => edits.forEach((edit) => runCompositionEdit(data, edit, planStamps())))
  if (!taken) return null
  // `inverseEdits` sees only planner data. Name and colour are in the book entry, so `editEntry`
  // writes them and supplies their inverse.
  return [...editEntry(store, edits), ...inverseEdits(before, store.getState().data)]
}

/** Answers the edit that takes name and colour back, if one of them changed. */
function editEntry(store: PlannerStore, edits: readonly CompositionEdit[]): CompositionEdit[] {
  const entry = store.getState().activeBook()!
  // Later edits win over earlier ones. A blank name counts as none: 'A' followed by spaces leaves
  // 'A'. For the colour `??` is used, so that 0 is still taken as a value.
  let { name, cover } = entry
  for (const edit of edits) {
    if (!('book' in edit)) continue
    name = cutCharacters(edit.book.name?.trim() ?? '', MAX_PLANNER_NAME) || name
    cover = edit.book.cover ?? cover
  }
  // Holds the old values, and only of what really changed. If the edits end where they began, it
  // is empty and the entry is not written at all.
  const book = {
    ...(name !== entry.name && { name: entry.name }),
    ...(cover !== entry.cover && { cover: entry.cover }),
  }
  if (!Object.keys(book).length) return []
  store.updateBook(entry.id, (draft) => void Object.assign(draft, { name, cover }))
  return [{ book }]
}

/** What would come of an edit. */
export function checkCompositionEdit(store: PlannerStore, edit: CompositionEdit): CompositionResult | null {
  const state = store.getState()
  // Answers null when the planner cannot be edited now. Otherwise the edit runs through `applied`
  // and only its result is handed on; nothing is written to the store.
  return isEditable(state) ? applied(state.data, (data) => runCompositionEdit(data, edit, planStamps())).result : null
}
