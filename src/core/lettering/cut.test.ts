/*
 * Checks that shortening a text by length or by a fit test never leaves part of a number before
 * the "…", and that splitting at numbers keeps emoji whole.
 */
import { expect, test } from 'vitest'
import { cutToFit, cutToLength, splitAtNumbers } from './cut.ts'

/**
 * At 16, "Minibar $205.00 …" would take 17 characters, so the whole amount goes; at 17 it stays.
 */
const cases: [text: string, most: number, cut: string][] = [
  ['Minibar $205.00', 15, 'Minibar $205.00'],
  ['Minibar $205.00 paid', 12, 'Minibar…'],
  ['Minibar $205.00 paid', 16, 'Minibar…'],
  ['Minibar $205.00 paid', 17, 'Minibar $205.00 …'],
  ['춘희 11 월요일까지', 7, '춘희 11 …'],
  ['춘희 11만원 월요일까지', 8, '춘희 11만원…'],
  ['Minibar −$1,205', 13, 'Minibar…'],
  ['Wake 05:30 and 06:45', 8, 'Wake…'],
  ['Wake 5:30 pm', 11, 'Wake…'],
  ['Taxi 2h 30m', 8, 'Taxi…'],
  ['Lend 10k to Ann', 8, 'Lend…'],
  ['회식 1만 2천원 보내기', 6, '회식…'],
  ['회의 3시 30분', 7, '회의…'],
  ['Rooms 214, 215, 216', 14, 'Rooms 214, …'],
  ['2027-01-05', 8, '…'],
  ['Hollingsworth', 8, 'Holling…'],
]
test.each(cases)('"%s" in %i letters', (text, most, cut) => {
  expect(cutToLength(text, most)).toBe(cut)
  // Uncut texts are left out because `cutToFit` ends even a fitting text with "…".
  if (cut !== text) expect(cutToFit(text, (part) => part.length <= most)).toBe(cut)
})

test('no sign of several characters is parted behind a number', () => {
  const signs = ['1️⃣', '5🏃🏽‍♀️', '3🇰🇷', '11❤️']
  // The sign lands at index 1, an odd place, behind the empty text before it.
  expect(signs.map((sign) => splitAtNumbers(`${sign} 빨래`))).toEqual(signs.map((sign) => ['', sign, ' 빨래']))
})
