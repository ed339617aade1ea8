// Words that are typed into a window in which nothing is written are told, whichever window of the program it is.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { canHaveDisplay, onOwnDisplay } from './bench/display.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

const told = (page: Page) =>
  page.locator('.qm-note, .sh-notice', { hasText: '쓰고 싶은 곳을 먼저 눌러 주세요.' }).waitFor()

test.runIf(canHaveDisplay())(
  'a word that no window takes is told there; the palette has no room for that, and the planner tells it',
  () =>
    onOwnDisplay(async () => {
      const folder = newDataFolder()
      onTestFinished(folder.remove)
      const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko', QUILLMOOR_HEADLESS: '0' })
      onTestFinished(async () => void (await program.end()))
      const main = await program.window('main')
      await makeFirstPlanner(main)
      const palette = await program.window('palette')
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
