// Lists whose lines have a fixed place: the rows of a ledger, the goals, to-dos and habits of a month. Two people may begin in the same
// free line without knowing of each other, and no place holds both. So each written line has a name beside its list, with all that was
// written in it, where it stands, and who took it out knowing what. Which line stands where follows from these alone, in whatever order
// they came. The places stay fields like any other, which every version of the program reads.
import { sha256Hex } from '../base/digest.ts'
import { isRecord } from '../base/json.ts'
import { groupBy } from '../base/lists.ts'
import { sameJson } from '../base/same.ts'
import { formatCents, parseAmount } from '../ledger/money.ts'
import { ledgerKindOf } from '../ledger/rows.ts'
import {
  DEFAULT_STAMP,
  hadSeen,
  type HlcStamp,
  isForAll,
  isYielding,
  stampAfter,
  stampForAll,
  stampPast,
} from './clock.ts'
import { FIRST, hadText, lineOf, nextEdit, textsOf, wordsWritten } from './joint-lines.ts'
import type { ParsedKey } from './keys.ts'
import { wasKnown } from './known-words.ts'
import { cellsOf, cellText, isShownPlace, type ListLine, listLineOf, listOfItem, placesOf } from './list-lines.ts'
import { type FlatValue, jsonEqual } from './schema.ts'
import {
  bareTable,
  BESIDE,
  type Field,
  type Fields,
  hasAny,
  isAlive,
  merge,
  pickField,
  type RecordState,
} from './state.ts'
import { valueAt } from './text-places.ts'

/** Beside the names of the lines: since when each device writes them. What it wrote before, or another one without them, is in the places alone. */
const WRITES = '@'
const REMOVED = '-'
/** With a removal, how the line read then: undo brings it back so, whatever others have made of it since. */
const READ = 'was'
/** With a value that took the place of another device's, when that one was written: whoever wrote it has seen that one, and none since. */
const OVER = '<'
/** Of a line that somebody brought into the group, since when it is there; and which of the group's lines it is, once that is known. */
const IS = '='
/** In place of that: none of those that were there. Only one that is the same in all may still turn out to be it. */
const ANOTHER = ''
const WORDS_BEGUN = `0/${FIRST}`
/** Ends the path of what lies beside a list. */
export const NAMES = '/#'
/** Each of them is an item of its own. */
const HABITS = 'habits'

type List = Omit<ListLine, 'at'>
type Cells = readonly unknown[]

interface Line {
  readonly id: string
  readonly place: number
  /** Of two in one place the first stays. */
  readonly placedAt: HlcStamp
  readonly cells: Cells
  /** Of its words. */
  readonly edits: Fields
  /** The last write of each device. */
  readonly known: Readonly<Record<string, HlcStamp>>
  readonly isThere: boolean
}

/** Above all stamps. */
const NEVER = '~'

const deviceOf = (stamp: HlcStamp) => stamp.slice(16)
const later = (one: HlcStamp, other: HlcStamp = '') => (one > other ? one : other)
/** Of the line that such a part belongs to. */
const idIn = (name: string) => name.split('/', 1)[0]!

const pathOfList = (list: List): string =>
  `i/${list.list === 'habit' ? HABITS : cellsOf({ ...list, at: 0 })[0]!.item}${NAMES}`

/** Those that a change may touch. */
function listsIn({ c }: RecordState, ns: string): List[] {
  const lists = new Map<string, List>()
  const beside = Object.keys(c[BESIDE] ?? {}).filter((path) => path.endsWith(NAMES))
  for (const item of [...Object.keys(c.i ?? {}), ...beside.map((path) => path.slice(2, -NAMES.length))]) {
    const list = listOfItem(ns, item === HABITS ? 'h1' : item)
    if (list) lists.set(pathOfList(list), list)
  }
  return [...lists.values()]
}

/** With the lines that stand nowhere any more. */
function linesOf(fields: Fields, list: List): Line[] {
  const parts = new Map<string, Fields>()
  for (const name in fields) {
    const id = idIn(name)
    if (id.startsWith(WRITES)) continue
    if (!parts.has(id)) parts.set(id, bareTable<Field>())
    parts.get(id)![name.slice(id.length + 1)] = fields[name]!
  }
  for (const [id, { '': _, [WORDS_BEGUN]: __, [IS]: is, ...written }] of parts) {
    const line = parts.get(String(is?.[0]))
    if (!line) continue
    for (const name in written) line[name] = pickField(line[name], written[name]!)
    parts.delete(id)
  }
  const columns = cellsOf({ ...list, at: 0 })
  return Array.from(parts, ([id, part]): Line => {
    const edits = editsOf(part)
    const removals = Object.keys(part).flatMap((name) => (name.startsWith(REMOVED) ? [part[name]![0]] : []))
    const cells = columns.map((_, at) => (at ? (part[at]?.[0] ?? null) : lineOf(edits) || null))
    const texts = columns.flatMap(({ isText }, at) =>
      at && isText && cellText(cells[at]).trim() ? [part[at]![1]] : [],
    )
    const known = bareTable<HlcStamp>()
    for (const each of [edits, part])
      for (const name in each) {
        const [, stamp] = each[name]!
        if (!name.startsWith(REMOVED) && stamp > (known[deviceOf(stamp)] ?? '')) known[deviceOf(stamp)] = stamp
      }
    const isNews = (stamp: HlcStamp) =>
      !removals.some((removal) => isRecord(removal) && String(removal[deviceOf(stamp)] ?? '') >= stamp)
    const [place, placedAt] = part[''] ?? [null, '']
    const isThere = place !== null && isWritten(cells, list) && [...wordsWritten(edits), ...texts].some(isNews)
    return { id, place: Number(place), placedAt, cells, edits, known, isThere }
  })
}

const editsOf = (part: Fields): Fields => {
  const edits = bareTable<Field>()
  for (const name in part) if (name.startsWith('0/')) edits[name.slice(2)] = part[name]!
  return edits
}

/** Of a line that somebody had when they came into the group, and that nobody there knows. Others may have brought it, too. */
const nameOfBrought = (at: number, cells: Cells) => `${at}.${sha256Hex(JSON.stringify(cells))}`

/**
 * Once the group's own line is there after all, as when its server was set back, what was written in such a line was written in that one: it
 * would count twice. Answers which one it is.
 */
function returnedIn(fields: Fields, list: List): Fields {
  const returned = bareTable<Field>()
  const brought = Object.keys(fields).filter((name) => name.endsWith(`/${IS}`))
  const open = brought.filter((name) => !fields[name]![0]).sort()
  if (!open.length) return returned
  const taken = new Set(brought.map((name) => fields[name]![0]))
  const lines = linesOf(fields, list)
    .filter(({ id, isThere }) => isThere && !brought.includes(`${id}/${IS}`))
    .sort((one, other) => (one.id < other.id ? -1 : 1))
  for (const name of open) {
    const [is, since] = fields[name]!
    const id = idIn(name)
    const words = is !== ANOTHER && cellText(fields[`${id}/${WORDS_BEGUN}`]?.[0])
    const isIt = ({ place, cells, edits }: Line) =>
      nameOfBrought(place, cells) === id || (words && id.startsWith(`${place}.`) && textsOf(edits).includes(words))
    // A later one of the same words is another one.
    const line = lines.find((each) => each.placedAt < since && !taken.has(each.id) && isIt(each))
    if (!line) continue
    taken.add(line.id)
    returned[name] = [line.id, stampForAll(since)]
  }
  return returned
}

const isWritten = (cells: Cells, list: List) =>
  cellsOf({ ...list, at: 0 }).some(({ isText }, at) => isText && cellText(cells[at]).trim() !== '')

const hasSameTexts = (one: Cells, other: Cells, list: List) =>
  cellsOf({ ...list, at: 0 }).every(({ isText }, at) => !isText || cellText(one[at]) === cellText(other[at]))

/** While somebody writes in a line that another one has taken out, that text alone still shows. */
const isLeftOf = (before: Cells, shown: Cells, list: List) =>
  cellsOf({ ...list, at: 0 }).every(
    ({ isText }, at) => !isText || !cellText(shown[at]) || cellText(shown[at]) === cellText(before[at]),
  )

/** What somebody brought into the group makes way for all that was written there. */
const rankOf = ({ id, placedAt }: Line) => (isYielding(placedAt) ? NEVER : '') + placedAt + id

/** Who comes second goes to the next free place below, else to the first. Where none is left at all two share one. */
function standing(lines: readonly Line[], list: List, unnamed: ReadonlySet<number>): Map<number, Line[]> {
  const places = placesOf(list)
  const there = new Map<number, Line[]>()
  const inOrder = lines.filter(({ isThere }) => isThere).sort((one, other) => (rankOf(one) < rankOf(other) ? -1 : 1))
  const second = inOrder.filter((line) => {
    const isFree = places.includes(line.place) && !there.has(line.place)
    if (isFree) there.set(line.place, [line])
    return !isFree
  })
  for (const line of second) {
    const free = places.filter((place) => !there.has(place) && !unnamed.has(place))
    const to = free.find((place) => place > line.place && isShownPlace(list, place)) ?? free[0]
    if (to !== undefined || !there.size) there.set(to ?? places[0]!, [line])
    else if (list.list === 'ledger') shareRow(there, line)
    else (there.get(line.place) ?? there.get(places[0]!) ?? []).push(line)
  }
  return there
}

/**
 * What shares a row of a ledger is of one kind and one category, as far as possible, so that each amount is in every sum: two others make
 * room for an entry that is like none. The rows that a sheet shows stay as they are where those behind them will do.
 */
function shareRow(there: Map<number, Line[]>, line: Line): void {
  const places = [...there.keys()].sort((one, other) => other - one)
  const rows = [[line], ...places.map((place) => there.get(place)!)]
  const cells = rows.map(together)
  for (const isAlike of [countsAlike, isOneKind])
    for (const [at, row] of rows.entries()) {
      const like = rows.find((_, other) => other > at && isAlike(cells[at]!, cells[other]!))
      if (!like) continue
      like.push(...row)
      if (at) there.set(places[at - 1]!, [line])
      return
    }
  there.get(places[0]!)!.push(line)
}

interface LinesNow {
  readonly lines: readonly Line[]
  readonly there: ReadonlyMap<number, readonly Line[]>
  readonly unnamed: ReadonlySet<number>
}

function linesNow(state: RecordState, list: List, fields = besideOf(state, list)): LinesNow {
  const lines = linesOf(fields, list)
  const unnamed = unnamedIn(state, list, lines)
  return { lines, there: standing(lines, list, unnamed), unnamed }
}

/** A ledger counts both amounts; the words tell what was added to the first one, and what it was for. */
function together(lines: readonly Line[]): Cells {
  return lines
    .map(({ cells }) => cells)
    .reduce((first, second) => {
      const [words, category, amount] = second.map(cellText)
      const isOther = category !== cellText(first[1])
      const said = [cellText(first[0]), words, isOther && category, amount].filter(Boolean).join(' ')
      const both = first.with(0, said)
      const [sum, more] = [first, second].map(centsIn)
      return isOneKind(first, second) && typeof sum === 'number' && more ? both.with(2, formatCents(sum + more)) : both
    })
}

const centsIn = (cells: Cells) => (cellText(cells[2]).trim() ? parseAmount(cellText(cells[2]), null) : 0)
const isOneKind = (one: Cells, other: Cells) => ledgerKindOf(one[3]) === ledgerKindOf(other[3])
const countsAlike = (one: Cells, other: Cells) =>
  isOneKind(one, other) &&
  cellText(one[1]).trim() === cellText(other[1]).trim() &&
  (centsIn(one) === null) === (centsIn(other) === null)

const besideOf = ({ c }: RecordState, list: List): Fields => c[BESIDE]?.[pathOfList(list)]?.f ?? bareTable<Field>()

const fieldAt = ({ c }: RecordState, { item, field }: { item: string; field: string }): Field | undefined => {
  const owner = c.i?.[item]
  return owner && isAlive(owner) ? owner.f[field] : undefined
}

/**
 * The places of what a device had when it came into the group: no line of the group's has to make way for that. What the group has already
 * may only have been moved there.
 */
function unnamedIn(state: RecordState, list: List, lines: readonly Line[]): ReadonlySet<number> {
  const isUnnamed = (at: number) => {
    const fields = cellsOf({ ...list, at }).map((cell) => fieldAt(state, cell))
    const cells = fields.map((field) => field?.[0])
    return (
      isWritten(cells, list) &&
      fields.every((field) => !field || field[0] === null || isYielding(field[1])) &&
      !lines.some((line) => hasSameTexts(line.cells, cells, list))
    )
  }
  return new Set(placesOf(list).filter(isUnnamed))
}

/** What stands in the places and was written without names, as by an earlier version of the program. The same on every device. */
function writtenWithout(state: RecordState, list: List, fields: Fields): Fields {
  const more = bareTable<Field>()
  const isNamed = (stamp: HlcStamp) =>
    stamp >= (isForAll(stamp) ? sinceOf(fields) : (fields[WRITES + deviceOf(stamp)]?.[1] ?? NEVER))
  const { lines, there } = linesNow(state, list, fields)
  for (const at of placesOf(list)) {
    const cells = cellsOf({ ...list, at }).map((cell) => fieldAt(state, cell))
    const news = cells.map((cell) => (cell && !isNamed(cell[1]) && !isYielding(cell[1]) ? cell : undefined))
    if (!news.some(Boolean)) continue
    const [line] = there.get(at) ?? []
    const now = cells.map((cell, i) => (news[i] ? news[i]![0] : line ? line.cells[i] : cell?.[0]) ?? null)
    if (line ? now.every((value, i) => jsonEqual(value, line.cells[i])) : !isWritten(now, list)) continue
    const stamp = news.reduce((last, cell) => (cell && cell[1] > last ? cell[1] : last), '')
    if (!isWritten(now, list)) {
      // What was cleared there before this line came was another one.
      if (line!.placedAt < stamp) more[`${line!.id}/${REMOVED}${deviceOf(stamp)}`] = [line!.known, stamp]
      continue
    }
    const isTaken = lines.some(({ id, isThere }) => id === `${at}` && isThere)
    const id = line?.id ?? (isTaken ? `${at}.${deviceOf(stamp)}` : `${at}`)
    const before = line ?? lines.find((each) => each.id === id)
    if (!line) more[id] = [at, stamp]
    for (const [i, value] of now.entries()) {
      if (jsonEqual(value, before?.cells[i]) && (line || value === null)) continue
      const cell: Field = [value, news[i]?.[1] ?? stamp]
      if (i) more[`${id}/${i}`] = cell
      else if (!before) more[`${id}/${WORDS_BEGUN}`] = cell
      else
        Object.assign(
          more,
          under(`${id}/0/`, nextEdit(before.edits, cellText(before.cells[0]), cell, deviceOf(cell[1]).slice(0, 8))),
        )
    }
  }
  return more
}

/** Since when the list has names. */
function sinceOf(fields: Fields): HlcStamp {
  let since = NEVER
  for (const name in fields) if (name.startsWith(WRITES) && fields[name]![1] < since) since = fields[name]![1]
  return since
}

const under = (start: string, fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).map(([name, field]) => [start + name, field]))

/** After two states were merged: each line goes where it now stands. Whether that changed one. */
export function settleRows(key: ParsedKey, state: RecordState, incoming: RecordState): boolean {
  if (key.kind !== 'ext') return false
  let hasChanged = false
  for (const list of listsIn(incoming, key.ns)) {
    const f = state.c[BESIDE]?.[pathOfList(list)]?.f
    if (!f || !Object.keys(f).length) continue
    const more = writtenWithout(state, list, f)
    Object.assign(more, returnedIn({ ...f, ...more }, list))
    Object.assign(f, more)
    const { there, unnamed } = linesNow(state, list, f)
    for (const at of placesOf(list)) {
      const lines = there.get(at)
      if (!lines && unnamed.has(at)) continue
      const cells = lines && together(lines)
      const columns = cellsOf({ ...list, at })
      const wasWritten = isWritten(
        columns.map((cell) => fieldAt(state, cell)?.[0]),
        list,
      )
      for (const [i, { item, field }] of columns.entries()) {
        const owner = state.c.i?.[item]
        const [value = null, stamp = ''] = owner?.f[field] ?? []
        const wanted = cells ? cells[i] : wasWritten ? null : value
        if (jsonEqual(value, wanted) || (owner && !isAlive(owner)) || (!owner && list.page)) continue
        const above = later(later(stamp, owner?.d), sinceOf(f))
        ;((state.c.i ??= bareTable())[item] ??= { a: '', f: bareTable() }).f[field] = [wanted, stampForAll(above)]
        hasChanged = true
      }
    }
    hasChanged ||= Object.keys(more).length > 0
  }
  return hasChanged
}

/**
 * To be asked before two states are merged. The answer brings back a ledger's page that one has removed without knowing of a line in it. All
 * who do that write the same.
 */
export function pagesToKeep(key: ParsedKey, state: RecordState, incoming: RecordState): () => boolean {
  const lists = key.kind === 'ext' ? listsIn(incoming, key.ns).filter(({ page }) => page !== undefined) : []
  const pages = lists.flatMap((list) => {
    const [mine, theirs] = [state, incoming].map(({ c }) => c.i?.[list.page!])
    if (!mine?.d && !theirs?.d) return []
    const fields = Object.assign(bareTable<Field>(), mine?.f)
    for (const name in theirs?.f) fields[name] = pickField(fields[name], theirs.f[name]!)
    return fields.k ? [{ list, fields }] : []
  })
  return () => {
    let hasChanged = false
    for (const { list, fields } of pages) {
      const page = state.c.i![list.page!]!
      const isNews = ({ isThere, known }: Line) =>
        isThere && Object.values(known).some((stamp) => wasKnown(state, 'i', list.page!, stamp) !== true)
      if (isAlive(page) || !linesOf(besideOf(state, list), list).some(isNews)) continue
      page.a = stampForAll(page.d!)
      for (const name in fields)
        if (!listLineOf('ins-', list.page!, name))
          page.f[name] = [fields[name]![0], stampPast(page.d!, fields[name]![1])]
      hasChanged = true
    }
    return hasChanged
  }
}

/** A line that a device had when it came into the group. */
interface Brought {
  readonly list: List
  readonly at: number
  readonly fields: readonly (Field | undefined)[]
  /** Which of the group's lines it is; null for one that the group lacks. */
  readonly is: Written | null
  /** It may stay where it stands. */
  readonly isInPlace: boolean
}

/** A line that somebody has written, with or without a name. */
interface Written {
  readonly at: number
  readonly cells: Cells
  readonly id?: string
  readonly isGone?: boolean
}

/**
 * To be asked before two states are merged. What a device brings into the group stands in its places alone, and would get there a part of what the
 * group has written: a name, an amount without its sign. So where the group has another line, it gets a name, and both stay as they are.
 */
export function linesBrought(key: ParsedKey, state: RecordState, incoming: RecordState): () => boolean {
  const lists = key.kind === 'ext' && !state.x && !incoming.x ? listsIn(incoming, key.ns) : []
  const brought = lists
    .flatMap((list) => [...broughtTo(incoming, state, list), ...broughtTo(state, incoming, list)])
    .filter(({ isInPlace }) => !isInPlace)
  return () => {
    for (const each of brought) leavePlace(state, each)
    // What the group has written without names comes first.
    for (const list of new Set(brought.map((each) => each.list))) nameWritten(state, list)
    for (const each of brought) takeIn(state, each)
    return brought.length > 0
  }
}

function broughtTo(group: RecordState, state: RecordState, list: List): Brought[] {
  if (!unnamedIn(state, list, []).size) return []
  const places = unnamedIn(state, list, linesOf(besideOf(state, list), list))
  const held = besideOf(group, list)
  const { lines, there } = linesNow(group, list)
  const fieldsIn = (from: RecordState, at: number) => cellsOf({ ...list, at }).map((cell) => fieldAt(from, cell))
  const valuesIn = (from: RecordState, at: number): Cells => fieldsIn(from, at).map((field) => field?.[0] ?? null)
  const written: Written[] = [
    ...[...there].flatMap(([at, here]) => here.map(({ id, cells }) => ({ at, id, cells }))),
    ...placesOf(list).flatMap((at) => (there.has(at) ? [] : [{ at, cells: valuesIn(group, at) }])),
    ...lines.flatMap(({ isThere, place, id, cells }) => (isThere ? [] : [{ at: place, id, cells, isGone: true }])),
  ].filter(({ cells }) => isWritten(cells, list))
  // Afterwards, two lines that read the same are two; and a draft has only what was changed in one.
  const isMeeting = placesOf(list).some((at) => {
    const { item } = cellsOf({ ...list, at })[0]!
    const [own = '', theirs = ''] = [state, group].map(({ c }) => c.i?.[item]?.a)
    return own !== '' && theirs !== '' && own !== theirs && isYielding(own)
  })
  const isUsed = (at: number) => there.has(at) || (isMeeting && fieldsIn(group, at).some(Boolean))

  const mine = [...places]
    .map((at) => ({ at, cells: valuesIn(state, at) }))
    .filter(({ at, cells }) => !held[nameOfBrought(at, cells)])
  const found = new Map<number, Written>()
  const taken = new Set<Written>()
  for (const isIt of isMeeting ? [isSameThere, isSameElsewhere] : [isSameThere])
    for (const line of mine) {
      const same = !found.has(line.at) && written.find((each) => !taken.has(each) && isIt(line, each, list))
      if (!same) continue
      found.set(line.at, same)
      taken.add(same)
    }
  return mine.map(({ at }) => {
    const is = found.get(at) ?? null
    const fields = fieldsIn(state, at)
    const addsNothing = fields.every((field, i) => (field?.[0] ?? null) === null || (is?.cells[i] ?? null) !== null)
    const isInPlace = is ? is.at === at && !is.id && addsNothing : !isUsed(at)
    return { list, at, fields, is, isInPlace }
  })
}

const isSameKind = (one: Written, other: Written, { list }: List) =>
  list !== 'ledger' || isOneKind(one.cells, other.cells)

/** Its amount may have been corrected since: then the group's counts. */
const isSameThere = (one: Written, other: Written, list: List) => {
  const [texts, now] = [one, other].map(({ cells }) => cells.map(cellText)) as [string[], string[]]
  const isPart = cellsOf({ ...list, at: 0 }).every(
    ({ isText }, i) => !isText || !texts[i] || isSameValue(texts[i], now[i]!),
  )
  const isIt = isPart || (texts[0] !== '' && texts[0] === now[0])
  return one.at === other.at && isSameKind(one, other, list) && isIt
}

const isSameElsewhere = (one: Written, other: Written, list: List) =>
  !other.isGone && isSameKind(one, other, list) && hasSameTexts(one.cells, other.cells, list)

/**
 * To be asked before another device's write is merged: the entries that this device brings into a group where the same ones have another amount or
 * category, which counts.
 */
export function amountsYielding(key: ParsedKey, state: RecordState, incoming: RecordState, node: string): string[] {
  const lists = key.kind === 'ext' && !state.x && !incoming.x ? listsIn(incoming, key.ns) : []
  return lists
    .filter(({ list }) => list === 'ledger')
    .flatMap((list) => broughtTo(incoming, state, list))
    .flatMap(({ fields, is }) => {
      const isOwn = fields.some((field) => field && deviceOf(field[1]) === node)
      if (!is || !isOwn) return []
      const [mine, theirs] = [fields.map((field) => cellText(field?.[0])), is.cells.map(cellText)] as [
        string[],
        string[],
      ]
      const isLost = [1, 2].some(
        (at) => mine[at]!.trim() && !isSameValue(mine[at]!, theirs[at]!) && (theirs[at] || theirs[2] || is.isGone),
      )
      return isLost ? [mine.slice(0, 3).filter(Boolean).join(' ')] : []
    })
}

function leavePlace(state: RecordState, { list, at }: Brought): void {
  for (const { item, field } of cellsOf({ ...list, at })) {
    const f = state.c.i?.[item]?.f
    const [value = null, stamp = ''] = f?.[field] ?? []
    if (value !== null && isYielding(stamp)) f![field] = [null, stampForAll(stamp)]
  }
}

function takeIn(state: RecordState, { list, at, fields, is }: Brought): void {
  // Where the group has an amount, a category or a sign would make another one of it.
  if (is?.isGone || (is && list.list === 'ledger' && cellText(is.cells[2]))) return
  const f = besideOf(state, list)
  const cells = fields.map((field) => field?.[0] ?? null)
  const id = is ? (is.id ?? linesNow(state, list).there.get(is.at)?.[0]?.id) : nameOfBrought(at, cells)
  if (id === undefined) return
  // The group's line gets what it lacks, such as a day on which a habit was kept.
  for (const [i, field] of fields.entries()) {
    const name = `${id}/${i || WORDS_BEGUN}`
    if (field && field[0] !== null && (i || !is)) f[name] = pickField(f[name], field)
  }
  if (is) return
  f[id] = pickField(f[id], [at, fields.find(Boolean)![1]])
  const latest = Object.values(f).reduce((last, [, stamp]) => later(last, stamp), DEFAULT_STAMP)
  f[`${id}/${IS}`] ??= [ANOTHER, stampForAll(latest)]
}

function nameWritten(state: RecordState, list: List): void {
  const { f } = ((state.c[BESIDE] ??= bareTable())[pathOfList(list)] ??= { a: DEFAULT_STAMP, f: bareTable() })
  Object.assign(f, writtenWithout(state, list, f))
  if (sinceOf(f) !== NEVER) return
  let latest = DEFAULT_STAMP
  for (const at of placesOf(list))
    for (const cell of cellsOf({ ...list, at })) latest = later(latest, fieldAt(state, cell)?.[1])
  const since = stampForAll(latest)
  f[WRITES + deviceOf(since)] = [0, since]
}

/** Lines that the planner shows, by where they stand there. */
export type ShownLines = ReadonlyMap<string, { readonly texts: Cells; readonly ids: readonly string[] }>

const NONE: ShownLines = new Map()
const nameOfPlace = (line: ListLine) => `${pathOfList(line)}${line.at}`

/**
 * Before another device's write is merged: which lines the planner shows. While several write in one it may go on showing words for a
 * moment that are in nobody's edits any more.
 */
export function linesShown(
  key: ParsedKey,
  state: RecordState,
  incoming: RecordState,
  { flat, known = NONE }: Shown,
): ShownLines {
  const lists = key.kind === 'ext' ? listsIn(incoming, key.ns) : []
  if (!lists.length) return known
  const shown = new Map(known)
  for (const list of lists) {
    const now = linesNow(state, list)
    for (const at of placesOf(list)) {
      const line = { ...list, at }
      const texts = cellsShown(flat, line)
      const ids = shownAt(now, line, texts, known).map(({ id }) => id)
      if (ids.length) shown.set(nameOfPlace(line), { texts, ids })
      else shown.delete(nameOfPlace(line))
    }
  }
  return shown
}

/** What the planner shows. */
export interface Shown {
  readonly flat: FlatValue
  readonly known?: ShownLines | undefined
}

const cellsShown = (flat: FlatValue, line: ListLine): Cells =>
  cellsOf(line).map((cell) => valueAt(flat, { coll: 'i', ...cell }) ?? null)

interface Edited {
  /** What the planner showed before. */
  readonly base: FlatValue
  readonly known?: ShownLines | undefined
  /** Names what is written here until the program ends. */
  readonly run: string
  /** This device. */
  readonly node: string
}

/** An edit made here goes to the lines that the planner showed, wherever these stand by now. */
export function shareRows(key: ParsedKey, state: RecordState, delta: RecordState, edited: Edited): void {
  if (key.kind !== 'ext') return
  for (const list of listsIn(delta, key.ns)) shareList(state, delta, list, edited)
}

function shareList(state: RecordState, delta: RecordState, list: List, { base, known, run, node }: Edited): void {
  const places = placesOf(list)
  const columns = cellsOf({ ...list, at: 0 })
  const held = besideOf(state, list)
  /** A page takes its lines with it. */
  const goneAt = (item: string) => delta.c.i?.[item]?.d
  const writtenAt = ({ item, field }: { item: string; field: string }): Field | undefined => {
    if (!goneAt(item)) return delta.c.i?.[item]?.f[field]
    return (valueAt(base, { coll: 'i', item, field }) ?? null) === null ? undefined : [null, goneAt(item)!]
  }
  if (!places.some((at) => cellsOf({ ...list, at }).some(writtenAt))) return
  const f = Object.assign(bareTable<Field>(), writtenWithout(state, list, held))
  const shown = new Map<number, Cells>()
  const next = new Map<number, Cells>()
  /** Of a page that was removed: it comes back with its lines. */
  const back = new Set<number>()
  let [stamp, above] = ['', '']
  for (const at of places) {
    const columns = cellsOf({ ...list, at })
    const before = cellsShown(base, { ...list, at })
    shown.set(at, before)
    next.set(
      at,
      columns.map((cell, i) => (writtenAt(cell) ? writtenAt(cell)![0] : before[i]) ?? null),
    )
    const { item } = columns[0]!
    if (delta.c.i?.[item]?.a && state.c.i?.[item] && !isAlive(state.c.i[item]) && isWritten(next.get(at)!, list))
      back.add(at)
    for (const cell of columns) {
      stamp = later(stamp, writtenAt(cell)?.[1])
      above = later(later(above, state.c.i?.[cell.item]?.d), fieldAt(state, cell)?.[1])
    }
  }
  // A line that has moved is newer than its place.
  for (const name in held) above = later(above, held[name]![1])
  if (stamp <= above) stamp = stampAfter(above, node)
  const edited = places.filter(
    (at) => back.has(at) || !next.get(at)!.every((value, i) => jsonEqual(value, shown.get(at)![i])),
  )
  let before = linesNow(state, list, { ...held, ...f })
  const ownersOf = (at: number) => shownAt(before, { ...list, at }, shown.get(at)!, known)
  const brought = edited.filter((at) => isWritten(shown.get(at)!, list) && !ownersOf(at).length)
  for (const at of brought) {
    const id = nameOfBrought(at, shown.get(at)!)
    f[id] = [at, stamp]
    f[`${id}/${IS}`] = [null, stamp]
    for (const [i, value] of shown.get(at)!.entries()) {
      const name = `${id}/${i || WORDS_BEGUN}`
      if (value !== null) f[name] = pickField(held[name], [value, DEFAULT_STAMP])
    }
  }
  if (brought.length) before = linesNow(state, list, { ...held, ...f })
  const { lines, there, unnamed } = before
  const changed = edited.filter((at) => {
    const now = there.get(at)
    return !(now && together(now).every((value, i) => jsonEqual(value, next.get(at)![i])))
  })
  const owners = new Map(changed.map((at) => [at, ownersOf(at)]))
  const left = new Set([...owners.values()].flat())
  /** What one person alone has written needs no edits. */
  const isOwn = (edits: Fields) =>
    Object.entries(edits).every(([name, [, at]]) => name === FIRST && deviceOf(at) === node)
  const write = (id: string, before: Cells, now: Cells, edits: Fields = {}, isBack = false) => {
    for (const [i, value] of now.entries()) {
      if (jsonEqual(value, before[i]) && !(isBack && value !== null)) continue
      if (i) {
        const name = `${id}/${i}`
        const was = held[name]
        f[name] = [value, stamp]
        const isOthers = was && columns[i]!.isText && deviceOf(was[1]) !== node && jsonEqual(was[0], before[i])
        if (isOthers && hadSeen(stamp, was[1])) f[name + OVER] = [was[1], stamp]
      } else if (isOwn(edits)) f[`${id}/${WORDS_BEGUN}`] = [value, stamp]
      else Object.assign(f, under(`${id}/0/`, nextEdit(edits, cellText(before[0]), [value, stamp], run)))
    }
  }
  /** What is written over lines that share a place is all in the first one from now on. */
  const writeOver = (from: number, now: Cells) => {
    const [line, ...others] = owners.get(from)!
    left.delete(line!)
    const isBack = back.has(from) && !line!.isThere
    write(line!.id, others.length ? line!.cells : shown.get(from)!, now, line!.edits, isBack)
    if (isBack) f[line!.id] = [from, stamp]
    return line!.id
  }
  /** Where its texts stood: there, or in another place that has changed, too. */
  const sourceOf = (at: number) =>
    [at, ...changed].find((from) => {
      const [line] = owners.get(from)!
      return line && left.has(line) && hasSameTexts(shown.get(from)!, next.get(at)!, list)
    })
  const rest = changed.filter((at) => {
    const now = next.get(at)!
    const from = isWritten(now, list) ? sourceOf(at) : undefined
    if (from === undefined) return isWritten(now, list)
    const id = writeOver(from, now)
    if (from !== at) f[id] = [at, stamp]
    return false
  })
  for (const at of rest) {
    const now = next.get(at)!
    const [line] = owners.get(at)!
    if (line && left.has(line)) {
      writeOver(at, now)
      continue
    }
    // Undo may bring back a line that was taken out. It is there already where somebody has gone on in it, though it may not show yet.
    const isOut = (each: Line) => !each.isThere && hasSameTexts(each.cells, now, list)
    const isBack = (each: Line) =>
      each.isThere &&
      hasSameTexts(readAsRemoved(held, each, node), now, list) &&
      !places.some((place) => ownersOf(place).includes(each))
    const free = lines.filter((each) => !(each.id in f))
    if (free.some(isBack)) continue
    const out = free.find(isOut)
    const id = out?.id ?? `${stamp.slice(0, 16)}${run}.${at}`
    f[id] = [at, stamp]
    // Somebody may have gone on from the words that stood there: they are the same ones.
    write(id, out?.cells ?? [], now, out?.edits, out !== undefined)
  }
  for (const [at, lines] of owners)
    for (const line of lines)
      if (left.has(line)) f[`${line.id}/${REMOVED}${node}`] = [{ ...line.known, [READ]: shown.get(at) }, stamp]
  // Who had to make way stays there, also when the other one goes: somebody may be about to write in the place that is free now.
  for (const [at, [line]] of before.there) if (line!.place !== at && !left.has(line!)) f[line!.id] ??= [at, stamp]
  const now = standing(linesOf({ ...held, ...f }, list), list, unnamed)
  for (const [at, [line]] of now) if (line!.place !== at) f[line!.id] = [at, stamp]
  // An earlier draft may have been lost.
  f[WRITES + node] = held[WRITES + node] ?? [0, stamp]
  const touched = new Set(Object.keys(f).map(idIn))
  // Whoever has just come into the group may know a line that its writer has yet to send again.
  for (const id of touched) {
    const [is, since = ''] = held[`${id}/${IS}`] ?? []
    if (is === ANOTHER && isForAll(since)) f[`${id}/${IS}`] = [ANOTHER, stamp]
  }
  for (const name in held) if (touched.has(idIn(name))) f[name] ??= held[name]!
  ;(delta.c[BESIDE] ??= bareTable())[pathOfList(list)] = { a: DEFAULT_STAMP, f }

  for (const at of places) {
    const here = now.get(at)
    if (!here && unnamed.has(at)) continue
    const cells = here && together(here)
    // Its sign and its pen go with a line, unless somebody empties that to write it anew.
    const hasLeft = before.there.has(at) && !edited.includes(at)
    for (const [i, { item, field, isText }] of cellsOf({ ...list, at }).entries()) {
      if (goneAt(item)) continue
      const rest = isText || hasLeft ? null : (writtenAt({ item, field }) ?? fieldAt(state, { item, field }))?.[0]
      const value = cells ? cells[i] : rest
      const fields = delta.c.i?.[item]?.f
      // A page that is made here says all, be it that another device has made it, too.
      const isMade = Boolean(delta.c.i?.[item]?.a)
      const isKnown = !isMade && state.c.i?.[item] && jsonEqual(value, fieldAt(state, { item, field })?.[0])
      if (!isKnown && (fields?.[field] || (value ?? null) !== null || fieldAt(state, { item, field })))
        ((delta.c.i ??= bareTable())[item] ??= { a: '', f: bareTable() }).f[field] = [value ?? null, stamp]
      else if (fields) delete fields[field]
    }
  }
}

/** A value that was written here in a line, such as an amount, and gives way to another. */
export interface LostValue {
  readonly path: string
  readonly name: string
  readonly text: string
}

const isSameValue = (one: string, other: string): boolean => {
  const amount = parseAmount(one, null)
  return one.trim() === other.trim() || (amount !== null && amount === parseAmount(other, null))
}

/** To be asked before another device's write is merged: of two values the later one counts, also where its writer has not seen the other. */
export function valuesLost(key: ParsedKey, state: RecordState, incoming: RecordState, node: string): LostValue[] {
  if (key.kind !== 'ext') return []
  return listsIn(incoming, key.ns).flatMap((list) => {
    const path = pathOfList(list)
    const [mine, theirs] = [state, incoming].map((each) => besideOf(each, list)) as [Fields, Fields]
    const columns = cellsOf({ ...list, at: 0 })
    return Object.keys(theirs).flatMap((name) => {
      const column = Number(name.slice(idIn(name).length + 1) || 0)
      const [value, stamp = ''] = mine[name] ?? []
      const isLost = columns[column]?.isText && column > 0 && deviceOf(stamp) === node && theirs[name]![1] > stamp
      const wasSeen = String(theirs[name + OVER]?.[0] ?? '') >= stamp
      const text = cellText(value)
      return isLost && !wasSeen && text.trim() ? [{ path, name, text }] : []
    })
  })
}

/** As `editsBeside` has them for other lines. */
export function editsInRows(key: ParsedKey, state: RecordState): [path: string, edits: Fields][] {
  if (key.kind !== 'ext') return []
  return listsIn(state, key.ns).flatMap((list) =>
    linesOf(besideOf(state, list), list).flatMap(({ id, edits, isThere }): [string, Fields][] =>
      isThere ? [[`${pathOfList(list)} ${id}`, edits]] : [],
    ),
  )
}

/** With the words of its line; null where it stands there after all, or something else that was written here since. */
export function lostFrom(key: ParsedKey, state: RecordState, { path, name, text }: LostValue, node: string) {
  const lists = key.kind === 'ext' ? listsIn(state, key.ns) : []
  const list = lists.find((each) => pathOfList(each) === path)
  const fields = list && besideOf(state, list)
  const line = list && linesOf(fields!, list).find(({ id }) => id === idIn(name))
  const [value, stamp] = fields?.[name] ?? []
  if (!line?.isThere || !stamp || deviceOf(stamp) === node || isSameValue(cellText(value), text)) return null
  return [cellText(line.cells[0]), text].filter(Boolean).join(' ')
}

function readAsRemoved(fields: Fields, { id }: Line, node: string): Cells {
  const [removal] = fields[`${id}/${REMOVED}${node}`] ?? []
  const cells = isRecord(removal) ? removal[READ] : null
  return Array.isArray(cells) ? cells : []
}

/** Of lines that share a place those that are in its words: further ones may have come since. */
function sharingThere(here: readonly Line[], words: string): Line[] {
  const sharing: Line[] = []
  for (const line of here) {
    const said = cellText(together([...sharing, line])[0])
    if (`${words} `.startsWith(`${said} `)) sharing.push(line)
  }
  return sharing
}

/** The lines that the planner shows there: others may have come between since. */
function shownAt({ lines, there }: LinesNow, line: ListLine, texts: Cells, known = NONE): readonly Line[] {
  if (!isWritten(texts, line)) return []
  const here = there.get(line.at) ?? []
  const isShown = ({ cells }: Line) => hasSameTexts(cells, texts, line)
  const words = cellText(texts[0])
  const hadWords = ({ edits }: Line) => hadText(edits, words)
  const sharing = here.length > 1 ? sharingThere(here, words) : []
  if (sharing.length > 1 && hasSameTexts(together(sharing), texts, line)) return sharing
  const before = known.get(nameOfPlace(line))
  const own = before && !here.some(isShown) ? lines.filter(({ id }) => before.ids.includes(id)) : []
  if (own.length && (isLeftOf(before!.texts, texts, line) || (words && own.some(hadWords)))) return own
  const one =
    here.find(isShown) ?? lines.find(isShown) ?? here.find(hadWords) ?? (words ? lines.find(hadWords) : undefined)
  return one ? [one] : []
}

/** Where the line stands that the planner shows there; null where it shows none, or one that is gone. */
export const placeNow = (state: RecordState, line: ListLine, shown: Shown): number | null =>
  placesNow(state, line, shown)(line.at)?.place ?? null

function placesNow(state: RecordState, { list, page }: List, { flat, known }: Shown) {
  const all: List = { list, ...(page !== undefined && { page }) }
  const now = linesNow(state, all)
  return (at: number): { readonly id: string; readonly place: number } | undefined => {
    const place = { ...all, at }
    const [line] = shownAt(now, place, cellsShown(flat, place), known)
    const [to] = [...now.there].find(([, here]) => here.includes(line!)) ?? []
    return line && to !== undefined ? { id: line.id, place: to } : undefined
  }
}

/** The lines that were begun in this run of the program, or are being written in, and no longer stand where the planner shows them. */
export function movedLines(
  ns: string,
  state: RecordState,
  theirs: RecordState,
  { shown, run, written }: { readonly shown: Shown; readonly run: string; readonly written: ListLine | null },
): ListLine[] {
  return listsIn(theirs, ns).flatMap((list) => {
    const placeOf = placesNow(state, list, shown)
    return placesOf(list).flatMap((at) => {
      const line = { ...list, at }
      const now = placeOf(at)
      return now && now.place !== at && (now.id.includes(`${run}.`) || sameJson(line, written)) ? [line] : []
    })
  })
}

export interface LineNow {
  /** Where the planner shows it. */
  readonly from: ListLine
  readonly line: ListLine
  readonly cells: readonly { readonly item: string; readonly field: string; readonly value: unknown }[]
}

export const cellsNow = (state: RecordState, line: ListLine): LineNow['cells'] =>
  cellsOf(line).map((cell) => ({ ...cell, value: fieldAt(state, cell)?.[0] ?? null }))

/**
 * A copy in which these lines stand where the planner shows them. The others stand where they are to be: the places to which these will go are
 * free of them.
 */
export function listsAsShown(state: RecordState, leaving: readonly ListLine[], { flat, known }: Shown): RecordState {
  const copy = merge(state)
  for (const group of groupBy(leaving, pathOfList).values()) {
    const [list] = group as [ListLine]
    const now = linesNow(state, list)
    const old = new Map(group.map((line) => [line.at, cellsShown(flat, line)]))
    const going = new Set([...old].flatMap(([at, cells]) => shownAt(now, { ...list, at }, cells, known)))
    for (const at of placesOf(list)) {
      const here = now.there.get(at) ?? []
      const staying = here.filter((line) => !going.has(line))
      if (!old.has(at) && staying.length === here.length) continue
      const cells = old.get(at) ?? (staying.length ? together(staying) : [])
      for (const [i, { item, field }] of cellsOf({ ...list, at }).entries()) {
        const f = copy.c.i?.[item]?.f
        if (f) f[field] = [cells[i] ?? null, f[field]?.[1] ?? DEFAULT_STAMP]
      }
    }
  }
  return copy
}

/** Of a page that comes back: it has the lines that nobody took out knowingly, whatever stood there before. */
export function isInNamedLine(key: ParsedKey, state: RecordState, item: string, field: string): boolean {
  const line = key.kind === 'ext' && listLineOf(key.ns, item, field)
  return line !== false && line !== null && hasAny(besideOf(state, line))
}
