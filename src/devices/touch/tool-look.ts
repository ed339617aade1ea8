// The tool in hand, as the bars of the touch forms show and call it.
import { useMemo } from 'react'
import { markerLabel } from '../../core/timetable/marker-texts.ts'
import { handleToolLook } from '../../paper/pens/tool-look.ts'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { useTimetableMarker, useToolWord } from '../../ui/state/tool.ts'

export const usePlannerCategories = () => useMirror((mirror) => mirror.categories)

/** The id of the highlighter in hand; null while another tool is. */
export function usePenInHand(): number | null {
  const category = useShared((shared) => shared.category)
  return useToolWord() === 'pen' ? category : null
}

export function useCurrentToolLook(): ReturnType<typeof handleToolLook> {
  const tool = useToolWord()
  const category = useShared((shared) => shared.category)
  const pens = usePlannerCategories()
  const key = useTimetableMarker()
  const catalog = useMarkerCatalog()
  return useMemo(() => {
    const { look, name } = handleToolLook(tool, category, pens, { key, name: markerLabel(catalog, key) })
    const pen = 'pen' in look ? pens.find(({ id }) => id === category) : undefined
    return { look, name: pen?.name ?? name }
  }, [tool, category, pens, key, catalog])
}
