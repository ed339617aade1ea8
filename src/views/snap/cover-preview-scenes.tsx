// The cover editor of tablet and phone with its small 3D book.
import { useState } from 'react'
import { CoverPreview3d } from '../../book/book3d/cover-preview.tsx'
import { emptyPlannerData } from '../../core/records/planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { CoverEditorHost } from '../../paper/cover/editor/host.tsx'
import { StageCornerContext } from '../../paper/cover/editor/stage/corner.ts'
import { sampleCover } from '../../paper/cover/sample-covers.ts'
import { samplePlanner } from '../../paper/sample-planner.ts'
import { startCoverEditing } from '../../store/cover-editor/run.ts'
import { BOOK3D_KEY } from '../../store/device/book3d-flag.ts'
import { storeText } from '../../store/device/device-choice.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

/**
 * Only the phone is named by its variant. A scene without one is drawn as a tablet.
 */
export const scenes = drawnBy(
  Editor,
  inBothLanguages([
    { name: 'cover_preview', width: 1180, height: 820 },
    { name: 'cover_preview_phone', width: 390, height: 844, variant: 'phone' },
  ]),
)

/**
 * Kept outside the component so that the context gets the same function on every render. One
 * written inline would be a new value each time and make the context's readers render again.
 */
const preview = (bookId: string) => <CoverPreview3d bookId={bookId} />

/**
 * Device and 3D switch are set first, so that the editor finds them when it appears. The planner
 * has to be open before editing starts on its id.
 */
function openEditor(device: 'phone' | 'tablet'): void {
  showAsDevice({ device })
  storeText(BOOK3D_KEY, 'on')
  const { entry } = samplePlanner(currentLanguage())
  plannerStore.useMemoryBook(entry, { ...emptyPlannerData(), ext: sampleCover().ext })
  startCoverEditing(entry.id)
}

function Editor({ scene }: { scene: SnapScene }) {
  // Runs once during the first render, ahead of the editor host below, which therefore already
  // finds a cover being edited.
  useState(() => openEditor(scene.variant === 'phone' ? 'phone' : 'tablet'))
  // Nothing is pressed here. The second function is a test on the document: the scene is done only
  // when the preview canvas carries data-dressed, since the 3D book appears later than the editor
  // around it.
  useSceneSteps(
    () => [],
    () => document.querySelector('.fw3d-preview-canvas[data-dressed]') !== null,
  )
  return (
    <StageCornerContext value={preview}>
      <CoverEditorHost />
    </StageCornerContext>
  )
}
