// A mouse and a keyboard on a display. Unlike the browser's own they know the shapes and borders of windows, and who has the focus.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Locator } from 'playwright'
import x11 from 'x11'
import type { Point } from '../src/core/base/rect.ts'

export type RealInput = Awaited<ReturnType<typeof connectInput>>

/** The codes of a keyboard laid out as Xvfb's is, by the first of each row. */
const keyRows = [
  [10, '1234567890'],
  [24, 'qwertyuiop'],
  [38, 'asdfghjkl'],
  [52, 'zxcvbnm,.'],
] as const
const namedKeys: Record<string, number> = {
  Escape: 9,
  Tab: 23,
  Enter: 36,
  Ctrl: 37,
  Shift: 50,
  Alt: 64,
  ' ': 65,
  CapsLock: 66,
  F6: 72,
  Left: 113,
  Right: 114,
  Down: 116,
  Delete: 119,
  Super: 133,
}

function codeOf(key: string): number {
  const row = keyRows.find(([, letters]) => key.length === 1 && letters.includes(key))
  return row ? row[0] + row[1].indexOf(key) : namedKeys[key]!
}

/** To the display that `DISPLAY` names. */
export async function connectInput() {
  const { client, screen } = await new Promise<Parameters<Parameters<typeof x11.createClient>[0]>[1]>((done, fail) =>
    x11.createClient((error, display) => (error ? fail(error) : done(display))),
  )
  const { root } = screen[0]!
  const input = await new Promise<import('x11').XExtensions['xtest']>((done, fail) =>
    client.require('xtest', (error, found) => (error ? fail(error) : done(found))),
  )
  async function send(what: number, detail: number, { x, y }: Point = { x: 0, y: 0 }): Promise<void> {
    input.FakeInput(what, detail, 0, root, Math.round(x), Math.round(y))
    await sleep(16)
  }
  const move = (to: Point) => send(input.MotionNotify, 0, to)
  const up = (button = 1) => send(input.ButtonRelease, button)
  async function down(at: Point, button = 1): Promise<void> {
    await move(at)
    await send(input.ButtonPress, button)
  }
  async function glide(from: Point, to: Point, steps = 12): Promise<void> {
    for (let step = 1; step <= steps; step++)
      await move({ x: from.x + ((to.x - from.x) * step) / steps, y: from.y + ((to.y - from.y) * step) / steps })
  }
  /** The keys go down one after the other, and then all come up. */
  async function press(...keys: string[]): Promise<void> {
    for (const key of keys) await send(input.KeyPress, codeOf(key))
    for (const key of keys.toReversed()) await send(input.KeyRelease, codeOf(key))
  }
  return {
    client,
    root,
    move,
    down,
    up,
    glide,
    press,
    key: (key: string, down: boolean) => send(down ? input.KeyPress : input.KeyRelease, codeOf(key)),
    async click(at: Point, button = 1) {
      await down(at, button)
      await up(button)
    },
    async type(text: string) {
      for (const key of text) await press(key === '\n' ? 'Enter' : key)
    },
    end: () => client.terminate(),
  }
}

/** A point of the element on the screen, in shares of its width and height. */
export function onScreen(element: Locator, across = 0.5, down = 0.5): Promise<Point> {
  return element.evaluate(
    (own, [fx, fy]) => {
      const { x, y, width, height } = own.getBoundingClientRect()
      return { x: screenX + x + width * fx, y: screenY + y + height * fy }
    },
    [across, down] as const,
  )
}
