// What the parts of a diary share while it is written: the state of its one text field, and the question about a second page.
import { createStore } from 'zustand/vanilla'
import type { Caret } from '../../core/diary/caret.ts'
import type { DiaryPart } from '../../core/diary/layout.ts'
import type { PhotoRect } from '../../core/diary/rows.ts'
import type { LineAlign } from '../../core/lettering/ruled-text.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

/** The text as the field holds it: with blank rows and a half-made syllable. */
export interface ShownDiary {
  readonly pageId: string
  readonly value: string
  readonly start: number
  readonly end: number
  /** The caret, which may stay at the end of its line. */
  readonly caret: Caret
  /** The syllable that is being composed. */
  readonly compose: readonly [start: number, end: number] | null
  readonly focused: boolean
  /** The rows around this place show, where the text has more of them than the paper. */
  readonly place: number
  /** Chosen before the first letter, which takes it along. */
  readonly align: LineAlign | null
}

export type DiaryAsk = { readonly pageId: string; readonly part: DiaryPart } & (
  | { readonly kind: 'text' }
  | { readonly kind: 'shrink' }
  | { readonly kind: 'photo'; readonly undo: () => void }
)

export interface DiaryEditState {
  readonly shown: ShownDiary | null
  /** A photo in the hand: the words flow around it where it is now. */
  readonly moving: { readonly id: string; readonly rect: PhotoRect } | null
  readonly ask: DiaryAsk | null
  /** The page that was told to stay one page, until its text is left. */
  readonly keptOne: string | null
}

export const diaryEditStore = createStore<DiaryEditState>(() => ({
  shown: null,
  moving: null,
  ask: null,
  keptOne: null,
}))
export const useDiaryEdit = storeHook(diaryEditStore)
