// Tells the engine of edits, saves and the field that is being written, as they happen.
import { isDayKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import { TEXT_BOX_NS_PATTERN } from '../../core/inserts/attachments.ts'
import { insertTaskAt } from '../../core/inserts/insert-tasks.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { LEDGER_NS } from '../../core/ledger/records.ts'
import { monthNamespaceOf } from '../../core/month-plan/plan.ts'
import { MEMO_COUNT } from '../../core/records/day.ts'
import { extNames, extRecord } from '../../core/records/ext-bag.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { timeLogNamespaceOf } from '../../core/time-log/time-log.ts'
import { weekDiaryNamespace } from '../../core/weekly/diary.ts'
import type { EditTarget } from '../../core/sync/edit-targets.ts'
import { dayKey, extKey, prefsKey, weekKey } from '../../core/sync/keys.ts'
import { changedRecordKeys } from '../../core/sync/planner-parts.ts'
import { parseFieldKey } from '../../store/edit-keys.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { answerOthersWords } from '../../ui/state/edit-marks.ts'
import type { SyncEngine } from '../engine/engine.ts'

/**
 * `onEditingChange` answers the function that ends the listening, which `detach` calls along with
 * the other stops.
 */
export interface EditKeySource {
  editingKey(): string | null
  onEditingChange(listener: () => void): () => void
}

export interface LiveHooks {
  /** As if a key had been pressed in the field that is being written. */
  typed(): void
  detach(): void
}

/**
 * Ties one engine to one store until `detach` is called. The engine is told two things: where
 * somebody is writing now, through `setEditing`, and which records have changed, through
 * `liveEdit`.
 */
export function attachLiveHooks(engine: SyncEngine, store: PlannerStore, keys: EditKeySource): LiveHooks {
  const targetOf = (key: string | null) => {
    const { data, dataOf } = store.getState()
    // A key of another shape gets null from each of these, so the first that knows the key
    // decides. `editTargetOf` stands last because it takes whatever `parseFieldKey` can read.
    return (
      insertTargetOf(key, dataOf, data) ??
      planTargetOf(key, dataOf) ??
      textBoxTargetOf(key, dataOf, data) ??
      ledgerNoteTargetOf(key, dataOf) ??
      timeLogTargetOf(key, dataOf) ??
      taskDetailTargetOf(key, dataOf) ??
      weekTargetOf(key, dataOf) ??
      editTargetOf(key, dataOf)
    )
  }
  // The D-day in the settings counts only when no edit key leads to a target.
  const target = () => targetOf(keys.editingKey()) ?? savedDDayTarget(store)
  const follow = () => engine.setEditing(target())
  const typed = () => engine.liveEdit([target()?.key ?? ''])

  // The planner is saved also when the engine's storage fails; the next cycle says that it does.
  store.setBeforeSave(() => engine.storageBehind && engine.flushLive().catch(() => {}))
  // True only if the engine has come to rest after the pull; a pull that ends in any other state
  // counts as not done.
  store.setLatePull(async () => {
    await engine.pullNow()
    return engine.status.state === 'idle'
  })
  store.setInSyncGroup(true)
  // Asks `targetOf` and not `target`: the question is about the field of the given key, and must
  // not fall back on the D-day in the settings.
  answerOthersWords((key, text) => {
    const place = targetOf(key)
    return place && engine.othersWords(place, text)
  })
  // A field may be open already, and the subscriptions below tell only of later changes.
  follow()
  const stops = [
    store.subscribeLocalEdits((before, after) => {
      const { dataOf } = store.getState()
      // The first letter may have made the page that it stands on.
      follow()
      // `before` goes along so that the engine has the state from which these records were
      // changed. Without a planner there is no id to build record keys from.
      if (dataOf !== null) engine.liveEdit(changedRecordKeys(dataOf, before, after), before)
    }),
    store.subscribeSaving(engine.noteSaving),
    store.subscribeSaved(engine.noteSaved),
    store.subscribe(
      (now, before) => (now.dataOf !== before.dataOf || now.editingDDay !== before.editingDDay) && follow(),
    ),
    keys.onEditingChange(follow),
  ]

  return {
    typed,
    // The subscriptions end first: one that still ran could call `follow` and set a target again
    // after `setEditing(null)`.
    detach() {
      for (const stop of stops) stop()
      store.setBeforeSave(null)
      store.setLatePull(null)
      store.setInSyncGroup(false)
      answerOthersWords(null)
      engine.setEditing(null)
    },
  }
}

/** Its name is written in the settings, where nothing has an edit key. */
function savedDDayTarget(store: PlannerStore): EditTarget | null {
  // Its record lies under the planner's preferences, whereas the D-day of a day, in
  // `editTargetOf`, has the same collection name under that day's key.
  const { dataOf, editingDDay: item } = store.getState()
  return dataOf !== null && item !== null ? { key: prefsKey(dataOf), coll: 'ddays', item, field: 'title' } : null
}

/** A cell of a ledger, a task of a list, or one of the long texts: a title, a diary, a note, a day of a plan. */
function insertTargetOf(editKey: string | null, bookId: string | null, data: PlannerData): EditTarget | null {
  // `ins|A|li0` gives page A and field `li0` with no row. `ins|A|task3` also gives row "3", which
  // is looked up as task 3 of that page, with `text` as its field. The row is a string, so the "0"
  // of `task0` still counts as one.
  const [, pageId, field, row] =
    /^ins\|([^|]+)\|(l[ica]\d+|task(\d+)|title|text|line|by|cm|cue|sum|[cd]\d+)$/.exec(editKey ?? '') ?? []
  if (!pageId || !field || bookId === null) return null
  const record = row ? insertTaskAt(data, pageId, Number(row)) : findInsertPage(data, pageId)
  if (!record) return null
  // The namespace comes from the record that was found, so a page that does not exist yet has no
  // target. That is why `follow` runs again after each local edit.
  return { key: extKey(bookId, record.ns), coll: 'i', item: record.id, field: row ? 'text' : field }
}

function ledgerNoteTargetOf(editKey: string | null, bookId: string | null): EditTarget | null {
  // The item keeps its prefix: `lg|w-X|` leads to item `w-X` and field `one`, `lg|m-X|` to item
  // `m-X` and field `next`.
  const [, item, of] = /^lg\|(([mw])-[^|]+)\|/.exec(editKey ?? '') ?? []
  return item && bookId !== null
    ? { key: extKey(bookId, LEDGER_NS), coll: 'i', item, field: of === 'w' ? 'one' : 'next' }
    : null
}

function timeLogTargetOf(editKey: string | null, bookId: string | null): EditTarget | null {
  // Without an edit key both parts are undefined and the answer is null. The day serves twice, to
  // find the namespace and as the id of the record in it.
  const [kind, day] = editKey?.split('|') ?? []
  return kind === 'tlm' && isDayKey(day) && bookId !== null
    ? { key: extKey(bookId, timeLogNamespaceOf(day)), coll: 'i', item: day, field: 'memo' }
    : null
}

function taskDetailTargetOf(editKey: string | null, bookId: string | null): EditTarget | null {
  // Only the first three parts count. The item is the id of a task in that day's record.
  const [kind, day, item] = editKey?.split('|') ?? []
  return kind === 'td' && item && isDayKey(day) && bookId !== null
    ? { key: dayKey(bookId, day), coll: 'tasks', item, field: 'x:dt' }
    : null
}

function textBoxTargetOf(editKey: string | null, bookId: string | null, data: PlannerData): EditTarget | null {
  const [, id] = /^wbox\|(.+)$/.exec(editKey ?? '') ?? []
  // The key does not say in which namespace the box lies, so they are searched for one that holds
  // this id. A box without a record has no target.
  const ns = id && extNames(data, TEXT_BOX_NS_PATTERN).find((name) => extRecord(data, name, id))
  return ns && bookId !== null ? { key: extKey(bookId, ns), coll: 'i', item: id, field: 'text' } : null
}

/** A goal, a to-do, the name of a habit or the memo of a month. */
function planTargetOf(editKey: string | null, bookId: string | null): EditTarget | null {
  const [, month, list, line] = /^mp\|([^|]+)\|(?:(goal|todo|habit)(\d)|memo)$/.exec(editKey ?? '') ?? []
  const ns = month && monthNamespaceOf(month)
  if (!ns || bookId === null) return null
  if (!list) return { key: extKey(bookId, ns), coll: 'i', item: 'memo', field: 'text' }
  // Each habit has a record of its own, while goals and to-dos share one record per list with a
  // field for each line. So `habit2` becomes item `h2`, field `name`, and `goal2` becomes item
  // `goals`, field `t2`.
  const place =
    list === 'habit'
      ? { item: `h${line}`, field: 'name' }
      : { item: list === 'goal' ? 'goals' : 'todo', field: `t${line}` }
  return { key: extKey(bookId, ns), coll: 'i', ...place }
}

/** A day or the line of a week's diary, or a week's review. */
function weekTargetOf(editKey: string | null, bookId: string | null): EditTarget | null {
  // `item` keeps the `w:` and `day` does not. For `wdia|w:2024-05-06` the two differ, which marks
  // the line of the week; for `wdia|2024-05-06` they are equal, which marks the text of a day.
  const [, list, item, day] = /^(wdia|wr)\|((?:w:)?(\d{4}-\d{2}-\d{2}))$/.exec(editKey ?? '') ?? []
  if (!item || !isDayKey(day) || bookId === null) return null
  // A review is kept once a week, so whichever day the key names is brought back to its Monday.
  if (list === 'wr') return { key: weekKey(bookId, mondayOfKey(day)), field: 'review' }
  const isWeek = item !== day
  return { key: extKey(bookId, weekDiaryNamespace(day)), coll: 'i', item, field: isWeek ? 'line' : 'text' }
}

/**
 * Handles the keys that `parseFieldKey` knows, and answers null for others or when no planner is
 * open.
 */
export function editTargetOf(editKey: string | null, bookId: string | null): EditTarget | null {
  const field = parseFieldKey(editKey)
  if (!field || bookId === null) return null
  switch (field.kind) {
    case 'motto':
      return { key: prefsKey(bookId), field: 'mottoText' }
    case 'goal':
      return { key: weekKey(bookId, field.week), field: 'goal' }
    case 'pad':
      return { key: extKey(bookId, field.ns), coll: 'i', item: field.id, field: 'text' }
    case 'comment':
      return { key: dayKey(bookId, field.day), field: 'comment' }
    case 'memo':
    case 'memoTag':
      // Memos below `MEMO_COUNT` have a numbered field each, such as `m0` and its tag `mt0`. From
      // `MEMO_COUNT` on they share `m+` and `mt+`.
      return {
        key: dayKey(bookId, field.day),
        field: `${field.kind === 'memo' ? 'm' : 'mt'}${field.i < MEMO_COUNT ? field.i : '+'}`,
      }
    default:
      // The collection is the kind in the plural, so a `dday` is found in `ddays`. A new kind of
      // field that is a list item of a day needs no case here if its collection is named that way.
      return {
        key: dayKey(bookId, field.day),
        coll: `${field.kind}s`,
        item: field.id,
        field: field.kind === 'dday' ? 'title' : 'text',
      }
  }
}
