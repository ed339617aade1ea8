// Characters as a person sees them: joined emoji, flags and accents are whole.

/** Without these every code unit is a whole character. */
const JOINED = /[\p{M}\u200D\u1100-\u11FF\u{10000}-\u{10FFFF}]/u

let segmenter: Intl.Segmenter | undefined

/** Getting ready for it takes the engine longer than drawing a page, so only a text that needs it asks. */
export const segmentCharacters = (text: string): Intl.Segments => (segmenter ??= new Intl.Segmenter()).segment(text)

/** Where each begins; null when every code unit is one. */
export const characterStarts = (text: string): number[] | null =>
  JOINED.test(text) ? Array.from(segmentCharacters(text), ({ index }) => index) : null

export const charactersOf = (text: string): string[] =>
  JOINED.test(text) ? Array.from(segmentCharacters(text), ({ segment }) => segment) : text.split('')
