// The app in a window of a phone's size, with the terminal as the rest of the phone.
import { readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { type BrowserContext, chromium, type Page } from 'playwright'
import config from '../../capacitor.config.json' with { type: 'json' }
import { findBrowser } from '../../scripts/browser.mjs'
import { messageOf } from '../../src/core/base/errors.ts'
import type { Size } from '../../src/core/base/rect.ts'
import { formatDayKey } from '../../src/core/calendar/local-dates.ts'
import { parseLibraryText } from '../../src/core/records/library.ts'
import { parseBookText } from '../../src/core/records/planner.ts'
import { widgetPageKind } from '../../src/core/widgets/looks.ts'
import { usualDataFolder } from '../../src/host/desktop/launch.ts'
import { bookPath, dataFiles } from '../../src/services/data/names.ts'
import { devices } from '../touch.ts'
import type { CallName } from './components.ts'
import { APP_ORIGIN, createStandIn, deviceFolderOf } from './stand-in.ts'

/** What a person would notice on a phone. */
const NOTICED: readonly CallName[] = [
  'App.minimizeApp',
  'LocalNotifications.schedule',
  'QuillmoorNative.openExternal',
  'QuillmoorPrint.print',
  'QuillmoorWidgets.putPad',
  'QuillmoorWidgets.putPage',
  'Share.share',
]

/**
 * Plays until `quit`, the end of the input or the closing of the browser ends the reading of
 * lines, then closes the context. What goes wrong before the first line is read rejects the
 * promise; what goes wrong in a command is only printed.
 */
export async function playPhone(named: string): Promise<void> {
  const { env } = process
  // npm sets INIT_CWD to the folder in which the command was typed, so a relative name counts from
  // there. Without it the empty text is passed over, and the name counts from the working folder.
  const folder = resolve(env.INIT_CWD ?? '', named)
  if (folder === usualDataFolder(env)) throw new Error("That is the desktop's folder. Name another one for the phone.")
  const { screen } = devices.phone
  const noDisplay = process.platform === 'linux' && !env.DISPLAY && !env.WAYLAND_DISPLAY
  if (noDisplay && env.QUILLMOOR_HEADLESS !== '1') throw new Error('There is no display here to show the phone on.')
  // A persistent context keeps its profile on disk, so what the web view stores outlasts a run. It
  // also opens with a page of its own, on which `openBareWindow` relies.
  const context = await chromium.launchPersistentContext(join(deviceFolderOf(folder), 'web-view'), {
    executablePath: findBrowser() ?? undefined,
    headless: env.QUILLMOOR_HEADLESS === '1',
    isMobile: true,
    hasTouch: true,
    screen,
    viewport: screen,
    locale: env.QUILLMOOR_LANG || new Intl.DateTimeFormat().resolvedOptions().locale,
  })
  const phone = await createStandIn(context, folder, { syncServer: env.QUILLMOOR_SYNC_URL })
  const { state } = phone
  let page: Page | undefined
  // Before the first start the optional call gives undefined. Comparing with false makes a page
  // that is missing and one that is closed both count as not running.
  const runs = () => page?.isClosed() === false

  async function turn(lying: boolean): Promise<void> {
    if (page) await resize(page, lying ? { width: screen.height, height: screen.width } : screen)
  }

  // Called with the name and options of a call. It prints the noticed ones, and its promise waits
  // for the window to be turned.
  phone.before = async ({ name, options }) => {
    if (NOTICED.includes(name)) console.log(`· ${name} ${options.key ?? options.url ?? options.files ?? ''}`)
    // Only `daily` stands upright. Any other kind, or none, lays the screen on its side.
    if (name === 'QuillmoorChrome.orientation') await turn(options.kind !== 'daily')
  }

  // A running app is only resumed and `link` is dropped, which is why the word `link` sends the
  // address itself in that case. Otherwise a new window is made, and the listeners and the touch
  // are in place before the app starts, so that its first errors are printed too.
  async function start(link?: string): Promise<void> {
    if (runs()) return phone.resume()
    // Set before `phone.start`, because `turn` does nothing without a page and the app may ask for
    // an orientation while it starts.
    page = await openBareWindow(context)
    page.on('pageerror', (error) => console.error(error))
    page.on('console', (said) => ['error', 'warning'].includes(said.type()) && console.error(said.text()))
    // The mouse is the finger.
    const session = await context.newCDPSession(page)
    // This session stays attached, unlike the one in `resize`, since the emulation lasts no longer
    // than its session.
    await session.send('Emulation.setEmitTouchEventsForMouse', { enabled: true })
    await phone.start(page, link)
  }

  // Reads the files anew each time, as the app may have written them since. Rows count from 1:
  // nothing typed means the first task, `3` means index 2, and what is no number finds no task and
  // throws.
  function tick(row: string): void {
    const read = (path: string) => readFileSync(join(folder, path), 'utf8')
    const book = parseLibraryText(read(dataFiles.library)).activeID?.toUpperCase()
    if (!book) throw new Error('No planner is open.')
    const day = formatDayKey(new Date())
    const task = parseBookText(read(bookPath(book))).days[day]?.tasks[Number(row || 1) - 1]
    if (!task) throw new Error('Today has no such task.')
    // Only asks for the change and leaves the planner's file alone. `from` is the mark now on
    // file; a mark of 1 goes to 0, and every other mark goes to 1.
    state.inbox.push({ book, source: 'day', day, id: task.id, from: task.mark, to: task.mark === 1 ? 0 : 1 })
  }

  // The state is replaced before the event goes out, so that the app finds the same values in
  // both. What `change` leaves out stays as it was.
  function appear(change: Partial<typeof state.appearance>): Promise<void> {
    state.appearance = { ...state.appearance, ...change }
    return phone.send('QuillmoorChrome.appearanceChange', state.appearance)
  }

  // Each word has its line of help and its action, so the help and the loop below cannot disagree.
  // An action may return a promise, which the loop awaits. `resume` drops the rest of the line,
  // which `start` would otherwise take for a link.
  const words: Record<string, [help: string, act: (rest: string) => unknown]> = {
    back: ['the back button', () => phone.send('App.backButton')],
    pause: ['go to the home screen', phone.pause],
    resume: ['come back, or start the app', () => start()],
    kill: ['end the app without a word', phone.kill],
    link: [
      'ADDRESS: open it, such as quillmoor://week',
      (url) => (runs() ? start().then(() => phone.send('App.appUrlOpen', { url })) : start(url)),
    ],
    tap: [
      'the first reminder rings and is tapped',
      async () => {
        // Taken off the list, so a second `tap` gets the next reminder.
        const notification = state.notifications.shift()
        if (!notification) throw new Error('No reminder is set.')
        await phone.send('LocalNotifications.localNotificationActionPerformed', { actionId: 'tap', notification })
        await start()
      },
    ],
    lock: ['the lock engages', phone.lock],
    unlock: ['it opens', () => phone.setLock({ locked: false })],
    scan: [
      'TEXT: the camera sees it',
      (rawValue) => phone.send('BarcodeScanner.barcodesScanned', { barcodes: [{ rawValue }] }),
    ],
    widget: [
      'base, weekly, monthly, time, memo …: place one; it is pictured at the next resume',
      (look) =>
        state.widgets.push(
          look === 'time' || look === 'memo'
            ? { kind: look, padSource: 'today' }
            : { choice: widgetPageKind(look), pads: true },
        ),
    ],
    tick: ["N: tick today's Nth task on a widget; it arrives at the next resume", tick],
    keyboard: [
      'PIXELS: the keyboard is so high',
      (pixels) => phone.send('QuillmoorChrome.ime', { visible: Number(pixels) > 0, height: Number(pixels) }),
    ],
    notch: ['PIXELS: at the top', (top) => phone.send('QuillmoorChrome.safeArea', { top: Number(top) })],
    dark: ['dark mode on or off', () => appear({ dark: !state.appearance.dark })],
    font: ["SCALE: the system's size of text", (scale) => appear({ fontScale: Number(scale) || 1 })],
    fail: ['the app could not be loaded', () => page?.goto(`${APP_ORIGIN}/${config.server.errorPath}`)],
    quit: ['end', () => terminal.close()],
  }
  // The longest word, `keyboard`, has 8 letters, so a width of 9 leaves a blank before the text.
  const help = Object.entries(words).map(([word, [text]]) => `  ${word.padEnd(9)}${text}`)

  await start()
  console.log(`The app's files lie in ${folder}; what it shares, prints and gives to widgets in ${phone.deviceFolder}.`)
  console.log(help.join('\n'))
  // The action of `quit` uses this constant from further up, which works because no action runs
  // before the loop.
  const terminal = createInterface({ input: process.stdin })
  context.on('close', () => terminal.close())
  for await (const line of terminal) {
    // `  font 1.3` gives the word `font` and the rest `1.3`. An empty line gives an empty word,
    // which prints the help.
    const [, word = '', rest = ''] = /^\s*(\S*)\s*(.*)$/.exec(line) ?? []
    try {
      // Only own keys count: `toString` typed here prints the help instead of finding an inherited
      // method.
      if (Object.hasOwn(words, word)) await words[word]![1](rest)
      else console.log(help.join('\n'))
    } catch (error) {
      console.error(messageOf(error))
    }
  }
  await context.close()
}

/** Without tabs, and as narrow as a phone. The browser's own window only keeps it running while the app is killed. */
async function openBareWindow(context: BrowserContext): Promise<Page> {
  const keeper = context.pages()[0]!
  // The wait is set up before the window opens, or the event could be missed. `void` keeps the
  // evaluation from handing back the new window.
  const [page] = await Promise.all([keeper.waitForEvent('popup'), keeper.evaluate(`void open('', '', 'popup')`)])
  const session = await context.newCDPSession(keeper)
  // Asked through the keeper's session, so it is the keeper's window that is minimized, not the
  // phone's.
  const { windowId } = await session.send('Browser.getWindowForTarget')
  await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } })
  return page
}

/**
 * Sets the size that the page sees, then that of the real window around it.
 */
async function resize(page: Page, size: Size): Promise<void> {
  await page.setViewportSize(size)
  const session = await page.context().newCDPSession(page)
  const { windowId } = await session.send('Browser.getWindowForTarget')
  // The window has been given room for tabs. An older browser keeps that as an empty strip.
  await session.send('Browser.setContentsSize', { windowId, ...size }).catch(() => {})
  await session.detach()
}
