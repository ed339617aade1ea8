/*
 * Starts the desktop on a played browser, which answers DevTools calls from a table and lets each
 * test delay, fail or watch single calls. The tests use this to catch windows halfway through
 * opening and check which of them the desktop lists. One test adds a real X display, where its own
 * client plays the browser's window and holds up the server. The last one checks the exit code
 * when two endings overlap.
 */
import type { ChildProcess } from 'node:child_process'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { canHaveDisplay, onOwnDisplay, stopOwnDisplay } from '../../../../tests/bench/display.ts'
import { pageHost } from '../../bridge/address.ts'
import type { PageServer } from '../../bridge/server.ts'
import type { ViewService } from '../contract.ts'
import type { BegunBrowser } from './browser.ts'
import { startChromiumDesktop } from './desktop.ts'
import type { DevToolsEvent } from './devtools.ts'
import { openXConnection } from './x11-connection.ts'

afterAll(stopOwnDisplay)

/** A browser that opens windows and answers, but for what `hold` makes wait. */
function playedBrowser(hold: (method: string, params: any) => Promise<void> | undefined): BegunBrowser {
  // Set when the desktop registers through `onEvent`; opening a window before that would throw.
  let hear: (event: DevToolsEvent) => void
  let count = 0
  let end = () => {}
  // Targets are numbered from 1 in the order they open, so a test can aim at the second window by
  // its `targetId` of "2".
  const openWindow = () => {
    const id = String(++count)
    const params = { sessionId: `session ${id}`, targetInfo: { type: 'page', targetId: id } }
    hear({ method: 'Target.attachedToTarget', params })
  }
  const screen = JSON.stringify([1920, 1080, 0, 0, 1920, 1080, 1, false])
  const answers: Record<string, object> = {
    'Browser.getVersion': { product: 'Played/1' },
    'Browser.getWindowForTarget': { windowId: 1 },
    'Browser.getWindowBounds': { bounds: { left: 0, top: 0, width: 800, height: 600 } },
    'Page.addScriptToEvaluateOnNewDocument': { identifier: 'script' },
    'Runtime.evaluate': { result: { value: screen } },
  }
  return {
    begun: null,
    process: { pid: 1 } as ChildProcess,
    ended: new Promise((done) => (end = done)),
    devtools: {
      onEvent: (listener) => void (hear = listener),
      async send(method, params: any) {
        // The order matters. A `hold` that throws does so before a window opens, while a promise
        // it returns is awaited only after the window has been announced: the event comes first,
        // the answer later.
        const held = hold(method, params)
        if (method === 'Target.setAutoAttach' || params?.expression?.includes('window.open(')) openWindow()
        if (method === 'Browser.close') end()
        await held
        // A method without an entry gets an empty object, and every `Runtime.evaluate` the same
        // screen text, whatever its expression.
        return answers[method] ?? {}
      },
    },
  }
}

const startPlayed = (browser: BegunBrowser, headless = true) =>
  startChromiumDesktop({
    program: '',
    profile: 'none',
    headless,
    iconFile: '',
    startAgainCode: 75,
    server: { port: 1, issueTicket: () => '', handOver: () => '', close: async () => {} } satisfies PageServer,
    browser,
  })

test('a window that loads while the browser still tells where it lies hears what all windows hear', async () => {
  let goOn = () => {}
  const told = new Promise<void>((done) => (goOn = done))
  const desktop = await startPlayed(
    playedBrowser((method, params) =>
      method === 'Browser.getWindowForTarget' && params.targetId === '2' ? told : undefined,
    ),
  )
  const loading = new Promise<void>((done) =>
    desktop.serveViews({
      // The comma expression returns empty values for every window and signals `loading` only when
      // the settings window asks.
      startValues: (window) => (window.view() === 'settings' && done(), {}),
    } as Partial<ViewService> as ViewService),
  )
  await desktop.windows.open({ view: { view: 'main' } })
  const opened = desktop.windows.open({ view: { view: 'settings' } })
  // The browser's answer about window 2 is still held here. If start values waited for it, this
  // line would never be passed, as `goOn` comes after it.
  await loading
  expect(desktop.windows.all().map((window) => window.view())).toEqual(['main', 'settings'])
  goOn()
  await opened
  await desktop.program.end(0)
})

test('a page that is replaced while it is to open another window is asked again', async () => {
  let replaced = false
  const desktop = await startPlayed(
    playedBrowser((_, params) => {
      // Only the first such request fails, and without a window coming of it, so both views can be
      // listed only if the desktop asks again. Expecting `replaced` to be true proves that the
      // failure took place.
      if (replaced || !params?.expression?.includes('window.open(')) return undefined
      replaced = true
      throw new Error('Inspected target navigated or closed')
    }),
  )
  desktop.serveViews({ startValues: () => ({}) } as Partial<ViewService> as ViewService)
  await desktop.windows.open({ view: { view: 'main' } })
  await desktop.windows.open({ view: { view: 'palette' } })
  expect([replaced, desktop.windows.all().map((window) => window.view())]).toEqual([true, ['main', 'palette']])
  await desktop.program.end(0)
})

test.runIf(canHaveDisplay())('no window opens before the display, however busy, keeps it out of sight', () =>
  onOwnDisplay(async () => {
    const { answer, atom, client, root } = (await openXConnection())!
    const [owner, title] = await Promise.all([atom('_NET_WM_PID'), atom('_NET_WM_NAME')])
    // Predefined atoms of the X11 protocol, the same on every server, so they need no lookup as
    // the two names above do.
    const [text, number, ofClass] = [31, 6, 67]
    const window = client.AllocID()
    const showWindow = () => {
      client.CreateWindow(window, root, 0, 0, 50, 50, 0, 0, 0, 0, {})
      // The 1 is the `pid` of the played browser's process, which makes this window pass for one
      // of its own. The properties are set before mapping, so they are there once the window
      // appears.
      client.ChangeProperty(0, window, owner, number, 32, [1])
      client.ChangeProperty(0, window, ofClass, text, 8, pageHost)
      client.MapWindow(window)
    }
    let asked = 0
    const desktop = await startPlayed(
      playedBrowser((method, params) => {
        if (method === 'Target.setAutoAttach') showWindow()
        // Where the display was too busy to show a window as unseen, it is looked for by a title.
        const [sign] = /quillmoor \w+/.exec(params?.expression ?? '') ?? []
        if (sign) client.ChangeProperty(0, window, title, text, 8, sign)
        if (params?.expression?.includes('window.open(')) asked++
        return undefined
      }),
      false,
    )
    onTestFinished(() => (desktop.program.end(0), client.terminate()))
    desktop.serveViews({ startValues: () => ({}) } as Partial<ViewService> as ViewService)
    await desktop.windows.open({ view: { view: 'main' }, look: { frame: false } })
    // While the server is grabbed it handles no other client's requests, so the desktop's own get
    // no answer until `UngrabServer`.
    client.GrabServer()
    // Requests of one client are handled in order, so this reply proves that the grab is in force.
    // Without the wait the window might be opened too early for the test to mean anything.
    await answer((done) => client.GetInputFocus(done))
    const opened = desktop.windows.open({ view: { view: 'palette' } })
    // Leaves time for a premature `window.open(` to be counted.
    await new Promise((done) => setTimeout(done, 50))
    expect(asked).toBe(0)
    client.UngrabServer()
    await opened
    expect(asked).toBe(1)
  }),
)

test('a program that is told to end while it ends to start anew does not come back', async () => {
  // The exit code belongs to the whole test process and would outlast this test if it were not put
  // back.
  const before = process.exitCode
  onTestFinished(() => void (process.exitCode = before))
  const desktop = await startPlayed(playedBrowser(() => undefined))
  desktop.serveViews({} as ViewService)
  desktop.program.relaunch()
  // Calls the listeners directly, without a real signal, while the ending begun by `relaunch` is
  // still under way.
  process.emit('SIGTERM')
  await desktop.program.end()
  // `startPlayed` gives 75 as the code for starting again; 0 shows that the later wish to end has
  // won.
  expect(process.exitCode).toBe(0)
})
