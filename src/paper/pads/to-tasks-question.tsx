// Asks whether the lines of a pad become one task or one each.
import { useId } from 'react'
import { inkText } from '../../core/ink/texts.ts'
import { padText } from '../../core/pads/texts.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { LAYERS } from '../../ui/look/layers.ts'
import { DeskModal } from '../../ui/overlays/dialogs.tsx'
import { useClosedWithPage } from '../../ui/overlays/floating.tsx'
import { AlertDialog } from '../../ui/overlays/sheet.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { applyToTasksRequest, closeToTasksQuestion as close, useToTasksQuestion } from './to-tasks.ts'

/**
 * Shows the pad question held in the shared store and turns the button pressed into a request.
 * `askToTasks` fills that store, closing empties it, and a choice goes on to
 * `applyToTasksRequest`. The hooks stand before the early return, so they run in the same order
 * with or without a question.
 */
export function ToTasksQuestionHost() {
  const question = useToTasksQuestion()
  const heading = useId()
  useClosedWithPage(close)
  if (!question) return null
  const { pad, lines, hasInk } = question
  const choose = (choice: 'each' | 'one') => () => {
    // Closing empties the store, but `pad` was already taken from the question, so the request
    // still has it.
    close()
    applyToTasksRequest({ ...pad, choice })
  }
  const title = padText('toTasksAsk', { n: lines })
  const message = hasInk && inkText('padToTaskInk')
  // One line gets here only when the pad has ink; it has a single action, sent as `each`.
  const each = lines > 1 ? padText('toTasksEach', { n: lines }) : padText('menu.toTasks')
  // `kind` is also the React key of the desk buttons, so no two actions may share one.
  const actions = [
    { label: padText('close'), kind: 'cancel', onClick: close } as const,
    ...(lines > 1 ? [{ label: padText('toTasksOne'), kind: 'tinted', onClick: choose('one') } as const] : []),
    { label: each, kind: 'primary', onClick: choose('each') } as const,
  ]
  // Touch forms get the same actions from last to first; `toReversed` copies the list.
  if (isTouchForm())
    return <AlertDialog title={title} message={message} actions={actions.toReversed()} onCancel={close} />
  return (
    <DeskModal role="alertdialog" width={400} labelledBy={heading} zIndex={LAYERS.question} onClose={close}>
      <div className="kit-confirm">
        <h2 id={heading}>{title}</h2>
        {message && <p>{message}</p>}
        <div className="kit-confirm-actions">
          {actions.map(({ label, kind, onClick }) => (
            <KitButton key={kind} {...(kind === 'primary' && { kind, autoFocus: true })} onClick={onClick}>
              {label}
            </KitButton>
          ))}
        </div>
      </div>
    </DeskModal>
  )
}
