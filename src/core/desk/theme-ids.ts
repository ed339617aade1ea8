// The desks that the paper of the touch forms may lie on, by name only: a window without a desk loads no more of them.

export const DESK_THEME_IDS = [
  'default',
  'school',
  'white',
  'beach',
  'cafe',
  'library',
  'linen',
  'night',
  'sakura',
  'pool',
  'camp',
  'picnic',
  'space',
] as const

export type DeskThemeId = (typeof DESK_THEME_IDS)[number]

export const normaliseDeskTheme = (id: unknown): DeskThemeId =>
  DESK_THEME_IDS.find((known) => known === id) ?? 'default'
