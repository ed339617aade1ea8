// Brings the page of a view into a browser window, and tells when it is there. Only the host starts loads. One at a time counts: the
// newest.
import { portFollows, portName, startedName } from '../../../bridge/port.ts'
import { emptyPage, isViewUrl, pageOrigin, urlOfView } from '../../bridge/address.ts'
import type { ViewAddress } from '../contract.ts'
import type { DevToolsEvent } from './devtools.ts'

/** A page that wants to leave is asked about it within this time. */
const leavingMs = 1000

export interface Target {
  targetId: string
  sessionId: string
  /** It has opened on the address of its view, and goes there once it is let go. Until then its page answers nothing. */
  held: boolean
  /** The browser began with it, and with this address. */
  begun?: string | null
}

interface LoadingWindow {
  send(method: string, params?: object): Promise<any>
  /** For requests whose failure only means that the window has closed meanwhile. */
  tell(method: string, params?: object): void
  destroyed(): boolean
  /** The script that gives the next page its port. */
  startScript(): string
  starts(): void
  /** The page stands, though what it loads by itself may be on its way. */
  arrived(): void
  loaded(): void
  failed(reason: string): void
  linkAsked(address: string): void
}

export type Loading = ReturnType<typeof createLoading>

export function createLoading(target: Target, first: ViewAddress, window: LoadingWindow) {
  const { send, tell } = window
  let { held } = target
  let address = first
  let expected: string | null = null
  /** The page that the browser began with by itself waits for its port. */
  let begun = target.begun ?? null
  /** It gets the port of this window, and counts as its page. */
  let joins = false
  let loading = false
  /** Rises with each load and when the window is to close: what was still loading has not failed then. */
  let loads = 0
  /** The page that is being loaded has taken the place of the one before. */
  let arrived = false
  /** Whatever page is there has loaded. */
  let isWhole = false
  let crashed = false
  let script: string | null = null
  let handOver = () => {}
  /** Its page may be quicker than the answer that gives the window to whoever opened it: until then nobody listens. */
  const handedOver = new Promise<void>((done) => (handOver = done))
  /** Where the page has just asked to go. */
  let leaving: { url: string; time: number } | null = null

  async function load(next: ViewAddress): Promise<void> {
    address = next
    const turn = ++loads
    loading = true
    arrived = false
    window.starts()
    // A page that has crashed takes no script, and never says so: an empty one gives the window a process again.
    if (crashed) await send('Page.navigate', { url: `${pageOrigin}${emptyPage}` })
    crashed = false
    // The ticket in the script is for one page: another that is still on its way must not use it up.
    if (turn > 1) tell('Page.stopLoading')
    if (script) tell('Page.removeScriptToEvaluateOnNewDocument', { identifier: script })
    script = null
    const url = urlOfView(next)
    joins = begun === url
    begun = null
    const added = putIntoPages(window.startScript(), turn)
    if (joins) return void (await Promise.all([added, lookAtPage()]))
    expected = url
    const goes = held
    letGo()
    await added
    if (goes || turn !== loads) return
    const { errorText } = await send('Page.navigate', { url })
    if (errorText && turn === loads) failed(errorText)
  }

  const reload = () => void load(address).catch(() => {})

  /** The page that the browser began with takes it at once, wherever it is on its way, or gives way to another. */
  async function putIntoPages(source: string, turn: number): Promise<void> {
    const guarded = joins
      ? `if (!globalThis.${portName}) { ${source}; dispatchEvent(new Event('${portName}')) }`
      : `if (location.hash !== '${portFollows}') { ${source} }`
    const { identifier } = await send('Page.addScriptToEvaluateOnNewDocument', {
      source: guarded,
      runImmediately: joins,
    })
    // A page with two of them would connect twice.
    if (turn === loads) script = identifier
    else tell('Page.removeScriptToEvaluateOnNewDocument', { identifier })
  }

  function failed(reason: string) {
    if (!loading) return
    loading = false
    void handedOver.then(() => window.failed(reason))
  }

  /** Before the first load it gets an empty page. */
  function letGo() {
    if (held) tell('Runtime.runIfWaitingForDebugger')
    held = false
  }

  /** The page that the browser began with may have arrived, and loaded, before anybody listened. */
  async function lookAtPage(): Promise<void> {
    const expression = `globalThis.${portName} && document.readyState`
    // Without an answer it is only just arriving, and says so itself.
    const answer = await send('Runtime.evaluate', { expression }).catch(() => null)
    if (!answer?.result.value) return
    arrived = true
    // It may have loaded before the answer was heard.
    if (answer.result.value === 'complete' || isWhole) pageLoaded()
  }

  function pageLoaded() {
    if (!loading || !arrived) return
    loading = false
    window.arrived()
    void tellLoaded()
  }

  async function tellLoaded() {
    const turn = loads
    await send('Runtime.evaluate', { expression: `globalThis.${startedName}`, awaitPromise: true }).catch(() => {})
    await handedOver
    if (turn === loads && !window.destroyed() && !crashed) window.loaded()
  }

  /** The page's own reload becomes one of the host's, anything else is stopped. */
  function guardLoad({
    requestId,
    request,
    frameId,
  }: {
    requestId: string
    request: { url: string; urlFragment?: string }
    frameId: string
  }) {
    if (request.urlFragment === portFollows && request.url === target.begun)
      return tell('Fetch.continueRequest', { requestId })
    if (request.url === expected) {
      expected = null
      return tell('Fetch.continueRequest', { requestId })
    }
    const empty = `${pageOrigin}${emptyPage}`
    if (request.url === empty || loads === 0) return tell('Fetch.continueRequest', { requestId, url: empty })
    tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    if (frameId === target.targetId) leavePage(request.url)
  }

  function leavePage(url: string) {
    leaving = null
    if (isViewUrl(url)) reload()
    else window.linkAsked(url)
  }

  return {
    load,
    reload,
    letGo,
    handOver,
    address: () => address,
    isLoading: () => loading,
    /** The window is to close. */
    stop() {
      loading = true
      loads++
    },
    /**
     * The browser asks the same when a window closes and when its page wants to leave. False in the first case; in the second the
     * page stays until a load replaces it.
     */
    asksToLeave(): boolean {
      if (!leaving || Date.now() - leaving.time >= leavingMs) return false
      tell('Page.handleJavaScriptDialog', { accept: false })
      leavePage(leaving.url)
      return true
    },
    hear({ method, params }: DevToolsEvent): void {
      switch (method) {
        case 'Fetch.requestPaused':
          return guardLoad(params)
        case 'Page.frameNavigated':
          if (params.frame.id !== target.targetId) return
          isWhole = false
          if (params.frame.urlFragment === portFollows && !joins) return
          if (params.frame.unreachableUrl) return joins ? void load(address) : failed('the page is not there')
          arrived = new URL(params.frame.url).pathname === '/'
          return
        case 'Page.loadEventFired':
          isWhole = true
          return pageLoaded()
        case 'Page.frameRequestedNavigation':
          if (params.frameId === target.targetId && !loading) leaving = { url: params.url, time: Date.now() }
          return
        case 'Inspector.targetCrashed':
          crashed = true
      }
    },
  }
}
