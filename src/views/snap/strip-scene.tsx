// The folded planner, with and without its tasks.
import type { SnapScene } from '../../core/snap/scenes.ts'
import { sampleDay, sampleEmptyDay } from '../../paper/sample-planner.ts'
import { PlannerStoreContext } from '../../store/planner-store.ts'
import { Strip } from '../main/chrome/folded-strip.tsx'
import { useSamplePlanner } from './page-scene.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/**
 * Draws the folded strip in four pictures through one component, where the variant decides whether
 * the tasks are listed and the data field swaps the sample day for the empty one.
 */
export const scenes = drawnBy(StripScene, [
  { name: 'strip', width: 300, height: 40 },
  { name: 'strip_tasks', width: 300, height: 262, variant: 'tasks' },
  { name: 'strip_tasks_en', width: 300, height: 262, variant: 'tasks', lang: 'en' },
  { name: 'strip_empty', width: 300, height: 82, variant: 'tasks', data: 'blank' },
])

function StripScene({ scene: { variant, data } }: { scene: SnapScene }) {
  // Nothing is loaded and no step is run here, so the scene reports itself ready from its first
  // render.
  useSnapReady(true)
  return (
    <PlannerStoreContext value={useSamplePlanner()}>
      <Strip day={data === 'blank' ? sampleEmptyDay : sampleDay} tasks={variant === 'tasks'} />
    </PlannerStoreContext>
  )
}
