// The box that shows or edits the words of a pad, wherever the pad lies. The same style for both, so that no letter moves when
// writing begins.
import type { CSSProperties } from 'react'
import { charactersOf } from '../../core/base/characters.ts'
import { PAD_INK } from '../../core/art/look-facts.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import type { HandFont } from '../../core/lettering/fonts.ts'
import { alignOf, alignWord, type RuledRows } from '../../core/lettering/ruled-text.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import type { LineSpan } from '../../core/lettering/wrap.ts'
import type { PadSize } from '../../core/pads/geometry.ts'
import { fitFontSize, padTextRegion, type PadWords, scaleRegion, type TextSize } from '../../core/pads/text-region.ts'

export interface TextBoxOptions {
  /** Of the page that a memo box lies on. */
  readonly face?: string | undefined
  readonly tsz?: TextSize | undefined
  readonly al?: string | undefined
  readonly fold?: boolean | undefined
  readonly hand: HandFont
  /** A text that shrinks until its widest line fits. */
  readonly fit?: string | undefined
}

export function padTextBoxStyle(look: string | null, sz: PadSize, k: number, options: TextBoxOptions): CSSProperties {
  const { face, tsz, al, fold, hand, fit } = options
  const region = scaleRegion(padTextRegion(look, sz, face, tsz), k)
  return {
    position: 'absolute',
    left: region.left,
    top: region.top,
    width: region.width,
    height: (fold ? 1 : region.count) * region.pitch,
    color: PAD_INK,
    fontFamily: hand.stack,
    fontSize: handFontSize(fit === undefined ? region.fs : fitFontSize(fit, region, hand.id), hand),
    fontWeight: 400,
    letterSpacing: 0,
    lineHeight: `${region.pitch}px`,
    textAlign: alignWord(alignOf(al)),
    whiteSpace: fold || fit !== undefined ? 'pre' : 'pre-wrap',
    wordBreak: 'keep-all',
    overflowWrap: 'anywhere',
    overflow: 'hidden',
    boxSizing: 'border-box',
    margin: 0,
    padding: 0,
    border: 0,
  }
}

/** The words of a pad, with the numbers in them that stay whole at their hyphens: those such as 010-2345-6789, where a line has room for them. */
export const padWordParts = (text: string, { fs, width }: Pick<RuledRows, 'fs' | 'width'>, hand: HandFont) =>
  text
    .split(/(\w+(?:-\d+)+)/)
    .map((part, at) => ({ part, isWhole: at % 2 > 0 && TextFit.width(part, fs, hand.id) <= width }))
    .filter(({ part }) => part)

/** The rows of a pad that is drawn at scale `k`. */
export function padRows(
  { look, sz, tsz }: Omit<PadWords, 'text'>,
  k: number,
  hand: HandFont,
  face?: string,
): RuledRows {
  const region = padTextRegion(look, sz, face, tsz)
  let last: { readonly text: string; readonly lines: readonly LineSpan[] } | null = null
  // One key or press asks for the same text several times.
  const breakLines = (text: string) => {
    if (last?.text !== text) {
      const style = padTextBoxStyle(look, sz, k, { tsz, face, hand })
      last = { text, lines: drawnLines(text, padWordParts(text, region, hand), style) }
    }
    return last.lines
  }
  return { ...region, breakLines }
}

/** The browser draws the words of a pad, and has signs of its own at which a line may end. */
function drawnLines(text: string, parts: ReturnType<typeof padWordParts>, style: CSSProperties): readonly LineSpan[] {
  const { width, fontSize, fontFamily, whiteSpace, wordBreak, overflowWrap } = style
  const box = document.body.appendChild(document.createElement('div'))
  box.style.cssText = `position:fixed;visibility:hidden;width:${width}px;font:400 ${fontSize}px/2 ${fontFamily};letter-spacing:0`
  Object.assign(box.style, { whiteSpace, wordBreak, overflowWrap })
  let end = 0
  const nodes = parts.map(({ part, isWhole }) => {
    const shown = box.appendChild(document.createElement('span'))
    if (isWhole) shown.style.whiteSpace = 'nowrap'
    shown.textContent = part
    end += part.length
    return { node: shown.firstChild!, from: end - part.length }
  })
  const starts = [0]
  const range = document.createRange()
  let bottom = Infinity
  const placeOf = (at: number, part: string) => {
    const [first, last] = [at, at + part.length - 1].map((letter) => nodes.findLast(({ from }) => from <= letter)!)
    range.setStart(first!.node, at - first!.from)
    range.setEnd(last!.node, at + part.length - last!.from)
    return range.getBoundingClientRect()
  }
  const follow = (at: number, place: DOMRect) => {
    if (place.top >= bottom) starts.push(at)
    if (place.height) ({ bottom } = place)
  }
  for (const { 0: word, index } of text.matchAll(/\S+|\s/g)) {
    const place = placeOf(index, word)
    if (place.height < 2 * Number(fontSize)) follow(index, place)
    else {
      // It goes on on the next line.
      let at = index
      for (const character of charactersOf(word)) {
        follow(at, placeOf(at, character))
        at += character.length
      }
    }
  }
  box.remove()
  return starts.map((location, row) => ({ location, length: (starts[row + 1] ?? text.length) - location }))
}
