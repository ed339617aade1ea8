// The way of a new owner: the first planner, what is written in it, and the page of the next day.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { dayOfStamp } from '../src/core/calendar/local-dates.ts'
import { parseLibraryText } from '../src/core/records/library.ts'
import { finishWizard, newDataFolder, startProgram } from './program.ts'

/**
 * Two runs of the program share this data folder. The first goes through the welcome, the lessons
 * and one written comment; letDayPass then moves the stored dates back, and the second run opens
 * the planner as if on the next day. The clock itself is not touched, so the first program has to
 * end before its files are changed. The files are also read directly, to see what each run kept.
 */
const folder = newDataFolder()
afterAll(folder.remove)

const libraryFile = join(folder.path, 'library.json')
/**
 * Read anew at each call, so that it also shows what a later run has written.
 */
const library = () => parseLibraryText(readFileSync(libraryFile, 'utf8'))

/** Moves everything in the data folder one day back: it was written yesterday. */
function letDayPass(): void {
  const files = readdirSync(join(folder.path, 'books')).map((name) => join(folder.path, 'books', name))
  for (const file of [libraryFile, ...files]) {
    // The lookahead takes a date that is followed by a quote or a T, and leaves that character in
    // place: `"2026-03-01"` becomes `"2026-02-28"`, and `2026-03-01T09:00` keeps its time.
    const earlier = (day: string) => addDaysToKey(day, -1)
    writeFileSync(file, readFileSync(file, 'utf8').replaceAll(/\d{4}-\d{2}-\d{2}(?=["T])/g, earlier))
  }
}

test('a new owner makes a planner, writes, and goes on the next day', async () => {
  const first = await startProgram(folder.path, { QUILLMOOR_LANG: 'en' }, { newOwner: true })
  const welcome = await first.window('onboarding')
  await welcome.getByRole('button', { name: 'Next' }).click()
  await welcome.fill('.ob-name', 'My days')
  await welcome.keyboard.press('Enter')
  await welcome.keyboard.press('Enter')
  await finishWizard(welcome)
  for (const lesson of ['turn', 'highlight', 'tasks', 'views']) {
    // Without this wait an arrow could reach the card before and be lost for this lesson.
    await welcome.waitForSelector(`.ob-card[data-step="${lesson}"]`)
    await welcome.keyboard.press('ArrowRight')
  }
  await welcome.getByText('There’s a “Sample Planner” on your shelf, too').waitFor()
  await welcome.getByRole('button', { name: 'Get Started' }).click({ noWaitAfter: true })
  const window = await first.window('main')
  await window.getByRole('button', { name: 'End tour' }).click()
  // The next click needs the layer of the tour out of its way.
  await window.waitForSelector('.tour-layer', { state: 'detached' })
  await window.click('[data-share-comment] > div')
  await window.keyboard.type('Day one')
  // The files are read after the program has ended, so that the comment is stored by then.
  expect(await first.end()).toBe(0)
  const { books, activeID } = library()
  expect(books.map(({ name, isSample }) => [name, isSample])).toEqual([
    ['My days', undefined],
    ['Sample Planner', true],
  ])
  expect(activeID).toBe(books[0]!.id)

  letDayPass()
  const second = await startProgram(folder.path, { QUILLMOOR_LANG: 'en' }, { newOwner: true })
  const again = await second.window('main')
  await again.waitForSelector('[data-daily-day]')
  const today = await again.getAttribute('[data-daily-day]', 'data-daily-day')
  // The start was stored on the first run and moved back by one day, so the page that opens has to
  // lie exactly one day after it.
  expect(addDaysToKey(today!, -1)).toBe(dayOfStamp(library().books[0]!.start))
  // Pages are also pictured for their next turn: only the open one counts.
  const written = again.locator('[data-page]').getByText('Day one')
  expect(await written.count()).toBe(0)
  // One page back is yesterday, where the comment now belongs.
  await again.keyboard.press('ArrowLeft')
  await written.waitFor()
  expect(await second.end()).toBe(0)
  expect(library().books).toHaveLength(2)
  expect(JSON.parse(readFileSync(join(folder.path, 'app-settings.json'), 'utf8'))).toMatchObject({
    onboardingDone: true,
    plannerTourDone: true,
  })
  // Whatever either run prints makes the test fail, even if both end with 0.
  expect([first.output(), second.output()]).toEqual(['', ''])
})
