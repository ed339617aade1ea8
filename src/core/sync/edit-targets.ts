// The field that is being typed in, as records name it. What other devices write there is held back until the typing pauses.
import { tidyId } from '../records/reading.ts'
import { isPartKey, normalizeRecordKey, parseKey, type RecordKey, type RecordKind, validItemId } from './keys.ts'
import { type FieldSchema, type FlatValue, jsonEqual, schemaOf, valueOf } from './schema.ts'
import { bareTable, BESIDE, type Field, type Fields, isAlive, itemsOf, merge, type RecordState } from './state.ts'

/** A field of the record itself, a field of one of its items, or a whole item. */
export interface EditTarget {
  readonly key: RecordKey
  readonly coll?: string
  readonly item?: string
  readonly field?: string
}

const MOST_TARGETS = 64

export function normalizeEditTarget(target: EditTarget | null): EditTarget | null {
  const key = normalizeRecordKey(target?.key)
  const parsed = key === null ? null : parseKey(key)
  if (!target || key === null || !isPartKey(parsed)) return null
  const { coll, item, field } = target
  if (coll === undefined) return field && parsed.kind !== 'ext' ? { key, field } : null
  if (!Object.hasOwn(schemaOf(parsed.kind).items, coll) || !validItemId(item)) return null
  return { key, coll, item: parsed.kind === 'ext' ? item : tidyId(item), ...(field && { field }) }
}

export function sameEditTarget(a: EditTarget | null, b: EditTarget | null): boolean {
  return a?.key === b?.key && a?.coll === b?.coll && a?.item === b?.item && a?.field === b?.field
}

export function editTargetCovers(target: EditTarget, touched: EditTarget): boolean {
  if (target.key !== touched.key || target.coll !== touched.coll || target.item !== touched.item) return false
  return target.field === touched.field || target.field === undefined || touched.field === undefined
}

/** The places that a delta touches. */
export function editTargetsOf(key: RecordKey, delta: RecordState): EditTarget[] {
  const targets: EditTarget[] = Object.keys(delta.f).map((field) => ({ key, field }))
  for (const [coll, item, { f }] of itemsOf(delta)) {
    if (targets.length >= MOST_TARGETS) break
    if (coll === BESIDE) continue
    const fields = Object.keys(f)
    targets.push(...(fields.length ? fields.map((field) => ({ key, coll, item, field })) : [{ key, coll, item }]))
  }
  return targets.slice(0, MOST_TARGETS)
}

/**
 * A copy of the state in which the target reads as the planner has it; the state itself when it does so anyway. Between two words the
 * field takes what others write there, but is not removed with its item.
 */
export function protectedState(
  state: RecordState,
  kind: RecordKind,
  target: EditTarget,
  shown: FlatValue,
  isTyping = true,
): RecordState {
  const { coll, item = '', field } = target
  const schema: FieldSchema | undefined = coll === undefined ? schemaOf(kind) : schemaOf(kind).items[coll]
  const held = coll === undefined ? undefined : state.c[coll]?.[item]
  const typed = coll === undefined ? shown.s : shown.c[coll]?.find(({ id }) => id === item)?.f
  if (state.x || !schema || !typed || (coll !== undefined && !held)) return state
  if (coll !== undefined && !isAlive(held!)) {
    // Removed elsewhere: it must not go from under the fingers.
    const copy = merge(state)
    const f = bareTable<Field>()
    for (const name in typed) f[name] = [typed[name], '']
    copy.c[coll]![item] = { a: held!.d!, f }
    return copy
  }
  if (!isTyping) return state
  const fieldsIn = (from: RecordState): Fields => (coll === undefined ? from.f : from.c[coll]![item]!.f)
  const differing = (field === undefined ? Object.keys(typed) : [field]).filter(
    (name) => !jsonEqual(valueOf(typed, name, schema), fieldsIn(state)[name]?.[0] ?? valueOf({}, name, schema)),
  )
  if (!differing.length) return state
  const copy = merge(state)
  for (const name of differing) fieldsIn(copy)[name] = [valueOf(typed, name, schema), fieldsIn(state)[name]?.[1] ?? '']
  return copy
}
