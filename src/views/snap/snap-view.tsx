// Draws the scene that the address names, for a picture. Without a name it tells the host which scenes there are.
import { getBridge } from '../../bridge/current.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { shownScene } from './ready.ts'
import { writeInLongWords } from './long-words.ts'
import type { DrawnScene } from './scenes.ts'

const files = import.meta.glob<readonly DrawnScene[]>(['./*-scene.tsx', './*-scenes.tsx'], { import: 'scenes' })

export const SnapView = onFirstNeed(async () => {
  const name = shownScene()
  const found = await loadScenes(new URLSearchParams(location.search).get('file'))
  if (name === null) {
    getBridge().snap.list(found.map(({ scene, file }) => ({ ...scene, file })))
    return () => found.map(({ scene }) => scene.name).join(' ')
  }
  if (new URLSearchParams(location.search).get('words') === 'long') writeInLongWords()
  const shot = found.find(({ scene }) => scene.name === name)
  return () => (shot ? <shot.Drawing scene={shot.scene} /> : `unknown shot ${name}`)
})

/** A scene is drawn with its own file alone where that is known: the styles of others could hide that it lacks one. */
async function loadScenes(only: string | null) {
  const wanted = Object.entries(files).filter(([file]) => only === null || file === only)
  const loaded = await Promise.all(wanted.map(async ([file, load]) => (await load()).map((row) => ({ ...row, file }))))
  return loaded.flat()
}
