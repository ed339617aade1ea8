// The interface font in pieces of a hundred letters or so. Those with the usual letters are shipped; a picture takes along the
// few that its text needs.

import piecesCss from '../../../../assets/fonts/ui-pieces/pieces.css?raw'
import { parseUnicodeRange } from './families.ts'

export interface FontPiece {
  readonly index: number
  /** As the style sheet writes it. */
  readonly range: string
  readonly weight: string
  readonly spans: readonly (readonly [first: number, last: number])[]
}

const files = import.meta.glob<string>('../../../../assets/fonts/ui-pieces/*.woff2', {
  query: '?url',
  import: 'default',
  eager: true,
})
const addresses = new Map(
  Object.entries(files).map(([path, address]) => [Number(/\.(\d+)\.woff2$/.exec(path)?.[1]), address] as const),
)

/** The pieces that are shipped. */
export const BUNDLED_PIECES: readonly number[] = [...addresses.keys()].toSorted((a, b) => a - b)

export const pieceUrl = (index: number): string | null => addresses.get(index) ?? null

export function parsePieces(css: string): FontPiece[] {
  return [...css.matchAll(/@font-face\s*\{([^}]*)\}/g)].flatMap(([, rule = '']) => {
    const index = /PretendardVariable\.subset\.(\d+)\.woff2/.exec(rule)?.[1]
    const range = /unicode-range:([^;]*)/.exec(rule)?.[1]?.trim()
    if (index === undefined || range === undefined) return []
    const weight = /font-weight:([^;]*)/.exec(rule)?.[1]?.trim() ?? '45 920'
    return { index: Number(index), range, weight, spans: parseUnicodeRange(range) }
  })
}

let allPieces: readonly FontPiece[] | null = null

export function pieceOf(codePoint: number, pieces: readonly FontPiece[] = (allPieces ??= parsePieces(piecesCss))) {
  return pieces.find(({ spans }) => spans.some(([first, last]) => codePoint >= first && codePoint <= last)) ?? null
}

/** The pieces that hold these characters; null when one of them is in a piece that is not shipped. */
export function piecesFor(codePoints: Iterable<number>, pieces?: readonly FontPiece[]): FontPiece[] | null {
  const needed = new Map<number, FontPiece>()
  for (const codePoint of codePoints) {
    const piece = pieceOf(codePoint, pieces)
    if (!piece) continue
    if (!BUNDLED_PIECES.includes(piece.index)) return null
    needed.set(piece.index, piece)
  }
  return [...needed.values()].toSorted((a, b) => a.index - b.index)
}
