// Korean particles follow the last sound of the word before them: 책을, 플래너를, 서울로.
import type { TextValues } from './format.ts'

/** How the digits 0 to 9 end when read aloud, as the index of their final consonant. */
const DIGIT_ENDINGS = [21, 8, 0, 16, 0, 0, 1, 8, 8, 0]
const RIEUL = 8

const PAIRS: readonly [afterConsonant: string, afterVowel: string][] = [
  ['을', '를'],
  ['이', '가'],
  ['은', '는'],
  ['과', '와'],
]

/** The particle for a name; both, when its last sound cannot be read: "을(를)". */
export function josa(name: string, afterConsonant: string, afterVowel: string): string {
  const ending = finalConsonant(name)
  if (ending === null) return `${afterConsonant}(${afterVowel})`
  return ending === 0 ? afterVowel : afterConsonant
}

/** 로 after a vowel or ㄹ, else 으로. */
export function josaRo(name: string): string {
  const ending = finalConsonant(name)
  if (ending === null) return '(으)로'
  return ending === 0 || ending === RIEUL ? '로' : '으로'
}

/** Both written forms of every pair, as they stand behind a name in braces: "{name}을(를)". */
const WRITTEN = new Map(
  PAIRS.flatMap((pair) => [
    [`${pair[0]}(${pair[1]})`, pair],
    [`${pair[1]}(${pair[0]})`, pair],
  ]),
)

/** Puts a value in its place and settles the particle written behind it. */
export function fillJosa(template: string, key: string, value: string): string {
  return fillAllJosa(template, { [key]: value })
}

/** The same for several values in one pass, so that braces inside a value come out as they were written. */
export function fillAllJosa(template: string, values: TextValues): string {
  return template.replace(/\{([A-Za-z0-9_]+)\}(\(으\)로|[가-힣]\([가-힣]\))?/g, (whole, name: string, written = '') => {
    if (!Object.hasOwn(values, name)) return whole
    const value = String(values[name] ?? '')
    const pair = WRITTEN.get(written)
    if (pair) return value + josa(value, ...pair)
    return value + (written === '(으)로' ? josaRo(value) : written)
  })
}

/** 0 for a vowel; null when the last character is neither Hangul nor a digit. */
function finalConsonant(name: string): number | null {
  const last = name.trim().at(-1)
  if (last === undefined) return 0
  if (/[0-9]/.test(last)) return DIGIT_ENDINGS[Number(last)]!
  const code = last.charCodeAt(0)
  return code >= 0xac00 && code <= 0xd7a3 ? (code - 0xac00) % 28 : null
}
