// What the phone form shows besides the planner: the camera's view, the open sheet and the snack bar.
import type { ReactNode } from 'react'
import { createStore } from 'zustand/vanilla'
import type { CameraView } from '../../core/touch/camera-aims.ts'
import { storeHook } from './store-hook.ts'

export type { CameraView }
export type PhoneSheet = 'book' | 'date' | 'decorate' | 'share'

export interface ToastAction {
  readonly label: string
  run(): void
  /** The listener hears once it can no longer be done. Returns a function that ends it. */
  onGone?(listener: () => void): () => void
}

export interface SnackMessage {
  readonly text: string
  /** The name of an icon, or a drawing. */
  readonly icon?: ReactNode
  readonly tint?: string
  readonly action?: ToastAction
  readonly ms?: number
  /** The text may take several lines. */
  readonly stack?: boolean
}

export interface Snack extends SnackMessage {
  readonly ms: number
  readonly id: number
}

export interface RestPose {
  readonly x: number
  readonly y: number
  readonly u: number
  readonly fitU: number
}

export interface PhoneUi {
  readonly view: CameraView
  readonly weekCol: number
  readonly sheet: PhoneSheet | null
  /** The buttons that a narrow head bar has folded away. */
  readonly headerTuck: { readonly gallery: boolean; readonly extras: boolean }
  readonly snack: Snack | null
  /** The camera's scale and pose when it last came to rest; pictures of pages are taken for them. */
  readonly restU: number
  readonly rest: RestPose | null
}

export const phoneUiStore = createStore<PhoneUi>(() => ({
  view: 'page',
  weekCol: 0,
  sheet: null,
  headerTuck: { gallery: false, extras: false },
  snack: null,
  restU: 0,
  rest: null,
}))
export const usePhoneUi = storeHook(phoneUiStore)
const { getState: now, setState: set } = phoneUiStore

export function setView(view: CameraView): void {
  if (view !== now().view) set({ view })
}

export function setWeekCol(weekCol: number): void {
  if (weekCol !== now().weekCol) set({ weekCol })
}

export const openSheet = (sheet: PhoneSheet | null): void => set({ sheet })

export function setRestU(u: number): void {
  const restU = roundedScale(u)
  if (restU > 0 && restU !== now().restU) set({ restU })
}

/** A pose that differs by less than the eye sees is the same one, so that nothing is drawn again for it. */
export function setRest(rest: RestPose): void {
  const old = now().rest
  if (!old || poseKey(old) !== poseKey(rest)) set({ rest })
}

let snacks = 0

export function showSnack(message: SnackMessage): void {
  set({ snack: { ...message, ms: message.ms ?? 3000, id: ++snacks } })
}

/** With an id, only when that snack is still the one shown. */
export function hideSnack(id?: number): void {
  if (id === undefined || id === now().snack?.id) set({ snack: null })
}

/** A screen reader needs time to reach the snack's button. */
export const snackHoldMs = (ms: number, screenReader: boolean): number => (screenReader ? Math.max(ms, 5000) : ms)

const roundedScale = (u: number) => (Number.isFinite(u) && u > 0 ? Math.round(u * 1000) / 1000 : 0)
const poseKey = ({ x, y, u, fitU }: RestPose) =>
  [Math.round(x * 10), Math.round(y * 10), roundedScale(u), roundedScale(fitU)].join()
