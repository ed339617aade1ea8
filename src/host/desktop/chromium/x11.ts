// What a browser cannot ask of its windows under X11: to stay above the others and out of the task bar.
import x11 from 'x11'

export interface XDesktop {
  /** The window that bears this title, by its number; null when there is none. */
  find(title: string): Promise<number | null>
  setState(window: number, state: 'above' | 'skipTaskbar', on: boolean): void
  close(): void
}

const stateNames = { above: '_NET_WM_STATE_ABOVE', skipTaskbar: '_NET_WM_STATE_SKIP_TASKBAR' }
const clientMessage = 33
/** Window managers listen for both kinds of redirected requests on the root window. */
const toWindowManager = 0x180000

/** Null where no X server answers. */
export async function connectX11(): Promise<XDesktop | null> {
  const display = await new Promise<Parameters<Parameters<typeof x11.createClient>[0]>[1] | null>((done) =>
    x11.createClient((error, found) => done(error ? null : found)),
  )
  if (!display) return null
  const { client, screen } = display
  const root = screen[0]!.root
  client.on('error', (error) => console.warn(`[window] the display answered: ${error.message}`))

  const atom = (name: string) =>
    new Promise<number>((done, fail) => client.InternAtom(false, name, (error, id) => (error ? fail(error) : done(id))))
  const read = (window: number, name: number) =>
    new Promise<Buffer>((done) =>
      client.GetProperty(0, window, name, 0, 0, 100_000, (error, found) => done(error ? Buffer.alloc(0) : found.data)),
    )
  const [list, title, state, above, skipTaskbar] = (await Promise.all(
    ['_NET_CLIENT_LIST', '_NET_WM_NAME', '_NET_WM_STATE', stateNames.above, stateNames.skipTaskbar].map(atom),
  )) as [number, number, number, number, number]
  const states = { above, skipTaskbar }

  return {
    async find(wanted) {
      const ids = await read(root, list)
      for (let at = 0; at < ids.length; at += 4) {
        const id = ids.readUInt32LE(at)
        if ((await read(id, title)).toString() === wanted) return id
      }
      return null
    },
    setState(window, name, on) {
      const event = Buffer.alloc(32)
      event.writeUInt8(clientMessage, 0)
      event.writeUInt8(32, 1)
      event.writeUInt32LE(window, 4)
      event.writeUInt32LE(state, 8)
      event.writeUInt32LE(on ? 1 : 0, 12)
      event.writeUInt32LE(states[name], 16)
      event.writeUInt32LE(1, 24)
      client.SendEvent(root, false, toWindowManager, event)
    },
    close: () => client.terminate(),
  }
}
