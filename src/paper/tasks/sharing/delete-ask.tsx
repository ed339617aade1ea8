// Asks whether a shared task is removed from this planner alone or from all that hold it.
import { useEffect, useId } from 'react'
import type { DayKey } from '../../../core/records/types.ts'
import { sharedKey, sharedTaskRemoveNote } from '../../../core/tasks/shared.ts'
import { sharedTaskText } from '../../../core/tasks/shared-texts.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { DeskModal } from '../../../ui/overlays/dialogs.tsx'
import { useClosedWithPage } from '../../../ui/overlays/floating.tsx'
import { AlertDialog } from '../../../ui/overlays/sheet.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { sharedTasks, useSharedOthers } from './running.ts'
import type { SharedRemoval } from './requests.ts'
import './share-list.css'

/**
 * `remove` takes the place of the usual removal. It is called with true for everywhere and false
 * for this planner alone.
 */
interface SharedTaskAskProps {
  readonly day: DayKey
  readonly id: string
  readonly remove?: SharedRemoval | undefined
  readonly onClose: () => void
}

/**
 * Follows the task while the question is open: a new text or other holders change the message, and
 * a task that disappears closes it.
 */
export function SharedTaskAsk({ day, id, remove, onClose }: SharedTaskAskProps) {
  const heading = useId()
  const key = sharedKey(day, id)
  // Undefined means that the task is no longer on that day. An empty text is still a task, which
  // is why `gone` compares with undefined.
  const text = usePlannerStore((state) => state.day(day).tasks.find((task) => task.id === id)?.text)
  const names = useSharedOthers((shared) => shared.names[key])
  const gone = text === undefined
  useClosedWithPage(onClose)
  // Closing changes the state of whoever shows this, so it waits for the effect; until then
  // nothing is drawn.
  useEffect(() => {
    if (gone) onClose()
  }, [gone, onClose])
  // Has to come after the last hook. Below it `text` is known to be a string.
  if (gone) return null

  // Closes first, so the question is already dismissed when the removal takes the task away.
  // Without running sharing and without `remove`, nothing is removed.
  const onlyHere = () => {
    onClose()
    if (remove) remove(false)
    else sharedTasks()?.removeHere(day, id)
  }
  // The same order as above. The deletion is asynchronous and is not awaited here; the question
  // does not stay open for it.
  const everywhere = () => {
    onClose()
    if (remove) remove(true)
    else void sharedTasks()?.deleteEverywhere(day, id)
  }
  const title = sharedTaskText('askTitle')
  const message = sharedTaskRemoveNote(text, names ?? [])
  // Both forms offer the same three answers with the same handlers, so a change to one belongs in
  // the other too.
  if (isTouchForm())
    return (
      <AlertDialog
        title={title}
        message={message}
        onCancel={onClose}
        actions={[
          { label: sharedTaskText('onlyHere'), kind: 'primary', onClick: onlyHere },
          { label: sharedTaskText('everywhere'), kind: 'danger', onClick: everywhere },
          { label: sharedTaskText('cancel'), kind: 'cancel', onClick: onClose },
        ]}
      />
    )
  // Key presses stop inside the question, so handlers of the components around it do not act on
  // them. The focus starts on the milder answer, which Enter then chooses.
  return (
    <DeskModal role="alertdialog" width={360} labelledBy={heading} onClose={onClose}>
      <div className="sl-ask" onKeyDown={(event) => event.stopPropagation()}>
        <h2 id={heading}>{title}</h2>
        <p>{message}</p>
        <div>
          <KitButton kind="primary" autoFocus onClick={onlyHere}>
            {sharedTaskText('onlyHere')}
          </KitButton>
          <KitButton kind="danger" onClick={everywhere}>
            {sharedTaskText('everywhere')}
          </KitButton>
          <KitButton kind="plain" onClick={onClose}>
            {sharedTaskText('cancel')}
          </KitButton>
        </div>
      </div>
    </DeskModal>
  )
}
