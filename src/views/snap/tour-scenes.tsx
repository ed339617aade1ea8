// Every step of the desktop's tour, over the sample planner.
import { useState } from 'react'
import { periodOf } from '../../core/calendar/period.ts'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { sampleTourDays } from '../../core/tours/days.ts'
import { type TourContext, tourSceneKind, tutorialSteps } from '../../core/tours/desktop/steps.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { TourStage } from '../tours/desktop/stage.tsx'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { useSceneSteps } from './steps.ts'
import { randomUuid } from '../../core/base/ids.ts'

/**
 * The steps of the full tour are made twice. Here they only supply ids and kinds for the scene
 * list; when a scene is drawn they are made again from the sample planner's own days. The id,
 * carried as the variant, joins the two, so both lists must contain it. The drawn scene puts the
 * tour's stage over the page that the step belongs to.
 */
const listed = tutorialSteps('full', { day: todayKey(), week: todayKey(), weekStart: 'monday', usesSample: true })

export const scenes = drawnBy(
  TourShot,
  inBothLanguages(
    listed.map(({ id, scene }, at): SnapScene => {
      // A daily step gets an upright window; every other kind gets the broad one.
      const kind = tourSceneKind(scene)
      const size = kind === 'daily' ? { width: 560, height: 877 } : { width: 1270, height: 811 }
      // The third step has at = 2 and so a name that starts with tour_03_. The variant leaves the
      // number out, because the step is found again by its id.
      return { name: `tour_${String(at + 1).padStart(2, '0')}_${id}`, variant: id, kind, ...size, optIn: true }
    }),
  ),
)

function openSample(): TourContext {
  const { book, data } = buildSamplePlanner(new Date(), randomUuid(), new Date())
  plannerStore.useMemoryBook(book, data)
  // The data is read back from the store after loading, so the tour is given the same data that
  // the page draws from.
  const planner = { book, data: plannerStore.getState().data, taskFit: 'wrap' } as const
  return {
    ...sampleTourDays(periodOf(book), todayKey(), 'monday', data.days),
    weekStart: 'monday',
    usesSample: true,
    planner,
  }
}

function TourShot({ scene }: { scene: SnapScene }) {
  // This fills the store and must stay ahead of the steps, which are made from its result. Both
  // run once per mount, so a later render does not load the planner again.
  const [context] = useState(openSample)
  const [steps] = useState(() => tutorialSteps('full', context))
  const at = steps.findIndex(({ id }) => id === scene.variant)
  const step = steps[at]!
  // Only these two steps show a front page; null leaves the ordinary page of the day or week.
  const front = step.scene === 'cover' || step.scene === 'motto' ? step.scene : null
  // The holes glide to the page once it is there.
  useSceneSteps(() => [() => {}, () => {}])
  return (
    <>
      <PageFace kind={scene.kind!} day={context.day} week={context.week} front={front} interactive={false} />
      <TourStage topic="full" step={step} number={at + 1} count={steps.length} visible />
    </>
  )
}
