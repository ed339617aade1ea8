// The lines of a record: tasks, names, titles. While one person alone writes in a line it is a field like any other, of which the later
// text counts. Once somebody else changes it, each edit lies beside it, with the text that it was made of. The line is what these edits
// give in their order, each merged by whole words. So it is the same wherever the same edits are, and words written apart both stay.
import { mergeWords } from '../joint-text/merge-words.ts'
import { isUuid } from '../base/ids.ts'
import { DEFAULT_STAMP, type HlcStamp, isYielding, parseStamp, stampForAll } from './clock.ts'
import type { ParsedKey } from './keys.ts'
import { listLineOf } from './list-lines.ts'
import type { FlatValue } from './schema.ts'
import { bareTable, BESIDE, type Field, type Fields, isAlive, type Item, pickField, type RecordState } from './state.ts'
import { asText, fieldsAt, isLine, pathOf, placeOf, textAt, type TextPlace, textsIn, textValue } from './text-places.ts'

/** The text with which the edits begin. */
export const FIRST = '<'
/** What was made of that text by somebody who knew of no edit yet. */
const GONE_ON = '>'
/** Bears the stamp of the line that the edits give. A later line was written without them. */
export const GIVEN = '='

/** By the time when it began and the run of the program that made it: what it was made of, and what it made of that. */
type Edit = readonly [before: string, after: string]
const EDIT = /^[0-9a-f]{24}$/
const isEdit = (value: unknown): value is Edit =>
  Array.isArray(value) && value.length === 2 && value.every((text) => typeof text === 'string')

/** Whoever goes on after that long makes another edit. */
const PAUSE_MS = 6000
/** With more of them a line begins anew: only who was away all that time gives way in it. */
const MOST_EDITS = 32
/** With several who are away at once. */
const MOST_EDITS_READ = 256

interface Side {
  readonly text: string
  readonly stamp: HlcStamp
  /** The edits, with the text that they begin with. */
  readonly edits: Fields
  /** The stamp of the line that they give; empty for a line that has none. */
  readonly since: HlcStamp
  /** In a removed item: whoever wrote there later may have known nothing of the edits. */
  readonly isRemoved?: boolean
}

/** The lines of a list have names of their own. */
export const isJointLine: typeof isLine = (key, place, state) =>
  isLine(key, place, state) && !(key.kind === 'ext' && listLineOf(key.ns, place.item ?? '', place.field))

const removalOf = ({ c }: RecordState, { coll = '', item = '' }: TextPlace): HlcStamp => c[coll]?.[item]?.d ?? ''

/** Of an item that came back, what is from before its removal counts no more. */
function sideOf(state: RecordState, place: TextPlace, removedAt = removalOf(state, place)): Side {
  const isSince = (field: Field | undefined) => field !== undefined && field[1] > removedAt
  const field = fieldsAt(state, place)?.[place.field]
  const [value, stamp] = isSince(field) ? field! : [null, '']
  const { [GIVEN]: given, ...held } = state.c[BESIDE]?.[pathOf(place)]?.f ?? {}
  if (!isSince(given)) return { text: asText(value), stamp, edits: {}, since: '' }
  const edits = Object.fromEntries(Object.entries(held).filter(([, edit]) => isSince(edit)))
  const owner = state.c[place.coll ?? '']?.[place.item ?? '']
  return { text: asText(value), stamp, edits, since: given![1], isRemoved: owner && !isAlive(owner) }
}

const deviceOf = (stamp: HlcStamp) => stamp.slice(16)

/** In the order in which they were begun. */
function editsIn(fields: Fields): [at: string, edit: Edit, stamp: HlcStamp][] {
  const [first, since] = fields[FIRST] ?? []
  const [more, at = ''] = fields[GONE_ON] ?? []
  const edits = Object.entries(fields).flatMap(([name, [edit, stamp]]): [string, Edit, HlcStamp][] =>
    EDIT.test(name) && isEdit(edit) ? [[name, edit, stamp]] : [],
  )
  if (at > (since ?? '')) edits.push([at, [asText(first), asText(more)], at])
  return edits.sort(([one], [other]) => (one < other ? -1 : 1)).slice(-MOST_EDITS_READ)
}

/** For edits that get later stamps, as they are from before a removal. What has no name gets one, which keeps its place before all others. */
export function nameEdits(fields: Fields, removedAt: HlcStamp): void {
  const [more, at = ''] = fields[GONE_ON] ?? []
  if (!at || at.slice(0, 16) > removedAt.slice(0, 16)) return
  delete fields[GONE_ON]
  const [first, since = DEFAULT_STAMP] = fields[FIRST] ?? []
  if (at > since) fields[since.slice(0, 16) + '0'.repeat(8)] = [[asText(first), asText(more)], at]
}

interface Passage {
  readonly before: string
  readonly after: string
  readonly stamp: HlcStamp
}

/** Whoever goes on from their own text has seen nothing of what others wrote meanwhile: that is one passage, in the place of its first part. */
function passagesIn(fields: Fields): Passage[] {
  const [first, since = ''] = fields[FIRST] ?? []
  const passages = [{ before: '', after: asText(first), stamp: since }]
  for (const [, [before, after], stamp] of editsIn(fields)) {
    const own = passages.findLast((edit) => deviceOf(edit.stamp) === deviceOf(stamp))
    if (own?.after === before && before && after) Object.assign(own, { after, stamp })
    else passages.push({ before, after, stamp })
  }
  return passages
}

/** Of one word the last letter tells who is later. */
function merged(passages: readonly Passage[], lost?: string[]): string {
  let [line, latest] = ['', '']
  for (const { before, after, stamp } of passages) {
    line = mergeWords(line, before, after, latest > stamp, lost)
    if (stamp > latest) latest = stamp
  }
  return line
}

export const lineOf = (fields: Fields): string => merged(passagesIn(fields))

/** What a device has written and somebody who had not seen it wrote, too: by the words that gave way, how the line read there. */
export function lostWords(edits: Fields, node: string): Map<string, string> {
  const lost = new Map<string, string>()
  const passages = passagesIn(edits).filter(({ stamp }) => !isYielding(stamp))
  if (!passages.some(({ stamp }) => deviceOf(stamp) === node)) return lost
  const all: string[] = []
  const line = merged(passagesIn(edits), all)
  for (const words of all) {
    const own = passages.findLast(
      ({ before, after, stamp }) => deviceOf(stamp) === node && after.includes(words) && !before.includes(words),
    )
    if (own && !line.includes(words)) lost.set(words, own.after)
  }
  return lost
}

/** The edits of each line of a record in which two have written, by its place. */
export function editsBeside(key: ParsedKey, state: RecordState): [path: string, edits: Fields][] {
  return Object.keys(state.c[BESIDE] ?? {}).flatMap((path): [string, Fields][] => {
    const place = placeOf(path)
    const owner = place.coll === undefined ? undefined : state.c[place.coll]?.[place.item!]
    const isThere = place.coll === undefined || (owner && isAlive(owner))
    return isThere && isJointLine(key, place, state) ? [[path, sideOf(state, place).edits]] : []
  })
}

/** Whether the text is there that the edits begin with. */
export const hasBeginning = (fields: Fields): boolean =>
  FIRST in fields || !(GIVEN in fields) || !editsIn(fields)[0]?.[1][0]

/** What somebody wrote who knows no edits, as an earlier version of the program does, or not these. */
function writtenWithout(side: Side, other: Side): Fields {
  const { text, stamp, since, edits, isRemoved } = side
  if (!since || (isRemoved && stamp > since))
    return stamp > (other.edits[FIRST]?.[1] ?? '') ? { [GONE_ON]: [text, stamp] } : {}
  const name = since.slice(0, 16) + stamp.slice(16, 24)
  return stamp > since ? { [name]: [[lineOf(edits), text], stamp] } : {}
}

/** What an earlier version of the program has written stays as it is until somebody goes on from there, where nothing else is new. */
function goesOnAlone(late: Side, early: Side): boolean {
  if (!late.since || late.since === late.stamp || late.isRemoved) return false
  const isKnown = early.since === early.stamp || early.stamp.slice(16) === late.stamp.slice(16)
  return isKnown && Object.entries(early.edits).every(([name, [, stamp]]) => (late.edits[name]?.[1] ?? '') >= stamp)
}

type Items = Readonly<Record<string, Item>>

/** To be asked before the states are merged. The answer puts together what both have written in their lines, and tells whether that changed one. */
export function linesToJoin(key: ParsedKey, state: RecordState, incoming: RecordState): () => boolean {
  const [known, coming] = [state, incoming].map(({ c }) => c[BESIDE] ?? {}) as [Items, Items]
  const pairs = [...new Set([...Object.keys(known), ...Object.keys(coming)])].flatMap((path) => {
    const place = placeOf(path)
    const isTouched = coming[path] !== undefined || fieldsAt(incoming, place)?.[place.field] !== undefined
    if (!isTouched || !isJointLine(key, place, fieldsAt(state, place) ? state : incoming)) return []
    const [one, other] = [removalOf(state, place), removalOf(incoming, place)]
    const removedAt = one > other ? one : other
    const [mine, theirs] = [sideOf(state, place, removedAt), sideOf(incoming, place, removedAt)]
    const isLater = mine.stamp > theirs.stamp
    if ((!mine.since && !theirs.since) || (isLater ? goesOnAlone(mine, theirs) : goesOnAlone(theirs, mine))) return []
    return [[place, [writtenWithout(mine, theirs), writtenWithout(theirs, mine)]] as const]
  })
  return () => {
    let hasChanged = false
    for (const [place, more] of pairs) {
      const owner = place.coll === undefined ? undefined : state.c[place.coll]?.[place.item!]
      if (place.coll === undefined || (owner && isAlive(owner))) hasChanged = put(key, state, place, more) || hasChanged
    }
    return hasChanged
  }
}

function put(key: ParsedKey, state: RecordState, place: TextPlace, more: readonly Fields[]): boolean {
  const { f } = ((state.c[BESIDE] ??= bareTable<Item>())[pathOf(place)] ??= { a: DEFAULT_STAMP, f: bareTable<Field>() })
  let hasChanged = false
  for (const fields of more)
    for (const name in fields) {
      const field = pickField(f[name], fields[name]!)
      hasChanged ||= field !== f[name]
      f[name] = field
    }
  const line = lineOf(sideOf(state, place).edits)
  const fields = fieldsAt(state, place)!
  const [value, stamp = ''] = fields[place.field] ?? []
  const isSame = asText(value) === line
  if (isSame && f[GIVEN]?.[1] === stamp) return hasChanged
  const joint = isSame ? stamp : stampForAll(stamp)
  fields[place.field] = [isSame ? value : textValue(key, place, line), joint]
  f[GIVEN] = [null, joint]
  return true
}

/** An edit made here of a line that somebody else has written goes beside it, and the line gets what others have written. */
export function shareLines(
  key: ParsedKey,
  state: RecordState,
  delta: RecordState,
  { base, run, unheard }: { readonly base: FlatValue; readonly run: string; readonly unheard?: HlcStamp | undefined },
): void {
  for (const place of textsIn(key, state, delta, isJointLine)) {
    const fields = fieldsAt(delta, place)!
    const [value, stamp] = fields[place.field] ?? []
    // The name of a default pen is nobody's edit.
    if (stamp === undefined || stamp === DEFAULT_STAMP) continue
    const before = textAt(base, place)
    const side = sideOf(state, place)
    if (!side.since && isOwn(delta, place, { before, side, stamp })) continue
    let f: Fields = Object.assign(bareTable<Field>(), side.since && writtenWithout(side, side))
    if (!side.since && before) f[FIRST] = side.stamp ? [side.text, side.stamp] : [before, DEFAULT_STAMP]
    let edits: Fields = { ...side.edits, ...f }
    const [name, from] = goingOn(edits, before, [asText(value), stamp], run, unheard)
    const isFull = !edits[name] && editsIn(edits).length >= MOST_EDITS
    if (isFull) edits = f = Object.assign(bareTable<Field>(), { [FIRST]: [lineOf(edits), stampForAll(side.stamp)] })
    f[name] = [[from, asText(value)], stamp]
    f[GIVEN] = [null, stamp]
    const item = { a: DEFAULT_STAMP, f, ...(isFull && { d: side.stamp }) }
    ;(delta.c[BESIDE] ??= bareTable<Item>())[pathOf(place)] = item
    fields[place.field] = [textValue(key, place, lineOf({ ...edits, ...f })), stamp]
  }
}

interface Written {
  readonly before: string
  readonly side: Side
  readonly stamp: HlcStamp
}

/** Whether nobody else can have written there: it came with its item, or this device alone has changed it. */
function isOwn(delta: RecordState, place: TextPlace, { before, side, stamp }: Written): boolean {
  const { coll = '', item = '' } = place
  if (side.stamp) return side.stamp.slice(16) === stamp.slice(16)
  // One that was shown has come back: somebody else has taken it out, and others may have written in it.
  return isUuid(item) && delta.c[coll]![item]!.a !== '' && !before
}

/** When words were last written in a line, by each who did. */
export const wordsWritten = (edits: Fields): HlcStamp[] => [
  ...(asText(edits[FIRST]?.[0]).trim() ? [edits[FIRST]![1]] : []),
  ...editsIn(edits).flatMap(([, [, after], stamp]) => (after.trim() ? [stamp] : [])),
]

/** Whether the line may have read so. Of what was typed in one go only the end is known. */
export const hadText = (edits: Fields, text: string): boolean =>
  textsOf(edits).some((known) => known === text || (text !== '' && known.startsWith(text)))

export const textsOf = (edits: Fields): string[] => [
  asText(edits[FIRST]?.[0]),
  lineOf(edits),
  ...editsIn(edits).flatMap(([, edit]) => edit),
]

/** The edit that makes that of a line of which `before` was shown. */
export function nextEdit(edits: Fields, before: string, [value, stamp]: Field, run: string): Fields {
  const [name, from] = goingOn(edits, before, [asText(value), stamp], run)
  return { [name]: [[from, asText(value)], stamp] }
}

/**
 * This run's last edit, where what is written now follows it and nothing that others wrote; else a new one. To put a whole text there or to take it
 * out, as on a page that is moved, is a new one, too: others may have gone on from there. Who takes back what nobody has heard of has done nothing.
 */
function goingOn(
  edits: Fields,
  before: string,
  [value, stamp]: Field,
  run: string,
  unheard: HlcStamp = '~',
): [name: string, before: string] {
  const [last, edit, at] = editsIn(edits).findLast(([name]) => name.slice(16) === run) ?? []
  const isNew = !last || edit![1] !== before || parseStamp(stamp).t - parseStamp(at!).t >= PAUSE_MS
  const isWhole = !before || !value
  return isNew || (isWhole && (at! < unheard || value !== edit![0]))
    ? [stamp.slice(0, 16) + run, before]
    : [last, edit![0]]
}
