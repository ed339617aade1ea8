// The tool that the palette shows as chosen: one hand holds one, also where an inserted page offers some of its own.
import { useMirror } from '../../store/shared/mirror.ts'
import { type PaperToolsSummary, usePaperToolsMirror } from '../../ui/state/paper-tools.ts'
import { useToolHeld } from '../../ui/state/tool.ts'

/** Null while nothing writes by hand. */
export function useHeldByHand(): PaperToolsSummary | null {
  const tools = usePaperToolsMirror()
  return tools?.shown && tools.on ? tools : null
}

export const usePaletteTool = (): ReturnType<typeof useToolHeld> =>
  useToolHeld(
    useHeldByHand(),
    useMirror(({ categories }) => categories),
  )
