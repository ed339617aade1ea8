// What the bars of a zoomed day and of a week have in common.
import { effectivePens } from '../../../core/pens/pens.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { countedMinutes } from '../../../core/timetable/day-options.ts'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { TouchIconButton } from '../../../ui/controls/buttons.tsx'
import { TouchSegmented } from '../../../ui/controls/switches.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { editStore } from '../../../ui/state/editing.ts'
import { usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { toolbarActions } from '../../touch/toolbar-actions.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'
import { useShowsHours } from '../camera/shown-paper.ts'

/**
 * Goes through the pens in effect as well as the day's slots, so a change to either can alter the
 * total. The week strip's bars and the zoomed head both read it here and so show the same figure.
 */
export const usePaintedMinutes = (day: DayKey): number =>
  usePlannerStore((planner) => countedMinutes(planner.day(day).slots, effectivePens(planner.data)))

/**
 * One button for both directions: `way` chooses the flag that enables it, its words, its icon and
 * the action it runs.
 */
export function UndoButton({ way }: { way: 'undo' | 'redo' }) {
  const possible = usePlannerStore((planner) => (way === 'undo' ? planner.canUndo : planner.canRedo))
  return (
    <TouchIconButton
      name={way}
      size={16}
      label={translate(way === 'undo' ? '되돌리기' : '다시 하기')}
      disabled={!possible}
      keep
      onClick={() => {
        // Asked before the action runs, because afterwards the next step in this direction is a
        // different one.
        const place = plannerStore.nextPlace(way)
        // Its line may go, or come back.
        showPlace(place)
        // The action runs inside this index expression, and its result chooses the haptic: a tap
        // if it did something, else a bump.
        hapticFeedback[toolbarActions[way]() ? 'tap' : 'bump']()
        // Tried again a frame later, for a line that is drawn only after the change.
        requestAnimationFrame(() => showPlace(place))
      }}
    />
  )
}

/** A zoomed page may hide what has changed. Where somebody writes, the caret leads there. */
function showPlace(place: string | null): void {
  // An open editor has the say over the camera, so nothing is moved then.
  if (place === null || editStore.getState().key !== null) return
  // The selector passes over lines inside an inert part. The place stands unquoted in it, hence
  // the escape.
  const line = document.querySelector(`.ph-viewport :not([inert] *)[data-writing-place=${CSS.escape(place)}]`)
  if (line) activePaperCamera()?.reveal(rectOf(line), false, () => null)
}

/**
 * The names are functions, so that they are translated at each drawing and not once at loading.
 * The whole week has no icon and keeps its word even where icons are wanted.
 */
const CHOICES = {
  page: { name: () => translate('한 주'), icon: null },
  write: { name: () => translate('쓰기'), icon: 'pencilLine' },
  time: { name: () => translate('시간'), icon: 'clock' },
} as const

interface ViewChoiceProps {
  readonly label: string
  readonly views: readonly (keyof typeof CHOICES)[]
  readonly icons: boolean
}

export function ViewChoice({ label, views, icons }: ViewChoiceProps) {
  const shown = usePhoneUi((ui) => ui.view)
  const hours = useShowsHours()
  const items = views.map((key) => {
    const { name, icon } = CHOICES[key]
    // A page without hours keeps its place, so that nothing else is pressed there.
    return { key, label: name(), disabled: key === 'time' && !hours, ...(icons && icon && { icon }) }
  })
  return (
    <TouchSegmented
      mode
      label={label}
      items={items}
      value={views.find((view) => view === shown) ?? null}
      onPick={(view) => {
        hapticFeedback.tap()
        // The tap was given just above, so the camera is told to give none.
        activePaperCamera()?.go(view, { haptic: false })
      }}
    />
  )
}
