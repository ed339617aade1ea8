const viewNames = [
  'main',
  'rings',
  'palette',
  'settings',
  'onboarding',
  'compose',
  'deskside',
  'deskboard',
  'traymenu',
  'pdf',
  'print',
  'snap',
] as const

/** The view that a window shows; it is chosen by the host when it loads the window. */
export type ViewName = (typeof viewNames)[number]

/** An address that names no view shows the planner too. */
export const showsPlanner = (view: string): boolean => view === 'main' || !viewNames.some((name) => name === view)

/** Of the window that this runs in. */
export const viewOfWindow = (): string => new URLSearchParams(location.search).get('view') ?? 'main'
