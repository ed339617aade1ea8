// Noticing that the person has tried what a step asks for.
import type { GuideTourStep } from '../../../core/tours/touch/steps.ts'
import { isTaskEditKey } from '../../../store/edit-keys.ts'
import { canFlip, flip } from '../../../store/nav/flip.ts'
import { movePosition } from '../../../store/nav/moves.ts'
import { activePlanner, applyPosition, currentPos, navStore } from '../../../store/nav/nav-store.ts'
import { positionKey } from '../../../store/nav/position.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { paintStrokeEvents } from '../../../ui/input/events.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { formFactor } from '../../../ui/state/device.ts'
import { onEditKeyChange } from '../../../ui/state/editing.ts'

/**
 * Starts a watch and answers what ends it. A watch does not end itself, so `done` may be called
 * more than once until the caller stops it.
 */
type Watcher = (done: () => void) => () => void

const shownDay = () => plannerStore.getState().day(currentPos().day)

/**
 * Only another place of the same kind counts: going from a day to the week is no turn, going to
 * the next day is.
 */
function watchTurn(done: () => void) {
  const from = currentPos()
  return navStore.subscribe(
    () => currentPos().kind === from.kind && positionKey(currentPos()) !== positionKey(from) && done(),
  )
}

// Each looks a moment later, when the store has taken the edit.
const watchers: Record<NonNullable<GuideTourStep['tries']>, Watcher | null> = {
  turn: watchTurn,
  weekFlip: watchTurn,
  holdPen: null,
  pickPen(done) {
    // Listens while capturing, so that a handler further in cannot hide the click. The optional
    // call covers a target that is no element and has no `closest`.
    const onClick = ({ target }: Event) => (target as Element).closest?.('[data-tour-pen]') && setTimeout(done)
    document.addEventListener('click', onClick, true)
    return () => document.removeEventListener('click', onClick, true)
  },
  paint(done) {
    // Compared by identity at the end of a stroke, so a stroke that leaves the same day object in
    // the store does not count.
    const before = shownDay()
    return paintStrokeEvents.on(
      ({ phase }) => void (phase === 'end' && setTimeout(() => shownDay() !== before && done())),
    )
  },
  write(done) {
    // Spaces and empty rows are dropped, so " milk " beside a blank task reads "milk", and typing
    // only spaces is no practice.
    const written = () =>
      shownDay()
        .tasks.map(({ text }) => text.trim())
        .filter(Boolean)
        .join('\n')
    const before = written()
    return onEditKeyChange((previous, next) => {
      // Looks only when editing ends altogether, not on going from one task to the next. Clearing
      // the last task changes the text too, hence the test for empty.
      if (isTaskEditKey(previous) && next === null) setTimeout(() => written() !== before && written() !== '' && done())
    })
  },
}

/** Answers what ends the watch. */
export const watchPractice = ({ tries }: GuideTourStep, done: () => void): (() => void) =>
  (tries && watchers[tries]?.(done)) ?? (() => {})

/** For somebody with a screen reader, whose swipes are the reader's. */
export function turnForMe(): void {
  // Turns back where nothing lies ahead. On a phone with reduced motion the position is set
  // outright, without `flip`; `watchTurn` listens to the position and not to the gesture.
  const way = canFlip(1) ? 1 : -1
  if (formFactor() === 'phone' && prefersReducedMotion())
    applyPosition(movePosition(currentPos(), way, activePlanner()))
  else flip(way)
}
