// Short messages: a confirmation with perhaps a way to undo it, or an explanation. Callers do not wait for them.
import { TURN_END_MS } from '../../core/base/waits.ts'
import { isSingleWindow } from '../../bridge/single-window.ts'
import { translate } from '../../core/texts/translate.ts'
import { isTurning } from '../../store/nav/nav-store.ts'
import { plannerStore, type PlannerStore } from '../../store/planner-store.ts'
import type { IconName } from '../icons/drawings.ts'
import { nowMs } from '../input/motion.ts'
import { formFactor, isTouchForm } from '../state/device.ts'
import { showSnack, type ToastAction } from '../state/phone-ui.ts'
import { informHere } from './inform.ts'

export interface Toast {
  readonly glyph: IconName
  readonly text: string
  readonly action?: ToastAction
  readonly ms: number
  /** The text may take a second line above the action. */
  readonly stack?: true
}

interface ToastOptions {
  /** Where the step was just made that a button takes back. */
  readonly undo?: PlannerStore | undefined
  /** Where a step was just taken back that a button does again. */
  readonly redo?: PlannerStore | undefined
  readonly glyph?: IconName
  readonly stack?: boolean
  readonly ms?: number
  /** For a hint that comes by itself: it waits until the way back of the toast before has had its time. */
  readonly unasked?: boolean
}

const listeners = new Set<(toast: Toast) => void>()

/** The place where the touch forms show toasts. Returns a function that takes it away. */
export function addToolbarToastListener(listener: (toast: Toast) => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Hands a toast to the place that shows it; false when there is none. */
export function emitToolbarToast(toast: Toast): boolean {
  for (const listener of listeners) listener(toast)
  return listeners.size > 0
}

/**
 * The button of every notice that offers to undo the step just made. It takes back that one, whatever was done since; where that can't be, the
 * person is told. Once the step was taken back otherwise, the notice goes.
 */
export function undoAction(planner: PlannerStore = plannerStore): Required<ToastAction> {
  const step = planner.newestStep()
  return {
    label: translate('되돌리기'),
    run() {
      if (!planner.undoStep(step)) showInfo(translate('그 뒤에 바뀐 것이 있어서 이것만 되돌릴 수는 없어요.'))
    },
    onGone: (listener) => planner.subscribe(() => planner.hasStep(step) || listener()),
  }
}

/** Of the notice that tells of a step that was just taken back. Once something else was done, the notice goes. */
const redoAction = (planner: PlannerStore): Required<ToastAction> => ({
  label: translate('다시 하기'),
  run: () => void planner.redo(),
  onGone: (listener) => planner.subscribe(({ canRedo }) => canRedo || listener()),
})

let told = 0

/** So many toasts were shown so far: whoever tells of a step as well can leave it to the one that says more. */
export const toastCount = (): number => told

let wayBackUntil = 0

/** Shows a confirmation on the touch forms; the desktop shows what has changed on the paper itself. */
export function showToast(text: string, options: ToastOptions = {}): void {
  const { undo, redo, glyph = 'calendar', stack, unasked } = options
  const wait = unasked ? wayBackUntil - nowMs() : 0
  if (wait > 0) return void setTimeout(showToast, wait, text, options)
  told++
  const isPhone = formFactor() === 'phone'
  const action = undo ? undoAction(undo) : redo && redoAction(redo)
  const ms = options.ms || (isPhone ? 3000 : 4000) + (action ? 1000 : 0)
  if (action) wayBackUntil = nowMs() + ms
  const said = { text, ms, ...(action && { action }), ...(stack && { stack }) }
  if (isPhone) afterTurn(() => showSnack({ ...said, icon: glyph }))
  else emitToolbarToast({ ...said, glyph })
}

/**
 * For whatever deletes something without a word. The touch forms have no key that brings it back, and a phone's month and whole page no button
 * either: there a toast offers it.
 */
export function deleteWithUndo<Result>(remove: () => Result): Result {
  const [before, toldBefore] = [plannerStore.getState(), told]
  const result = remove()
  const { data, notices } = plannerStore.getState()
  const isTold = told !== toldBefore || notices.some((notice) => !before.notices.includes(notice))
  if (isTouchForm() && data !== before.data && !isTold)
    showToast(translate('지웠어요'), { glyph: 'trash', undo: plannerStore })
  return result
}

/** The phone drops its toast when another page comes, so one that tells of that page waits until it is drawn. */
function afterTurn(show: () => void): void {
  const until = nowMs() + TURN_END_MS
  const look = () => {
    if (isTurning() && nowMs() < until) setTimeout(look, 60)
    else requestAnimationFrame(() => requestAnimationFrame(show))
  }
  setTimeout(look)
}

const INFO_MS = 5000

const noticeOf = (text: string) => plannerStore.getState().notices.find(({ message }) => message === text)

export const isInformed = (text: string): boolean => !isSingleWindow() && noticeOf(text) !== undefined

/** An explanation that must reach every form. */
export function showInfo(text: string): void {
  if (isSingleWindow()) return showToast(text)
  if (informHere(text)) return
  // Each refused key would say it again: it stays as long after the last one.
  const said = noticeOf(text)
  if (said) plannerStore.addToNotice(said.id)
  else plannerStore.pushNotice({ level: 'info', message: text, ms: INFO_MS })
}

/** For an explanation that holds no longer. */
export function endInfo(text: string): void {
  const said = noticeOf(text)
  if (said) plannerStore.dismissNotice(said.id)
}

/** On the desktop, right after the step that it tells of. `said` is the text without the key that takes that back. */
export function showUndoable(text: string, said?: string): void {
  showInfo(text)
  const notice = noticeOf(text)
  if (notice) plannerStore.tellOfNewest(notice.id, said)
}
