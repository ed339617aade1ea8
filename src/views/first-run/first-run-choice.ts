// How a person without a planner of their own comes to their first one.

export interface FirstRunInput {
  /** The shelf has been read and can be written to. */
  readonly ready: boolean
  readonly noUserBook: boolean
  /** Somebody asked for a new planner. */
  readonly forced: boolean
  /** The program can open the window that greets new owners. */
  readonly firstRunWindow: boolean
}

export interface FirstRunChoice {
  readonly show: 'card' | 'cardFirst' | null
  readonly openWindow: boolean
}

export function firstRunChoice({ ready, noUserBook, forced, firstRunWindow }: FirstRunInput): FirstRunChoice {
  if (!ready) return { show: null, openWindow: false }
  const show = forced ? 'card' : noUserBook && !firstRunWindow ? 'cardFirst' : null
  return { show, openWindow: noUserBook && firstRunWindow }
}
