// The six handwritings a planner can be written in, with the measures that every layout of the paper uses.

/**
 * The rare syllables of a font that every window begins with have a family of their own, behind it: while a face of a family is not
 * there, the browser looks for a font of the system in its place, anew for each size.
 */
export const RARE_SYLLABLES = ' Rare'

export const INTERFACE_FONT = `'Pretendard Variable', 'Pretendard Variable${RARE_SYLLABLES}'`

export type HandFontId = 'clean' | 'classic' | 'cute' | 'pen' | 'round' | 'bold'

export interface HandFont {
  readonly id: HandFontId
  /** Korean; shown through `translateInContext('hand font', title)`, since "기본" has more than one English. */
  readonly title: string
  /** The font that the face is made from. */
  readonly fontName: string
  /** The family under which a view loads the face. */
  readonly family: string
  /** The list of families that text is drawn with. */
  readonly stack: string
  /** Every nominal size is multiplied by this. */
  readonly scale: number
  /** Moves the text inside a header row, in em. */
  readonly rowNudge: number
  readonly ascender: number
  readonly descender: number
  readonly leading: number
  readonly drop: number
  readonly inkTop: number
}

type Row = [
  title: string,
  fontName: string,
  family: string,
  scale: number,
  rowNudge: number,
  ascender: number,
  descender: number,
  leading: number,
  drop: number,
  inkTop: number,
]

// oxfmt-ignore
const rows: Record<HandFontId, Row> = {
  clean:   ['깔끔하게', 'Pretendard',       'Quillmoor Clean', 0.82, -0.098, 1950 / 2048,  -494 / 2048,   0,    0.09,  0.793],
  classic: ['기본',     'Poor Story',       'Poor Story',      0.9,  0,      0.7998046875, -0.2001953125, 0.25, 0.188, 0.778],
  cute:    ['귀엽게',   'Quillmoor Hand',   'Quillmoor Hand',  0.9,  0,      0.869,        -0.131,        0.25, 0.038, 0.769],
  pen:     ['가볍게',   'Nanum Pen Script', 'Quillmoor Pen',   0.95, 0,      0.8,          -0.2,          0.25, 0.19,  0.788],
  round:   ['동글동글', 'Gamja Flower',     'Quillmoor Round', 0.86, 0,      800 / 1024,   -224 / 1024,   0.25, 0.204, 0.766],
  bold:    ['또렷하게', 'Single Day',       'Quillmoor Bold',  0.86, 0,      779 / 1024,   -245 / 1024,   0.25, 0.232, 0.745],
}

export const HAND_FONT_IDS = Object.keys(rows) as readonly HandFontId[]
export const DEFAULT_HAND_FONT: HandFontId = 'classic'

export const HAND_FONTS = Object.fromEntries(
  Object.entries(rows).map(([id, row]) => {
    const [title, fontName, family, scale, rowNudge, ascender, descender, leading, drop, inkTop] = row
    const rare = id === DEFAULT_HAND_FONT ? `'${family}${RARE_SYLLABLES}', ` : ''
    const stack = `'${family}', ${rare}'Quillmoor Signs', ${INTERFACE_FONT}, sans-serif`
    return [id, { id, title, fontName, family, stack, scale, rowNudge, ascender, descender, leading, drop, inkTop }]
  }),
) as Readonly<Record<HandFontId, HandFont>>

export function isHandFontId(value: unknown): value is HandFontId {
  return typeof value === 'string' && Object.hasOwn(HAND_FONTS, value)
}

export function handFontIdOr(value: unknown): HandFontId {
  return isHandFontId(value) ? value : DEFAULT_HAND_FONT
}

export function handFontOf(id: HandFontId): HandFont {
  return HAND_FONTS[id]
}

/** Height of a line, of its ink, and the baseline inside a line box, each for a size of 1. */
export const handLineFactor = (font: HandFont) => font.ascender - font.descender + font.leading
export const handInkFactor = (font: HandFont) => font.ascender - font.descender
export const handBaselineFactor = (font: HandFont) => (1 - handInkFactor(font)) / 2 + font.ascender
