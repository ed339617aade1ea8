// The settings that meet in a planner, as a table: any two of them stand together in at least one row.
import { mulberry32 } from '../src/core/base/random.ts'
import { HAND_FONT_IDS } from '../src/core/lettering/hand-fonts.ts'

const settings = {
  form: ['desktop', 'phone', 'lyingPhone', 'tablet', 'wideTablet'],
  daily: ['daily', 'tasks', 'tlog', 'diary', 'ledger', 'note'],
  hand: HAND_FONT_IDS,
  span: ['goesOn', 'beginsMidweek', 'endsMidweek', 'beginsOnLeapDay', 'clocksChange'],
  weekly: ['todo', 'diary', 'ledger'],
  off: ['no day', 'a weekday', 'a skipped day'],
  scale: [1, 1.25, 1.5],
  weekStart: ['monday', 'sunday'],
  firstHour: [6, 9],
  lang: ['ko', 'en'],
  pages: [1, 2],
  reducedMotion: [false, true],
  /** How many times slower the processor is. */
  slower: [1, 6],
} as const

type Settings = typeof settings
type Name = keyof Settings
export type Row = { readonly [Each in Name]: Settings[Each][number] }
type Part = Partial<Row>

/** Touch forms decide for themselves how many pages they show. */
const canBe = ({ form = 'desktop', pages }: Part) => pages !== 2 || form === 'desktop'

const names = Object.keys(settings) as Name[]
const pairOf = (row: Part, one: Name, other: Name) => `${one} ${row[one]}, ${other} ${row[other]}`

/** Rows are made one by one, each to hold as many pairs as it can that have not met yet. */
function tableOfPairs(): Row[] {
  const random = mulberry32(1)
  const pairs = names.flatMap((one, at) =>
    names
      .slice(at + 1)
      .flatMap((other) => settings[one].flatMap((a) => settings[other].map((b): Part => ({ [one]: a, [other]: b })))),
  )
  const keyOf = (pair: Part) => pairOf(pair, ...(Object.keys(pair) as [Name, Name]))
  const left = new Map(pairs.filter(canBe).map((pair) => [keyOf(pair), pair]))

  const newPairs = (row: Part, name: Name) =>
    names.filter((other) => {
      const [one, two] = names.indexOf(name) < names.indexOf(other) ? [name, other] : [other, name]
      return other !== name && other in row && left.has(pairOf(row, one, two))
    }).length

  function complete(start: Part): { row: Row; meets: number } {
    let [row, meets] = [start, 1]
    const others = names.filter((name) => !(name in start))
    for (const name of others.toSorted(() => random() - 0.5)) {
      const choices = settings[name]
        .map((value) => ({ ...row, [name]: value }))
        .filter(canBe)
        .map((next) => ({ next, found: newPairs(next, name), chance: random() }))
        .toSorted((a, b) => b.found - a.found || a.chance - b.chance)
      row = choices[0]!.next
      meets += choices[0]!.found
    }
    return { row: row as Row, meets }
  }

  const rows: Row[] = []
  while (left.size > 0) {
    const [pair] = left.values()
    const tries = Array.from({ length: 40 }, () => complete(pair!))
    const { row } = tries.reduce((best, each) => (each.meets > best.meets ? each : best))
    rows.push(row)
    for (const [at, one] of names.entries())
      for (const other of names.slice(at + 1)) left.delete(pairOf(row, one, other))
  }
  return rows
}

export const settingsTable: readonly Row[] = tableOfPairs()
