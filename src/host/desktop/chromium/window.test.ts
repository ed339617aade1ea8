/*
 * Drives `createWindow` with made-up surroundings: each command to the browser is recorded and
 * answered from a table, and what the browser would report is handed in through `window.hear`.
 * Most tests start from a page that the browser has already begun with, and see from the recorded
 * `Page.navigate` commands whether the window keeps it or loads anew. The script meant for new
 * pages is also run in a small vm context, to learn which address would open a socket with the
 * ticket. The last test speaks as the page itself and counts the `focused` events.
 */
import { EventEmitter } from 'node:events'
import { createContext, runInContext } from 'node:vm'
import { expect, test, vi } from 'vitest'
import { portFollows } from '../../../bridge/port.ts'
import { createWire } from '../../../bridge/wire.ts'
import { pageOrigin, urlOfView } from '../../bridge/address.ts'
import { createWindow, type WindowSurroundings } from './window.ts'

/** The sockets that a page with this address opens when the host's script runs in it. */
function socketsOf(source: string, hash: string): unknown[] {
  const opened: unknown[] = []
  class WebSocket {
    constructor(_address: string, ticket: string) {
      opened.push(ticket)
    }
  }
  const location = { origin: pageOrigin, pathname: '/', hash }
  const page = createContext({ WebSocket, MessageChannel, TextEncoder, location, addEventListener() {}, document: {} })
  // The context has no `top`, so the script's test for the outermost frame is replaced by its
  // outcome there.
  const script = source.replace('window === top', 'true')
  try {
    runInContext(`var window = globalThis; ${script}`, page)
  } catch {
    // What watches the page finds no real one.
  }
  // Sockets opened before the script failed still count, so an error further on does not empty the
  // list.
  return opened
}

/**
 * Null or undefined leaves the reply to the table of usual answers, and a command that is not in
 * it gets an empty object.
 */
type Answer = (method: string, params: any) => unknown

/** The window that the browser began with on that address. */
async function firstWindow(begun: string, answer: Answer, more: object = {}, look = {}) {
  const sent: [method: string, params: any][] = []
  const answers: Record<string, object> = {
    'Browser.getWindowForTarget': { windowId: 1 },
    'Browser.getWindowBounds': { bounds: { left: 0, top: 0, width: 800, height: 600 } },
    'Page.addScriptToEvaluateOnNewDocument': { identifier: 'first' },
    'Runtime.evaluate': { result: {} },
  }
  const around = {
    devtools: {
      // The command is noted before it is answered, so one whose answer throws is found by
      // `sentWith` too. Being async, the throw reaches the window as a rejected promise.
      send: async (method: string, params: object) => (
        sent.push([method, params]),
        (await answer(method, params)) ?? answers[method] ?? {}
      ),
      onEvent() {},
    },
    server: { port: 1, issueTicket: () => 'ticket', close: async () => {} },
    headless: true,
    tools: false,
    display: null,
    browserPid: 1,
    scale: () => 1,
    service: () => ({ startValues: () => ({}) }),
    listens() {},
    pointer() {},
    linkAsked() {},
    closed() {},
    ...more,
  } as unknown as WindowSurroundings
  const target = { targetId: 't', sessionId: 's', held: false, begun }
  const window = await createWindow(target, { view: { view: 'main' }, look }, around)
  return { window, sentWith: (name: string) => sent.filter(([method]) => method === name).map(([, params]) => params) }
}

test('the page that the browser began with does not use up the ticket of the one that replaces it', async () => {
  const { window, sentWith } = await firstWindow(urlOfView({ view: 'onboarding' }), () => null)
  await window.load({ view: 'main' })
  const [{ source }] = sentWith('Page.addScriptToEvaluateOnNewDocument')
  expect(sentWith('Page.navigate')).toEqual([{ url: urlOfView({ view: 'main' }) }])
  // The script tells the two pages apart by the hash: the onboarding page, begun with
  // `portFollows`, opens nothing, and the ticket is left for the main page without it.
  expect([socketsOf(source, portFollows), socketsOf(source, '')]).toEqual([[], ['ticket']])
  window.gone()
})

const asksPage = (method: string, params: any) =>
  method === 'Runtime.evaluate' && params.expression.includes('document.readyState')

test('a first page that has not come yet and gives no answer gets its port when it comes, and is not loaded twice', async () => {
  // Only the question about the page's state fails; the other commands get their usual answers.
  const { window, sentWith } = await firstWindow(urlOfView({ view: 'main' }), (method, params) => {
    if (asksPage(method, params)) throw new Error('Inspected target navigated or closed')
  })
  const loaded = new Promise((done) => window.on('loaded', done))
  await window.load({ view: 'main' })
  const frame = { id: 't', url: urlOfView({ view: 'main' }), urlFragment: portFollows }
  window.hear({ method: 'Page.frameNavigated', params: { frame } })
  window.hear({ method: 'Page.loadEventFired', params: {} })
  await loaded
  const [{ source }] = sentWith('Page.addScriptToEvaluateOnNewDocument')
  // Here the begun page is the wanted one, so the same hash that opened no socket in the test
  // before now gets the ticket, and no navigation is sent.
  expect([sentWith('Page.navigate'), socketsOf(source, portFollows)]).toEqual([[], ['ticket']])
  window.gone()
})

test('a first page that cannot be reached is loaded like any other', async () => {
  const { window, sentWith } = await firstWindow(urlOfView({ view: 'main' }), () => null)
  await window.load({ view: 'main' })
  // The address that failed stands in `unreachableUrl`, while `url` is that of the browser's error
  // page.
  const frame = { id: 't', url: 'chrome-error://chromewebdata/', unreachableUrl: urlOfView({ view: 'main' }) }
  window.hear({ method: 'Page.frameNavigated', params: { frame } })
  // `hear` hands back nothing to wait for, so the navigation is polled for.
  await vi.waitFor(() => expect(sentWith('Page.navigate')).toEqual([{ url: urlOfView({ view: 'main' }) }]))
  window.gone()
})

test('a first page has loaded also when the browser says so in one breath with its answer', async () => {
  const { window } = await firstWindow(urlOfView({ view: 'main' }), (method, params) => {
    if (!asksPage(method, params)) return null
    return new Promise((answer) => {
      // Resolving the answer only queues the code that waits for it. The load event in the next
      // statement is therefore heard first, while the window still knows nothing of "interactive".
      setTimeout(() => {
        answer({ result: { value: 'interactive' } })
        window.hear({ method: 'Page.loadEventFired', params: {} })
      })
    })
  })
  const loaded = new Promise((done) => window.on('loaded', done))
  await window.load({ view: 'main' })
  await loaded
  window.gone()
})

test('a window that takes no keys calls for the planner when it is pressed or has got them, not when the pointer lies on it', async () => {
  // The id of the window that has the keyboard: 0 is none of ours, and 7 is the one that
  // `findUnseen` gives.
  let owner = 0
  const displayed = {
    findUnseen: async () => 7,
    watchPlace: async () => null,
    hasKeyboard: async (id: number) => id === owner,
  }
  // Whatever else the window calls on its display becomes a function that does nothing.
  const display = new Proxy(displayed, { get: (known, name) => known[name as keyof typeof known] ?? (() => {}) })
  const page = new EventEmitter()
  // The page's socket is connected as soon as a ticket is asked for, so `page.emit` below reaches
  // the window as a message from its page.
  const issueTicket = (connect: (socket: EventEmitter) => void) => void connect(page)
  const server = { port: 1, issueTicket, close: async () => {} }
  const { window } = await firstWindow(urlOfView({ view: 'main' }), () => null, { display, server }, { frame: false })
  await window.load({ view: 'main' })
  window.setLayer({ focusable: false })
  let calls = 0
  window.on('focused', () => calls++)
  const says = async (name: string, ...value: unknown[]) => {
    page.emit('message', createWire().encode({ way: 'send', name: `desk.${name}`, value }))
    // A turn of the timers lets the promise of `hasKeyboard` settle before the calls are counted.
    await new Promise((done) => setTimeout(done))
    return calls
  }
  // The counts add up: the first focus comes while the keyboard is elsewhere and adds none, the
  // press adds one, and losing the focus leaves it at one. With `owner` at 7, the same focus
  // message then makes it two.
  expect([await says('focus', true), await says('pressed'), await says('focus', false)]).toEqual([0, 1, 1])
  owner = 7
  expect(await says('focus', true)).toBe(2)
  window.gone()
})
