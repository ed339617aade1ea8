// The desktop's tours in the real program: every step of every topic, and the ways back to one's own planner.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import type { HostPort } from '../src/bridge/port.ts'
import { libraryToText, parseLibraryText } from '../src/core/records/library.ts'
import { tutorialSteps } from '../src/core/tours/desktop/steps.ts'
import { TUTORIAL_TOPICS, type TutorialTopic } from '../src/core/tours/desktop/topics.ts'
import { tutorialText } from '../src/core/tours/pane-texts.ts'
import { newDataFolder, type RunningProgram, startProgram } from './program.ts'
import { liesInHole, shownPage, shownStep, touredPlanner, turnBackToInsert } from './toured-planner.ts'

/**
 * For the types alone: the name exists in the page, where the callbacks given to `evaluate` run.
 */
declare const quillmoorHost: HostPort

const LONG_MS = 600_000

/**
 * Has to be called while a test runs, since it ties the folder's removal to that test, and before
 * the program starts, which then finds the planner on disk.
 */
function ownFolder() {
  const { path, remove } = newDataFolder()
  onTestFinished(remove)
  const { entry, text } = touredPlanner()
  const file = join(path, 'books', `${entry.id}.json`)
  mkdirSync(join(path, 'books'))
  writeFileSync(file, text)
  writeFileSync(join(path, 'library.json'), libraryToText({ books: [entry], activeID: entry.id, sampleSeeded: false }))
  const read = (name: string) => readFileSync(join(path, name), 'utf8')
  return {
    path,
    // This and the two below read the files at each call, so they tell what has been saved, not
    // what a window shows. While a change may still be on its way to the disk, they have to be
    // polled.
    ownIsOpen: () => parseLibraryText(read('library.json')).activeID === entry.id,
    wayBack: () => JSON.parse(read('app-settings.json')).tourReturnBook as unknown,
    data: () => JSON.parse(readFileSync(file, 'utf8')),
  }
}

async function start(path: string, lang: string, args: string[] = []) {
  const program = await startProgram(path, { QUILLMOOR_LANG: lang }, { args })
  const page = await program.window('main')
  await page.waitForSelector('[data-page]')
  // Without a display it lies in this window, and comes right behind the page.
  await page.waitForSelector('.pal-place', { state: 'attached' })
  return { program, page }
}

/**
 * Also resolves at once when no tour has begun, so a step must have been seen first.
 */
const tourIsOver = (page: Page) => page.waitForSelector('.tour-layer', { state: 'detached' })

/**
 * Finds the button by its English name, so the program must have been started with `en`.
 */
async function startFromPane(program: RunningProgram, page: Page, topic: TutorialTopic): Promise<void> {
  await page.evaluate(() => quillmoorHost.send('shell.openSettings', ['tutorials']))
  const settings = await program.window('settings')
  // Listening starts before the click, as the window may close before the click has been answered.
  const closed = settings.waitForEvent('close')
  await settings
    .getByRole('button', { name: `${tutorialText.in('en', topic)}: ${tutorialText.in('en', 'show')}` })
    .evaluate((button: HTMLElement) => button.click())
  await closed
}

/** What a step's hole has to lie over. */
const named: Readonly<Record<string, string>> = {
  'daily.intro': '[data-page-date]',
  'daily.dday': '.daily-dday',
  // On a Monday the sample's page is a Sunday's, whose comment lies under the stamp of a day off.
  'daily.comment': '[data-share-comment] :is(div, text)',
  'daily.dayoff': 'text=COMMENT',
  'daily.task-write': '[data-free-row]',
  'daily.total': 'text=TOTAL TIME',
  'daily.timetable': 'text="12"',
  'weekly.goal': 'text=MY GOAL',
  'weekly.review': 'text=REVIEW OF THE WEEK',
  'weekly.days': 'text=/^[A-Z]+DAY$/',
  'home.calendar': 'text="15"',
  'front.cover': 'text=Sample Planner',
}

test(
  'every step of every topic shows what it names, and each tour ends on the page where it began',
  { timeout: LONG_MS },
  async () => {
    const folder = ownFolder()
    const { program, page } = await start(folder.path, 'en')
    const began = await turnBackToInsert(page)
    let before: unknown
    for (const topic of TUTORIAL_TOPICS) {
      // Two presses at once have to give one tour that still stands at its first step.
      if (topic === 'full') await Promise.all([page.keyboard.press('F1'), page.keyboard.press('F1')])
      else await startFromPane(program, page, topic)
      // Only the ids, the glows and the number of `rects` are used from these steps; where the
      // `rects` lie is not compared.
      const steps = tutorialSteps(topic, {
        day: '2026-01-01',
        week: '2026-01-01',
        weekStart: 'monday',
        usesSample: topic !== 'pads',
      })
      for (const { id, rects = [], glow = [] } of steps) {
        const { whole, holes } = await shownStep(page, id)
        // Read once, at the first step of the first topic, and compared after the last one, so no
        // topic may leave a trace in the planner's file.
        before ??= folder.data()
        const over = named[id] ? await liesInHole(page, `[data-page] >> ${named[id]}`, holes) : true
        // A step without `rects` must show no hole at all. One without an entry in `named` passes
        // as `over`, so only its holes are counted.
        expect({ id, whole, holes: holes.length, over }).toEqual({ id, whole: true, holes: rects.length, over: true })
        for (const target of glow) await page.waitForSelector(`[data-glow="${target}"]`)
        await page.keyboard.press('Enter')
      }
      await tourIsOver(page)
      expect([topic, await shownPage(page)]).toEqual([topic, began])
    }
    await page.waitForSelector('[data-tour-layer]', { state: 'detached' })
    // The files are read after the program has ended, when it can write nothing more to them.
    expect(await program.end()).toBe(0)
    expect([folder.ownIsOpen(), folder.wayBack(), program.output()]).toEqual([true, undefined, ''])
    expect(folder.data()).toEqual(before)
  },
)

test(
  'a tour that is left or killed in the middle gives the planner back, with the words that were being written',
  { timeout: LONG_MS },
  async () => {
    const folder = ownFolder()
    const first = await start(folder.path, 'ko')
    const began = await shownPage(first.page)
    await first.page.click('[data-page] [data-share-comment] > div')
    await first.page.keyboard.type('쓰던 글')
    // The tour starts while the field is still being written in; no key has confirmed the words.
    await first.page.keyboard.press('Shift+F1')
    await shownStep(first.page, 'daily.intro')
    for (const key of ['w', 'Control+,', 'ArrowRight']) await first.page.keyboard.press(key)
    await shownStep(first.page, 'daily.dday')
    await first.page.keyboard.press('Escape')
    await tourIsOver(first.page)
    expect(await shownPage(first.page)).toBe(began)
    expect(JSON.stringify(folder.data())).toContain('쓰던 글')

    await first.page.keyboard.press('F1')
    await shownStep(first.page, 'daily.intro')
    // The kill has to wait until the library on disk names another planner as the open one. Any
    // earlier, the next start would find the owner's planner still open and the check would prove
    // nothing.
    await expect.poll(folder.ownIsOpen).toBe(false)
    await first.program.kill()

    const second = await start(folder.path, 'ko')
    // The planner is given back in the course of the start, so both are polled until it is open
    // again and the way back is cleared.
    await expect.poll(() => [folder.ownIsOpen(), folder.wayBack()]).toEqual([true, undefined])
    await second.page.locator('[data-page]').getByText('쓰던 글').waitFor()
    expect(await second.program.end()).toBe(0)
  },
)
