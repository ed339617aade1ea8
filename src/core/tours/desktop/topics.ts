// The tours of the desktop, and what its palette and its planner window tell each other while one runs.
import type { Rect } from '../../base/rect.ts'
import type { PaletteSide } from '../../window/palette-edge.ts'

export const TUTORIAL_TOPICS = ['full', 'daily', 'weekly', 'home', 'front', 'pads'] as const
export type TutorialTopic = (typeof TUTORIAL_TOPICS)[number]

export const tutorialTopicOr = (value: unknown): TutorialTopic =>
  TUTORIAL_TOPICS.find((topic) => topic === value) ?? 'full'
export const topicUsesSample = (topic: TutorialTopic): boolean => topic !== 'pads'

/** The `data-tour` marks of the palette. */
// oxfmt-ignore
export const TOUR_GLOW_TARGETS = [
  'book', 'home', 'weekly', 'daily', 'arrows', 'today', 'dday', 'concept', 'pens', 'eraser', 'text', 'meal', 'settings', 'pads',
] as const
export type GlowTarget = (typeof TOUR_GLOW_TARGETS)[number]

export const PALETTE_FRAMES_MSG = 'tour.paletteFrames'

export interface PaletteFrames {
  /** In pixels of the screen. */
  readonly frames: Partial<Record<GlowTarget, Rect>>
  readonly side: PaletteSide
}

/** Under "tour" in the state that all windows share; null while none runs. */
export interface SharedTour {
  /** From its first picture on. */
  readonly running: boolean
  readonly glow: readonly GlowTarget[]
}
