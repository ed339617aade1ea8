// The tool in hand, as the bars of the touch forms show and call it.
import { useMemo } from 'react'
import { InkLimits } from '../../core/ink/limits.ts'
import type { TimetableToolWord } from '../../core/timetable/strokes.ts'
import { markerLabel } from '../../core/timetable/marker-texts.ts'
import { useInkInHand } from '../../paper/ink/in-hand.ts'
import { inkToolLabel } from '../../paper/ink/tool-menu.ts'
import { handleToolLook } from '../../paper/pens/tool-look.ts'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { usePaperInk } from '../../ui/state/paper-tools.ts'
import { useTimetableMarker, useToolWord } from '../../ui/state/tool.ts'

export const usePlannerCategories = () => useMirror((mirror) => mirror.categories)

interface ToolInHand {
  /** Null for one that only writes by hand. */
  readonly word: TimetableToolWord | null
  /** The id of the highlighter; null while another tool is in hand. */
  readonly pen: number | null
}

/** The one tool that the next stroke on the open page uses. */
export function useToolInHand(): ToolInHand {
  const word = useToolWord()
  const category = useShared((shared) => shared.category)
  const paint = usePaperInk((held) => held.paint)
  const pens = usePlannerCategories()
  const ink = useInkInHand()
  if (ink === null) return { word, pen: word === 'pen' ? category : null }
  if (ink === 'paint') return { word: 'pen', pen: (pens.find(({ id }) => id === paint) ?? pens[0])?.id ?? null }
  return { word: ink === 'eraser' ? ink : null, pen: null }
}

export function useCurrentToolLook(): ReturnType<typeof handleToolLook> {
  const { word, pen } = useToolInHand()
  const ink = useInkInHand()
  const colour = usePaperInk(({ marker }) => InkLimits.colors[marker])
  const pens = usePlannerCategories()
  const key = useTimetableMarker()
  const catalog = useMarkerCatalog()
  return useMemo(() => {
    if (word === null && ink)
      return { look: ink === 'marker' ? { pen: `#${colour}` } : { icon: 'pencil' }, name: inkToolLabel(ink) }
    const { look, name } = handleToolLook(word ?? '', pen ?? NaN, pens, { key, name: markerLabel(catalog, key) })
    return { look, name: pens.find(({ id }) => id === pen)?.name ?? name }
  }, [word, pen, ink, colour, pens, key, catalog])
}
