/*
 * Checks that particles fit the sound before them, alone and inside templates.
 */
import { expect, test } from 'vitest'
import { fillAllJosa, fillJosa, josa, josaRo } from './josa.ts'

test('particles follow the last sound of a name', () => {
  const names = ['플래너', '책', 'ABC', '2023', '서울 ', '집', '']
  // 'ABC' has no readable ending and gets both forms; '2023' ends like 삼, in a consonant. The
  // blank after '서울' is ignored.
  expect(names.map((name) => josa(name, '을', '를'))).toEqual(['를', '을', '을(를)', '을', '을', '을', '를'])
  expect(names.map(josaRo)).toEqual(['로', '으로', '(으)로', '으로', '로', '으로', '로'])
})

test('a particle written in both forms is settled, and values are not read again', () => {
  expect(fillJosa('{to}를(을) {to}(으)로 {to}에 {x}', 'to', '일기')).toBe('일기를 일기로 일기에 {x}')
  expect(fillAllJosa('{a}과(와) {b}은(는)', { a: '{b}이(가)', b: '책' })).toBe('{b}이(가)과(와) 책은')
})
