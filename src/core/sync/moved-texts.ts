// A day's own texts, such as its comment, are other texts once their page lies on another day. They keep their letters there: where two move the
// page to the same day, and one of them has written more, each word stands there once.
import { sha256Hex } from '../base/digest.ts'
import type { Log, Logs } from '../joint-text/logs.ts'
import type { DayKey } from '../records/types.ts'
import { type HlcStamp, isYielding } from './clock.ts'

interface MovedText {
  readonly logs: Logs
  readonly stamps: Readonly<Record<string, HlcStamp>>
}

/** Behind the name of each writer stands a number for the way that their letters have come. A letter's own number is lower. */
const NAME = /^([+^]*o?[0-9a-f]+)(\/\d{9})?/

/**
 * The letters have other names on each way: what has left a day again is out there for good, and whoever comes there on another way has not taken
 * it out. Null for what a device has brought into its group, which is known by its name.
 */
export function textOnDay({ logs, stamps }: MovedText, from: DayKey, to: DayKey): MovedText | null {
  if (Object.keys(logs).some((name) => isYielding(name.replace(/^[+^]*o?/, '')))) return null
  const ways = new Map<string, string>()
  const wayAfter = (before: string) => {
    if (!ways.has(before))
      ways.set(before, `/${1e8 + (parseInt(sha256Hex(`${before || from} ${to}`).slice(0, 12), 16) % 9e8)}`)
    return ways.get(before)!
  }
  const named = (name: string) => name.replace(NAME, (_, writer: string, way = '') => writer + wayAfter(way))
  const namedLog = (log: Log) => log.map(([what, writer, ...rest]) => [what, named(writer), ...rest]) as unknown as Log
  const each = <T>(table: Readonly<Record<string, T>>, change: (value: T) => T) =>
    Object.fromEntries(Object.entries(table).map(([name, value]) => [named(name), change(value)]))
  return { logs: each(logs, namedLog), stamps: each(stamps, (stamp) => stamp) }
}
