import type { ViewName } from './records.ts'

/** The views that exist. The host opens no other window, and the bridge offers nothing that would need one. */
export const builtViews = [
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
] as const satisfies readonly ViewName[]
export type BuiltView = (typeof builtViews)[number]

export const isBuilt = (view: ViewName): boolean => (builtViews as readonly ViewName[]).includes(view)

/** Subjects that have a switch or a row of keys in the settings. */
export type Subject =
  | 'monthly'
  | 'pads'
  | 'deskPads'
  | 'ink'
  | 'openBook'
  | 'movingDays'
  | 'bookmarks'
  | 'composing'
  | 'print'
  | 'sync'
  | 'tour'

/** What the program does not have yet: the settings leave out the controls and keys of these. */
const missingSubjects: readonly Subject[] = []

export const hasSubject = (subject: Subject): boolean => !missingSubjects.includes(subject)
