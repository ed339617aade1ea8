// Waits for the faces that a page is drawn with, for whoever takes pictures of pages or shows one only when it is complete.

import { messageOf } from '../../core/base/errors.ts'
import { currentHandFont } from '../../core/lettering/current-font.ts'
import { HANGUL_SAMPLE } from './hand-font-loader.ts'

let stampWeights: Promise<boolean> | null = null

/** The lighter stamp weights; their style sheet is loaded once for all callers. */
export function loadStampWeights(): Promise<boolean> {
  stampWeights ??= import('./stamp-weights.css').then(
    () => true,
    (error: unknown) => {
      console.warn(`[fonts] Nunito 500–700 not loaded: ${messageOf(error)}`)
      return false
    },
  )
  return stampWeights
}

const paperFaces: readonly (readonly [font: string, sample?: string])[] = [
  ["40px 'Poor Story'"],
  ["40px 'Poor Story'", HANGUL_SAMPLE],
  ...[400, 500, 600, 700, 800].map((weight) => [`${weight} 20px 'Nunito Sans'`] as const),
  ["900 20px 'Nunito'"],
  ["40px 'Quillmoor Signs'", '✎'],
  ["400 20px 'Pretendard Variable'"],
]

/** Settles when the faces are there or have failed. */
export async function waitPaperFonts(): Promise<void> {
  const faces = [...paperFaces]
  const { id, family } = currentHandFont()
  if (id !== 'classic') faces.push([`40px '${family}'`, HANGUL_SAMPLE])
  if (await stampWeights) for (const weight of [500, 600, 700]) faces.push([`${weight} 20px 'Nunito'`])
  await Promise.allSettled(faces.map(([font, sample]) => document.fonts.load(font, sample)))
  await document.fonts.ready
}
