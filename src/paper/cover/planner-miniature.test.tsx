/*
 * Mounts one small book for a planner that lives in memory, then changes its cover three times: to
 * a photo, to a pattern and to a plain colour. Each change goes through the store as an edit step,
 * and the drawing follows later, so the expectations poll the element of class `bm-art` and don't
 * read it once.
 */
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { setCoverDesignIn } from '../../core/cover/design.ts'
import { setCoverPhotoIn } from '../../core/cover/photo.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { samplePlanner } from '../sample-planner.ts'
import { PlannerMiniature } from './planner-miniature.tsx'

const dot = 'R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

test('a small book shows the photo or the pattern of its cover as it is now', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<PlannerMiniature book={entry} width={76} />)
  const art = () => document.querySelector<HTMLElement>('.bm-art')
  const photo = { id: 'p', mime: 'image/gif', w: 1, h: 1, b64: dot }
  plannerStore.stepEdit(undoLabel('edit'), (draft) => setCoverPhotoIn(draft, photo))
  // The photo goes in as a GIF, so a JPEG address proves that a repainted picture is shown and not
  // the stored one.
  await expect.poll(() => art()?.getAttribute('src')).toMatch(/^data:image\/jpeg/)
  plannerStore.stepEdit(undoLabel('edit'), (draft) => setCoverDesignIn(draft, { art: 'pattern', pt: 'base/grid' }))
  await expect.poll(() => art()?.style.background).toContain('gradient')
  plannerStore.stepEdit(undoLabel('edit'), (draft) => setCoverDesignIn(draft, { art: 'color' }))
  await expect.poll(art).toBeNull()
  root.unmount()
})
