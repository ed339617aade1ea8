// The tool in hand, as the bars of the touch forms show and call it.
import { useMemo } from 'react'
import { markerLabel } from '../../core/timetable/marker-texts.ts'
import { useInkInHand } from '../../paper/ink/in-hand.ts'
import { handleToolLook, handToolLook } from '../../paper/pens/tool-look.ts'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { usePaperInk } from '../../ui/state/paper-tools.ts'
import { useTimetableMarker, useToolHeld } from '../../ui/state/tool.ts'

export const usePlannerCategories = () => useMirror((mirror) => mirror.categories)

/** On the open page. */
export function useToolInHand(): ReturnType<typeof useToolHeld> {
  const paint = usePaperInk((held) => held.paint)
  const tool = useInkInHand()
  // Without ink in hand the falsy `tool` is passed on as it is, so `paint` counts only together
  // with a tool.
  return useToolHeld(tool && { tool, paint }, usePlannerCategories())
}

export function useCurrentToolLook(): ReturnType<typeof handleToolLook> {
  const { word, pen } = useToolInHand()
  const ink = useInkInHand()
  const colour = usePaperInk(({ marker }) => marker)
  const pens = usePlannerCategories()
  const key = useTimetableMarker()
  const catalog = useMarkerCatalog()
  return useMemo(() => {
    // Ink decides the look only while no timetable tool is held; a held `word` goes first.
    if (word === null && ink) return handToolLook(ink, colour)
    // NaN equals no id, not even itself, so a missing pen can never match a category by
    // comparison.
    const { look, name } = handleToolLook(word ?? '', pen ?? NaN, pens, { key, name: markerLabel(catalog, key) })
    // The name that the planner's own categories give the pen wins; the general name serves where
    // no category has that id.
    return { look, name: pens.find(({ id }) => id === pen)?.name ?? name }
  }, [word, pen, ink, colour, pens, key, catalog])
}
