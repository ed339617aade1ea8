// The two halves of a month's summary. Each begins with a list.

export const LEFT_HALF = { x0: 60, x1: 950 } as const
export const RIGHT_HALF = { x0: 1010, x1: 1940 } as const
export const LIST_LABEL = 408
export const LIST_TOP = 426
