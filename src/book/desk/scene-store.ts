// The desk as it was last painted, for whatever shows it.
import { createStore } from 'zustand/vanilla'
import type { Rect, Size } from '../../core/base/rect.ts'
import type { DeskPlace } from '../../core/desk/scene-pictures.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

/** The light of one desk at one moment round one book. Its maps have a pixel for each cell of `LIGHT_GRID`. */
export interface DeskLitField extends DeskPlace {
  readonly key: string
  readonly theme: string
  /** The weight of the evening. */
  readonly w: number
  readonly book: Rect
  /** The paper lies higher than the desk, so the pattern of the light falls on it this far off. */
  readonly shift: readonly [x: number, y: number]
  /** Multiplied over paper and desk. */
  readonly P: HTMLCanvasElement
  /** In hard light over the tile; a scene has none. */
  readonly D: HTMLCanvasElement | null
}

/** The plain desk has nothing painted. */
export interface PaintedDesk {
  readonly canvas: HTMLCanvasElement | null
  /** The paper's light over the whole view: to be multiplied, and as the veil that is laid over `canvas` and the paper. */
  readonly paper: HTMLCanvasElement | null
  readonly veil: HTMLCanvasElement | null
  readonly light: DeskLitField | null
}

export const NO_DESK: PaintedDesk & Size = { canvas: null, paper: null, veil: null, light: null, width: 0, height: 0 }

export const deskSceneStore = createStore(() => NO_DESK)
export const useDeskSceneState = storeHook(deskSceneStore)

/** How often the costly things were made. The measurements hold these against what should cause none. */
export const deskWork = { backdrops: 0, irradiances: 0, tiltPictures: 0 }
