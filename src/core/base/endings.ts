// Letters that are no word of their own: whoever adds them to a text means its last word, as with a plural.

/** What may end a word, by the letters of that word. What is also a word by itself, such as "은" (silver), is none. */
const endings: readonly (readonly [word: RegExp, ending: RegExp])[] = [
  [/\p{Script=Latin}$/u, /^(e?s|['’]s|ing|e[dr]|ers|est|ly)$/],
  [/\p{L}$/u, /^(들|을|를|는|에|의|로|으로|에서|에게|까지|부터|하기|하는|하다)$/],
]

export const isEnding = (typed: string, before: string): boolean =>
  endings.some(([word, ending]) => word.test(before) && ending.test(typed))
