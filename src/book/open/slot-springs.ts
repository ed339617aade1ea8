// Springs that carry a page from the place where it was shown to the one where it belongs now.

import type { Rect, Size } from '../../core/base/rect.ts'

export interface Spring {
  /** Seconds of one swing. */
  readonly response: number
  /** 1 comes to rest without swinging over. */
  readonly damping: number
}

export const SPRING_SOFT: Spring = { response: 0.32, damping: 1 }
export const SPRING_BOUNCE: Spring = { response: 0.34, damping: 0.78 }
export const SPRING_SLOT: Spring = { response: 0.5, damping: 0.82 }

/** How far a spring let go at 1 is from its rest after so many seconds. */
export function springValue({ response, damping }: Spring, time: number): number {
  const omega = (2 * Math.PI) / Math.max(0.05, response)
  const ratio = Math.max(0, damping)
  if (ratio >= 1) return (1 + omega * time) * Math.exp(-omega * time)
  const swing = omega * Math.sqrt(1 - ratio * ratio)
  const decay = Math.exp(-ratio * omega * time)
  return decay * (Math.cos(swing * time) + ((ratio * omega) / swing) * Math.sin(swing * time))
}

const STEP_S = 1 / 120

/** When the spring stays closer to its rest than the threshold. */
export function springSettleTime(spring: Spring, threshold = 0.002, longest = 1.6): number {
  let last = 0
  for (let step = 0; step * STEP_S <= longest; step++)
    if (Math.abs(springValue(spring, step * STEP_S)) > threshold) last = step * STEP_S
  return Math.min(longest, last + STEP_S)
}

/** The spring in even steps, for an animation of `duration` milliseconds. */
export function springKeyframes(spring: Spring, rate = 60): { readonly duration: number; readonly values: number[] } {
  const seconds = springSettleTime(spring)
  const steps = Math.max(2, Math.ceil(seconds * rate))
  const values = Array.from({ length: steps + 1 }, (_, index) =>
    index === steps ? 0 : springValue(spring, (index / steps) * seconds),
  )
  return { duration: seconds * 1000, values }
}

export const lerp = (a: number, b: number, t: number): number => a + (b - a) * t

/** From `b` at 0 to `a` at 1. */
export function lerpRect(a: Rect, b: Rect, t: number): Rect {
  return {
    x: lerp(b.x, a.x, t),
    y: lerp(b.y, a.y, t),
    width: lerp(b.width, a.width, t),
    height: lerp(b.height, a.height, t),
  }
}

export function roundTo(value: number, digits = 2): number {
  return Math.round(value * 10 ** digits) / 10 ** digits
}

/** Shows an element that is laid out in one place in another; its origin is the top left corner. */
export function rectTransform(layout: Rect, shown: Rect): string {
  const scale = layout.width > 0 ? shown.width / layout.width : 1
  const [x, y] = [shown.x - layout.x * scale, shown.y - layout.y * scale]
  return `translate(${roundTo(x)}px, ${roundTo(y)}px) scale(${roundTo(scale, 5)})`
}

/** An element laid out at `to` springs there from `from`. One that is new also fades in. */
export function springSlotFrames(from: Rect, to: Rect, spring: Spring = SPRING_SLOT, startOpacity?: number) {
  const { duration, values } = springKeyframes(spring)
  const last = values.length - 1
  const frames = values.map((value, index) => ({
    offset: index / last,
    transform: rectTransform(to, lerpRect(from, to, value)),
    ...(startOpacity === undefined
      ? {}
      : { opacity: lerp(startOpacity, 1, Math.min(1, index / Math.max(1, 0.35 * last))) }),
  }))
  return { frames, duration }
}

/** The largest rectangle of that shape, in the middle of the area. */
export function fitRectInRect(area: Rect, shape: Size): Rect {
  const scale = Math.min(area.width / shape.width, area.height / shape.height)
  const [width, height] = [shape.width * scale, shape.height * scale]
  return { x: area.x + (area.width - width) / 2, y: area.y + (area.height - height) / 2, width, height }
}

export function sameAspect(a: Size, b: Size): boolean {
  const wanted = b.width / b.height
  return Math.abs(a.width / a.height - wanted) < 0.005 * wanted
}

export function nearlyEqualRects(a: Rect, b: Rect, tolerance = 0.5): boolean {
  return (['x', 'y', 'width', 'height'] as const).every((name) => Math.abs(a[name] - b[name]) < tolerance)
}

/** The rectangle as it is seen under the element's own transform. */
export function rectUnderTransform(element: Element, rect: Rect): Rect {
  const { transform } = getComputedStyle(element)
  if (!transform || transform === 'none') return rect
  const { a, d, e, f } = new DOMMatrixReadOnly(transform)
  return { x: e + rect.x * a, y: f + rect.y * d, width: rect.width * a, height: rect.height * d }
}
