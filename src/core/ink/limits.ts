// The measures of handwriting. An ink unit is a unit of the page, or a thousandth of a pad's width; strokes are stored in quarters of it.

export const InkLimits = {
  version: 1,
  quarter: 4,
  simplifyTol: 2,
  maxPointsPerStroke: 2000,
  maxStrokesPerGroup: 200,
  /** A stroke joins a group only up to this length of its text. */
  maxGroupChars: 16_000,
  decodeMaxChars: 65_536,
  /** Of both parts of a page together. */
  pageChars: 131_072,
  padChars: 32_768,
  joinIdleMs: 3000,
  joinInflate: 76,
  commitIdleMs: 2000,
  /** In thousandths. */
  scale: { min: 250, usual: 1000, max: 4000 },
  maxCoord: 16_777_216,
  maxWidth: 4000,
  markerAlpha: 0.35,
  /** The share of its width that a pen keeps without any pressure. */
  pressureMin: 0.35,
  widths: { thin: 10, mid: 16, thick: 24, marker: 72 },
  colors: { black: '34333A', blue: '2F6FD0', red: 'D9483B', green: '2E8B57', yellow: 'FFE45C', pink: 'FF9EC7' },
  /** These two are screen pixels. */
  eraseRadius: 8,
  hitSlop: 6,
} as const

/** The planner's highlighters on a diary. A straight stripe lies `straightAt` of a row above its rule. */
export const DIARY_PAINT = { widths: { thin: 92, mid: 168, thick: 260 }, straightAt: 0.3 } as const

export const PEN_COLOURS = ['black', 'blue', 'red', 'green'] as const
export const MARKER_COLOURS = ['yellow', 'pink'] as const
export const INK_WIDTHS = ['thin', 'mid', 'thick'] as const
export const INK_TOOLS = ['pen', 'marker', 'eraser', 'paint'] as const

export type InkWidth = (typeof INK_WIDTHS)[number]
export type InkTool = (typeof INK_TOOLS)[number]

export function inkFits(target: 'page' | 'pad', usedChars: number, addedChars: number): boolean {
  return usedChars + addedChars <= (target === 'pad' ? InkLimits.padChars : InkLimits.pageChars)
}
