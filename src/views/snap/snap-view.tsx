// Draws the scene that the address names, for a picture. Without a name it tells the host which scenes there are.
import { useEffect, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { bookToText } from '../../core/records/planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { closeLockedPanels } from '../lock/lock-wiring.ts'
import { closeWithPage } from '../shell/close-with-page.ts'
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
  return () => (shot ? <ShownScene {...shot} /> : `unknown shot ${name}`)
})

/**
 * Whoever presses what it shows can ask what that has done to the planner, turn the page as another device does, and have the scene back as
 * it was.
 */
function ShownScene({ scene, Drawing }: DrawnScene) {
  const [times, setTimes] = useState(0)
  const [{ data, activeBook }] = useState(plannerStore.getState)
  const [entry] = useState(activeBook)
  useEffect(() => {
    const planner = () => bookToText(plannerStore.getState().data)
    const again = () => {
      closeLockedPanels()
      if (entry) plannerStore.useMemoryBook(entry, data)
      setTimes((before) => before + 1)
    }
    const turn = () => {
      const { kind } = sharedStore.getState()
      sharedStore.setState({ kind: kind === 'monthly' ? 'weekly' : 'monthly' })
    }
    Object.assign(window, { snap: { planner, again, turn } })
    return closeWithPage()
  }, [entry, data])
  return <Drawing key={times} scene={scene} />
}

/** A scene is drawn with its own file alone where that is known: the styles of others could hide that it lacks one. */
async function loadScenes(only: string | null) {
  const wanted = Object.entries(files).filter(([file]) => only === null || file === only)
  const loaded = await Promise.all(wanted.map(async ([file, load]) => (await load()).map((row) => ({ ...row, file }))))
  return loaded.flat()
}
