// Words that are typed into a window in which nothing is written are told, whichever window of the program it is.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { canHaveDisplay, onOwnDisplay } from './bench/display.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

const told = (page: Page) =>
  page.locator('.qm-note, .sh-notice', { hasText: '쓰고 싶은 곳을 먼저 눌러 주세요.' }).waitFor()

/** With all its windows on the screen. */
async function openPlanner() {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko', QUILLMOOR_HEADLESS: '0' })
  onTestFinished(async () => void (await program.end()))
  const main = await program.window('main')
  await makeFirstPlanner(main)
  return { program, main, palette: await program.window('palette') }
}

test.runIf(canHaveDisplay())(
  'a word that no window takes is told there; the palette has no room for that, and the planner tells it',
  () =>
    onOwnDisplay(async () => {
      const { program, main, palette } = await openPlanner()
      await palette.keyboard.type('zebra')
      await told(main)
      // Between its buttons.
      await main.keyboard.press('Escape')
      await palette.locator('.pal-upper').click({ position: { x: 2, y: 2 } })
      await main.keyboard.type('week plan')

      await main.keyboard.press('Control+p')
      await main.keyboard.press('Control+Comma')
      const settings = await program.window('settings')
      await settings.getByText('메모지 · 스티커').first().click()
      await settings.getByRole('button', { name: '열기', exact: true }).click()
      await (await program.window('deskboard')).locator('h1').click()
      for (const view of ['deskside', 'pdf', 'settings', 'deskboard']) {
        const page = await program.window(view)
        await page.keyboard.type('zebra')
        await told(page)
      }
      // The first letter of a word was no command, which would have opened the week.
      expect(await main.locator('[data-page]').getAttribute('data-page')).toMatch(/^daily/)
    }),
)

const unfold = '.wc-strip [aria-label^="다시 펼치기"]'

/** What lies over the page and keeps the keys from it: the way there, the words that are said, and the way back. */
const covers: readonly [name: string, open: readonly string[], said: string, close: string][] = [
  ['the folded strip', ['.wc-caption [aria-label^="접어 두기"]'], '펼치면 쓸 수 있어요.', unfold],
  ['a tour', ['key:F1'], '둘러보기를 끝내면(Esc) 쓸 수 있어요.', 'key:Escape'],
  [
    'its list of tasks',
    ['.wc-caption [aria-label^="접어 두기"]', '.wc-strip [aria-label="오늘 할 일만"]'],
    '펼치면 쓸 수 있어요.',
    unfold,
  ],
  ['the list of bookmarks', ['key:b'], '쓰고 싶은 곳을 먼저 눌러 주세요.', 'key:Escape'],
]

test.runIf(canHaveDisplay())('a word is told of in front of whatever keeps it from the page', () =>
  onOwnDisplay(async () => {
    const { main, palette } = await openPlanner()
    const press = async (what: string) => {
      if (what.startsWith('key:')) await main.keyboard.press(what.slice(4))
      else if (what.startsWith('palette:')) await palette.click(what.slice(8))
      else await main.click(what)
    }
    /** Where a person sees it. */
    const sees = (words: string) =>
      main.evaluate((text) => {
        const places = [...document.querySelectorAll('.sh-notice, .wc-strip-date, .tour-bubble h2')]
        return places.some((place) => {
          const { left, top, width, height } = place.getBoundingClientRect()
          const inFront = document.elementFromPoint(left + width / 2, top + height / 2)
          return place.textContent.includes(text) && place.contains(inFront)
        })
      }, words)
    for (const [name, open, said, close] of covers) {
      for (const what of open) await press(what)
      // Nobody is still writing, and what was said before is over.
      await main.waitForTimeout(2500)
      await expect.poll(() => sees(said), { message: name, timeout: 20_000 }).toBe(false)
      await main.keyboard.type('zebra', { delay: 50 })
      await expect.poll(() => sees(said), { message: name, timeout: 20_000 }).toBe(true)
      await press(close)
    }
  }),
)
