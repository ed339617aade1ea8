// Memo pads on the desktop, in real windows with a real mouse and keyboard.
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { canHaveDisplay, onOwnDisplay } from './bench/display.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'
import { connectInput, onScreen } from './real-input.ts'

const settings = { QUILLMOOR_LANG: 'ko', QUILLMOOR_HEADLESS: '0' }

test.runIf(canHaveDisplay())(
  'pads beside the planner are written, carried onto the paper and back, and keep their words through a kill',
  () =>
    onOwnDisplay(async () => {
      const folder = newDataFolder()
      onTestFinished(folder.remove)
      let program = await startProgram(folder.path, settings)
      // Reads the variable only when the test is over, so it ends the program that was started
      // last, after the kill.
      onTestFinished(async () => void (await program.end()))
      const input = await connectInput()
      onTestFinished(input.end)
      const [main, side] = [await program.window('main'), await program.window('deskside')]
      await makeFirstPlanner(main)
      const pad = (text: string) => side.locator('[data-desk-pad]', { hasText: text })
      // A place measured while an animation still runs would be out of date when the mouse gets
      // there.
      const atRest = () => side.waitForFunction(() => document.getAnimations().length === 0)

      for (const words of ['milk', 'eggs']) {
        await main.keyboard.press('Control+n')
        await main.keyboard.type(words)
        await pad(words).locator('mark').waitFor({ state: 'attached' })
        await main.keyboard.press('Escape')
        await pad(words).locator('.tp-text').waitFor()
      }

      // Between two pads there is nothing of their window.
      const windowAt = async (point: { x: number; y: number }) => {
        await input.move(point)
        // The X server names the child of the root window that lies under the pointer, or 0 if
        // there is none. That is why the pointer has to be moved first.
        return new Promise((done) => input.client.QueryPointer(input.root, (_, { child }) => done(child)))
      }
      await atRest()
      const [milk, eggs] = [await onScreen(pad('milk')), await onScreen(pad('eggs'))]
      // Shows that a window is found on a pad at all. Without this, the 0 between the pads would
      // prove nothing.
      await expect.poll(() => windowAt(eggs)).not.toBe(0)
      expect(await windowAt({ x: (milk.x + eggs.x) / 2, y: (milk.y + eggs.y) / 2 })).toBe(0)

      const paper = await onScreen(main.locator('[data-page] [data-page-kind]'))
      await input.down(milk)
      await input.glide(milk, paper)
      // The button stays down until the page has taken over the carry, so the release is a drop on
      // the paper and not one on the way.
      await main.waitForSelector('[data-paper-carry]')
      await input.up()
      const onPaper = main.locator('[data-page] [data-paper-pad]:not([data-fx-busy])', { hasText: 'milk' })
      await onPaper.waitFor()
      await pad('milk').waitFor({ state: 'detached' })

      const above = { x: milk.x, y: milk.y - 400 }
      await input.down(await onScreen(onPaper))
      await input.glide(paper, above)
      await side.waitForSelector('.ds-zone.top[data-aimed]')
      await input.up()
      await pad('milk').and(side.locator('[aria-label*="항상 보기"]')).waitFor()
      await atRest()

      await (await program.window('main')).keyboard.press('Control+Comma')
      const pane = await program.window('settings')
      await pane.getByText('메모지 · 스티커').first().click()
      await pane.getByRole('button', { name: '열기', exact: true }).click()
      const board = await program.window('deskboard')
      // Real keys go to whatever has the focus, not to a chosen page, so typing has to wait for
      // the new pad's field.
      await board.waitForFunction(() => document.hasFocus() && document.activeElement?.localName === 'textarea')
      await input.type('jam')
      await input.press('Escape')
      await pad('jam').waitFor()
      await pane.close()

      // On its head, where no word is meant: a line of its own, also while it is being written.
      const head = await onScreen(pad('milk'), 0.8, 0.03)
      await input.click(head)
      await side.waitForFunction(() => document.hasFocus() && document.activeElement?.localName === 'textarea')
      await input.type('and tea')
      await input.click(head)
      await input.type('rice')

      // A task that is left for a pad gets no more words. A pad that is moved keeps its caret.
      await input.click(await onScreen(main.locator('[data-page] [data-free-row="9"]')))
      await input.type('dog')
      // Found by its id from here on, because its words change while it is written on.
      const written = side.locator(`[data-desk-pad="${await pad('eggs').getAttribute('data-desk-pad')}"]`)
      await input.click(await onScreen(written))
      await written.locator('textarea:focus').waitFor()
      const glue = await onScreen(written, 0.5, 0.03)
      await input.down(glue)
      await input.glide(glue, { x: glue.x - 40, y: glue.y + 30 })
      await input.up()
      // No click comes before these keys: they reach the pad only if the drag has left the caret
      // in its field.
      await input.type('ham')
      await expect.poll(() => written.locator('textarea').inputValue()).toContain('ham')
      await main.locator('[data-page]').getByText('dog', { exact: true }).waitFor()

      // A file that is not there reads as empty, so a poll can begin before the first draft is
      // written.
      const drafts = () => readFile(join(folder.path, 'desk-drafts.json'), 'utf8').catch(() => '')
      const books = join(folder.path, 'books')
      const planners = async () =>
        Promise.all((await readdir(books)).map((name) => readFile(join(books, name), 'utf8')))
      // The words may be in the drafts or already in a planner, so both are searched. JSON writes
      // a line break as a backslash and an n, hence the raw string.
      await expect
        .poll(async () => [await drafts(), ...(await planners())].join())
        .toContain(String.raw`milk\nand tea\nrice`)
      // Nothing gets a chance to save after this, so the next start has only what the poll above
      // has seen on the disk.
      await program.kill()

      program = await startProgram(folder.path, settings)
      // Playwright takes a line break for a space when it compares text, so the three lines are
      // found as one.
      await (await program.window('deskside')).getByText('milk and tea rice').waitFor()
      await expect.poll(drafts).toBe('')
    }),
)
