// One browser window that shows one view.
import {
  drawMessages,
  type DrawRequest,
  type HostDrawing,
  isDrawMessage,
  type SavePlace,
} from '../../../bridge/drawn.ts'
import { keyCodeOf } from '../../../core/base/key-code.ts'
import { sameRect, type Point, type Rect } from '../../../core/base/rect.ts'
import { createRoad } from '../../bridge/road.ts'
import { isViewUrl } from '../../bridge/address.ts'
import type { PageServer } from '../../bridge/server.ts'
import { mark, saysMarks } from '../../start/marks.ts'
import type { DesktopWindow, ViewService, WindowEvents, WindowLimits, WindowOptions, WindowState } from '../contract.ts'
import { createEmitter, type Emitter } from '../events.ts'
import { selectAllInPage } from '../select-all.ts'
import { type BareWindow, colourOf, type Grip, openBareWindow } from './bare-window.ts'
import type { DevTools, DevToolsEvent } from './devtools.ts'
import { fitLimits } from './limits.ts'
import { createLoading, type Target } from './loading.ts'
import { guardPage } from './page-guard.ts'
import { watchMarks } from './page-marks.ts'
import { tellPressesFromRepeats } from './page-repeats.ts'
import { focusFeigned, watchPage, watchPrefix } from './page-watch.ts'
import type { XDesktop } from './x11.ts'

/** A window that is on the move is looked at this often, until it has stayed in its place for as long. */
const movingMs = 250

export interface WindowSurroundings {
  devtools: DevTools
  server: PageServer
  headless: boolean
  /** The keys for the browser's tools work. */
  tools: boolean
  display: XDesktop | null
  browserPid: number | undefined
  /** Pixels of the device for each of the desktop. */
  scale(): number
  service(): ViewService
  /** From now on it hears what the browser tells of it, and can load. */
  listens(window: ChromiumWindow): void
  pointer(at: Point): void
  linkAsked(address: string): void
  closed(window: ChromiumWindow): void
}

export interface ChromiumWindow extends DesktopWindow, Emitter<WindowEvents> {
  parent: DesktopWindow | null
  hear(event: DevToolsEvent): void
  gone(): void
  /** Reads the place and state of the window from the browser. */
  look(): Promise<void>
  /** Runs a script of the driver in the page, as if the user had pressed something. */
  run(script: string): Promise<unknown>
  /** Lets the page believe that it has the focus, or stop believing so. */
  feignFocus(on: boolean): Promise<unknown>
  /** The page asks the user where to save; null when cancelled. */
  savePlace(place: SavePlace): Promise<SavePlace | null>
  /** Absent for a window with a frame. */
  readonly bare: BareWindow | null
  /** Takes a new place without going there: the display moves several windows at once. */
  takeBounds(bounds: Rect): ReturnType<BareWindow['move']>[]
}

export async function createWindow(
  target: Target,
  options: WindowOptions,
  around: WindowSurroundings,
): Promise<ChromiumWindow> {
  const { devtools, server } = around
  const { targetId, sessionId } = target
  const events = createEmitter<WindowEvents>()
  const send = (method: string, params?: object) => devtools.send(method, params, sessionId)
  /** For requests whose failure only means that the window has closed meanwhile. */
  const tell = (method: string, params?: object) =>
    void send(method, params).catch((error: Error) => destroyed || console.warn(`[window] ${error.message}`))

  const state: WindowState = { visible: true, minimized: false, maximized: false, focused: false }
  const frame = {
    windowId: 0,
    bounds: { x: 0, y: 0, width: 800, height: 600 } as Rect,
    settled: true,
    xId: null as number | null,
  }
  let limits: WindowLimits = options.limits ?? {}
  let title = options.title
  let destroyed = false
  /** The page of one that never has the keyboard may believe that it has it. */
  let takesKeys = true
  let keys: string[] = []
  let bare: BareWindow | null = null
  /** It has a frame, and waits unseen on the display until it is shown. */
  let waitsUnseen = false
  let nextLook: NodeJS.Timeout | undefined
  let answered = Date.now()

  // ------------------------------------------------------------ the bridge

  const road = createRoad({
    server,
    window: () => window,
    service: around.service,
    takenByDriver(name, args) {
      if (name.startsWith(watchPrefix)) hearPage(name.slice(watchPrefix.length), args)
      else if (isDrawMessage(name)) hearDrawing(name, args)
      else return false
      return true
    },
  })

  const page = createLoading(target, options.view, {
    send,
    tell,
    destroyed: () => destroyed,
    startScript: () =>
      road.startScript(
        `(${tellPressesFromRepeats})(); (${guardPage})(${around.tools}, ${process.platform === 'darwin'}); (${watchPage})(port, ${around.tools}, ${keyCodeOf});
      ${saysMarks ? `(${watchMarks})(port)` : ''}`,
      ),
    starts: () => drawing.reset(),
    arrived() {
      if (title) window.setTitle(title)
    },
    loaded() {
      events.emit('loaded', null)
      hearMessages()
    },
    failed: (reason) => events.emit('loadFailed', { reason }),
    linkAsked: around.linkAsked,
  })

  /**
   * What the page has said before comes along. While its code loads, nobody may listen: the browser would then look up the place
   * in the source of whatever the page makes, and read its largest scripts a second time for it.
   */
  const hearMessages = () => void send('Runtime.enable').catch(() => {})

  // ------------------------------------------------------------ what the page draws for the host

  const drawing = (() => {
    const open = new Map<number, (answer: unknown) => void>()
    let ready = false
    let waiting: (() => void)[] = []
    let count = 0
    return {
      reset() {
        ready = false
        for (const answer of Array.from(open.values())) answer(null)
      },
      ready() {
        ready = true
        for (const ask of waiting.splice(0)) ask()
      },
      answer: (id: number, answer: unknown) => open.get(id)?.(answer),
      ask<K extends keyof HostDrawing>(what: K, args: unknown[]): Promise<unknown> {
        const id = ++count
        return new Promise((resolve) => {
          open.set(id, (answer) => {
            open.delete(id)
            resolve(answer)
          })
          const ask = () => road.push(drawMessages.ask, [{ id, what, with: args } as DrawRequest])
          if (ready) ask()
          else waiting.push(ask)
        })
      },
      close: () => open.forEach((_, id) => road.push(drawMessages.close, [id])),
    }
  })()

  function hearDrawing(name: string, [id, answer]: unknown[]) {
    if (name === drawMessages.ready) drawing.ready()
    if (name === drawMessages.answer) drawing.answer(id as number, answer)
  }

  // ------------------------------------------------------------ what the page and the browser tell

  function hearPage(name: string, args: unknown[]) {
    switch (name) {
      case 'keys':
        return road.push('desk.keys', [keys])
      case 'edges':
        return tellEdges()
      case 'grab':
        return bare?.drag(String(args[0]) as Grip)
      case 'captionPressed':
        return events.emit('captionPressed', null)
      case 'captionMenu':
        return events.emit('captionMenu', { at: { x: Number(args[0]), y: Number(args[1]) } })
      case 'focus':
        return setFocused(args[0] === true)
      case 'pressed':
        return void (takesKeys || !bare || events.emit('focused', null))
      case 'visible':
      case 'resize':
        return void window.look()
      case 'drawn':
        return bare?.drawn({ width: Number(args[0]), height: Number(args[1]) })
      case 'mark':
        return mark(String(args[0]), Number(args[1]))
      case 'reload':
        return page.reload()
      case 'pointer':
        return around.pointer({ x: Number(args[0]), y: Number(args[1]) })
      case 'key':
        return events.emit('keyPressed', { keys: String(args[0]) })
      case 'menu':
        return events.emit('menuAsked', {
          at: { x: Number(args[0]), y: Number(args[1]) },
          editable: args[2] === true,
          selection: String(args[3]),
        })
    }
  }

  function tellEdges() {
    road.push('desk.edges', [bare !== null && limits.resizable !== false])
  }

  function setFocused(on: boolean) {
    if (state.focused === on) return
    state.focused = on
    if (!on || takesKeys || !bare) return events.emit(on ? 'focused' : 'blurred', null)
    // While the keyboard goes from one program to another, the page under the pointer believes that it has it.
    void around.display!.hasKeyboard(bare.id).then((has) => has && events.emit('focused', null))
  }

  function answerUnload() {
    if (page.asksToLeave()) return
    let held = false
    if (!page.isLoading()) events.emit('closeAsked', { hold: () => (held = true) })
    tell('Page.handleJavaScriptDialog', { accept: !held })
  }

  const window: ChromiumWindow = {
    ...events,
    id: targetId,
    parent: options.parent ?? null,
    view: () => page.address().view,
    load: page.load,
    hear(event) {
      page.hear(event)
      const { method, params } = event
      switch (method) {
        case 'Page.javascriptDialogOpening':
          return params.type === 'beforeunload'
            ? answerUnload()
            : tell('Page.handleJavaScriptDialog', { accept: false })
        case 'Page.windowOpen':
          // The host itself opens its windows on their views.
          return isViewUrl(params.url) ? undefined : around.linkAsked(params.url)
        case 'Inspector.targetCrashed':
          return events.emit('gone', { reason: 'crashed' })
        case 'Runtime.exceptionThrown': {
          const { exception, text } = params.exceptionDetails
          return events.emit('pageMessage', { level: 'error', text: exception?.description ?? text })
        }
        case 'Runtime.consoleAPICalled': {
          const level = ({ error: 'error', warning: 'warning' } as const)[params.type as string] ?? 'info'
          const text = params.args.map((each: any) => each.description ?? String(each.value ?? each.type)).join(' ')
          return events.emit('pageMessage', { level, text })
        }
      }
    },
    gone() {
      if (destroyed) return
      destroyed = true
      bare?.stop()
      drawing.reset()
      around.closed(window)
      events.emit('closed', null)
    },
    close() {
      let held = false
      events.emit('closeAsked', { hold: () => (held = true) })
      if (!held) window.destroy()
    },
    destroy() {
      if (destroyed) return
      // The page still hears `pagehide` and can send what it has not saved.
      page.stop()
      void devtools.send('Target.closeTarget', { targetId }).catch(() => {})
    },
    destroyed: () => destroyed,

    show(how) {
      const comesBack = state.minimized
      if (comesBack) window.restore()
      if (!state.visible) {
        state.visible = true
        bare?.setSeen(true, comesBack, how?.focus === false)
        if (waitsUnseen) around.display!.reveal(frame.xId!)
        waitsUnseen = false
        mark(`${page.address().view}: shown`)
        events.emit('shown', null)
      }
      if (how?.focus !== false) window.focus()
    },
    hide() {
      if (!state.visible) return
      state.visible = false
      bare?.setSeen(false)
      // The keyboard must not stay in a window that nobody sees.
      if (!bare || !options.parent) window.minimize()
      events.emit('hidden', null)
    },
    focus: () => tell('Page.bringToFront'),
    minimize: () => setWindowState('minimized'),
    maximize: () => setWindowState('maximized'),
    restore: () => setWindowState('normal'),
    state: () => ({ ...state, focused: state.focused && takesKeys }),

    bounds: () => ({ ...frame.bounds }),
    setBounds(wanted) {
      const next = { ...frame.bounds, ...wanted }
      if (sameRect(next, frame.bounds)) return
      if (bare) return around.display!.place(window.takeBounds(next))
      const before = frame.bounds
      frame.bounds = next
      const { x: left, y: top, width, height } = roundRect(next)
      tell('Browser.setWindowBounds', { windowId: frame.windowId, bounds: { left, top, width, height } })
      tellBounds(before, true)
    },
    setLimits(next) {
      limits = { ...limits, ...next }
      if (next.resizable !== undefined) tellEdges()
    },
    get bare() {
      return bare
    },
    takeBounds(next) {
      if (!bare) {
        window.setBounds(next)
        return []
      }
      const before = frame.bounds
      frame.bounds = next
      const move = bare.move(next)
      tellBounds(before, true)
      return [move]
    },
    async look() {
      const answer = await devtools.send('Browser.getWindowBounds', { windowId: frame.windowId }).catch(() => null)
      // It has closed meanwhile.
      if (answer === null || destroyed) return
      const { left: x, top: y, width, height, windowState } = answer.bounds
      const minimized = windowState === 'minimized'
      const maximized = windowState === 'maximized' || windowState === 'fullscreen'
      if (minimized !== state.minimized) {
        state.minimized = minimized
        if (!minimized) bare?.cameBack()
        events.emit(minimized ? 'minimized' : 'restored', null)
      }
      if (!minimized && maximized !== state.maximized) {
        state.maximized = maximized
        events.emit(maximized ? 'maximized' : 'unmaximized', null)
      }
      // Without a frame its place comes from the display, at once.
      if (minimized || bare) return
      const next = { x, y, width, height }
      const before = frame.bounds
      if (!sameRect(next, before)) {
        frame.bounds = next
        frame.settled = false
        clearTimeout(nextLook)
        nextLook = setTimeout(() => void window.look(), movingMs).unref()
        return tellBounds(before, false)
      }
      if (frame.settled) return
      // The user has let go: only now correct what went past the limits.
      frame.settled = true
      const fitting = fitLimits(next, limits)
      if (!sameRect(fitting, next)) return window.setBounds(fitting)
      events.emit('moved', { bounds: next, ended: true })
      events.emit('resized', { bounds: next, ended: true })
    },

    setTitle(next) {
      title = next
      void window.run(`document.title = ${JSON.stringify(next)}`).catch(() => {})
    },
    setLook: (look) => bare?.setLook(look),
    setLayer(layer) {
      const { onTop, offTaskbar, focusable } = layer
      takesKeys = focusable ?? takesKeys
      bare?.setLayer(layer)
      void xWindow().then((id) => {
        if (id === null) return
        if (onTop !== undefined) around.display!.setState(id, 'above', onTop)
        if (offTaskbar !== undefined) around.display!.setState(id, 'skipTaskbar', offTaskbar)
      })
    },
    setShape: (parts) => bare?.setShape(parts),
    hideFromCapture() {},
    setKeys(next) {
      keys = next
      road.push('desk.keys', [keys])
    },

    async picture(part) {
      // A minimised window would never answer.
      if (state.minimized) return null
      const clip = part && { ...part, scale: 1 }
      const { data } = await send('Page.captureScreenshot', { format: 'png', clip, captureBeyondViewport: false })
      return Buffer.from(data, 'base64')
    },
    async setPageSize({ width, height }) {
      await send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: 1, mobile: false })
      await send('Emulation.setDefaultBackgroundColorOverride', { color: { r: 0, g: 0, b: 0, a: 0 } })
    },
    async pdf({ widthMm, heightMm, landscape = false }) {
      const { data } = await send('Page.printToPDF', {
        paperWidth: widthMm / 25.4,
        paperHeight: heightMm / 25.4,
        landscape,
        printBackground: true,
        preferCSSPageSize: false,
        generateTaggedPDF: false,
        marginTop: 0,
        marginBottom: 0,
        marginLeft: 0,
        marginRight: 0,
      })
      return Buffer.from(data, 'base64')
    },
    async printDialog() {
      if (around.headless) return 'failed'
      // The browser's own dialog tells when it has ended, but not how.
      await window.run('print()')
      return 'unknown'
    },

    edit(command) {
      if (command === 'selectAll') return void window.run(selectAllInPage).catch(() => {})
      const key = { type: 'keyDown', commands: [command] }
      tell('Input.dispatchKeyEvent', key)
    },
    popup: async (rows, at) => (await drawing.ask('menu', [rows, at])) as string | null,
    closeMenu: () => drawing.close(),
    async ask(question) {
      const pressed = await drawing.ask('question', [question])
      return typeof pressed === 'number' ? pressed : (question.cancel ?? question.buttons.length - 1)
    },
    savePlace: async (place) => (await drawing.ask('savePlace', [place])) as SavePlace | null,
    push: road.push,
    async feignFocus(enabled) {
      if (enabled) await window.run(`dispatchEvent(new Event('${focusFeigned.begins}'))`)
      await send('Emulation.setFocusEmulationEnabled', { enabled })
      if (!enabled) await window.run(`dispatchEvent(new Event('${focusFeigned.ends}'))`)
    },
    async run(expression) {
      const { result, exceptionDetails } = await send('Runtime.evaluate', {
        expression,
        userGesture: true,
        awaitPromise: true,
        returnByValue: true,
      })
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
      return result.value
    },
  }

  /** The window's number on the display: found once, by a title that no other window has. */
  async function xWindow(): Promise<number | null> {
    const { display } = around
    if (!display || frame.xId !== null) return frame.xId
    const sign = `quillmoor ${targetId}`
    const signed = `document.title === ${JSON.stringify(sign)}`
    // The empty page of the browser's first window may still be loading: what is asked of it then has no answer.
    const unlessLoading = (expression: string) => window.run(expression).catch(() => '')
    for (let tries = 0; tries < 100 && frame.xId === null && !destroyed; tries++) {
      // Each time anew: a page that loads, or names itself meanwhile, puts its own title there.
      await unlessLoading(
        `if (!(${signed})) [window.ownTitle, document.title] = [document.title, ${JSON.stringify(sign)}]`,
      )
      await new Promise((done) => setTimeout(done, 20))
      frame.xId = await display.find(sign)
    }
    await unlessLoading(`if (${signed}) document.title = window.ownTitle`)
    return frame.xId
  }

  function setWindowState(windowState: 'normal' | 'minimized' | 'maximized') {
    tell('Browser.setWindowBounds', { windowId: frame.windowId, bounds: { windowState } })
    void window.look()
  }

  function tellBounds(before: Rect, ended: boolean) {
    const { bounds } = frame
    if (bounds.x !== before.x || bounds.y !== before.y) events.emit('moved', { bounds, ended })
    if (bounds.width !== before.width || bounds.height !== before.height) events.emit('resized', { bounds, ended })
  }

  const enabled = Promise.all([
    send('Page.enable'),
    send('Inspector.enable'),
    send('Fetch.enable', { patterns: [{ urlPattern: '*', resourceType: 'Document' }] }),
  ])
  // It may close before anybody has waited for that.
  enabled.catch(() => {})
  around.listens(window)

  // A page that does not answer for 20 s while it can be seen hangs.
  let hanging = false
  const watch = setInterval(() => {
    if (destroyed) return clearInterval(watch)
    // The page may have stopped on its way.
    hearMessages()
    send('Runtime.evaluate', { expression: '0' }).then(
      () => {
        answered = Date.now()
        hanging = false
      },
      () => {},
    )
    if (hanging || state.minimized || Date.now() - answered < 20_000) return
    hanging = true
    events.emit('hung', null)
  }, 5000)
  watch.unref()

  if (!target.held) await enabled
  frame.windowId = (await devtools.send('Browser.getWindowForTarget', { targetId })).windowId
  await window.look()
  if (options.look?.frame === false) await removeFrame()
  else if (target.held) await keepUnseen()
  if (options.bounds) window.setBounds(options.bounds)
  setTimeout(page.handOver)
  return window

  async function keepUnseen() {
    frame.xId = (await around.display?.findUnseen(around.browserPid)) ?? null
    waitsUnseen = frame.xId !== null
    state.visible = !waitsUnseen
    // What a window that is always on top has opened lies above it.
    const owner = (options.parent as ChromiumWindow | undefined)?.bare
    if (owner && frame.xId !== null) around.display!.setOwner(frame.xId, owner.id)
  }

  async function removeFrame() {
    const { display, scale } = around
    // A title takes a fifth of a second to reach the display. The window that has just opened unseen needs none.
    frame.xId ??= (await display?.findUnseen(around.browserPid)) ?? null
    if (frame.xId === null) page.letGo()
    const id = await xWindow()
    if (!display || id === null) return
    state.visible = false
    bare = openBareWindow({
      display,
      id,
      owner: (options.parent as ChromiumWindow | undefined)?.bare?.id ?? null,
      scale,
      bounds: () => frame.bounds,
      limits: () => limits,
      willMove: (to) => events.emit('willMove', { to }),
      moved(to, ended) {
        const before = frame.bounds
        frame.bounds = to
        if (!ended) return tellBounds(before, false)
        events.emit('moved', { bounds: to, ended: true })
        events.emit('resized', { bounds: to, ended: true })
      },
    })
    bare.setLook(options.look!)
    // What the page has not drawn yet has this colour while the window grows. Nothing shines through it: where the window is
    // cut to a shape, it mixes into the edges.
    const colour = colourOf(options.look!.background)
    if (!colour) return
    const [r, g, b] = colour
    tell('Emulation.setDefaultBackgroundColorOverride', { color: { r, g, b, a: 1 } })
  }
}

const roundRect = ({ x, y, width, height }: Rect): Rect => ({
  x: Math.round(x),
  y: Math.round(y),
  width: Math.round(width),
  height: Math.round(height),
})
