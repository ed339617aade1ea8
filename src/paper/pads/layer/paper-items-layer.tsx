// The layer of pads and stickers over one page. Here is only its place: their drawings and their handling come with the first
// page that has any.
import { memo, type ReactNode, useLayoutEffect, useMemo, useState } from 'react'
import { hasItemsOnView } from '../../../core/pads/on-page.ts'
import type { StackEntry } from '../../../core/pads/page-items.ts'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { useVeiled } from '../../daily/veiled.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { isEditable } from '../../../store/kernel.ts'
import { plannerStore, usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import type { FaceProps } from '../../faces.tsx'
import { usePaperView } from '../../frame/page-context.ts'
import { datedPaperPage } from '../page-in-front.ts'
import { liveLayers } from './live-layers.ts'

/** Something of another kind that lies between the pads and stickers, such as a photo. */
export interface StackedGuest extends StackEntry {
  /** Placed in units of the page; it takes the pointer only where it asks for it. */
  readonly node: ReactNode
}

export interface PaperItemsLayerProps {
  /** The same object for as long as it is the same page. */
  readonly page: PaperPage
  readonly interactive?: boolean
  readonly guests?: readonly StackedGuest[] | undefined
}

export interface PaperItemsProps extends Pick<PaperItemsLayerProps, 'page' | 'guests'> {
  readonly live: boolean
  readonly layer: HTMLElement | null
}

const PaperItems = onFirstNeed<PaperItemsProps>(
  async () => (await import('./paper-items.tsx')).PaperItems,
  function useHasItems({ page, guests }) {
    return usePlannerStore(({ data }) => hasItemsOnView(data, page)) || !!guests?.length
  },
)

/** Above the fields of the page, below the veil of a skipped day. */
const LEVEL = 10

export const PaperItemsLayer = memo(function PaperItemsLayer({
  page,
  interactive = true,
  guests,
}: PaperItemsLayerProps) {
  const isOpenPlanner = usePlanner() === plannerStore
  const editable = usePlannerStore(isEditable)
  const live = usePaperView().mode === 'live' && interactive && isOpenPlanner && editable
  const [layer, setLayer] = useState<HTMLElement | null>(null)
  useLayoutEffect(() => {
    if (!layer) return
    liveLayers.set(layer, page)
    return () => void liveLayers.delete(layer)
  }, [layer, page])
  return (
    <div
      ref={live ? setLayer : undefined}
      data-paper-pads=""
      style={{ position: 'absolute', inset: 0, zIndex: LEVEL, pointerEvents: 'none' }}
    >
      <PaperItems page={page} guests={guests} live={live} layer={layer} />
    </div>
  )
})

/** Over the own page of a day, a week or a month. */
export function DatedPaperItems(face: FaceProps) {
  useWeekStart()
  const described = usePlannerStore((planner) => JSON.stringify(datedPaperPage(planner, face)))
  const page = useMemo(() => JSON.parse(described) as PaperPage, [described])
  const veiled = useVeiled(face.kind === 'daily' ? face.day : null)
  return <PaperItemsLayer page={page} interactive={face.interactive && !veiled} />
}
