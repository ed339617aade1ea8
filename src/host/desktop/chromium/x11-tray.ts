// The program's icon in the tray of an X11 desktop: a small window that the tray takes in.
import type { Point, Size } from '../../../core/base/rect.ts'
import { type IconPixels, readIconPixels } from '../icon.ts'
import type { XConnection } from './x11-connection.ts'

export interface XTray {
  /** Whether the desktop has a tray now. */
  isThere(): boolean
  /** False without a tray. */
  show(name: string): boolean
  remove(): void
}

interface Listeners {
  clicked(): void
  /** In pixels of the device. */
  menuAsked(at: Point): void
}

const events = { buttonPress: 0x4, buttonRelease: 0x8, exposure: 0x8000, structure: 0x20000 } as const
const predefined = { text: 31, name: 39, sizes: 40, sizeHints: 41, class: 67 } as const
const usualSize = 24
const leastSize = 16
const parentsGround = 1
const wholePixels = 2

export async function createXTray(connection: XConnection, iconFile: string, hear: Listeners): Promise<XTray> {
  const { client, root, answer, atom } = connection
  const [selection, opcode, manager, embedding] = (await Promise.all(
    ['_NET_SYSTEM_TRAY_S0', '_NET_SYSTEM_TRAY_OPCODE', 'MANAGER', '_XEMBED_INFO'].map(atom),
  )) as [number, number, number, number]
  let owner = 0
  let name: string | null = null
  let icon: { readonly window: number; readonly pen: number; size: Size; docked: boolean } | null = null
  let pictures: Promise<IconPixels[]> | undefined

  function follow(next: number): void {
    owner = next
    if (owner) client.ChangeWindowAttributes(owner, { eventMask: events.structure })
    dock()
  }

  function undock(): void {
    if (!icon) return
    client.FreeGC(icon.pen)
    client.DestroyWindow(icon.window)
    icon = null
  }

  function dock(): void {
    undock()
    if (!owner || name === null) return
    const [window, pen] = [client.AllocID(), client.AllocID()]
    icon = { window, pen, size: { width: usualSize, height: usualSize }, docked: false }
    const eventMask = events.buttonPress | events.buttonRelease | events.exposure | events.structure
    client.CreateWindow(window, root, 0, 0, usualSize, usualSize, 0, 0, 0, 0, {
      backgroundPixmap: parentsGround,
      eventMask,
    })
    client.CreateGC(pen, window, {})
    client.ChangeProperty(0, window, predefined.name, predefined.text, 8, name)
    client.ChangeProperty(0, window, predefined.class, predefined.text, 8, 'quillmoor\0Quillmoor\0')
    // Flags: only the least size is given. Without one a tray makes it a single pixel wide.
    const hints = [16, 0, 0, 0, 0, usualSize, usualSize, ...Array<number>(11).fill(0)]
    client.ChangeProperty(0, window, predefined.sizes, predefined.sizeHints, 32, hints)
    // Version 0; it wants to be seen.
    client.ChangeProperty(0, window, embedding, embedding, 32, [0, 1])
    connection.message(owner, 0, { window: owner, type: opcode, data: [0, 0, window] })
  }

  /** The window has no see-through pixels: the picture is mixed into the tray's ground. */
  async function draw(): Promise<void> {
    const all = await (pictures ??= readIconPixels(iconFile))
    if (!icon) return
    const { window, pen, size: room } = icon
    const side = Math.min(room.width, room.height)
    if (side < leastSize) return
    const { size, pixels } = all.findLast((each) => each.size <= side)!
    const [x, y] = [(room.width - size) >> 1, (room.height - size) >> 1]
    client.ClearArea(window, 0, 0, 0, 0, 0)
    const { data, depth } = await answer<{ data: Buffer; depth: number }>((done) =>
      client.GetImage(wholePixels, window, x, y, size, size, 0xffffffff, done),
    )
    if (icon?.window !== window || data.length !== pixels.length) return
    for (let at = 0; at < data.length; at += 4)
      for (const colour of [at, at + 1, at + 2])
        data[colour] = data[colour]! + ((pixels[colour]! - data[colour]!) * pixels[at + 3]!) / 255
    client.PutImage(wholePixels, window, pen, size, size, x, y, 0, depth, data)
  }

  let drawing = Promise.resolve()
  // What cannot be read is not on the screen, and is asked for again when it is.
  const drawSoon = () => void (drawing = drawing.then(draw).catch(() => {}))

  client.on('event', (event) => {
    if (event.name === 'ClientMessage' && event.message_type === manager && event.data[1] === selection)
      return follow(event.data[2]!)
    if (event.name === 'DestroyNotify' && event.wid === owner) return follow(0)
    if (event.wid !== icon?.window) return
    if (event.name === 'Expose') drawSoon()
    if (event.name === 'ConfigureNotify') {
      icon.size = { width: event.width, height: event.height }
      drawSoon()
    }
    if (event.name === 'ReparentNotify') {
      // A tray that ends leaves its icons lying on the desktop.
      if (event.parent === root && icon.docked) undock()
      else icon.docked = event.parent !== root
    }
    if (event.name === 'ButtonRelease' && event.keycode === 1) hear.clicked()
    if (event.name === 'ButtonRelease' && event.keycode === 3) hear.menuAsked({ x: event.rootx, y: event.rooty })
  })
  // A tray that starts later says so to the root window.
  client.ChangeWindowAttributes(root, { eventMask: events.structure })
  follow(await answer<number>((done) => client.GetSelectionOwner(selection, done)))

  return {
    isThere: () => owner !== 0,
    show(next) {
      if (!owner) return false
      name = next
      dock()
      return true
    },
    remove() {
      name = null
      undock()
    },
  }
}
