// A touch browser shares a page by downloading it, and can be measured from outside.
import { readFileSync } from 'node:fs'
import { PNG } from 'pngjs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { makeFirstPlanner } from './program.ts'
import { pointOf, serveProgram } from './touch.ts'

let program: Awaited<ReturnType<typeof serveProgram>>
// One program serves all tests of the file; each opens a page of its own in it.
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

test('the tablet’s menu leads to a picture of the open page in the chosen format', async () => {
  const { page, down, up } = await program.open('tablet', { pixelRatio: 2 })
  await makeFirstPlanner(page)
  const { x, y } = (await page.getByRole('button', { name: /^플래너:/ }).boundingBox())!
  // The finger goes down 20 pixels inside the button's corner and lifts only once the menu's entry
  // is there, so the menu has to open under a resting finger.
  await down({ x: x + 20, y: y + 20 })
  await page.getByText('이미지로 공유…').waitFor()
  await up()
  await page.getByText('이미지로 공유…').tap()
  await page.getByRole('radio', { name: /^3:4/ }).tap()
  // The download is awaited before the tap that causes it, or it could begin unheard.
  const downloaded = page.waitForEvent('download')
  await page.getByRole('button', { name: '공유하기' }).tap()
  const file = await downloaded
  const { width, height } = PNG.sync.read(readFileSync(await file.path()))
  // The day in the name changes with the date of the run, so it is replaced by DAY. A 3:4 picture
  // 1080 wide is 1080 / 3 × 4 = 1440 high.
  expect([file.suggestedFilename().replace(/\d{4}-\d\d-\d\d/, 'DAY'), width, height]).toEqual([
    'Quillmoor-DAY-3x4.png',
    1080,
    1440,
  ])
  await page.getByRole('dialog').waitFor({ state: 'detached' })
})

test('on a low phone the planner’s menu opens under the finger, stays when that lifts, and leads to sharing', async () => {
  const { page, down, up } = await program.open('smallPhone', { lang: 'en' })
  await makeFirstPlanner(page)
  await down(await pointOf(page, '.ph-bookchip'))
  await page.getByText('Share as an image…').waitFor()
  await up()
  await page.getByText('Share as an image…').tap()
  await page.waitForSelector('.share-preview img')
})

test('only an address that asks for them has the diagnostics, and their planner opens', async () => {
  const page = await program.browser.newPage()
  await page.goto(program.address)
  await page.waitForSelector('[data-page-pos]')
  // Asking with typeof gives 'undefined' for a name that was never declared, where reading the
  // name itself would throw.
  expect(await page.evaluate('typeof __qmPerf')).toBe('undefined')
  await page.goto(`${program.address}/?qa=perf`)
  // Until the object and its time exist the comparison is with undefined, which is false, so the
  // poll goes on.
  await expect.poll(() => page.evaluate('window.__qmPerf?.drawnAt > 0')).toBe(true)
  const measured = await page.evaluate(`(async () => {
    const { chars } = __qmPerf.seed('heavy')
    __qmPerf.useHeavy()
    __qmPerf.openDay('2026-06-01')
    return [(await __qmPerf.saveCost(1)).chars >= chars, (await __qmPerf.editBench(2)).length, Object.keys(__qmSeed).length]
  })()`)
  // The save counts at least as many characters as were seeded, two edits asked for give two
  // results, and the seeds object has two keys.
  expect(measured).toEqual([true, 2, 2])
})
