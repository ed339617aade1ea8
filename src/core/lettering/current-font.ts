// The handwriting of this window, for what belongs to no page. A page has its planner's from `useHand`.

import {
  DEFAULT_HAND_FONT,
  HAND_FONTS,
  handBaselineFactor,
  isHandFontId,
  type HandFont,
  type HandFontId,
} from './hand-fonts.ts'
import type { ExtBag } from '../records/types.ts'

let current: HandFontId = DEFAULT_HAND_FONT
const listeners = new Set<(id: HandFontId) => void>()

export function currentHandFontId(): HandFontId {
  return current
}

export function currentHandFont(): HandFont {
  return HAND_FONTS[current]
}

/** The size that handwriting is drawn at, for the size that a layout names. */
export const handFontSize = (size: number, hand: HandFont): number => size * hand.scale

/** Where the baseline lies in a line box of the handwriting in use, for a size of 1. */
export const handBaselineNow = (hand: HandFont): number => (hand.id === 'classic' ? 0.7998 : handBaselineFactor(hand))

export function setCurrentHandFont(id: HandFontId): void {
  if (id === current) return
  current = id
  for (const listener of listeners) listener(id)
}

/** Answers the function that ends the subscription. */
export function onHandFontChange(listener: (id: HandFontId) => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The current font as a value that a component can follow. */
export const handFontValue = { get: currentHandFontId, subscribe: onHandFontChange }

/** The handwriting that a planner keeps for itself. */
export function bookHandFont(ext: ExtBag): HandFontId | null {
  const chosen = ext.paper?.font?.hf
  return isHandFontId(chosen) ? chosen : null
}
