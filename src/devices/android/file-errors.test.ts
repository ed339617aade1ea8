/*
 * Holds `fileErrorText` to its Korean sentences, feeding it real answers of `findFault` for book
 * texts, so that a change in their wording shows here, and two system errors.
 */
import { expect, test } from 'vitest'
import { findFault } from '../../services/data/faults.ts'
import { fileErrorText } from './file-errors.ts'

test.each([
  [findFault('book', '')!, '파일 내용이 중간에 끊겨 있어요'],
  [findFault('book', '{"days')!, '파일 내용이 중간에 끊겨 있어요 (7번째 글자 근처)'],
  [findFault('book', '{"days": position 3')!, '파일 내용이 JSON 형식에 맞지 않아요'],
  [findFault('book', '[]')!, '플래너 파일의 형식이 아니에요'],
  ['EACCES: books/a.json', '파일을 읽을 권한이 없어요'],
  ['EIO: books/a.json', '파일을 읽지 못했어요'],
])('"%s" is told as "%s"', (message, told) => expect(fileErrorText(message)).toBe(told))
