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
import { drawnBy } from './scenes.ts'
import { writtenDays } from './written-days.ts'

/**
 * Draws one page or front page of the sample planner for each scene. The planner lives in a store
 * made for the scene and handed down by context, so the shared planner store is left alone. That
 * store is filled while rendering, which is why the scene can report itself ready at once. The
 * hook and the page component are exported apart from the ready signal, so other views can draw
 * the same sample and decide for themselves when they are done.
 */
export const scenes = drawnBy(PageScene, [
  { name: 'daily', width: 1277, height: 2000, kind: 'daily', data: 'sample' },
  { name: 'daily_en', width: 1277, height: 2000, kind: 'daily', data: 'sample', lang: 'en' },
  { name: 'daily_blank', width: 1277, height: 2000, kind: 'daily', data: 'blank' },
  { name: 'daily_window', width: 639, height: 1000, kind: 'daily', data: 'sample' },
  { name: 'daily_window_en', width: 639, height: 1000, kind: 'daily', data: 'sample', lang: 'en' },
  { name: 'daily_small', width: 358, height: 560, kind: 'daily', data: 'sample' },
  { name: 'daily_small_en', width: 358, height: 560, kind: 'daily', data: 'sample', lang: 'en' },
  { name: 'weekly', width: 2000, height: 1277, kind: 'weekly', data: 'sample' },
  { name: 'weekly_blank', width: 2000, height: 1277, kind: 'weekly', data: 'blank', lang: 'en' },
  { name: 'weekly_window', width: 1400, height: 894, kind: 'weekly', data: 'sample' },
  { name: 'weekly_window_en', width: 1400, height: 894, kind: 'weekly', data: 'sample', lang: 'en' },
  { name: 'weekly_small', width: 877, height: 560, kind: 'weekly', data: 'sample' },
  { name: 'weekly_small_en', width: 877, height: 560, kind: 'weekly', data: 'sample', lang: 'en' },
  { name: 'cover', width: 1277, height: 2000, kind: 'daily', front: 'cover', data: 'sample' },
  { name: 'cover_window_en', width: 639, height: 1000, kind: 'daily', front: 'cover', lang: 'en' },
  { name: 'cover_small', width: 358, height: 560, kind: 'daily', front: 'cover', data: 'sample' },
  { name: 'cover_weekly', width: 1400, height: 894, kind: 'weekly', front: 'cover', data: 'sample' },
  { name: 'motto', width: 1277, height: 2000, kind: 'daily', front: 'motto', data: 'sample' },
  { name: 'motto_blank', width: 639, height: 1000, kind: 'daily', front: 'motto', data: 'blank' },
  { name: 'motto_blank_en', width: 639, height: 1000, kind: 'daily', front: 'motto', data: 'blank', lang: 'en' },
  { name: 'motto_weekly', width: 1400, height: 894, kind: 'weekly', front: 'motto', data: 'sample' },
  { name: 'day_links', width: 1277, height: 2000, variant: 'links' },
  { name: 'day_links_en', width: 639, height: 1000, variant: 'links', lang: 'en' },
  { name: 'timetable', width: 1277, height: 2000, variant: 'markers' },
  { name: 'timetable_en', width: 639, height: 1000, variant: 'markers', lang: 'en' },
  { name: 'time_log', width: 1277, height: 2000, variant: 'times' },
  { name: 'time_log_en', width: 639, height: 1000, variant: 'times', lang: 'en' },
])

/** The last day of two full weeks. */
const sampleSunday = new Date(2026, 2, 15)
/**
 * A constant and not a random value, so that the planner is built from the same id on each run.
 */
const sampleId = '5A3B1E00-0000-4000-8000-000000000001'
/**
 * Kept outside the component so that the context value stays the same object, and a new render
 * does not by itself update those who read it.
 */
const view: PaperView = { ...plainPaper, strands: 'always' }

function PageScene({ scene }: { scene: SnapScene }) {
  useSnapReady(true)
  return <SamplePage scene={scene} />
}

/** The sample planner whose pages of the kind are written on. */
export function useSamplePlanner(kind: PageKind = 'daily', variant = ''): PlannerStore {
  // A monthly kind counts as not weekly and gets the same planner as a daily one.
  const weekly = kind === 'weekly'
  // A change of variant or between weekly and not weekly makes a fresh store, and whatever was
  // written in the old one is gone. The language is read when the store is built.
  return useMemo(() => {
    const store = createPlannerStore()
    if (weekly) {
      const { book, data } = buildSamplePlanner(sampleSunday, sampleId, sampleSunday)
      // The end is moved to the last day of 2026, so that the book takes in 2026-04-08, the day
      // that the blank weekly page shows.
      store.useMemoryBook({ ...book, end: '2026-12-31T00:00:00Z' }, data)
    } else {
      const { entry, data } = samplePlanner(currentLanguage())
      store.useMemoryBook(entry, data)
    }
    // Writes the extra content of a variant before the store is returned, so the first render has
    // it already. The empty default, or a variant without an entry, leaves the planner as it was
    // built.
    writtenDays[variant]?.(store, sampleDay)
    return store
  }, [weekly, variant])
}

export function SamplePage({ scene }: { scene: SnapScene }) {
  const weekly = scene.kind === 'weekly'
  const planner = useSamplePlanner(scene.kind, scene.variant)
  // The blank day differs by kind because the two planners are built from different data.
  const [written, blank] = weekly ? [sampleDay, '2026-04-08'] : [sampleDay, sampleEmptyDay]
  // Only 'blank' picks the blank day. Scenes that give no data, such as `cover_window_en` or
  // `day_links`, get the written one. The same key is passed on as the week too, so the week may
  // be named by a day in its middle: 2026-04-08 is a Wednesday.
  const day = scene.data === 'blank' ? blank : written
  return (
    <PlannerStoreContext value={planner}>
      <PaperViewContext value={view}>
        <PageFace kind={scene.kind ?? 'daily'} day={day} week={day} front={scene.front ?? null} />
      </PaperViewContext>
    </PlannerStoreContext>
  )
}
