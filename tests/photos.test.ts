// A person sticks photos in a diary, with a real mouse and the real dialog for files.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

const open = (page: Page, selector: string) => page.locator(`[data-page] ${selector}`)
const photo = (page: Page) => open(page, '[data-paper-photo]')
/**
 * The label, angle, width and crop in one list, so that a single comparison covers the whole look.
 */
const lookOf = (page: Page) =>
  photo(page).evaluate((own) => [
    own.ariaLabel,
    own.style.rotate,
    own.style.width,
    own.querySelector('image')?.getAttribute('transform'),
  ])

async function turnToDiary(page: Page): Promise<void> {
  await open(page, '[data-timetable]').waitFor()
  await page.keyboard.press('ArrowRight')
  await open(page, '[data-diary-body]').waitFor()
}

/**
 * The box is measured from its corner, but hovering puts the mouse on the middle. A handle 10
 * pixels wide and high, dragged by 200, therefore moves 195 across and 5 up.
 */
async function dragHandle(page: Page, handle: string, across: number): Promise<void> {
  await photo(page).locator(`[data-photo-handle="${handle}"]`).hover()
  const { x, y } = (await photo(page).locator(`[data-photo-handle="${handle}"]`).boundingBox())!
  await page.mouse.down()
  await page.mouse.move(x + across, y, { steps: 6 })
  await page.mouse.up()
}

test('a photo from the palette is framed, turned and sized, and looks the same at the next start', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  let program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  // Reads `program` only when the test is over, so it ends whichever one was started last. Vitest
  // runs these in reverse order, so the program ends before its folder is removed.
  onTestFinished(async () => void (await program.end()))
  let page = await program.window('main')
  await makeFirstPlanner(page)
  await open(page, '[data-timetable]').waitFor()
  // The picture of the page itself serves as a real JPEG to stick in.
  const buffer = await page.screenshot({ type: 'jpeg' })
  const sheet = (await open(page, '[data-page-kind]').boundingBox())!
  // Shares of the sheet, so the size of the window does not matter: on a sheet of 600 by 900 this
  // is 141 across and 67.5 down.
  await page.mouse.click(sheet.x + 0.235 * sheet.width, sheet.y + 0.075 * sheet.height, { button: 'right' })
  for (const name of [/^이 자리에 속지/, /^일기/]) await page.getByRole('menuitem', { name }).click()
  await open(page, '[data-diary-body]').waitFor()

  // The wait for the dialog has to begin before the click that opens it.
  const [dialog] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: '사진', exact: true }).click(),
  ])
  // Both files claim to be a JPEG, but the second holds plain text, so only reading it can tell.
  // The good one must still reach the crop, and the message for the other is awaited below.
  await dialog.setFiles(
    [buffer, Buffer.from('no picture')].map((bytes) => ({ name: 'day.jpg', mimeType: 'image/jpeg', buffer: bytes })),
  )
  await page.waitForSelector('[data-photo-editor="crop"]')
  for (const key of ['Shift+BracketRight', 'ArrowRight', 'Enter']) await page.keyboard.press(key)
  await page.getByRole('radio', { name: '즉석 사진' }).click()
  await page.getByRole('textbox', { name: '사진 아래 글' }).fill('오늘')
  await page.keyboard.press('Enter')
  await page.getByText('이 사진 형식은 열 수 없어요.').waitFor()

  await photo(page).click()
  await dragHandle(page, 'turn', 200)
  // The look to compare with from here on: sizing must change it, undo must bring it back, and the
  // next start must show it again.
  const turned = await lookOf(page)
  expect(turned.slice(0, 2)).toEqual(['사진, 즉석 사진, 오늘', '15deg'])
  await dragHandle(page, '1,1', 90)
  expect(await lookOf(page)).not.toEqual(turned)
  await page.keyboard.press('Control+z')
  await expect.poll(() => lookOf(page)).toEqual(turned)
  // Ended before the next start, so the second program has only what was saved in the folder.
  await program.end()

  program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  page = await program.window('main')
  await turnToDiary(page)
  expect(await lookOf(page)).toEqual(turned)

  // The key itself: the timetable listens for it too, and must leave the picture to the diary.
  await page.evaluate(async () => {
    // A drawn picture goes to the real clipboard as a PNG, so the paste below starts from the key
    // alone and no file dialog is involved.
    const canvas = new OffscreenCanvas(40, 30)
    canvas.getContext('2d')!.fillRect(0, 0, 40, 30)
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': await canvas.convertToBlob() })])
  })
  await page.keyboard.press('Control+v')
  await page.waitForSelector('[data-photo-editor="crop"]')
})
