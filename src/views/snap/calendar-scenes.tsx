// The link to a phone's calendars, with a calendar in memory: its pane, its question, and pages with events on them.
import { MemoryCalendar } from '../../../tests/memory-calendar.ts'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { calendarSourceId } from '../../core/calendar-link/events.ts'
import { addDaysToKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import { parseDayKey } from '../../core/calendar/local-dates.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { CalendarAskHost } from '../../paper/calendar-link/asks.tsx'
import { calendarChoice } from '../../paper/calendar-link/device.ts'
import { runCalendarSync } from '../../paper/calendar-link/service.ts'
import { deviceCalendarStore } from '../../paper/calendar-link/state.ts'
import { setCalendarOn } from '../../core/calendar-link/edits.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setFeatureFlags } from '../../store/shared/features.ts'
import { CalendarPane } from '../settings/panes/calendar.tsx'
import { openWithoutDDays, sampleName } from './repeat-samples.ts'
import { drawnBy, inBothLooks } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'

/**
 * The keys serve both as name endings and as the variants that CalendarScene and link branch on,
 * so renaming one here means renaming it there as well.
 */
const sizes = {
  denied: [480, 420],
  preview: [480, 720],
  day: [639, 1000],
  more: [639, 1000],
  ask: [639, 1000],
  week: [1400, 894],
} as const

export const scenes = drawnBy(
  CalendarScene,
  inBothLooks(
    Object.entries(sizes).map(([variant, [width, height]]) => ({
      name: `calendar_${variant}`,
      width,
      height,
      variant,
    })),
  ),
)

/** With as many events as leave three of them without a line on the sample day. */
function link(variant: string): string {
  setFeatureFlags(true)
  openWithoutDDays()
  const calendar = new MemoryCalendar().install()
  const names = ['club', 'exam', 'pay', 'birthday', 'moved'] as const
  // Tasks and events together come to 17. With 5 tasks there would be 12 events, at 9:30, 10:30
  // and so on to 20:30, their names cycling through the five. The hours stay within the day up to
  // 15 events, and with 17 tasks or more the loop adds none.
  const count = 17 - plannerStore.getState().day(sampleDay).tasks.length
  for (let n = 0; n < count; n++) calendar.add(sampleName(names[n % names.length]!), sampleDay, { time: `${9 + n}:30` })
  // The trip runs from two to four days after the sample day, and the evening event falls on its
  // middle day, so a timed event meets one that lasts several days.
  calendar.add(sampleName('trip'), addDaysToKey(sampleDay, 2), { endDay: addDaysToKey(sampleDay, 4) })
  calendar.add(sampleName('club'), addDaysToKey(sampleDay, 3), { time: '19:00' })
  if (variant === 'denied') calendar.access = 'denied'
  const book = plannerStore.getState().dataOf!
  const { account, title } = calendar.list[0]!
  // The preview leaves the calendar unconfirmed. In the other variants its source id, made from
  // account and title, is already confirmed.
  const confirmed = variant === 'preview' ? [] : [calendarSourceId(account, title)]
  // The choice of calendars and the switch in the planner are both set before the sync starts, as
  // is the access, so its first run already works with them.
  calendarChoice(book).set({ read: ['home'], write: 'home', confirmed })
  plannerStore.applyLinked((data) => setCalendarOn(data, true))
  // The clock handed to the sync is fixed to the sample day, so its result does not depend on the
  // day the picture is taken. The run is not awaited, and link returns the book id straight away.
  void runCalendarSync(() => parseDayKey(sampleDay)!.getTime())
  return book
}

function CalendarScene({ scene: { name, variant = '' } }: { scene: SnapScene }) {
  useSceneSteps(() => {
    setSingleWindow(name.endsWith('_touch'))
    // Building the question also calls link, which sets up the planner and the calendar for every
    // variant. The line must stay ahead of the branches even though only the ask variant uses the
    // question itself.
    const question = { book: link(variant), link: '', eid: '', calendar: '', title: sampleName('club') }
    // The question is put into the store as a step, after the setup, so the host on the page picks
    // it up from there.
    if (variant === 'ask') return [() => deviceCalendarStore.setState({ askDelete: [question] })]
    return variant === 'more' ? [press('[data-calendar-more]')] : []
  })
  if (variant === 'denied' || variant === 'preview')
    return (
      <div
        style={{
          display: 'grid',
          alignContent: 'start',
          gap: 24,
          minHeight: '100vh',
          padding: 16,
          background: 'var(--kit-bg)',
        }}
      >
        <CalendarPane />
      </div>
    )
  // Every variant that is neither the pane nor the week is drawn on the daily page. The page gets
  // both the sample day and the Monday of its week, whichever kind it is.
  const kind = variant === 'week' ? 'weekly' : 'daily'
  return (
    <>
      <PageFace kind={kind} day={sampleDay} week={mondayOfKey(sampleDay)} front={null} interactive />
      <CalendarAskHost />
    </>
  )
}
