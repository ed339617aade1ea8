/*
 * Checks how a text finds its language: through the Korean sentence as key, through a row's id,
 * and through the choice that sets the language at the start. Korean is the fallback on each of
 * these ways.
 */
import { afterEach, expect, test } from 'vitest'
import { languageFromChoice, languageFromTags } from './language.ts'
import { textTable } from './text-table.ts'
import { setLanguage, translate, translateInContext, translateTo } from './translate.ts'

afterEach(() => setLanguage('ko'))

test('a text shows in the language of the process, and in Korean where English is missing', () => {
  expect(translate('저장')).toBe('저장')
  setLanguage('en')
  expect(translate('저장')).toBe('Save')
  expect(translateInContext('default', '저장')).toBe('Save')
  // The English texts stand in a Map, so a key that plain objects inherit finds no entry.
  expect(translateTo('en', 'constructor')).toBe('constructor')
  expect(translateTo('en', '없는 글 {n}', { n: 3 })).toBe('없는 글 3')
})

// The type check does the testing here: each marked line must fail to compile, or its marker
// becomes an error itself.
test('a value that the sentence asks for cannot be forgotten', () => {
  // @ts-expect-error n is missing
  translate('{n}개')
  // @ts-expect-error n is written m
  translate('{n}개', { m: 1 })
  expect(translate('{n}개', { n: 1 })).toBe('1개')
})

test('rows with ids give the column of the language', () => {
  const text = textTable({ ask: ['{name}을(를) 지울까요?', 'Delete {name}?'] }, { strict: 'askText', particles: true })
  expect(text('ask', { name: '책' })).toBe('책을 지울까요?')
  expect(text.in('en', 'ask', { name: '책' })).toBe('Delete 책?')
  // `in` takes its values as optional, so here only `strict` catches the forgotten name, at run
  // time.
  expect(() => text.in('en', 'ask')).toThrow('askText ask: no value for {name}')
  expect(text.has('constructor')).toBe(false)
})

test('the system languages decide when nothing was chosen', () => {
  expect(languageFromTags(['fr-FR', 'en_GB', 'ko'])).toBe('en')
  expect(languageFromTags(['fr-FR', 'de'])).toBe('ko')
  expect([' EN ', 'system', undefined].map(languageFromChoice)).toEqual(['en', null, null])
})
