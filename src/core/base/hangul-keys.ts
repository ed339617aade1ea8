// The keys of the Korean two-set keyboard that write a text.

const CONSONANT_KEYS = 'r R rt s sw sg e E f fr fa fq ft fx fv fg a q Q qt t T d w W c z x v g'
const VOWEL_KEYS = 'k o i O j p u P h hk ho hl y n nj np nl b m ml l'
const FIRST_JAMO = 0x3131
const FIRST_SYLLABLE = 0xac00

/** The keys of the 51 letters from ㄱ to ㅣ, in the order of their code points. */
const JAMO_TO_QWERTY = `${CONSONANT_KEYS} ${VOWEL_KEYS}`.split(' ')

const HANGUL_INITIALS = 'ㄱㄲㄴㄷㄸㄹㅁㅂㅃㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎ'
const HANGUL_MEDIALS = 'ㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢㅣ'
const HANGUL_FINALS = ' ㄱㄲㄳㄴㄵㄶㄷㄹㄺㄻㄼㄽㄾㄿㅀㅁㅂㅄㅅㅆㅇㅈㅊㅋㅌㅍㅎ'

export const hangulToQwerty = (text: string): string =>
  text
    .replace(/[\uac00-\ud7a3]/g, lettersOfSyllable)
    .replace(/[\u3131-\u3163]/g, (letter) => JAMO_TO_QWERTY[letter.charCodeAt(0) - FIRST_JAMO]!)

function lettersOfSyllable(syllable: string): string {
  const at = syllable.charCodeAt(0) - FIRST_SYLLABLE
  const [initial, medial] = [Math.floor(at / 588), Math.floor((at % 588) / 28)]
  return HANGUL_INITIALS[initial]! + HANGUL_MEDIALS[medial]! + HANGUL_FINALS[at % 28]!.trim()
}
