// When the picture of a page of the open planner has to be taken again.

import { currentHandFont } from '../../core/lettering/current-font.ts'
import { bookRenderKey } from '../../paper/picture/content-key.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { activePlanner } from '../../store/nav/nav-store.ts'
import { positionKey, type PagePosition } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'

/** The line of the time on today's page moves this often in its picture. */
const NOW_LINE_MS = 120_000

/** Everything that makes a page look as it does. */
export function identityOf(position: PagePosition): string {
  const { library, data } = plannerStore.getState()
  const today = todayKey()
  const showsToday = position.kind === 'daily' && position.day === today && position.front === null
  return [
    library.activeID ?? '',
    positionKey(position),
    bookRenderKey(activePlanner(), data, position),
    today,
    sharedStore.getState().paperStrands ? 'w1' : 'w0',
    `h${currentHandFont().id}`,
    `t${getTimetableClock().startHour}`,
    showsToday ? `n${Math.floor(Date.now() / NOW_LINE_MS)}` : '',
  ].join('|')
}

/** Calls back whenever the picture of today's page shows another time. */
export function followTime(changed: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    timer = setTimeout(
      () => {
        changed()
        wait()
      },
      NOW_LINE_MS - (Date.now() % NOW_LINE_MS),
    )
  }
  wait()
  return () => clearTimeout(timer)
}
