// The whole program on Electron's driver, with a stand-in for Electron and Windows.
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { PNG } from 'pngjs'
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { fetchElectron } from '../scripts/electron.mjs'
import { wantsElectron } from '../scripts/wants-electron.mjs'
import { systemClock } from '../src/host/start/clock.ts'
import { fullPlanner } from './bench/full-planner.ts'
import { dragPaper, type OpenPaper, openPaper } from './electron/paper.ts'
import { offer } from './electron/stand-in-window.ts'
import { newDataFolder } from './program.ts'

/**
 * Sent as source text, with the name and the arguments quoted as JSON, so they arrive as plain
 * values whatever characters they contain.
 */
const call = (page: Page, member: string, ...args: unknown[]) =>
  page.evaluate(`quillmoorHost.call(${JSON.stringify(member)}, ${JSON.stringify(args)})`)
/**
 * Eight bytes, with the value in the first four and zeros in the rest: the size of a message
 * parameter on 64-bit Windows.
 */
const parameter = (value: number) => Buffer.from(Uint32Array.of(value, 0).buffer)

describe('installed, on a screen at 150 %', () => {
  // The tests of this group share one program and run in order. Each has to leave it usable for
  // the next, and the last one ends it by logging off.
  let paper: OpenPaper
  beforeAll(async () => {
    // A link with a quotation mark in it has made a further argument.
    paper = await openPaper(fullPlanner(1), { scale: 1.5, packaged: true, args: ['--', 'quillmoor://x', '--snap'] })
  })
  afterAll(async () => {
    await paper.close()
    await paper.folder.remove()
  })

  test('the planner is paper with one button in the task bar, and nothing lies behind its rings and its palette', async () => {
    const { main, rings, palette, windows, asked, folder } = paper
    expect(main.settings).toMatchObject({ frame: false, roundedCorners: true, webPreferences: { sandbox: true } })
    // A window counts as having a button unless it was told to stay off the task bar, so one that
    // was never told would show up here.
    expect(windows.filter(({ told }) => !told.offTaskbar?.[0]).map(({ view }) => view)).toEqual(['main'])
    expect(asked('setPath').map(([, path]) => path)).toEqual(Array(2).fill(join(folder.path, 'session', 'electron')))
    // A link is put behind the "--", after which arguments are no longer read as switches.
    expect(asked('scheme')).toEqual([['quillmoor', process.execPath, ['--']]])
    for (const { webContents, page } of [rings, palette]) {
      const covers = async () => {
        await page.bringToFront()
        const { data } = await webContents.devtools!.send('Page.captureScreenshot')
        const pixels = PNG.sync.read(Buffer.from(data, 'base64')).data
        // The pixels are red, green, blue and alpha in turn, so index 3 is the alpha of the top
        // left corner. That has to be clear, while some other pixel is fully opaque: a window that
        // has drawn nothing would not pass.
        return { corner: pixels[3], drawn: pixels.some((value, at) => at % 4 === 3 && value === 255) }
      }
      await expect.poll(covers).toEqual({ corner: 0, drawn: true })
    }
    await main.page.bringToFront()
  })

  test('a drag carries rings and palette along to the pixel, and no view hears of it', () => {
    // One batch for each step means that the three windows move together and not one after the
    // other.
    expect(dragPaper(paper, 200)).toEqual({ batches: 200, drifted: 0, messages: 0 })
  })

  test('wherever it is let go, the rings meet the edge of the paper on the screen', async () => {
    const { main, rings } = paper
    await rings.page.evaluate(`quillmoorHost.listen('rings.onLayout', (layout) => (window.outside = layout.outside))`)
    // Three pixels of the screen are two CSS pixels at 150 %, so three steps of one pixel go
    // through every fraction the edge can fall on.
    for (let step = 0; step < 3; step++) {
      paper.dragStep(main, { x: 1, y: 0 })
      main.emit('moved')
      // The page gives its margin in CSS pixels, while the windows' places are in pixels of the
      // screen: a margin of 20 would be 30 of them.
      const edge = async () => rings.rect.x + 1.5 * (await rings.page.evaluate<number>('window.outside'))
      await expect.poll(edge).toBeCloseTo(main.rect.x, 0)
    }
  })

  test('the top band fits the page and opens its menu, and a held key pins once', async () => {
    const { main, asked } = paper
    const isFitted = () => call(main.page, 'window.isMaximized')
    // Starts from whichever state the page is in, and ends with it not fitted either way.
    for (const wanted of (await isFitted()) ? [false] : [true, false]) {
      main.hooks.get(0xa3)!(parameter(2), parameter(0))
      await expect.poll(isFitted).toBe(wanted)
    }

    expect(offer(main, 'system-context-menu', {}, { x: main.rect.x + 150, y: main.rect.y + 15 })).toBe(false)
    const [rows, at] = asked('popup').at(-1)!
    // The click was 150 and 15 pixels into the window. Divided by 1.5 that is 100 and 10, the
    // menu's place.
    expect(at).toMatchObject({ x: 100, y: 10 })
    rows.find(({ label }: { label: string }) => label === 'Keep on Top').click()
    await expect.poll(() => main.told.onTop?.[0]).toBe(true)

    const key = { type: 'keyDown', code: 'KeyT', control: true, alt: true }
    // The menu has just turned this on, so the first press turns it off. If the repeat counted as
    // well, it would be on again.
    for (const isAutoRepeat of [false, true])
      expect(offer(main.webContents, 'before-input-event', {}, { ...key, isAutoRepeat })).toBe(false)
    expect(main.told.onTop![0]).toBe(false)
  })

  test('nothing that can be pressed lies in a region that drags the window', async () => {
    const { page } = paper.main
    // The first entry opens nothing, so the bare planner is probed too.
    const overlays: [open: () => Promise<unknown>, shows: string | null][] = [
      [async () => {}, null],
      [() => paper.palette.page.getByRole('button', { name: /^All Pages/i }).click(), '.pg-gallery'],
      [() => paper.palette.page.getByRole('button', { name: /^D-day/ }).click(), '[role="dialog"]'],
      [() => paper.palette.page.getByRole('button', { name: /^Decorate/ }).click(), '.pad-bar'],
      [() => paper.palette.page.locator('.pal-book').click(), '.dh-paper'],
    ]
    for (const [open, shows] of overlays) {
      await open()
      if (shows) await page.waitForSelector(shows)
      const { dragging, wronglyDragging } = await page.evaluate(probeDragRegions)
      // The name of the overlay stands on both sides only so that a failure tells which one it
      // was.
      expect([shows, wronglyDragging]).toEqual([shows, []])
      // With nothing open there must be something to drag by, or the empty list above would prove
      // nothing. An overlay has to be gone before the next one is opened, so Escape is pressed
      // until it is.
      if (!shows) expect(dragging).toBeGreaterThan(0)
      else await expect.poll(() => page.keyboard.press('Escape').then(() => page.locator(shows).count())).toBe(0)
    }
  })

  test('two pages are cut to their outline in the pixels of the screen', async () => {
    const { main, palette, asked } = paper
    await palette.page.locator('[data-spread-toggle]').click()
    await expect.poll(() => asked('region').length).toBeGreaterThan(0)
    // The right edge of the last region that was set. Compared with the window's width in pixels
    // of the screen, it shows whether the outline was scaled along.
    const widest = () =>
      Math.max(
        ...asked('region')
          .at(-1)![1]
          .map(({ x, width }: { x: number; width: number }) => x + width),
      )
    await expect.poll(() => Math.abs(widest() - main.rect.width)).toBeLessThanOrEqual(3)
  })

  test('secrets are sealed on the disk, and copied past the clipboard’s history', async () => {
    const { desktop, asked } = paper
    const sealed = (await desktop.secrets.seal('열쇠'))!
    // The sealed text is decoded first: in base64 the plain word could not be found in any case.
    expect([Buffer.from(sealed, 'base64').includes('열쇠'), await desktop.secrets.unseal(sealed)]).toEqual([
      false,
      '열쇠',
    ])
    await desktop.clipboard.writeSecret('code')
    const [item] = asked('clipboard')[0]![0]
    const history: Blob = item['electron application/osclipboard;format="CanIncludeInClipboardHistory"']
    // Beside the text lies a second format that holds a single 32-bit zero, which tells Windows to
    // leave the copy out of its clipboard history.
    expect([item['text/plain'], new Uint32Array(await history.arrayBuffer())]).toEqual(['code', Uint32Array.of(0)])
  })

  test('locked, it shows captures nothing and the task bar a plain cover, until Hello says yes', async () => {
    const { main, palette, asked, electron } = paper
    expect(await call(main.page, 'lock.enable')).toBe('on')
    electron.powerMonitor.emit('lock-screen')
    // Checked without waiting: the window is protected, the palette hidden and the dialogs closed
    // by the time the event has been handled.
    expect([main.told.protected, palette.visible, asked('closeDialogs').length]).toEqual([[true], false, 1])
    // Two sizes in one number: 200 in the upper 16 bits and 100 in the lower, which comes back as
    // the height of the thumbnail.
    main.hooks.get(0x323)!(parameter(0), parameter((200 << 16) | 100))
    expect(asked('preview')).toMatchObject([
      [BigInt(main.id), 'thumbnail', { height: 100 }, expect.stringMatching(/^#\w{6}$/)],
    ])

    await main.page.locator('.lk-unlock').click()
    await expect.poll(() => main.told.protected).toEqual([false])
    // Unlocking also takes back the cover: the previews are switched off and the hook that
    // answered for them is gone.
    expect([asked('hello').at(-1)![0], asked('previews').at(-1), main.hooks.has(0x323)]).toEqual([
      BigInt(main.id),
      [BigInt(main.id), false],
      false,
    ])
  })

  test('a log-off waits until the words that were being written are on the disk', async () => {
    const { main, folder, exited } = paper
    await main.page.locator('[data-share-comment]:not([inert] *) > div').first().click()
    const field = main.page.locator('textarea:focus:not([data-waiting-field])')
    await field.waitFor()
    await main.page.keyboard.insertText('last words')
    expect(await field.inputValue()).toContain('last words')
    // A busy machine can hold the page up for longer than the host's few seconds of patience.
    const { after } = { ...systemClock }
    const patient = vi.spyOn(systemClock, 'after').mockImplementation((ms, work) => after(ms * 20, work))
    onTestFinished(() => patient.mockRestore())
    expect(offer(main, 'query-session-end')).toBe(false)
    // The file is read only after the program has exited, so the words must have been saved on the
    // way out.
    expect(await exited).toBe(0)
    const [book] = await readdir(join(folder.path, 'books'))
    expect((await readFile(join(folder.path, 'books', book!), 'utf8')).includes('last words')).toBe(true)
  })
})

test('a page waits for a port that comes after its first script, also when it is loaded anew', async () => {
  const paper = await openPaper(fullPlanner(1), { latePorts: true })
  onTestFinished(paper.folder.remove)
  // Asks for the page each time, because the crash below puts another in its place.
  const shown = () => paper.main.webContents.page!.evaluate(() => [location.hash, 'quillmoorHost' in globalThis])
  expect(await shown()).toEqual(['', true])
  const before = paper.main.webContents.page
  paper.main.webContents.emit('render-process-gone', {}, { reason: 'crashed' })
  // Gives false while the old page is still there and null while the new one cannot answer yet, so
  // the poll goes on through both.
  await expect.poll(() => paper.main.webContents.page !== before && shown().catch(() => null)).toEqual(['', true])
  expect(await paper.end()).toBe(0)
})

/** Goes through the document as the system does: each marked box adds to the region or cuts out of it, whatever lies on top. */
function probeDragRegions() {
  // Runs inside the page, so it can use nothing from this module.
  const marked = Array.from(document.querySelectorAll('*')).flatMap((element) => {
    const style = getComputedStyle(element)
    const region = style.getPropertyValue('app-region')
    // The pattern also matches "no-drag", so the list holds the boxes that add and those that cut
    // out, in the order of the document.
    return /drag/.test(region) && style.visibility === 'visible'
      ? [{ box: element.getBoundingClientRect(), region }]
      : []
  })
  const wrongly = new Set<string>()
  let dragging = 0
  for (let y = 1; y < innerHeight; y += 4)
    for (let x = 1; x < innerWidth; x += 4) {
      // The last box that covers a point decides: a "no-drag" button that comes after its "drag"
      // bar cuts a hole into it.
      const last = marked.findLast(({ box }) => x >= box.left && x < box.right && y >= box.top && y < box.bottom)
      if (last?.region !== 'drag') continue
      dragging++
      // This is what the mouse would meet here. If it is not marked for dragging itself, the
      // window would take its clicks, so it is reported.
      const top = document.elementFromPoint(x, y)!
      if (getComputedStyle(top).getPropertyValue('app-region') !== 'drag')
        wrongly.add(`${top.localName}.${top.getAttribute('class')}`)
    }
  return { dragging, wronglyDragging: [...wrongly] }
}

// Windows gets Electron unless an argument or the environment speaks against it, and "--pdf-test"
// does not. Linux gets it when it is asked for by name.
test.each([
  ['win32', [], {}, true],
  ['win32', ['--pdf-test'], {}, true],
  ['win32', ['--snap', 'pictures'], {}, false],
  ['win32', [], { QUILLMOOR_HEADLESS: '1' }, false],
  ['win32', [], { QUILLMOOR_DESKTOP: 'chromium' }, false],
  ['linux', [], {}, false],
  ['linux', [], { QUILLMOOR_DESKTOP: 'electron' }, true],
])('on %s with %j and %j Electron runs: %s', (platform, args, env, wanted) =>
  expect(wantsElectron(platform, args, env)).toBe(wanted),
)

test('a fetch of Electron that fails says why in one line', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  await writeFile(
    join(folder.path, 'install.js'),
    'console.error(new TypeError("fetch failed").stack); process.exit(1)',
  )
  // The script prints a whole stack, but the pattern is anchored at both ends, so nothing of it
  // may follow the first line.
  expect(() => fetchElectron({ folder: folder.path })).toThrow(/^it could not be fetched: TypeError: fetch failed$/)
})
