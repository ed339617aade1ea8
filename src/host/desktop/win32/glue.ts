// Moving several windows as one and cutting a window to an outline, in the pixels of the screens.
import type { Rect } from '../../../core/base/rect.ts'
import type { Handle, Koffi } from './library.ts'
import { createRegions, type Regions } from './regions.ts'

/** Each answers null or false for a window that is gone. */
export interface NativeGlue extends Regions {
  /** What the second parameter of WM_MOVING points to. */
  rectAt(parameter: Buffer): Rect | null
  windowRect(window: Handle): Rect | null
  /** Where the page lies inside the window's rectangle. */
  clientFrame(window: Handle): Rect | null
  /** Answers whether all of them moved. */
  move(moves: readonly { window: Handle; rect: Rect; sized?: boolean }[]): boolean
}

/** Neither activated nor restacked, and nor is its owner. */
const quietly = 0x10 | 0x4 | 0x200
const keepSize = 0x1

const rectOf = ([left = 0, top = 0, right = 0, bottom = 0]: Iterable<number>): Rect => ({
  x: left,
  y: top,
  width: right - left,
  height: bottom - top,
})

export function bindGlue(koffi: Koffi): NativeGlue {
  const [user, gdi] = [koffi.load('user32.dll'), koffi.load('gdi32.dll')]
  const getWindowRect = user.func('int __stdcall GetWindowRect(intptr_t, void *)')
  const getClientRect = user.func('int __stdcall GetClientRect(intptr_t, void *)')
  const clientToScreen = user.func('int __stdcall ClientToScreen(intptr_t, void *)')
  const beginBatch = user.func('intptr_t __stdcall BeginDeferWindowPos(int)')
  const addToBatch = user.func(
    'intptr_t __stdcall DeferWindowPos(intptr_t, intptr_t, intptr_t, int, int, int, int, uint32_t)',
  )
  const endBatch = user.func('int __stdcall EndDeferWindowPos(intptr_t)')
  const setWindowPos = user.func('int __stdcall SetWindowPos(intptr_t, intptr_t, int, int, int, int, uint32_t)')
  const setWindowRgn = user.func('int __stdcall SetWindowRgn(intptr_t, intptr_t, int)')
  const createRegion = gdi.func('intptr_t __stdcall ExtCreateRegion(void *, uint32_t, void *)')
  const deleteObject = gdi.func('int __stdcall DeleteObject(intptr_t)')

  function read(ask: typeof getWindowRect, window: Handle): Rect | null {
    const numbers = new Int32Array(4)
    return ask(window, numbers) ? rectOf(numbers) : null
  }

  return {
    ...createRegions({
      create: (data) => createRegion(null, data.length, data),
      remove: deleteObject,
      handOver: (window, region, done) =>
        setWindowRgn.async(window, region, 0, (error: unknown, taken: number) => done(!error && taken !== 0)),
    }),
    rectAt(parameter) {
      const pointer = parameter.length >= 8 && parameter.readBigUInt64LE()
      return pointer ? rectOf(koffi.decode(pointer, 'int32_t', 4)) : null
    },
    windowRect: (window) => read(getWindowRect, window),
    clientFrame(window) {
      const [whole, client, origin] = [read(getWindowRect, window), read(getClientRect, window), new Int32Array(2)]
      if (!whole || !client || !clientToScreen(window, origin)) return null
      return { ...client, x: origin[0]! - whole.x, y: origin[1]! - whole.y }
    },
    move(moves) {
      // One window that is gone would fail the whole batch.
      const steps = moves
        .filter(({ window }) => read(getWindowRect, window))
        .map(({ window, rect, sized }) => [
          window,
          0,
          rect.x,
          rect.y,
          rect.width,
          rect.height,
          quietly | (sized ? 0 : keepSize),
        ])
      if (steps.length === 0) return true
      let batch: Handle = beginBatch(steps.length)
      for (const step of steps) batch &&= addToBatch(batch, ...step)
      if (batch && endBatch(batch)) return true
      return steps.map((step) => setWindowPos(...step)).every(Boolean)
    },
  }
}
