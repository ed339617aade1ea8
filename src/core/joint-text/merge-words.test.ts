/*
 * Runs `mergeWords` over a table of short lines, each row giving our text, the base both started
 * from, their text and the one line expected. Changes to different words must both survive, while
 * a word or number that both changed must come out whole from one side. Other rows cover additions
 * at the same spot, letters written right onto a word, and marks left behind when their word goes.
 * The comparison is exact, so spacing between words counts as much as the words.
 */
import { expect, test } from 'vitest'
import { mergeWords } from './merge-words.ts'

/** What the later one wrote stands last. */
const merges: [name: string, ours: string, base: string, theirs: string, merged: string][] = [
  ['what both add', '우유, 빵', '우유', '우유 2개', '우유 2개, 빵'],
  ['words at two ends', 'call the dentist', 'call', 'please call', 'please call the dentist'],
  ['a word that each has changed', 'warm milk', 'cold milk', 'cold tea', 'warm tea'],
  ['one word that both have changed', 'tomorrow 9am', 'today 9am', 'tonight 9am', 'tonight 9am'],
  ['what both add alike', 'milk 2x', 'milk', 'milk 2x, bread', 'milk 2x, bread'],
  ['a word that one took out', 'milk', 'cold milk', 'cold milk, bread', 'milk, bread'],
  ['a word that one took out and the other corrected', 'buy', 'buy mlik', 'buy milk', 'buy milk'],
  ['the last word before a comma, taken out', '', 'milk', 'milk, bread', 'bread'],
  ['two lines that were written in an empty one', 'milk', '', 'bread', 'milk bread'],
  ['two lines in the place of another', '치과 3시', '우유', '은행 들르기', '치과 3시 은행 들르기'],
  ['what both write onto one word', '6명KIDS', '6명', '6명으로 변경', '6명으로 변경 KIDS'],
  [
    'what both write onto one English word',
    'call Bobtoday',
    'call Bob',
    'call Bobplease now',
    'call Bobtoday please now',
  ],
  ['what both write before one word', 'oatmilk', 'milk', 'soymilk', 'soy oatmilk'],
  ['the same written onto one word, and more', 'apples', 'apple', 'applesauce', 'applesauce'],
  ['a word that one corrected and the other wrote onto', 'milk', 'mlik', 'mlikKIDS 3', 'milk KIDS 3'],
  ['a syllable that one still composes', '각', '가', '가방', '각 방'],
  ['two who compose the same syllable', '각', '가', '간', '간'],
  ['a dose and its unit', '50', '5', '5mg', '5mg'],
  ['words without spaces', '牛乳二本', '牛乳', '牛乳、パン', '牛乳二本、パン'],
  ['an amount', 'rent 1,250', 'rent 1,200', 'rent 1,350.50', 'rent 1,350.50'],
  ['an ear tag', 'tag DE0815/7', 'tag DE0815', 'tag DE0951', 'tag DE0951'],
  ['a dose', '5 mg', '2 mg', '2 ml', '2 ml'],
  ['a sum with its currency', '$ 20', '€ 20', '€ 30', '€ 30'],
  ['a phone number in pieces', 'Jo 010 1234 9999', 'Jo 010 1234 5678', 'Jo 010 8888 5678', 'Jo 010 8888 5678'],
  ['a time', '4시 30분 치과', '3시 30분 치과', '3시 45분 치과', '3시 45분 치과'],
]
// No order is passed, so `theirs` counts as later in each row. For "a time", "3시 30분" is one thing
// because both words hold digits; both sides changed it, so "3시 45분" wins whole and "4시 45분",
// which nobody wrote, cannot arise.
for (const [name, ours, base, theirs, merged] of merges)
  test(`merges ${name}`, () => expect(mergeWords(ours, base, theirs)).toBe(merged))
