// Numbers kept within bounds.

/** The lower bound wins where the bounds cross, as for a thing that is larger than its room. */
export const clamp = (value: number, least: number, most: number): number => Math.max(Math.min(value, most), least)

export const clamp01 = (value: number): number => clamp(value, 0, 1)
