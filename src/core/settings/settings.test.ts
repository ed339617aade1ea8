/*
 * Checks the finished texts of three settings modules: the address of the bug mail, the line on a
 * saved file, and the question before a planner is deleted. The first two run from tables, one
 * test for each row. The expected words are Korean, so the tests rely on that being the language
 * in use.
 */
import { expect, test } from 'vitest'
import type { BookEntry } from '../records/types.ts'
import { bugReportMailUrl, type MailFacts } from './bug-mail.ts'
import { savedFileText } from './file-texts.ts'
import { deleteAskText } from './planner-list.ts'

/**
 * The last field is how the body must end, less the language, and starts at the line break to tell
 * the two kinds apart. The tablet's row begins one sign earlier, since a bare `\n` would match the
 * end of `\r\n` too. In the last row the break becomes one space, and 7 signs plus 33 of the 50
 * y's make the limit of 40.
 */
const mails: [name: string, facts: MailFacts, subject: string, line: string][] = [
  [
    'Windows 11',
    { platform: 'win32', version: '1.4.7', build: '57', osRelease: '10.0.22631' },
    'Windows',
    '\r\nQuillmoor 1.4.7 (57) · Windows · Windows 11 (10.0.22631)',
  ],
  [
    'Windows 10',
    { platform: 'win32', version: '1.4.7', build: '1.4.7', osRelease: '10.0.19045' },
    'Windows',
    '\r\nQuillmoor 1.4.7 · Windows · Windows 10 (10.0.19045)',
  ],
  [
    'Linux',
    { platform: 'linux', version: '1.4.7', osRelease: '6.1.0' },
    'Linux',
    '\r\nQuillmoor 1.4.7 · Linux (6.1.0)',
  ],
  ['a Mac that tells nothing', { platform: 'darwin' }, 'macOS', '\r\nQuillmoor ? · macOS'],
  [
    'a tablet',
    { platform: 'android', version: '1', osRelease: '14', touchScreen: 800 },
    'Android',
    '─\nQuillmoor 1 · Android tablet · Android 14',
  ],
  [
    'a version that would add a recipient',
    { platform: 'linux', version: `1\n&cc=x${'y'.repeat(50)}` },
    'Linux',
    `\r\nQuillmoor 1 &cc=x${'y'.repeat(33)} · Linux`,
  ],
]
for (const [name, facts, subject, line] of mails)
  test(`the bug mail from ${name}`, () => {
    const address = bugReportMailUrl(facts)
    // Neither class admits `&` or `=`, so a sign left unencoded in a value would fail here before
    // the fields are parsed.
    expect(address).toMatch(/\?subject=[\w.~%-]+&body=[\w.~%-]+$/)
    const fields = new URL(address).searchParams
    expect(fields.get('subject')).toBe(`[Quillmoor ${subject}] 버그 신고 · 기능 제안`)
    // The 6 is the length of " · 한국어", which ends the line in each case.
    expect(fields.get('body')!.slice(-line.length - 6)).toBe(`${line} · 한국어`)
  })

/**
 * The sizes sit on the borders between units, and the hours cover midnight and noon, which both
 * read 12.
 */
const files: [size: number, hour: number, text: string][] = [
  [1023, 0, '1023 바이트 · 3월 5일 오전 12:05'],
  [1024, 12, '1KB · 3월 5일 오후 12:05'],
  [1_048_576, 13, '1.0MB · 3월 5일 오후 1:05'],
]
// Month 2 is March. The time is built and read in local time, so the result is the same in any
// time zone.
for (const [size, hour, text] of files)
  test(`a saved file reads "${text}"`, () =>
    expect(savedFileText({ size, mtime: new Date(2026, 2, 5, hour, 5).getTime() })).toBe(text))

test('deleting the open planner names the next one of one’s own, before any sample', () => {
  const book = (name: string, isSample?: true): BookEntry => ({
    id: name,
    name,
    start: '',
    created: '',
    cover: 0,
    isSample,
  })
  // The sample stands first on purpose: taking simply the first remaining planner would name it
  // instead of ‘일정’.
  const books = [book('예시', true), book('봄'), book('일정')]
  const paragraphs = (recordedDays: number | null, isSyncing = false, isKept = true) =>
    deleteAskText(books, books[1]!, { recordedDays, isSyncing, isKept }).split('\n\n')
  expect(paragraphs(12)).toEqual([
    expect.stringContaining('12일'),
    '지우고 나면 ‘일정’을 펼쳐요.',
    expect.stringContaining('백업'),
  ])
  // Null stands for a planner that is not open, so only the loss and the way back remain.
  expect(paragraphs(null)).toHaveLength(2)
  expect(paragraphs(null, true)[1]).toContain('다른 기기')
  expect(
    [paragraphs(12), paragraphs(12, false, false)].map((text) => text.join().includes('되돌릴 수 없어요')),
  ).toEqual([false, true])
})
