// What two did to one text, put together.
import { edited, withRows } from './edit.ts'
import { joined } from './join.ts'
import { fitForLogs, type Logs, textOf, versionOf } from './logs.ts'

/** A text to which two have done different things since they both had `base`. */
export function mergeTexts(ours: string, base: string, theirs: string): string {
  if (ours === base || ours === theirs) return theirs
  if (theirs === base) return ours
  // The names are those of writers, which are hexadecimal.
  const logs: Logs = { 0: [[fitForLogs(base), '', 0, 1]] }
  const [one, other] = [ours, theirs].map((text, at) => {
    const from = withRows({ logs, version: versionOf(logs), text: base }, text)
    return edited(from.logs, from.version, from.text, text, String(at + 1))
  }) as [Logs, Logs]
  const [mine, yours] = [
    { version: versionOf(one), text: ours },
    { version: versionOf(other), text: theirs },
  ]
  return textOf(joined({ ...one, ...other }, mine, yours))
}
