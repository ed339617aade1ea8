// The steps of the touch tour by their ids, which a device stores, and the parts in which the tour can be seen again.

// oxfmt-ignore
export const GUIDE_TOUR_STEP_IDS = [
  'intro', 'chrome.book', 'chrome.kind', 'daily.turn', 'tools.case', 'daily.paint', 'daily.write', 'daily.dday', 'daily.share',
  'weekly.flip', 'home.overview', 'front.pages', 'sync.about', 'sync.devices', 'desk.theme', 'tools.pens', 'end',
] as const
export type GuideStepId = (typeof GUIDE_TOUR_STEP_IDS)[number]

/** Shown by themselves to whoever finished the tour before they came. */
const NEWS_STEPS: readonly GuideStepId[] = ['sync.about', 'sync.devices', 'desk.theme', 'tools.pens']
export const isNewsStep = (id: GuideStepId): boolean => NEWS_STEPS.includes(id)

/** Null for what names no step. A retired id names the step that took its place. */
export const guideStepIdOf = (value: unknown): GuideStepId | null =>
  value === 'chrome.settings' ? 'sync.about' : (GUIDE_TOUR_STEP_IDS.find((id) => id === value) ?? null)

/** A step that this list lacks is taken up at the next that it has. */
export function resumeIndex(steps: readonly { readonly id: GuideStepId }[], stored: unknown): number {
  const from = guideStepIdOf(stored)
  if (!from) return 0
  const at = steps.findIndex(({ id }) => GUIDE_TOUR_STEP_IDS.indexOf(id) >= GUIDE_TOUR_STEP_IDS.indexOf(from))
  return at >= 0 ? at : Math.max(0, steps.length - 1)
}

export const GUIDE_TOUR_PARTS = ['full', 'daily', 'weekly', 'home', 'front'] as const
export type GuidePart = (typeof GUIDE_TOUR_PARTS)[number]

export const stepInPart = (part: GuidePart, id: GuideStepId): boolean =>
  part === 'full' ||
  id.startsWith(`${part}.`) ||
  (part === 'daily' && (id.startsWith('chrome.') || id === 'tools.case'))
