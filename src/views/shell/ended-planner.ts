// A planner whose last day has passed: today is in another one, or in none yet.
import { civilOfKey } from '../../core/calendar/day-key.ts'
import { bookHasDay, hasEnded, periodOf } from '../../core/calendar/period.ts'
import type { BookEntry, DayKey } from '../../core/records/types.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { translate } from '../../core/texts/translate.ts'
import { activePlanner, setPlannerEnded } from '../../store/nav/nav-store.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { openOwnPage } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { openComposerCreate } from '../../ui/state/composer.ts'

const text = textTable({
  date: ['{y}년 {m}월 {d}일', '{m|mon} {d}, {y}'],
  ended: ['이 플래너는 {date}에 끝났어요.', 'This planner ended on {date}.'],
  elsewhere: [
    '이 플래너는 {date}에 끝났어요. 오늘은 ‘{name}’ 에 있어요.',
    'This planner ended on {date}. Today is in “{name}”.',
  ],
})

/** The planner of one's own that began last among those that have the day. */
function plannerWith(day: DayKey): BookEntry | undefined {
  const startOf = (book: BookEntry) => periodOf(book).start
  return plannerStore
    .getState()
    .userBooks()
    .filter((book) => bookHasDay(book, day))
    .toSorted((a, b) => (startOf(a) < startOf(b) ? 1 : -1))[0]
}

/** The notice that tells it. */
let shown: string | null = null

function withdraw(): void {
  if (shown) plannerStore.dismissNotice(shown)
  shown = null
}

function tell(): void {
  const book = activePlanner()
  const end = book && periodOf(book).end
  if (!end) return
  withdraw()
  const next = plannerWith(todayKey())
  const [y, m, d] = civilOfKey(end)!
  const date = text('date', { y, m, d })
  shown = plannerStore.pushNotice({
    level: 'info',
    message: next ? text('elsewhere', { date, name: next.name }) : text('ended', { date }),
    action: {
      label: next ? translate('그 플래너 펴기') : translate('새 플래너 만들기'),
      run: () => void goOnIn(next?.id ?? null),
    },
  })
}

async function goOnIn(id: string | null): Promise<void> {
  withdraw()
  if (id === null) return openComposerCreate()
  await plannerStore.activate(id)
  openOwnPage(todayKey())
}

/** Told when the planner comes up at a start, and whenever "today" cannot lead to today. */
export function followEndedPlanner(): () => void {
  const stops = [
    setPlannerEnded(tell),
    plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && withdraw()),
  ]
  const book = activePlanner()
  if (book && !book.isSample && hasEnded(book, todayKey())) tell()
  return () => stops.forEach((stop) => stop())
}
