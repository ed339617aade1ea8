// What the handwritings are called in the settings.
import type { HandFontId } from '../../../../core/lettering/hand-fonts.ts'
import { translateInContext } from '../../../../core/texts/translate.ts'

/**
 * Functions, so a title is translated when asked for and not when the module loads. With
 * `satisfies`, a hand without a title is a type error.
 */
export const handFontTitles = {
  clean: () => translateInContext('hand font', '깔끔하게'),
  classic: () => translateInContext('hand font', '기본'),
  cute: () => translateInContext('hand font', '귀엽게'),
  pen: () => translateInContext('hand font', '가볍게'),
  round: () => translateInContext('hand font', '동글동글'),
  bold: () => translateInContext('hand font', '또렷하게'),
} satisfies Record<HandFontId, () => string>
