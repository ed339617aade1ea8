// A browser window without a frame, as paper lies on a desk: exactly where the host puts it, cut to its shape, dragged by what
// its page marks as its caption and resized at its edges.
import type { WindowLayer, WindowLimits, WindowLook } from '../contract.ts'
import { type Rect, type Size, sameRect } from '../../../core/base/rect.ts'
import { fitLimits } from './limits.ts'
import { scaledRect } from '../../../core/window/rects.ts'
import { cardRegion, WINDOW_CORNER_RADIUS } from '../../../core/window/region.ts'
import type { Colour, XDesktop } from './x11.ts'

/** The part of the window that is dragged: its caption, or the edges by their compass points, such as "se". */
export type Grip = '' | 'n' | 'e' | 's' | 'w' | 'ne' | 'nw' | 'se' | 'sw'

export interface BareWindow {
  readonly id: number
  /** The window's own place on the display, as `place` takes it. */
  move(bounds: Rect): { window: number; at: Rect }
  /**
   * It is paper as it comes to light, and only then: later the display would wipe out its picture wherever another window has lain over it for a
   * moment. One that comes back from being minimised is there at `cameBack`. The window system gives it the keyboard: `quietly` refuses that until
   * then.
   */
  setSeen(on: boolean, comesBack?: boolean, quietly?: boolean): void
  cameBack(): void
  setShape(parts: Rect[] | null): void
  setLook(look: WindowLook): void
  setLayer(layer: WindowLayer): void
  /** The page has drawn itself in this size, in pixels of the device. */
  drawn(size: Size): void
  /** Follows the pointer with the window until its button is released. */
  drag(grip: Grip): void
  stop(): void
}

interface Surroundings {
  display: XDesktop
  id: number
  owner: number | null
  /** Pixels of the device for each of the desktop. */
  scale: () => number
  bounds: () => Rect
  limits: () => WindowLimits
  /** The window is about to be moved there by hand. */
  willMove: (to: Rect) => void
  /** It lies there now; `ended` once it stays. */
  moved: (to: Rect, ended: boolean) => void
}

const restMs = 160
/** A busy window system may take this many times as long to put a window where it was told to go. */
const mostRests = 20
/**
 * Where a window grows the browser may show black or scraps of old pictures until its page has drawn that size. Paper lies over them
 * as long; this long at most, should the page never tell.
 */
const drawnAfterMs = 3000
/** The page counts its size in pixels of its own. */
const rounding = 2

export function openBareWindow(around: Surroundings): BareWindow {
  const { display, id, scale } = around
  let seen = false
  let focusable = true
  let clickThrough = false
  let corners = false
  let ground: Colour = [255, 255, 255]
  let sparse = false
  let shape: Rect[] | null = null
  let dragging = false
  let rest: ReturnType<typeof setTimeout> | undefined
  let placedAt: Rect | null = null
  /** Where it lies and was told to go since: the display answers each of them, some time later. */
  let asked = [scaledRect(around.bounds(), scale())]

  /** What the page has drawn last, and what of it is uncovered. Unknown until the window is first seen, which waits for that. */
  let drawn: Size | null = null
  let uncovered: Size | null = null
  let late: ReturnType<typeof setTimeout> | undefined
  function coverUndrawn(): void {
    clearTimeout(late)
    const now = scaledRect(around.bounds(), scale())
    const reaches = ({ width, height }: Size) => width >= now.width - rounding && height >= now.height - rounding
    // What it has lost by shrinking is not there when it grows again.
    const left = (size: Size | null) => ({
      width: Math.min(size?.width ?? now.width, now.width),
      height: Math.min(size?.height ?? now.height, now.height),
    })
    drawn = left(seen ? drawn : null)
    // A window that glides is all paper. What it drew on its way reaches the display late, and the next size cuts it short.
    uncovered = dragging || reaches(drawn) ? drawn : left(uncovered)
    const isWhole = sparse || reaches(uncovered)
    display.coverBeyond(id, isWhole ? null : uncovered, ground)
    if (isWhole) return
    late = setTimeout(() => {
      drawn = null
      coverUndrawn()
    }, drawnAfterMs)
  }

  display.removeFrame(id)
  if (around.owner !== null) display.setOwner(id, around.owner)
  const cut = () => {
    coverUndrawn()
    const { width, height } = scaledRect(around.bounds(), scale())
    const card = corners ? cardRegion({ x: 0, y: 0, width, height }, WINDOW_CORNER_RADIUS * scale()) : null
    const parts = seen ? (shape?.map((part) => scaledRect(part, scale())) ?? card) : []
    display.setShape(id, parts, clickThrough ? [] : parts)
  }
  cut()

  const ask = (bounds: Rect) => {
    const at = scaledRect(bounds, scale())
    if (!asked.some((each) => sameRect(each, at))) asked.push(at)
    return at
  }

  /** What the window system did by itself, such as a drag with Alt held. */
  const placed = (at: Rect) => {
    const own = asked.findIndex((each) => sameRect(each, at))
    if (own >= 0) return void (asked = asked.slice(own))
    if (dragging) return
    // While it is still on its way somewhere, this is an older place.
    if (asked.length === 1) {
      asked = [at]
      placedAt = at
      around.moved(scaledRect(at, 1 / scale()), false)
    }
    settle()
  }
  const watched = display.watchPlace(id, placed).catch(() => null)

  /** In the end it lies where the display says; what went past the limits comes back. */
  function settle(rests = 1) {
    clearTimeout(rest)
    rest = setTimeout(async () => {
      const at = await (await watched)?.lies()
      if (!at || dragging) return
      const isOnItsWay = asked.length > 1 && !sameRect(at, asked.at(-1)!)
      if (isOnItsWay && rests < mostRests) return settle(rests + 1)
      asked = [at]
      placedAt = at
      const to = fitLimits(scaledRect(at, 1 / scale()), around.limits())
      if (!sameRect(scaledRect(to, scale()), at)) {
        placedAt = ask(to)
        display.place([{ window: id, at: placedAt }])
      }
      cut()
      around.moved(to, true)
    }, restMs)
  }

  return {
    id,
    move(bounds) {
      const before = placedAt
      placedAt = ask(bounds)
      if (before?.width !== placedAt.width || before.height !== placedAt.height) cut()
      return { window: id, at: placedAt }
    },
    setSeen(on, comesBack = false, quietly = false) {
      if (on && !seen && !sparse) display.setGround(id, ground)
      seen = on
      display.setFocusable(id, seen && focusable && !(comesBack && quietly))
      cut()
      if (!comesBack) display.setGround(id, null)
    },
    cameBack() {
      display.setFocusable(id, seen && focusable)
      display.setGround(id, null)
    },
    setShape(parts) {
      shape = parts
      cut()
    },
    setLook({ corners: wanted, background, sparse: isSparse = sparse }) {
      ground = colourOf(background) ?? ground
      sparse = isSparse
      if (wanted === undefined) return
      corners = wanted === 'round'
      cut()
    },
    setLayer({ clickThrough: through = clickThrough, focusable: wanted }) {
      clickThrough = through
      cut()
      if (wanted === undefined) return
      focusable = wanted
      display.setFocusable(id, seen && focusable)
    },
    drawn(size) {
      drawn = size
      coverUndrawn()
    },
    drag(grip) {
      if (dragging) return
      const { movable = true, resizable = true } = around.limits()
      if (grip === '' ? !movable : !resizable) return
      dragging = true
      const from = around.bounds()
      let start: { x: number; y: number } | null = null
      display.followPress((at, pressed) => {
        start ??= at
        const [dx, dy] = [(at.x - start.x) / scale(), (at.y - start.y) / scale()]
        const to =
          grip === '' ? { ...from, x: from.x + dx, y: from.y + dy } : resized(from, grip, dx, dy, around.limits())
        const changed = !sameRect(to, around.bounds())
        if (changed) {
          around.willMove(to)
          placedAt = ask(to)
          display.place([{ window: id, at: placedAt }])
        }
        dragging = pressed
        if (changed || !pressed) around.moved(to, !pressed)
        if (changed && grip !== '') cut()
      })
    },
    stop() {
      clearTimeout(rest)
      clearTimeout(late)
      void watched.then((place) => place?.stop())
    },
  }
}

/** Of "#RRGGBB"; null for one that can be seen through. */
export function colourOf(text = ''): Colour | null {
  const digits = /^#([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})$/i.exec(text)?.slice(1)
  if (!digits) return null
  const [red, green, blue] = digits.map((each) => Number.parseInt(each, 16))
  return [red!, green!, blue!]
}

/** The edge opposite of the one that is dragged stays where it is. */
function resized(from: Rect, grip: Grip, dx: number, dy: number, limits: WindowLimits): Rect {
  const wide = grip.includes('e') ? from.width + dx : grip.includes('w') ? from.width - dx : from.width
  const high = grip.includes('s') ? from.height + dy : grip.includes('n') ? from.height - dy : from.height
  // With a fixed shape the height that is dragged sets the width.
  const byHeight = limits.aspect && !/[ew]/.test(grip)
  const { width, height } = fitLimits(
    { ...from, width: Math.round(byHeight ? high * limits.aspect! : wide), height: Math.round(high) },
    limits,
  )
  return {
    x: grip.includes('w') ? from.x + from.width - width : from.x,
    y: grip.includes('n') ? from.y + from.height - height : from.y,
    width,
    height,
  }
}
