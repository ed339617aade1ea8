// Tells of every change of the desk's theme or its light.
import { followDeskTheme } from '../../store/device/desk.ts'
import { watchDarkMode } from './light-now.ts'
import { deskSceneStore } from './scene-store.ts'

/** The answer ends it. */
export function watchDeskLook(changed: () => void): () => void {
  const stops = [followDeskTheme(changed), watchDarkMode(changed), deskSceneStore.subscribe(() => changed())]
  return () => stops.forEach((stop) => stop())
}
