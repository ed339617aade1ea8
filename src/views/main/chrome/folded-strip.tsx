// The planner folded to a strip: its buttons, today's date and, when asked for, today's tasks.
import { CutWords } from '../../../ui/controls/cut-words.tsx'
import { useEffect, useState } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import { weekdayShortNames } from '../../../core/calendar/date-texts.ts'
import { parseDayKey } from '../../../core/calendar/local-dates.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { taskOn } from '../../../core/edits/day.ts'
import type { DayKey, Task } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { FOLD_STRIP, foldHeight, foldTaskOrder, nextFoldMark } from '../../../core/window/fold.ts'
import { MarkSign } from '../../../paper/tasks/mark-button.tsx'
import { plannerStore, usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { useLockState } from '../../../store/shared/lock.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { blurTextField } from '../../../ui/input/focus.ts'
import { coverPlaces, keepFromPage } from '../../../ui/input/still-writing.ts'
import { useToday } from '../../../ui/state/today.ts'
import { CaptionButton, pinLabel } from './caption.tsx'
import { windowActions } from './window-chrome.tsx'
import './chrome.css'

/**
 * Fixed pixels, unlike the caption of the page, whose layout follows the scale. Pin and unfold
 * raise the glyph to 12.
 */
const buttons = { button: 26, height: 24, glyph: 10 }

export function FoldedStrip() {
  // Unfolding unmounts the strip, and the cleanups of its effects then give keys and wheel back to
  // the page.
  return useShared((shared) => shared.folded === true) ? <Strip /> : null
}

/** For pictures: of another day, with its tasks from the start. */
interface StripProps {
  /**
   * Stands in for today, both in the date and in the task list.
   */
  day?: DayKey
  tasks?: boolean
}

export function Strip({ day, tasks = false }: StripProps) {
  const now = useToday()
  const today = day ?? now
  const locked = useLockState((lock) => lock.locked)
  const pinned = useShared((shared) => shared.pinned === true)
  const [wanted, setOpen] = useState(tasks)
  // The wish outlives the lock: the list goes while the planner is locked and comes back by itself
  // afterwards.
  const open = wanted && !locked
  const { minimise, close, pin, fold } = windowActions()
  // The notice is known by its words alone. Whoever puts it up must use unfoldToWrite, as a text
  // that differs in one letter would leave the date standing.
  const isTyping = usePlannerStore(({ notices }) => notices.some(({ message }) => message === unfoldToWrite()))
  useEffect(keepInputInStrip, [])
  useEffect(() => coverPlaces(unfoldToWrite), [])
  // Once, on folding. The focus goes first, because a field may hand over its text only when it
  // loses it, and the save must include that text.
  useEffect(() => {
    blurTextField()
    void plannerStore.saveNow()
  }, [])
  useEffect(() => {
    // Sets the height of the closed strip only. The open one depends on the number of tasks, so
    // FoldedTaskList sets it. Locking also closes the list and so comes through here.
    if (!open) getBridge().window.setFoldHeight?.(FOLD_STRIP.height)
  }, [open])

  // Within one call open keeps the value of the last render, so !open below still means that the
  // list is being opened. Opening pins an unpinned window; closing leaves the pin as it is.
  const toggle = () => {
    setOpen(!open)
    // Tasks are kept in sight for as long as they are wanted.
    if (!open && !pinned) pin?.()
  }
  return (
    <div className="wc-strip" data-folded-strip="">
      <div className="wc-strip-bar" role="toolbar" aria-label={translate('접어 둔 플래너')}>
        <div className="wc-strip-group" role="group" aria-label={translate('창')}>
          <CaptionButton label={translate('최소화')} icon="minimise" layout={buttons} onPress={minimise} />
          <CaptionButton label={translate('최대화')} icon="maximise" layout={buttons} />
          <CaptionButton label={translate('닫기')} icon="close" layout={buttons} onPress={close} />
        </div>
        <span className="wc-strip-date">{isTyping ? unfoldToWrite() : stripDate(today)}</span>
        <div className="wc-strip-group">
          {!locked && (
            <button
              type="button"
              className="qm-ui wc-button"
              style={{ width: buttons.button, height: buttons.height }}
              title={open ? translate('오늘 할 일만 닫기') : translate('오늘 할 일만')}
              aria-label={open ? translate('오늘 할 일만 닫기') : translate('오늘 할 일만')}
              aria-pressed={open}
              onClick={toggle}
            >
              <FoldListIcon />
            </button>
          )}
          <CaptionButton
            label={pinLabel(pinned)}
            icon="pin"
            layout={{ ...buttons, glyph: 12 }}
            pressed={pinned}
            onPress={pin}
          />
          <CaptionButton
            label={translate('다시 펼치기 (Ctrl+Alt+F)')}
            icon="unfold"
            layout={{ ...buttons, glyph: 12 }}
            onPress={fold}
          />
        </div>
      </div>
      {open && <FoldedTaskList day={today} />}
    </div>
  )
}

/** Notices lie unseen behind the strip: this one takes the place of the date. */
const unfoldToWrite = () => translate('펼치면 쓸 수 있어요.')

/** Three lines of which the first is ticked. */
const FoldListIcon = () => (
  <svg viewBox="0 0 12 12" width={12} height={12} className="wc-icon" aria-hidden>
    <path d="M1 2.6l.9.9 1.6-1.9M5.4 2.6H11M1.4 6.2h.9M5.4 6.2H11M1.4 9.8h.9M5.4 9.8H11" />
  </svg>
)

/**
 * Expects a valid day key, as the result of parsing is used unchecked. getMonth counts from 0, so
 * March gives 2 and is written as 3.
 */
function stripDate(day: DayKey): string {
  const date = parseDayKey(day)!
  return translate('{m}월 {d}일 {wd}', {
    m: date.getMonth() + 1,
    d: date.getDate(),
    wd: weekdayShortNames()[date.getDay()]!,
  })
}

export function FoldedTaskList({ day }: { day: DayKey }) {
  // Sorted outside the selector: a selector that builds a new list each time would look changed at
  // every reading.
  const tasks = foldTaskOrder(usePlannerStore((planner) => planner.day(day).tasks))
  const count = tasks.length
  // Follows the number of tasks, so ticking one off does not resize the window, while adding or
  // deleting one does.
  useEffect(() => getBridge().window.setFoldHeight?.(foldHeight(count)), [count])
  return (
    <ul className="wc-tasks" aria-label={translate('오늘 할 일')}>
      {count === 0 && <li className="wc-no-task">{translate('오늘 적은 할 일이 없어요')}</li>}
      {tasks.map((task) => (
        <FoldedTask key={task.id} day={day} task={task} />
      ))}
    </ul>
  )
}

/** By the number of the mark. */
const markWords = () => [
  translate('표시 없음'),
  translate('완료'),
  translate('일부'),
  translate('못함'),
  translate('미룸'),
]

/** In its button. */
const markBox = { x: 4, y: 4, width: 14, height: 14 }

function FoldedTask({ day, task }: { day: DayKey; task: Task }) {
  // On a press the mark is read anew through asSeen instead of being taken from the last render,
  // so quick presses build on one another. The rendered mark serves only where the task is not
  // found; ?? lets a mark of 0 count as found.
  const planner = usePlanner()
  const { id, text, mark } = task
  // The mark is an index into markWords, so a new kind of mark needs its word there at the same
  // position.
  const label = translate('{task} — {mark} (눌러서 바꾸기)', { task: text.trim(), mark: markWords()[mark]! })
  return (
    <li className={mark === 1 ? 'done' : undefined}>
      <button
        type="button"
        className="qm-ui wc-mark"
        title={label}
        aria-label={label}
        onClick={() =>
          planner.setMark(day, id, nextFoldMark(planner.asSeen((data) => taskOn(data, day, id)?.mark) ?? mark))
        }
      >
        <MarkSign task={task} box={markBox} accent={PAPER_INK.red} lineWidth={1.6} />
      </button>
      <span>
        <CutWords text={text} />
      </span>
    </li>
  )
}

/** Behind the strip lies the open page: no key and no wheel may reach it. Tab goes round the strip's own buttons. */
function keepInputInStrip(): () => void {
  // A press may land on the picture inside a button, hence closest. A target that is no element,
  // such as the document, counts as outside.
  const inStrip = ({ target }: Event) =>
    target instanceof Element && target.closest('[data-folded-strip] button') !== null
  const onKey = (event: KeyboardEvent) => {
    // Enter and the space bar pass only on a button of the strip, where they press it. With the
    // focus elsewhere they would act on the page below and are kept from it like any other key.
    if (event.key === 'Tab' || ((event.key === 'Enter' || event.key === ' ') && inStrip(event))) return
    keepFromPage(event)
  }
  const onWheel = (event: WheelEvent) => {
    // Over the task list the event is stopped but not prevented: the list itself still scrolls,
    // and the listeners of the page hear nothing. Elsewhere the scrolling is prevented too.
    if (event.target instanceof Element && event.target.closest('.wc-tasks')) return event.stopImmediatePropagation()
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  const root = document.documentElement
  root.classList.add('qm-folded')
  addEventListener('keydown', onKey, true)
  // Without passive set to false the browser may ignore preventDefault here, and the page would
  // scroll behind the strip.
  addEventListener('wheel', onWheel, { capture: true, passive: false })
  return () => {
    root.classList.remove('qm-folded')
    // Removing needs the same function and the same capture flag as adding; the passive option
    // plays no part in the match.
    removeEventListener('keydown', onKey, true)
    removeEventListener('wheel', onWheel, true)
  }
}
