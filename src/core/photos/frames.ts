// The five frames of the diary's photos: where the picture shows, and what is drawn round it.
import { roundHalfAway } from '../base/text.ts'
import { thousandths } from '../page/regions.ts'
import { type FrameTone, type PhotoFrame, toneIn } from './record.ts'

type Numbers<Name extends string> = Readonly<Record<Name, number>>
export type FrameWindow = Numbers<'x' | 'y' | 'w' | 'h'>

/** Colours are six hex digits. */
export type FramePart =
  | ({ readonly k: 'shadow' } & Numbers<'dy' | 'blur' | 'alpha'>)
  | { readonly k: 'photo' }
  | ({ readonly k: 'edge' | 'inner' | 'bevel'; readonly color: string } & Numbers<'lw' | 'alpha'>)
  | { readonly k: 'card'; readonly fill: string; readonly radius: number }
  | { readonly k: 'poly'; readonly fill: string; readonly pts: readonly (readonly [x: number, y: number])[] }
  | ({ readonly k: 'lip'; readonly stroke: string; readonly lw: number } & FrameWindow)
  | ({ readonly k: 'mat'; readonly fill: string } & FrameWindow)
  | { readonly k: 'ticket'; readonly fill: string; readonly radius: number; readonly notch: Numbers<'x' | 'r'> }
  | ({ readonly k: 'perf'; readonly dash: readonly number[]; readonly color: string } & Numbers<
      'x' | 'y0' | 'y1' | 'lw' | 'alpha'
    >)

export interface StubLine {
  readonly text: string
  readonly size: number
  readonly weight: 'medium' | 'demiBold'
  readonly baseline: number
}

/**
 * All lengths are in the unit of `w` and are measured from the frame's top left corner.
 */
export interface FrameGeometry {
  readonly fr: PhotoFrame
  readonly tone: FrameTone | null
  readonly w: number
  readonly h: number
  /**
   * The height as a whole number, for example 354 for 353.6.
   */
  readonly hInt: number
  readonly window: FrameWindow
  readonly radius: number
  /** In the order of drawing. */
  readonly parts: readonly FramePart[]
  readonly caption?: Numbers<'x' | 'baseline' | 'size'> & { readonly color: string }
  readonly stub?: Numbers<'x' | 'alpha'> & { readonly lines: readonly StubLine[]; readonly color: string }
}

/** The day that a ticket's stub shows. */
export interface FrameDate {
  readonly day?: string | null
  readonly weekday?: string
}

const INK = '34333A'
const PAPER = 'FCFBF7'
/**
 * Fills for the card and ticket frames. Tones that exist only as mouldings, such as wood, have no
 * entry here.
 */
const TONE_COLOURS: Partial<Record<FrameTone, string>> = {
  white: 'FFFFFF',
  cream: 'F7F1E3',
  black: '2B2A2E',
  mint: 'D5EBDD',
  pink: 'F6D9DE',
  sky: 'D6E4F2',
}
/**
 * The same tone name may stand for other colours here than on a card, so the frame decides which
 * table is read.
 */
const MOULDINGS: Partial<Record<FrameTone, Readonly<Record<'base' | 'light' | 'dark' | 'mat', string>>>> = {
  wood: { base: '8A5A33', light: 'A87447', dark: '5E3B1F', mat: 'F4EFE2' },
  brass: { base: 'B8923D', light: 'E2C77B', dark: '8A6A22', mat: 'F4EFE2' },
  black: { base: '2E2B28', light: '4A4642', dark: '1A1816', mat: 'F4EFE2' },
  white: { base: 'EFEAE0', light: 'FFFFFF', dark: 'CFC8BA', mat: 'F9F7F1' },
}

/** Round the window, as shares of the frame's width; `edge` is at the left and at the top. */
const BORDERS = {
  basic: { edge: 0, right: 0, bottom: 0 },
  print: { edge: 0.045, right: 0.045, bottom: 0.085 },
  frame: { edge: 0.13, right: 0.13, bottom: 0.13 },
  instant: { edge: 0.06, right: 0.06, bottom: 0.24 },
  ticket: { edge: 0.045, right: 0.305, bottom: 0.045 },
} satisfies Record<PhotoFrame, unknown>

/**
 * A tone that the chosen table lacks gives the short grey `#ccc`, for example mint with the
 * moulded frame.
 */
export function frameColour(frame: PhotoFrame, tone: FrameTone): string {
  return `#${(frame === 'frame' ? MOULDINGS[tone]?.base : TONE_COLOURS[tone]) ?? 'ccc'}`
}

export function frameWindow(frame: PhotoFrame, w: number, h: number): FrameWindow {
  const { edge, right, bottom } = BORDERS[frame]
  // All borders are shares of the width, even those above and below. A print of 480 by 353.6 has
  // edges of 21.6 and a window of 436.8 by 291.2, since 0.13 of the width goes to the top and
  // bottom together.
  return rounded({ x: edge * w, y: edge * w, w: w * (1 - edge - right), h: h - (edge + bottom) * w })
}

/** The width of the frame whose window has that longer side. */
export function photoFrameFit(frame: PhotoFrame, aspect: number, windowLong: number): number {
  // The window's width is the longer side when aspect is 1 or more, otherwise the longer side
  // times aspect. A print with aspect 0.5 and a longer side of 480 has a window 240 wide, and 240
  // / 0.91 rounds to 264.
  return roundHalfAway((windowLong * Math.min(1, aspect)) / (1 - BORDERS[frame].edge - BORDERS[frame].right))
}

/** `aspect` is the window's width for each unit of its height. */
export function frameGeometry(
  fr: PhotoFrame,
  w: number,
  aspect: number,
  asked?: string | null,
  date: FrameDate = {},
): FrameGeometry {
  const { edge, right, bottom } = BORDERS[fr]
  // The reverse of frameWindow: the window's height comes from its width and aspect, then the
  // borders are added. The two must use the same shares, or the window loses its aspect.
  const h = (w * (1 - edge - right)) / aspect + (edge + bottom) * w
  const tone = toneIn(fr, asked)
  // The tone can be null for the basic frame, whose drawing does not read it. The other drawings
  // look their colours up without a fallback, so they depend on toneIn giving a tone that the
  // frame has.
  const { parts, ...writing } = DRAWINGS[fr](w, h, tone!, date)
  // Rounding waits until here so that the drawings calculate with the exact height. The shadow
  // goes before the other parts because they are drawn in order.
  return rounded({
    fr,
    tone,
    w,
    h,
    hInt: roundHalfAway(h),
    window: frameWindow(fr, w, h),
    radius: fr === 'basic' ? 0.012 * w : 0,
    parts: [{ k: 'shadow', dy: 0.01 * w, blur: 0.02 * w, alpha: 0.18 }, ...parts],
    ...writing,
  })
}

type Drawing = (
  w: number,
  h: number,
  tone: FrameTone,
  date: FrameDate,
) => Pick<FrameGeometry, 'parts' | 'caption' | 'stub'>

/**
 * It has no measures of its own; the place of the picture is the geometry's window.
 */
const PHOTO = { k: 'photo' } as const

/**
 * The inner line follows the photo so that it is drawn over the picture, not hidden under it.
 */
const card = (tone: FrameTone, radius: number): FramePart[] => [
  { k: 'card', fill: TONE_COLOURS[tone]!, radius },
  PHOTO,
  { k: 'inner', lw: 1, color: '000000', alpha: 0.08 },
]

const DRAWINGS: Record<PhotoFrame, Drawing> = {
  basic: () => ({ parts: [PHOTO, { k: 'edge', lw: 1.2, color: '000000', alpha: 0.12 }] }),
  print: (w, _, tone) => ({ parts: card(tone, 0.004 * w) }),
  instant(w, h, tone) {
    const band = BORDERS.instant.bottom * w
    // The size is rounded before the baseline is taken from it. At a width of 480 the band is
    // 115.2 and the size 34.56, so 35; with a height of 566.4 the baseline is 566.4 - 57.6 + 12.25
    // = 521.05.
    const size = roundHalfAway(0.3 * band)
    const caption = { x: w / 2, baseline: h - band / 2 + 0.35 * size, size, color: tone === 'black' ? PAPER : INK }
    return { parts: card(tone, 0.006 * w), caption }
  },
  frame(w, h, tone) {
    const { base, light, dark, mat } = MOULDINGS[tone]!
    // The moulding takes 0.075 of the 0.13 border, which leaves 0.055 of mat round the window.
    const m = 0.075 * w
    // Clockwise from the top left, moved inwards by `d`. The mouldings below rely on this order.
    const corners = (d: number) =>
      [
        [d, d],
        [w - d, d],
        [w - d, h - d],
        [d, h - d],
      ] as const
    const [outer, inner] = [corners(0), corners(m)]
    // The fills belong to the top, right, bottom and left side, so light falls from above.
    const mouldings = [light, base, dark, base].map((fill, at): FramePart => {
      // The remainder closes the ring: the left side runs from corner 3 back to corner 0.
      const next = (at + 1) % 4
      // The inner corners go backwards, otherwise the outline would cross itself.
      return { k: 'poly', fill, pts: [outer[at]!, outer[next]!, inner[next]!, inner[at]!] }
    })
    const inside = { x: m, y: m, w: w - 2 * m, h: h - 2 * m }
    return {
      parts: [
        ...mouldings,
        { k: 'lip', ...inside, stroke: dark, lw: 0.012 * w },
        { k: 'mat', ...inside, fill: mat },
        PHOTO,
        { k: 'bevel', color: 'FFFFFF', lw: 0.004 * w, alpha: 0.7 },
      ],
    }
  },
  ticket(w, h, tone, { day, weekday = '' }) {
    // The perforation lies right of the window, which ends at 0.695 of the width. Its dashes start
    // 0.05 from the top and bottom, just beyond the notch radius of 0.04.
    const [x, clear] = [0.73 * w, 0.05 * w]
    const line = (text: string, size: number, weight: StubLine['weight'], drop: number) => ({
      text,
      size: size * w,
      weight,
      baseline: h / 2 + drop * w,
    })
    // A missing day or one without leading zeros, such as 2026-3-5, matches nothing. The year is
    // then undefined and the stub stays without lines.
    const [, year, month, date] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(day ?? '') ?? []
    const lines = year
      ? [
          line(year, 0.045, 'medium', -0.075),
          line(`${month}.${date}`, 0.08, 'demiBold', 0.03),
          line(weekday, 0.045, 'medium', 0.1),
        ]
      : []
    return {
      parts: [
        { k: 'ticket', fill: TONE_COLOURS[tone]!, radius: 0.03 * w, notch: { x, r: 0.04 * w } },
        PHOTO,
        { k: 'perf', x, y0: clear, y1: h - clear, dash: [0.02 * w, 0.015 * w], lw: 0.006 * w, color: INK, alpha: 0.35 },
      ],
      stub: { x: (x + w) / 2, lines, color: INK, alpha: 0.7 },
    }
  },
}

/** Every number in it, to thousandths. */
function rounded<Value>(value: Value): Value {
  // The replacer reaches numbers at every depth. The round trip suits plain data only: it returns
  // a fresh copy and drops members that are undefined.
  return JSON.parse(JSON.stringify(value, (_, member) => (typeof member === 'number' ? thousandths(member) : member)))
}
