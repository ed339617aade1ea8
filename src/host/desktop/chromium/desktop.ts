// The desktop of a plain Node process: real windows of an installed browser. What a browser cannot do is left to the
// shipped build; `can` says what that is.
import { execFile, spawn } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { pageHost, pageOrigin, urlOfView } from '../../bridge/address.ts'
import type { PageServer } from '../../bridge/server.ts'
import {
  type Ability,
  abilities,
  type Desktop,
  type DesktopEvents,
  type Screen,
  type ViewService,
  type WindowOptions,
} from '../contract.ts'
import type { Point, Rect } from '../../../core/base/rect.ts'
import { mark } from '../../start/marks.ts'
import { StartFailure } from '../../start/start-failure.ts'
import { createEmitter } from '../events.ts'
import { shrinkThroughPage } from '../page-pictures.ts'
import { noSignIn, noUpdates, settingsPages, systemFacts } from '../system.ts'
import { beginBrowser, type BegunBrowser, type RunningBrowser } from './browser.ts'
import { noteFirstAddress } from './profile.ts'
import { askSavePath } from './save-place.ts'
import type { Target } from './loading.ts'
import { type ChromiumWindow, createWindow } from './window.ts'
import { connectX11 } from './x11.ts'
import { startXServices } from './x11-services.ts'

export interface ChromiumOptions {
  program: string
  server: PageServer
  /** Where the browser keeps its profile; a passing one when absent. */
  profile?: string
  headless: boolean
  iconFile: string
  noCurl?: boolean
  testPort?: boolean
  /** For development: the keys for the browser's tools work. */
  tools?: boolean
  /** The host ends with this code to be started anew. */
  startAgainCode: number
  /** It is on its way already. */
  browser?: BegunBrowser
  /** Nothing is open any more. */
  ended?: () => unknown
}

/** So often a browser that has ended at once is started anew. */
const moreTries = 4
const pauseMs = 250
/** So often a window is asked again to open another. */
const moreAsks = 2

/** What the display does for the browser. */
const withDisplay = [
  'onTop',
  'offTaskbar',
  'frameless',
  'shape',
  'companions',
  'clickThrough',
  'notFocusable',
] as const satisfies Ability[]

export async function startChromiumDesktop(options: ChromiumOptions): Promise<Desktop> {
  const { headless, server } = options
  const { DISPLAY, WAYLAND_DISPLAY } = process.env
  let refusal = ''
  const refuse = () =>
    void (refusal = `The display ${DISPLAY} refuses the program. Please start it as the user who is logged in there.`)
  const display = headless || !DISPLAY ? null : await connectX11(refuse)
  if (!headless && !display && DISPLAY && !WAYLAND_DISPLAY)
    throw new StartFailure(
      refusal || `The display ${DISPLAY} does not answer. Without DISPLAY the planner opens in any browser.`,
    )
  const events = createEmitter<DesktopEvents>()
  const windows = new Map<string, ChromiumWindow>()
  /** By their sessions, also while they come up. */
  const listening = new Map<string, ChromiumWindow>()
  let service: ViewService | null = null
  let pointer: Point = { x: 0, y: 0 }
  let screens: Screen[] = []
  let reducedMotion = false
  let engine = ''
  let endCode = 0
  let ending = false
  let running: RunningBrowser | null = null
  let onItsWay = options.browser ?? null
  let started: Promise<RunningBrowser>
  /** The first view takes the window that the browser begins with. */
  let first: Target | null = null
  const opening: ((target: Target) => void)[] = []
  let pickedFiles = ''

  /** What the end of the program breaks off has not gone wrong. */
  const warn = ({ message }: Error) => void (ending || console.warn(`[window] ${message}`))

  /** The browser gives the content of a picked file, not its place: it lies in a folder that passes with the program. */
  function pickedFolder(): string {
    if (!pickedFiles) process.once('exit', () => rmSync(pickedFiles, { recursive: true, force: true }))
    // On a long run the system may have cleared it away.
    if (!existsSync(pickedFiles)) pickedFiles = mkdtempSync(join(tmpdir(), 'quillmoor-picked-'))
    return pickedFiles
  }

  async function start(more = moreTries): Promise<RunningBrowser> {
    // Its first window is seen when a view has taken it.
    void display?.openUnseen(pageHost)
    const profile = options.profile ?? mkdtempSync(join(tmpdir(), 'quillmoor-browser-'))
    const browser =
      onItsWay ?? (await beginBrowser({ ...options, profile, temporary: !options.profile, port: server.port }))
    onItsWay = null
    running = browser
    const { devtools } = browser
    void browser.ended.then(() => {
      if (running === browser) running = null
      for (const window of Array.from(listening.values())) window.gone()
    })
    const firstTarget = new Promise<Target>((resolve) => opening.push(resolve))
    const ended = browser.ended.then(() => Promise.reject(new Error('The browser has ended.')))
    // Later it may end as it likes.
    ended.catch(() => {})
    devtools.onEvent(({ method, params, sessionId }) => {
      if (method === 'Target.attachedToTarget') return attached(browser, params)
      if (method === 'Target.detachedFromTarget') return listening.get(params.sessionId)?.gone()
      if (sessionId) listening.get(sessionId)?.hear({ method, params })
    })
    const granted = Promise.all([
      devtools.send('Browser.getVersion').then(({ product }) => (engine = product.replace('/', ' '))),
      devtools.send('Browser.grantPermissions', {
        origin: pageOrigin,
        permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite', 'notifications'],
      }),
    ])
    granted.catch(() => {})
    try {
      await devtools.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true })
      mark('the browser answers')
      first = { ...(await Promise.race([firstTarget, ended])), begun: browser.begun }
      await readScreens(devtools, first.sessionId)
      mark('its first window answers')
      granted.catch(warn)
    } catch {
      // The browser of a program that was ended a moment ago may still hold the profile: it takes the new one's window along.
      browser.process.kill('SIGKILL')
      await browser.ended
      opening.length = 0
      await new Promise((done) => setTimeout(done, pauseMs))
      if (more > 0 && !ending) return start(more - 1)
      throw new StartFailure(refusal || `The browser does not start: ${options.program}. Please install Chromium anew.`)
    }
    return browser
  }

  /** New windows are held. One that a view opens in goes on to its page once the host's script is in it. */
  function attached({ devtools }: RunningBrowser, params: { sessionId: string; targetInfo: any }) {
    const { sessionId, targetInfo } = params
    const quiet = () => {}
    const opened = targetInfo.type === 'page' && opening.shift()
    const held = Boolean(opened) && windows.size > 0
    if (!held) devtools.send('Runtime.runIfWaitingForDebugger', {}, sessionId).catch(quiet)
    if (opened) opened({ targetId: targetInfo.targetId, sessionId, held })
    // Pages open no windows by themselves.
    else if (targetInfo.type === 'page')
      devtools.send('Target.closeTarget', { targetId: targetInfo.targetId }).catch(quiet)
  }

  /** Says whether they are others than before. */
  async function readScreens({ send }: RunningBrowser['devtools'], sessionId: string): Promise<boolean> {
    const expression = `JSON.stringify([screen.width, screen.height, screen.availLeft ?? 0, screen.availTop ?? 0,
      screen.availWidth, screen.availHeight, devicePixelRatio, matchMedia('(prefers-reduced-motion: reduce)').matches])`
    const ask = () => send('Runtime.evaluate', { expression }, sessionId)
    // While the first page still loads there may be no answer.
    const { result } = await ask().catch(ask)
    const [width, height, x, y, availableWidth, availableHeight, scale, still] = JSON.parse(result.value)
    reducedMotion = still
    const workArea = { x, y, width: availableWidth, height: availableHeight }
    const before = JSON.stringify(screens)
    screens = [{ id: 'main', bounds: { x: 0, y: 0, width, height }, workArea, scale }]
    return JSON.stringify(screens) !== before
  }

  async function nextTarget(url: string, bounds: Partial<Rect> = {}): Promise<[RunningBrowser, Target]> {
    await started
    if (ending) throw new Error('The program is ending.')
    const browser = running ?? (await (started = start()))
    if (first) {
      const target = first
      first = null
      return [browser, target]
    }
    const target = new Promise<Target>((resolve) => opening.push(resolve))
    // Should a window that closed meanwhile have opened one after all, the one that comes second is closed.
    // The newest is asked first: at a start the planner's is busy with its page.
    for (const opener of [...windows.values()].toReversed())
      if (await Promise.race([target, opensAnother(opener, url, bounds)])) return [browser, await target]
    opening.length = 0
    throw new Error('The browser has no window that could open another.')
  }

  let turn: Promise<unknown> = Promise.resolve()
  function open(wanted: WindowOptions): Promise<ChromiumWindow> {
    const opened = turn.then(async () => {
      const known = Array.from(windows.values()).find((window) => window.bare)?.bare?.id
      if (known !== undefined) await display?.openUnseen(known)
      const [{ devtools, process: browser }, target] = await nextTarget(urlOfView(wanted.view), wanted.bounds)
      if (target.begun !== undefined && options.profile)
        void noteFirstAddress(options.profile, wanted.view, target.begun)
      // A page that is held has nothing to wait for: it loads while the browser tells where its window lies. One without a frame
      // may first have to be found on the display by its empty page.
      const atOnce = target.begun === urlOfView(wanted.view) || (target.held && wanted.look?.frame !== false)
      const load = (opened: ChromiumWindow) =>
        void opened.load(wanted.view).catch((error: Error) => opened.destroyed() || warn(error))
      const window = await createWindow(target, wanted, {
        devtools,
        server,
        headless,
        tools: options.tools ?? false,
        display,
        browserPid: browser.pid,
        scale: () => screens[0]?.scale ?? 1,
        service: () => service!,
        listens(opened) {
          listening.set(target.sessionId, opened)
          if (!atOnce) return
          // What is said to all windows from now on is for this one too.
          windows.set(target.sessionId, opened)
          load(opened)
        },
        pointer: (at) => void (pointer = at),
        linkAsked: (address) => events.emit('linkAsked', { address }),
        closed: forget,
      })
      void display?.openUnseen(null)
      if (!window.destroyed()) windows.set(target.sessionId, window)
      if (!atOnce) load(window)
      return window
    })
    turn = opened.catch(() => {})
    return opened
  }

  function forget(window: ChromiumWindow) {
    for (const all of [windows, listening]) for (const [session, each] of all) if (each === window) all.delete(session)
    for (const child of Array.from(windows.values())) if (child.parent === window) child.destroy()
    if (windows.size === 0 && !ending) events.emit('windowsGone', null)
  }

  /** The browser tells nobody that the screen has another size, scale or task bar. */
  async function lookAtScreens() {
    const session = windows.keys().next().value
    if (!running || session === undefined) return
    const changed = await readScreens(running.devtools, session).catch(() => false)
    if (changed && !ending) events.emit('screensChanged', screens)
  }
  const looking = setInterval(() => {
    for (const window of windows.values()) void window.look()
    void lookAtScreens()
  }, 1000)
  looking.unref()

  /** Whoever ends the session wants nothing to start anew. */
  let sessionEnds = false
  function quit(reason: 'asked' | 'session') {
    sessionEnds ||= reason === 'session'
    events.emit('quitting', { reason })
  }
  const signals = { SIGINT: () => quit('asked'), SIGTERM: () => quit('session'), SIGHUP: () => quit('session') }

  /** A window to ask the page things in; the focused one first. */
  const anyWindow = () =>
    Array.from(windows.values()).toSorted((a, b) => Number(b.state().focused) - Number(a.state().focused))[0]
  const inPage = async <T>(script: string, otherwise: T): Promise<T> =>
    ((await anyWindow()
      ?.run(script)
      .catch(() => otherwise)) as T | undefined) ?? otherwise
  let clipboardTurn: Promise<unknown> = Promise.resolve()
  /**
   * The browser refuses the clipboard to a page without the focus, and a secret is cleared while the program that it was pasted
   * into has it. One call at a time: the end of one would take the focus from the next.
   */
  function atClipboard<T>(script: string, otherwise: T): Promise<T> {
    const ask = async (window = anyWindow()) => {
      if (!window) return otherwise
      try {
        return (await window.run(script)) as T
      } catch {
        await window.feignFocus(true)
        return (await window.run(script).finally(() => window.feignFocus(false))) as T
      }
    }
    const answer = clipboardTurn.then(() => ask()).catch(() => otherwise)
    clipboardTurn = answer
    return answer
  }
  const unable =
    <T>(answer: T) =>
    () =>
      answer
  const openOutside = (target: string) =>
    new Promise<boolean>((done) => {
      const program = { darwin: 'open', win32: 'explorer.exe' }[process.platform as string] ?? 'xdg-open'
      const child = spawn(program, [target], { stdio: 'ignore', detached: true })
      child.once('error', () => done(false))
      child.once('spawn', () => {
        child.unref()
        done(true)
      })
    })

  started = start()
  // It is waited for once the host is ready; until then nobody hears that it failed.
  started.catch(() => {})
  const system =
    display && (await startXServices({ events, iconFile: options.iconFile, screen: () => screens[0]!, open }))
  const can: Record<Ability, boolean> = {
    ...(Object.fromEntries(abilities.map((name) => [name, false])) as Record<Ability, boolean>),
    notifications: !headless,
    printDialog: !headless,
    ...Object.fromEntries(withDisplay.map((name) => [name, display !== null])),
    quietOpening: display?.managed ?? false,
    ...system?.can,
  }

  return {
    on: events.on,
    can,
    async ready() {
      await started
    },
    program: {
      facts: {
        ...systemFacts(),
        build: '',
        packaged: false,
        get engine() {
          return engine
        },
        runtime: `Node ${process.versions.node}`,
        ...systemLanguages(),
      },
      quit: () => quit('asked'),
      relaunch() {
        endCode = options.startAgainCode
        quit('asked')
      },
      async end(code) {
        ending = true
        clearInterval(looking)
        display?.close()
        system?.close()
        for (const [signal, hear] of Object.entries(signals)) process.off(signal, hear)
        const left = running
        await left?.devtools.send('Browser.close').catch(() => {})
        await left?.ended
        await server.close()
        process.exitCode = code ?? (sessionEnds ? 0 : endCode)
        await options.ended?.()
      },
      setLinkScheme: unable(false),
      setTasks() {},
      loginItem: { get: unable(false), set: unable(false) },
    },
    windows: {
      open,
      all: () => Array.from(windows.values()),
      focused: () => Array.from(windows.values()).find((window) => window.state().focused) ?? null,
      moveTogether(moves) {
        const placed = moves.flatMap(({ window, bounds }) => (window as ChromiumWindow).takeBounds(bounds))
        if (placed.length > 0) display?.place(placed)
      },
    },
    serveViews(given) {
      // Not before: nobody would hear of a signal yet, and until now it may as well end the process.
      if (!service) for (const [signal, hear] of Object.entries(signals)) process.on(signal, hear)
      service = given
    },
    screens: () => screens,
    pointer: () => pointer,
    mouseButtonDown: unable(null),
    reducedMotion: () => reducedMotion,
    clipboard: {
      readText: () => atClipboard('navigator.clipboard.readText()', ''),
      hasText: async () => (await atClipboard('navigator.clipboard.readText()', '')) !== '',
      writeText: writeClipboard,
      writeSecret: writeClipboard,
    },
    files: {
      // Whatever is run in a page counts as done by the user.
      allowOwnDialog: async (window) => void (await (window as ChromiumWindow | null)?.run('0')),
      async open(window, { filters, many = false }) {
        const accept = filters.flatMap(({ endings }) =>
          endings.filter((each) => each !== '*').map((each) => `.${each}`),
        )
        const asked = (window as ChromiumWindow | null) ?? anyWindow()
        const picked = (await asked?.run(`(${pickFiles})(${JSON.stringify([accept.join(','), many])})`)) as [
          string,
          string,
        ][]
        return (picked ?? []).map(([name, data]) => {
          const place = mkdtempSync(join(pickedFolder(), 'file-'))
          writeFileSync(join(place, basename(name)), data, 'base64')
          return join(place, basename(name))
        })
      },
      async save(window, { title, name, folder = homedir(), problem }) {
        const asked = (window as ChromiumWindow | null) ?? anyWindow()
        const place = { folder, name, ...(title && { title }), ...(problem && { problem }) }
        return asked ? askSavePath(asked, place) : null
      },
      folder: (name) => join(homedir(), { documents: 'Documents', pictures: 'Pictures', downloads: 'Downloads' }[name]),
    },
    outside: {
      openAddress: openOutside,
      openFile: openOutside,
      showFile: (path) => openOutside(dirname(path)),
      openSystemSettings: async (page) => process.platform === 'win32' && openOutside(settingsPages[page]),
    },
    tray: system?.tray ?? { set: unable(false), balloon() {} },
    shortcuts: system?.shortcuts ?? { register: async () => false, unregister() {} },
    power: { idleSeconds: unable(0) },
    signIn: noSignIn,
    secrets: { seal: async () => null, unseal: async () => null },
    updater: noUpdates,
    async notify({ id, title, body, silent = false }) {
      if (!can.notifications || !(await hasNotificationService())) return false
      const note = JSON.stringify([title, { body, tag: id, silent }])
      const shown = `new Promise((done) => {
        const note = new Notification(...${note})
        note.onclick = () => done(true)
        note.onclose = note.onerror = () => done(false)
      })`
      void inPage(shown, false).then((pressed) => pressed && events.emit('notificationClicked', { id }))
      return true
    },
    shrinkPicture: (bytes, width) => shrinkThroughPage((script) => inPage(script, null), bytes, width),
  }

  function writeClipboard(text: string): Promise<boolean> {
    return atClipboard(`navigator.clipboard.writeText(${JSON.stringify(text)}).then(() => true)`, false)
  }
}

/** A Linux desktop may have none: the browser says all the same that it has shown a notification. Being asked starts it. */
function hasNotificationService(): Promise<boolean> {
  if (process.platform !== 'linux') return Promise.resolve(true)
  const service = ['--dest=org.freedesktop.Notifications', '/org/freedesktop/Notifications']
  const way = ['--session', '--print-reply', ...service, 'org.freedesktop.Notifications.GetServerInformation']
  return new Promise((done) => {
    // Where nobody can be asked, the browser is believed.
    execFile('dbus-send', way, { timeout: 5000 }, (error) => done(typeof error?.code !== 'number'))
  })
}

function systemLanguages(): { languages: string[]; region: string } {
  const { LANGUAGE, LC_ALL, LC_MESSAGES, LANG } = process.env
  const named = [...(LANGUAGE ?? '').split(':'), LC_ALL, LC_MESSAGES, LANG]
  const tags = named.flatMap((each) =>
    each && !/^(C|POSIX)\b/.test(each) ? [each.split('.')[0]!.replace('_', '-')] : [],
  )
  const languages = tags.length > 0 ? Array.from(new Set(tags)) : [new Intl.Collator().resolvedOptions().locale]
  // Never guessed: it decides whether usage statistics need a yes.
  return { languages, region: tags.map((tag) => /^[a-z]+-([A-Z]{2})\b/.exec(tag)?.[1]).find(Boolean) ?? '' }
}

// ---------------------------------------------------------------- run inside a page

function pickFiles([accept, many]: [string, boolean]): Promise<[name: string, data: string][]> {
  // oxlint-disable-next-line no-restricted-globals -- this function's source runs in a page
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept, multiple: many })
  const read = (file: File) =>
    new Promise<[string, string]>((resolve, reject) => {
      const reader = new FileReader()
      reader.onload = () => resolve([file.name, String(reader.result).replace(/^[^,]*,/, '')])
      reader.onerror = () => reject(reader.error ?? new Error('unreadable'))
      reader.readAsDataURL(file)
    })
  return new Promise((resolve, reject) => {
    input.onchange = () => Promise.all(Array.from(input.files ?? [], read)).then(resolve, reject)
    input.oncancel = () => resolve([])
    input.click()
  })
}

/** A window that closes while it is asked never answers, and every later window would wait behind this one. */
function opensAnother(
  opener: ChromiumWindow,
  url: string,
  { x: left, y: top, width, height }: Partial<Rect>,
): Promise<boolean> {
  // In its place from the start: the browser makes a window whole when it is sized, and one that nobody should see yet would flash up.
  const place = Object.entries({ left, top, width, height }).flatMap(([name, at]) =>
    at === undefined ? [] : `,${name}=${Math.round(at)}`,
  )
  // Without "noopener" all windows would share one process and could reach into each other.
  const script = `void window.open(${JSON.stringify(url)}, '', 'popup,noopener${place.join('')}')`
  // A page that is replaced while it is asked opens nothing: at a start in another language that is the planner's.
  const ask = (more: number): Promise<boolean> =>
    opener.run(script).then(
      () => true,
      () => more > 0 && !opener.destroyed() && ask(more - 1),
    )
  return new Promise((answer) => {
    const stop = opener.on('closed', () => answer(false))
    void ask(moreAsks).then(answer).finally(stop)
  })
}
