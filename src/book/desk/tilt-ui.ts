// What the tilt to the desk tells the shelf and the desk's layers. Only the tilt writes it.
import { createStore } from 'zustand/vanilla'
import type { Rect, Size } from '../../core/base/rect.ts'
import type { Edges } from '../../ui/state/device.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export type TouchForm = 'phone' | 'tablet'

export interface DeskTiltUi {
  /** From the first frame of a tilt to its last. */
  readonly on: boolean
  /** At rest on the desk. */
  readonly ahead: boolean
  /** The planner that is picked on the shelf. */
  readonly selected: string | null
  readonly cardOpen: boolean
  /** What stands behind the desk. */
  readonly scene: { readonly key: string; readonly canvas: HTMLCanvasElement; readonly final: boolean } | null
  /** The same, blurred, for panes of glass. */
  readonly blurUrl: string | null
  /** The far edge of the fully tilted paper: panes stay above it. */
  readonly paperTop: number
  readonly view: Size
  readonly insets: Edges
  readonly dark: boolean
  readonly form: TouchForm | null
  /** Around the resting book. */
  readonly deskBox: Rect | null
  readonly hint: boolean
}

export const deskTiltUi = createStore<DeskTiltUi>(() => ({
  on: false,
  ahead: false,
  selected: null,
  cardOpen: false,
  scene: null,
  blurUrl: null,
  paperTop: 0,
  view: { width: 1, height: 1 },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
  dark: false,
  form: null,
  deskBox: null,
  hint: false,
}))

export const useDeskTiltUi = storeHook(deskTiltUi)
