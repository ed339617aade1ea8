// Random walks through the real program, in a planner that holds every kind of record. Longer ones, over other seeds:
// WALK_SEEDS=11,12,13 WALK_STEPS=1000 npm test -- tests/walk.test.ts
import type { Page } from 'playwright'
import { describe, expect, onTestFinished, test } from 'vitest'
import { mulberry32 } from '../src/core/base/random.ts'
import { formatDayKey } from '../src/core/calendar/local-dates.ts'
import { bookToText } from '../src/core/records/planner.ts'
import { folderWith } from './bench/planner-folder.ts'
import { damagedText, withRareKinds } from './damage.ts'
import { everyKindPlanner } from './every-kind.ts'
import { startForPrinting } from './printing.ts'
import { givePlanner } from './touch-planner.ts'
import { serveProgram } from './touch.ts'
import { fingers, listenForErrors, mouse, walk } from './walk.ts'

const seeds = (process.env.WALK_SEEDS ?? '1').split(',').map(Number)
const steps = Number(process.env.WALK_STEPS ?? 60)
const timeout = 480_000 + steps * 3000

/** Every third seed walks through damaged records. */
function plannerFor(seed: number) {
  const today = formatDayKey(new Date())
  const planner = everyKindPlanner(today)
  const data = withRareKinds(planner.data, today, seed)
  return { ...planner, text: seed % 3 === 0 ? damagedText(data, mulberry32(seed), 0.4).text : bookToText(data) }
}

const livePage = ':is([data-page], .live) [data-page-pos]'
const live = (page: Page) => page.locator(livePage).first()

/** What stands on this month's page, this week's, and today's. */
async function whatStands(page: Page) {
  const found = []
  for (const [key, kind] of Object.entries(['monthly', 'weekly', 'daily'])) {
    const own = kind === 'monthly' ? ', [data-phone-monthly]' : ''
    const paper = page.locator(`${livePage}[data-page-pos^="${kind}"]${own}`).first()
    // The walk may have left anything open, and a key that comes while a page turns is not taken.
    const opened = async () => {
      await page.keyboard.press('Escape')
      // The planner's arrangement asks before it closes.
      const unsaved = page.getByRole('button', { name: /^(저장하지 않기|Don’t Save)$/ })
      if (await unsaved.count()) await unsaved.press('Enter', { timeout: 5000 }).catch(() => {})
      await page.keyboard.press(`Control+${key}`)
      return paper.count()
    }
    await expect.poll(opened, { timeout: 120_000, interval: 500 }).toBeGreaterThan(0)
    found.push(
      await onceAtRest(async () => {
        for (const name of ['Escape', 'Control+t']) await page.keyboard.press(name)
        return paper.evaluate(wordsOn)
      }),
    )
  }
  return found
}

function wordsOn(paper: HTMLElement): string[] {
  const fields = [...paper.querySelectorAll<HTMLInputElement>('input, textarea')].map(({ value }) => value)
  const named = [...paper.querySelectorAll('[aria-label]')].map(({ ariaLabel }) => ariaLabel!)
  return [paper.dataset.pagePos ?? '', ...paper.innerText.split('\n'), ...fields, ...named].filter(Boolean)
}

async function onceAtRest<Seen>(look: () => Promise<Seen>): Promise<Seen> {
  for (let last = '', same = 0; ; await new Promise((next) => setTimeout(next, 300))) {
    const seen = await look()
    same = JSON.stringify(seen) === last ? same + 1 : 0
    if (same === 5) return seen
    last = JSON.stringify(seen)
  }
}

/** Half of the seeds speak English. */
const languageOf = (seed: number) => (seed % 4 < 2 ? 'ko' : 'en')

describe.each(seeds)('with seed %i nothing fails, and a restart shows what stood there', (seed) => {
  test('on the desktop', { timeout }, async () => {
    const folder = await folderWith(plannerFor(seed))
    // Whatever the walk saves or switches on stays in the folder.
    const start = () =>
      startForPrinting(folder.path, {
        HOME: folder.path,
        XDG_CONFIG_HOME: folder.path,
        QUILLMOOR_LANG: languageOf(seed),
      })
    let program = await start()
    onTestFinished(async () => void (await program.end(), await folder.remove()))
    let main = await program.window('main')
    const errors = listenForErrors(main.context())
    await live(main).waitFor()
    const done = await walk({ seed, steps, main, pointer: mouse, errors })
    const story = done.slice(-25).join('\n')
    expect(errors, story).toEqual([])
    const before = await whatStands(main)
    expect([await program.end(), errors], story).toEqual([0, []])
    program = await start()
    main = await program.window('main')
    expect(await whatStands(main), story).toEqual(before)
  })

  const form = seed % 2 ? 'phone' : seed % 4 ? 'tablet' : 'wideTablet'
  test(`on the ${form}`, { timeout }, async () => {
    const program = await serveProgram()
    onTestFinished(program.end)
    const device = await program.open(form, { lang: languageOf(seed) })
    const main = device.page
    const errors = listenForErrors(main.context())
    // A link that is pressed opens in a tab of its own, which the person leaves at once.
    await main.context().route('https://**', (route) => route.fulfill({ contentType: 'text/html', body: '' }))
    main.context().on('page', (tab) => void tab.close())
    await givePlanner(main, plannerFor(seed))
    await live(main).waitFor()
    const done = await walk({ seed, steps, main, pointer: fingers(device), errors })
    const story = done.slice(-25).join('\n')
    expect(errors, story).toEqual([])
    const before = await whatStands(main)
    await main.reload()
    expect([await whatStands(main), errors], story).toEqual([before, []])
  })
})
