// Where a page lies in a picture for sharing.
import type { Size } from '../base/rect.ts'
import { RINGS_OUTSIDE } from '../page/rings.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import type { PageKind } from '../records/types.ts'

export const SHARE_RATIOS = ['9:16', '3:4'] as const
export type ShareRatio = (typeof SHARE_RATIOS)[number]

/** In pixels of a phone's screen; the picture has `SHARE_PIXEL_SCALE` for each. */
const SHARE_FRAMES = {
  '9:16': { width: 360, height: 640, pageW: 312, pageTop: 56, captionGap: 24 },
  '3:4': { width: 360, height: 480, pageW: 257, pageTop: 23, captionGap: 16 },
} satisfies Record<ShareRatio, unknown>
const SHARE_PIXEL_SCALE = 3
const WIDE_PAGE = 312
const CAPTION = { baseline: 10.5, height: 14 }

export const sharePictureSize = (ratio: ShareRatio): Size => ({
  width: SHARE_FRAMES[ratio].width * SHARE_PIXEL_SCALE,
  height: SHARE_FRAMES[ratio].height * SHARE_PIXEL_SCALE,
})

/** In pixels of the picture. */
export interface ShareLayout {
  /** For each unit of the page. */
  readonly k: number
  readonly x: number
  readonly y: number
  /** The caption's baseline, and where it begins. */
  readonly caption: number
  readonly captionLeft: number
}

/** The page is centred together with its rings. */
export function shareLayout(ratio: ShareRatio, kind: PageKind): ShareLayout {
  const { width, height, pageW, pageTop, captionGap } = SHARE_FRAMES[ratio]
  const tall = kind === 'daily'
  const k = (tall ? pageW : WIDE_PAGE) / PAGE_DESIGN_SIZE[kind].width
  const rings = Math.ceil(RINGS_OUTSIDE * k)
  const pageH = PAGE_DESIGN_SIZE[kind].height * k
  const left = (width - (tall ? pageW + rings : WIDE_PAGE)) / 2
  const y = tall ? pageTop : Math.round((height - (rings + pageH + captionGap + CAPTION.height)) / 2) + rings
  return {
    k: k * SHARE_PIXEL_SCALE,
    x: (tall ? left + rings : left) * SHARE_PIXEL_SCALE,
    y: y * SHARE_PIXEL_SCALE,
    caption: Math.round((y + pageH + captionGap + CAPTION.baseline) * SHARE_PIXEL_SCALE),
    captionLeft: left * SHARE_PIXEL_SCALE,
  }
}
