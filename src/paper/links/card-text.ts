// Text on a card: broken into lines between words, or between syllables of Korean, and shrunk until it fits.
import { cutToFit } from '../../core/lettering/cut.ts'

/** Width of a text at a size. */
export type CardMeasure = (text: string, size: number) => number

export interface CardTextRoom {
  readonly size: number
  readonly width: number
  readonly height: number
  /** From line to line, as a factor of the size. */
  readonly pitch?: number
  readonly measure?: CardMeasure
  /** Below this scale the text shrinks in larger steps, down to the floor. */
  readonly minScale?: number
  readonly floor?: number
}

export interface CardText {
  readonly px: number
  readonly lines: readonly string[]
  readonly lineHeight: number
}

export function fitCardText(text: string, room: CardTextRoom): CardText {
  const { size, width, height, pitch = 1.25, measure = estimateTextWidth, minScale = 0.4, floor = 0.2 } = room
  for (let scale = 1; ; scale = Math.max(floor, scale * (scale > minScale ? 0.94 : 0.9))) {
    const px = size * scale
    const lines = breakCardLines(text, px, width, measure)
    const fits = lines.length * px * pitch <= height && lines.every((line) => measure(line, px) <= width + 0.5)
    if (!fits && scale > floor) continue
    const most = Math.max(1, Math.floor(height / (px * pitch)))
    const last = lines[most - 1]
    if (last !== undefined && lines.length > most)
      lines.splice(
        most - 1,
        Infinity,
        cutToFit(last, (part) => measure(part, px) <= width),
      )
    // Korean words stay whole where the room has the lines for that.
    const words = breakCardLines(text, px, width, measure, wholeWords)
    return { px, lines: fits && words.length <= most ? words : lines, lineHeight: px * pitch }
  }
}

/** Hangul, Chinese characters and full-width forms: a line may break before and after each. */
const wide = '\\u1100-\\u11ff\\u2e80-\\u9fff\\uac00-\\ud7a3\\uf900-\\ufaff\\uff00-\\uffef'
/** No line begins with one of these. */
const closing = ',.!?:;…%~)\\]}”’、。，！？」』）》〉'
const tokens = new RegExp(`[${wide}][${closing}]*|\\s+|[^\\s${wide}]+`, 'gu')
const wholeWords = /\s+|\S+/g
/** Where an address that is too long for a line may break first. */
const addressParts = /(?<=[/?&=._-])(?=[^/?&=._-])/
const isWide = new RegExp(`[${wide}]`)

export function breakCardLines(
  text: string,
  size: number,
  width: number,
  measure: CardMeasure,
  pieces: RegExp = tokens,
): string[] {
  const fits = (line: string) => measure(line, size) <= width
  return text.split(/\r?\n/).flatMap((paragraph) => {
    const lines: string[] = []
    let line = ''
    const close = () => {
      if (line.trim()) lines.push(line.trimEnd())
      line = ''
    }
    const place = (token: string): void => {
      if (fits(line + token)) return void (line += token)
      close()
      if (fits(token)) return void (line = token)
      const parts = token.split(addressParts)
      if (parts.length > 1) return parts.forEach(place)
      for (const character of token) {
        if (line && !fits(line + character)) close()
        line += character
      }
    }
    for (const [token] of paragraph.matchAll(pieces))
      if (token.trim()) place(token)
      else if (line) line += token
    return [...lines, line.trimEnd()]
  })
}

/** Where nothing can be measured. */
export function estimateTextWidth(text: string, size: number): number {
  let width = 0
  for (const character of text)
    width += isWide.test(character) ? 1 : character === ' ' ? 0.3 : /[A-Z0-9]/.test(character) ? 0.62 : 0.52
  return width * size
}
