// The pane about highlighter pens, and the small editor of one pen.
import { useEffect, useState } from 'react'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { penLibraryOf } from '../../core/pens/pen-sets.ts'
import { saveSharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PenQuickEditor } from '../../paper/pens/pen-quick-editor.tsx'
import { samplePlanner } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { buildMirror } from '../../store/shared/send-mirror.ts'
import { loadSharedSettings, sharedSettingsStore } from '../../store/shared/settings.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { runCommand } from '../commands/run.ts'
import { PensPane } from '../settings/panes/pens/pens-pane.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/**
 * Draws the settings pane for pens or the small editor of one pen, over a planner whose pen sets
 * have been used and switched by real commands. Preparing is asynchronous, as the shared settings
 * are loaded first, so nothing is drawn and the scene is not ready until it has finished. The
 * planner is changed first, the mirror is built from the result, and the settings come last.
 */
export const scenes = drawnBy(PensScene, [
  { name: 'pens', width: 720, height: 1080 },
  { name: 'pens_en', width: 720, height: 1110, lang: 'en' },
  { name: 'pens_touch', width: 430, height: 1500, variant: 'touch' },
  { name: 'pen_editor', width: 300, height: 330, variant: 'editor' },
  { name: 'pen_editor_en', width: 300, height: 330, variant: 'editor', lang: 'en' },
])

/** A planner that has used two sets, and a library with one more. */
function prepare(): Promise<void> {
  const { entry, data } = samplePlanner(currentLanguage())
  plannerStore.useMemoryBook(entry, data)
  setCommandRunner(runCommand)
  const pens = ['F5A7BA', 'F7E07A', 'A7E3D1'].map((hex, index) => ({ name: `${index + 1}`, hex, counts: true }))
  // A fixed time, so the saved set is the same on each run.
  const time = '2026-01-01T00:00:00Z'
  const settings = saveSharedPenSet({}, 'A', `${entry.name} II`, pens, time)!
  plannerStore.removeCategory(3)
  // The result is not awaited, yet the planner's sets are read right after it. The command must
  // therefore have changed the planner by the time it returns.
  void runCommand('penset.use', { set: { id: 'B', name: entry.name, pens } })
  const { sets } = penLibraryOf(plannerStore.getState().data)
  void runCommand('penset.switch', { id: sets[0]?.id })
  // Comes after the last change to the planner, because the mirror is built from its state at this
  // moment.
  mirrorStore.setState(buildMirror(plannerStore.getState()), true)
  // The prepared settings go in after loading, or the loaded ones would take their place.
  return loadSharedSettings().then(() => sharedSettingsStore.setState({ settings, loaded: true }))
}

function PensScene({ scene: { variant } }: { scene: SnapScene }) {
  const touch = variant === 'touch'
  // Called while rendering, so it holds before the pane first appears, and with false as well,
  // which undoes an earlier touch scene.
  setSingleWindow(touch)
  const [ready, setReady] = useState(false)
  // `void` keeps the promise from being returned, as an effect may return only a cleanup function.
  useEffect(() => void prepare().then(() => setReady(true)), [])
  useSnapReady(ready)
  // Also guards the editor below, which takes the second pen from the mirror and needs it to be
  // filled.
  if (!ready) return null
  if (variant === 'editor') return <PenQuickEditor pen={mirrorStore.getState().categories[1]!} anchorY={null} />
  return (
    <div
      style={{ padding: touch ? 16 : 28, minHeight: '100vh', background: touch ? 'var(--qm-grouped-bg)' : '#f7f6f3' }}
    >
      <PensPane />
    </div>
  )
}
