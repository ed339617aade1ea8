// Somebody in a hurry, on a slow computer: words land where they are seen.
import type { BrowserContext, Locator, Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { canHaveDisplay, onOwnDisplay } from './bench/display.ts'
import { newDataFolder, startProgram } from './program.ts'
import { holdTimers, typeAtOnce } from './quick-hands.ts'
import { connectInput, onScreen } from './real-input.ts'

/** Pages curl over as with a GPU. */
const curlWithoutGpu = (context: BrowserContext) =>
  context.addInitScript(() => {
    const surface = HTMLCanvasElement.prototype as { getContext(kind: string, options?: object): unknown }
    // Kept before it is replaced, because the new function calls it.
    const { getContext } = surface
    surface.getContext = function (kind, options) {
      // The flag comes after the caller's options, so it overrides what they say. `call` passes
      // the canvas on, which the built-in method needs as `this`.
      return getContext.call(this, kind, { ...options, failIfMajorPerformanceCaveat: false })
    }
  })

/** The planner on a slow computer, with a real mouse and keyboard. */
async function openPlanner({ curls = false, slower = 3 } = {}) {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko', QUILLMOOR_HEADLESS: '0' })
  // By default cleanups run in reverse, so the input ends first, then the program, and the folder
  // goes last.
  onTestFinished(async () => void (await program.end()))
  const input = await connectInput()
  onTestFinished(input.end)
  // An init script acts on pages that load after it is added. It is therefore put in place from
  // the welcome window, before the main window is asked for.
  if (curls) await curlWithoutGpu((await program.window('onboarding')).context())
  const main = await program.window('main')
  const open = main.locator('[data-page]')
  const line = (row: number) => onScreen(main.locator(`[data-page] [data-free-row="${row}"]`))
  // Measured once, while the page lies still. The presses later go to these points without a look
  // at what is there, as those of a hurried hand do.
  const lines = [await line(0), await line(1)] as const
  const session = await main.context().newCDPSession(main)
  // The rate is a factor: 3 makes the processor three times slower, 1 leaves it as it is. It is
  // set after the start, which runs at full speed.
  await session.send('Emulation.setCPUThrottlingRate', { rate: slower })
  return { program, input, main, open, lines, day: () => open.getAttribute('data-page') }
}

test.runIf(canHaveDisplay()).each(['curls', 'turns flat'])(
  'a press on a page that still %s goes to the new one, and letters meanwhile are no commands',
  (how) =>
    onOwnDisplay(async () => {
      const { input, main, open, lines, day } = await openPlanner({ curls: how === 'curls' })
      const [, line] = lines
      // Half way across the timetable and 30 percent down.
      const hour = await onScreen(main.locator('[data-page] [data-timetable]'), 0.5, 0.3)
      const first = await day()

      await input.click(line)
      await input.type('one')
      await input.press('Escape')
      await open.getByText('one', { exact: true }).waitFor()
      await input.press('Right')
      // Nothing waits for the turn between the key and the press. The point is that of the old
      // page's second line, and the words have to land on the new page.
      await input.click(line)
      // Begins with a w, which would lead to the week if it were taken as a command.
      await input.type('write to anna')
      await input.press('Escape')
      await open.getByText('write to anna', { exact: true }).waitFor()
      const second = await day()
      expect(second).not.toBe(first)

      // The line that is pressed holds another task, and the pen paints on.
      await input.press('Left')
      await input.click(line)
      // Added to the `one` of the first page. Had the press gone to the page that was turning
      // away, the words would have joined `write to anna`.
      await input.type(' more')
      await input.press('Escape')
      await open.getByText('one more', { exact: true }).waitFor()
      await input.press('Right')
      await input.down(hour)
      await input.glide(hour, { x: hour.x + 40, y: hour.y })
      await input.up()
      // A painted time shows as minutes that do not begin with 0, such as 10M; the 00M of an empty
      // timetable does not match.
      await expect.poll(() => open.innerText()).toMatch(/[1-9]\d?M/)
      expect([await day(), await open.getByText('write to anna').count()]).toEqual([second, 1])

      await input.press('Left')
      // Both letters come before any line is pressed, while the page turns. They may neither
      // change the view nor end up in the task.
      await input.type('wm')
      await input.click(line)
      await input.type(' again')
      await input.press('Escape')
      await open.getByText('one more again', { exact: true }).waitFor()
      expect(await day()).toBe(first)
      // The first page still counts no time, so the pen painted on the second one alone.
      expect(await open.innerText()).toMatch(/\b0H\s*00M/)
    }),
)

test.runIf(canHaveDisplay())(
  'a press while the day becomes the week goes to the day of the week, with the words after it',
  () =>
    onOwnDisplay(async () => {
      const { input, main, open, day } = await openPlanner()
      // The attribute ends with the day key, which has ten characters. Date reads such a key as
      // midnight UTC, so getUTCDay gives its weekday in whatever zone the test runs: 2026-03-04
      // gives 3, a Wednesday.
      const dayKey = async () => (await day())!.slice(-10)
      // Its column is there before the window has grown.
      while (new Date(await dayKey()).getUTCDay() !== 3) {
        const before = await day()
        await input.press('Right')
        // The next look at the weekday has to see the new page; without the wait one day could be
        // counted twice and Wednesday passed by.
        await expect.poll(day).not.toBe(before)
      }
      const column = open.locator(`[data-week-day="${await dayKey()}"]`)
      await input.press('w')
      await column.waitFor()
      // The veil is there as long as the view changes. Points that were measured earlier would not
      // fit the final shape of the window.
      await expect.poll(() => main.locator('.wc-veil').count()).toBe(0)
      const free = column.locator('[data-free-lines]')
      const lines = await Promise.all([0.05, 0.15, 0.25].map((down) => onScreen(free, 0.5, down)))
      const week = await main.evaluate(() => innerWidth)

      const words = ['we', 'go', 'home']
      // At once, while the window glides, and when it has its shape.
      for (const [at, word] of words.entries()) {
        await input.press('d')
        await expect.poll(day).toMatch(/^daily/)
        await expect.poll(() => main.locator('.wc-veil').count()).toBe(0)
        // The width of the day, taken once the veil is gone; taken sooner it could be one from the
        // middle of the change.
        const width = await main.evaluate(() => innerWidth)
        await input.press('w')
        // The three words meet three moments of the glide. With a day 600 wide and a week 1400
        // wide, the press waits for a width of 600, 1000 and 1400.
        await main.waitForFunction((least) => innerWidth >= least, width + ((week - width) * at) / 2)
        // The points come from the finished week, although the window may still be on its way
        // there.
        await input.click(lines[at]!)
        await input.type(word)
        // The field holds the word and nothing else, so no letter was lost and the press opened an
        // empty line.
        await expect.poll(() => column.locator('textarea').inputValue()).toBe(word)
        await input.press('Escape')
      }
      expect(await column.locator('[data-week-task]').allInnerTexts()).toEqual(words)

      // Two lines within one glide.
      await input.press('d')
      await expect.poll(day).toMatch(/^daily/)
      await expect.poll(() => main.locator('.wc-veil').count()).toBe(0)
      await input.press('w')
      // The veil shows that the change has begun, so both presses fall within it.
      await main.waitForFunction(() => document.querySelector('.wc-veil'))
      await input.click(lines[0]!)
      await input.type(' two')
      // This press ends the writing in the first line, which has to keep ` two` while the second
      // takes ` on`.
      await input.click(lines[1]!)
      await input.type(' on')
      await expect.poll(() => column.locator('textarea').inputValue()).toBe('go on')
      await input.press('Escape')
      expect(await column.locator('[data-week-task]').allInnerTexts()).toEqual(['we two', 'go on', 'home'])
    }),
)

test.runIf(canHaveDisplay())('the planner has the keys again once no pad beside it is written or picked', () =>
  onOwnDisplay(async () => {
    const { program, input, lines, day } = await openPlanner()
    const side = await program.window('deskside')
    const pad = (text: string) => side.locator('[data-desk-pad]', { hasText: text })
    // Asks the display server which window has the keys. A page cannot tell this, as it knows just
    // its own focus.
    const hasKeys = () => new Promise<number>((done) => input.client.GetInputFocus((_, { focus }) => done(focus)))
    await input.click(lines[0])
    await input.press('Escape')
    // The press gives the planner the keys, and Escape ends the writing, so this is the window
    // number that later checks compare with.
    const planner = await hasKeys()
    // Each is asked for before the last one is there, and the keys stay where they are.
    for (const words of ['milk', 'eggs', 'tea']) {
      await input.press('Ctrl', 'n')
      await input.type(words)
    }
    for (const words of ['milk', 'eggs', 'tea']) await pad(words).waitFor()
    // The pads stand in another window, yet their words were typed without the keys going there.
    expect(await hasKeys()).toBe(planner)
    await input.press('Escape')
    // A pad that is being written has a field; the text element shows that Escape has ended it.
    await pad('tea').locator('.tp-text').waitFor()

    // A press on a pad does move the keys to its window, which is the other way to write there.
    await input.click(await onScreen(pad('tea'), 0.5, 0.8))
    await side.locator('textarea').waitFor()
    for (const words of [' and jam', 'bread', 'rice']) {
      await input.type(words)
      // The last words are followed by no new pad, so their field is still open for the check
      // below.
      if (words !== 'rice') await input.press('Ctrl', 'n')
    }
    await expect.poll(() => side.locator('textarea').inputValue()).toBe('rice')
    for (const words of ['jam', 'bread']) await pad(words).waitFor()
    // The first Escape ends the writing and leaves the pad picked; the second lets it go, and then
    // the planner gets the keys.
    await input.press('Escape')
    await pad('rice').locator('.tp-text').waitFor()
    await input.press('Escape')
    await expect.poll(hasKeys).toBe(planner)

    await input.click(await onScreen(pad('rice'), 0.5, 0.8))
    await side.locator('textarea').waitFor()
    await input.type(' and salt')
    // The pads are folded away in the middle of writing, so the window with the keys loses what
    // was being written.
    await input.click(await onScreen((await program.window('palette')).getByTitle('왼쪽 메모지 접기')))
    await side.locator('[data-desk-pad]').first().waitFor({ state: 'detached' })
    await expect.poll(hasKeys).toBe(planner)
    // The key is sent to whichever window has the keys, so the week can open only if that is the
    // planner.
    await input.press('w')
    await expect.poll(day).toMatch(/^weekly/)
  }),
)

test.runIf(canHaveDisplay())('a pad that is pressed in the drawer takes what is typed at once', () =>
  onOwnDisplay(async () => {
    const { program, input, main, day } = await openPlanner()
    const shown = await day()
    await input.click(await onScreen((await program.window('palette')).getByText('꾸미기')))
    await input.click(await onScreen(main.locator('[data-drawer-item="pad:base/butter"]')))
    // The w at the beginning would turn to the week if the planner took it; that the day is still
    // the same shows it did not.
    await input.type('we go')
    const side = await program.window('deskside')
    await side.locator('[data-desk-pad]', { hasText: 'we go' }).waitFor()
    expect(await day()).toBe(shown)
  }),
)

test.runIf(canHaveDisplay())(
  'Ctrl+Z brings back what was written over, and a notice that names it goes with its step',
  () =>
    onOwnDisplay(async () => {
      const { program, input, main, open, lines, day } = await openPlanner()
      const task = (text: string) => open.getByText(text, { exact: true })
      // With `over`, the old text is selected first, so that typing takes its place; without it
      // the text is added at the end.
      const write = async (row: 0 | 1, text: string, over = false) => {
        await input.click(lines[row])
        if (over) await input.press('Ctrl', 'a')
        await input.type(text)
        await input.press('Escape')
      }
      await write(0, 'one')
      await write(1, 'buy bread')
      await task('buy bread').waitFor()
      const mark = open.locator('.tk-mark').first()
      // The label tells the state of the mark, so this one is kept to recognise the unmarked state
      // later.
      const unmarked = await mark.getAttribute('aria-label')
      await input.click(await onScreen(mark))
      await expect.poll(() => mark.getAttribute('aria-label')).not.toBe(unmarked)
      await write(1, 'x', true)
      await task('x').waitFor()
      await input.press('Ctrl', 'z')
      await task('buy bread').waitFor()
      // The undo took back the words alone. The mark was set before them and has to stay.
      expect(await mark.getAttribute('aria-label')).not.toBe(unmarked)
      await write(1, ' and milk')
      await task('buy bread and milk').waitFor()
      await input.press('Ctrl', 'z')
      await task('buy bread').waitFor()
      // The steps for ` and milk` and `x` are taken back already, so the next one in line is the
      // mark.
      await input.press('Ctrl', 'z')
      await expect.poll(() => mark.getAttribute('aria-label')).toBe(unmarked)

      // A press on the mark of another line ends the writing, and is taken back before its words.
      await input.click(lines[1])
      await input.type(' today')
      const words = () => open.locator('textarea:focus').inputValue()
      // The typed letters arrive late on a slow computer, so the text is read once the last word
      // is in it.
      await expect.poll(words).toMatch('today')
      const written = await words()
      const other = open.getByRole('button', { name: /^one 표시/ })
      const markName = () => other.getAttribute('aria-label')
      // One press makes two steps: the words that were being written are kept, and then the mark
      // is set. Undo goes through them backwards, so the mark goes first and the words stay.
      await input.click(await onScreen(other))
      await expect.poll(markName).not.toBe(unmarked)
      await input.press('Ctrl', 'z')
      await expect.poll(markName).toBe(unmarked)
      await task(written).waitFor()
      await input.press('Ctrl', 'y')
      await expect.poll(markName).not.toBe(unmarked)
      // After the redo both steps are there again: the first key takes back the mark, the second
      // the words.
      await input.press('Ctrl', 'z')
      await input.press('Ctrl', 'z')
      await task(written).waitFor({ state: 'detached' })
      expect(await markName()).toBe(unmarked)

      // So it is where nothing was typed yet.
      await input.click(lines[1])
      await open.locator('textarea:focus').waitFor()
      // An open field without new words leaves no step of its own, so a single undo is enough for
      // the mark.
      await input.click(await onScreen(other))
      await expect.poll(markName).not.toBe(unmarked)
      await input.press('Ctrl', 'z')
      await expect.poll(markName).toBe(unmarked)
      await input.press('Escape')

      const first = await day()
      const notice = main.getByText(/생략했어요. Ctrl\+Z/)
      // By itself it would go as well, a little later.
      await holdTimers(main, 5000)
      await open.getByRole('button', { name: '이 장 — 옮기기' }).click()
      await main.getByText('이 장 생략하기').click()
      await main.getByRole('button', { name: '지우고 생략하기' }).click()
      await notice.waitFor()
      await input.press('Ctrl', 'z')
      // The undo brings the omitted page back into view. As timers are held, the notice can go now
      // just because its step was taken back.
      await expect.poll(day).toBe(first)
      await notice.waitFor({ state: 'detached' })

      const palette = await program.window('palette')
      await input.click(await onScreen(palette.locator('.pal-pen').nth(1)))
      // The pen that was pressed does not keep the focus in the palette: it lies on the body, not
      // on the button.
      await expect.poll(() => palette.evaluate(() => document.activeElement?.localName)).toBe('body')
    }),
)

/** A notice may be gone before a busy computer has typed to the end. */
const noteWhatIsTold = (main: Page) =>
  main.evaluate(() => {
    // Leaves a mark on the body that outlasts the notice. Its value is empty, so readers ask
    // whether it is there, not what it holds, and a test deletes it before each command.
    const look = () => {
      if (document.querySelector('.sh-notice')?.textContent.includes('쓰고 싶은 곳을 먼저 눌러 주세요.'))
        document.body.dataset.told = ''
    }
    // Watches elements that come and go. Attributes are not watched, so setting the mark does not
    // call it again.
    new MutationObserver(look).observe(document.body, { childList: true, subtree: true })
  })

/** What they open stays until they are pressed again. */
const TOGGLES = '.pal-book, [data-spread-toggle], [data-decorate]'
/**
 * Shortcuts that are tried along with the buttons of the palette.
 */
const KEYS = ['Control+0', 'Control+1', 'Control+]', 'Control+f']

test.runIf(canHaveDisplay())('words that are typed right after a command are no part of what was written before', () =>
  onOwnDisplay(async () => {
    // At full speed, since the test makes its own delay by stopping the program.
    const { program, main, open, day } = await openPlanner({ slower: 1 })
    const { keyboard } = main
    const palette = await program.window('palette')
    const today = await day()
    // All that leads to another page stands there. The memo page's button comes and goes with the second page.
    const buttons = await palette.locator('.pal-upper .pal-group').first().locator('button:not(.pal-memo)').all()
    buttons.push(palette.locator('[data-decorate]'))
    const pen = palette.locator('.pal-pen').nth(1)
    // Begins before the first command, so that no notice is missed.
    await noteWhatIsTold(main)
    /** Whether the words were told of, or stand in a field of their own. */
    const isAnswered = (words: string) =>
      main.evaluate(
        (typed) =>
          'told' in document.body.dataset ||
          document.querySelector<HTMLInputElement>(':focus:not([data-typed-ahead])')?.value === typed,
        words,
      )

    /** What the command opens is put away once it is seen. On a busy computer that of another window is heard `late`. */
    async function typeAfter(command: Locator | string, late = false): Promise<void> {
      // A mark from the command before would answer for this one at once.
      await main.evaluate(() => delete document.body.dataset.told)
      // The process stands still while the command and the words are sent, so its messages between
      // windows come late.
      if (late) process.kill(program.pid, 'SIGSTOP')
      try {
        await (typeof command === 'string' ? keyboard.press(command) : command.click())
        await typeAtOnce(main, 'order')
      } finally {
        // In `finally`, because a process that stays stopped could not be ended after a failure.
        // One that was not stopped just runs on.
        process.kill(program.pid, 'SIGCONT')
      }
      // Letters that were lost without a notice, or that went into an older text, make this time
      // out, with the command named.
      await expect.poll(() => isAnswered('order'), { message: String(command) }).toBe(true)

      // `and` keeps the command if it is also one of the toggles, so the count is 1 for those and
      // 0 for the others. A shortcut is a string and skips this.
      if (typeof command !== 'string' && (await command.and(palette.locator(TOGGLES)).count())) {
        const isOn = () => command.getAttribute('aria-pressed')
        await expect.poll(isOn).toBe('true')
        // By key: a click that follows so soon would belong to a double click.
        await command.press('Enter')
        await expect.poll(isOn).toBe('false')
      }
      // Dialogs may lie above one another, so Escape is pressed until none is left.
      while (await main.locator('[role="dialog"]').count()) await keyboard.press('Escape')
      // Clicked inside the page, so that it works with no notice at all and does not wait for one
      // that is just leaving.
      await main.locator('.sh-notice button').evaluateAll((all) => all.forEach((each) => (each as HTMLElement).click()))
    }

    const tasks = () =>
      open.locator('[data-task-mark]').evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel!.split(' 표시:')[0]))
    async function comeBack(): Promise<void> {
      // A command may have changed the view as well as the day, so both keys are pressed whatever
      // it did, and then the page is compared with that of the beginning.
      for (const key of ['Control+2', 'Control+t']) await keyboard.press(key)
      await expect.poll(day).toBe(today)
      await expect.poll(() => main.locator('.wc-veil').count()).toBe(0)
    }

    const commands = [...buttons, ...KEYS]
    // In the first round a task is being written when the command comes. It has to stay `run`,
    // without a letter of `order`, and the undo empties the page so that the next command starts
    // from the same state.
    for (const command of commands) {
      await open.locator('[data-free-row]').first().click()
      await keyboard.type('run')
      await typeAfter(command)
      await comeBack()
      await expect.poll(tasks).toEqual(['run'])
      await keyboard.press('Control+z')
      await expect.poll(tasks).toEqual([])
    }

    // In the second round the words before the command stand in the editor of a pen, opened by a
    // double click in the palette.
    for (const [at, command] of commands.entries()) {
      await pen.dblclick()
      await main.locator('.pn-editor :focus').waitFor()
      await keyboard.press('Control+a')
      // The number differs at each turn, so the check below cannot pass on the name that the turn
      // before left.
      await keyboard.type(`run ${at}`)
      // Stopped, because here the text and the command may belong to different windows.
      await typeAfter(command, true)
      // The palette hears of each letter a moment later.
      await expect.poll(() => pen.textContent()).toBe(`run ${at}`)
    }

    // A tool is taken in mid-word.
    await comeBack()
    await open.locator('[data-free-row]').first().click()
    await keyboard.type('walk')
    await pen.click()
    // Taking a pen leaves the field open with its cursor, so both halves make one word.
    await keyboard.type('ing')
    expect(await open.locator('textarea:focus').inputValue()).toBe('walking')
  }),
)

test.runIf(canHaveDisplay())(
  'words that are typed while another window is on its way are no part of what was written before',
  () =>
    onOwnDisplay(async () => {
      const { program, input, main, open } = await openPlanner()
      const palette = await program.window('palette')
      // Each command stands with the name of the window it leads to. That of the settings comes
      // twice, by key and by button.
      const commands: [string, () => Promise<void>][] = [
        ['settings', () => input.press('Ctrl', ',')],
        ['pdf', () => input.press('Ctrl', 'p')],
        ['settings', async () => input.click(await onScreen(palette.locator('.pal-settings')))],
        ['palette', () => input.press('F6')],
      ]
      await noteWhatIsTold(main)
      for (const [row, [view, command]] of commands.entries()) {
        // The row grows with each turn, as the tasks of earlier turns stay on the page.
        await input.click(await onScreen(open.locator(`[data-free-row="${row}"]`)))
        await open.locator('textarea:focus').waitFor()
        await input.type('run')
        // Cleared after the task is written and before the command, so that what is told belongs
        // to the words that follow.
        await main.evaluate(() => delete document.body.dataset.told)
        await command()
        await input.type('order paper')
        await expect.poll(() => main.evaluate(() => 'told' in document.body.dataset), { message: view }).toBe(true)
        const tasks = await open.locator('[data-task-mark]').evaluateAll((all) => all.map(({ ariaLabel }) => ariaLabel))
        // After the turn with index 2 there have to be three tasks, all of them `run`: no word
        // joined an old task or made a new one.
        expect(tasks.map((name) => name!.split(' 표시:')[0])).toEqual(Array(row + 1).fill('run'))
        // The settings have to be closed, as a later turn opens them again. The palette was open
        // before and stays.
        if (view !== 'palette') await (await program.window(view)).close()
        // A notice that is left standing would be noted again at the next change of the page, and
        // answer for the next command.
        await main
          .locator('.sh-notice button')
          .evaluateAll((all) => all.forEach((each) => (each as HTMLElement).click()))
      }
    }),
)
