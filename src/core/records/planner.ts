// The content of a planner file: days, weeks, preferences and the extension bag.

import { canonicalJson, deepCopy, isRecord, type PlainRecord } from '../base/json.ts'
import { endOf, forEachMonthInSteps } from '../base/months.ts'
import { type Draft, remembered } from '../base/produce.ts'
import { entriesOf, keysOf } from '../base/tables.ts'
import { translate } from '../texts/translate.ts'
import { dayIsEmpty, dayText, decodeDDay, decodeDay, encodeDDay, encodeDay, pick } from './day.ts'
import {
  DecodeError,
  isFlag,
  isText,
  isWhole,
  parseFile,
  readAt,
  readFlag,
  readFree,
  readList,
  readOptional,
  readRecord,
  readTable,
  readText,
  readWhole,
  within,
} from './reading.ts'
import type {
  Category,
  Day,
  DayKey,
  ExtBag,
  ExtRecord,
  PageKind,
  PlannerData,
  PlannerDraft,
  Prefs,
  Week,
} from './types.ts'

/** The pens of a planner that has none of its own. */
export const DEFAULT_CATEGORIES: readonly Category[] = [
  { id: 0, name: '집중 업무', hex: '8EDCD2', counts: true },
  { id: 1, name: '미팅', hex: 'F8B38A', counts: true },
  { id: 2, name: '소통·메일', hex: 'A9CFF3', counts: true },
  { id: 3, name: '기획', hex: 'F3DB78', counts: true },
  { id: 4, name: '학습', hex: 'CDB6EF', counts: true },
  { id: 5, name: '개인', hex: 'F6AEC5', counts: false },
  { id: 6, name: '휴식·이동', hex: 'CFCFD4', counts: false },
]

export function localizedDefaultCategories(): Draft<Category>[] {
  return DEFAULT_CATEGORIES.map((pen) => ({ ...pen, name: translate(pen.name) }))
}

export function emptyWeek(): Draft<Week> {
  return { goal: '', review: '', stars: 0 }
}

export function defaultPrefs(): Draft<Prefs> {
  return {
    categories: deepCopy(DEFAULT_CATEGORIES) as Draft<Category>[],
    lastKind: 'daily',
    ddays: [],
    defaultTheme: 0,
    ddaysPerDay: true,
  }
}

/** To fill it with the rules that edit planners, run them inside `produce`: what they ask in between is kept with the data. */
export function emptyPlannerData(): PlannerDraft {
  return { days: {}, weeks: {}, prefs: defaultPrefs(), ext: {} }
}

/** A planner that a person starts: its pens are named in their language. */
export function newPlannerData(): PlannerDraft {
  const data = emptyPlannerData()
  data.prefs.categories = localizedDefaultCategories()
  return data
}

/** Files write the monthly page as "home". */
export function normalizePageKind(value: unknown): PageKind | null {
  if (value === 'home' || value === 'monthly') return 'monthly'
  return value === 'daily' || value === 'weekly' ? value : null
}

export function mottoOf(prefs: Prefs): string {
  return prefs.mottoText ?? ''
}

export function setMotto(prefs: Draft<Prefs>, text: string): void {
  if (text) prefs.mottoText = text
  else delete prefs.mottoText
}

/** Whether a day, a week, the D-days or the motto hold anything. The extension bag has rules of its own. */
export function hasWritingBesideExt({ days, weeks, prefs }: PlannerData): boolean {
  return (
    prefs.ddays.length > 0 ||
    mottoOf(prefs) !== '' ||
    entriesOf(days).some(([, day]) => !dayIsEmpty(day)) ||
    Object.values(weeks).some(weekIsWritten)
  )
}

export const weekIsWritten = ({ goal, review, stars }: Week): boolean => Boolean(goal || review || stars)

/** Nothing was written, chosen or stuck anywhere since the planner was made. */
export function isUntouchedPlanner(data: PlannerData): boolean {
  const { prefs } = data
  const pens = canonicalJson(prefs.categories)
  return (
    Object.keys(data.ext).length === 0 &&
    prefs.defaultTheme === 0 &&
    [DEFAULT_CATEGORIES, ...DEFAULT_PENS_ELSEWHERE].some((known) => canonicalJson(known) === pens) &&
    !hasWritingBesideExt(data)
  )
}

const ENGLISH_PEN_NAMES = ['Focus Work', 'Meeting', 'Email & Chat', 'Planning', 'Study', 'Personal', 'Rest/Travel']

/** The default pens as another language names them, whose texts this window has not loaded. */
const DEFAULT_PENS_ELSEWHERE: readonly (readonly Category[])[] = [
  DEFAULT_CATEGORIES.map((pen) => ({ ...pen, name: ENGLISH_PEN_NAMES[pen.id]! })),
]

// Files

export function parseBookText(text: string): PlannerData {
  return parseFile(text, decodePlannerData)
}

/** The same day by day, for whoever must not keep others waiting. */
export function* parseBookInSteps(text: string): Generator<void, PlannerData> {
  const { days = {}, ...rest } = parseFile(text, (record) => record)
  const data = { ...decodePlannerData(rest), days: readTable({ days }, 'days', (day) => day) as Record<DayKey, Day> }
  for (const [day, value] of Object.entries(data.days)) {
    Object.assign(data.days, readTable({ days: { [day]: value } }, 'days', decodeDay))
    yield
  }
  return data
}

export function decodePlannerData(value: unknown): PlannerData {
  const record = readRecord(value)
  return {
    days: readTable(record, 'days', decodeDay),
    weeks: readTable(record, 'weeks', decodeWeek),
    prefs: readAt('.prefs', () => decodePrefs(record.prefs ?? {})),
    ext: decodeExt(record),
  }
}

function decodeWeek(value: unknown): Week {
  const record = readRecord(value)
  return { goal: readText(record, 'goal'), review: readText(record, 'review'), stars: readWhole(record, 'stars') }
}

const optionalOfPrefs = new Map<string, (value: unknown) => boolean>([
  ['mottoText', isText],
  ['carryPartial', isFlag],
  ['carryMissed', isFlag],
  ['groupPens', isFlag],
])

export const knownOptionalPrefs: readonly string[] = [...optionalOfPrefs.keys()]

function decodePrefs(value: unknown): Prefs {
  const record = readRecord(value)
  const prefs: Draft<Prefs> = {
    // The id -1 stands for an empty cell and cannot be a pen.
    categories: readList(record, 'categories', decodeCategory).filter((pen) => pen.id !== -1),
    lastKind: normalizePageKind(record.lastKind) ?? 'daily',
    ddays: readList(record, 'ddays', decodeDDay),
    defaultTheme: readWhole(record, 'defaultTheme'),
    ddaysPerDay: readFlag(record, 'ddaysPerDay'),
  }
  if (!prefs.categories.length) prefs.categories = defaultPrefs().categories
  readOptional(record, optionalOfPrefs, prefs)
  return prefs
}

function decodeCategory(value: unknown): Category {
  const record = readRecord(value)
  if (!isWhole(record.id)) throw new DecodeError('.id', record.id === undefined ? 'missing' : 'not a whole number')
  return {
    id: record.id,
    name: readText(record, 'name'),
    hex: normalizeHex(record.hex) ?? 'CFCFD4',
    counts: readFlag(record, 'counts', true),
  }
}

/** Six hexadecimal digits in upper case without "#"; null for anything else. */
export function normalizeHex(value: unknown): string | null {
  const digits = typeof value === 'string' && /^#?([0-9a-f]{6})$/i.exec(value)
  return digits ? digits[1]!.toUpperCase() : null
}

/** Only records are kept, and only namespaces that hold some. */
function decodeExt(record: PlainRecord): ExtBag {
  const bag = readTable(record, 'ext', (namespace) => (isRecord(namespace) ? readNamespace(namespace) : {}))
  for (const ns of Object.keys(bag)) if (!hasMembers(bag[ns]!)) delete bag[ns]
  return bag
}

/** In place, like the records: those of ten years are many. */
function readNamespace(namespace: Record<string, unknown>): Record<string, ExtRecord> {
  let id = ''
  try {
    for (id in namespace)
      if (id === '__proto__' || !isRecord(namespace[id])) delete namespace[id]
      else readFree(namespace[id])
  } catch (error) {
    throw within(`.${id}`, error)
  }
  return namespace as Record<string, ExtRecord>
}

function hasMembers(record: object): boolean {
  for (const _ in record) return true
  return false
}

/** The file form of a planner; `bookToText` writes the same as canonical JSON. */
export function encodePlannerData(data: PlannerData): PlainRecord {
  return {
    days: Object.fromEntries(Object.entries(data.days).map(([day, record]) => [day, encodeDay(record)])),
    weeks: data.weeks,
    prefs: encodePrefs(data.prefs),
    ...(Object.keys(data.ext).length ? { ext: data.ext } : {}),
  }
}

export function encodePrefs(prefs: Prefs): PlainRecord {
  return {
    ...pick(prefs, ['defaultTheme', 'ddaysPerDay', ...knownOptionalPrefs]),
    categories: prefs.categories.map((pen) => pick(pen, ['id', 'name', 'hex', 'counts'])),
    lastKind: prefs.lastKind === 'monthly' ? 'home' : prefs.lastKind,
    ddays: prefs.ddays.map(encodeDDay),
  }
}

/**
 * Texts are kept with the records they were written from, so a planner costs only what changed since the last time. All is
 * joined once: the text is large, and every further copy would take as long as the rest.
 */
export function bookToText(data: PlannerData): string {
  return bookTextPieces(data).join('')
}

/** The same in pieces: a piece whose records stayed the same is the same text as the last time. */
export const bookTextPieces = (data: PlannerData): string[] => endOf(piecesInSteps(data))

/** The same in steps, for whoever must not keep others waiting. */
export function* bookTextInSteps(data: PlannerData): Generator<void, string[]> {
  yield* writeRecordTexts(data)
  return yield* piecesInSteps(data)
}

function* piecesInSteps({ days, weeks, prefs, ext }: PlannerData): Generator<void, string[]> {
  const namespaces = tableKeys(ext).flatMap((ns, i) => [
    `${i ? ',' : ''}${JSON.stringify(ns)}:`,
    namespaceText(ext[ns]!),
  ])
  const bag = namespaces.length ? ['"ext":{', ...namespaces, '},'] : []
  const start = ['{"days":{', ...(yield* daysByMonth(days)), '},', ...bag, '"prefs":', prefsText(prefs)]
  return [...start, ',"weeks":{', ...(yield* weeksByMonth(weeks)), '}}']
}

/** Of the records that have none yet. */
function* writeRecordTexts({ days, ext }: PlannerData): Generator<void> {
  for (const day of keysOf(days)) yield void dayText(days[day]!)
  for (const [, records] of entriesOf(ext)) {
    for (const [, record] of entriesOf(records)) yield void extRecordText(record)
    yield void namespaceText(records)
  }
}

const prefsText = remembered((prefs: Prefs) => canonicalJson(encodePrefs(prefs)))
const extRecordText = remembered((record: ExtRecord) => canonicalJson(record))
export const namespaceText = remembered((records: Readonly<Record<string, ExtRecord>>) => {
  const keys = tableKeys(records)
  const members = memberTexts(
    keys,
    keys.map((key) => records[key]!),
    extRecordText,
  )
  return ['{', ...members, '}'].join('')
})

function tableKeys(table: object): string[] {
  return keysOf(table)
    .filter((key) => key !== '__proto__')
    .sort()
}

/** To be joined at once: a text put together in steps is only copied into one later, when somebody waits for it. */
function memberTexts<T>(keys: readonly string[], records: readonly T[], text: (record: T) => string): string[] {
  return keys.flatMap((key, i) => [i ? ',' : '', JSON.stringify(key), ':', text(records[i]!)])
}

/** The members of a table of dates, a text for each month. Months without a change keep the text of the last time. */
function monthWriter<T>(text: (record: T) => string) {
  const monthTexts = forEachMonthInSteps<T, string>(({ keys, days }) => memberTexts(keys, days, text).join(''))
  return function* (table: Readonly<Record<DayKey, T>>): Generator<void, string[]> {
    return (yield* monthTexts(table, tableKeys(table))).flatMap((month, i) => (i ? [',', month] : [month]))
  }
}

const daysByMonth = monthWriter(dayText)
const weeksByMonth = monthWriter(remembered((week: Week) => canonicalJson(week)))
