// Runs the commands about the highlighter pens of the open planner and the sets it keeps.
import { flag, text } from '../../bridge/checks.ts'
import type { Handlers } from '../../bridge/commands/command.ts'
import { penColour, type penCommands } from '../../bridge/commands/pens.ts'
import { randomUuid } from '../../core/base/ids.ts'
import { cutCharacters } from '../../core/base/text.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { editPenIn } from '../../core/edits/pens.ts'
import { MAX_PEN_NAME } from '../../core/pens/new-pen.ts'
import { applyPenSet, isPenUsed, removePenSetIn, restoreRetiredPen, switchPenSetIn } from '../../core/pens/pen-sets.ts'
import { readSharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { answer, askHere, changeAndAsk } from '../../paper/pens/pen-question.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { plannerStore } from '../../store/planner-store.ts'

/**
 * Brings a colour to the stored form: '#ff0000' becomes 'FF0000'.
 */
const colour = (hex: string) => hex.replace('#', '').toUpperCase()

/** The name, colour and counting of a pen; members that do not fit are left out. */
function penChange({ name, hex, counts }: Readonly<Record<string, unknown>>) {
  // Spreading false adds no member, so a value that fails its check is absent from the change and
  // does not overwrite the pen's own with undefined.
  return {
    ...(text(name) && { name: cutCharacters(name, MAX_PEN_NAME) }),
    ...(penColour(hex) && { hex: colour(hex) }),
    ...(flag(counts) && { counts }),
  }
}

/**
 * Wraps a change to the pens in one edit step labelled for undo. The result is dropped, so a
 * handler that ends with this returns nothing and runCommand answers with its default.
 */
const stepPens = (change: (data: PlannerDraft) => boolean) => void plannerStore.stepEdit(undoLabel('pen'), change)
const previousPens = () => translate('이전 펜')

export const penHandlers: Handlers<typeof penCommands> = {
  'cat.update': ({ id, patch }) => plannerStore.updateCategory(id, penChange(patch)),
  'cat.edit': async ({ id, patch, scope = 'all', book }) => {
    const change = penChange(patch)
    // A planner other than the loaded one is edited through editBook, and the question about past
    // use is not put there. The scope 'ask' therefore becomes 'forward', while other scopes go
    // through unchanged.
    if (book !== undefined && book !== plannerStore.getState().dataOf) {
      const past = scope === 'ask' ? 'forward' : scope
      return { ok: !!(await plannerStore.editBook(book, (data) => void editPenIn(data, id, change, past))) }
    }
    // For the loaded planner the question can be asked, and its outcome is the command's result.
    // With a settled scope, answer applies the change directly.
    if (scope === 'ask') return changeAndAsk(id, change)
    return { ok: true, value: String(answer(id, scope, change)) }
  },
  'cat.ask': askHere,
  'cat.add': ({ name, hex }) => {
    const id = plannerStore.addCategory(name && cutCharacters(name, MAX_PEN_NAME), hex && colour(hex))
    // Compared with null and not tested for truth, because 0 is a valid pen id.
    return id === null ? { ok: false, message: translate('형광펜은 12개까지예요.') } : { ok: true, value: String(id) }
  },
  'cat.used': () => {
    const { data } = plannerStore.getState()
    return { ok: true, data: data.prefs.categories.map((pen) => pen.id).filter((id) => isPenUsed(data, id)) }
  },
  'cat.remove': ({ id }) => {
    // The last pen stays: with one left, nothing is removed.
    if (plannerStore.getState().data.prefs.categories.length > 1) plannerStore.removeCategory(id)
  },
  'cat.move': ({ id, delta }) => {
    const pens = plannerStore.getState().data.prefs.categories
    const from = pens.findIndex((pen) => pen.id === id)
    const to = from + delta
    // An unknown id gives from = -1, and with delta 1 that would make to = 0, a pen that exists,
    // so from is checked by itself. A target beyond either end finds no pen and the order stays as
    // it is.
    if (from < 0 || delta === 0 || !pens[to]) return
    // Moving towards the end needs a target one past the pen that is passed: from 1 with delta 1,
    // to is 2 and 3 is handed on. Moving towards the start, from 2 with delta -1, 1 is handed on
    // as it is.
    plannerStore.moveCategories([from], delta > 0 ? to + 1 : to)
  },
  'penset.use': ({ set }) => {
    // The set comes from the payload, so it is read before a step begins; one that cannot be read
    // leaves the planner and its undo history alone.
    const known = readSharedPenSet(set)
    if (!known) return { ok: false }
    const time = toIsoSeconds(new Date())
    // randomUuid is called once for an id made here and also passed as a function, so that further
    // ids can be made during the change.
    stepPens((data) => applyPenSet(data, known, randomUuid(), previousPens(), randomUuid, time))
  },
  'penset.switch': ({ id }) => {
    stepPens((data) => switchPenSetIn(data, id, previousPens(), randomUuid))
  },
  'penset.remove': ({ id }) => {
    stepPens((data) => removePenSetIn(data, id))
  },
  'pen.restore': ({ id }) => {
    stepPens((data) => restoreRetiredPen(data, id))
  },
}
