// People who write in a hurry: what they type goes where they see it, and no letter is taken for a command.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { formatDayKey, stampOfDay } from '../src/core/calendar/local-dates.ts'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import type { ExtRecord } from '../src/core/records/types.ts'
import { folderWith } from './bench/planner-folder.ts'
import { startProgram } from './program.ts'

/**
 * Types into the running program in quick bursts and checks two things: where the words have
 * landed, and that the open page has not been turned by a letter that is also a command. Each test
 * opens its own planner at this day and drives its main window. The tables of texts and jumps are
 * walked in order within one window, and an entry may start from the page where the one before it
 * has ended, so their order matters.
 */
const today = formatDayKey(new Date())

/** The planner lies open at today, with inserted pages behind it. */
async function openPlanner(...inserts: readonly ExtRecord[]) {
  // The inserts become P0, P1 and so on, all behind today and in the order given. These ids return
  // in the names of the fields, as in `ins|P0|title`. `page` is spread last, so it can replace the
  // values set here.
  const pages = inserts.map((page, at) => [`P${at}`, { at: `d:${today}`, pos: 'after', o: at, ...page }])
  const entry = {
    id: '0B0E7C1A-0000-4000-8000-0000000000EA',
    name: '서둘러 쓰는 사람',
    start: stampOfDay(today),
    end: stampOfDay(addDaysToKey(today, 30)),
    created: stampOfDay(today),
    cover: 4,
  }
  const looks = { pages: { w: 'todo', w2: 'diary' } }
  // Inserted pages are kept under the first seven characters of their day's key, which are its
  // year and month.
  const ext = { looks, [`ins-${today.slice(0, 7)}`]: Object.fromEntries(pages) }
  const folder = await folderWith({ entry, text: bookToText({ ...emptyPlannerData(), ext }) })
  const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  onTestFinished(async () => {
    // The program has to end before its folder is taken away.
    await program.end()
    await folder.remove()
  })
  const page = await program.window('main')
  await page.waitForSelector('[data-page] [data-free-row]')
  return page
}

/**
 * Looks only inside the page itself, not in the palette, gallery or notices around it.
 */
const open = (page: Page, what: string) => page.locator(`[data-page] ${what}`)
/**
 * Playwright refuses a locator that matches more than one element here, so this works only while a
 * single page position is shown.
 */
const shownPage = (page: Page) => open(page, '[data-page-pos]').getAttribute('data-page-pos')

/**
 * The label of a mark begins with the words of its task, so the part before ' 표시:' is the task as
 * it stands on the page.
 */
const tasks = (page: Page) =>
  open(page, '[data-task-mark]').evaluateAll((marks) => marks.map((mark) => mark.ariaLabel!.split(' 표시:')[0]))

test('words go on below a blank line or in the last free one, and where there is no room for more no letter is a command', async () => {
  const page = await openPlanner()
  // A syllable that is still being composed can only be sent through the browser's own protocol;
  // the ordinary keyboard calls type finished characters.
  const input = await page.context().newCDPSession(page)
  const day = await shownPage(page)
  await open(page, '[data-free-row="0"]').click()
  await page.keyboard.type('buy bread\n\nwrite to Anna\n\n')
  // The syllable grows from ㅅ to 시 and is then committed. The 7 right behind it must join the text
  // as 시7 instead of being taken as a command.
  for (const text of ['ㅅ', '시'])
    await input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  await input.send('Input.insertText', { text: '시' })
  await page.keyboard.type('7')
  await page.keyboard.press('Escape')
  expect(await tasks(page)).toEqual(['buy bread', 'write to Anna', '시7'])
  // The words fill rows 0, 2 and 4. The rows between them were left blank and must still be free
  // to write on.
  for (const blank of [1, 3]) await open(page, `[data-free-row="${blank}"]`).waitFor()

  await open(page, '[data-free-row]').last().click()
  // There is no free row below this one, so after Enter the words have to stay here. Lost focus
  // would turn w and m into commands.
  await page.keyboard.type('\nwe 3m')
  // It says that the writing is over.
  await page.keyboard.press('Escape')
  expect(await tasks(page)).toContain('we 3m')
  expect(await shownPage(page)).toBe(day)

  await page.keyboard.press('w')
  const column = open(page, `[data-week-day="${today}"]`)
  await column.locator('[data-free-lines]').click()
  const lines = Number(await column.getAttribute('data-week-lines'))
  // Four tasks stand there already: three from the first text and 'we 3m'. With 12 lines this
  // types 5 to 12, which fills the column exactly.
  for (let line = 5; line <= lines; line++) await page.keyboard.type(`${line}\n`)
  // These letters have no line left. They must bring the notice, add no task and run no command.
  await page.keyboard.type('mdt1')
  await page.getByText('이 날은 여기에 더 쓸 줄이 없어요').waitFor()
  expect(await column.locator('[data-week-task]').count()).toBe(lines)
})

test('Esc right behind the key of a tour or a search leads back to the word that was being written', async () => {
  const page = await openPlanner()
  const field = page.locator('[data-page] textarea:focus')
  await open(page, '[data-free-row="0"]').click()
  let word = 'rain'
  await page.keyboard.type(word)
  // Escape follows without waiting for the tour or the search to open. The word grows by one y in
  // each round, from rain to rainyyyy, so every round proves that the caret is back in the same
  // text.
  for (const key of ['F1', 'Control+f', 'F1', 'Control+f']) {
    await page.keyboard.press(key)
    await page.keyboard.press('Escape')
    await field.waitFor()
    await page.keyboard.type('y')
    await expect.poll(() => field.inputValue()).toBe((word += 'y'))
  }
})

/** Turns to the next page and presses its first field. */
async function turnTo(page: Page, field: string): Promise<void> {
  await page.keyboard.press('ArrowRight')
  // The name of the field belongs to the next page, so the click waits until that page is there.
  await open(page, `[data-writing-place="${field}"]`).click({
    position: { x: 20, y: 8 },
  })
}

test('Tab goes on to the next field, and neither it nor Enter leaves the next letters to the commands', async () => {
  const page = await openPlanner({ k: 'cornell' }, { k: 'quote' }, { k: 'ledger', t: '1' })
  const { keyboard } = page
  const type = async (words: string) => {
    // The brackets in the pattern keep the tabs as parts of their own: 'bus\t\t1500' becomes bus,
    // Tab, nothing, Tab, 1500.
    for (const part of words.split(/(\t)/)) await (part === '\t' ? keyboard.press('Tab') : keyboard.type(part))
  }
  // Answers the texts that are still missing, so a failure names them instead of printing the
  // whole page.
  const reads = (...texts: string[]) =>
    expect
      .poll(async () => {
        const words = await open(page, '[data-page-kind]').innerText()
        return texts.filter((text) => !words.includes(text))
      })
      .toEqual([])

  // Remembered to show at the very end that the digit 2 has not changed the pen.
  const pen = await page.locator('.pal-pen[aria-pressed="true"]').getAttribute('aria-label')
  await open(page, '[data-share-comment] > div').click()
  await type('slowly\tbuy bread\tmilk')
  await keyboard.press('Escape')
  await reads('slowly', 'buy bread', 'milk')

  await turnTo(page, 'ins|P0|title')
  const cornell = await shownPage(page)
  // The words behind the last Tab are not looked for. It only matters that their w and m have not
  // turned the page.
  await type('Rivers\tsource?\tthey begin in the hills\tthey end in the sea\twm 1\n')
  await reads('Rivers', 'source?', 'they begin in the hills', 'they end in the sea')
  expect(await shownPage(page)).toBe(cornell)

  await turnTo(page, 'ins|P1|text')
  const quote = await shownPage(page)
  // Enter starts a new line in a quote, so the text stays open after the last one and goes on with
  // 'eels' below.
  await keyboard.type('Little by little\nwe 2 m\n')
  await reads('Little by little\nwe 2 m')
  // By then a letter that stays alone is a command.
  await page.waitForTimeout(2100)
  // The events are sent without waiting for one another, as from a fast hand, so the program gets
  // the whole word in one burst.
  await Promise.all([...'eels'].flatMap((letter) => [keyboard.down(letter), keyboard.up(letter)]))
  await keyboard.press('Enter')
  await reads('Little by little\nwe 2 m\neels')
  expect(await shownPage(page)).toBe(quote)

  await turnTo(page, 'ins|P2|li0')
  // The fields of a row come in the order of thing, category and amount. The two tabs behind bus
  // leave its category empty, and 1500 must still land in the amount.
  await type('lunch\tfood\t9000\tbus\t\t1500')
  await keyboard.press('Escape')
  await reads('lunch', 'food', '−9,000원', 'bus', '−1,500원')
  // The palette shows no highlighters here, so a digit takes none.
  await keyboard.press('2')
  expect(await page.locator('.pal-pen[aria-pressed="true"]').getAttribute('aria-label')).toBe(pen)
})

/** Where a text is written, and the key that leads there from the one before. */
const texts: readonly [name: string, field: string, way?: string][] = [
  ['the comment of a day', '[data-writing-place^="c|"]'],
  ['a task', '[data-free-row]'],
  ['a to-do of a list', '[data-writing-place="ins|P0|task0"]', 'ArrowRight'],
  ['the title of a diary', '[data-writing-place="ins|P1|title"]', 'ArrowRight'],
  ['the text of a diary', '[data-writing-place="ins|P1|text"]'],
  ['what was bought', '[data-writing-place="ins|P2|li0"]', 'ArrowRight'],
  ['the goal of a week', '[data-writing-place^="wg|"]', 'w'],
  ['a task of a week', `[data-week-day="${today}"] [data-free-lines]`],
  ['the diary of a week', '[data-writing-place^="wdia|"]', 'ArrowRight'],
  ['a goal of a month', '[data-writing-place$="|goal1"]', 'm'],
  ['a habit', '[data-writing-place$="|habit1"]'],
]

/** Writes a word there, ends the writing with Escape and answers the page. */
async function leaveWithRain(page: Page, [, field, way]: (typeof texts)[number]) {
  // Without a key of its own, an entry lies on the same page as the one before it.
  if (way) await page.keyboard.press(way)
  await open(page, field)
    .first()
    .click({ position: { x: 20, y: 8 } })
  // Taken before anything is typed, so the caller can tell whether a letter has turned the page
  // since.
  const there = await shownPage(page)
  await page.keyboard.type('rain')
  await page.keyboard.press('Escape')
  return there
}

test('after Esc and Tab a word is no command, also where a button has the keys, and the next Tab leads on from the text', async () => {
  const page = await openPlanner({ k: 'todo' }, { k: 'diary' }, { k: 'ledger' })
  const { keyboard } = page
  // A button that has the focus gives an empty value here, so 'sun' can only be read from a text
  // field.
  const written = () => page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value)
  for (const text of texts) {
    const [name] = text
    const there = await leaveWithRain(page, text)
    // This Tab leaves the text, and the burst of command letters must run nothing there. The
    // second Tab then has to reach a field to write in.
    await keyboard.press('Tab')
    // The keys of the week, today, the month and the gallery.
    await Promise.all([...'wtmg'].map((letter) => keyboard.press(letter)))
    await keyboard.press('Tab')
    await keyboard.type('sun')
    await expect.poll(written, { message: name }).toBe('sun')
    expect(await shownPage(page), name).toBe(there)
    await keyboard.press('Escape')
  }
})

test('a word right after Esc goes on where it was left, and a letter that stays alone is a command', async () => {
  const page = await openPlanner({ k: 'todo' }, { k: 'diary' }, { k: 'ledger' })
  const { keyboard } = page
  // A diary has a new line for them.
  const reads = (text: string, name?: string) =>
    expect
      .poll(() => page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value.replace('\n', ' ')), {
        message: name,
      })
      .toBe(text)
  for (const text of texts) {
    const [name] = text
    const there = await leaveWithRain(page, text)
    // Nothing is pressed between Escape and these letters. They must reopen the text and go on
    // behind 'rain', set off by a space or, in a diary, by a new line.
    await Promise.all([...'wet'].map((letter) => keyboard.press(letter)))
    await reads('rain wet', name)
    expect(await shownPage(page), name).toBe(there)
    await keyboard.press('Escape')
  }
  // A slow hand.
  for (const letter of 'sun') {
    // At 600 ms apart the letters must still be gathered into one word, though each of them comes
    // alone.
    await keyboard.press(letter)
    await page.waitForTimeout(600)
  }
  await reads('rain wet sun')
  // There is no room for more.
  await keyboard.press('Home')
  await keyboard.press('Escape')
  await keyboard.type('no ')
  await page.getByText('들어가는 만큼만').waitFor()
  await reads('rain wet sun')
  await keyboard.press('Escape')
  // A lone d is a command again and leads back to the day, where the comment still holds 'rain
  // wet'.
  await keyboard.press('d')
  await open(page, texts[0]![1]).click({ position: { x: 20, y: 8 } })
  await keyboard.press('Home')
  await keyboard.press('Escape')
  // The comment has room, so the words go in where Home had left the caret, in front of 'rain
  // wet'.
  await keyboard.type('no ')
  await reads('no rain wet')
  await keyboard.press('End')
  await keyboard.press('Escape')
  // This word begins with a doubled letter and still has to be text; the bare 'mm' below is a
  // command.
  await Promise.all([...'llama'].map((letter) => keyboard.press(letter)))
  await reads('no rain wet llama')
  await keyboard.press('Escape')
  // An impatient one means the command.
  await Promise.all([...'mm'].map((letter) => keyboard.press(letter)))
  await page.waitForSelector('[data-page] [data-page-kind="monthly"]')
})

test('a pad that is stuck on the cover is written at once', async () => {
  const page = await openPlanner()
  // Turns back page by page until the cover can be decorated. Each press waits for a new position,
  // so no turn is counted twice.
  while (!(await page.locator('[data-cover-edit-target]').count())) {
    const before = await shownPage(page)
    await page.keyboard.press('ArrowLeft')
    await expect.poll(() => shownPage(page)).not.toBe(before)
  }
  await page.click('[data-decorate]')
  await page.click('[data-drawer-item="pad:base/cat"]')
  // Nothing presses the pad first: it must take the keys as soon as it is stuck on.
  await page.keyboard.type('we did it')
  await page.keyboard.press('Escape')
  await open(page, '[data-cover-pad]').getByText('we did it').waitFor()
})

/**
 * The notice for words that have no place to go. The test of the jumps closes it after each one,
 * so that it can be counted anew.
 */
const told = '쓰고 싶은 곳을 먼저 눌러 주세요.'

/** The ways to another page, each from where the last one has led. A day that is pressed where it lies small `takesWords`. */
const jumps: readonly [way: string, go: (page: Page) => Promise<void>, takesWords?: true][] = [
  ['the keys of a bookmark', (page) => page.keyboard.press('Control+Alt+1')],
  ['the way back to today', (page) => page.locator('.pal-today').click()],
  ['the tab of a bookmark', (page) => open(page, '[data-bookmark-tab]').first().click()],
  [
    'the gallery',
    async (page) => {
      await page.keyboard.press('g')
      await page.locator('[data-filter="monthly"]').click()
      await page.keyboard.press('Enter')
    },
  ],
  ['a month’s day', (page) => open(page, `[data-month-press="${today}"] .mp-press`).click(), true],
  [
    'words that were found',
    async (page) => {
      // The search finds the word 'chapter', which the inserted diary is given when the planner is
      // opened.
      await page.keyboard.press('g')
      await page.locator('.pg-gallery [type="search"]').fill('chapter')
      await page.locator('.pg-row').first().waitFor()
      await page.keyboard.press('Enter')
    },
  ],
  ['a press in the palette', (page) => page.locator('.pal-kind').nth(1).click()],
  [
    'a week’s day that was looked at for a while',
    async (page) => {
      await open(page, '.wk-head.opens')
        .first()
        .click({ position: { x: 16, y: 10 } })
      // Even after three seconds of looking, the day that was pressed must take the word as a new
      // task.
      await page.waitForTimeout(3000)
    },
    true,
  ],
]

test('a word that is typed right after a jump runs no command and begins a line of a day that was pressed, but a letter that stays alone is one', async () => {
  const page = await openPlanner({ k: 'diary', text: 'chapter' })
  const { keyboard } = page
  await keyboard.press('ArrowRight')
  // The inserted page has the position of its day with `:1` behind it.
  await expect.poll(() => shownPage(page)).toBe(`daily:${today}:1`)
  await keyboard.press('Control+b')
  await page.getByRole('textbox', { name: '이름 바꾸기' }).press('Enter')
  // The bookmark is set on the inserted page, and the planner is turned back to the day, so the
  // first jump really leads to another page.
  await keyboard.press('ArrowLeft')
  await expect.poll(() => shownPage(page)).toBe(`daily:${today}`)
  const notice = page.locator('.sh-notice', { hasText: told })
  for (const [way, go, takesWords] of jumps) {
    const from = await shownPage(page)
    await go(page)
    // The letters are sent only after the jump has changed the page. Otherwise a turn made by the
    // jump could be mistaken for one made by a letter.
    await expect.poll(() => shownPage(page), { message: way }).not.toBe(from)
    const there = await shownPage(page)
    // The keys of the gallery, the month, today and the pen.
    // A hand does not wait until the program has answered.
    await Promise.all([...'ghtp'].map((letter) => keyboard.press(letter)))
    // A jump that pressed a day must turn the letters into a task; after the others exactly one
    // notice must show.
    if (takesWords) await expect.poll(() => tasks(page), { message: way, timeout: 60_000 }).toContain('ghtp')
    else await expect.poll(() => notice.count(), { message: way, timeout: 60_000 }).toBe(1)
    // The next way is to say it anew.
    await notice.evaluateAll((all) => all.forEach((each) => each.querySelector('button')!.click()))
    await page.waitForTimeout(500)
    // One that led here takes a busy computer longer to close.
    await page.locator('.pg-gallery').waitFor({ state: 'detached' })
    expect(await shownPage(page), way).toBe(there)
    await keyboard.press('Escape')
  }
  await open(page, '[data-bookmark-tab]').first().click()
  // After the same kind of jump, a letter with nothing behind it has to run its command and open
  // the week.
  await keyboard.press('w')
  await page.waitForSelector('[data-page-kind="weekly"]')
})
