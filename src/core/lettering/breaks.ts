// Where a line of text may end: the characters that stay together, their classes, and the pairs that may part.
import { segmentCharacters } from '../base/characters.ts'

/** In the order of the table below. Spaces, line breaks and glue are handled by rules of their own. */
export const BREAK_CLASSES = ['ID', 'AL', 'NU', 'IC', 'CL', 'OP', 'HY', 'PO', 'PR', 'AP', 'QU', 'FO', 'B2'] as const

export type BreakClass = (typeof BREAK_CLASSES)[number] | 'SP' | 'BK' | 'ZW' | 'GL'

/** "1" where a line may break between a character of the row's class and a following one of the column's class. */
// oxfmt-ignore
const breakPairs: Readonly<Record<string, string>> = {
  ID: '111..1..1..11',
  AL: '1..........11',
  NU: '1..........11',
  IC: '1....1.11..11',
  CL: '111..1.11..11',
  OP: '.............',
  HY: '11...1.11..11',
  PO: '1....1.11..11',
  PR: '.....1.11..11',
  AP: '1..........1.',
  QU: '.............',
  FO: '.............',
  B2: '111..1.11..1.',
}

const classesOf = (chars: string, name: BreakClass) =>
  Array.from(chars, (char) => [char.codePointAt(0)!, name] as const)

/** Characters with a class of their own; the rest goes by range. */
const listedClasses: ReadonlyMap<number, BreakClass> = new Map([
  ...classesOf('\n\r\v\f\u0085\u2028\u2029', 'BK'),
  ...classesOf('\u200b', 'ZW'),
  ...classesOf('\u00a0\u202f\u2007\u2011\u2060\ufeff', 'GL'),
  ...classesOf('0123456789', 'NU'),
  ...classesOf('-', 'HY'),
  ...classesOf('\u2014\u2015', 'B2'),
  ...classesOf('\u2019', 'AP'),
  ...classesOf('"\'', 'QU'),
  // A browser keeps what follows a slash on the same line, so a text would break elsewhere while it is written.
  ...classesOf(',.:;)]/!}\ufe50\ufe52\ufe54\ufe55', 'IC'),
  ...classesOf('?…‥”»›|、。）」』】〕〉》〗〙〛］｝｠｣！？，．：；〜–‐‒‼⁇⁈⁉\u00ad々ゝゞヽヾー・', 'CL'),
  ...classesOf('([{“‘«‹‛‟¡¿', 'OP'),
  ...classesOf('（「『【〔〈《〖〘〚［｛｟｢', 'FO'),
  ...classesOf('%°‰‱′″℃℉¢％￠', 'PO'),
  ...classesOf('$+\\±£¥€₩№−∓＄￡￥￦', 'PR'),
])

/** Closing marks that may still begin a line after a space. */
const looseClosing = new Set('/…‥|〜–‐‒\u00ad々ゝゞヽヾー・')

/** Scripts that break on either side of every character. */
const ideographRanges: readonly (readonly [first: number, last: number])[] = [
  [0xac00, 0xd7ff],
  [0x1100, 0x11ff],
  [0x2e80, 0x2fff],
  [0x3040, 0xa4cf],
  [0xa960, 0xa97f],
  [0xf900, 0xfaff],
  [0xfe30, 0xfe4f],
  [0xff01, 0xff60],
  [0xffe0, 0xffe6],
  [0x1f000, 0x1faff],
  [0x20000, 0x3fffd],
]

export function breakClassOf(grapheme: string): BreakClass {
  if (grapheme === ' ') return 'SP'
  const code = grapheme.codePointAt(0) ?? 0
  const listed = listedClasses.get(code)
  if (listed) return listed
  return ideographRanges.some(([first, last]) => code >= first && code <= last) ? 'ID' : 'AL'
}

/** Texts of these characters only have one grapheme for each unit, and most written text is made of nothing else. */
const plainText = /^[\n\x20-\x7e\u00b7\u2010-\u2027\u3000-\u3029\u3131-\u318e\uac00-\ud7a3]*$/

/** A text cut into the characters that a person sees; classes are looked up only where a line might end. */
export class Segments {
  readonly text: string
  readonly count: number
  /** Where each segment starts, and the end of the text; none when every unit is a segment. */
  private readonly starts: readonly number[] | null

  constructor(text: string) {
    this.text = text
    this.starts = plainText.test(text) ? null : startsOf(text)
    this.count = this.starts ? this.starts.length - 1 : text.length
  }

  start(index: number): number {
    return this.starts ? this.starts[index]! : index
  }

  grapheme(index: number): string {
    return this.starts ? this.text.slice(this.starts[index], this.starts[index + 1]) : this.text[index]!
  }

  /** The unit that a segment is made of, or -1 when it takes several. */
  unit(index: number): number {
    if (!this.starts) return this.text.charCodeAt(index)
    const start = this.starts[index]!
    return this.starts[index + 1]! - start === 1 ? this.text.charCodeAt(start) : -1
  }

  breakClass(index: number): BreakClass {
    return breakClassOf(this.grapheme(index))
  }
}

function startsOf(text: string): number[] {
  const starts: number[] = []
  if ('Segmenter' in Intl) for (const { index } of segmentCharacters(text)) starts.push(index)
  else for (let index = 0; index < text.length; index += text.codePointAt(index)! > 0xffff ? 2 : 1) starts.push(index)
  starts.push(text.length)
  return starts
}

export function graphemesOf(text: string): string[] {
  const segments = new Segments(text)
  return Array.from({ length: segments.count }, (_, index) => segments.grapheme(index))
}

/** Whether a mark holds on to what stands before a space. */
function isSticky(segments: Segments, index: number): boolean {
  const kind = segments.breakClass(index)
  return (kind === 'IC' || kind === 'CL') && !looseClosing.has(segments.grapheme(index)[0]!)
}

/** Whether a line may end before this segment. */
export function mayBreakBefore(segments: Segments, index: number): boolean {
  if (index < 1 || index >= segments.count) return false
  const before = segments.breakClass(index - 1)
  const after = segments.breakClass(index)
  if (before === 'BK') return true
  if (after === 'SP' || after === 'BK' || after === 'ZW') return false
  if (before === 'ZW') return true
  if (before === 'GL' || after === 'GL') return false
  if (before === 'SP') return mayBreakAfterSpaces(segments, index)

  // A leading hyphen stays with its word.
  if (before === 'HY' && after === 'AL' && (index < 2 || /\s/.test(segments.grapheme(index - 2)))) return false
  if (before === 'AP' && /^[₩￦]/.test(segments.grapheme(index))) return true
  return breakPairs[before]![BREAK_CLASSES.indexOf(after)] === '1'
}

function mayBreakAfterSpaces(segments: Segments, index: number): boolean {
  let word = index - 1
  while (word >= 0 && segments.breakClass(word) === 'SP') word--
  const opening = word >= 0 ? segments.breakClass(word) : null
  if (opening === 'OP' || opening === 'FO') return false
  const beginsNumber =
    /^[,.:;]$/.test(segments.grapheme(index)) && index + 1 < segments.count && segments.breakClass(index + 1) === 'NU'
  return beginsNumber || !isSticky(segments, index)
}

const wordStart = /^[\p{L}\p{N}]/u

/** The same for text whose words stay whole. */
export function mayBreakKeepWords(segments: Segments, index: number): boolean {
  if (!mayBreakBefore(segments, index)) return false
  return !(wordStart.test(segments.grapheme(index - 1)) && wordStart.test(segments.grapheme(index)))
}
