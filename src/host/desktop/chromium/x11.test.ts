/*
 * Checks the X11 side of the host against a real display wherever one can be had. Nearly every
 * test holds two connections: `display` is the desktop under test, and `client` plays the browser
 * or another program and reads the outcome back from the server. The server handles the requests
 * of one connection in order but promises nothing between two, so a test awaits an answer on one
 * connection before it relies on its effect from the other. The last test needs no display: a
 * small TCP server stands in for one that refuses.
 */
import { type AddressInfo, createServer } from 'node:net'
import type { XExtensions } from 'x11'
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { canHaveDisplay, onOwnDisplay, stopOwnDisplay } from '../../../../tests/bench/display.ts'
import { openBareWindow } from './bare-window.ts'
import { openXConnection } from './x11-connection.ts'
import { connectX11 } from './x11.ts'

afterAll(stopOwnDisplay)

test.runIf(canHaveDisplay())('a window revealed just when the browser asks for its frame gets one', () =>
  onOwnDisplay(async () => {
    const display = (await connectX11())!
    const { answer, atom, client, root } = (await openXConnection())!
    onTestFinished(() => (display.close(), client.terminate()))
    const hints = await atom('_MOTIF_WM_HINTS')
    // Writes what a browser would: the first number flags that only the decorations are given, the
    // third asks for them.
    const setFrame = (window: number) => client.ChangeProperty(0, window, hints, hints, 32, [2, 0, 1, 0, 0])
    // Null as long as the window has no such property. The third number of the hints starts at
    // byte 8.
    async function hasFrame(window: number) {
      const { data } = await answer<{ data: Buffer }>((done) => client.GetProperty(0, window, hints, 0, 0, 5, done))
      return data.length === 0 ? null : data.readUInt32LE(8) === 1
    }
    // Lets the event loop go round once, so that answers waiting on the sockets are taken in.
    const turn = () => new Promise(setImmediate)
    // What the display says of the browser's wish and the reveal cross each other at one of these moments.
    for (let round = 0; round < 60; round++) {
      const window = client.AllocID()
      // The window does not exist yet. Its number is enough, since only the part that all windows
      // of one connection share is compared.
      await display.openUnseen(window)
      client.CreateWindow(window, root, 0, 0, 50, 50, 0, 0, 0, 0, {})
      // Goes on only when the host has seen the new window and taken its frame away; null, for no
      // hints yet, keeps it waiting too.
      while ((await hasFrame(window)) !== false) await turn()
      // This makes the host read the hints again in order to take the frame off once more. A
      // reveal that comes before that answer has to win.
      setFrame(window)
      // From 0 to 9 turns, so the 60 rounds try each delay six times.
      for (let turns = round % 10; turns > 0; turns--) await turn()
      void display.openUnseen(null)
      // By then all that was on its way has been answered.
      for (let answers = 0; answers < 5; answers++) await display.pointer()
      expect(await hasFrame(window)).toBe(true)
    }
  }),
)

test.runIf(canHaveDisplay())('what opens unseen takes no keyboard, and covers nothing before it has drawn itself', () =>
  onOwnDisplay(async () => {
    const display = (await connectX11())!
    const { answer, client, root } = (await openXConnection())!
    onTestFinished(() => (display.close(), client.terminate()))
    const open = (backgroundPixel: number) => {
      const window = client.AllocID()
      client.CreateWindow(window, root, 0, 0, 50, 50, 0, 0, 0, 0, { backgroundPixel })
      return window
    }
    // Reads the window's hints for the window manager: the second number, at byte 4, says whether
    // it takes the keyboard. Null before anything is set.
    const takesKeyboard = async (window: number) => {
      const hints = 35
      const { data } = await answer<{ data: Buffer }>((done) => client.GetProperty(0, window, hints, 0, 0, 9, done))
      return data.length === 0 ? null : data.readUInt32LE(4) === 1
    }
    const below = open(0xff0000)
    client.MapWindow(below)
    // Its answer tells that this one stands before the next window opens unseen.
    await takesKeyboard(below)
    // Never created; it only tells the host whose windows are meant.
    const opened = client.AllocID()
    await display.openUnseen(opened)
    const window = open(0xf6f5f4)
    await expect.poll(() => takesKeyboard(window)).toBe(false)
    // The host sends the keyboard hint first, and the ground, the frame and the shape after it.
    // This answer comes when those are done as well, so the window is not mapped while still
    // whole.
    await display.pointer()
    client.MapWindow(window)
    void display.openUnseen(null)
    await expect.poll(() => takesKeyboard(window)).toBe(true)
    await display.pointer()
    // Read from the root window, the image holds whatever is on the screen at that place.
    const { data } = await answer<{ data: Buffer }>((done) => client.GetImage(2, root, 9, 9, 1, 1, 0xffffff, done))
    // The window is whole again and lies over the red one, but has drawn nothing. Had it kept its
    // own ground, 0xf6f5f4 would be here.
    expect(data.readUInt32LE(0) & 0xffffff).toBe(0xff0000)
  }),
)

test.runIf(canHaveDisplay())(
  'a window that opened unseen is found however late the window manager shows it, and hears that it has no keyboard',
  () =>
    onOwnDisplay(async () => {
      const display = (await connectX11())!
      const { atom, client, root } = (await openXConnection())!
      onTestFinished(() => (display.close(), client.terminate()))
      const heard: string[] = []
      // The host sends its events with an empty mask, which the display delivers to whoever
      // created the window, so nothing has to be selected here.
      client.on('event', ({ name, wid }) => void (wid === window && heard.push(name)))
      const window = client.AllocID()
      await display.openUnseen(window)
      const owner = await atom('_NET_WM_PID')
      client.CreateWindow(window, root, 0, 0, 50, 50, 0, 0, 0, 0, {})
      client.ChangeProperty(0, window, owner, 6, 32, [7])
      await atom('_NET_WM_PID')
      await display.pointer()
      const found = display.findUnseen(7)
      // Longer than the 15 tries of 8 ms that the search makes when nothing is coming. It must go
      // on because it knows a window of process 7 that is not shown yet.
      await new Promise((done) => setTimeout(done, 300))
      client.MapWindow(window)
      expect(await found).toBe(window)
      // It takes for granted that it has it, and hears of a loss only after it had it.
      await expect.poll(() => heard).toEqual(['FocusIn', 'FocusOut'])
    }),
)

test.runIf(canHaveDisplay())(
  'whoever writes keeps the keyboard, also when a window that opens unseen is given it first',
  () =>
    onOwnDisplay(async () => {
      const display = (await connectX11())!
      const { answer, client, root } = (await openXConnection())!
      onTestFinished(() => (display.close(), client.terminate()))
      const focus = async () => (await answer<{ focus: number }>((done) => client.GetInputFocus(done))).focus
      const open = (window: number) => {
        client.CreateWindow(window, root, 0, 0, 50, 50, 0, 0, 0, 0, {})
        client.MapWindow(window)
        // The display refuses the keyboard to a window that is not viewable, so the mapping goes
        // first.
        client.SetInputFocus(window, 2)
      }
      const [written, unseen] = [client.AllocID(), client.AllocID()]
      open(written)
      expect(await focus()).toBe(written)
      // Has to be awaited: it notes who has the keyboard now, and that is where it is given back
      // to.
      await display.openUnseen(unseen)
      open(unseen)
      await expect.poll(focus).toBe(written)
      // A window manager that was still about to give it does so later.
      client.SetInputFocus(unseen, 2)
      await expect.poll(focus).toBe(written)
      void display.openUnseen(null)
      await display.pointer()
      client.SetInputFocus(unseen, 2)
      // Giving the keyboard back takes the host a question of its own first. These rounds leave
      // time for that, so a wrong return would show.
      for (let answers = 0; answers < 5; answers++) await display.pointer()
      expect(await focus()).toBe(unseen)
    }),
)

test.runIf(canHaveDisplay())('what a growing window has not drawn yet is covered, however it grows', () =>
  onOwnDisplay(async () => {
    const display = (await connectX11())!
    const { answer, client, root } = (await openXConnection())!
    onTestFinished(() => (display.close(), client.terminate()))
    const [black, paper] = [0, 0xfcfbf7]
    const window = client.AllocID()
    client.CreateWindow(window, root, 0, 0, 50, 50, 0, 0, 0, 0, { backgroundPixel: black })
    client.MapWindow(window)
    // The question to `display` comes first, so that the sheets and moves it was told of are on
    // the screen before the pixels are read.
    async function colours(...places: [x: number, y: number][]) {
      await display.pointer()
      const read = async ([x, y]: [number, number]) => {
        const { data } = await answer<{ data: Buffer }>((done) => client.GetImage(2, root, x, y, 1, 1, 0xffffff, done))
        return data.readUInt32LE(0) & 0xffffff
      }
      return Promise.all(places.map(read))
    }
    // Its colours don't matter: the answer tells that the window exists before the other
    // connection lays a sheet into it.
    await colours([9, 9])
    display.coverBeyond(window, { width: 50, height: 50 }, [0xfc, 0xfb, 0xf7])
    display.place([{ window, at: { x: 0, y: 0, width: 90, height: 70 } }])
    // The sheet leaves out 50 by 50: (49, 49) is the last pixel of the window's own, (50, 9) lies
    // in the strip to the right, (9, 50) in the one below, and (89, 69) is the far corner of the
    // grown window.
    expect(await colours([49, 49], [50, 9], [89, 69], [9, 50])).toEqual([black, paper, paper, paper])
    display.coverBeyond(window, { width: 70, height: 70 }, [0xfc, 0xfb, 0xf7])
    expect(await colours([69, 69], [70, 9])).toEqual([black, paper])
    display.coverBeyond(window, null, [0xfc, 0xfb, 0xf7])
    expect(await colours([89, 69])).toEqual([black])
  }),
)

test.runIf(canHaveDisplay())('a page that has just come to light stays there when a window opens unseen over it', () =>
  onOwnDisplay(async () => {
    const display = (await connectX11())!
    const { answer, client, root } = (await openXConnection())!
    const bounds = { x: 0, y: 0, width: 90, height: 90 }
    const open = (window: number) => {
      // Without a ground the display fills nothing in, and what was on the screen stays until the
      // program draws.
      client.CreateWindow(window, root, 0, 0, 90, 90, 0, 0, 0, 0, { backgroundPixmap: 0 })
      client.MapWindow(window)
    }
    async function colour() {
      await display.pointer()
      const { data } = await answer<{ data: Buffer }>((done) => client.GetImage(2, root, 9, 9, 1, 1, 0xffffff, done))
      return data.readUInt32LE(0) & 0xffffff
    }
    const [page, pen, unseen] = [client.AllocID(), client.AllocID(), client.AllocID()]
    open(page)
    await colour()
    const bare = openBareWindow({
      display,
      id: page,
      owner: null,
      scale: () => 1,
      bounds: () => bounds,
      limits: () => ({}),
      willMove() {},
      moved() {},
    })
    onTestFinished(() => (bare.stop(), display.close(), client.terminate()))
    bare.setLook({ background: '#FCFBF7' })
    bare.setSeen(true)
    expect(await colour()).toBe(0xfcfbf7)
    client.CreateGC(pen, page, {})
    // One pixel, its bytes in the order blue, green, red: it reads back as 0x123456.
    client.PutImage(2, page, pen, 1, 1, 9, 9, 0, 24, Buffer.from([0x56, 0x34, 0x12, 0]))
    open(unseen)
    // The page comes to light again here. If it still had a ground, the display would paint that
    // over the pixel.
    client.DestroyWindow(unseen)
    await answer((done) => client.GetInputFocus(done))
    expect(await colour()).toBe(0x123456)
  }),
)

test.runIf(canHaveDisplay())(
  'a press goes past a cut window, also while its browser has just made it whole again',
  () =>
    onOwnDisplay(async () => {
      const display = (await connectX11())!
      const { answer, client, root } = (await openXConnection())!
      onTestFinished(() => (display.close(), client.terminate()))
      const { Kind, Mask, Op } = await answer<XExtensions['shape']>((done) => client.require('shape', done))
      const window = client.AllocID()
      client.CreateWindow(window, root, 0, 0, 1920, 1080, 0, 0, 0, 0, {})
      client.MapWindow(window)
      // The pointer rests in the middle of the screen.
      const pressed = () => answer<{ child: number }>((done) => client.QueryPointer(root, done))
      expect(await pressed()).toMatchObject({ child: window })
      display.setShape(window, [{ x: 0, y: 0, width: 90, height: 90 }])
      await display.pointer()
      // Takes the cut off what is seen, as the browser does. The parts that take presses are cut
      // separately and stay so, hence 0 even before the host has cut it again.
      Mask(Op.Set, Kind.Bounding, window, 0, 0, 0)
      expect(await pressed()).toMatchObject({ child: 0 })
      display.setShape(window, null)
      await display.pointer()
      expect(await pressed()).toMatchObject({ child: window })
    }),
)

test('a display that lets only others in is told from one that does not answer', async () => {
  // Padded because the length of the answer is counted in units of four bytes: 24 characters make
  // the 6 below.
  const reason = 'No protocol specified\n'.padEnd(24, ' ')
  const server = createServer((socket) => {
    socket.on('error', () => {})
    // A refusal in the form of the X protocol: 0 for failed, the length of the reason, version
    // 11.0, the units that follow, then the reason.
    socket.once('data', () => socket.end(Buffer.from([0, reason.length, 11, 0, 0, 0, 6, 0, ...Buffer.from(reason)])))
  })
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const { port } = server.address() as AddressInfo
  // Display n listens on TCP port 6000 + n, so port 40123 would be display 34123.
  vi.stubEnv('DISPLAY', `127.0.0.1:${port - 6000}`)
  const refused = vi.fn<() => void>()
  expect([await connectX11(refused), refused.mock.calls.length]).toEqual([null, 1])
  await new Promise((closed) => server.close(closed))
  // Nobody listens any more: null again, but the count stays at 1, as `refused` is not called for
  // silence.
  expect([await connectX11(refused), refused.mock.calls.length]).toEqual([null, 1])
  vi.unstubAllEnvs()
})
