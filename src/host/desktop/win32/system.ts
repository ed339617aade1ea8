// All that the program asks of Windows itself. What cannot be loaded is said once, and the program goes on without it.
import { messageOf } from '../../../core/base/errors.ts'
import type { Clock } from '../../../services/clock.ts'
import { bindCovers, type Covers } from './covers.ts'
import { bindGlue, type NativeGlue } from './glue.ts'
import { bindHello, createHello, type Hello } from './hello.ts'
import { type Koffi, loadKoffi, onFirstCall } from './library.ts'
import { bindSignatures, type Signature } from './signature.ts'

export interface WindowsSystem {
  readonly glue: NativeGlue | null
  readonly hello: Hello
  covers(): Covers | null
  /** Null when it cannot be told. */
  primaryButtonDown(): boolean | null
  /** Rejects when the check cannot run. */
  signatureOf(path: string): Promise<Signature>
}

export function openWindowsSystem(
  env: Readonly<Record<string, string | undefined>>,
  clock: Clock,
  koffi: () => Koffi = loadKoffi,
): WindowsSystem {
  function bindOrDoWithout<T>(bind: (koffi: Koffi) => T, say: (why: string) => string): () => T | null {
    const tried = onFirstCall(() => {
      try {
        return { bound: bind(koffi()) }
      } catch (error) {
        console.warn(say(messageOf(error)))
        return { bound: null }
      }
    })
    return () => tried().bound
  }

  const glue = bindOrDoWithout(
    bindGlue,
    (why) => `[window] native glue not available (${why}) — the rings and the palette follow with setBounds`,
  )
  const button = bindOrDoWithout(
    bindButtonProbe,
    (why) => `[carry] mouse button state not available (${why}) — the windows' own let-go only`,
  )
  const signatures = onFirstCall(() => bindSignatures(koffi()))
  return {
    glue: env.QUILLMOOR_NO_WIN_GLUE === '1' ? null : glue(),
    hello: createHello(
      onFirstCall(() => bindHello(koffi())),
      clock,
    ),
    covers: bindOrDoWithout(bindCovers, (why) => `[lock] previews cannot be covered (${why})`),
    primaryButtonDown: () => button()?.() ?? null,
    signatureOf: async (path) => signatures()(path),
  }
}

const buttonsSwapped = 23
const keys = { left: 1, right: 2 }

/** The system tells of the buttons as they lie on the mouse, whichever hand holds it. */
function bindButtonProbe(koffi: Koffi): () => boolean | null {
  const user = koffi.load('user32.dll')
  const keyState = user.func('uint16_t __stdcall GetAsyncKeyState(int)')
  const metric = user.func('int __stdcall GetSystemMetrics(int)')
  let hasFailed = false
  return () => {
    try {
      return hasFailed ? null : (keyState(metric(buttonsSwapped) ? keys.right : keys.left) & 0x8000) !== 0
    } catch {
      hasFailed = true
      return null
    }
  }
}
