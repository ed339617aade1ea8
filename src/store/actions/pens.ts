// The planner's highlighter pens, its motto and its colour.
import { addPenIn, editPenIn, movePensIn, type PenChange, removePenIn, updatePenIn } from '../../core/edits/pens.ts'
import { isPaletteColour } from '../../core/page/colours.ts'
import { setMotto } from '../../core/records/planner.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { undoLabel } from '../history/labels.ts'
import type { ActionContext } from './context.ts'

export function penActions({ edit, stepEdit }: ActionContext) {
  let mottoCounted = false
  return {
    /** Answers the id of the new pen; null when the planner has as many as it takes. */
    addCategory(name?: string, hex?: string): number | null {
      return stepEdit(undoLabel('pen'), (data) => addPenIn(data, name, hex))
    },
    updateCategory(id: number, change: PenChange): void {
      // What is being typed on a page meanwhile stays a step of its own.
      edit((data) => updatePenIn(data, id, change), { label: undoLabel('pen'), scope: () => `pen|${id}` })
    },
    /** "forward" leaves what is painted already in the old colour. Answers the id that the pen has afterwards. */
    editPen(id: number, change: PenChange, scope: 'all' | 'forward'): number {
      return stepEdit(undoLabel('pen'), (data) => editPenIn(data, id, change, scope))
    },
    removeCategory(id: number): void {
      stepEdit(undoLabel('pen'), (data) => removePenIn(data, id))
    },
    /** Moves the pens at these places before the one that stands at `to`. */
    moveCategories(places: readonly number[], to: number): void {
      stepEdit(undoLabel('pen'), (data) => movePensIn(data, places, to))
    },

    setMottoText(text: string): void {
      if (!mottoCounted) usageSettingChanged('motto')
      mottoCounted = true
      stepEdit(undoLabel('motto'), (data) => setMotto(data.prefs, text), true)
    },
    /** The colour of days that have none of their own, 0 to 8. */
    setDefaultTheme(colour: number): void {
      if (!isPaletteColour(colour)) return
      stepEdit(undoLabel('defaultTheme'), (data) => void (data.prefs.defaultTheme = colour))
    },
  }
}
