// The fonts of a page as style rules with the files inside, as small as they can be: a picture of the page cannot reach the
// fonts of its window.

import { currentHandFont } from '../../../core/lettering/current-font.ts'
import { familiesUsedIn, unicodeRangeTest, type Coverage, type PageFontFamily } from './families.ts'
import { blobToDataUrl, fetchDataUrl, loadFontFile, pageFontFaces } from './files.ts'
import { subsetTrueType } from './subset.ts'
import type { TrueTypeFont } from './true-type.ts'

const ASCII_CODES = Array.from({ length: 95 }, (_, index) => 32 + index)
/** Stands in no text: a style puts it at the end of a line that is cut. */
const ELLIPSIS = 0x2026
const SIGNS = 'Quillmoor Signs'
const KEPT_PIECE_SETS = 25
const KEPT_CUT_HANDS = 8

export interface PageFontCss {
  /** Percent-encoded, for a data address. */
  readonly encoded: string
  /** How many fonts are in it whole, and the kilobytes of the cut ones. */
  readonly families: number
  readonly handKB: number
  readonly pretendardKB: number
}

interface FaceRule {
  readonly family: string
  readonly weight?: string
  readonly style?: string
  readonly range?: string
  readonly sizeAdjust?: string
}

function faceRule({ family, weight = '400', style = 'normal', range, sizeAdjust }: FaceRule, data: string): string {
  const more = `${range ? `unicode-range:${range};` : ''}${sizeAdjust ? `size-adjust:${sizeAdjust};` : ''}`
  return `@font-face{font-family:'${family}';font-weight:${weight};font-style:${style};${more}src:url(${data});}`
}

const kilobytes = (length: number) => Math.round(length / 1024)

export async function buildPageFontCss(element: Element): Promise<PageFontCss> {
  const hand = element.getAttribute('data-hand') ?? element.querySelector('[data-hand]')?.getAttribute('data-hand')
  const cute = (hand ?? currentHandFont().id) === 'cute' || element.querySelector('[data-cover-font="cute"]') !== null
  const hands = new Map<PageFontFamily, TrueTypeFont>()
  for (const family of ['Poor Story', ...(cute ? (['Quillmoor Hand'] as const) : [])] as const) {
    const font = await loadFontFile(family)
    if (font) hands.set(family, font)
  }
  const covers = coverageOf(hands)
  const used = familiesUsedIn(element, getComputedStyle(document.body).fontFamily, covers)
  // A hand that travels whole is taken to have every character, though it may lack the signs.
  if ([...used.values()].some((points) => [...points].some((point) => covers[SIGNS]?.(point))))
    used.set(SIGNS, new Set())

  let [encoded, handKB, pretendardKB] = ['', 0, 0]
  for (const [family, font] of hands) {
    const points = used.get(family)
    if (!points) continue
    const cut = await cutHandCss(family, font, points)
    encoded += cut.encoded
    handKB += cut.kB
    used.delete(family)
  }
  const pieces = used.has('Pretendard Variable') ? await uiFontPieceCss(used.get('Pretendard Variable')!) : null
  if (pieces !== null) {
    encoded += pieces
    pretendardKB = kilobytes(pieces.length)
    used.delete('Pretendard Variable')
  }
  return { encoded: encoded + (await wholeFontFaceCss([...used.keys()])), families: used.size, handKB, pretendardKB }
}

interface CutHand {
  readonly font: TrueTypeFont
  readonly points: ReadonlySet<number>
  readonly encoded: string
  readonly kB: number
}

/** The latest come first. */
let cutHands: readonly CutHand[] = []

/** An edited page seldom needs letters that it did not have, so the font that was cut for it serves again. */
async function cutHandCss(family: PageFontFamily, font: TrueTypeFont, points: ReadonlySet<number>): Promise<CutHand> {
  let cut = cutHands.find((known) => known.font === font && [...points].every((point) => known.points.has(point)))
  if (!cut) {
    const file = subsetTrueType(font, [...ASCII_CODES, ELLIPSIS, ...points])
    const data = await blobToDataUrl(new Blob([file], { type: 'font/ttf' }))
    cut = { font, points, encoded: encodeURIComponent(faceRule({ family }, data)), kB: kilobytes(file.length) }
  }
  cutHands = [cut, ...cutHands.filter((other) => other !== cut)].slice(0, KEPT_CUT_HANDS)
  return cut
}

/** What each font can draw: the cut ones by their own tables, the printed ones by their style rules. */
function coverageOf(hands: ReadonlyMap<PageFontFamily, TrueTypeFont>): Coverage {
  const covers: Coverage = {}
  for (const [family, font] of hands) covers[family] = (codePoint) => font.glyphOf(codePoint) > 0
  for (const family of ['Nunito', 'Nunito Sans', SIGNS] as const) {
    const tests = pageFontFaces()
      .filter((face) => face.family === family)
      .map(({ range }) => unicodeRangeTest(range))
    if (tests.length > 0) covers[family] = (codePoint) => tests.some((test) => test(codePoint))
  }
  return covers
}

const wholeFaces = new Map<string, string>()

/** All faces of the fonts. One that cannot be fetched is left out this time and tried again for the next picture. */
export async function wholeFontFaceCss(families: readonly PageFontFamily[]): Promise<string> {
  const key = families.toSorted().join('|')
  const known = wholeFaces.get(key)
  if (known !== undefined) return known
  const faces = pageFontFaces().filter(({ family }) => families.includes(family))
  const rules = await Promise.all(
    faces.map(async (face) => {
      const data = await fetchDataUrl(face.url)
      return data && faceRule(face, data)
    }),
  )
  const css = encodeURIComponent(rules.filter(Boolean).join(''))
  if (!rules.includes(null)) wholeFaces.set(key, css)
  return css
}

const pieceSets = new Map<string, string>()

/** The pieces of the interface font that hold the characters; null when it has to be taken whole. */
export async function uiFontPieceCss(codePoints: Iterable<number>): Promise<string | null> {
  const { piecesFor, pieceUrl } = await import('./ui-pieces.ts')
  const pieces = piecesFor(codePoints)
  if (!pieces) return null
  const key = pieces.map(({ index }) => index).join()
  const known = pieceSets.get(key)
  if (known !== undefined) return known
  const rules = await Promise.all(
    pieces.map(async ({ index, range, weight }) => {
      const data = await fetchDataUrl(new URL(pieceUrl(index)!, document.baseURI).href)
      return data && faceRule({ family: 'Pretendard Variable', weight, range }, data)
    }),
  )
  if (rules.includes(null)) return null
  const css = encodeURIComponent(rules.join(''))
  if (pieceSets.size >= KEPT_PIECE_SETS) pieceSets.delete(pieceSets.keys().next().value!)
  pieceSets.set(key, css)
  return css
}
