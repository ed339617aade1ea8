// What a person holds to write on timetables: a highlighter pen, the eraser, the text tool or the markers. All windows share it.
import type { InkTool } from '../../core/ink/limits.ts'
import { isMarkerKey } from '../../core/timetable/markers.ts'
import type { TimetableTool, TimetableToolWord } from '../../core/timetable/strokes.ts'
import type { Category } from '../../core/records/types.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'
import { pickVisibleMarker, useMarkerCatalog } from '../../store/shared/markers.ts'
import { setSharedStore, sharedStore, useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../commands.ts'

const words: readonly string[] = ['eraser', 'note', 'meal'] satisfies TimetableToolWord[]

/** Anything that is no other tool is a pen. */
const wordOf = (tool: string) => (words.includes(tool) ? (tool as TimetableToolWord) : 'pen')

export const useToolWord = (): TimetableToolWord => useShared((shared) => wordOf(shared.tool))

interface ToolInHand {
  /** Null for one that only writes by hand. */
  readonly word: TimetableToolWord | null
  /** The id of the highlighter; null while another tool is in hand. */
  readonly pen: number | null
}

/** The one tool that the next stroke uses. `byHand` is what writes by hand, where that counts and not the timetable's tool. */
export function useToolHeld(
  byHand: { readonly tool: InkTool; readonly paint: number } | null,
  pens: readonly Pick<Category, 'id'>[],
): ToolInHand {
  const word = useToolWord()
  const category = useShared((shared) => shared.category)
  if (!byHand) return { word, pen: word === 'pen' ? category : null }
  const { tool, paint } = byHand
  if (tool === 'paint') return { word: 'pen', pen: (pens.find(({ id }) => id === paint) ?? pens[0])?.id ?? null }
  return { word: tool === 'eraser' ? tool : null, pen: null }
}

const lastMarker = deviceChoice<string>('quillmoor:timetableMarker', {
  read: (text) => (isMarkerKey(text) ? text : 'meal'),
  write: (key) => (key === 'meal' ? null : key),
})

/** The marker that the marker tool places. */
export const timetableMarker = (): string => {
  const { marker } = sharedStore.getState()
  return pickVisibleMarker(isMarkerKey(marker) ? marker : lastMarker.get())
}

export function useTimetableMarker(): string {
  const chosen = useShared((shared) => shared.marker)
  const last = lastMarker.use()
  return pickVisibleMarker(isMarkerKey(chosen) ? chosen : last, useMarkerCatalog())
}

/** The tool for a stroke. A pen that the planner does not have gives way to its first one, and the choice follows. */
export function timetableTool(pens: readonly Category[]): TimetableTool {
  syncAutoPen(pens)
  const { tool, category } = sharedStore.getState()
  return { word: wordOf(tool), pen: category, marker: timetableMarker() }
}

/** One hand holds one tool: what writes by hand is put away, but for an eraser that goes over handwriting, too. */
export function chooseTool(word: Exclude<TimetableToolWord, 'pen'>): void {
  setSharedStore({ tool: word })
  sendCommand(word === 'eraser' ? 'ink.erase' : 'ink.off')
}

export function choosePen(pen: number): void {
  setSharedStore({ tool: 'pen', category: pen })
}

/** A person's own choice: over a diary the pen then paints there too. Elsewhere it takes the place of what writes by hand. */
export function takePen(pen: number): void {
  choosePen(pen)
  sendCommand('ink.paint', { pen })
}

/** Chooses the marker together with its tool. */
export function pickTimetableMarker(key: string): void {
  lastMarker.set(key)
  setSharedStore({ marker: key })
  chooseTool('meal')
}

/** Chooses the first pen where the chosen one is gone, or was only the first one by itself. */
export function syncAutoPen(pens: readonly Category[]): void {
  const first = pens[0]?.id
  if (first === undefined) return
  const { category, penAuto } = sharedStore.getState()
  const byItself = penAuto !== null && penAuto === category
  if (!byItself && pens.some((pen) => pen.id === category)) return
  if (category !== first || penAuto !== first) setSharedStore({ category: first, penAuto: first })
}
