// The scenes that `npm start -- --snap FOLDER` draws. Every file here that is called `…-scene.tsx` or `…-scenes.tsx` exports its own
// as `scenes`; no other file knows them.
import type { ComponentType } from 'react'
import type { SnapScene } from '../../core/snap/scenes.ts'

export interface DrawnScene {
  readonly scene: SnapScene
  /** Calls `useSnapReady` once all of it is there. */
  readonly Drawing: ComponentType<{ scene: SnapScene }>
}

export function drawnBy(Drawing: DrawnScene['Drawing'], scenes: readonly SnapScene[]): DrawnScene[] {
  return scenes.map((scene) => ({ scene, Drawing }))
}

/** Each scene also in English, with "_en" behind its name. */
export function inBothLanguages(scenes: readonly SnapScene[]): SnapScene[] {
  return scenes.flatMap((scene) => [scene, { ...scene, name: `${scene.name}_en`, lang: 'en' }])
}

/** Each scene in both languages, and with "_touch" behind its name for the look of the touch forms. */
export function inBothLooks(scenes: readonly SnapScene[]): SnapScene[] {
  return [...inBothLanguages(scenes), ...scenes.map((scene) => ({ ...scene, name: `${scene.name}_touch` }))]
}
