// What draws a scene, by the scene's view. A drawing calls `useSnapReady` once all of it is there.
import type { ComponentType } from 'react'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { StartFailure } from '../start/failure.tsx'
import { useSnapReady } from './ready.ts'

export type SnapDrawing = ComponentType<{ scene: SnapScene }>

/**
 * The record must have an entry for each view, so a view added to the scenes fails type checking
 * until something draws it. Modules are imported when a drawing is asked for, which keeps one
 * scene from loading the code of all the others.
 */
export const drawings: Record<SnapScene['view'], () => Promise<SnapDrawing>> = {
  shelf: async () => (await import('./shelf-scenes.tsx')).ShelfScene,
  firstRun: async () => (await import('./shelf-scenes.tsx')).FirstRunScene,
  // Defined below and needs no import; it is wrapped in a promise to have the same type as the
  // rest.
  startFailure: async () => FailureScene,
  page: async () => (await import('./page-scene.tsx')).PageScene,
  picture: async () => (await import('./picture-scene.tsx')).PictureScene,
  turn: async () => (await import('./turn-scene.tsx')).TurnScene,
  tasks: async () => (await import('./task-scenes.tsx')).TaskScene,
  controls: async () => (await import('./controls-scene.tsx')).ControlsScene,
  lock: async () => (await import('./shell-scenes.tsx')).LockScene,
  pens: async () => (await import('./pens-scene.tsx')).PensScene,
  palette: async () => (await import('./palette-scene.tsx')).PaletteScene,
  strip: async () => (await import('./strip-scene.tsx')).StripScene,
  notices: async () => (await import('./shell-scenes.tsx')).NoticesScene,
}

/**
 * Nothing is loaded or awaited here, so the scene is ready from its first render.
 */
function FailureScene() {
  useSnapReady(true)
  return <StartFailure error={new Error('The program behind this window has ended.')} />
}
