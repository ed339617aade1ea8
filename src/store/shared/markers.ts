// The timetable markers of this device, as all its planners offer them.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { CommandResult } from '../../bridge/commands/command.ts'
import { sameJson } from '../../core/base/same.ts'
import {
  applyMarkerOpToSettings,
  BUILT_IN_MARKER_CATALOG,
  extractMarkerItems,
  type MarkerCatalog,
  type MarkerItems,
  type MarkerOp,
  parseMarkerCatalog,
  visibleMarkers,
} from '../../core/timetable/marker-catalog.ts'
import { featureOn } from './features.ts'
import { changeSharedSettings, sharedSettingsStore } from './settings.ts'

interface MarkerState {
  readonly items: MarkerItems | null
  readonly catalog: MarkerCatalog
}

export const markerCatalogStore = createStore<MarkerState>(() => ({ items: null, catalog: BUILT_IN_MARKER_CATALOG }))

export function setMarkerItems(items: MarkerItems | null): void {
  if (!sameJson(items, markerCatalogStore.getState().items))
    markerCatalogStore.setState({ items, catalog: parseMarkerCatalog(items) })
}

sharedSettingsStore.subscribe(({ settings }, before) => {
  // Windows that have not read the settings know the markers from the planner window.
  if (settings !== before.settings) setMarkerItems(extractMarkerItems(settings))
})

const offered = ({ catalog }: MarkerState) => (featureOn('customMarkers') ? catalog : BUILT_IN_MARKER_CATALOG)

export const currentMarkerCatalog = (): MarkerCatalog => offered(markerCatalogStore.getState())
export const useMarkerCatalog = (): MarkerCatalog => useStore(markerCatalogStore, offered)

/** The marker while it is offered, else the first that is. */
export function pickVisibleMarker(key: string, catalog = currentMarkerCatalog()): string {
  const shown = visibleMarkers(catalog)
  return (shown.find((entry) => entry.key === key) ?? shown[0])?.key ?? 'meal'
}

/** The message tells when the settings could not be written; an edit that is refused says nothing. */
export async function editMarkers(op: MarkerOp): Promise<CommandResult<never>> {
  let refused = false
  const message = await changeSharedSettings((settings) => {
    const next = applyMarkerOpToSettings(settings, op)
    refused = next === null
    return next
  })
  return { ok: message === null && !refused, ...(message !== null && { message }) }
}
