// The font files of this window, fetched once and kept.

import { familyOf, isPageFont, type PageFontFamily } from './families.ts'
import { readTrueType, type TrueTypeFont } from './true-type.ts'

export interface PageFontFace {
  readonly family: PageFontFamily
  readonly weight: string
  readonly style: string
  /** Empty for all characters. */
  readonly range: string
  /** Empty for letters in their own size. */
  readonly sizeAdjust: string
  readonly url: string
}

let faces: readonly PageFontFace[] = []

/** Every face that the style sheets of the window declare for pages. */
export function pageFontFaces(): readonly PageFontFace[] {
  if (faces.length > 0) return faces
  const all = [...document.styleSheets].flatMap(facesOf)
  const withFile = (file: string) => all.filter(({ url }) => url === file)
  // Packed, a font whose rare letters have a face of their own is one file.
  faces = all.flatMap((face) => {
    const same = withFile(face.url)
    return same[0] !== face ? [] : same.length > 1 ? { ...face, range: '' } : face
  })
  return faces
}

function facesOf(sheet: CSSStyleSheet): PageFontFace[] {
  return rulesOf(sheet).flatMap((rule) => {
    if (!(rule instanceof CSSFontFaceRule)) return []
    const read = (name: string) => rule.style.getPropertyValue(name).trim()
    const family = familyOf(read('font-family'))
    // Of several files the last is the packed one.
    const file = [...read('src').matchAll(/url\((["']?)(.*?)\1\)/g)].at(-1)?.[2]
    if (!file || !isPageFont(family)) return []
    const url = new URL(file, sheet.href ?? document.baseURI).href
    return {
      family,
      weight: read('font-weight') || '400',
      style: read('font-style') || 'normal',
      range: read('unicode-range'),
      sizeAdjust: read('size-adjust'),
      url,
    }
  })
}

/** Empty for a style sheet of somebody else, which cannot be read. */
export function rulesOf(sheet: CSSStyleSheet): CSSRule[] {
  try {
    return [...sheet.cssRules]
  } catch {
    return []
  }
}

/** Keeps what succeeded; after a failure the next caller tries again. Callers at the same time share one attempt. */
function keepSuccess<Result>(load: (key: string) => Promise<Result | null>): (key: string) => Promise<Result | null> {
  const known = new Map<string, Promise<Result | null>>()
  return (key) => {
    let answer = known.get(key)
    if (!answer) {
      answer = load(key).catch(() => null)
      known.set(key, answer)
      void answer.then((result) => result === null && known.delete(key))
    }
    return answer
  }
}

export function blobToDataUrl(blob: Blob): Promise<string> {
  return new Promise((done, fail) => {
    const reader = new FileReader()
    reader.onload = () => done(String(reader.result))
    reader.onerror = () => fail(reader.error ?? new Error('unreadable'))
    reader.readAsDataURL(blob)
  })
}

/** A file as a data address; null when it cannot be had. */
export const fetchDataUrl = keepSuccess(async (url) => {
  const answer = await fetch(url)
  return answer.ok ? blobToDataUrl(await answer.blob()) : null
})

/** The handwritings that can be cut. Their files are unpacked for it when the program is built. */
const unpacked: Partial<Record<PageFontFamily, string>> = {
  'Poor Story': 'fonts/hand-classic.ttf',
  'Quillmoor Hand': 'fonts/hand-cute.ttf',
}

const readFontFile = keepSuccess<TrueTypeFont>(async (file) => {
  const answer = await fetch(new URL(file, document.baseURI))
  return answer.ok ? readTrueType(new Uint8Array(await answer.arrayBuffer())) : null
})

/** Null for a font that can only be taken whole. */
export async function loadFontFile(family: PageFontFamily): Promise<TrueTypeFont | null> {
  const file = unpacked[family]
  return file ? readFontFile(file) : null
}
