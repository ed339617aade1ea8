/*
 * Runs `checkAhead` on a real folder with one open planner, then asks about a text that may differ
 * from the one on disk, and counts how often the check ran.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText, emptyPlannerData } from '../../core/records/planner.ts'
import { findFault, type TextCheck } from '../../services/data/faults.ts'
import { checkAhead } from './check-ahead.ts'
import { diskFiles } from './disk-files.ts'

const id = '0B0E7C1A-0000-4000-8000-000000000001'
const sound = bookToText(emptyPlannerData())

// The last number counts the checks: one ahead, on the text on disk, and another only if the text
// asked about differs. Sound text followed by `{` thus makes two.
test.for([
  ['an unchanged planner is tested once', sound, sound, true, 1],
  ['one that was damaged meanwhile is found out', sound, '{', false, 2],
  ['one that was damaged before stays so', '{', '{', false, 1],
] as const)('%s', async ([, before, now, isSound, checks]) => {
  const root = mkdtempSync(join(tmpdir(), 'ahead-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  const start = '2026-01-01T00:00:00Z'
  const books = [{ id, name: '1', start, created: start, cover: 0 }]
  // `activeID` leads the early check to the planner's file.
  writeFileSync(join(root, 'library.json'), libraryToText({ books, activeID: id, sampleSeeded: true }))
  mkdirSync(join(root, 'books'))
  writeFileSync(join(root, 'books', `${id}.json`), before)
  const check = vi.fn<TextCheck>(async (kind, text) => findFault(kind, text))
  const fault = await checkAhead(diskFiles(root), check)('book', now)
  expect([fault === null, check.mock.calls.length]).toEqual([isSound, checks])
})
