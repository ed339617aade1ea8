// What a planner has beyond an earlier state of it: a few records, where its whole file may be that of ten years.
import { canonicalJson, isRecord, type PlainRecord } from '../base/json.ts'
import { editedKeys } from '../base/tables.ts'
import { encodeDay } from './day.ts'
import { encodePrefs } from './planner.ts'
import type { PlannerData } from './types.ts'

type Table<Member> = Readonly<Record<string, Member>>

/** What `after` has beyond each of those, as a text for `withBookEdits`. */
export function bookEdits(earlier: readonly PlannerData[], after: PlannerData): string {
  const tablesOf = <Name extends 'days' | 'weeks' | 'ext'>(name: Name) => earlier.map((data) => data[name])
  return canonicalJson({
    days: edited(tablesOf('days'), after.days, encodeDay),
    weeks: edited(tablesOf('weeks'), after.weeks, (week) => week),
    ext: edited(tablesOf('ext'), after.ext, (records, ns) => {
      const before = earlier.map(({ ext }) => ext[ns] ?? {})
      return edited(before, records, (record) => record)
    }),
    ...(earlier.every(({ prefs }) => prefs === after.prefs) ? {} : { prefs: encodePrefs(after.prefs) }),
  })
}

/** Null stands for what is gone. */
function edited<Member>(
  earlier: readonly Table<Member>[],
  after: Table<Member>,
  encode: (member: Member, key: string) => unknown,
) {
  const member = (key: string) => (Object.hasOwn(after, key) ? encode(after[key]!, key) : null)
  const keys = earlier.flatMap((before) => editedKeys(before, after))
  return Object.fromEntries(keys.map((key) => [key, member(key)]))
}

/** The file of an earlier state, brought up to the later one. Nobody has checked either text. */
export function withBookEdits(book: string, edits: string): string {
  const [whole, { days, weeks, ext, prefs }] = [JSON.parse(book), JSON.parse(edits)]
  const bag = Object.entries(tableOf(ext)).map(([ns, records]) => [
    ns,
    records && merged(tableOf(whole.ext)[ns], records),
  ])
  return canonicalJson({
    ...whole,
    days: merged(whole.days, days),
    weeks: merged(whole.weeks, weeks),
    ext: merged(whole.ext, Object.fromEntries(bag)),
    prefs: prefs ?? whole.prefs,
  })
}

const tableOf = (value: unknown): PlainRecord => (isRecord(value) ? value : {})

const merged = (table: unknown, edits: unknown): PlainRecord =>
  Object.fromEntries(Object.entries({ ...tableOf(table), ...tableOf(edits) }).filter(([, member]) => member !== null))
