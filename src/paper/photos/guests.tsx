// The photos of an inserted page, for the layer that stacks them with its pads and stickers.
import { useMemo } from 'react'
import { photosOnInsertPage } from '../../core/inserts/photos.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import type { StackedGuest } from '../pads/layer/paper-items-layer.tsx'
import type { PhotoOnPage } from './changes.ts'

/**
 * The import stands inside the function, so the code that draws a photo is not fetched along with
 * this module.
 */
const PhotoItem = onFirstNeed<PhotoOnPage>(async () => (await import('./photo-item.tsx')).PhotoItem)

/**
 * Hands over each photo with its `z` and `t` and leaves the stacking to the caller. The list stays
 * the same object until `page` or `photos` changes.
 */
export function usePhotoGuests(page: ShownInsert): readonly StackedGuest[] {
  const photos = usePlannerStore(({ data }) => photosOnInsertPage(data, page.pageId, page.part))
  return useMemo(
    () =>
      photos.map((photo) => ({
        id: photo.id,
        z: photo.read.z,
        t: photo.read.t,
        node: <PhotoItem page={page} photo={photo} />,
      })),
    [page, photos],
  )
}
