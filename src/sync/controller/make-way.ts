// Somebody else has begun to write in the same free line of a month or a ledger, and stays there. What was written here goes on in the
// next free line, and the caret with it.
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { extPatch, extRecord, extSet } from '../../core/records/ext-bag.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { cellsOf, cellText, isShownPlace, type ListLine } from '../../core/sync/list-lines.ts'
import { insertEditKey, planEditKey } from '../../store/edit-keys.ts'
import { undoLabel } from '../../store/history/labels.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { endSyllable } from '../../ui/input/composition.ts'
import { noteLineGoes } from '../../ui/input/gate.ts'
import { afterSyllable, beginEdit, goOnWith, writing } from '../../ui/state/editing.ts'
import type { SyncEngine } from '../engine/engine.ts'
import type { LeavingLines } from '../engine/leaving-lines.ts'

/** A syllable that is being made takes no longer. */
const REST_MS = 3000

export function makeWay(
  engine: SyncEngine,
  store: PlannerStore,
  from: LeavingLines,
  editingKey: () => string | null,
): void {
  const go = () => {
    if (goAlong(engine, store, from, editingKey())) engine.standAside()
  }
  // One in another text may stay open for as long as somebody rests there.
  if (!from.written) return go()
  // A syllable is finished where it was begun. Until then a line looks free that is not: nobody who rests may press it.
  const resting = setTimeout(() => writing.composing && endSyllable(writing.field as HTMLElement), REST_MS)
  afterSyllable(() => {
    clearTimeout(resting)
    go()
  })
}

/** False while somebody writes in a line that goes where nobody can write: they finish it where it was. */
function goAlong(engine: SyncEngine, store: PlannerStore, leaving: LeavingLines, editKey: string | null): boolean {
  const { key, ns } = leaving
  const moved = engine.whereNow(leaving)
  const { dataOf } = store.getState()
  if (!moved.length || dataOf === null || !key.includes(dataOf.toUpperCase())) return true
  const write = (draft: PlannerDraft) => {
    for (const { line, cells } of moved)
      for (const { item, field, value } of cells) {
        // Another line's may stand there.
        if (value === null && (extRecord(draft, ns, item)?.[field] ?? null) === null) continue
        // That of a month says since when its page is there, and so which page it lies behind.
        const fields = { [field]: value ?? undefined, ...(!line.page && { t: toIsoSeconds(new Date()) }) }
        if (extRecord(draft, ns, item)) extPatch(draft, ns, item, fields)
        else extSet(draft, ns, item, fields)
      }
  }
  const written = moved.flatMap(({ from, line, cells }) => {
    const at = cellsOf(from).findIndex(({ field }) => editKeyOf(ns, from, field) === editKey)
    return at < 0 ? [] : [{ line, to: editKeyOf(ns, line, cells[at]!.field), text: cellText(cells[at]!.value) }]
  })[0]
  if (written && !isShownPlace(written.line, written.line.at)) return false
  if (!written) {
    store.stepScoped(undoLabel('edit'), 'makeWay', write)
    return true
  }
  noteLineGoes()
  store.setTypingScope(written.to)
  store.stepEdit(undoLabel('edit'), write, true)
  beginEdit(written.to)
  goOnWith(written.text)
  return true
}

const editKeyOf = (ns: string, { list, page, at }: ListLine, field: string) =>
  list === 'ledger' ? insertEditKey(page!, field) : planEditKey(ns.replace('month-', ''), `${list}${at}`)
