/*
 * Runs tables of templates and values through the filling of texts, then checks which values
 * decide between singular and plural.
 */
import { expect, test } from 'vitest'
import { fillPlaceholders, renderTranslation, type TextValue, type TextValues } from './format.ts'

/**
 * Numbers wrap around: weekday -1 becomes 6, 'Sat', and '10' becomes 3, 'Wed'. What a modifier
 * can't read comes out unchanged, blanks included. In the last row neither `{y}` nor `$&` inside
 * the value is read again.
 */
const cases: [template: string, value: TextValue, text: string][] = [
  ['{x} day{x|s}', 1, '1 day'],
  ['{x} day{x|s}', ' 1 ', ' 1  day'],
  ['{x} day{x|s}', 1.5, '1.5 days'],
  ['{x} day{x|s}', null, ' days'],
  ['{x|mon}', '03', 'Mar'],
  ['{x|mon}', ' 13 ', ' 13 '],
  ['{x|mon}', 3.5, '3.5'],
  ['{x|month}', 12, 'December'],
  ['{x|ord}', 3, '3rd'],
  ['{x|ord}', 111, '111th'],
  ['{x|ord}', -1, '-1st'],
  ['{x|ord}', '', '0th'],
  ['{x|ord}', 2.5, '2.5'],
  ['{x|wd}', -1, 'Sat'],
  ['{x|wd}', '10', 'Wed'],
  ['{x|wd}', ' 토요일 ', 'Sat'],
  ['{x|wd}', 'Sunny', 'Sun'],
  ['{x|wd}', '요일', '요일'],
  ['{x|weekday}', '월', 'Monday'],
  ['{x|h12}', 24, '12'],
  ['{x|h12}', -13, '-1'],
  ['{x|ampm}', '오후', 'PM'],
  ['{x|ampm}', ' 오전', ' 오전'],
  ['{x|ampm}', 24, 'AM'],
  ['{x|cap}', 'memo', 'Memo'],
  ['{x|xyz}', 5, '5'],
  ['{x|Mon}', 3, '{x|Mon}'],
  ['{y|mon} {이름} { x }', 3, '{y|mon} {이름} { x }'],
  ['{x} {y}', '{y} $&', '{y} $& {y}'],
]
for (const [template, value, text] of cases)
  test(`${template} with ${JSON.stringify(value)} gives ${JSON.stringify(text)}`, () =>
    expect(fillPlaceholders(template, { x: value })).toBe(text))

/**
 * A value named n decides even when it is unreadable. Otherwise the first real number counts, and
 * integer keys come first in an object, so `0: 1` is found.
 */
const counts: [values: TextValues | undefined, form: string][] = [
  [{ n: 1 }, 'one'],
  [{ n: ' 1' }, 'one'],
  [{ first: 'x', 0: 1 }, 'one'],
  [{ n: 2, 0: 1 }, 'other'],
  [{ n: null }, 'other'],
  [{ n: 'x', m: 1 }, 'other'],
  [{ a: '1' }, 'other'],
  [undefined, 'other'],
]
for (const [values, form] of counts)
  test(`the plural form of ${JSON.stringify(values)} is ${form}`, () =>
    expect(renderTranslation({ one: 'one', other: 'other' }, values)).toBe(form))
