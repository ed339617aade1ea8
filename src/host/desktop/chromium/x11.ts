// What a browser cannot ask of its windows under X11: to have no frame, to be cut to a shape, to stay above the others and to
// move together. Windows go by their numbers, places are in pixels of the device.
import type { XClient, XExtensions } from 'x11'
import type { Point, Rect, Size } from '../../../core/base/rect.ts'
import { openXConnection } from './x11-connection.ts'

export type Colour = readonly [red: number, green: number, blue: number]

export interface XDesktop {
  /** Whether a window manager runs. Without one the browser gives the keyboard to each window that it opens. */
  readonly managed: boolean
  /** The window that bears this title, by its number; null when there is none. */
  find(title: string): Promise<number | null>
  /**
   * The one window of that process that has opened unseen, once it is on the display; null when that can't be told. From then on
   * it is in the care of the host.
   */
  findUnseen(pid: number | undefined): Promise<number | null>
  /** Shows one that opened unseen as an ordinary window, whole and with its frame. */
  reveal(window: number): void
  setState(window: number, state: 'above' | 'skipTaskbar', on: boolean): void
  /** Takes the frame of the window system away. */
  removeFrame(window: number): void
  /** Keeps the window above another, and hides it together with that. */
  setOwner(window: number, owner: number): void
  /** Whether a click gives the window the keyboard. */
  setFocusable(window: number, on: boolean): void
  hasKeyboard(window: number): Promise<boolean>
  /** In one go, so that no window is seen without the others. */
  place(moves: readonly { window: number; at: Rect }[]): void
  /** Only these parts of the window are there, and as much of it takes presses unless `pressed` says less; null for all of it. */
  setShape(window: number, parts: readonly Rect[] | null, pressed?: readonly Rect[] | null): void
  /** What the display fills it with wherever it comes to light. Null leaves that to its program. */
  setGround(window: number, colour: Colour | null): void
  /** Lays a sheet of this colour over all of it beyond a size, whatever its program puts there; null takes the sheet away. */
  coverBeyond(window: number, size: Size | null, colour: Colour): void
  /** Hears where the window lies after every move, whoever moved it. What is heard may be old: `lies` asks for its place now. */
  watchPlace(window: number, listener: (at: Rect) => void): Promise<{ lies(): Promise<Rect | null>; stop(): void }>
  /** Follows the pointer until the left button is released, wherever it goes; `step` hears the last place as well. */
  followPress(step: (at: Point, pressed: boolean) => void): void
  pointer(): Promise<Point & { pressed: boolean }>
  /**
   * Makes windows that the browser opens from now on appear without a frame and without a part to be seen. They are known by
   * another one of the same program, or by a word of their class. A busy display takes its time to hear of it: until this ends,
   * a new window would cover the paper and take the keyboard.
   */
  openUnseen(like: number | string | null): Promise<void>
  close(): void
}

const stateNames = { above: '_NET_WM_STATE_ABOVE', skipTaskbar: '_NET_WM_STATE_SKIP_TASKBAR' }
/** Window managers listen for both kinds of redirected requests on the root window. */
const toWindowManager = 0x180000
const structureNotify = 0x20000
const propertyChange = 0x400000
const substructureNotify = 0x80000
const focusChange = 0x200000
const leftButton = 0x100
const predefined = { window: 33, hints: 35, class: 67, owner: 68 } as const
const fallbackStepMs = 8
const unseenTries = 15
/** A window manager that reads the keys anew, or a busy one, may take seconds until it shows a window that has opened. */
const longestOpeningMs = 10_000
const viewable = 2
/** No part of a window. GNOME takes a window that is cut to no parts at all for a whole one, and shows its last picture. */
const beside = [[-1, -1, 1, 1]]
/** More pixels than any window has. */
const endless = 0x7fff
const none = 0
const focusIn = 9
const focusOut = 10
const fromAnotherWindow = 3
/** Lower numbers stand for no window, or for the one under the pointer. */
const firstWindow = 2
const toParent = 2

/** Null where no X server answers, or after `refused` where one lets only others in. */
export async function connectX11(refused?: () => void): Promise<XDesktop | null> {
  const connection = await openXConnection(refused)
  if (!connection) return null
  const { client, root, answer, atom, resource_mask: ownPart } = connection
  const read = (window: number, name: number) =>
    answer<{ data: Buffer }>((done) => client.GetProperty(0, window, name, 0, 0, 100_000, done)).then(
      (found) => found.data,
      () => Buffer.alloc(0),
    )
  const [list, title, state, above, skipTaskbar, frameHints, ownerPid, manager] = (await Promise.all(
    [
      '_NET_CLIENT_LIST',
      '_NET_WM_NAME',
      '_NET_WM_STATE',
      stateNames.above,
      stateNames.skipTaskbar,
      '_MOTIF_WM_HINTS',
      '_NET_WM_PID',
      '_NET_SUPPORTING_WM_CHECK',
    ].map(atom),
  )) as [number, number, number, number, number, number, number, number]
  const states = { above, skipTaskbar }
  const extension = <Name extends keyof XExtensions>(name: Name) =>
    answer<XExtensions[Name]>((done) => client.require(name, done)).catch(() => null)
  const [shapes, input] = await Promise.all([extension('shape'), extension('xinput')])
  // Every server of today has it.
  if (!shapes) return null
  const motion = listenToMotion(client, root, input)
  const managed = (await read(root, manager)).length > 0

  const placed = new Map<number, (at: Rect) => void>()
  const cuts = new Map<number, Map<number, number[][]>>()
  const sheets = new Map<number, number>()
  let unseenLike: number | string | null = null
  /** Opened so and not yet in the care of the host. */
  const unseen = new Set<number>()
  /** Opened so, and not to have the keyboard yet. */
  const keyless = new Set<number>()
  /** Who had the keyboard before a window opened unseen. */
  let writer: Promise<number> = Promise.resolve(0)
  const keyboardOwner = () =>
    answer<{ focus: number }>((done) => client.GetInputFocus(done)).then(
      ({ focus }) => focus,
      () => 0,
    )
  client.on('event', (event) => {
    if (event.name === 'ConfigureNotify') {
      const { x, y, width, height } = event
      placed.get(event.wid)?.({ x, y, width, height })
    }
    if (event.name === 'PropertyNotify' && event.atom === frameHints && frameless.has(event.wid))
      void keepFrameOff(event.wid)
    if (event.name === 'PropertyNotify' && event.atom === predefined.class) void hideOfClass(event.wid)
    if (event.name === 'ShapeNotify' && !event.shaped) cutAgain(event.window, event.kind)
    if (event.name === 'CreateNotify' && !event.overrideRedirect) openedUnseen(event.wid)
    if (event.name === 'FocusIn') void giveBack(event.wid)
  })

  function openedUnseen(window: number) {
    // Another program may have opened it: all windows of one program share the first part of their numbers.
    if (typeof unseenLike === 'number') return (window & ~ownPart) === (unseenLike & ~ownPart) && hideNew(window)
    if (unseenLike === null) return
    client.ChangeWindowAttributes(window, { eventMask: propertyChange })
    void hideOfClass(window)
  }
  async function hideOfClass(window: number) {
    const found = await read(window, predefined.class)
    if (typeof unseenLike === 'string' && found.includes(unseenLike)) hideNew(window)
  }
  function hideNew(window: number) {
    unseen.add(window)
    // Typed words must not go into a window that nobody sees.
    setFocusable(window, false)
    keyless.add(window)
    void giveBack(window)
    // The display would fill it with a grey of its own until the browser draws.
    client.ChangeWindowAttributes(window, { backgroundPixmap: none })
    removeFrame(window)
    setShape(window, [])
  }

  /** On a busy machine the window manager gives a new window the keyboard before it hears that this one takes none. */
  async function giveBack(window: number) {
    const [before, now] = await Promise.all([writer, keyboardOwner()])
    if (now === window && keyless.has(window) && before >= firstWindow && !keyless.has(before))
      client.SetInputFocus(before, toParent)
  }

  /**
   * The browser takes for granted that each new window has the keyboard, and hears no end of that in one that never had it. Whatever
   * takes the focus in its page would then call the input method away from the word that is being written in another window.
   */
  function tellUnfocused(window: number) {
    for (const type of [focusIn, focusOut]) {
      const event = Buffer.alloc(32)
      event.writeUInt8(type)
      event.writeUInt8(fromAnotherWindow, 1)
      event.writeUInt32LE(window, 4)
      client.SendEvent(window, false, 0, event)
    }
  }

  function reveal(window: number) {
    frameless.delete(window)
    setFocusable(window, true)
    setFrame(window, true)
    setShape(window, null)
  }

  const frameless = new Set<number>()
  function removeFrame(window: number) {
    frameless.add(window)
    client.ChangeWindowAttributes(window, { eventMask: propertyChange | focusChange })
    setFrame(window, false)
  }
  // Flags: only the decorations are given, all or none.
  const setFrame = (window: number, on: boolean) =>
    client.ChangeProperty(0, window, frameHints, frameHints, 32, [2, 0, Number(on), 0, 0])
  /** The browser asks for a frame when its window first shows. */
  async function keepFrameOff(window: number) {
    const hints = await read(window, frameHints)
    // It may have been revealed meanwhile.
    if (frameless.has(window) && hints.length >= 12 && hints.readUInt32LE(8) !== 0) removeFrame(window)
  }
  // Flags: only whether it takes the keyboard is given.
  function setFocusable(window: number, on: boolean) {
    if (on) keyless.delete(window)
    client.ChangeProperty(0, window, predefined.hints, predefined.hints, 32, [1, Number(on), 0, 0, 0, 0, 0, 0, 0])
  }
  const setShape: XDesktop['setShape'] = (window, parts, pressed = parts) => {
    cut(window, shapes.Kind.Bounding, parts)
    cut(window, shapes.Kind.Input, pressed)
  }
  function cut(window: number, kind: number, parts: readonly Rect[] | null) {
    const { Op, Mask, Rectangles, SelectInput } = shapes!
    const known = cuts.get(window) ?? new Map<number, number[][]>()
    if (known.size === 0) SelectInput(window, 1)
    cuts.set(window, known)
    if (parts === null) {
      known.delete(kind)
      return Mask(Op.Set, kind, window, 0, 0, 0)
    }
    const rectangles = parts.length > 0 ? parts.map(({ x, y, width, height }) => [x, y, width, height]) : beside
    known.set(kind, rectangles)
    Rectangles(Op.Set, kind, window, 0, 0, rectangles)
  }
  /**
   * The browser makes a window whole again whenever it is moved or sized. It spares the parts that take presses: these would go to a window
   * that nobody sees there until the window manager, too, has heard of its shape.
   */
  function cutAgain(window: number, kind: number) {
    const rectangles = cuts.get(window)?.get(kind)
    if (rectangles) shapes!.Rectangles(shapes!.Op.Set, kind, window, 0, 0, rectangles)
  }
  async function pointer() {
    const { rootX, rootY, keyMask } = await answer<{ rootX: number; rootY: number; keyMask: number }>((done) =>
      client.QueryPointer(root, done),
    )
    return { x: rootX, y: rootY, pressed: (keyMask & leftButton) !== 0 }
  }

  async function topWindows(): Promise<number[]> {
    const managed = await read(root, list)
    // Without a window manager nobody keeps a list.
    return managed.length > 0
      ? Array.from({ length: managed.length / 4 }, (_, index) => managed.readUInt32LE(4 * index))
      : (await answer<{ children: number[] }>((done) => client.QueryTree(root, done))).children
  }
  /** Null for one of another process, or that has closed. */
  async function isShownBy(window: number, pid: number | undefined): Promise<boolean | null> {
    const [owner, attributes] = await Promise.all([
      read(window, ownerPid),
      answer<{ mapState: number }>((done) => client.GetWindowAttributes(window, done)).catch(() => null),
    ])
    const isOwn = attributes && owner.length >= 4 && owner.readUInt32LE(0) === pid
    return isOwn ? attributes.mapState === viewable : null
  }

  return {
    managed,
    async find(wanted) {
      for (const id of await topWindows()) if ((await read(id, title)).toString() === wanted) return id
      return null
    },
    async findUnseen(pid) {
      const end = Date.now() + longestOpeningMs
      let isComing = false
      for (let tries = 0; tries < unseenTries || (isComing && Date.now() < end); tries++) {
        const opened = await Promise.all([...unseen].map(async (id) => ({ id, shown: await isShownBy(id, pid) })))
        const [found, another] = opened.filter(({ shown }) => shown)
        if (another) return null
        if (found) {
          unseen.delete(found.id)
          tellUnfocused(found.id)
          return found.id
        }
        isComing = opened.some(({ shown }) => shown === false)
        await new Promise((done) => setTimeout(done, fallbackStepMs))
      }
      return null
    },
    reveal,
    setState: (window, name, on) =>
      connection.message(root, toWindowManager, { window, type: state, data: [Number(on), states[name], 0, 1] }),
    removeFrame,
    setOwner: (window, owner) => client.ChangeProperty(0, window, predefined.owner, predefined.window, 32, [owner]),
    setFocusable,
    hasKeyboard: async (window) => (await keyboardOwner()) === window,
    place(moves) {
      for (const { window, at } of moves) client.ConfigureWindow(window, at)
    },
    setShape,
    setGround: (window, colour) =>
      client.ChangeWindowAttributes(window, colour ? { backgroundPixel: pixelOf(colour) } : { backgroundPixmap: none }),
    coverBeyond(window, size, colour) {
      let sheet = sheets.get(window)
      if (size === null) {
        if (sheet !== undefined) client.DestroyWindow(sheet)
        return void sheets.delete(window)
      }
      const { Bounding, Input } = shapes.Kind
      const isNew = sheet === undefined
      if (isNew) {
        sheets.set(window, (sheet = client.AllocID()))
        const ground = { backgroundPixel: pixelOf(colour) }
        client.CreateWindow(sheet, window, 0, 0, endless, endless, 0, 0, 0, 0, ground)
        shapes.Rectangles(shapes.Op.Set, Input, sheet, 0, 0, [])
      }
      const [width, height] = [Math.floor(size.width), Math.floor(size.height)]
      shapes.Rectangles(shapes.Op.Set, Bounding, sheet!, 0, 0, [
        [width, 0, endless - width, endless],
        [0, height, width, endless - height],
      ])
      if (isNew) client.MapWindow(sheet!)
    },
    async watchPlace(window, listener) {
      unseen.delete(window)
      // The window system puts a window of its own around ours; only that one is told where it lies.
      let outermost = window
      for (let parent = window; parent !== root;) {
        outermost = parent
        parent = (await answer<{ parent: number }>((done) => client.QueryTree(outermost, done))).parent
      }
      client.ChangeWindowAttributes(outermost, { eventMask: structureNotify })
      placed.set(outermost, listener)
      return {
        lies: () =>
          answer<{ xPos: number; yPos: number; width: number; height: number }>((done) =>
            client.GetGeometry(outermost, done),
          ).then(
            ({ xPos: x, yPos: y, width, height }) => ({ x, y, width, height }),
            () => null,
          ),
        stop: () => void placed.delete(outermost),
      }
    },
    followPress(step) {
      let asking = false
      let again = false
      const look = async () => {
        if (asking) return void (again = true)
        asking = true
        const at = await pointer()
        asking = false
        if (!at.pressed) stop()
        step(at, at.pressed)
        if (again && at.pressed) {
          again = false
          void look()
        }
      }
      const stop = motion(() => void look())
      void look()
    },
    pointer,
    async openUnseen(like) {
      unseenLike = like
      client.ChangeWindowAttributes(root, { eventMask: like === null ? 0 : substructureNotify })
      if (like !== null) return void (await (writer = keyboardOwner()))
      // What the host does not cut to a shape itself is an ordinary window.
      for (const window of unseen) reveal(window)
      unseen.clear()
    },
    close: () => client.terminate(),
  }
}

/** Opaque also in a window that can be seen through. */
const pixelOf = ([red, green, blue]: Colour): number => (0xff000000 | (red << 16) | (green << 8) | blue) >>> 0

type Motion = (heard: () => void) => () => void

/** Hears every movement of the pointer, also while a page holds it. */
function listenToMotion(client: XClient, root: number, input: XExtensions['xinput'] | null): Motion {
  if (!input)
    return (heard) => {
      const timer = setInterval(heard, fallbackStepMs)
      return () => clearInterval(timer)
    }
  const { RawMotion, RawButtonRelease } = input.EventMask
  const select = (mask: number) => input.XISelectEvents(root, [{ deviceId: input.AllMasterDevices, mask }])
  let listener: (() => void) | null = null
  client.on('event', ({ name }) => {
    if (name === 'XIRawMotion' || name === 'XIRawButtonRelease') listener?.()
  })
  return (heard) => {
    listener = heard
    select(RawMotion | RawButtonRelease)
    return () => {
      listener = null
      select(0)
    }
  }
}
