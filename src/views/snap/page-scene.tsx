// A page of the sample planner in a window of its own size.
import { useMemo } from 'react'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PaperViewContext, plainPaper, type PaperView } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../../paper/sample-planner.ts'
import { createPlannerStore, type PlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { useSnapReady } from './ready.ts'
import { writtenDays } from './written-days.ts'

/** The last day of two full weeks. */
const sampleSunday = new Date(2026, 2, 15)
const sampleId = '5A3B1E00-0000-4000-8000-000000000001'
const view: PaperView = { ...plainPaper, strands: 'always' }

export function PageScene({ scene }: { scene: SnapScene }) {
  useSnapReady(true)
  return <SamplePage scene={scene} />
}

/** The sample planner whose pages of the kind are written on. */
export function useSamplePlanner(kind: PageKind = 'daily', variant = ''): PlannerStore {
  const weekly = kind === 'weekly'
  return useMemo(() => {
    const store = createPlannerStore()
    if (weekly) {
      const { book, data } = buildSamplePlanner(sampleSunday, sampleId, sampleSunday)
      store.useMemoryBook({ ...book, end: '2026-12-31T00:00:00Z' }, data)
    } else {
      const { entry, data } = samplePlanner(currentLanguage())
      store.useMemoryBook(entry, data)
    }
    writtenDays[variant]?.(store, sampleDay)
    return store
  }, [weekly, variant])
}

export function SamplePage({ scene }: { scene: SnapScene }) {
  const weekly = scene.kind === 'weekly'
  const planner = useSamplePlanner(scene.kind, scene.variant)
  const [written, blank] = weekly ? [sampleDay, '2026-04-08'] : [sampleDay, sampleEmptyDay]
  const day = scene.data === 'blank' ? blank : written
  return (
    <PlannerStoreContext value={planner}>
      <PaperViewContext value={view}>
        <PageFace kind={scene.kind ?? 'daily'} day={day} week={day} front={scene.front ?? null} />
      </PaperViewContext>
    </PlannerStoreContext>
  )
}
