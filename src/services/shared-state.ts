// The shared view state: one record for all windows. Every change goes whole to each of them.
import { hostSharedKeys, sharedDefaults, type SharedViewState } from '../bridge/contract.ts'
import { isRecord } from '../core/base/json.ts'
import type { AppSettings } from './data/app-settings.ts'

type Patch = Partial<SharedViewState>

/** These last beyond the run, under the same names in the app settings. */
const lasting = [
  'paletteEdge',
  'paletteCollapsed',
  'paletteAutoCollapse',
  'forms',
] as const satisfies (keyof SharedViewState)[]
const edges = ['left', 'right', 'top', 'bottom']

export interface SharedState {
  get(): SharedViewState
  /** For the host itself: all keys count. */
  set(patch: Patch): void
  /** For a view: the keys that are the host's do not count. */
  setFromView(patch: Patch): void
  /** Takes keys out of the bag. */
  dropExt(keys: readonly string[]): void
  /** Hears what a view has changed, after the windows were told. */
  onViewChange(listener: (patch: Patch) => void): void
}

export function createSharedState(settings: AppSettings, publish: (state: SharedViewState) => void): SharedState {
  const listeners: ((patch: Patch) => void)[] = []
  const edge = settings.get('paletteEdge')
  const forms = settings.get('forms')
  let state: SharedViewState = {
    ...sharedDefaults,
    paletteEdge: edges.includes(edge as string) ? (edge as SharedViewState['paletteEdge']) : sharedDefaults.paletteEdge,
    paletteCollapsed: settings.get('paletteCollapsed') === true,
    paletteAutoCollapse: settings.get('paletteAutoCollapse') === true,
    ...(isRecord(forms) && { forms: forms as NonNullable<SharedViewState['forms']> }),
  }

  function set(patch: Patch): void {
    // Several windows write keys of the bag at once: each key is merged by itself, so that none takes back another's.
    state = { ...state, ...patch, ext: { ...state.ext, ...patch.ext } }
    publish(state)
    const kept = lasting.filter((key) => key in patch)
    if (kept.length > 0) void settings.set(Object.fromEntries(kept.map((key) => [key, state[key]])))
  }

  function setFromView(wanted: Patch): void {
    const patch: Record<string, unknown> = { ...wanted }
    for (const key of hostSharedKeys) delete patch[key]
    set(patch as Patch)
    for (const listener of listeners) listener(patch as Patch)
  }

  function dropExt(keys: readonly string[]): void {
    const ext = Object.fromEntries(Object.entries(state.ext).filter(([key]) => !keys.includes(key)))
    state = { ...state, ext }
    publish(state)
  }

  return { get: () => state, set, setFromView, dropExt, onViewChange: (listener) => void listeners.push(listener) }
}
