// Menus, questions and file names that the host asks this view to draw, one at a time.
import { useState, useSyncExternalStore } from 'react'
import { drawForHost } from '../../bridge/client.ts'
import type { HostDrawing, MenuRow, Question, SavePlace } from '../../bridge/drawn.ts'
import { getBridge } from '../../bridge/current.ts'
import type { Point } from '../../core/base/rect.ts'
import { translate } from '../../core/texts/translate.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { FormField } from '../../ui/controls/fields.tsx'
import { LAYERS } from '../../ui/look/layers.ts'
import { DeskModal } from '../../ui/overlays/dialogs.tsx'
import { type MenuItem, PopupMenu } from '../../ui/overlays/menus.tsx'
import './host-questions.css'

/**
 * What waits to be drawn, with the function that settles it. Null from a menu or a file name means
 * that nothing was chosen; a question has no such value and answers with the number of a button.
 */
type Asked =
  | { what: 'menu'; rows: readonly MenuRow[]; at: Point; answer: (id: string | null) => void }
  | { what: 'question'; question: Question; answer: (button: number) => void }
  | { what: 'savePlace'; place: SavePlace; answer: (place: SavePlace | null) => void }

/**
 * Replaced as a whole and never changed in place: React compares the old list with the new one by
 * identity, and would miss a push.
 */
let asked: readonly Asked[] = []
const listeners = new Set<() => void>()
const change = (next: readonly Asked[]) => {
  asked = next
  for (const listener of listeners) listener()
}

/** Shows a request until it is answered or withdrawn; withdrawn, it counts as `otherwise`. */
function ask<Answer>(closed: AbortSignal, otherwise: Answer, show: (answer: (value: Answer) => void) => Asked) {
  return new Promise<Answer>((resolve) => {
    // The one way out for answers and withdrawals alike. It may run twice: the second time there
    // is nothing left to filter out, and a settled promise ignores the value.
    const finish = (value: Answer) => {
      closed.removeEventListener('abort', withdraw)
      change(asked.filter((one) => one !== request))
      resolve(value)
    }
    const withdraw = () => finish(otherwise)
    // The function given must only store the answer and not call it yet, since finish reads this
    // constant, which has no value until the call returns.
    const request = show(finish)
    // A signal that is already aborted sends no further event, so such a request would stay in the
    // list for good. It is never shown.
    if (closed.aborted) return resolve(otherwise)
    closed.addEventListener('abort', withdraw)
    // Goes to the end, so requests are drawn in the order in which they came.
    change([...asked, request])
    // A folded planner has no room for it.
    if (sharedStore.getState().folded) getBridge().window.toggleFold?.()
  })
}

/**
 * Without a cancel of its own, the last button cancels: of three buttons, number 2.
 */
const cancelOf = (question: Question) => question.cancel ?? question.buttons.length - 1

export const hostDrawings: HostDrawing = {
  menu: (rows, at, closed) => ask<string | null>(closed, null, (answer) => ({ what: 'menu', rows, at, answer })),
  question: (question, closed) =>
    ask<number>(closed, cancelOf(question), (answer) => ({ what: 'question', question, answer })),
  savePlace: (place, closed) => ask<SavePlace | null>(closed, null, (answer) => ({ what: 'savePlace', place, answer })),
}

export const startHostDrawings = () => drawForHost(hostDrawings)

/**
 * Kept outside the component so that it stays the same function; a new one at each render would
 * make React subscribe again.
 */
const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function HostQuestions() {
  // Only the first in line is drawn. The next one follows when that has left the list.
  const request = useSyncExternalStore(subscribe, () => asked)[0]
  if (request?.what === 'menu') return <HostMenu {...request} />
  if (request?.what === 'question') return <HostQuestion {...request} />
  if (request?.what === 'savePlace') return <HostSavePlace {...request} />
  return null
}

function HostMenu({ rows, at, answer }: Extract<Asked, { what: 'menu' }>) {
  const toItem = (row: MenuRow): MenuItem => {
    if (row.kind === 'separator') return row
    const { id, label, rows: inner, keys, checked, disabled = false, danger = false } = row
    // A row with rows inside answers nothing itself; only the rows at its ends do, however deep
    // they lie.
    if (inner) return { kind: 'submenu', label, nest: true, items: inner.map(toItem) }
    // The tick is passed on only when the host gave one, so a row that is unticked remains
    // different from a row that cannot be ticked.
    return {
      label,
      disabled,
      danger,
      ...(keys && { hint: keys }),
      ...(checked !== undefined && { checked }),
      onSelect: () => answer(id),
    }
  }
  // Gone at once, as a press beside it may begin a line. A choice closes it first: only a menu that was left answers with nothing.
  const close = () => {
    // Takes the request out without settling it. The answer function is unique to each request, so
    // it serves to find it.
    change(asked.filter((request) => request.answer !== answer))
    // If the row "copy" is chosen, its answer comes in the same turn and settles the promise; the
    // null that follows has no effect.
    queueMicrotask(() => answer(null))
  }
  return <PopupMenu x={at.x} y={at.y} items={rows.map(toItem)} onClose={close} />
}

function HostQuestion({ question, answer }: Omit<Extract<Asked, { what: 'question' }>, 'what'>) {
  const { kind, text, detail, buttons, main = 0 } = question
  const cancel = cancelOf(question)
  // What a warning is about happens with any answer but the one that cancels.
  const kindOf = (index: number) => {
    // With the buttons Delete and Cancel and cancel at 1, Delete is drawn as danger and Cancel as
    // normal. A warning with a single button has nothing to choose and goes by the main one.
    if (kind === 'warning' && buttons.length > 1) return index === cancel ? 'normal' : 'danger'
    return index === main ? 'primary' : 'normal'
  }
  // Moves the main button to the end and leaves the others in their order: three buttons with main
  // at 0 appear as 1, 2, 0. The numbers remain those of the host, so the answer does not depend on
  // the place on screen.
  const order = buttons.map((_, index) => index).sort((a, b) => Number(a === main) - Number(b === main))
  return (
    <DeskModal role="alertdialog" width={420} label={text} zIndex={LAYERS.question} onClose={() => answer(cancel)}>
      <div className="kit-confirm">
        <h2>{text}</h2>
        {detail && <p>{detail}</p>}
        <div className="kit-confirm-actions">
          {order.map((index) => (
            <KitButton key={index} kind={kindOf(index)} autoFocus={index === main} onClick={() => answer(index)}>
              {buttons[index]}
            </KitButton>
          ))}
        </div>
      </div>
    </DeskModal>
  )
}

function HostSavePlace({ place, answer }: Extract<Asked, { what: 'savePlace' }>) {
  const [folder, setFolder] = useState(place.folder)
  const [name, setName] = useState(place.name)
  // The problem concerns the place as it was proposed, so it is left out of the answer. The other
  // fields go back as they came.
  const { problem, ...wanted } = place
  // With a blank name or folder nothing is answered and the dialog stays open. Spaces at the ends
  // are cut from both.
  const save = () => folder.trim() && name.trim() && answer({ ...wanted, folder: folder.trim(), name: name.trim() })
  const title = place.title ?? translate('저장')
  return (
    <DeskModal width={460} label={title} zIndex={LAYERS.question} onClose={() => answer(null)}>
      <div className="kit-confirm">
        <h2>{title}</h2>
        <label className="sh-save-row">
          {translate('파일 이름')}
          <FormField
            label={translate('파일 이름')}
            value={name}
            maxLength={200}
            autoFocus={!problem}
            selects
            onChange={setName}
            onEnter={save}
          />
        </label>
        <label className="sh-save-row">
          {translate('폴더')}
          <FormField
            label={translate('폴더')}
            value={folder}
            maxLength={1000}
            autoFocus={problem !== undefined}
            onChange={setFolder}
            onEnter={save}
          />
        </label>
        {problem && (
          <p className="sh-save-problem" role="alert">
            {problem}
          </p>
        )}
        <div className="kit-confirm-actions">
          <KitButton onClick={() => answer(null)}>{translate('취소')}</KitButton>
          <KitButton kind="primary" onClick={save}>
            {translate('저장')}
          </KitButton>
        </div>
      </div>
    </DeskModal>
  )
}
