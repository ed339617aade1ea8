// Somebody else has begun to write in the same free line of a month or a ledger, and stays there. What was written here goes on in the
// next free line, and the caret with it.
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { extPatch, extRecord, extSet } from '../../core/records/ext-bag.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { cellsOf, type ListLine, nextFreeLine } from '../../core/sync/list-lines.ts'
import { insertEditKey, planEditKey } from '../../store/edit-keys.ts'
import { undoLabel } from '../../store/history/labels.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { afterSyllable, beginEdit, goOnWith } from '../../ui/state/editing.ts'
import type { SyncEngine } from '../engine/engine.ts'
import type { OwnLine } from '../engine/own-lines.ts'

export function makeWay(engine: SyncEngine, store: PlannerStore, own: OwnLine, editingKey: () => string | null): void {
  // A syllable is finished where it was begun.
  afterSyllable(() => moveLine(engine, store, own, editingKey()))
}

function moveLine(engine: SyncEngine, store: PlannerStore, own: OwnLine, editKey: string | null): void {
  const { ns, line } = own
  const texts = engine.textsOf(own)
  const { data, dataOf } = store.getState()
  const isOpen = dataOf !== null && own.key.includes(dataOf.toUpperCase())
  const read = (item: string, field: string) => extRecord(data, ns, item)?.[field] || engine.readCell(own, item, field)
  const free = isOpen && nextFreeLine(line, read)
  if (!free) return engine.standAside(own, true)
  const cells = cellsOf(line).map(({ item, field }, at) => ({
    text: texts.get(`${item}/${field}`),
    to: cellsOf(free)[at]!,
  }))
  const keyOf = (at: number) => editKeyOf(ns, free, cells[at]!.to.field)
  const written = cellsOf(line).findIndex(({ field }) => editKeyOf(ns, line, field) === editKey)
  const write = (draft: PlannerDraft) => {
    for (const { text, to } of cells) {
      if (!text) continue
      // That of a ledger says since when its page is there, and so which page it lies behind.
      const fields = { [to.field]: text, ...(!free.page && { t: toIsoSeconds(new Date()) }) }
      if (extRecord(draft, ns, to.item)) extPatch(draft, ns, to.item, fields)
      else extSet(draft, ns, to.item, fields)
    }
  }
  if (written >= 0) store.setTypingScope(keyOf(written))
  if (written >= 0) store.stepEdit(undoLabel('edit'), write, true)
  else store.stepScoped(undoLabel('edit'), 'makeWay', write)
  if (written >= 0) {
    beginEdit(keyOf(written))
    goOnWith(cells[written]!.text ?? '')
  }
  engine.standAside(own, false)
}

const editKeyOf = (ns: string, { list, page, at }: ListLine, field: string) =>
  list === 'ledger' ? insertEditKey(page!, field) : planEditKey(ns.replace('month-', ''), `${list}${at}`)
