// What the host counts on, with each of the three desktops.
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, describe, expect, onTestFinished, test } from 'vitest'
import { WebSocket } from 'ws'
import { findBrowser } from '../scripts/browser.mjs'
import { sniffImageHeader } from '../src/core/images/header.ts'
import { type PageServer, startPageServer } from '../src/host/bridge/server.ts'
import { startChromiumDesktop } from '../src/host/desktop/chromium/desktop.ts'
import type { ChromiumWindow } from '../src/host/desktop/chromium/window.ts'
import type { Desktop, DesktopWindow } from '../src/host/desktop/contract.ts'
import { createElectronDesktop } from '../src/host/desktop/electron/desktop.ts'
import { engineSwitches } from '../src/host/desktop/launch.ts'
import { createRecordedDesktop, type RecordedWindow } from '../src/host/desktop/recorded.ts'
import { loaded } from '../src/host/windows/place.ts'
import { builtPng } from '../src/ui/images/testing.ts'
import { canHaveDisplay, onOwnDisplay, stopOwnDisplay } from './bench/display.ts'
import { createStandIn, preload } from './electron/stand-in.ts'
import { newDataFolder } from './program.ts'

/** A desktop, and what a page does on it. */
interface Driven {
  desktop: Desktop
  call(window: DesktopWindow, member: string): Promise<unknown>
  /** What the page has heard under the name "news". */
  news(window: DesktopWindow): Promise<unknown>
  /**
   * Sends the page off to another address. The desktop has to report that as "linkAsked" and keep
   * the page where it is.
   */
  leave(window: DesktopWindow, address: string): Promise<unknown>
  crash(window: DesktopWindow): Promise<unknown>
}

const page = '<!doctype html><title>page</title><script src="page.js"></script>'
/**
 * A var at the top of a classic script is global, so a later script can read the list by its name.
 */
const pageScript = 'var news = []; quillmoorHost.listen("news", (what) => news.push(what))'
/**
 * The contract has no way to run a script in a page, so this reaches past it to a method of the
 * real drivers' windows.
 */
const run = (window: DesktopWindow, script: string) =>
  (window as DesktopWindow & { run(script: string): Promise<unknown> }).run(script)
const inRealPages = {
  call: (window, member) => run(window, `quillmoorHost.call('${member}', [])`),
  news: (window) => run(window, 'news'),
  // The timer lets the script give its answer before the page tries to leave.
  leave: (window, address) => run(window, `setTimeout(() => (location.href = '${address}'))`),
} satisfies Partial<Driven>

const desktops: Record<string, (server: PageServer, folder: string) => Promise<Driven>> = {
  async recorded(server) {
    // This desktop has no pages to fetch anything, so the server it was given is closed again when
    // the test ends.
    onTestFinished(() => server.close())
    const desktop = createRecordedDesktop()
    const own = (window: DesktopWindow) => window as RecordedWindow
    return {
      desktop,
      call: (window, member) => own(window).call(member),
      news: async (window) => own(window).pushed.flatMap(([, args]) => args),
      // With no page behind the window, what a page would cause is emitted by hand, here and in
      // the crash below.
      leave: async (_, address) => desktop.emit('linkAsked', { address }),
      crash: async (window) => own(window).emit('gone', { reason: 'crashed' }),
    }
  },
  async electron(server, updateFolder) {
    const { electron, system, window, close } = createStandIn()
    onTestFinished(close)
    for (const [name, value] of Object.entries(engineSwitches(server.port)))
      electron.app.commandLine.appendSwitch(name, value)
    return {
      ...inRealPages,
      desktop: createElectronDesktop(electron, { server, system, preload, iconFile: 'dist/icon.ico', updateFolder }),
      // Not awaited, and its failure is swallowed: the page that would have to answer is the one
      // that crashes.
      crash: async (crashing) =>
        void (await window(crashing.view())).webContents.devtools!.send('Page.crash').catch(() => {}),
    }
  },
  async chromium(server, folder) {
    const profile = join(folder, 'browser')
    const how = { headless: false, testPort: true, iconFile: 'dist/icon.ico', startAgainCode: 0 }
    return {
      ...inRealPages,
      desktop: await startChromiumDesktop({ program: findBrowser()!, server, profile, ...how }),
      async crash({ id }) {
        // Chromium writes the port it has picked into the first line of this file in its profile.
        const [port] = (await readFile(join(profile, 'DevToolsActivePort'), 'utf8')).split('\n')
        // Without a listener, Node throws on an "error" event, and the crash may well break the
        // connection.
        const socket = new WebSocket(`ws://127.0.0.1:${port}/devtools/page/${id}`).on('error', () => {})
        socket.on('open', () => socket.send(JSON.stringify({ id: 1, method: 'Page.crash' })))
      },
    }
  },
}

afterAll(stopOwnDisplay)

describe.each(Object.keys(desktops))('the desktop "%s"', (name) => {
  const needsDisplay = name === 'chromium'
  test.skipIf(needsDisplay && !canHaveDisplay())('keeps the contract', () =>
    needsDisplay ? onOwnDisplay(() => keepsTheContract(name)) : keepsTheContract(name),
  )
})

/**
 * One long run, because the steps build on each other: the window that is shown and moved here
 * later crashes, is loaded again, gets a child and is closed last.
 */
async function keepsTheContract(name: string): Promise<void> {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  await writeFile(join(folder.path, 'index.html'), page)
  await writeFile(join(folder.path, 'page.js'), pageScript)
  const { desktop, call, news, leave, crash } = await desktops[name]!(
    await startPageServer({ folder: folder.path }),
    folder.path,
  )
  // Vitest runs these hooks in reverse, so the desktop has ended before its folder is removed.
  onTestFinished(() => desktop.program.end())
  desktop.serveViews({
    startValues: () => ({}),
    // The answer names both the member and the view, so "name of first" shows that the call came
    // from the right window.
    call: async (window, member) => `${member} of ${window.view()}`,
    send() {},
    listen() {},
  })
  // All events go into one list, so that their order and their number can be checked too.
  const heard: string[] = []
  const hears = (what: string) => expect.poll(() => heard).toContain(what)
  desktop.on('linkAsked', ({ address }) => heard.push(address))
  desktop.on('windowsGone', () => heard.push('windowsGone'))

  const oldest = await desktop.windows.open({ view: { view: 'oldest' }, look: { frame: false } })
  await loaded(oldest)
  const bounds = { x: 100, y: 120, width: 600, height: 500 }
  const window = await desktop.windows.open({ view: { view: 'first' }, bounds, look: { frame: false } })
  await loaded(window)
  // A window opens hidden, at exactly the bounds that were asked for, and waits for show().
  expect([window.state().visible, window.bounds()]).toEqual([false, bounds])
  for (const event of ['shown', 'gone', 'closed'] as const) window.on(event, () => heard.push(event))
  window.on('moved', ({ bounds: { x }, ended }) => heard.push(`moved to ${x} ${ended}`))
  window.on('resized', ({ bounds: { width }, ended }) => heard.push(`resized to ${width} ${ended}`))
  window.show()
  window.setBounds({ x: 150, width: 640 })
  // There is no await since show(), so the events have to arrive within the calls themselves. One
  // setBounds that changes place and width gives two events, both already ended.
  expect(heard).toEqual(['shown', 'moved to 150 true', 'resized to 640 true'])

  const framed = await desktop.windows.open({ view: { view: 'framed' } })
  await loaded(framed)
  expect(framed.state().visible).toBe(false)
  framed.show()
  expect(framed.state().visible).toBe(true)
  framed.destroy()

  expect(await call(window, 'name')).toBe('name of first')
  window.push('news', ['hello'])
  await expect.poll(() => news(window)).toEqual(['hello'])

  if (name === 'chromium') {
    // The clipboard needs the focus. A page that looks at it whenever it has the focus would never come to rest.
    const { feignFocus } = oldest as ChromiumWindow
    await run(oldest, `addEventListener('focus', () => news.push('focus'))`)
    await feignFocus(true)
    expect(await run(oldest, 'document.hasFocus()')).toBe(true)
    await feignFocus(false)
    // The list is still empty, so the page has had the focus without ever getting a focus event.
    expect([await run(oldest, 'document.hasFocus()'), await news(oldest)]).toEqual([false, []])
  }

  await leave(window, 'http://elsewhere.localhost/')
  await hears('http://elsewhere.localhost/')
  // A page that had left, or had been loaded again, would have lost its list.
  expect(await news(window)).toEqual(['hello'])

  // A few kilobytes that take 200 MB once they are decoded.
  const huge = await builtPng({ size: [7000, 7000], depth: 1, rows: [new Uint8Array(7000 * 876)] })
  // Each row is a filter byte and then one bit per pixel: 1 + 2 = 3 bytes for 10 pixels here, and
  // 1 + 875 = 876 for the 7000 above.
  const tall = await builtPng({ size: [10, 4000], depth: 1, rows: [new Uint8Array(4000 * 3)] })
  const shrunk = async (file: Blob) => {
    const small = await desktop.shrinkPicture(new Uint8Array(await file.arrayBuffer()), 64)
    return small && sniffImageHeader(small)
  }
  // The huge picture is refused. The tall one comes out 256 high, four times the 64 asked for, and
  // its width of 10 × 256 / 4000 = 0.64 is raised to 1, since no picture can be 0 wide.
  if (name !== 'recorded')
    expect([await shrunk(huge), await shrunk(tall)]).toEqual([
      null,
      expect.objectContaining({ type: 'jpeg', width: 1, height: 256 }),
    ])

  await crash(window)
  await hears('gone')
  // The wait is set up before the load begins, so it cannot miss the end of it. The same window
  // object goes on serving after its page has crashed.
  await Promise.all([loaded(window), window.load({ view: 'second' })])
  expect(await call(window, 'name')).toBe('name of second')

  // As the welcome does, just when the planner opens its palette.
  oldest.destroy()
  // Nothing below closes the child: it has to go down with its parent.
  const child = await desktop.windows.open({ view: { view: 'child' }, parent: window, look: { frame: false } })
  await loaded(child)
  // As long as a listener holds, close() leaves the window open and its page answering. Once the
  // listener is gone, the same call goes through.
  const stopHolding = window.on('closeAsked', ({ hold }) => hold())
  window.close()
  expect(await call(window, 'name')).toBe('name of second')
  stopHolding()
  window.close()
  await hears('windowsGone')
  expect([window.destroyed(), child.destroyed(), desktop.windows.all()]).toEqual([true, true, []])
  // Each of the two is heard exactly once. Sorting leaves open which of them comes first.
  expect(heard.filter((what) => what === 'closed' || what === 'windowsGone').sort()).toEqual(['closed', 'windowsGone'])
  // The host does not always know that it has closed.
  window.setBounds({ x: 0 })
  // Both calls go to a window that is already destroyed, and a throw would fail the test.
  window.setTitle('late')
}
