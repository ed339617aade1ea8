import { createContext, runInContext } from 'node:vm'
import { expect, test } from 'vitest'
import { portFollows } from '../../../bridge/port.ts'
import { pageOrigin } from '../../bridge/address.ts'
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
  const page = createContext({ WebSocket, MessageChannel, location, addEventListener() {}, document: {} })
  const script = source.replace('window === top', 'true')
  try {
    runInContext(`var window = globalThis; ${script}`, page)
  } catch {
    // What watches the page finds no real one.
  }
  return opened
}

test('the page that the browser began with does not use up the ticket of the one that replaces it', async () => {
  const sent: [method: string, params: any][] = []
  const answers: Record<string, object> = {
    'Browser.getWindowForTarget': { windowId: 1 },
    'Browser.getWindowBounds': { bounds: { left: 0, top: 0, width: 800, height: 600 } },
    'Page.addScriptToEvaluateOnNewDocument': { identifier: 'first' },
    'Runtime.evaluate': { result: {} },
  }
  const around = {
    devtools: {
      send: async (method: string, params: object) => (sent.push([method, params]), answers[method] ?? {}),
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
  } as unknown as WindowSurroundings
  const target = { targetId: 't', sessionId: 's', held: false, begun: `${pageOrigin}/?view=onboarding` }
  const window = await createWindow(target, { view: { view: 'main' } } as never, around)
  await window.load({ view: 'main' })
  const { source } = sent.find(([method]) => method === 'Page.addScriptToEvaluateOnNewDocument')![1]
  expect(sent.some(([method]) => method === 'Page.navigate')).toBe(true)
  expect([socketsOf(source, portFollows), socketsOf(source, '')]).toEqual([[], ['ticket']])
  window.gone()
})
