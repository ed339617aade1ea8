// The text box that has no letter yet, and the one that is picked.
import { createStore } from 'zustand/vanilla'
import { randomUuid } from '../../core/base/ids.ts'
import { snapTextBox } from '../../core/boxes/placing.ts'
import { inkText } from '../../core/ink/texts.ts'
import type { TextBoxPlace } from '../../core/inserts/attachments.ts'
import { listTextBoxes, TEXT_BOX_LIMITS } from '../../core/inserts/text-boxes.ts'
import type { PageKey } from '../../core/records/types.ts'
import { refuseToWrite } from '../../ui/input/still-writing.ts'
import { beginEdit, editStore, onEditKeyChange } from '../../ui/state/editing.ts'
import { toggleInk } from '../../ui/state/paper-tools.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import type { PagePoint, ShownInsert } from '../inserts/shown-insert.ts'

interface BoxOnPage {
  /** The key of the page part. */
  readonly at: PageKey
  readonly id: string
}

interface TextBoxUi {
  /**
   * A box that is being written but has no record. `make` is the place that its first letter will
   * store it at.
   */
  readonly draft: (BoxOnPage & { readonly make: TextBoxPlace }) | null
  readonly picked: BoxOnPage | null
}

export const textBoxUiStore = createStore<TextBoxUi>(() => ({ draft: null, picked: null }))
export const useTextBoxUi = storeHook(textBoxUiStore)

/**
 * Ties a box to its field: the same key tells the edit store, the field and the listener below
 * which box is meant.
 */
export const wboxKey = (id: string): string => `wbox|${id}`

export const pickTextBox = (at: PageKey, id: string | null): void =>
  textBoxUiStore.setState({ picked: id === null ? null : { at, id } })

export function startTextBoxDraft({ planner, pageId, pageKey, part, form }: ShownInsert, { x, y }: PagePoint): void {
  if (listTextBoxes(planner.getState().data, pageId, part).length >= TEXT_BOX_LIMITS.perPage)
    return refuseToWrite(inkText('boxFull'))
  const id = randomUuid()
  beginEdit(wboxKey(id))
  // The edit may not have been taken over. A draft without its field open would have nothing to
  // end it, so none is made.
  if (editStore.getState().key !== wboxKey(id)) return
  // With a pen in hand the next press into the box would draw on it.
  toggleInk(false)
  textBoxUiStore.setState({ draft: { at: pageKey, id, make: snapTextBox(form, x, y) }, picked: null })
}

// A draft lasts only as long as its field is edited; if a letter was written, the record stands
// for it by then. A pick goes when another field is opened, but stays when editing merely ends
// (`key` is null), so that a box can be left with Escape and then moved by keys.
onEditKeyChange((previous, key) => {
  const { draft, picked } = textBoxUiStore.getState()
  if (draft && previous === wboxKey(draft.id)) textBoxUiStore.setState({ draft: null })
  if (picked && key !== null && key !== wboxKey(picked.id)) textBoxUiStore.setState({ picked: null })
})
