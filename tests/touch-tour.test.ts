// The first run and the tour of the touch forms, with real fingers.
import type { Page } from 'playwright'
import { afterAll, expect, test, type TestContext } from 'vitest'
import { type GuideForm, guideTourSteps } from '../src/core/tours/touch/steps.ts'
import { makeFirstPlanner } from './program.ts'
import { givePlanner } from './touch-planner.ts'
import { type devices, serveProgram, type TouchDevice } from './touch.ts'
import { liesInHole, shownPage, shownStep, touredPlanner, turnBackToInsert } from './toured-planner.ts'

/**
 * The concurrent tests of this file share one server and one browser. Each device has a browser
 * context of its own, so no test sees another's storage.
 */
const program = await serveProgram()
afterAll(() => program.end())

const LONG_MS = 600_000

/**
 * Concurrent tests need the `onTestFinished` of their own context, as the global one cannot tell
 * which test called it. The device is closed before the errors are checked, so a failed check
 * leaves no context open. Lines that begin with `[tour]` count as errors at any console level.
 */
async function open(name: keyof typeof devices, lang: 'ko' | 'en', onTestFinished: TestContext['onTestFinished']) {
  const device = await program.open(name, { lang, newOwner: true, insets: { top: 24, bottom: 20 } })
  device.page.on('console', (said) => said.text().startsWith('[tour]') && device.errors.push(said.text()))
  onTestFinished(async () => {
    await device.close()
    expect(device.errors).toEqual([])
  })
  return device
}

const flagsOf = (page: Page) => page.evaluate(() => JSON.parse(localStorage['quillmoor:deviceFlags']))

/**
 * Gives the text without the time stored beside it, so saving the same text again does not count
 * as a change.
 */
const fileOf = (page: Page, name: string) =>
  page.evaluate(
    (key) =>
      new Promise<string>((read) => {
        const opening = indexedDB.open('quillmoor:files')
        opening.onsuccess = () => {
          const reading = opening.result.transaction('files').objectStore('files').get(key)
          reading.onsuccess = () => read(reading.result.text)
        }
      }),
    name,
  )

const button = (page: Page, name: string) => page.locator('[data-tour-step]').getByRole('button', { name, exact: true })

/** Goes the way that the ghost finger shows. */
async function followGhost({ page, drag }: TouchDevice): Promise<void> {
  // Each custom property holds two lengths: `60px 400px` becomes x 60 and y 400, since
  // `parseFloat` drops the unit.
  const [from, to] = await page.locator('.mt-ghost').evaluate(({ style }: HTMLElement) =>
    ['--from', '--to'].map((end) => {
      const [x, y] = style.getPropertyValue(end).split(' ').map(Number.parseFloat)
      return { x: x!, y: y! }
    }),
  )
  await drag(from!, to!, 300)
}

/**
 * Keyed by a step's `tries`. A practice has to bring the tour to its next step by itself, for the
 * loop below presses Next only where there is no practice.
 */
const practices: Readonly<Record<string, (device: TouchDevice, form: GuideForm) => Promise<void>>> = {
  turn: followGhost,
  weekFlip: followGhost,
  paint: followGhost,
  async pickPen({ page, tap }, form) {
    if (form === 'tabletBar') await tap('[data-tour="tools.case"]')
    await tap(page.locator('[data-tour-pen]').nth(2))
  },
  async write({ page, tap }) {
    const day = await page.locator('[data-page-kind]:not([inert] *) [data-daily-day]').last()
    await tap(day.locator('[data-free-row]').first())
    // Keys go to whatever has the focus, so typing any earlier could lose the word or press
    // shortcuts.
    await page.waitForSelector('textarea:focus, input:focus')
    await page.keyboard.type('Practice')
    await page.keyboard.press('Escape')
  },
}

const named: Readonly<Record<string, string>> = {
  'daily.paint': '[data-page-kind] >> text="12"',
  'daily.write': '[data-free-row]',
  'daily.dday': '.daily-dday',
}

/**
 * The narrow tablet's window is 400 wide, close to the phone's 390, yet its form must differ: the
 * width of the window alone cannot decide it.
 */
const forms: [GuideForm, keyof typeof devices][] = [
  ['phone', 'phone'],
  ['tabletRail', 'wideTablet'],
  ['tabletBar', 'narrowTablet'],
]
for (const [form, name] of forms)
  test.concurrent(
    `the tour of the form ${form} is turned, picked, painted and written through, and ends where it began`,
    { timeout: LONG_MS },
    async ({ onTestFinished }) => {
      const device = await open(name, 'en', onTestFinished)
      const { page, tap } = device
      const own = touredPlanner()
      await page.waitForSelector('.qm-fr-layer')
      // Leaves out `hint.weeklyUpDown`, which `openDevice` presets for devices without `newOwner`:
      // the last check then shows that it was set during this run.
      await page.evaluate(
        () => (localStorage['quillmoor:deviceFlags'] = '{"onboardingDone":true,"guideTour.status":"skipped"}'),
      )
      await givePlanner(page, { ...own, withSample: true })
      const began = await turnBackToInsert(page)
      await page.keyboard.press('Control+,')
      await page.getByRole('button', { name: 'Replay the Guided Tour' }).tap()

      const facts = {
        sample: true,
        news: false,
        phoneApp: false,
        screenReader: false,
        penActive: false,
        barBookInMenu: true,
      }
      let before: string | undefined
      for (const { id, anchors, tries } of guideTourSteps({
        ...facts,
        part: 'full',
        form,
        hasSync: false,
        hasWeeks: true,
      })) {
        const { whole, holes } = await shownStep(page, id)
        // Read once, with the first step showing and before any practice, so that what was saved
        // on the way there is not taken for a change by the tour.
        before ??= await fileOf(page, `books/${own.entry.id}.json`)
        // Anchors on `paper.` are not looked up by `data-tour` but still count for `hasHoles`: a
        // step with only such an anchor gives no marks and must show a hole all the same.
        const marks = anchors.filter(
          (anchor) => !anchor.startsWith('paper.') && (form !== 'tabletBar' || anchor !== 'chrome.book'),
        )
        const lit = [...marks.map((mark) => `[data-tour="${mark}"]`), ...(named[id] ? [named[id]] : [])]
        // An element that lies in a hole gives an empty list, which `flat` drops. With two
        // selectors and the second missed, `[[], second]` becomes `[second]`, so a failure names
        // what was not lit.
        const unlit = (
          await Promise.all(lit.map(async (selector) => ((await liesInHole(page, selector, holes)) ? [] : selector)))
        ).flat()
        expect({ id, whole, unlit, hasHoles: holes.length > 0 }).toEqual({
          id,
          whole: true,
          unlit: [],
          hasHoles: anchors.length > 0,
        })
        await (practices[tries ?? '']?.(device, form) ?? tap(button(page, 'Next')))
      }
      await tap(button(page, 'Back to my planner'))
      await page.waitForSelector('.tour-layer', { state: 'detached' })
      expect(await shownPage(page)).toBe(began)
      expect(await fileOf(page, `books/${own.entry.id}.json`)).toBe(before)
      expect(await flagsOf(page)).toEqual({
        onboardingDone: true,
        'guideTour.status': 'done',
        'guideTour.version': 2,
        'hint.weeklyUpDown': true,
      })
    },
  )

test.concurrent(
  'a new owner is offered the tour after the first run, and after an interruption asked to go on from their own planner',
  { timeout: LONG_MS },
  async ({ onTestFinished }) => {
    const { page, tap, turn, drag } = await open('phone', 'ko', onTestFinished)
    await makeFirstPlanner(page)
    const openPlanner = () => page.locator('[data-tour="chrome.book"]').getAttribute('aria-label')
    const began = await shownPage(page)
    await tap(button(page, '둘러보기'))
    await shownStep(page, 'chrome.book')
    const inSample = await shownPage(page)
    // The swipe covers 270 of the phone's 390 pixels, yet the page must still be `inSample` once
    // the next step shows.
    await drag({ x: 330, y: 600 }, { x: 60, y: 600 })
    await tap(button(page, '다음'))
    await shownStep(page, 'chrome.kind')
    expect([await openPlanner(), await shownPage(page)]).toEqual([expect.stringContaining('예시'), inSample])

    // The reload is the interruption. The owner's planner and page must be back before anything is
    // pressed, and going on leads to the step that was reached, not to the first.
    await page.reload()
    await page.getByText('둘러보기를 이어서 볼까요?').waitFor()
    expect([await openPlanner(), await shownPage(page)]).toEqual([expect.stringContaining('내 플래너'), began])
    await tap(page.getByRole('button', { name: '이어서 보기' }))
    await shownStep(page, 'chrome.kind')
    await turn()
    await expect.poll(async () => (await shownStep(page, 'chrome.kind')).whole).toBe(true)
    await tap(button(page, '건너뛰기'))
    await page.getByText('둘러보기는 설정 → 도움말에서 다시 볼 수 있어요').waitFor()
    // A skipped tour leaves `hint.weeklyUpDown` unset, unlike one gone through to its end, so the
    // hint still comes when the weekly pages are chosen below.
    expect([await openPlanner(), await flagsOf(page)]).toEqual([
      expect.stringContaining('내 플래너'),
      { onboardingDone: true, 'guideTour.status': 'skipped', 'guideTour.version': 2 },
    ])

    await tap(page.getByRole('radio', { name: '주간' }))
    await page.getByText('위아래로 쓸면 주가 넘어가요').waitFor()
  },
)
