// Spans of time, in milliseconds, that several places mean alike. What only one place waits for stays there.

export const MINUTE_MS = 60_000
export const HOUR_MS = 60 * MINUTE_MS
/** No calendar day: where clocks change, one is an hour longer or shorter. */
export const DAY_MS = 24 * HOUR_MS

/** Whoever pauses for so long in the middle of a syllable may have finished it. */
export const SYLLABLE_MS = 1500

/** An input method may take a syllable out to put it in as a whole, so late on a busy computer. */
export const PUT_IN_MS = 150

/** Whoever has typed within this time may only be looking for the next word. */
export const THOUGHT_MS = 10_000

/** Work beside typing stops after half a frame, so that letters and strokes come first. */
export const SLICE_MS = 8

/** A page has turned by then, also on a busy computer. */
export const TURN_END_MS = 2500

/** A clock is looked at so often: a timer set for a moment comes late when the computer has slept. */
export const CLOCK_LOOK_MS = 20_000
