// A page of the sample planner in a window of its own size.
import { useMemo } from 'react'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PaperViewContext, plainPaper, type PaperView } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../../paper/sample-planner.ts'
import { createPlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { useSnapReady } from './ready.ts'

const view: PaperView = { ...plainPaper, strands: 'always' }

export function PageScene({ scene }: { scene: SnapScene }) {
  const planner = useMemo(() => {
    const store = createPlannerStore()
    const { entry, data } = samplePlanner(currentLanguage())
    store.useMemoryBook(entry, data)
    return store
  }, [])
  useSnapReady(true)
  const day = scene.data === 'blank' ? sampleEmptyDay : sampleDay
  return (
    <PlannerStoreContext value={planner}>
      <PaperViewContext value={view}>
        <PageFace kind={scene.kind ?? 'daily'} day={day} week={day} front={null} />
      </PaperViewContext>
    </PlannerStoreContext>
  )
}
