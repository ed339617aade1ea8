// How wide each character of the classic handwriting is. Everything written on paper is measured with this table, so that
// lines break at the same place in every window, picture and print.

/** Metrics of the classic handwriting in em. */
export const CLASSIC_METRICS = {
  ascender: 0.7998046875,
  descender: -0.2001953125,
  leading: 0.25,
  capHeight: 0.6259765625,
  xHeight: 0.3798828125,
  /** The advance of a Hangul syllable and of every other full-width character. */
  wide: 0.8046875,
}

/** Space to "~", in 1/1024 em. */
// oxfmt-ignore
const asciiUnits = [
  260, 302, 438, 676, 582, 626, 652, 214, 368, 364, 652, 588, 266, 588, 204, 458,
  486, 358, 458, 512, 540, 470, 440, 458, 506, 472, 264, 264, 414, 548, 404, 470,
  750, 536, 540, 528, 480, 504, 474, 648, 550, 342, 430, 462, 520, 624, 540, 514,
  468, 534, 504, 442, 572, 526, 538, 716, 520, 482, 498, 366, 716, 328, 514, 724,
  186, 498, 412, 440, 426, 404, 476, 436, 426, 182, 330, 462, 206, 564, 424, 396,
  410, 412, 378, 366, 376, 386, 434, 594, 410, 384, 404, 332, 168, 346, 662,
]

export const ASCII_ADVANCES: readonly number[] = asciiUnits.map((units) => units / 1024)

/** Further characters that the font draws narrower than a syllable, in 1/1024 em. */
// oxfmt-ignore
const specialUnits: readonly (readonly [codePoint: number, units: number])[] = [
  [0x00a0, 260], [0x00a1, 288], [0x00a4, 776], [0x00a7, 546], [0x00ab, 730],
  [0x00af, 666], [0x00b0, 337], [0x00b1, 647], [0x00b2, 362], [0x00b3, 398],
  [0x00b6, 638], [0x00b7, 295], [0x00b9, 249], [0x00bb, 730], [0x00bf, 550],
  [0x00d7, 608], [0x00f7, 628], [0x2010, 588], [0x2011, 588], [0x2018, 260],
  [0x2019, 260], [0x201c, 420], [0x201d, 420], [0x2028, 260], [0x2029, 260],
]

export const SPECIAL_WIDTHS: ReadonlyMap<number, number> = new Map(
  specialUnits.map(([code, units]) => [code, units / 1024]),
)

/** Characters as wide as a syllable: first and last code point, sorted. */
// oxfmt-ignore
export const WIDE_RANGES: readonly (readonly [first: number, last: number])[] = [
  [0x00a9, 0x00a9], [0x00bc, 0x00be], [0x2020, 0x2021], [0x2026, 0x2026], [0x2030, 0x2030],
  [0x2460, 0x246e], [0x2474, 0x2482], [0x249c, 0x24b5], [0x24d0, 0x24e9], [0x2500, 0x2503],
  [0x250c, 0x254b], [0x3131, 0x3163], [0x3165, 0x318e], [0xac00, 0xd7a3], [0xff01, 0xff5e],
  [0xffe3, 0xffe3], [0xffe6, 0xffe6],
]

/** Estimates for symbols that the handwriting lacks and another font draws, in em. */
// oxfmt-ignore
export const SYMBOL_WIDTHS: ReadonlyMap<number, number> = new Map([
  [0x03a9, 0.777832], [0x03b1, 0.61084], [0x03b2, 0.61084],
  [0x03c0, 0.548828], [0x2013, 0.556152], [0x2014, 1], [0x2022, 0.350098], [0x2027, 0.323242], [0x203b, 0.583984],
  [0x20a9, 0.744141], [0x20ac, 0.744141], [0x2190, 1], [0x2191, 0.64502], [0x2192, 1], [0x2193, 0.64502],
  [0x2194, 0.744], [0x2197, 0.757], [0x2198, 1], [0x21d2, 0.851], [0x2211, 0.712891], [0x2219, 0.632324],
  [0x221a, 0.548828], [0x221e, 0.712891], [0x2260, 0.548828], [0x2264, 0.548828], [0x2265, 0.548828], [0x25a0, 0.541992],
  [0x25a1, 0.541992], [0x25b2, 0.865], [0x25b3, 0.865], [0x25c6, 0.722656], [0x25c7, 0.614746], [0x25cb, 0.578125],
  [0x25cf, 0.604004], [0x2605, 0.865], [0x2606, 0.865], [0x2661, 0.865], [0x2665, 0.865], [0x2669, 0.365],
  [0x266a, 0.501953], [0x266c, 0.651], [0x2702, 0.960938], [0x2708, 0.602051], [0x2709, 0.602051], [0x270f, 0.933105],
  [0x2713, 0.76416], [0x2714, 0.846191], [0x2717, 0.570801], [0x2718, 0.676758], [0x2764, 0.910156], [0x3008, 0.439],
  [0x3009, 0.448], [0x300a, 0.452], [0x300b, 0.453], [0x300c, 0.33], [0x300d, 0.33], [0x300e, 0.341],
  [0x300f, 0.339], [0x3010, 0.352], [0x3011, 0.359],
])

function inWideRange(code: number): boolean {
  let low = 0
  let high = WIDE_RANGES.length - 1
  while (low <= high) {
    const middle = (low + high) >> 1
    const [first, last] = WIDE_RANGES[middle]!
    if (code < first) high = middle - 1
    else if (code > last) low = middle + 1
    else return true
  }
  return false
}

const isAscii = (code: number) => code >= 0x20 && code <= 0x7e
const isSyllable = (code: number) => code >= 0xac00 && code <= 0xd7a3

/** Width of one code point in em. */
export function advanceOf(code: number): number {
  if (isAscii(code)) return ASCII_ADVANCES[code - 0x20]!
  if (isSyllable(code)) return CLASSIC_METRICS.wide
  const known = SPECIAL_WIDTHS.get(code)
  if (known !== undefined) return known
  if (inWideRange(code)) return CLASSIC_METRICS.wide
  return SYMBOL_WIDTHS.get(code) ?? guessedAdvance(code)
}

function guessedAdvance(code: number): number {
  if (code === 0x09) return 0.548
  const joins = code === 0x200b || code === 0x200d || code === 0xfeff
  if (joins || (code >= 0x300 && code <= 0x36f) || (code >= 0xfe00 && code <= 0xfe0f)) return 0
  if (code >= 0x1f000 || (code >= 0x2190 && code <= 0x21ff)) return 1
  if (code >= 0x2000) return 0.865
  // A letter with a mark is about as wide as without.
  const letter = String.fromCodePoint(code).normalize('NFD').codePointAt(0)!
  return isAscii(letter) ? advanceOf(letter) : 0.5562
}

/** Whether the tables know this code point exactly; estimates do not count. */
export function isCovered(code: number): boolean {
  return isAscii(code) || isSyllable(code) || SPECIAL_WIDTHS.has(code) || inWideRange(code)
}

export function isBuiltinCovered(text: string): boolean {
  for (const char of text) if (!isCovered(char.codePointAt(0)!)) return false
  return true
}

/** Width of a text in em by the tables alone. */
export function builtinMeasure(text: string): number {
  let width = 0
  for (const char of text) width += advanceOf(char.codePointAt(0)!)
  return width
}
