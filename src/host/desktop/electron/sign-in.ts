// The system's sign-in, and the plain cover that the task bar shows of a locked window.
import type { DesktopWindow, SignIn } from '../contract.ts'
import { noSignIn } from '../system.ts'
import type { WindowsSystem } from '../win32/system.ts'
import type { ElectronWindow } from './window.ts'

const messages = { thumbnail: 0x323, peek: 0x326 } as const

export function signInOf(system: WindowsSystem | null, windows: () => ElectronWindow[]): SignIn {
  if (!system) return noSignIn
  const { hello } = system
  const own = (window: DesktopWindow) => window as ElectronWindow
  return {
    remote: hello.remote,
    state: hello.state,
    // A window that is gone counts as none, so the question is asked without an owner instead of
    // with a dead handle.
    ask: (window, reason) => hello.ask(window && !window.destroyed() ? own(window).handle : null, reason),
    close() {
      hello.close()
      system.covers()?.closeDialogs(windows().map(({ handle }) => handle))
    },
    coverThumbnail(window, cover) {
      const [native, covers, { handle }] = [own(window).native(), system.covers(), own(window)]
      if (!native || !covers) return
      // Both hooks go first: a new cover replaces the old one, and `null` leaves no hook behind.
      for (const message of Object.values(messages)) native.unhookWindowMessage(message)
      if (cover) {
        native.hookWindowMessage(messages.thumbnail, (_, room) => {
          const { width, height } = window.bounds()
          // The task bar gives the most width in the high word and the most height in the low one.
          // A window of 1600 by 900 with room for 200 by 200 gets the scale 0.125, thus a sheet of
          // 200 by 112.
          const scale = Math.min(room.readUInt16LE(2) / width, room.readUInt16LE(0) / height)
          const size = {
            width: Math.max(1, Math.floor(width * scale)),
            height: Math.max(1, Math.floor(height * scale)),
          }
          covers.sendPreview(handle, 'thumbnail', size, cover.color)
        })
        native.hookWindowMessage(messages.peek, () =>
          covers.sendPreview(handle, 'peek', system.glue?.clientFrame(handle) ?? window.bounds(), cover.color),
        )
      }
      // Comes after the hooks, so that a request for a picture finds them in place.
      covers.askForPreviews(handle, cover !== null)
    },
  }
}
