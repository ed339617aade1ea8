// The folded planner, with and without its tasks.
import type { SnapScene } from '../../core/snap/scenes.ts'
import { sampleDay, sampleEmptyDay } from '../../paper/sample-planner.ts'
import { PlannerStoreContext } from '../../store/planner-store.ts'
import { Strip } from '../main/chrome/folded-strip.tsx'
import { useSamplePlanner } from './page-scene.tsx'
import { useSnapReady } from './ready.ts'

export function StripScene({ scene: { variant, data } }: { scene: SnapScene }) {
  useSnapReady(true)
  return (
    <PlannerStoreContext value={useSamplePlanner()}>
      <Strip day={data === 'blank' ? sampleEmptyDay : sampleDay} tasks={variant === 'tasks'} />
    </PlannerStoreContext>
  )
}
