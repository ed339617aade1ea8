// Fills the values into a text: "{n}" takes the value named n, "{m|mon}" turns it into a month's name first.

export type TextValue = string | number | null
export type TextValues = Readonly<Record<string, TextValue>>

/** English that depends on a count. */
export interface PluralText {
  readonly one: string
  readonly other: string
}

export const FORMAT_MONTHS_SHORT = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')
export const FORMAT_MONTHS_LONG =
  'January February March April May June July August September October November December'.split(' ')
export const FORMAT_WEEKDAYS_SHORT = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']
export const FORMAT_WEEKDAYS_LONG = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']
export const FORMAT_WEEKDAYS_KO = ['일', '월', '화', '수', '목', '금', '토']

/** A name in braces, and how its value is written. Anything else in braces is plain text. */
export const PLACEHOLDER_PATTERN = /\{([A-Za-z0-9_]+)(?:\|([a-z0-9]+))?\}/g

/** One pass, so that braces inside a value come out as they were written. */
export function fillPlaceholders(template: string, values?: TextValues): string {
  if (!values) return template
  return template.replace(PLACEHOLDER_PATTERN, (whole, name: string, modifier?: string) => {
    if (!Object.hasOwn(values, name)) return whole
    const value = values[name] ?? ''
    return modifier ? applyFormatModifier(value, modifier) : String(value)
  })
}

/** The text of an entry, filled. */
export function renderTranslation(entry: string | PluralText, values?: TextValues): string {
  return fillPlaceholders(pluralFormOf(entry, values), values)
}

export function pluralFormOf(entry: string | PluralText, values?: TextValues): string {
  if (typeof entry === 'string') return entry
  return entry[pluralForm(pluralCountOf(values) ?? NaN)]
}

let pluralRules: Intl.PluralRules | undefined

/** The form that an English word takes behind a number. */
function pluralForm(count: number): keyof PluralText {
  pluralRules ??= new Intl.PluralRules('en')
  return pluralRules.select(count) === 'one' ? 'one' : 'other'
}

/** The value named n, else the first number that the caller passes. */
export function pluralCountOf(values?: TextValues): number | null {
  if (!values) return null
  if (Object.hasOwn(values, 'n')) {
    const count = numberOf(values.n ?? '')
    return Number.isFinite(count) ? count : null
  }
  return Object.values(values).find((value) => typeof value === 'number') ?? null
}

type Modifier = (value: string | number) => string | undefined

/** What a modifier cannot read stays as the caller wrote it. */
const MODIFIERS: ReadonlyMap<string, Modifier> = new Map<string, Modifier>([
  ['s', (value) => (pluralForm(numberOf(value)) === 'one' ? '' : 's')],
  ['mon', (value) => FORMAT_MONTHS_SHORT[numberOf(value) - 1]],
  ['month', (value) => FORMAT_MONTHS_LONG[numberOf(value) - 1]],
  ['wd', (value) => FORMAT_WEEKDAYS_SHORT[weekdayIndexOf(value) ?? -1]],
  ['weekday', (value) => FORMAT_WEEKDAYS_LONG[weekdayIndexOf(value) ?? -1]],
  ['ord', (value) => onWhole(value, ordinalOf)],
  ['h12', (value) => onWhole(value, (hour) => String(hour % 12 || 12))],
  [
    'ampm',
    (value) =>
      value === '오전' ? 'AM' : value === '오후' ? 'PM' : onWhole(value, (hour) => (hour % 24 < 12 ? 'AM' : 'PM')),
  ],
  ['lower', (value) => String(value).toLowerCase()],
  ['upper', (value) => String(value).toUpperCase()],
  ['cap', (value) => String(value).replace(/^./u, (first) => first.toUpperCase())],
])

export function applyFormatModifier(value: string | number, modifier: string): string {
  return MODIFIERS.get(modifier)?.(value) ?? String(value)
}

/** 1st, 2nd, 3rd, 4th … 11th. */
export function ordinalOf(n: number): string {
  const size = Math.abs(n)
  const teen = size % 100 >= 11 && size % 100 <= 13
  return n + (teen ? 'th' : (['th', 'st', 'nd', 'rd'][size % 10] ?? 'th'))
}

/** 0 Sunday to 6 Saturday, read from a number, "월요일", "월" or an English name. */
export function weekdayIndexOf(value: string | number): number | null {
  if (typeof value === 'number') return Number.isInteger(value) ? ((value % 7) + 7) % 7 : null
  const text = value.trim()
  if (/^[0-9]+$/.test(text)) return Number(text) % 7
  const korean = FORMAT_WEEKDAYS_KO.indexOf(text.replace(/요일$/, ''))
  if (korean >= 0) return korean
  const english = FORMAT_WEEKDAYS_SHORT.findIndex((name) => text.toLowerCase().startsWith(name.toLowerCase()))
  return english < 0 ? null : english
}

function numberOf(value: string | number): number {
  return typeof value === 'number' ? value : Number(value.trim())
}

function onWhole(value: string | number, write: (n: number) => string): string | undefined {
  const n = numberOf(value)
  return Number.isInteger(n) ? write(n) : undefined
}
