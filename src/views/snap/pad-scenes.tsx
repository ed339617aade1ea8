// Memo pads and stickers on a day and on a week, and the drawer that they come from.
import { useEffect, useState } from 'react'
import { MIN_WINDOW_SIZE } from '../../core/page/sizes.ts'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { MemoDrawer } from '../../paper/pads/drawer/drawer.tsx'
import { sampleItemId, sampleItems } from '../../paper/pads/sample-items.ts'
import { selectPad } from '../../paper/pads/selection.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

/**
 * Draws a day or a week with sample pads and stickers, with the drawer open when the scene names a
 * variant. An effect fills the shared planner and nav stores from the scene, so the first render
 * happens before the sample is in them. The same effect starts a timer, and its end marks the
 * scene as ready.
 */
const daily = { width: 639, height: 1000 }

/**
 * A scene without a kind is a daily page. The variant picks the drawer's tab, and without one no
 * drawer is drawn.
 */
export const scenes = drawnBy(
  PadScene,
  inBothLanguages([
    { name: 'pads_daily', ...daily },
    { name: 'pads_daily_small', ...MIN_WINDOW_SIZE.daily },
    { name: 'pads_weekly', width: 1400, height: 894, kind: 'weekly' },
    { name: 'pads_weekly_small', ...MIN_WINDOW_SIZE.weekly, kind: 'weekly' },
    { name: 'pads_drawer', ...daily, variant: 'pad' },
    { name: 'pads_drawer_small', ...MIN_WINDOW_SIZE.daily, variant: 'pad' },
    { name: 'pads_drawer_wide', width: 1400, height: 894, kind: 'weekly', variant: 'pad' },
    { name: 'pads_drawer_stickers', ...daily, variant: 'deco' },
  ]),
)

const monday = '2026-03-09'
const SLID_MS = 400

function openPlanner({ kind, variant }: SnapScene): void {
  // Months count from zero, so this is 15 March 2026, the Sunday of the week that starts on
  // `monday`.
  const sunday = new Date(2026, 2, 15)
  const week = buildSamplePlanner(sunday, sampleItemId(99), sunday)
  const { entry, data } = kind === 'weekly' ? { entry: week.book, data: week.data } : samplePlanner(currentLanguage())
  // The spread works on whole top-level keys: a key that the sample items share with the planner's
  // own bag replaces it and is not merged.
  const ext = { ...data.ext, ...sampleItems(sampleDay, monday, currentLanguage()) }
  plannerStore.useMemoryBook(entry, { ...data, ext })
  navStore.getState().set({ day: sampleDay, week: monday })
  // Runs for the two plain daily scenes, whose kind and variant are both missing. The book must be
  // open first, as the selection names it by its id.
  if (!kind && !variant) selectPad({ kind: 'deco', bookId: entry.id, ns: 'deco-2026-03', id: sampleItemId(0) })
}

function PadScene({ scene }: { scene: SnapScene }) {
  const [slid, setSlid] = useState(false)
  useEffect(() => {
    openPlanner(scene)
    const timer = setTimeout(() => setSlid(true), SLID_MS)
    // Stops a timer of a scene that has been left from marking a later one as ready.
    return () => clearTimeout(timer)
  }, [scene])
  useSnapReady(slid)
  return (
    <PaperViewContext value={{ ...plainPaper, strands: 'always' }}>
      <PageFace kind={scene.kind ?? 'daily'} day={sampleDay} week={monday} front={null} />
      {scene.variant && <MemoDrawer tab={scene.variant === 'deco' ? 'deco' : 'pad'} />}
    </PaperViewContext>
  )
}
