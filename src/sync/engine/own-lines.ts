// Lines with a fixed place that were free when somebody here began to write in them. Another device may have begun there, too: whichever
// has the smaller id stays, and so does whoever was on the server first. The other one's words go on in the next free line.
import type { PlainRecord } from '../../core/base/json.ts'
import { formatCents, parseAmount } from '../../core/ledger/money.ts'
import { type HlcStamp, makeStamp } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import { isMadeOfLine } from '../../core/sync/joint-lines.ts'
import { cellsOf, cellText, isFreeLine, type ListLine, listLineOf } from '../../core/sync/list-lines.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import { bareTable, emptyState, isEmptyState, itemsOf, type RecordState } from '../../core/sync/state.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'

/** Whoever wrote later than this after the last letter here had seen it; the write itself may arrive much later. */
const UNKNOWN_FOR_MS = 2000
const KEPT_MS = 60_000
const MOST_LINES = 64

/** Texts by record and field. */
export type CellTexts = Map<string, string>
const nameOf = (item: string, field: string) => `${item}/${field}`
const namesIn = (line: ListLine) => cellsOf(line).map(({ item, field }) => nameOf(item, field))

export interface OwnLine {
  readonly key: RecordKey
  readonly ns: string
  readonly line: ListLine
  readonly texts: CellTexts
  readonly theirs: CellTexts
  at: number
  stamp: HlcStamp
  /** Other devices may have seen it. */
  isSent: boolean
  /** It waits to make way, as for a syllable that is half made. */
  isLeaving: boolean
}

/** A peer's stamp may be anything. */
const timeOf = (stamp: HlcStamp) => parseInt(stamp.slice(0, 12), 16)

const isSameLine = (a: ListLine, b: ListLine) => a.list === b.list && a.page === b.page && a.at === b.at

/** What the server has taken is no news to the others. */
function linesOf({ lines = [], dirty }: RecordEntry): OwnLine[] {
  if (!dirty) for (const own of lines) own.isSent = true
  return [...lines]
}

function forget(entry: RecordEntry, own: OwnLine): void {
  entry.lines = entry.lines?.filter((each) => each !== own)
}

/**
 * They are stored with their record: somebody may begin there before the program is back. Of an amount alone nobody could tell then whether
 * others had seen it.
 */
export const storedLines = (lines: readonly OwnLine[] = []): PlainRecord[] =>
  lines
    .filter(({ line, texts, isSent }) => !isSent || texts.has(namesIn(line)[0]!))
    .map(({ line, texts, theirs, at, stamp, isSent }) => ({
      line,
      texts: [...texts],
      theirs: [...theirs],
      at,
      stamp,
      ...(isSent && { isSent }),
    }))

export function readLines({ key, pk }: RecordEntry, stored: unknown): OwnLine[] {
  if (!Array.isArray(stored) || pk.kind !== 'ext') return []
  return stored.map(({ line, texts, theirs, at, stamp, isSent }) => {
    const kept = { texts: new Map(texts), theirs: new Map(theirs) } as Pick<OwnLine, 'texts' | 'theirs'>
    return { key, ns: pk.ns, line, ...kept, at, stamp, isSent: isSent === true, isLeaving: false }
  })
}

/** Hears every edit made here, before it is merged. */
export function noteOwnLines(core: EngineCore, entry: RecordEntry, delta: RecordState, shadow?: FlatValue): void {
  const { key, pk } = entry
  if (pk.kind !== 'ext') return
  // What goes with its page, or is undone with it, needs no line any more.
  const isGone = (item: string) => delta.c.i?.[item]?.d !== undefined
  const lines = linesOf(entry).filter(({ line }) => !cellsOf(line).some(({ item }) => isGone(item)))
  const shown = (item: string, field: string) => shadow?.c.i?.find(({ id }) => id === item)?.f[field]
  for (const [, item, { f }] of itemsOf(delta))
    for (const field in f) {
      const line = listLineOf(pk.ns, item, field)
      if (!line) continue
      const [value, stamp] = f[field]!
      const text = cellText(value)
      let own = lines.find((each) => isSameLine(each.line, line))
      if (!own) {
        if (!text || !isFreeLine(line, shown)) continue
        own = {
          key,
          ns: pk.ns,
          line,
          texts: new Map(),
          theirs: new Map(),
          at: 0,
          stamp,
          isSent: true,
          isLeaving: false,
        }
        lines.push(own)
      }
      if (text) own.texts.set(nameOf(item, field), text)
      else own.texts.delete(nameOf(item, field))
      Object.assign(own, { at: core.now(), stamp, isSent: own.isSent && core.isListenedTo })
    }
  entry.lines = lines
    .filter(({ texts, isSent, at }) => texts.size && (!isSent || Math.abs(core.now() - at) < KEPT_MS))
    .slice(-MOST_LINES)
}

/** After another device's write was merged: the edit that brings back what it took the place of. Lines that make way are told of. */
export function keepOwnLines(core: EngineCore, entry: RecordEntry, theirs: RecordState): RecordState | null {
  const { node } = core.table.clock
  const delta = emptyState()
  for (const own of linesOf(entry)) {
    const written = cellsOf(own.line).flatMap(({ item, field, isText }) => {
      const [value, stamp] = theirs.c.i?.[item]?.f[field] ?? []
      return !stamp || stamp.endsWith(node) ? [] : [{ name: nameOf(item, field), text: cellText(value), stamp, isText }]
    })
    for (const { name, text } of written) own.theirs.set(name, text)
    const others = written.filter(({ name, text }) => text !== (own.texts.get(name) ?? ''))
    if (!others.length || own.isLeaving) continue
    const newest = others.reduce((latest, { stamp }) => (stamp > latest ? stamp : latest), '')
    const [words] = namesIn(own.line)
    const mine = own.texts.get(words!)
    const [first] = cellsOf(own.line)
    const [theirWords, wordsAt] = theirs.c.i?.[first!.item]?.f[first!.field] ?? []
    // A draft of an amount does not say what it is for; the record that follows does.
    if (mine && !wordsAt) continue
    const isSeen =
      wordsAt?.endsWith(node) ||
      cellsOf(own.line).some((cell) => isMadeOfLine(theirs, { coll: 'i', ...cell })) ||
      // In a full list the other one's words have come behind these.
      (mine !== undefined && written.some(({ name, text }) => name === words && text.startsWith(`${mine} `)))
    // Other words without a sign of these were begun apart. The same words, or an amount alone, may be either.
    const isLater = own.isSent && timeOf(newest) - timeOf(own.stamp) >= UNKNOWN_FOR_MS
    // Not while the connection has been silent since: what was written here may only now arrive there.
    const isHeard = core.heardAt >= own.at
    if (isSeen || (isLater && (mine ? theirWords === mine : isHeard))) {
      // Whoever wrote it had seen this line.
      forget(entry, own)
      continue
    }
    const isNew = others.some(({ text, isText }) => isText && text.trim())
    const stays = own.isSent && newest.slice(-node.length) > node
    if (isNew && !stays) {
      own.isLeaving = true
      core.emit({ type: 'makes-way', own })
      continue
    }
    // Whoever makes way takes out what stood there, also where an amount has been written since.
    if (!stays && !others.some(({ text, isText }) => isText && !text)) continue
    // Half of two lines would be an amount that nobody has paid.
    const begun = own.theirs.get(words!)
    const isTheirs = isNew && begun && begun !== mine
    const names = isTheirs ? others.map(({ name }) => name) : []
    putTexts(core, entry, delta, own.texts, new Set([...own.texts.keys(), ...names]))
  }
  return isEmptyState(delta) ? null : delta
}

/** The connection has ended. What was written since it last brought anything may never have got through. */
export function doubtLines({ table, heardAt }: EngineCore): void {
  for (const entry of table.where(({ dirty }) => dirty)) {
    entry.unheard ??= makeStamp(Math.max(0, Math.floor(heardAt)), 0, '0'.repeat(16))
    for (const own of entry.lines ?? []) if (own.at > heardAt) own.isSent = false
  }
}

/** What stands in its old place once a line has made way. Where none was free it `stays`, behind the other one's words. */
export function textsInstead(core: EngineCore, entry: RecordEntry, own: OwnLine, stays: boolean): RecordState | null {
  forget(entry, own)
  const delta = emptyState()
  putTexts(core, entry, delta, stays ? bothIn(own) : own.theirs, new Set([...own.texts.keys(), ...namesIn(own.line)]))
  return isEmptyState(delta) ? null : delta
}

/** A ledger counts both amounts; the words tell what was added to the first one, and what it was for. */
function bothIn({ line, texts, theirs }: OwnLine): CellTexts {
  const [words = '', category = '', amount = '', kind = ''] = namesIn(line)
  const isOther = texts.get(category) !== theirs.get(category)
  const added = [texts.get(words), isOther && texts.get(category), texts.get(amount)]
  const said = [theirs.get(words), ...added].filter(Boolean).join(' ')
  const both = new Map([...theirs, [words, said]])
  const amounts = [theirs, texts].map((each) => (each.get(amount) ? parseAmount(each.get(amount), null) : 0))
  const [first, second] = amounts
  const isOneKind = (theirs.get(kind) ?? '') === (texts.get(kind) ?? '')
  if (amount && isOneKind && typeof first === 'number' && second) both.set(amount, formatCents(first + second))
  return both
}

function putTexts(
  { table }: EngineCore,
  entry: RecordEntry,
  delta: RecordState,
  texts: CellTexts,
  names: Iterable<string>,
): void {
  for (const name of names) {
    const [item, field] = name.split('/') as [string, string]
    const text = texts.get(name) || null
    if ((entry.state.c.i?.[item]?.f[field]?.[0] ?? null) === text) continue
    ;((delta.c.i ??= bareTable())[item] ??= { a: '', f: bareTable() }).f[field] = [text, table.clock.next()]
  }
  liftDelta(delta, entry.state, table.clock.node)
}
