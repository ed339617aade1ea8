// Marks that look drawn by hand, as path texts in page units: the same on screen, on a printed sheet and in pictures.

import { twoDecimals } from '../base/numbers.ts'
import { rectXYWH, type Rect } from '../base/rect.ts'
import type { Mark } from '../records/types.ts'

const point = (x: number, y: number) => `${twoDecimals(x)} ${twoDecimals(y)}`

export function boxPath({ x, y, width, height }: Rect): string {
  return `M${point(x, y)}H${twoDecimals(x + width)}V${twoDecimals(y + height)}H${twoDecimals(x)}Z`
}

/**
 * The stroke of a broad highlighter pen over a rectangle, with leaning ends. An upright stroke runs from the bottom to the top.
 * Callers fill it with a translucent colour.
 */
export function highlightStroke(rect: Rect, vertical = false, tinyAsBox = true): string {
  const length = vertical ? rect.height : rect.width
  const h = vertical ? rect.width : rect.height
  if (tinyAsBox && length <= 3) return boxPath(rect)
  const at = (along: number, across: number) =>
    vertical ? point(rect.x + across, rect.y + rect.height - along) : point(rect.x + along, rect.y + across)
  return (
    `M${at(1, 0.18 * h)}L${at(length - 2, 0.1 * h)}Q${at(length + 0.12 * h, 0.5 * h)} ${at(length, 0.86 * h)}` +
    `L${at(2, 0.94 * h)}Q${at(-0.08 * h, 0.55 * h)} ${at(1, 0.18 * h)}Z`
  )
}

/** The ellipse inside a rectangle, as two half arcs. */
export function ellipsePath({ x, y, width, height }: Rect): string {
  const arc = `A${point(width / 2, height / 2)} 0 1 0 `
  const middle = y + height / 2
  return `M${point(x, middle)}${arc}${point(x + width, middle)}${arc}${point(x, middle)}`
}

/** A star with five points whose height is centred on cy. */
export function starPath(cx: number, cy: number, size: number): string {
  const outer = 0.545 * size
  const middle = cy + (outer - outer * Math.cos(Math.PI / 5)) / 2
  const corners = Array.from({ length: 10 }, (_, corner) => {
    const angle = (corner * Math.PI) / 5 - Math.PI / 2
    const radius = corner % 2 === 0 ? outer : outer / 2
    return point(cx + radius * Math.cos(angle), middle + radius * Math.sin(angle))
  })
  return `M${corners.join('L')}Z`
}

/** A circle drawn with a pen: it ends a little inside of where it began. */
export function handCirclePath(x: number, y: number, r: number): string {
  return (
    `M${point(x - r, y + 1)}C${point(x - r, y - 0.62 * r)} ${point(x - 0.5 * r, y - r - 1)} ${point(x + 1, y - r)}` +
    `C${point(x + 0.6 * r, y - r + 1)} ${point(x + r + 1, y - 0.5 * r)} ${point(x + r, y + 2)}` +
    `C${point(x + r - 1, y + 0.6 * r)} ${point(x + 0.5 * r, y + r)} ${point(x - 2, y + r)}` +
    `C${point(x - 0.6 * r, y + r - 1)} ${point(x - r - 2, y + 0.4 * r)} ${point(x - r + 3, y - 0.3 * r)}`
  )
}

export function roundedRectPath({ x, y, width, height }: Rect, radius: number): string {
  const r = Math.min(radius, width / 2, height / 2)
  const [right, bottom] = [x + width, y + height]
  const corner = (toX: number, toY: number) => `A${point(r, r)} 0 0 1 ${point(toX, toY)}`
  return (
    `M${point(x + r, y)}H${twoDecimals(right - r)}${corner(right, y + r)}V${twoDecimals(bottom - r)}${corner(right - r, bottom)}` +
    `H${twoDecimals(x + r)}${corner(x, bottom - r)}V${twoDecimals(y + r)}${corner(x + r, y)}Z`
  )
}

/** A small flag with a swallow's tail, from the top of its pole. */
export function flagPaths(x: number, y: number, height: number): { pole: string; pennant: string } {
  const unit = height / 23
  const at = (across: number, down: number) => point(x + across * unit, y + down * unit)
  return {
    pole: roundedRectPath(rectXYWH(x, y, 3 * unit, height), 1.5 * unit),
    pennant: `M${at(2, 0)}L${at(15, 0)}L${at(11.5, 5.5)}L${at(15, 11)}L${at(2, 11)}Z`,
  }
}

/** The line through a struck text whose glyphs stand in a box of that height. */
export function strikeStroke(x: number, top: number, width: number, height: number): string {
  return (
    `M${point(x - 0.12 * height, top + 0.58 * height)}` +
    `Q${point(x + 0.5 * width, top + 0.51 * height)} ${point(x + width + 0.12 * height, top + 0.5 * height)}`
  )
}

export const strikeWidth = (height: number) => Math.max(1.4, 0.075 * height)
export const STRIKE_OPACITY = 0.92

/** The sign of a mark inside a check box; only its outline is drawn. */
export function taskMarkPath(mark: Mark, box: Rect): string {
  const inner = rectXYWH(box.x + 0.12 * box.width, box.y + 0.12 * box.height, 0.76 * box.width, 0.76 * box.height)
  const { x, y, width, height } = inner
  const [right, bottom, middle] = [x + width, y + height, y + height / 2]
  if (mark === 2) {
    const base = bottom - 0.04 * height
    return `M${point(x + width / 2, y)}L${point(right, base)}L${point(x, base)}Z`
  }
  if (mark === 3) return `M${point(x, y)}L${point(right, bottom)}M${point(right, y)}L${point(x, bottom)}`
  if (mark === 4) {
    const neck = right - 0.4 * width
    const head = `M${point(neck, y + 0.1 * height)}L${point(right, middle)}L${point(neck, bottom - 0.1 * height)}`
    return `M${point(x, middle)}H${twoDecimals(right)}${head}`
  }
  return ellipsePath(inner)
}
