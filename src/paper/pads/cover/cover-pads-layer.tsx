// The layer of pads and stickers over the cover. Their drawings and their handling come with the first cover that has any.
import { coverDecorations } from '../../../core/cover/design.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import type { FaceProps } from '../../faces.tsx'

export const CoverPadsLayer = onFirstNeed<FaceProps>(
  async () => (await import('./cover-items.tsx')).CoverItems,
  function useHasItems() {
    return usePlannerStore(({ data }) => coverDecorations(data).length > 0)
  },
)
