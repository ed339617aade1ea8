// Serves the program to a touch browser and lets a test use fingers, a stylus and a soft keyboard in it. The events come from the
// browser itself: the forms trust no others.
import { spawn } from 'node:child_process'
import { type Browser, type CDPSession, chromium, type Locator, type Page } from 'playwright'
import { findBrowser } from '../scripts/browser.mjs'
import type { Point, Size } from '../src/core/base/rect.ts'

const tabletScreen = { width: 820, height: 1180 }

export const devices = {
  phone: { screen: { width: 390, height: 844 } },
  smallPhone: { screen: { width: 320, height: 568 } },
  tablet: { screen: tabletScreen },
  wideTablet: { screen: { width: 1180, height: 820 } },
  narrowTablet: { screen: tabletScreen, viewport: { width: 400, height: 1180 } },
} satisfies Record<string, { screen: Size; viewport?: Size }>

interface DeviceOptions {
  readonly lang?: 'ko' | 'en'
  readonly dark?: boolean
  readonly insets?: { top?: number; right?: number; bottom?: number; left?: number }
  readonly pixelRatio?: number
  /** The device has seen neither the first run nor the tour. */
  readonly newOwner?: boolean
}

export type TouchDevice = Awaited<ReturnType<typeof openDevice>>

/** The program as `npm start` serves it to any browser. Each device that is opened has planners of its own. */
export async function serveProgram() {
  const program = spawn(process.execPath, ['dist/host/host.mjs'], {
    env: { ...process.env, QUILLMOOR_PORT: '0', QUILLMOOR_TEST_PORT: '1', QUILLMOOR_LANG: '' },
  })
  const address = await new Promise<string>((found, failed) => {
    let said = ''
    const hear = (more: string) => {
      const [named] = /http:\/\/127\.0\.0\.1:\d+(?=\s)/.exec((said += more)) ?? []
      if (named) found(named)
    }
    for (const stream of [program.stdout, program.stderr]) stream.on('data', hear)
    program.once('exit', () => failed(new Error(`The program ended. It said:\n${said}`)))
  })
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined })
  return {
    address,
    browser,
    open: (name: keyof typeof devices, options: DeviceOptions = {}) => openDevice(browser, address, name, options),
    async end() {
      await browser.close()
      program.kill('SIGKILL')
    },
  }
}

/** Time between two events of a gesture, whatever time passes on the machine. */
const STEP_MS = 16
const STEPS = 10
/** The pressure by which the page knows a finger that is not going to rest. */
const BRIEF_FORCE = 0.75

/**
 * Runs in the page. A busy machine may take a second from one touch event to the next, which would make a long press of every
 * touch, and longer to find a toast's button than the toast stays.
 */
function stretchTimers(briefForce: number): void {
  const [longPressMs, peelMs, shortestToastMs, never] = [480, 250, 2000, 600_000]
  const later = setTimeout
  const stretched = (run: () => void, ms = 0, ...words: []) => {
    const held = ms === longPressMs || (ms === peelMs && window.event?.type === 'pointerdown')
    const brief = held && window.event instanceof PointerEvent && window.event.pressure === briefForce
    const kept = ms >= shortestToastMs && 'toastsStay' in window
    return later(run, brief || kept ? never : ms, ...words)
  }
  Object.assign(window, { setTimeout: stretched })
}

async function openDevice(browser: Browser, address: string, name: keyof typeof devices, options: DeviceOptions) {
  const { lang = 'ko', dark = false, insets, pixelRatio = 1 } = options
  const device: { screen: Size; viewport?: Size } = devices[name]
  const context = await browser.newContext({
    isMobile: true,
    hasTouch: true,
    screen: device.screen,
    viewport: device.viewport ?? device.screen,
    deviceScaleFactor: pixelRatio,
    colorScheme: dark ? 'dark' : 'light',
  })
  if (!options.newOwner)
    await context.addInitScript(() => {
      // A link opens in a tab that has no storage yet, or never gets one when it is closed at once.
      if (!location.protocol.startsWith('http')) return
      const seen = { onboardingDone: true, 'guideTour.status': 'skipped', 'hint.weeklyUpDown': true }
      localStorage['quillmoor:deviceFlags'] ??= JSON.stringify(seen)
    })
  const page = await context.newPage()
  page.setDefaultTimeout(120_000)
  const errors: string[] = []
  page.on('pageerror', (error) => errors.push(String(error)))
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))
  await page.addInitScript(stretchTimers, BRIEF_FORCE)
  const session = await context.newCDPSession(page)
  if (insets) await session.send('Emulation.setSafeAreaInsetsOverride', { insets })
  await page.goto(`${address}/?lang=${lang}`)
  return {
    ...handsOn(page, session, device, pixelRatio),
    /** What the page has thrown or logged as an error. */
    errors,
    close: () => context.close(),
  }
}

export function handsOn(page: Page, session: CDPSession, device: { screen: Size; viewport?: Size }, pixelRatio = 1) {
  let size = device.viewport ?? device.screen
  let { screen } = device
  let clock = 0
  let force = 1
  const fingers = new Map<number, Point>()
  type TouchKind = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel'
  async function send(type: TouchKind, ids: readonly number[], afterMs: number): Promise<void> {
    clock += afterMs
    const touchPoints = ids.map((id) => ({ id, force, ...fingers.get(id)! }))
    await session.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: clock / 1000 })
  }

  /** Puts further fingers down; they are numbered in their order, from 0. */
  async function down(...points: Point[]): Promise<void> {
    if (fingers.size === 0) clock = Math.max(clock, Date.now())
    for (const point of points) {
      fingers.set(Math.max(-1, ...fingers.keys()) + 1, point)
      await send('touchStart', [...fingers.keys()], 1)
    }
  }

  /** For fingers that move on or lift at once: they are never taken for a long press. */
  async function downBriefly(...points: Point[]): Promise<void> {
    force = BRIEF_FORCE
    await down(...points)
    force = 1
  }

  /** Moves the fingers that are down, each to its point, evenly over `ms`. */
  async function move(to: readonly Point[], ms = STEPS * STEP_MS): Promise<void> {
    const from = [...fingers]
    for (let step = 1; step <= STEPS; step++) {
      for (const [at, [id, start]] of from.entries()) fingers.set(id, between(start, to[at] ?? start, step / STEPS))
      await send('touchMove', [...fingers.keys()], ms / STEPS)
    }
  }

  /** Lifts these fingers, or all. */
  async function up(ids: readonly number[] = [], afterMs = 1): Promise<void> {
    await send('touchEnd', ids, afterMs)
    for (const id of ids.length > 0 ? ids : [...fingers.keys()]) fingers.delete(id)
  }

  const resize = (viewport: Size) =>
    session.send('Emulation.setDeviceMetricsOverride', {
      ...viewport,
      screenWidth: screen.width,
      screenHeight: screen.height,
      deviceScaleFactor: pixelRatio,
      mobile: true,
    })

  return {
    page,
    session,
    down,
    downBriefly,
    move,
    up,
    async cancel() {
      await send('touchCancel', [], 1)
      fingers.clear()
    },
    async tap(target: Point | Locator | string) {
      await downBriefly(await pointOf(page, target))
      await up([], 40)
    },
    async drag(from: Point, to: Point, ms?: number) {
      await downBriefly(from)
      await move([to], ms)
      await up()
    },
    /** Two fingers side by side about a point, from one distance to another. */
    async pinch({ x, y }: Point, from: number, to: number, ms?: number) {
      const apart = (distance: number) => [-1, 1].map((side) => ({ x: x + (side * distance) / 2, y }))
      await downBriefly(...apart(from))
      await move(apart(to), ms)
      await up()
    },
    async stylus(from: Point, to: Point) {
      const pen = { pointerType: 'pen', button: 'left', clickCount: 1 } as const
      const held = { ...pen, buttons: 1, force: BRIEF_FORCE }
      await session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...held, ...from })
      for (let step = 1; step <= STEPS; step++)
        await session.send('Input.dispatchMouseEvent', {
          type: 'mouseMoved',
          ...held,
          ...between(from, to, step / STEPS),
        })
      await session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...pen, ...to })
    },
    /** Until the page is loaded again, a toast goes only when it is pressed or another one comes. */
    keepToasts: () => page.evaluate(() => void Object.assign(window, { toastsStay: true })),
    /** The soft keyboard takes this much of the window; 0 puts it away. A field must have the focus. */
    keyboard: (height: number) => resize({ width: size.width, height: size.height - height }),
    async turn() {
      size = { width: size.height, height: size.width }
      screen = { width: screen.height, height: screen.width }
      await page.setViewportSize(size)
      await resize(size)
      // Only a page that was drawn in the new size moves its paper there.
      await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))))
    },
  }
}

const between = (from: Point, to: Point, part: number): Point => ({
  x: from.x + (to.x - from.x) * part,
  y: from.y + (to.y - from.y) * part,
})

/** Until no page turns and no paper moves: meanwhile a pinch, "today" and another kind of page are not taken. */
export function paperRests(page: Page): Promise<unknown> {
  const moving = '[data-in-motion], .tb-openbook.turning, .tb-slot .turning, .qm-page-layer ~ .qm-page-layer'
  return page.waitForFunction(
    (what) =>
      !document.querySelector(what) &&
      document.querySelector<HTMLElement>('[data-curl-overlay] canvas')?.style.visibility !== 'visible',
    moving,
  )
}

/** The middle of an element, once it has stopped moving. */
export async function pointOf(page: Page, target: Point | Locator | string): Promise<Point> {
  if (typeof target !== 'string' && 'x' in target) return target
  const locator = typeof target === 'string' ? page.locator(target).first() : target
  await (await locator.elementHandle())!.waitForElementState('stable')
  // What has come by itself takes no press before it can have been seen.
  await page.waitForFunction(() =>
    document.getAnimations().every((each) => ((each as CSSAnimation).animationName ?? each.id) !== 'qm-unseen'),
  )
  const { x, y, width, height } = (await locator.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}
