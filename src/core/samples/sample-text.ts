// How the content of the built-in planners is written down: words in both languages, pens and marks by name.
import type { Mark } from '../records/types.ts'
import { currentLanguage, type Language } from '../texts/translate.ts'

export type SampleText = readonly [korean: string, english: string]

export const say = ([korean, english]: SampleText, language: Language = currentLanguage()): string =>
  language === 'en' ? english : korean

/** A text of several lines, written down line by line so that each stands beside its English. */
export const lines = (...pairs: readonly SampleText[]): SampleText => [
  pairs.map(([korean]) => korean).join('\n'),
  pairs.map(([, english]) => english).join('\n'),
]

export const BLANK: SampleText = ['', '']

/** The highlighters that every planner starts with. */
export const SAMPLE_PEN_KEYS = { focus: 0, meet: 1, mail: 2, plan: 3, study: 4, me: 5, rest: 6 } as const
export type SamplePen = keyof typeof SAMPLE_PEN_KEYS

export const SAMPLE_MARKS = { done: 1, partial: 2, missed: 3, moved: 4 } as const satisfies Record<string, Mark>
export type SampleMark = keyof typeof SAMPLE_MARKS
