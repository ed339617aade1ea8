// When the text of a repeating task has been changed on one day, the person is asked whether that holds for the days to come.
// The question waits for a quiet moment, and for its day and its planner when others were opened: it never lies over something else.
import { getBridge } from '../../bridge/current.ts'
import type { Rect } from '../../core/base/rect.ts'
import { taskOn } from '../../core/edits/day.ts'
import { repeatingTaskOfTask } from '../../core/repeats/repeating-tasks.ts'
import { repeatFillDays } from '../../store/actions/repeat-writer.ts'
import { editedTaskId, placeOfEditKey, taskEditKey } from '../../store/edit-keys.ts'
import { isEditable } from '../../store/kernel.ts'
import { isLiveDay, onLiveDays } from '../../store/nav/live-days.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { isMorphing, isTurning, navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { isAtWork, moveOn, yieldToPage } from '../../ui/overlays/unasked.ts'
import { editStore, onEditKeyChange } from '../../ui/state/editing.ts'
import { closeRepeatFlow, repeatFlowStore, type Retyped, type TaskPlace } from './flow.ts'

const ASK_AGAIN_MS = 120
const BELOW_PAGE_TOP = 72

let pending: Retyped[] = []
let retry: ReturnType<typeof setTimeout> | undefined
/** The window lost the focus over the question. */
let waitsForFocus = false
/** The phone's app is in the background. */
let paused = false
/** Whether the open question has been there for long enough. */
let isRead = () => true

/** Answers the open question. One that nobody has read yet, or about a planner that is no longer open, is put off. */
export function answerRetyping(choice: 'day' | 'all'): void {
  const { open } = repeatFlowStore.getState()
  const isHere = open?.kind === 'askEdit' && open.book === plannerStore.getState().dataOf
  if (paused || !isHere || !isRead()) return leaveRepeatFlow()
  closeRepeatFlow()
  plannerStore.answerOccurrenceEdit(open.day, open.taskId, choice, todayKey(), repeatFillDays())
}

/** Closes what is open without an answer; a question about retyping comes back. */
export function leaveRepeatFlow(): void {
  const { open } = repeatFlowStore.getState()
  if (open?.kind === 'askEdit') {
    pending = [open, ...pending.filter((other) => !isSameTask(other, open))]
    waitsForFocus = !document.hasFocus()
  }
  if (open) closeRepeatFlow()
}

export function watchRetyping(): () => void {
  let watched = occurrenceAt(editStore.getState().key)
  const onFocus = () => {
    waitsForFocus = false
    askSoon()
  }
  addEventListener('focus', onFocus)
  const { app } = getBridge()
  const stops = [
    app?.onPause(() => (paused = true)),
    app?.onResume(() => {
      paused = false
      onFocus()
    }),
    onEditKeyChange((_, key) => {
      const ended = watched
      watched = occurrenceAt(key)
      // The field may still be handing over its last syllable.
      if (ended) setTimeout(() => noteRetyping(ended))
      else if (key === null) askSoon()
    }),
    repeatFlowStore.subscribe(({ open }) => open || askSoon()),
    lockStateStore.subscribe(() => askSoon()),
    onLiveDays(() => askSoon()),
    plannerStore.subscribe((now, before) => {
      if (now.dataOf !== before.dataOf) leaveRepeatFlow()
      if (now.dataOf !== before.dataOf || isEditable(now) !== isEditable(before)) askSoon()
    }),
    navStore.subscribe((now, before) => {
      if (now.day !== before.day || now.week !== before.week || now.front !== before.front) turned()
    }),
    sharedStore.subscribe((now, before) => now.kind !== before.kind && turned()),
  ]
  return () => {
    removeEventListener('focus', onFocus)
    clearTimeout(retry)
    for (const stop of stops) stop?.()
  }
}

/** Whoever has read the question and turns the page leaves the change on its day. */
function turned(): void {
  moveOn()
  answerRetyping('day')
}

const isSameTask = (a: TaskPlace, b: TaskPlace) => a.book === b.book && a.day === b.day && a.taskId === b.taskId

function occurrenceAt(key: string | null): Retyped | null {
  const { data, dataOf: book } = plannerStore.getState()
  const day = placeOfEditKey(key) ?? ''
  const taskId = editedTaskId(day, key)
  const rule = taskId === null ? null : repeatingTaskOfTask(data, day, taskId)
  return rule && taskId ? { book, day, taskId, ruleId: rule.id, original: taskOn(data, day, taskId)?.text ?? '' } : null
}

function noteRetyping(ended: Retyped): void {
  // A second edit before the question is still measured against the text from before the first.
  const edit = pending.find((other) => isSameTask(other, ended)) ?? ended
  pending = [...pending.filter((other) => other !== edit), edit]
  const { data, dataOf } = plannerStore.getState()
  if (edit.book === dataOf) {
    if (!taskOn(data, edit.day, edit.taskId)?.text.trim()) plannerStore.noteOccurrenceGone(edit.day, edit.ruleId)
  }
  askNext()
}

function needsAnswer({ day, taskId, ruleId, original }: Retyped): boolean {
  const { data } = plannerStore.getState()
  const rule = repeatingTaskOfTask(data, day, taskId)
  const text = taskOn(data, day, taskId)?.text ?? ''
  return rule?.id === ruleId && text.trim() !== '' && text !== rule.text && text !== original
}

function askSoon(delayMs = 0): void {
  clearTimeout(retry)
  if (pending.length) retry = setTimeout(askNext, delayMs)
}

function askNext(): void {
  const planner = plannerStore.getState()
  if (!isEditable(planner)) return
  pending = pending.filter((edit) => edit.book !== planner.dataOf || needsAnswer(edit))
  const next = pending.find(({ book, day }) => book === planner.dataOf && isLiveDay(day))
  const busy = editStore.getState().key !== null || repeatFlowStore.getState().open !== null
  if (!next || busy || paused || waitsForFocus || lockStateStore.getState().locked) return
  if (isTurning() || isMorphing() || isAtWork()) return askSoon(ASK_AGAIN_MS)
  pending = pending.filter((edit) => edit !== next)
  const line = visibleRect(`[data-task-line="${CSS.escape(taskEditKey(next.day, next.taskId))}"]`)
  const open = { ...next, kind: 'askEdit', anchor: line ?? pageHead(), isInSight: line !== undefined } as const
  isRead = yieldToPage({ isOpen: () => repeatFlowStore.getState().open === open, putOff: leaveRepeatFlow })
  repeatFlowStore.setState({ open })
}

/** For a question about a task that its page shows elsewhere than in sight, as under a zoom. */
function pageHead(): Rect {
  const page = visibleRect('[data-page-kind]') ?? new DOMRect(0, 0, innerWidth, innerHeight)
  return { x: page.x + page.width / 2, y: Math.max(page.y, 0) + BELOW_PAGE_TOP, width: 1, height: 1 }
}

function visibleRect(selector: string): DOMRect | undefined {
  return [...document.querySelectorAll(selector)]
    .filter((element) => !element.closest('[data-snap-key]'))
    .map((element) => element.getBoundingClientRect())
    .find(
      ({ width, left, right, top, bottom }) =>
        width && right > 0 && bottom > 0 && left < innerWidth && top < innerHeight,
    )
}
