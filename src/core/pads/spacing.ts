// Distances and times that every place with memo pads shares: the paper, the drawer, the desk beside the planner.

/** Pixels, unless a row says otherwise. */
export const MEMO_SPACING = {
  innerGap: 8,
  slotGap: 16,
  colGap: 16,
  rowGap: 16,
  cascade: 24,
  stack: 24,
  /** Thousandths of the page height: the pads of a day begin at the paper's middle. */
  split: 500,
  /** A pointer that moved no further than this has clicked. */
  dragSlop: 4,
  guideMin: 240,
  guidePad: 24,
  tabW: 28,
  /** Thousandths of the page height, as is `pull`. */
  defaultDx: 30,
  pull: { keep: 400, rate: 0.25, max: 600 },
} as const

/** Milliseconds. */
export const MEMO_TIMING = {
  peelLift: 120,
  peelRelease: 150,
  stuckLift: 100,
  stuckRelease: 160,
  decoLift: 90,
  decoRelease: 110,
  pressDown: 90,
  decoPress: 80,
  settle: 130,
  decoSettle: 140,
  glueFlash: 120,
  sheen: 160,
  snapBack: 240,
  snapBackSettle: 140,
  zoneMove: 220,
  drawerReturn: 160,
  holdPeel: 250,
  carrySmooth: 90,
  dayFade: 200,
  reduced: 120,
  tuck: 180,
  sizeSwap: 120,
} as const

/** When a press becomes a long press (milliseconds) or a drag (pixels). */
export const PAD_PRESS = {
  mouse: { hold: null, slop: MEMO_SPACING.dragSlop },
  ios: { hold: 500, slop: 10 },
  android: { hold: 480, slop: 16 },
} as const

/** The top of the window moves the window: an item under it could not be taken up again. */
export const TOP_BAND_PX = 24

/** How many units at the top of a page lie under a band of the window that ends at `bandBottom`. */
export function topBandUnits(bandBottom: number, pageTop: number, scale: number): number {
  return scale > 0 && bandBottom > pageTop ? Math.ceil((bandBottom - pageTop) / scale) : 0
}

/** Page units that an arrow key moves an item, and with Shift. */
export const NUDGE_STEPS = { plain: 10, shift: 50 } as const
