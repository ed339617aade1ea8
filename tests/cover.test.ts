// A person designs the cover of a new planner, and finds it again on the page, on the shelf and after a restart.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

/**
 * Matches only inside a cover in free mode on a shown page, so finding anything here also proves
 * that the design is in use.
 */
const onPage = (page: Page, selector: string) =>
  page.locator(`[data-page] [data-cover-mode="free"] ${selector}`).first()

/**
 * Pages backwards until the cover's edit target exists. The cover must lie to the left of the open
 * page, as nothing else ends the loop; the pause gives each turn time to finish before the next
 * look.
 */
async function turnToCover(page: Page): Promise<void> {
  while (!(await page.locator('[data-cover-edit-target]').count())) {
    await page.keyboard.press('ArrowLeft')
    await page.waitForTimeout(300)
  }
}

/** Drops so many painted photos on an element. */
const dropPhotos = (page: Page, selector: string, count: number) =>
  page.locator(selector).evaluate(async (target, length) => {
    // The files are made inside the page, because a drop event can only carry objects that live
    // there. The hue moves by 50 for each photo, so five of them get 140, 190, 240, 290 and 340
    // and differ in content despite sharing one name.
    const dataTransfer = new DataTransfer()
    for (let n = 0; n < length; n++) {
      const canvas = new OffscreenCanvas(800, 600)
      Object.assign(canvas.getContext('2d')!, { fillStyle: `hsl(${140 + 50 * n} 60% 45%)` }).fillRect(0, 0, 800, 600)
      dataTransfer.items.add(
        new File([await canvas.convertToBlob({ type: 'image/jpeg' })], 'a.jpg', { type: 'image/jpeg' }),
      )
    }
    // Bubbling lets a handler on an ancestor of the target receive the drop as well.
    target.dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }))
  }, count)

test('a designed cover shows on the page and in the settings, and is there after a restart', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  let program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  // These hooks run in reverse order, so the program ends before its folder is removed. The
  // variable is read only then, which makes it the restarted program if the test got that far.
  onTestFinished(async () => void (await program.end()))
  let page = await program.window('main')
  await makeFirstPlanner(page)
  await turnToCover(page)
  await page.dblclick('[data-cover-edit-target]')
  const tab = (name: string) => page.getByRole('tab', { name, exact: true }).click()
  const choose = (name: string) => page.getByRole('radio', { name, exact: true }).first().click()
  await tab('제목')
  await choose('#7A2E3A')
  await tab('바탕')
  await choose('종이 결')
  await choose('크라프트')
  await tab('배치')
  await choose('흩뿌린 즉석 사진')
  await dropPhotos(page, '.ce-head', 5)
  // Photos arrive asynchronously, so the test goes on only when all five are on the cover.
  await expect.poll(() => page.locator('.ce-cover [data-cover-layer="photo"] img').count()).toBe(5)
  await page.getByRole('textbox', { name: '사진 아래 글' }).fill('바다에서')
  await tab('글')
  await page.getByRole('button', { name: '글 상자 더하기' }).click()
  const keyboard = await page.context().newCDPSession(page)
  await page.keyboard.insertText('하루 한 ')
  // Leaves the last syllable in an open composition, as a Korean keyboard does while typing.
  // Changing the tab next must keep it: the text expected later is '하루 한 장', not '하루 한 '.
  await keyboard.send('Input.imeSetComposition', { text: '장', selectionStart: 1, selectionEnd: 1 })
  await tab('스티커')
  await page.locator('.ce-square').first().click()
  await page.locator('.ce-cover [data-cover-deco]').click({ button: 'right', force: true })
  await page.getByRole('menuitem', { name: '맨 뒤로' }).click()
  // Ten steps back and ten forward must end at the same design, which the expectations below then
  // check.
  for (const keys of ['Control+z', 'Control+y']) for (let n = 0; n < 10; n++) await page.keyboard.press(keys)
  await page.getByRole('button', { name: '닫기', exact: true }).click()
  await page.getByText('표지를 바꿨어요').waitFor()
  // The editor is closed by now, and the whole design is still expected afterwards, so this undo
  // must not cost any of it.
  await page.keyboard.press('Control+z')

  // Used before and after the restart. It reads the variable for the page at each call, so the
  // second time it looks at the new window. The sticker was sent to the back, hence the lowest
  // expected place of 1.
  async function expectCover(): Promise<void> {
    expect(await onPage(page, '[data-cover-layer="text"]').textContent()).toBe('하루 한 장')
    expect(await onPage(page, '[data-cover-portrait]').textContent()).toContain('바다에서')
    expect(await onPage(page, '[data-cover-deco]').evaluate((sticker) => sticker.style.zIndex)).toBe('1')
  }
  await expectCover()
  await program.end()

  program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  page = await program.window('main')
  await page.waitForSelector('[data-page]')
  await turnToCover(page)
  await expectCover()
  await page.keyboard.press('Control+,')
  const settings = await program.window('settings')
  await settings.waitForSelector('img.bm-art')
  await settings.getByRole('button', { name: /편집/ }).first().click()
  await settings.getByRole('button', { name: '사진 고르기…', disabled: false }).waitFor()
  await dropPhotos(settings, '.cp-picker', 1)
  await settings.getByRole('button', { name: '쓰기' }).click()
  // Waits for the picture to be in the document, whether or not it can be seen. The photo was
  // chosen in the settings, yet it must show up in the main window.
  await onPage(page, '[data-cover-bg="classic"] img').waitFor({ state: 'attached' })
  // Pressed in the settings window, but the editor has to open in the main one.
  await settings.getByRole('button', { name: '표지 편집기로 꾸미기…' }).click()
  await page.waitForSelector('.ce-root')
})
