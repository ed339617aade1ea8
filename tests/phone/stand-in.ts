// Stands in for the phone app's Android shell: serves dist/phone to a Chromium, and speaks with the page through the shell's own
// script. It can pause and kill the app, send any event, lack a call, fail and answer late.
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BrowserContext, Page, Route } from 'playwright'
import config from '../../capacitor.config.json' with { type: 'json' }
import type { LockStatus } from '../../src/bridge/records.ts'
import { messageOf } from '../../src/core/base/errors.ts'
import { DEFAULT_SYNC_URL, serverOrigins } from '../../src/core/sync/server-choice.ts'
import { errorCode } from '../../src/services/data/failures.ts'
import { PendingWork } from '../../src/services/data/pending.ts'
import { type CallName, components, deviceState, type PluginName } from './components.ts'
import { installWebView, type WebViewWindow } from './web-view.ts'

export const APP_ORIGIN = 'https://localhost'
const SHELL_SCRIPT = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'
/** Kept until somebody listens, and then told to that one alone. */
const RETAINED = ['App.appUrlOpen', 'LocalNotifications.localNotificationActionPerformed']

export interface NativeCall {
  readonly name: CallName
  readonly options: Record<string, any>
}

export interface StandInOptions {
  /** Which calls the shell has; all when left out. */
  readonly has?: (name: CallName) => boolean
  /** Takes the place of the address that a publisher would build in. */
  readonly syncServer?: string
}

export const deviceFolderOf = (folder: string) => `${folder}-device`

export async function createStandIn(context: BrowserContext, folder: string, options: StandInOptions = {}) {
  const { has = () => true, syncServer } = options
  mkdirSync(folder, { recursive: true })
  const state = deviceState(folder)
  const calls: NativeCall[] = []
  const working = new PendingWork()
  const listeners = new Map<string, string>()
  let retained: [event: string, data: unknown][] = []
  let page: Page | null = null

  const answers: Record<string, Record<string, any>> = components(state, deviceFolderOf(folder), {
    setLock,
    minimize: () => void pause(),
    pdf: (landscape) => page!.pdf({ landscape, preferCSSPageSize: true, printBackground: true }),
  })
  const headers = Object.entries(answers).map(([name, methods]) => ({
    name,
    methods: [
      ...Object.keys(methods).flatMap((own) =>
        has(`${name}.${own}` as CallName) ? { name: own, rtype: 'promise' } : [],
      ),
      { name: 'addListener' },
      { name: 'removeListener' },
    ],
  }))

  /** A page that has gone hears nothing. */
  const tell = async (to: Page | null, message: object) =>
    to
      ?.evaluate((data) => (window as WebViewWindow).androidBridge.onmessage!({ data }), JSON.stringify(message))
      .catch(() => {})

  async function hear(from: Page, message: string): Promise<void> {
    if (from !== page) return
    const { callbackId, pluginId, methodName, options: given } = JSON.parse(message)
    if (methodName === 'removeListener') return void listeners.delete(given.callbackId)
    if (methodName === 'addListener') {
      const event = `${pluginId}.${given.eventName}`
      listeners.set(callbackId, event)
      const early = retained.filter(([name]) => name === event)
      retained = retained.filter(([name]) => name !== event)
      await Promise.all(early.map(([, data]) => tell(from, { callbackId, success: true, data, save: true })))
      return
    }
    const call: NativeCall = { name: `${pluginId}.${methodName}` as CallName, options: given }
    calls.push(call)
    try {
      await standIn.before?.(call)
      if (from !== page) return
      const data = await working.track(answers[pluginId]![methodName](given))
      await tell(from, { callbackId, success: true, data, save: false })
    } catch (failure) {
      const error = { message: messageOf(failure), code: errorCode(failure) || undefined }
      await tell(from, { callbackId, success: false, error, save: false })
    }
  }

  async function send(event: `${PluginName}.${string}`, data: unknown = {}): Promise<void> {
    const ids = [...listeners].filter(([, name]) => name === event)
    if (ids.length === 0 && RETAINED.includes(event)) retained.push([event, data])
    await Promise.all(ids.map(([callbackId]) => tell(page, { callbackId, success: true, data, save: true })))
  }

  function setLock(change: Partial<LockStatus>): void {
    state.lock = { ...state.lock, ...change }
    void send('QuillmoorLock.change', state.lock)
  }

  const hide = (hidden: boolean) =>
    page?.evaluate((is) => (window as WebViewWindow).setHidden(is), hidden).catch(() => {})

  async function pause(): Promise<void> {
    await hide(true)
    await send('App.pause')
  }

  function serve(route: Route): Promise<void> {
    const { pathname } = new URL(route.request().url())
    const path = join(config.webDir, pathname === '/' ? 'index.html' : pathname)
    if (!existsSync(path)) return route.fulfill({ status: 404 })
    if (!syncServer || !/\.(html|js)$/.test(path)) return route.fulfill({ path })
    const [from, to] = [serverOrigins(DEFAULT_SYNC_URL), serverOrigins(syncServer)]
    const body = readFileSync(path, 'utf8').replaceAll(from[0], to[0]).replaceAll(from[1], to[1])
    return route.fulfill({ body, contentType: path.endsWith('.js') ? 'text/javascript' : 'text/html' })
  }

  // For a sync server on this computer. A browser that does not know the permission asks for none.
  await context.grantPermissions(['local-network-access']).catch(() => {})
  await context.route(`${APP_ORIGIN}/**`, serve)
  await context.exposeBinding('toShell', ({ page: from }, message: string) => void hear(from, message))
  const shellScript = readFileSync(SHELL_SCRIPT, 'utf8')
  await context.addInitScript(`(${installWebView})(${JSON.stringify(headers)});\n${shellScript}`)

  const standIn = {
    state,
    folder,
    deviceFolder: deviceFolderOf(folder),
    /** All that the app has asked, in order. */
    calls,
    asked: (name: CallName) => calls.filter((call) => call.name === name).map((call) => call.options),
    /** Runs before each call: to make it late it waits, to make it fail it throws. */
    before: undefined as ((call: NativeCall) => unknown) | undefined,
    send,
    setLock,
    lock: () => setLock({ enabled: true, locked: true, generation: state.lock.generation + 1 }),
    pause,
    async resume() {
      await hide(false)
      await send('App.resume')
    },
    /** The app runs in this page from now on. */
    async start(fresh: Page, link?: string) {
      state.launchUrl = link
      if (link) await send('App.appUrlOpen', { url: link })
      page = fresh
      // Unlike "load" it comes before the new page's first call.
      fresh.on('request', (request) => request.isNavigationRequest() && listeners.clear())
      await fresh.goto(`${APP_ORIGIN}/`)
    },
    /** Without a word to the page; what the shell has begun to do, it ends. */
    async kill() {
      const killed = page
      page = null
      listeners.clear()
      await killed?.close()
      await working.idle()
    },
  }
  return standIn
}
