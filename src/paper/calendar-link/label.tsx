// The time of a task's event, small beside the task.
import { EVENT_GONE } from '../../core/calendar-link/links.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import type { Task } from '../../core/records/types.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import { featureOn } from '../../store/shared/features.ts'

interface CalendarTaskLabelProps {
  readonly task: Task
  readonly x: number
  readonly y: number
  /**
   * A longer label is cut with an ellipsis at this width and does not wrap.
   */
  readonly width: number
  readonly fontSize: number
  readonly align: 'left' | 'right'
}

/**
 * `cl` is shown as it stands, such as "11:00", except for the marker `EVENT_GONE`, which is
 * replaced by a text for the reader. A task without `cl` gets no element, nor does any task while
 * the feature is off. The label ignores the pointer, so clicks reach what lies beneath it.
 */
export function CalendarTaskLabel({ task: { cl }, x, y, width, fontSize, align }: CalendarTaskLabelProps) {
  if (!cl || !featureOn('deviceCalendar')) return null
  return (
    <span
      data-calendar-label=""
      style={{
        position: 'absolute',
        left: x,
        top: y,
        width,
        overflow: 'hidden',
        color: hexWithAlpha(PAPER_INK.print, 0.5),
        font: `500 ${fontSize}px/1.1 ${FONT_STACKS.print}`,
        textAlign: align,
        textOverflow: 'ellipsis',
        whiteSpace: 'nowrap',
        pointerEvents: 'none',
      }}
    >
      {cl === EVENT_GONE ? taskText('calendarGone') : cl}
    </span>
  )
}
