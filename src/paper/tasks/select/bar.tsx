// What can be done with the tasks that are picked together.
import { useEffect } from 'react'
import { createPortal } from 'react-dom'
import { DRAWER_CLEARANCE } from '../../../core/pads/drawer.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { translate } from '../../../core/texts/translate.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { overlayPlace, useClosedWithPage } from '../../../ui/overlays/floating.tsx'
import { usePicked } from '../../gestures/picked.ts'
import { usePadDrawerTab } from '../../pads/drawer/drawer-store.ts'
import { askMove } from '../move/requests.ts'
import {
  deleteSelection,
  endMultiSelect,
  type MultiSelect,
  selectedInRowOrder,
  tidySelection,
  useMultiSelect,
} from './selection.ts'
import './bar.css'

/**
 * The bar is mounted for as long as a selection exists, and its hooks with it. A selection without
 * ids still counts: the bar stays and its delete and move buttons are disabled.
 */
export function MultiSelectBar() {
  const picked = useMultiSelect((state) => state.picked)
  return picked && createPortal(<Bar picked={picked} />, overlayPlace())
}

function Bar({ picked: { planner, day, ids } }: { picked: MultiSelect }) {
  // A function, so that order and texts are read from the planner at the moment of use and not at
  // the last drawing.
  const inOrder = () => selectedInRowOrder(planner, day, ids)
  usePicked({
    // A press elsewhere picks further tasks, or does what it always does.
    own: '*',
    letGo() {},
    leave: endMultiSelect,
    // One text per line from the top of the page: whoever picks row 5 and then row 2 gets the text
    // of row 2 first.
    words: () =>
      inOrder()
        .map(({ text }) => text)
        .join('\n'),
    // Both keys are answered with true even when nothing is picked. The check on `ids` matters:
    // deleting an empty selection would end it.
    onKey({ key }) {
      if (key !== 'Delete' && key !== 'Backspace') return false
      if (ids.length) deleteSelection()
      return true
    },
  })
  // Nobody deletes what they do not see.
  useClosedWithPage(endMultiSelect)
  // Lifts the bar above an open drawer; without one `bottom` stays undefined and the stylesheet
  // decides.
  const drawer = usePadDrawerTab()
  // Tidies once right away, for tasks that went before the subscription began, and then after
  // every change of the planner. Tidying writes to the selection store and not to the planner, so
  // it does not set itself off again. The returned function ends the subscription.
  useEffect(() => {
    tidySelection()
    return planner.subscribe(tidySelection)
  }, [planner, day])
  // The ids are collected when the button is pressed, in row order and not in the order of
  // picking.
  const move = () => askMove({ planner, day, ids: inOrder().map(({ id }) => id), kind: 'move', picked: true })
  return (
    <div
      className="tk-select-bar"
      role="toolbar"
      aria-label={taskActionText('selectMany')}
      data-task-select-bar=""
      style={{ zIndex: LAYERS.bar, bottom: drawer ? DRAWER_CLEARANCE[drawer] : undefined }}
    >
      <span aria-live="polite">{taskActionText('selected', { n: ids.length })}</span>
      <button type="button" className="qm-ui" disabled={!ids.length} onClick={deleteSelection}>
        {taskActionText('deleteSelected')}
      </button>
      <button type="button" className="qm-ui" disabled={!ids.length} onClick={move}>
        {taskActionText('moveTitle')}
      </button>
      <button type="button" className="qm-ui" onClick={endMultiSelect}>
        {translate('취소')}
      </button>
    </div>
  )
}
