// The sheet at the foot of a tablet that pads and stickers are taken from. Pixels and milliseconds.
import { clamp } from '../../base/numbers.ts'
import { type Rect, rectBottom, rectMidX, rectXYWH } from '../../base/rect.ts'

export const DECORATE_SHEET = {
  side: 16,
  bottom: 12,
  maxW: 960,
  hMin: 216,
  hMax: 300,
  hRate: 0.32,
  radius: 20,
} as const
export const MEMO_MENU_TIMING = { menuOut: 200 } as const

export function decorateSheetRect(visible: Rect): Rect {
  const { side, bottom, maxW, hMin, hMax, hRate } = DECORATE_SHEET
  const width = Math.min(visible.width - 2 * side, maxW)
  const height = clamp(hRate * visible.height, hMin, hMax)
  return rectXYWH(rectMidX(visible) - width / 2, rectBottom(visible) - bottom - height, width, height)
}
