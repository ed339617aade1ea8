// Bringing a step up to date when the planner changed outside of the history: undo and redo then move only what the person did.
import { isUuid } from '../../core/base/ids.ts'
import { produce } from '../../core/base/produce.ts'
import { sameJson } from '../../core/base/same.ts'
import { editedKeys } from '../../core/base/tables.ts'
import { editDayRecord } from '../../core/edits/day.ts'
import { INSERT_FIELDS } from '../../core/inserts/kinds.ts'
import { INSERT_NS_RE } from '../../core/inserts/pages.ts'
import { photoImageNamespace } from '../../core/inserts/photos.ts'
import { goesOnFrom } from '../../core/joint-text/goes-on-from.ts'
import { isLineInRecord, isLongRecordText } from '../../core/joint-text/long-texts.ts'
import { replacedTaskIds, type TrackedMoves, trackMoves } from '../../core/merge/moves.ts'
import { mergeBookData, mergeExtRecord, mergeFields } from '../../core/merge/planner.ts'
import { extEntries, extRecord, extSet } from '../../core/records/ext-bag.ts'
import type { DayKey, ExtRecord, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { ruleOfOccurrence } from '../../core/repeats/repeating-tasks.ts'
import type { HistoryStep } from '../types.ts'
import { bringLinesBack } from './lines-back.ts'
import { withPagesOf } from './moved-pages.ts'

/**
 * The step now that its near end has become `now`: the other end takes the same change in, following what the step moved to another
 * day or replaced. `ownSince`: it is the same person who has gone on since. `back`: what comes back gets its own lines again.
 */
export function rebaseStep(
  step: HistoryStep,
  near: 'before' | 'after',
  now: PlannerData,
  ownSince = false,
  back = ownSince,
): HistoryStep {
  const old = step[near]
  if (old === now) return step
  const far = near === 'after' ? 'before' : 'after'
  const days = editedKeys(old.days, now.days)
  const moves = movesOf(step, near, now, days)
  const touched = moves.touched.length ? new Set([...days, ...moves.touched]) : days
  const merged = mergeBookData(step[far], moves.base, moves.theirs, touched, back)
  if (ownSince) return { ...step, [near]: now, [far]: bringLinesBack(merged, step[far], old, now) }
  const kept = keepAddedWords(merged, moves.base, moves.theirs, touched)
  const all = keepWrittenRecords(kept, step[far], moves.base, moves.theirs)
  return { ...step, [near]: now, [far]: bringLinesBack(all, step[far], old, now) }
}

/** Both sides of what came after the step, as if the step had moved nothing. */
export function movesOf(
  step: HistoryStep,
  near: 'before' | 'after',
  now: PlannerData,
  days = editedKeys(step[near].days, now.days),
): TrackedMoves {
  const far = step[near === 'after' ? 'before' : 'after']
  const [old, since] = withPagesOf(far, step[near], now)
  const isMoved = old !== step[near]
  const changed = isMoved
    ? [...new Set([...days, ...editedKeys(step[near].days, old.days), ...editedKeys(now.days, since.days)])]
    : days
  const moves = trackMoves(far, old, since, changed, (day) => new Set(idsReplacedBy(step, day)))
  return isMoved ? { ...moves, touched: [...new Set([...changed, ...moves.touched])] } : moves
}

interface Item {
  readonly id: string
  readonly text?: string
  readonly title?: string
  readonly dt?: string | undefined
}
const wordsOf = ({ text = '', title = '', dt = '' }: Item) => text + title + dt

/** What somebody else has added in a task, a note or a D-day outlasts the step that made it, as it does in any other text. */
function keepAddedWords(merged: PlannerData, old: PlannerData, now: PlannerData, days: Iterable<DayKey>): PlannerData {
  const added = [...days].flatMap((day) =>
    (['tasks', 'notes', 'ddays'] as const).flatMap((list) => {
      const before = new Map<string, Item>(old.days[day]?.[list].map((item) => [item.id, item]))
      const there = new Set(merged.days[day]?.[list].map(({ id }) => id))
      return (now.days[day]?.[list] ?? []).flatMap((item: Item) => {
        const known = before.get(item.id)
        if (!known || wordsOf(known) === wordsOf(item) || there.has(item.id)) return []
        const { text, title } = item
        const blank = { ...item, ...(text && { text: '' }), ...(title && { title: '' }), dt: undefined }
        const left = mergeFields<Item>(blank, known, item)
        if (!wordsOf(left).trim()) return []
        // Nobody sees the details of a task without words.
        return [{ day, list, left: left.dt && !left.text ? { ...left, text } : left }]
      })
    }),
  )
  if (!added.length) return merged
  return produce(merged, (data) => {
    for (const { day, list, left } of added)
      editDayRecord(data as PlannerDraft, day, (record) => void (record[list] as object[]).push(left))
  })
}

const isWritten = (ns: string, name: string, record: ExtRecord) =>
  isLongRecordText(ns, name, record) ||
  isLineInRecord(ns, name, record) ||
  (INSERT_NS_RE.test(ns) && INSERT_FIELDS.includes(name))

/**
 * The same for a record, be it a page, a pad or a month's goals: undo takes back what was written by the step that made it, and redo writes that
 * beside what has come there since. Where others have written nothing, but moved it, say, it stays as it is.
 */
function keepWrittenRecords(merged: PlannerData, far: PlannerData, old: PlannerData, now: PlannerData): PlannerData {
  const kept = editedKeys(old.ext, now.ext).flatMap((ns) =>
    extEntries(now, ns).flatMap(([id, record]) => {
      const [before, then] = [extRecord(far, ns, id), extRecord(old, ns, id)]
      if (!before === !then || sameJson(then, record)) return []
      const written = (item: ExtRecord) => Object.entries(item).filter(([name]) => isWritten(ns, name, item))
      const made = then ?? record
      const blank: ExtRecord = { ...made, ...Object.fromEntries(written(made).map(([name]) => [name, undefined])) }
      // What was deleted may be there again, with the words that somebody else has added.
      const isThere = ([name, words]: [string, unknown]) =>
        isUuid(id) ? !!record[name] : goesOnFrom(String(record[name]), String(words))
      const known = then ?? { ...blank, ...Object.fromEntries(written(before!).filter(isThere)) }
      const left = mergeExtRecord(ns)(before ?? blank, known, record, id)!
      return [{ ns, id, left: written(left).length ? left : record }]
    }),
  )
  if (!kept.length) return merged
  return produce(merged, (data) => {
    for (const { ns, id, left } of kept) {
      extSet(data as PlannerDraft, ns, id, left)
      if (typeof left.img !== 'string') continue
      const picture = photoImageNamespace(left.img)
      for (const [part, image] of extEntries(now, picture)) extSet(data as PlannerDraft, picture, part, image)
    }
  })
}

function idsReplacedBy({ before, after }: HistoryStep, day: string): readonly string[] {
  return replacedTaskIds(before, after, day, (data, id) => ruleOfOccurrence(data, day, id) !== null)
}
