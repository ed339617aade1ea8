// A connection to the X server, with answers as promises.
import type { ServerDisplay } from 'x11'

export interface XConnection extends ServerDisplay {
  readonly root: number
  answer<T>(ask: (done: (error: Error | null, result: T) => unknown) => void): Promise<T>
  atom(name: string): Promise<number>
  /** Sends the window `to` a message of up to five numbers about a window. */
  message(to: number, mask: number, about: { window: number; type: number; data: readonly number[] }): void
}

const clientMessage = 33

/** Null where no X server answers, or after `refused` where one lets only others in. */
export async function openXConnection(refused = () => {}): Promise<XConnection | null> {
  // Starts without a display, such as tests, need none of it.
  const { default: x11 } = await import('x11')
  const display = await new Promise<ServerDisplay | 'refused' | null>((done) =>
    x11
      .createClient((error, found) => done(error ? null : found))
      // What the server says in place of a greeting comes as an event.
      .on('error', () => done('refused')),
  )
  if (display === 'refused') refused()
  if (display === 'refused' || !display) return null
  const { client } = display
  // The package would keep the numbers that one server gives to names for all others, too.
  client.atoms = { ...client.atoms }
  client.on('error', ({ message }) => {
    // The window has closed meanwhile, or the connection at the program's end.
    if (message !== 'Bad window' && message !== 'write after end')
      console.warn(`[window] the display answered: ${message}`)
  })
  const answer: XConnection['answer'] = (ask) =>
    new Promise((done, fail) =>
      ask((error, result) => {
        if (error) fail(error)
        else done(result)
        // Tells the package that an error has been heard.
        return true
      }),
    )
  return {
    ...display,
    root: display.screen[0]!.root,
    answer,
    atom: (name) => answer((done) => client.InternAtom(false, name, done)),
    message(to, mask, { window, type, data }) {
      const event = Buffer.alloc(32)
      event.writeUInt8(clientMessage, 0)
      event.writeUInt8(32, 1)
      for (const [index, value] of [window, type, ...data].entries()) event.writeUInt32LE(value, 4 + 4 * index)
      client.SendEvent(to, false, mask, event)
    },
  }
}
