// Which fonts the text of a page is drawn in, letter by letter.

import { RARE_SYLLABLES } from '../../../core/lettering/hand-fonts.ts'

/** Fonts that can travel inside a picture of a page. */
export const PAGE_FONT_FAMILIES = [
  'Poor Story',
  'Quillmoor Hand',
  'Quillmoor Clean',
  'Quillmoor Pen',
  'Quillmoor Round',
  'Quillmoor Bold',
  'Quillmoor Signs',
  'Nunito Sans',
  'Nunito',
  'Pretendard Variable',
] as const
export type PageFontFamily = (typeof PAGE_FONT_FAMILIES)[number]

export const isPageFont = (name: string): name is PageFontFamily =>
  (PAGE_FONT_FAMILIES as readonly string[]).includes(name)

/** Whether a font has the character. A font without a test has them all. */
export type Coverage = Partial<Record<PageFontFamily, (codePoint: number) => boolean>>

/** In a picture each font is in one piece. */
export const familyOf = (name: string): string =>
  name
    .trim()
    .replace(/^(["'])(.*)\1$/, '$2')
    .replace(RARE_SYLLABLES, '')

export function parseFamilyList(text: string): string[] {
  return text.split(',').map(familyOf).filter(Boolean)
}

/** The ranges of a CSS `unicode-range`, first and last character included. */
export function parseUnicodeRange(text: string): [first: number, last: number][] {
  return text
    .split(',')
    .map((item) => item.trim().replace(/^u\+/i, ''))
    .filter(Boolean)
    .map((item) => {
      const [first = '', last = first] = item.split('-')
      return [Number.parseInt(first.replaceAll('?', '0'), 16), Number.parseInt(last.replaceAll('?', 'F'), 16)]
    })
}

export function unicodeRangeTest(text: string): (codePoint: number) => boolean {
  const ranges = parseUnicodeRange(text)
  return (codePoint) => ranges.length === 0 || ranges.some(([first, last]) => codePoint >= first && codePoint <= last)
}

/** The first font of the list that draws the character; null when it is one that cannot travel. */
export function familyForCodePoint(
  codePoint: number,
  families: readonly string[],
  covers: Coverage,
): PageFontFamily | null {
  for (const family of families) {
    if (!isPageFont(family)) return null
    if (covers[family]?.(codePoint) ?? true) return family
  }
  return null
}

const PROPERTY = /var\((--[\w-]+)\)/g

/** The characters drawn in each font under the element. Fonts are set inline or as an attribute; no style sheet is asked. */
export function familiesUsedIn(root: Element, fallback: string, covers: Coverage): Map<PageFontFamily, Set<number>> {
  const used = new Map<PageFontFamily, Set<number>>()
  const lists = new Map<Element, readonly string[]>()
  const resolved = (text: string) =>
    text.replace(PROPERTY, (_, name: string) => getComputedStyle(document.documentElement).getPropertyValue(name))
  const listOf = (element: Element): readonly string[] => {
    let list = lists.get(element)
    if (!list) {
      const own = (element as HTMLElement).style?.fontFamily || element.getAttribute('font-family')
      const parent = element === root ? null : element.parentElement
      list = own ? parseFamilyList(resolved(own)) : parent ? listOf(parent) : parseFamilyList(fallback)
      lists.set(element, list)
    }
    return list
  }
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const { parentElement, nodeValue } = texts.currentNode
    if (!parentElement || !nodeValue?.trim()) continue
    for (const character of nodeValue) {
      const codePoint = character.codePointAt(0)!
      const family = codePoint > 0x20 ? familyForCodePoint(codePoint, listOf(parentElement), covers) : null
      if (!family) continue
      const points = used.get(family)
      if (points) points.add(codePoint)
      else used.set(family, new Set([codePoint]))
    }
  }
  return used
}
