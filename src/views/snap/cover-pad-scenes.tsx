// Memo pads and stickers on the cover, and the list of all memo pads.
import { useEffect, useState } from 'react'
import { MIN_WINDOW_SIZE } from '../../core/page/sizes.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleItems, sampleItemsElsewhere } from '../../paper/pads/sample-items.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { AllPadsSheet } from '../pads/all-pads-sheet.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

const daily = { width: 639, height: 1000 }

/**
 * The scenes without a front show the list of all pads over a daily page; those with one show the
 * cover alone. The blank scene opens the same planner without the sample items.
 */
export const scenes = drawnBy(
  CoverPadScene,
  inBothLanguages([
    { name: 'pads_cover', ...daily, front: 'cover' },
    { name: 'pads_cover_small', ...MIN_WINDOW_SIZE.daily, front: 'cover' },
    { name: 'pads_cover_wide', width: 1400, height: 894, kind: 'weekly', front: 'cover' },
    { name: 'pads_all', ...daily },
    { name: 'pads_all_small', ...MIN_WINDOW_SIZE.daily },
    { name: 'pads_all_empty', ...MIN_WINDOW_SIZE.daily, data: 'blank' },
  ]),
)

const monday = '2026-03-09'
/**
 * How long the scene waits after opening the planner before it reports itself ready, so that the
 * pads are pictured unfolded.
 */
const UNFOLDED_MS = 400

function CoverPadScene({ scene }: { scene: SnapScene }) {
  const [{ entry, data }] = useState(() => samplePlanner(currentLanguage()))
  const [unfolded, setUnfolded] = useState(false)
  // The sample items are laid over the planner's own ext entries, and on an equal key the items
  // from elsewhere win. The cleanup stops the timer, so a scene that has gone or been replaced is
  // not marked as unfolded.
  useEffect(() => {
    const items = { ...sampleItems(sampleDay, monday, currentLanguage()), ...sampleItemsElsewhere(currentLanguage()) }
    plannerStore.useMemoryBook(entry, scene.data === 'blank' ? data : { ...data, ext: { ...data.ext, ...items } })
    const timer = setTimeout(() => setUnfolded(true), UNFOLDED_MS)
    return () => clearTimeout(timer)
  }, [scene, entry, data])
  useSnapReady(unfolded)
  return (
    <>
      <PageFace kind={scene.kind ?? 'daily'} day={sampleDay} week={monday} front={scene.front ?? null} />
      {!scene.front && <AllPadsSheet bookId={entry.id} onClose={() => {}} />}
    </>
  )
}
