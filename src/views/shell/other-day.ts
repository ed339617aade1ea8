// Why another day's page is open than the one that was pressed, and the way to the day itself.
import { bookHasDay } from '../../core/calendar/period.ts'
import { isSkipped } from '../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { restoreDayWithJournal } from '../../paper/tools/page-work.ts'
import { activePlanner, currentPos, navStore } from '../../store/nav/nav-store.ts'
import { openDay } from '../../store/nav/open.ts'
import { positionKey } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'

const text = textTable({
  skipped: ['{day}은 생략한 날이라 {shown} 장을 펼쳤어요.', '{day} is a skipped day, so {shown} is open.'],
  off: ['{day}은 쉬는 날이라 {shown} 장을 펼쳤어요.', '{day} is a day off, so {shown} is open.'],
  restore: ['{day} 되살리기', 'Restore {day}'],
  use: ['{day} 쓰기', 'Use {day}'],
  outside: [
    '{day}은 이 플래너에 없는 날이라 {shown} 장을 펼쳤어요.',
    'This planner doesn’t have {day}, so {shown} is open.',
  ],
})

let withdraw = () => {}

/** It stays for as long as the page that it tells of. */
export function tellOfOtherDay(asked: DayKey, shown: DayKey): void {
  withdraw()
  const { data } = plannerStore.getState()
  const days = { day: dayLabel(asked), shown: dayLabel(shown) }
  const skipped = isSkipped(data, asked)
  const bringBack = skipped
    ? { label: text('restore', days), run: () => void restoreDayWithJournal(asked, true) }
    : {
        label: text('use', days),
        run: () => plannerStore.setDayShown(asked, true) && openDay(asked),
      }
  const notice = plannerStore.pushNotice({
    level: 'info',
    ...(bookHasDay(activePlanner(), asked)
      ? { message: text(skipped ? 'skipped' : 'off', days), action: bringBack }
      : { message: text('outside', days) }),
  })

  let isThere = false
  const look = () => {
    const isHere = positionKey(currentPos()) === `daily:${shown}`
    if (isThere && !isHere) withdraw()
    isThere ||= isHere
  }
  const stops = [
    navStore.subscribe(look),
    sharedStore.subscribe(look),
    // The next planner may open at the same day.
    plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && withdraw()),
  ]
  withdraw = () => {
    withdraw = () => {}
    for (const stop of stops) stop()
    plannerStore.dismissNotice(notice)
  }
  look()
}
