// Where the phone's two bars stand: the head bar and the pen case, each above or below the paper.

export const PHONE_BAR_PLACEMENTS = ['default', 'bottom', 'top', 'swap'] as const
export type PhoneBarPlacement = (typeof PHONE_BAR_PLACEMENTS)[number]

/** Of the head bar. */
export const barAtBottom = (place: PhoneBarPlacement): boolean => place === 'bottom' || place === 'swap'
/** Of the pen case. */
export const barAtTop = (place: PhoneBarPlacement): boolean => place === 'top' || place === 'swap'
