// Two have written or painted different things in one place, such as a word of a line, the amount of a ledger's row or ten minutes of a
// timetable, and neither had seen the other's. The later one counts, as everywhere. Whoever made the other one is told what it was.
import { dateLineText } from '../../core/calendar/date-texts.ts'
import { ledgerCurrencyOf } from '../../core/ledger/money.ts'
import { ledgerEntryText } from '../../core/ledger/texts.ts'
import { EMPTY_SLOT, SLOT_COUNT } from '../../core/records/day.ts'
import { defaultPrefs } from '../../core/records/planner.ts'
import { buildPrefs } from '../../core/sync/build.ts'
import { editsBeside, lostWords } from '../../core/sync/joint-lines.ts'
import { othersPen, paintedOver } from '../../core/sync/joint-lists.ts'
import { entriesLost, isLost, type LostEntry } from '../../core/sync/joint-values.ts'
import { amountsYielding, editsInRows, lostFrom, type LostValue, valuesLost } from '../../core/sync/joint-rows.ts'
import { prefsKey } from '../../core/sync/keys.ts'
import { BESIDE, type RecordState } from '../../core/sync/state.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { paintedTimes } from '../../core/timetable/day-options.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'
import { BEING_WRITTEN_MS } from './others-lines.ts'

/** Until it is told. */
export interface Lost {
  readonly values: Map<string, { readonly entry: RecordEntry; readonly value: LostValue }>
  /** Of the lines in which two have written, the words that had given way before. */
  readonly words: Map<RecordEntry, ReadonlyMap<string, string>>
  /** Payments, budgets and goals. */
  readonly entered: Map<string, { readonly entry: RecordEntry; readonly value: LostEntry }>
  /** Rows of a ledger that were brought into the group. */
  readonly brought: Set<string>
  /** The pens of a day's cells. */
  readonly painted: Map<RecordEntry, number[]>
}

/** Before another device's write is merged. */
export function noteLost(core: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  const { memory, table, timers } = core
  const { values, words, entered, brought, painted } = memory.lost
  const { node } = table.clock
  for (const value of valuesLost(entry.pk, entry.state, theirs, node))
    values.set(`${entry.key} ${value.path} ${value.name}`, { entry, value })
  for (const value of entriesLost(entry.pk, entry.state, theirs, node))
    entered.set(`${entry.key} ${value.item} ${value.field}`, { entry, value })
  for (const text of amountsYielding(entry.pk, entry.state, theirs, node)) brought.add(text)
  if (!words.has(entry) && (entry.state.c[BESIDE] || theirs.c[BESIDE])) words.set(entry, wordsLost(entry, node))
  for (const [slot, pen] of paintedOver(entry.pk, entry.state, theirs, node)) {
    if (!painted.has(entry)) painted.set(entry, Array<number>(SLOT_COUNT).fill(EMPTY_SLOT))
    painted.get(entry)![slot] = pen
  }
  // Both may still be at it: in the end it may be the same, or the one from here.
  if (core.hasTimers && values.size + words.size + entered.size + brought.size + painted.size)
    timers.set('lost', BEING_WRITTEN_MS, () => tellLost(core))
}

function wordsLost({ pk, state }: RecordEntry, node: string): Map<string, string> {
  const lines = [...editsBeside(pk, state), ...editsInRows(pk, state)]
  return new Map(
    lines.flatMap(([path, edits]) =>
      Array.from(lostWords(edits, node), ([words, line]): [string, string] => [`${path} ${words}`, line]),
    ),
  )
}

function tellLost(core: EngineCore): void {
  const { values, words, entered, brought, painted } = core.memory.lost
  const { node } = core.table.clock
  const told = [
    ...Array.from(values.values(), ({ entry, value }) => lostFrom(entry.pk, entry.state, value, node)),
    ...Array.from(words, ([entry, before]) =>
      Array.from(wordsLost(entry, node), ([name, line]) => (before.has(name) ? null : line)),
    ).flat(),
  ]
  const entries = [...entered.values()].filter(({ entry, value }) => isLost(entry.state, value, node))
  const [own, had] = [false, true].map((isBrought) =>
    entries.filter(({ value }) => value.isBrought === isBrought).map(({ entry, value }) => entryText(entry, value)),
  ) as [string[], string[]]
  const lost = {
    texts: [...new Set([...told.filter((text) => text !== null), ...own])],
    brought: [...brought, ...had],
    painted: Array.from(painted, ([entry, pens]) => timesLost(core, entry, pens)).filter(Boolean),
  }
  for (const noted of [values, words, entered, brought, painted]) noted.clear()
  if (Object.values(lost).some(({ length }) => length)) core.emit({ type: 'lost', lost })
}

function entryText({ state }: RecordEntry, { item, field, record }: LostEntry): string {
  const cur = state.c.i?.cfg?.f.cur?.[0]
  const currency = ledgerCurrencyOf({ cur: cur === 'KRW' || cur === 'USD' ? cur : null }, currentLanguage())
  return ledgerEntryText(item, field, record, currency)
}

/** Empty where it shows after all, or something else that was painted here since. */
function timesLost({ table }: EngineCore, { pk, state }: RecordEntry, pens: readonly number[]): string {
  if (pk.kind !== 'day') return ''
  const prefs = table.get(prefsKey(pk.bookId))
  const lost = pens.map((pen, slot) => {
    const now = pen === EMPTY_SLOT ? undefined : othersPen(state, slot, table.clock.node)
    return now === undefined || now === pen ? EMPTY_SLOT : pen
  })
  const times = paintedTimes(lost, ((prefs && buildPrefs(prefs.state)) ?? defaultPrefs()).categories)
  return times.length ? `${dateLineText(pk.date, 'monthDay', currentLanguage())} ${times.join(', ')}` : ''
}
