// The layer of pads and stickers over the cover. Their drawings and their handling come with the first cover that has any, and with
// the first that is live: whoever sticks a pad there writes on it at once.
import { coverDecorations } from '../../../core/cover/design.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import type { FaceProps } from '../../faces.tsx'
import { usePaperView } from '../../frame/page-context.ts'

export const CoverPadsLayer = onFirstNeed<FaceProps>(
  async () => (await import('./cover-items.tsx')).CoverItems,
  function useIsNeeded({ interactive }) {
    const live = usePaperView().mode === 'live' && interactive
    return usePlannerStore(({ data }) => live || coverDecorations(data).length > 0)
  },
)
