/*
 * Runs `askSavePath` against a real temporary folder, with a scripted person in place of the
 * window that asks. The folder holds just `old.json`, so that name leads to the question about
 * replacing and the others do not. The rows check the path that comes back, or null after a
 * cancel; no test writes to that path.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { SavePlace } from '../../../bridge/drawn.ts'
import { askSavePath } from './save-place.ts'

const folder = mkdtempSync(join(tmpdir(), 'quillmoor-test-'))
writeFileSync(join(folder, 'old.json'), '{}')
afterAll(() => rmSync(folder, { recursive: true }))

const [REPLACE, KEEP] = [0, 1]

/** Types these names one after the other and then cancels. */
function person(names: string[], button: number) {
  return {
    // The rest of the place goes back as it was offered, so a plain name lands in the offered
    // folder. With no names left the answer is null, which ends the loop.
    savePlace: async (place: SavePlace) => (names.length ? { ...place, name: names.shift()! } : null),
    ask: async () => button,
  }
}

test.each([
  ['a new name is taken', ['new.json'], KEEP, 'new.json'],
  ['a file is replaced when the person says so', ['old.json'], REPLACE, 'old.json'],
  ['keeping a file asks for another name', ['old.json', 'new.json'], KEEP, 'new.json'],
  ['a whole path goes where it says', [join(folder, 'deeper', 'new.json')], KEEP, join('deeper', 'new.json')],
  ['keeping a file and cancelling saves nothing', ['old.json'], KEEP, null],
])('%s', async (_, names, button, saved) => {
  expect(await askSavePath(person(names, button), { folder, name: '' })).toBe(saved && join(folder, saved))
})

// The ending comes from `backup.json`, so the ".2" of "1.2" does not pass for one, and ".JSON" is
// not given a second.
test.each(['여행 1.2', '여행 1.2.JSON'])('the name "%s" has the ending of the file', async (typed) => {
  const path = await askSavePath(person([typed], KEEP), { folder, name: 'backup.json' })
  expect(path?.toLowerCase()).toBe(join(folder, '여행 1.2.json').toLowerCase())
})

test.each([
  ['지휘자용 Dvořák 12/28주', '지휘자용 Dvořák 12-28주.json'],
  ['../../../여행', '..-..-..-여행.json'],
  ['..', 'Quillmoor.json'],
  ['3:4? <끝>...', '3-4- -끝-.json'],
  ['악보'.repeat(90), `${'악보'.repeat(36)}악.json`],
])('the name "%s" is one of its folder, whole where it fits', async (typed, name) => {
  expect(await askSavePath(person([typed], KEEP), { folder, name: 'backup.json' })).toBe(join(folder, name))
})

// `Documents` was never made. REPLACE keeps the result the same even if the real home folder has a
// `new.json`.
test('the home folder is offered in place of one that is not there', async () => {
  const path = await askSavePath(person(['new.json'], REPLACE), { folder: join(folder, 'Documents'), name: '' })
  expect(path).toBe(join(homedir(), 'new.json'))
})
