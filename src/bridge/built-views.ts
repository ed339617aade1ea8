import type { ViewName } from './records.ts'

/** The views that exist. The host opens no other window, and the bridge offers nothing that would need one. */
export const builtViews = ['main', 'rings', 'palette', 'snap'] as const satisfies readonly ViewName[]
export type BuiltView = (typeof builtViews)[number]

export const isBuilt = (view: ViewName): boolean => (builtViews as readonly ViewName[]).includes(view)
