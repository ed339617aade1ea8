// Records as a fault, another version or a hand in the file might leave them.
import { isRecord } from '../src/core/base/json.ts'
import { bookToText } from '../src/core/records/planner.ts'
import type { PlannerData } from '../src/core/records/types.ts'

// oxfmt-ignore
const odd: readonly unknown[] = [
  undefined, null, true, 0, -1, 0.5, 1e9, -1e300, '', 'x', 'constructor', '__proto__', '0000-00-00', '9999-12-31', '0001-01-01', 'd:', 'i:m:',
  'base/constructor', '\ud83d', '긴 글 '.repeat(2000), [], [null], [[]], ['x', 7, {}], {}, { toString: 1, valueOf: 1 }, { at: 7, kind: 'x', length: 1e9 },
]

/** Members that many records may have, and that most do without. */
const optional =
  'z r s e n pr fold look pp mods dd due rp tm wd name from to cl cats paid ft cap a-text crop title text v'.split(' ')

/** The planner's file, in which this share of the subjects' records has one value that does not belong there. */
export function damagedText(data: PlannerData, random: () => number, share: number) {
  const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!
  const ext = structuredClone(data.ext)
  const harms: string[] = []
  for (const [ns, records] of Object.entries(ext))
    for (const record of Object.values(records)) {
      if (random() >= share) continue
      const absent = { holder: record, name: oneOf(optional) }
      const all = [...membersOf(record, ns), { ...absent, path: `${ns}.${absent.name}` }]
      if (random() < 0.3) all.splice(0, all.length - 1)
      const [{ holder, name, path }, value] = [oneOf(all), oneOf(odd)]
      if (value === undefined) delete holder[name]
      else holder[name] = structuredClone(value)
      harms.push(`${path} = ${JSON.stringify(value)?.slice(0, 40)}`)
    }
  return { text: bookToText({ ...data, ext }), harms }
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
