// The day of a week that was pressed or written on last. The daily page leads there, as the open book does to the page that was.

import { isDayKey } from '../../core/calendar/day-key.ts'
import { applyPosition, currentPos } from '../../store/nav/nav-store.ts'
import { onEditKeyChange, writing } from '../../ui/state/editing.ts'

function meanDayOf(on: EventTarget | null): void {
  const marks = on instanceof Element && on.closest<HTMLElement>('[data-week-day], [data-diary-day]')?.dataset
  const day = marks && (marks.weekDay ?? marks.diaryDay)
  const position = currentPos()
  if (position.kind === 'weekly' && isDayKey(day) && day !== position.day) applyPosition({ ...position, day })
}

/** Follows the presses and the texts of weekly pages, whatever their look; the answer ends it. */
export function followDayOfWeek(): () => void {
  const onClick = ({ target }: MouseEvent) => meanDayOf(target)
  addEventListener('click', onClick, true)
  // Keys lead to other days, too.
  const stop = onEditKeyChange((left) => left !== null && meanDayOf(writing.field))
  return () => {
    removeEventListener('click', onClick, true)
    stop()
  }
}
