// Plain windows for the probes, with the loop that lets them hear their messages.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Rect } from '../../src/core/base/rect.ts'
import { loadKoffi } from '../../src/host/desktop/win32/library.ts'

/**
 * Opens bare windows through user32 and runs the message loop for them. open puts a procedure of
 * its own in place of the window's usual one, so hear sees each message first. Nothing posted to
 * these windows arrives until the caller waits in until, which takes messages off the queue and
 * dispatches them between checks of its condition.
 */
const styles = { popup: 0x80000000, visible: 0x10000000, border: 0x800000 }

export function openWindows() {
  const koffi = loadKoffi()
  const user = koffi.load('user32.dll')
  const create = user.func(
    'intptr_t CreateWindowExW(uint32_t, str16, str16, uint32_t, int, int, int, int, intptr_t, intptr_t, intptr_t, void *)',
  )
  const usual = user.func('intptr_t DefWindowProcW(intptr_t, uint32_t, uintptr_t, intptr_t)')
  const setProcedure = user.func('intptr_t SetWindowLongPtrW(intptr_t, int, void *)')
  const peek = user.func('int PeekMessageW(void *, intptr_t, uint32_t, uint32_t, uint32_t)')
  const dispatch = user.func('intptr_t DispatchMessageW(void *)')
  const procedure = koffi.pointer(koffi.proto('intptr_t', ['intptr_t', 'uint32_t', 'uintptr_t', 'intptr_t']))
  const message = Buffer.alloc(48)

  return {
    user,
    /** `hear` answers a message, or leaves it to the system. */
    open(
      { x, y, width, height }: Rect,
      { kind = 'STATIC', owner = 0, hear = (_message: number, _second: number): number | void => {} } = {},
    ): number {
      const window = create(
        0,
        kind,
        '',
        styles.popup + styles.visible + styles.border,
        x,
        y,
        width,
        height,
        owner,
        0,
        0,
        null,
      )
      if (!window) throw new Error('Wine gives no window.')
      // Only undefined or null passes a message on to the system. An answer of 0 is an answer and
      // is returned as it is.
      const own = (to: number, what: number, first: number, second: number) =>
        hear(what, second) ?? usual(to, what, first, second)
      // The procedure is replaced after the window exists, so hear gets none of the messages sent
      // during its creation.
      setProcedure(window, -4, koffi.register(own, procedure))
      return window
    },
    async until(isDone: () => boolean): Promise<void> {
      for (const end = Date.now() + 120_000; !isDone(); await sleep(5)) {
        if (Date.now() > end) throw new Error(`It did not come to: ${isDone}`)
        // A dispatch that starts a drag returns only when the drag is over. Until then neither the
        // condition nor the time limit is checked, though hear is still called.
        while (peek(message, 0, 0, 0, 1)) dispatch(message)
      }
    },
  }
}
