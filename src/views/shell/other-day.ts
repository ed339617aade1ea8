// Why another day's page is open than the one that was pressed or written on last, and the way to that day itself.
import { bookHasDay } from '../../core/calendar/period.ts'
import { isDayHidden, isSkipped } from '../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { restoreDayWithJournal } from '../../paper/tools/page-work.ts'
import { activePlanner, currentPos, navStore } from '../../store/nav/nav-store.ts'
import { openDay } from '../../store/nav/open.ts'
import { positionKey } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import type { Notice } from '../../store/types.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'

/**
 * Korean stands first and English second in each pair. The names in braces are filled from the
 * object that is passed with the key, so a new phrase may use no name that reasonFor does not hand
 * over.
 */
const text = textTable({
  skipped: ['{day}은 생략한 날이라 {shown} 장을 펼쳤어요.', '{day} is a skipped day, so {shown} is open.'],
  off: ['{day}은 쉬는 날이라 {shown} 장을 펼쳤어요.', '{day} is a day off, so {shown} is open.'],
  restore: ['{day} 되살리기', 'Restore {day}'],
  use: ['{day} 쓰기', 'Use {day}'],
  night: [
    '{shown} 장을 펼쳤어요. {day} 장은 {until}까지 이어져요.',
    '{shown} is open. {day}’s page runs until {until}.',
  ],
  open: ['{day} 펴기', 'Open {day}'],
  outside: [
    '{day}은 이 플래너에 없는 날이라 {shown} 장을 펼쳤어요.',
    'This planner doesn’t have {day}, so {shown} is open.',
  ],
})

/**
 * The first reason that holds wins, so the order counts. A day outside the book comes first and
 * gets no button, as there is no page to offer. Skipping is asked before being hidden, so a day
 * that is both gets the words and the button for a skipped day. What none of the checks explains
 * is put down to the clock, as a page that runs past midnight.
 */
function reasonFor(asked: DayKey, shown: DayKey): Pick<Notice, 'message' | 'action'> {
  const [{ data }, book] = [plannerStore.getState(), activePlanner()]
  const days = { day: dayLabel(asked), shown: dayLabel(shown) }
  if (!bookHasDay(book, asked)) return { message: text('outside', days) }
  if (isSkipped(data, asked)) {
    const restore = () => void restoreDayWithJournal(asked, true)
    return { message: text('skipped', days), action: { label: text('restore', days), run: restore } }
  }
  if (isDayHidden(data, asked, book)) {
    // The day is opened only if setDayShown answers yes. After a refusal the page that is open
    // stays.
    const use = () => plannerStore.setDayShown(asked, true) && openDay(asked)
    return { message: text('off', days), action: { label: text('use', days), run: use } }
  }
  const until = getTimetableClock().displayClock(0)
  return {
    message: text('night', { ...days, until }),
    action: { label: text('open', days), run: () => openDay(asked) },
  }
}

/**
 * Holds the way to take back the notice that stands now, and does nothing while there is none. It
 * is shared by the whole module, so at most one such notice stands at a time.
 */
let withdraw = () => {}

/** It stays for as long as the page that it tells of. */
export function tellOfOtherDay(asked: DayKey, shown: DayKey): void {
  withdraw()
  const notice = plannerStore.pushNotice({ level: 'info', ...reasonFor(asked, shown) })

  // The notice may come before its page does. With the 9th shown for the 10th, a look that still
  // finds the 8th leaves the notice alone. Once the 9th has been seen, the next look that finds
  // another position withdraws it.
  let isThere = false
  const look = () => {
    const isHere = positionKey(currentPos()) === `daily:${shown}`
    if (isThere && !isHere) withdraw()
    isThere ||= isHere
  }
  // The position can change through either of the first two stores, as turning a page and
  // switching the kind of page both lead away from the day.
  const stops = [
    navStore.subscribe(look),
    sharedStore.subscribe(look),
    // The next planner may open at the same day.
    plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && withdraw()),
  ]
  // It puts the empty function back before anything else, so a second call finds nothing to do.
  // The listeners go before the notice does, so that none of them hears the change that dismissing
  // it makes.
  withdraw = () => {
    withdraw = () => {}
    for (const stop of stops) stop()
    plannerStore.dismissNotice(notice)
  }
  // Subscriptions tell of changes only. If the page is open already, this first look is what notes
  // it, and without it leaving the page would not withdraw the notice.
  look()
}
