// When a text field hands over what was typed, and what it shows afterwards.

export interface FieldCommit {
  /** The text to hand over; null when there is nothing new. */
  readonly commit: string | null
  readonly shown: string
}

/**
 * The rule of leaving a field. `last` is the text that was handed over last, `before` the value that it replaced. A value
 * that was changed from outside since then shows, unless something new was typed.
 */
export function resolveFieldCommit(typed: string, value: string, last: string, before: string): FieldCommit {
  if (typed === last) return { commit: null, shown: value !== last && value !== before ? value : typed }
  return { commit: typed === value ? null : typed, shown: typed }
}

/** Milliseconds from a key to handing over the text while typing. */
export const LIVE_COMMIT_MS = 250
