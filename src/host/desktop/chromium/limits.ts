// Browser windows know no limits of their own: what the user dragged past them is corrected afterwards.
import type { WindowLimits } from '../contract.ts'
import type { Rect } from '../../../core/base/rect.ts'

export function fitLimits(bounds: Rect, { least, most, aspect }: WindowLimits): Rect {
  const within = (value: number, low = 1, high = Number.POSITIVE_INFINITY) => Math.min(Math.max(value, low), high)
  let width = within(bounds.width, least?.width, most?.width)
  let height = within(bounds.height, least?.height, most?.height)
  if (aspect) {
    height = within(Math.round(width / aspect), least?.height, most?.height)
    width = Math.round(height * aspect)
  }
  return { ...bounds, width, height }
}
