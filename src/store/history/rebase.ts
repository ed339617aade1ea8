// Bringing a step up to date when the planner changed outside of the history: undo and redo then move only what the person did.
import { produce } from '../../core/base/produce.ts'
import { editedKeys } from '../../core/base/tables.ts'
import { editDayRecord } from '../../core/edits/day.ts'
import { LEDGER_ROWS, ledgerRowFields } from '../../core/inserts/kinds.ts'
import { INSERT_NS_RE } from '../../core/inserts/pages.ts'
import { replacedTaskIds, trackMoves } from '../../core/merge/moves.ts'
import { mergeBookData, mergeFields } from '../../core/merge/planner.ts'
import { extEntries, extPatch, extRecord } from '../../core/records/ext-bag.ts'
import type { DayKey, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { ruleOfOccurrence } from '../../core/repeats/repeating-tasks.ts'
import type { HistoryStep } from '../types.ts'

/**
 * The step now that its near end has become `now`: the other end takes the same change in, following what the step moved to another
 * day or replaced. `ownSince`: it is the same person who has gone on since.
 */
export function rebaseStep(
  step: HistoryStep,
  near: 'before' | 'after',
  now: PlannerData,
  ownSince = false,
): HistoryStep {
  const old = step[near]
  if (old === now) return step
  const far = near === 'after' ? 'before' : 'after'
  const days = editedKeys(old.days, now.days)
  const moves = trackMoves(step[far], old, now, days, (day) => new Set(idsReplacedBy(step, day)))
  const touched = moves.touched.length ? new Set([...days, ...moves.touched]) : days
  const merged = mergeBookData(step[far], moves.base, moves.theirs, touched, ownSince)
  const kept = ownSince ? merged : keepAddedWords(merged, moves.base, moves.theirs, touched)
  return { ...step, [near]: now, [far]: keepRewrittenLedgerRows(kept, step[far], old, now) }
}

/** What somebody else has added in a task or a note outlasts the step that made it, as it does in any other text. */
function keepAddedWords(merged: PlannerData, old: PlannerData, now: PlannerData, days: Iterable<DayKey>): PlannerData {
  const added = [...days].flatMap((day) =>
    (['tasks', 'notes'] as const).flatMap((list) => {
      const before = new Map(old.days[day]?.[list].map((item) => [item.id, item]))
      const there = new Set(merged.days[day]?.[list].map(({ id }) => id))
      return (now.days[day]?.[list] ?? []).flatMap((item) => {
        const known = before.get(item.id)
        if (!known || known.text === item.text || there.has(item.id)) return []
        const left = mergeFields({ ...item, text: '' }, known, item)
        return left.text.trim() ? [{ day, list, left }] : []
      })
    }),
  )
  if (!added.length) return merged
  return produce(merged, (data) => {
    for (const { day, list, left } of added)
      editDayRecord(data as PlannerDraft, day, (record) => void (record[list] as object[]).push(left))
  })
}

/** An amount never gets back the sign or the item of another one: a row that was written since comes back whole or not at all. */
function keepRewrittenLedgerRows(merged: PlannerData, far: PlannerData, old: PlannerData, now: PlannerData) {
  const rewritten = editedKeys(old.ext, now.ext)
    .filter((ns) => INSERT_NS_RE.test(ns))
    .flatMap((ns) =>
      extEntries(now, ns).flatMap(([id, page]) => {
        const [then, before] = [extRecord(old, ns, id), extRecord(far, ns, id)]
        if (!then || !before || then === page || then === before || !extRecord(merged, ns, id)) return []
        const fields = Array.from({ length: LEDGER_ROWS }, (_, row) => ledgerRowFields(row)).filter(
          (names) =>
            names.some((name) => then[name] !== page[name]) && names.some((name) => then[name] !== before[name]),
        )
        return fields.length
          ? [{ ns, id, row: Object.fromEntries(fields.flat().map((name) => [name, page[name]])) }]
          : []
      }),
    )
  if (!rewritten.length) return merged
  return produce(merged, (data) => {
    for (const { ns, id, row } of rewritten) extPatch(data as PlannerDraft, ns, id, row)
  })
}

function idsReplacedBy({ before, after }: HistoryStep, day: string): readonly string[] {
  return replacedTaskIds(before, after, day, (data, id) => ruleOfOccurrence(data, day, id) !== null)
}
