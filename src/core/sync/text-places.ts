// Where the texts of a record stand that several people may write in.
import { isLineInRecord, isLongRecordText } from '../joint-text/long-texts.ts'
import { type HlcStamp, isForAll } from './clock.ts'
import type { ParsedKey } from './keys.ts'
import { type FlatValue, schemaOf, valueOf } from './schema.ts'
import { BESIDE, type Fields, itemsOf, type RecordState } from './state.ts'

export interface TextPlace {
  readonly coll?: string
  readonly item?: string
  readonly field: string
}

/** Names what lies beside a text. */
export const pathOf = ({ coll, item, field }: TextPlace): string =>
  coll === undefined ? field : `${coll}/${item}/${field}`

export function placeOf(path: string): TextPlace {
  const [coll, item, field] = [path.indexOf('/'), path.lastIndexOf('/')].flatMap((cut, at) =>
    at ? [path.slice(path.indexOf('/') + 1, cut), path.slice(cut + 1)] : [path.slice(0, cut)],
  ) as [string, string, string]
  return path.includes('/') ? { coll, item, field } : { field: path }
}

type IsText = (key: ParsedKey, place: TextPlace, state?: RecordState) => boolean

const kindOf = ({ item = '' }: TextPlace, state: RecordState | undefined) => ({ k: state?.c.i?.[item]?.f.k?.[0] })

/** One that takes many words. */
export const isLongText: IsText = (key, place, state) => {
  const { coll, field } = place
  if (key.kind === 'ext') return coll === 'i' && isLongRecordText(key.ns, field, kindOf(place, state))
  if (key.kind === 'week') return field === 'review'
  if (key.kind !== 'day') return false
  return coll === undefined ? /^(comment|m\d)$/.test(field) : coll === 'tasks' && field === 'x:dt'
}

/** One that takes a line: a task, a name, a title. */
export const isLine: IsText = (key, place, state) => {
  const { coll, field } = place
  if (key.kind === 'ext') return coll === 'i' && isLineInRecord(key.ns, field, kindOf(place, state))
  if (coll !== undefined) return field === { tasks: 'text', notes: 'text', ddays: 'title', categories: 'name' }[coll]
  return field === { book: 'name', week: 'goal', prefs: 'mottoText', day: /^mt\d$/.exec(field)?.[0], lib: '' }[key.kind]
}

/** What a payment costs. Whoever deletes one without knowing of a new amount has not deleted that. */
export const isAmount = (key: ParsedKey, { field }: TextPlace): boolean =>
  key.kind === 'ext' && key.ns === 'lgr' && field === 'amt'

/** The texts of that kind that a change touches. */
export function textsIn(key: ParsedKey, state: RecordState, delta: RecordState, isText: IsText): TextPlace[] {
  const places = new Map<string, TextPlace>()
  const look = (place: TextPlace, holder = state) => {
    if (isText(key, place, holder)) places.set(pathOf(place), place)
  }
  for (const field in delta.f) look({ field })
  for (const [coll, item, { f }] of itemsOf(delta))
    if (coll === BESIDE) look(placeOf(item))
    // What a new record is comes with it.
    else for (const field in f) look({ coll, item, field }, f.k ? delta : state)
  return [...places.values()]
}

/** When somebody last wrote words in an item, where it holds any that count. */
export function wordsAt(
  key: ParsedKey,
  { coll, item, state }: { readonly coll: string; readonly item: string; readonly state?: RecordState },
  fields: Fields,
  counts: (text: string, stamp: HlcStamp, field: string) => boolean = () => true,
): HlcStamp {
  let latest = ''
  for (const field in fields) {
    const [value, stamp] = fields[field]!
    const place = { coll, item, field }
    const isWritten = isAmount(key, place) || isLongText(key, place, state) || isLine(key, place, state)
    const text = saidIn(value)
    if (stamp <= latest || !text.trim() || !isWritten) continue
    // What several have written bears nobody's stamp: theirs lie beside it.
    const beside = isForAll(stamp) ? Object.values(state?.c[BESIDE]?.[pathOf(place)]?.f ?? {}) : []
    if (![fields[field]!, ...beside].some(([, at]) => counts(text, at, field))) continue
    latest = stamp
  }
  return latest
}

/** Also of an amount. */
export const saidIn = (value: unknown): string => (typeof value === 'number' ? String(value) : asText(value))

export const asText = (value: unknown): string => (typeof value === 'string' ? value : '')

export const valueAt = (flat: FlatValue | undefined, { coll, item, field }: TextPlace): unknown =>
  (coll === undefined ? flat?.s : flat?.c[coll]?.find(({ id }) => id === item)?.f)?.[field]

export const textAt = (flat: FlatValue | undefined, place: TextPlace): string => asText(valueAt(flat, place))

export const fieldsAt = ({ f, c }: RecordState, { coll, item }: TextPlace): Fields | undefined =>
  coll === undefined ? f : c[coll]?.[item!]?.f

/** An empty text is stored as a planner's file has it. */
export function textValue({ kind }: ParsedKey, { coll, field }: TextPlace, text: string): unknown {
  const schema = schemaOf(kind)
  return text || valueOf({}, field, coll === undefined ? schema : schema.items[coll]!)
}
