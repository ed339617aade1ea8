// How the words on a free cover break into lines, and the room that each layer takes. Face, painter and stage all ask here.
import type { LayerBox } from '../../../core/cover/boxes.ts'
import type { TextLayer, TitleLayer } from '../../../core/cover/layer-records.ts'
import type { CoverModel } from '../../../core/cover/model.ts'
import type { LayerFont } from '../../../core/cover/tables.ts'
import { ALIGN_SHARE, titleCardLayout, verticalTitleGrid } from '../../../core/cover/title-layout.ts'
import { graphemesOf } from '../../../core/lettering/breaks.ts'
import type { HandFontId } from '../../../core/lettering/fonts.ts'
import { fitTwoLines } from '../../../core/lettering/title-fit.ts'
import {
  coverFontScale,
  coverFontStack,
  coverFontWeight,
  coverHandFont,
  coverTextWidth,
} from '../../text/cover-text.ts'

export type DrawnFont = LayerFont | HandFontId

export const TEXT_CARD_LINE_FACTOR = 1.28

/** Between a card's edge and its text, across and down, in font sizes. */
export const TEXT_CARD_PADDING = {
  none: [0.06, 0.04],
  label: [0.42, 0.26],
  tape: [0.5, 0.2],
  mark: [0.12, 0.06],
} as const

export function handFontsOf({ title, texts }: CoverModel, hand: HandFontId): HandFontId[] {
  return [...new Set([title, ...texts].flatMap(({ font }) => coverHandFont(font ?? hand) ?? []))]
}

export const fontStyle = (font: DrawnFont, size: number) => ({
  fontFamily: coverFontStack(font),
  fontWeight: coverFontWeight(font),
  fontSize: size * coverFontScale(font),
})

export function wrapCoverText(text: string, fs: number, width: number, font: DrawnFont): string[] {
  const fits = (piece: string) => coverTextWidth(piece.trimEnd(), fs, font) <= width + 0.01
  return text.split('\n').flatMap((paragraph) => {
    const lines = ['']
    for (const word of paragraph.match(/\S+\s*|\s+/g) ?? [])
      for (const piece of fits(word) ? [word] : graphemesOf(word)) {
        const line = lines.at(-1)!
        if (!line || fits(line + piece)) lines[lines.length - 1] = line + piece
        else lines.push(piece)
      }
    return lines.map((line) => line.trimEnd())
  })
}

/** Places count from the top left corner of `box`. The card hugs the longest line. */
export function padTextCardLayout(layer: TextLayer, hand: HandFontId) {
  const { text, fs, card, vt, al, box: own } = layer
  const font = layer.font ?? hand
  const [padX, padY] = [TEXT_CARD_PADDING[card][0] * fs, TEXT_CARD_PADDING[card][1] * fs]
  const pitch = fs * TEXT_CARD_LINE_FACTOR
  const vertical = vt ? verticalTitleGrid(text, fs, own.w) : null
  const lines = (vt ? [] : wrapCoverText(text, fs, own.w, font)).map((line, at) => {
    const width = coverTextWidth(line, fs, font)
    return { text: line, width, x: padX + (own.w - width) * ALIGN_SHARE[al], y: padY + at * pitch }
  })
  const [w, h] = vertical ? [vertical.w, own.w] : [own.w, Math.max(1, lines.length) * pitch]
  const written = vertical ? w : Math.min(w, Math.max(0.5 * fs, ...lines.map(({ width }) => width)))
  const box: LayerBox = { ...own, w: w + 2 * padX, h: h + 2 * padY }
  const cardRect = { x: (w - written) * ALIGN_SHARE[al], y: 0, width: written + 2 * padX, height: box.h }
  return { box, cardRect, font, padX, padY, pitch, lines, vertical }
}

/** A horizontal name in two lines at most. `size` is before the font's own scale, `height` that of the room it is centred in. */
export function fitCoverTitle(name: string, title: TitleLayer, hand: HandFontId) {
  const { nameBox, nameSize } = titleCardLayout(title)
  const font = title.font ?? hand
  const fitted = (scale: number, lines: readonly string[]) => ({
    size: nameSize * scale,
    lines,
    height: 1.88 * title.size,
  })
  if (font !== 'sans' && font !== 'serif') {
    const { scale, lines } = fitTwoLines(name, nameSize, nameBox.width, nameBox.height, font)
    return fitted(scale, lines)
  }
  for (let scale = 1; ; scale *= 0.94) {
    const lines = wrapCoverText(name.replaceAll('\t', ' '), nameSize * scale, nameBox.width, font)
    const fits = lines.length <= 2 && lines.length * nameSize * scale <= nameBox.height + 0.01
    if (fits || scale <= 0.4) return fitted(scale, lines.slice(0, 2))
  }
}
