// The tablet's short messages, one at a time: those of the whole program, hints for the stylus, and tasks that left the page.
import { useEffect, useRef, useState } from 'react'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { dayWithWeekday } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { carriedTasks } from '../../core/tasks/carried.ts'
import { deskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { flip } from '../../store/nav/flip.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { Icon } from '../../ui/icons/icon.tsx'
import { penModeStore } from '../../ui/input/pen-mode.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { useClearPlace } from '../../ui/overlays/clear-place.ts'
import { addToolbarToastListener, emitToolbarToast, type Toast } from '../../ui/overlays/toast.ts'
import { hintAtStylus, stylusToast } from '../touch/stylus-hint.ts'
import { onPlannerEdit } from './carry-glow.ts'

/**
 * How long a pill stays in the document after it has been marked as leaving.
 */
const LEAVE_MS = 260

/**
 * Holds one toast at a time: a new one replaces the old without a queue. When a pill reports that
 * it is gone, the row is emptied only if it still shows that same entry, so a late report cannot
 * remove a newer toast.
 */
export function ToastRow({ bottom }: { bottom: number }) {
  // The id is the key of the pill. The same toast raised twice thus gets a new pill, with its time
  // starting from the beginning.
  const [shown, setShown] = useState<{ readonly id: number; readonly toast: Toast } | null>(null)
  useEffect(() => {
    let id = 0
    // The listener is added ahead of the three sources that raise toasts through it, so nothing
    // they say goes unheard.
    const stops = [
      addToolbarToastListener((toast) => setShown({ id: ++id, toast })),
      greetStylus(),
      hintAtStylus(emitToolbarToast),
      onPlannerEdit(tellOfCarried),
    ]
    return () => stops.forEach((stop) => stop())
  }, [])
  const row = useRef<HTMLDivElement>(null)
  useClearPlace(row, shown !== null)
  return (
    <div ref={row} className="tb-toast-row" style={{ bottom, zIndex: LAYERS.notice }} role="status">
      {shown && (
        <ToastPill key={shown.id} toast={shown.toast} onGone={() => setShown((now) => (now === shown ? null : now))} />
      )}
    </div>
  )
}

function ToastPill({ toast: { glyph, text, action, ms }, onGone }: { toast: Toast; onGone: () => void }) {
  const [leaving, setLeaving] = useState(false)
  // One effect serves both phases. It first waits `ms` and marks the pill as leaving; that change
  // runs it again with the shorter wait, after which the row is told. A toast of 4000 ms is gone
  // after 4260.
  useEffect(() => {
    const timer = leaving ? setTimeout(onGone, LEAVE_MS) : setTimeout(() => setLeaving(true), ms)
    return () => clearTimeout(timer)
  }, [leaving, ms, onGone])
  // An action may have a way to tell that it is no longer possible. The toast then leaves early,
  // by the same path as when its time is up.
  useEffect(() => action?.onGone?.(() => setLeaving(true)), [action])
  return (
    <div className={leaving ? 'touch-glass tb-toast leaving' : 'touch-glass tb-toast'}>
      <Icon name={glyph} font={15} weight="semibold" />
      <span>{text}</span>
      {action && (
        <button
          type="button"
          className="qm-ui"
          // It still takes the press of a hand that was on its way.
          disabled={leaving}
          onClick={() => {
            // Marks this pill as leaving and then runs the action, which may raise a toast of its
            // own. That one has its own pill and is not touched by the mark.
            setLeaving(true)
            action.run()
          }}
        >
          {action.label}
        </button>
      )}
    </div>
  )
}

/**
 * Speaks at the moment the pen is first seen, not on later changes of the store, and only if the
 * mode is still 'auto'.
 */
const greetStylus = () =>
  penModeStore.subscribe(({ penSeen, penMode }, before) => {
    if (penSeen && !before.penSeen && penMode === 'auto')
      emitToolbarToast(stylusToast(translate('펜으로 칠하고 표시해요. 손가락은 넘기고 누르기만 해요.'), 6000))
  })

/** A task that lands on a day in sight needs no words. */
function tellOfCarried(before: PlannerData, data: PlannerData): void {
  // Compares the planner before and after an edit and looks for tasks that moved from a day in
  // sight to the day after it.
  const [{ kind, front, day }, { view }] = [currentPos(), deskSpreadView.getState()]
  if (kind !== 'daily' || front) return
  // The dated pages of the open spread, without those that have no date, or the single day if
  // there is no spread.
  const days: readonly DayKey[] = view ? view.dated.filter((dated) => dated !== null) : [day]
  for (const from of days) {
    const next = addDaysToKey(from, 1)
    // With the 4th and 5th open, a task going from the 4th to the 5th is still seen and is
    // skipped; one going from the 5th to the 6th is told.
    if (days.includes(next) || carriedTasks(before, data, from, next).length === 0) continue
    // Returns with the first find, so one edit raises at most one toast. The button that turns the
    // page is added only for an open spread.
    return void emitToolbarToast({
      glyph: 'arrowRight',
      text: translate('{shortDay} 할 일로 넘겼어요', { shortDay: dayWithWeekday(next) }),
      ms: 4000,
      ...(view && { action: { label: translate('넘겨 보기'), run: () => flip(1) } }),
    })
  }
}
