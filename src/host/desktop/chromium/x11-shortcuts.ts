// Keys that reach the program under X11 while another one has the keyboard.
import { parseAccelerator } from '../../../core/pads/shortcut/keys.ts'
import type { DesktopEvents, DesktopWindow, Shortcuts } from '../contract.ts'
import type { ChromiumWindow } from './window.ts'
import type { XConnection } from './x11-connection.ts'

const masks = { shift: 1, ctrl: 4, alt: 8, win: 64 } as const
const allModifiers = masks.shift | masks.ctrl | masks.alt | masks.win
/** To the display Caps Lock and Num Lock are held keys: each state of the two is a combination of its own. */
const locks = [0, 2, 16, 18]
const firstFunctionKey = 0xffbe
const goesOn = 1
const waits = 0
const keysGoOn = 3
const longestHoldMs = 3000
const focusStepMs = 4

interface Grab {
  readonly code: number
  readonly mask: number
}

export function createXShortcuts(
  connection: XConnection,
  pressed: (press: DesktopEvents['shortcutPressed']) => void,
): Shortcuts {
  const { client, root, answer, min_keycode: first, max_keycode: last } = connection
  const grabs = new Map<string, Grab>()
  let turn: Promise<unknown> = Promise.resolve()
  function inTurn<T>(work: () => T | Promise<T>): Promise<T> {
    const done = turn.then(work)
    turn = done.catch(() => {})
    return done
  }

  async function find(keys: string): Promise<Grab | null> {
    const wanted = parseAccelerator(keys)
    if (!wanted) return null
    const { key } = wanted
    const symbol = key.length > 1 ? firstFunctionKey + Number(key.slice(1)) - 1 : key.toLowerCase().charCodeAt(0)
    const rows = await answer<number[][]>((done) => client.GetKeyboardMapping(first, last - first + 1, done))
    const index = rows.findIndex((symbols) => symbols.includes(symbol))
    const held = Object.entries(masks).filter(([name]) => wanted[name as keyof typeof masks])
    return index < 0 ? null : { code: first + index, mask: held.reduce((sum, [, mask]) => sum | mask, 0) }
  }

  function letGo({ code, mask }: Grab): void {
    for (const lock of locks) client.UngrabKey(root, code, mask | lock)
  }

  async function take(keys: string): Promise<boolean> {
    const [before, grab] = [grabs.get(keys), await find(keys)]
    if (before && before.code === grab?.code) return true
    release(keys)
    if (!grab) return false
    const answers = await Promise.allSettled(
      locks.map((lock) => answer((done) => client.GrabKey(root, 0, grab.mask | lock, grab.code, goesOn, waits, done))),
    )
    const isOurs = answers.every(({ status }) => status === 'fulfilled')
    if (isOurs) grabs.set(keys, grab)
    else letGo(grab)
    return isOurs
  }

  function release(keys: string): void {
    const grab = grabs.get(keys)
    if (grab) letGo(grab)
    grabs.delete(keys)
  }

  const letKeysGoOn = () => client.AllowEvents(keysGoOn, 0)
  function tellOf(keys: string): void {
    let next: Promise<DesktopWindow | null> | undefined
    pressed({ keys, holdKeys: (forWindow) => void (next = forWindow) })
    if (!next) return letKeysGoOn()
    const end = Date.now() + longestHoldMs
    const longest = new Promise((done) => setTimeout(done, longestHoldMs))
    const hasCome = next.then((window) => keyboardComesTo(window as ChromiumWindow | null, end))
    void Promise.race([hasCome, longest]).then(letKeysGoOn, letKeysGoOn)
  }
  /** A page believes that it has the keyboard as soon as the browser has asked for it. */
  async function keyboardComesTo(window: ChromiumWindow | null, end: number): Promise<void> {
    while (window?.bare && !window.destroyed() && Date.now() < end) {
      const { focus } = await answer<{ focus: number }>((done) => client.GetInputFocus(done))
      if (focus === window.bare.id) return
      await new Promise((done) => setTimeout(done, focusStepMs))
    }
  }

  let released = { keycode: 0, time: 0 }
  client.on('event', ({ name, keycode, time, buttons }) => {
    // With another layout the letter lies on another key.
    if (name === 'MappingNotify') for (const keys of grabs.keys()) void inTurn(() => grabs.has(keys) && take(keys))
    if (name === 'KeyRelease') released = { keycode, time }
    // A key that is held comes up and goes down again in one moment.
    if (name !== 'KeyPress') return
    const isHeld = released.keycode === keycode && time - released.time <= 1
    const found = [...grabs].find(([, { code, mask }]) => code === keycode && mask === (buttons & allModifiers))
    // The display holds all keys back since it has seen this one.
    if (found && !isHeld) tellOf(found[0])
    else letKeysGoOn()
  })

  return {
    register: (keys) => inTurn(() => take(keys)).catch(() => false),
    unregister: (keys) => void inTurn(() => release(keys)),
  }
}
