// Somebody else has begun to write in the same free line of a month or a ledger, and stays there. What was written here goes on in the
// next free line, and the caret with it.
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { extPatch, extRecord, extSet } from '../../core/records/ext-bag.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { cellsOf, cellText, type ListLine } from '../../core/sync/list-lines.ts'
import { insertEditKey, planEditKey } from '../../store/edit-keys.ts'
import { undoLabel } from '../../store/history/labels.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { afterSyllable, beginEdit, goOnWith } from '../../ui/state/editing.ts'
import type { SyncEngine } from '../engine/engine.ts'
import type { LeavingLine } from '../engine/leaving-line.ts'

export function makeWay(
  engine: SyncEngine,
  store: PlannerStore,
  from: LeavingLine,
  editingKey: () => string | null,
): void {
  // A syllable is finished where it was begun.
  afterSyllable(() => {
    goAlong(engine, store, from, editingKey())
    engine.standAside()
  })
}

function goAlong(
  engine: SyncEngine,
  store: PlannerStore,
  { key, ns, line }: LeavingLine,
  editKey: string | null,
): void {
  const now = engine.whereNow({ key, ns, line })
  const written = cellsOf(line).findIndex(({ field }) => editKeyOf(ns, line, field) === editKey)
  const { dataOf } = store.getState()
  const isOpen = dataOf !== null && key.includes(dataOf.toUpperCase())
  if (!now || now.line.at === line.at || written < 0 || !isOpen) return
  const { field, value } = now.cells[written]!
  const to = editKeyOf(ns, now.line, field)
  store.setTypingScope(to)
  const write = (draft: PlannerDraft) => {
    for (const { item, field, value } of now.cells) {
      if (value === null) continue
      // That of a month says since when its page is there, and so which page it lies behind.
      const fields = { [field]: value, ...(!line.page && { t: toIsoSeconds(new Date()) }) }
      if (extRecord(draft, ns, item)) extPatch(draft, ns, item, fields)
      else extSet(draft, ns, item, fields)
    }
  }
  store.stepEdit(undoLabel('edit'), write, true)
  beginEdit(to)
  goOnWith(cellText(value))
}

const editKeyOf = (ns: string, { list, page, at }: ListLine, field: string) =>
  list === 'ledger' ? insertEditKey(page!, field) : planEditKey(ns.replace('month-', ''), `${list}${at}`)
