// Records as a fault, another version or a hand in the file might leave them.
import { isRecord } from '../src/core/base/json.ts'
import { mondayOfKey } from '../src/core/calendar/day-key.ts'
import { bookToText, parseBookText } from '../src/core/records/planner.ts'
import type { DayKey, ExtBag, PlannerData } from '../src/core/records/types.ts'
import { weekDiaryNamespace } from '../src/core/weekly/diary.ts'

// oxfmt-ignore
const odd: readonly unknown[] = [
  undefined, null, true, 0, -1, 0.5, 1e9, -1e300, '', 'x', 'constructor', '__proto__', '0000-00-00', '9999-12-31', '0001-01-01', 'd:', 'i:m:',
  'base/constructor', '\ud83d', '긴 글 '.repeat(2000), [], [null], [[]], ['x', 7, {}], {}, { toString: 1, valueOf: 1 }, { at: 7, kind: 'x', length: 1e9 },
]

/** Members that many records may have, and that most do without. */
const optional =
  'z r s e n pr fold look pp mods dd due rp tm wd name from to cl cats paid ft cap a-text crop title text v'.split(' ')

const looks = [
  { w: 'todo', m: 'events' },
  { w: 'ledger', m: 'todo' },
  { w: 'diary', m: 'ledger' },
  { w: 'todo', w2: 'diary', m: 'ledger', mc: 'amt' },
]

/**
 * The planner with the kinds that one has only beside a partner's plan or a calendar of the device, or after choices of its own.
 * `look` counts through the looks of its weeks and months.
 */
export function withRareKinds(data: PlannerData, day: DayKey, look: number): PlannerData {
  return { ...data, ext: { ...data.ext, ...rareKinds(data, day), looks: { pages: looks[look % looks.length]! } } }
}

function rareKinds({ days }: PlannerData, day: DayKey): ExtBag {
  const [first, second, third] = days[day]!.tasks.map(({ id }) => id)
  const t = `${day}T09:00:00Z`
  const pen = { name: '옛 펜', hex: 'AABBCC', counts: true }
  const link = { key: 'event', own: true, src: 'home', via: null, t: '치과', d: day, tm: '09:00', ed: null, st: 'on' }
  return {
    prefs: {
      sleepNight: { v: 1 },
      statsHeadline: { v: 'tasks' },
      dateStyle: { v: 'dots', lang: 'ko' },
      habitDaily: { v: 1 },
    },
    paper: { font: { hf: 'classic', t } },
    diary: { set: { mods: 'dday,cm' } },
    [weekDiaryNamespace(day)]: {
      [day]: { text: '걸어서 집에 왔다.', wx: 'rain', mood: 'calm', t },
      [`w:${mondayOfKey(day)}`]: { line: '비가 잦은 주', star: 3, t },
    },
    shown: { [day]: {} },
    'pens-retired': { 900: { ...pen, next: 1 } },
    'pens-known': { 901: pen },
    partner: { link: { c: 'a'.repeat(22), p: 'plan', n: '파트너', pi: 'partner', made: t } },
    'partner-items': { item: { t: first, d: day, ty: 'quiz', m: 30, n: 20, u: 'https://a.example/item' } },
    'partner-marks': {
      item: { s: 'completed', at: t, pm: true, mk: 1, t: first, c: [`${day}/3`], cat: 0, ss: [[t, t]] },
    },
    callink: { [second!]: link, [third!]: { ...link, own: false, st: 'ask' } },
    calview: { cfg: { on: true }, log: { l: [{ at: t, n: 1 }] }, 'lease-home': { dev: 'phone', at: 1 } },
  }
}

/** The planner's file, in which this share of the records has a value that does not belong there. It can still be read. */
export function damagedText(data: PlannerData, random: () => number, share: number) {
  const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!
  const file = JSON.parse(bookToText(data)) as DamagedFile
  const harms: string[] = []

  function harm(all: readonly Member[]): () => void {
    const [{ holder, name, path }, value] = [oneOf(all), oneOf(odd)]
    const before = holder[name]
    if (value === undefined) delete holder[name]
    else holder[name] = structuredClone(value)
    harms.push(`${path} = ${JSON.stringify(value)?.slice(0, 40)}`)
    return () => void (harms.pop(), (holder[name] = before))
  }

  for (const [ns, records] of Object.entries(file.ext))
    for (const record of Object.values(records)) {
      if (random() >= share) continue
      const absent = { holder: record, name: oneOf(optional) }
      const all = [...membersOf(record, ns), { ...absent, path: `${ns}.${absent.name}` }]
      if (random() < 0.3) all.splice(0, all.length - 1)
      harm(all)
    }
  // A value of another type in one of these costs the whole file: the program then leaves it alone.
  const strict = [...Object.entries(file.days), ...Object.entries(file.weeks), ['prefs', file.prefs] as const]
  for (const [key, record] of strict)
    for (let tries = 0; tries < 6 * share; tries++) {
      const name = oneOf(Object.keys(record))
      const undo = harm([
        { holder: record, name, path: `${key}.${name}` },
        ...membersOf(record[name], `${key}.${name}`),
      ])
      if (!canBeRead({ ...file, ext: {} })) undo()
    }
  return { text: JSON.stringify(file), harms }
}

function canBeRead(file: object): boolean {
  try {
    return Boolean(parseBookText(JSON.stringify(file)))
  } catch {
    return false
  }
}

type Table = Record<string, Member['holder']>

interface DamagedFile extends Record<'days' | 'weeks', Table> {
  readonly ext: Record<string, Table>
  readonly prefs: Member['holder']
}

interface Member {
  readonly holder: Record<string, unknown>
  readonly name: string
  readonly path: string
}

function membersOf(value: unknown, within: string): Member[] {
  if (!isRecord(value) && !Array.isArray(value)) return []
  const holder = value as Member['holder']
  return Object.keys(holder).flatMap((name) => {
    const path = `${within}.${name}`
    return [{ holder, name, path }, ...membersOf(holder[name], path)]
  })
}
