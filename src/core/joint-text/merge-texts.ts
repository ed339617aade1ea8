// What two did to one text, put together.
import { edited, withRows } from './edit.ts'
import { joined } from './join.ts'
import { fitForLogs, type Logs, textOf, ticksOf, type Version, versionOf } from './logs.ts'

/** A text to which two have done different things since they both had `base`. */
export function mergeTexts(ours: string, base: string, theirs: string): string {
  if (ours === base || ours === theirs) return theirs
  return theirs === base ? ours : handedOver(apartFrom(base), ours, theirs).stored.text
}

interface Side {
  readonly logs: Logs
  readonly version: Version
  readonly text: string
}

/** A text that is stored, where others may write in it, and the same one in a field that goes on with its own. */
export interface ApartTexts {
  readonly stored: Side
  readonly own: Side
}

export function apartFrom(text: string): ApartTexts {
  // The names are those of writers, which are hexadecimal.
  const logs: Logs = { 0: [[fitForLogs(text), '', 0, 1]] }
  const both = { logs, version: versionOf(logs), text }
  return { stored: both, own: both }
}

/**
 * What is to be stored once the field hands its text over, maybe not for the last time. Each letter stays the one that it was: two texts that have
 * grown apart no longer tell which that is.
 */
export function handedOver(apart: ApartTexts, storedNow: string, ownNow: string): ApartTexts {
  const stored = writtenOn(apart.stored, storedNow, '1')
  const own = writtenOn({ ...apart.own, logs: stored.logs }, ownNow, '2')
  const logs = joined(own.logs, stored, own)
  return { stored: { logs, version: versionOf(logs), text: textOf(logs) }, own }
}

function writtenOn(side: Side, text: string, writer: string): Side {
  const from = withRows(side, text)
  const logs = edited(from.logs, from.version, from.text, text, writer)
  return { logs, version: { ...from.version, ...(logs[writer] && { [writer]: ticksOf(logs[writer]) }) }, text }
}
