// The gallery of all pages at three zooms, with hits and with the diary's contents, and the flash that a hit ends in.

import { PageGalleryHost } from '../../book/gallery/gallery.tsx'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay } from '../../paper/sample-planner.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { useNav } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setSharedStore } from '../../store/shared/view-state.ts'
import { openGalleryList } from '../../ui/state/gallery.ts'
import { openSamplePlanner } from './page-tool-scenes.tsx'
import { drawnBy, inBothLanguages, inBothLooks } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'

/**
 * Makes a step that presses a key. The focused element is looked up when the step runs, so the
 * press goes wherever the step before it left the focus, and it bubbles to handlers further up.
 */
const key = (name: string) => () =>
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true }))

/**
 * Searches for the first word of the day's second task, so that there is a hit in either language.
 * The field must have the focus first, because the text goes in where the cursor is, with the
 * input events that typing would cause.
 */
function searchATask(): void {
  const [word = ''] = plannerStore.getState().day(sampleDay).tasks[1]!.text.split(' ')
  document.querySelector<HTMLElement>('.pg-search [type=search]')!.focus()
  document.execCommand('insertText', false, word)
}

/**
 * Stops the flash at 1200 milliseconds, so that the picture shows the same moment on every run.
 * Without a flash there is nothing to loop over.
 */
function holdFlash(): void {
  for (const flash of document.querySelector('[data-search-flash]')?.getAnimations() ?? []) {
    flash.pause()
    flash.currentTime = 1200
  }
}

/**
 * What to do in the open gallery, by variant. The keys also name the scenes. For `flash`, an empty
 * step stands between choosing the hit and holding its flash, as the flash has to be on the page
 * before it can be paused.
 */
const steps: Readonly<Record<string, readonly (() => void)[]>> = {
  grid: [],
  near: [key('+')],
  far: [key('-'), key('-')],
  hits: [searchATask, key('ArrowDown')],
  diary: [press('[data-filter="diary"]')],
  flash: [searchATask, key('Enter'), () => {}, holdFlash],
}

export const scenes = drawnBy(GalleryScene, [
  ...inBothLooks(
    Object.keys(steps).map((variant) => ({ name: `gallery_${variant}`, width: 639, height: 1000, variant })),
  ),
  ...inBothLanguages([
    { name: 'gallery_wide', width: 1400, height: 894, variant: 'grid' },
    { name: 'gallery_small', width: 358, height: 560, variant: 'grid' },
    { name: 'gallery_small_hits', width: 358, height: 560, variant: 'hits' },
  ]),
])

function GalleryScene({ scene }: { scene: SnapScene }) {
  useSceneSteps(
    () => {
      // The planner opened first supplies the id. A fresh sample built around Sunday, 15 March
      // 2026 then takes its place under that id, with its end moved to the end of June so that the
      // gallery has many pages to show.
      const id = openSamplePlanner(scene)
      const sunday = new Date(2026, 2, 15)
      const { book, data } = buildSamplePlanner(sunday, id, sunday)
      plannerStore.useMemoryBook({ ...book, end: '2026-06-30T00:00:00Z' }, data)
      // Adds a diary page after each of four days, from two days before the sample day to three
      // after it. The title is the day's comment and the text its tasks, joined by full stops, so
      // the diary filter and the search have something to find.
      plannerStore.stepEdit(undoLabel('edit'), (draft) => {
        for (const day of [-2, 0, 1, 3].map((days) => addDaysToKey(sampleDay, days))) {
          const { comment, tasks } = plannerStore.getState().day(day)
          const text = tasks.map((task) => task.text).join('. ')
          extSet(draft, 'ins-2026-03', day, { k: 'diary', at: `d:${day}`, pos: 'after', t: day, title: comment, text })
        }
      })
      setSharedStore({ kind: 'daily' })
      // The gallery has to be open before the variant's own steps, which look for its search field
      // and buttons. The condition below then waits until no page holder is empty.
      return [() => openGalleryList(), ...steps[scene.variant!]!]
    },
    () => !document.querySelector('.pg-holder:empty'),
  )

  // The page under the gallery follows the navigation, so a hit that is chosen there shows up
  // here, with its slot.
  const { day, slot } = useNav((nav) => nav)
  return (
    <>
      <PageFace kind="daily" day={day} week={day} front={null} slot={slot} />
      <PageGalleryHost />
    </>
  )
}
