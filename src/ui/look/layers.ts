// The stacking order of everything that floats over the paper, lowest first.

export const LAYERS = {
  /** The selection bar and other small bars over the page. */
  bar: 70,
  coverEditor: 90,
  /** The desktop's news dialog lies under every sheet. */
  news: 95,
  tour: 400,
  /** What is opened from the planner wizard lies over it. */
  wizard: 850,
  sheet: 860,
  photoEditor: 865,
  settings: 900,
  modal: 950,
  /** Questions that may come up over an open dialog. */
  question: 1000,
  /** Whatever is open may have led to it. */
  notice: 1050,
  menu: 1100,
  partnerFlow: 1150,
  tooltip: 1200,
  /** The lock covers everything. */
  lock: 2000,
} as const
