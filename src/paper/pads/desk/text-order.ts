// Texts typed in another window may overtake each other on their way; each carries a number that only grows. A window shows what the
// planner says of a pad once that knows of the window's own last letter.

import { createStore } from 'zustand/vanilla'

let last = 0

/** It follows the clock, so that a window that was opened anew goes on above the numbers of the one before. */
export function nextTextSeq(now = Date.now()): number {
  return (last = Math.max(now * 1000, last + 1))
}

/** In the planner window: the number of the last text that was written, by the id of its pad. */
export const deskTextSeqs = new Map<string, number>()

/** In the planner window: the pad that another window is writing, by its field's name. What others write in it waits for a pause. */
export const writtenBeside = createStore<{ readonly key: string | null }>(() => ({ key: null }))

export function withTextSeq<Pad extends { readonly id: string }>(pad: Pad): Pad & { readonly seq?: number } {
  const seq = deskTextSeqs.get(pad.id)
  return seq === undefined ? pad : { ...pad, seq }
}

export interface KnownText {
  readonly text: string
  readonly seq?: number | undefined
}

/** Words that are being typed in a window beside the planner's. Every letter goes to the planner at once. */
export interface TypedText {
  /** The text that the last one went on from. */
  readonly was: string
  readonly text: string
  readonly seq: number
  /** The number of the first, by which all of them are one step to undo. */
  readonly since: number
}

export const beginTyped = ({ text, seq = 0 }: KnownText): TypedText => ({ was: text, text, seq, since: nextTextSeq() })
export const isTyped = ({ seq, since }: TypedText): boolean => seq > since
export const typeOn = (typed: TypedText, text: string): TypedText => ({
  ...typed,
  was: typed.text,
  text,
  seq: nextTextSeq(),
})

/** The words as another window has changed them; null while they are the same, or older than what was typed here. */
export const changedElsewhere = (typed: TypedText, { text, seq = 0 }: KnownText): TypedText | null =>
  seq < typed.seq || text === typed.text ? null : { ...typed, text }
