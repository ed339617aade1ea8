// A person writes the tasks of a day in Korean, works with them, leaves in the middle of a word, and finds everything again.
import type { CDPSession, Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram, takePlanner } from './program.ts'

/** What the keys leave in the field on the way to each syllable. */
const steps: Record<string, string[]> = {
  운: ['ㅇ', '우'],
  동: ['ㄷ', '도'],
  장: ['ㅈ', '자'],
  보: ['ㅂ'],
  기: ['ㄱ'],
  책: ['ㅊ', '채'],
  읽: ['ㅇ', '이', '일'],
}

async function compose(input: CDPSession, text: string, done = true): Promise<void> {
  for (const [at, syllable] of [...text].entries()) {
    for (const part of [...(steps[syllable] ?? []), syllable])
      await input.send('Input.imeSetComposition', { text: part, selectionStart: 1, selectionEnd: 1 })
    if (done || at < text.length - 1) await input.send('Input.insertText', { text: syllable })
  }
}

// Pages are also pictured for their next turn: only the open one counts.
const open = (page: Page, what: string) => page.locator(`[data-page] ${what}`)

const tasks = (page: Page) =>
  open(page, '[data-task-mark]').evaluateAll((marks) => marks.map((mark) => mark.getAttribute('aria-label')))

test('the tasks of a day are written, marked, moved and found again', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const first = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const page = await first.window('main')
  const row = (at: number) => open(page, `[data-free-row="${at}"]`)
  const input = await page.context().newCDPSession(page)

  await makeFirstPlanner(page)
  await row(0).click()
  await compose(input, '운동')
  await page.keyboard.press('Enter')
  await compose(input, '장보기')
  await page.keyboard.press('Escape')
  const written = ['운동 표시: 표시 없음. 누르면 완료  ○', '장보기 표시: 표시 없음. 누르면 완료  ○']
  expect(await tasks(page)).toEqual(written)

  await open(page, '[data-task-mark]').first().click()
  const marked = ['운동 표시: 완료  ○. 누르면 일부  △', written[1]]
  expect(await tasks(page)).toEqual(marked)
  await page.keyboard.press('Control+z')
  expect(await tasks(page)).toEqual(written)
  await page.keyboard.press('Control+Shift+z')
  expect(await tasks(page)).toEqual(marked)

  // Held for a moment, a task comes along with the pointer.
  const second = (await open(page, '[data-task-line]').nth(1).boundingBox())!
  await page.mouse.move(second.x + 200, second.y + second.height / 2)
  await page.mouse.down()
  await page.waitForTimeout(450)
  await page.mouse.move(second.x + 200, second.y - second.height / 2, { steps: 6 })
  await page.mouse.up()
  const moved = [written[1], marked[0]]
  expect(await tasks(page)).toEqual(moved)

  // In the middle of a syllable the page turns, then another planner is taken, then the program ends.
  const plain = (text: string) => `${text} 표시: 표시 없음. 누르면 완료  ○`
  await row(2).click()
  await compose(input, '책', false)
  await page.mouse.wheel(200, 0)
  await expect.poll(() => tasks(page)).toEqual([])
  await row(0).click()
  await compose(input, '책읽', false)
  await takePlanner(page, 1)
  await expect.poll(() => tasks(page)).not.toEqual([plain('책읽')])
  await takePlanner(page, 0)
  await expect.poll(() => tasks(page)).toEqual([...moved, plain('책')])
  await row(3).click()
  await compose(input, '보', false)
  expect(await first.end()).toBe(0)

  const next = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  const again = await next.window('main')
  await expect.poll(() => tasks(again)).toEqual([...moved, plain('책'), plain('보')])
  await again.mouse.move(400, 400)
  await again.mouse.wheel(200, 0)
  await expect.poll(() => tasks(again)).toEqual([plain('책읽')])
  expect(await next.end()).toBe(0)
  expect([first.output(), next.output()]).toEqual(['', ''])
})
