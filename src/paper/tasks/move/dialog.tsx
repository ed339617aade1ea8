// The calendar on which the day is chosen that tasks go to.
import { useState } from 'react'
import { addDaysToKey } from '../../../core/calendar/day-key.ts'
import { taskCellRefused } from '../../../core/edits/carry.ts'
import { carryRefusal } from '../../../core/edits/move.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { isDayHidden } from '../../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { MARK } from '../../../core/tasks/marks.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { taskText } from '../../../core/tasks/menu-texts.ts'
import { carryText } from '../../../core/tasks/carry-texts.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { translate } from '../../../core/texts/translate.ts'
import { openDay } from '../../../store/nav/open.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { CutWords } from '../../../ui/controls/cut-words.tsx'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { type CalendarDay, MonthCalendarPicker } from '../../../ui/controls/month-calendar.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { DeskModal } from '../../../ui/overlays/dialogs.tsx'
import { useClosedWithPage } from '../../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { moveSelection } from '../select/selection.ts'
import { carryTaskToDay, moveTaskToDay } from './move.ts'
import { closeMoveDialog as close, type MoveAsk, useMoveDialog } from './requests.ts'
import './dialog.css'

/**
 * Lets a day be chosen on a month calendar and then moves or carries tasks there. The request
 * lives in a shared store, and the dialog is mounted for as long as one is set; its key is made of
 * day, ids and kind, so a different request starts with no day chosen. Each calendar day is
 * checked against the rules for the kind of request, and a refused day carries its reason.
 * Confirming clears the request first and then hands over to the carry, the move of a picked group
 * or the move of a single task.
 */
export function MoveTaskHost() {
  const ask = useMoveDialog((state) => state.ask)
  return ask && <MoveTaskDialog key={`${ask.day} ${ask.ids.join()} ${ask.kind}`} ask={ask} />
}

/** Why the tasks cannot go to a day; false when they can. */
function refusal({ planner, day, ids, kind }: MoveAsk, to: DayKey): string | false {
  const { data } = planner.getState()
  const period = planner.getState().activeBook() ?? null
  if (kind === 'carry') {
    // Carrying deals with one task, so only the first id is looked at here, as in `confirm`.
    const reason = taskCellRefused(data, period, day, ids[0]!, to)
    // A null reason makes the whole expression false, which means that the day is allowed.
    // `missing` takes its words from the general action texts, the other reasons from the carry
    // texts.
    return reason !== null && (reason === 'missing' ? taskActionText('notPicked') : carryText(`block.${reason}`))
  }
  const tasks = planner
    .getState()
    .day(day)
    .tasks.filter(({ id }) => ids.includes(id))
  // Tasks marked as moved stay behind; the others decide.
  const first = tasks.find((task) => task.mark !== MARK.moved) ?? tasks[0]
  // One task answers for the group. With A marked as moved and B not, B is asked; if both are
  // marked, the first in the day's order is. If none of the ids is on the day any more, the answer
  // is `missing` and the day is refused.
  const reason = first ? carryRefusal(data, period, day, first.id, to) : 'missing'
  return reason !== null && taskActionText(reason === 'missing' ? 'notPicked' : `refused.${reason}`)
}

function MoveTaskDialog({ ask }: { ask: MoveAsk }) {
  const { planner, day, ids, kind, picked } = ask
  // Undefined means that the first task has left the day, and then nothing is drawn. An empty text
  // is still a task and keeps the dialog open.
  const text = usePlannerStore((state) => state.day(day).tasks.find(({ id }) => id === ids[0])?.text)
  const [target, setTarget] = useState<DayKey | null>(null)
  useClosedWithPage(close)
  if (text === undefined) return null

  const confirm = () => {
    // Enter gets here without the button, so the button's `disabled` state alone would not stop a
    // confirmation with no day chosen.
    if (target === null) return
    // Clearing the request does not affect the lines below: planner, day and ids were taken out of
    // it beforehand.
    close()
    // The kind is decided before `picked`, so a carry never goes through the selection's move.
    if (kind === 'carry') carryTaskToDay(planner, day, ids[0]!, target)
    else if (picked) moveSelection(planner, day, ids, target)
    else moveTaskToDay(planner, day, ids[0]!, target)
  }
  const title = kind === 'carry' ? carryText('title') : taskActionText('moveTitle')
  return (
    <DeskModal label={title} width={isTouchForm() ? 360 : 320} onClose={close}>
      <div
        className={`tk-move ${isTouchForm() ? 'touch' : ''}`}
        onKeyDown={(event) => {
          // Keys pressed in the dialog must not also set off handlers further up.
          event.stopPropagation()
          // Elements marked `data-own-enter` deal with Enter themselves. Without this, Enter on
          // the cancel button would move the tasks.
          if (!isEnterKey(event) || (event.target as Element).closest('[data-own-enter]')) return
          // Keeps a focused button from also being clicked by the same Enter.
          event.preventDefault()
          confirm()
        }}
      >
        <h2>{title}</h2>
        <p className="tk-move-what">
          <span>
            <CutWords
              text={ids.length > 1 ? taskActionText('movingMany', { n: ids.length }) : taskText('quoted', { text })}
            />
          </span>
          · {dayLabel(day)}
        </p>
        {kind === 'carry' && (
          <p className="tk-move-hint" data-carry-hint="">
            {carryHint(ask)}
          </p>
        )}
        <div className="tk-move-days">
          <MonthCalendarPicker
            value={target}
            from={day}
            accent={PAPER_INK.plum}
            weeks={6}
            dayOf={(other) => calendarDay(ask, other)}
            onChange={setTarget}
            onRefused={() => setTarget(null)}
          />
        </div>
        <footer>
          {target && (
            <span data-own-enter="" className="tk-move-see">
              <KitButton
                kind="plain"
                onClick={() => {
                  // Goes to look at the chosen day and gives up the request; no task is moved.
                  close()
                  openDay(target)
                }}
              >
                {taskActionText('showDay')}
              </KitButton>
            </span>
          )}
          <span data-own-enter="">
            <KitButton onClick={close}>{translate('취소')}</KitButton>
          </span>
          <KitButton kind="primary" disabled={target === null} onClick={confirm}>
            {kind === 'carry' ? carryText('here') : taskActionText('moveHere')}
          </KitButton>
        </footer>
      </div>
    </DeskModal>
  )
}

/** What stands in the way on every day, or what carrying does. */
function carryHint({ planner, day, ids }: MoveAsk): string {
  const { data } = planner.getState()
  const period = planner.getState().activeBook() ?? null
  // Tries the 14 days after the task's own and stops at the first `touched` or `struck`. Other
  // reasons are passed over: if the next day is refused for something else and the one after
  // answers `struck`, the hint is about `struck`. If neither turns up, the general hint is shown.
  for (let ahead = 1; ahead <= 14; ahead++) {
    const reason = taskCellRefused(data, period, day, ids[0]!, addDaysToKey(day, ahead))
    if (reason === 'touched' || reason === 'struck') return carryText(`block.${reason}`)
  }
  return carryText('hint')
}

function calendarDay(ask: MoveAsk, day: DayKey): CalendarDay {
  const off = refusal(ask, day)
  // The task's own day goes through the same refusal check, but also gets a note and a class to
  // set it apart.
  if (day === ask.day) return { off, note: taskActionText('thisDay'), className: 'own' }
  const { data, activeBook } = ask.planner.getState()
  // Being hidden only changes how a day looks, and only for a move; whether it can be chosen is up
  // to `refusal`.
  const hidden = ask.kind === 'move' && isDayHidden(data, day, activeBook())
  return { off, className: hidden ? 'hidden' : undefined }
}
