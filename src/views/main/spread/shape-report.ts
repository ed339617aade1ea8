// Tells the host the outline of the two pages, together with whatever lies over the gutter or over a missing page.
import { type Rect, rectBottom, rectRight, type Size } from '../../../core/base/rect.ts'
import { spreadHalves } from '../../../core/page/spread.ts'
import { deskSpreadDragBands } from '../../../core/window/leaf-spans.ts'
import type { Run, Span, SpreadShape } from '../../../core/window/spread-region.ts'
import type { SoloControl, SpreadSides } from './solo-control.ts'

const MEASURE_AFTER_MS = 120
/** They belong to the book, or are not seen: a text area may only take the keys for a page. */
const NOT_OVER_IT = '[data-desk-spread], .wc-band, .wc-caption, .wc-veil, textarea, script, style'

const UNSEEN = /^rgba\(.*, 0\)$/
const SEE_THROUGH = /^rgba\(.*, 0(\.\d+)?\)$/

export function spreadShapeOf(
  size: Size,
  { left, right, closing, outlines }: SpreadSides,
  over: readonly Rect[],
): SpreadShape {
  const { width, height } = size
  const { verso, recto } = spreadHalves(size)
  const open: Run = [left ? verso.width : 0, right ? recto.x : width]
  const there = over.filter((box) => box.x < open[1] && rectRight(box) > open[0])
  return {
    width,
    height,
    left,
    right,
    covered: [],
    spans: [
      // Not a pixel more than what lies there: the window's own ground would show beside it.
      ...there.map((box): Span => [Math.ceil(box.y), Math.floor(rectBottom(box)), box.x, rectRight(box)]),
      ...deskSpreadDragBands(outlines, height, [open]),
    ],
    coilOnEmpty: !closing,
  }
}

/** The boxes of all that is painted outside the book. Asking for what lies at a point would miss all that takes no presses. */
function paintedBoxes(elements: Iterable<Element>, around: Rect | null = null): Rect[] {
  return [...elements].flatMap((element) => {
    if (element.matches(NOT_OVER_IT)) return []
    const { display, visibility, backgroundColor, backgroundImage, overflow } = getComputedStyle(element)
    if (display === 'none') return []
    const isDrawing = element.matches('svg, img, canvas')
    const { x, y, width, height } = element.getBoundingClientRect()
    // What darkens the whole window behind a dialog would only show the window's own ground in the gutter.
    const clear = width >= innerWidth && height >= innerHeight ? SEE_THROUGH : UNSEEN
    const isFilled = backgroundImage !== 'none' || !clear.test(backgroundColor)
    if (visibility === 'hidden' || !(isDrawing || isFilled)) return paintedBoxes(element.children, around)
    const box = { x, y, width, height }
    const isInside =
      around && x >= around.x && y >= around.y && x + width <= rectRight(around) && y + height <= rectBottom(around)
    const own = isInside || width * height === 0 ? [] : [box]
    if (isDrawing) return own
    // What scrolls keeps its content inside, but for a panel fixed to the window: a submenu hangs out of its menu.
    const beyond = overflow === 'visible' ? element.children : element.querySelectorAll('.qm-float')
    return [...own, ...paintedBoxes(beyond, isInside ? around : box)]
  })
}

export interface ShapeReport {
  /** Sends the shape once more if the host has refused it. */
  askAgain(): void
  stop(): void
}

export function reportSpreadShape(
  size: Size,
  { sides }: SoloControl,
  setShape: (shape: SpreadShape) => Promise<boolean>,
  applied: (on: boolean) => void,
): ShapeReport {
  const listeners = new AbortController()
  const { signal } = listeners
  let over = paintedBoxes(document.body.children)
  let sent = ''
  let refused = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function send(): void {
    const shape = spreadShapeOf(size, sides.getState(), over)
    const text = JSON.stringify(shape)
    if (text === sent) return
    sent = text
    void setShape(shape)
      .catch(() => false)
      .then((done) => {
        if (signal.aborted || sent !== text) return
        refused = !done
        applied(done)
      })
  }

  function changed(target: EventTarget | null): void {
    const element = target instanceof Element ? target : target instanceof Node ? target.parentElement : null
    if (element?.closest(NOT_OVER_IT)) return
    timer ??= setTimeout(() => {
      timer = undefined
      over = paintedBoxes(document.body.children)
      send()
    }, MEASURE_AFTER_MS)
  }

  const changes = new MutationObserver((records) => records.forEach(({ target }) => changed(target)))
  changes.observe(document.body, {
    subtree: true,
    childList: true,
    attributeFilter: ['class', 'style', 'open', 'hidden'],
  })
  // A menu grows into its place.
  for (const name of ['animationend', 'transitionend'])
    addEventListener(name, ({ target }) => changed(target), { signal })
  const stopFollowing = sides.subscribe(send)
  send()

  return {
    askAgain() {
      if (refused) sent = ''
      send()
    },
    stop() {
      listeners.abort()
      changes.disconnect()
      stopFollowing()
      clearTimeout(timer)
    },
  }
}
