// Whether somebody has written on in a text that another person took out meanwhile. It may have been read in the middle of a syllable.
import { hangulToQwerty } from '../base/hangul-keys.ts'

/** A word with a letter that is no syllable yet: the next keys may have made anything of it. */
const HALF_WORD = /\S*[ㄱ-ㅎㅏ-ㅣ]\S*/g

/** By the keys that write them: "단" becomes "다나". */
export const goesOnFrom = (text: string, before: string): boolean => {
  const words = before.replace(HALF_WORD, '').trim()
  return text.includes(before) || (words !== '' && hangulToQwerty(text).includes(hangulToQwerty(words)))
}
