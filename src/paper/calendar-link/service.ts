// When the calendar link runs: soon after a change on either side, and never twice at a time.
import { getBridge } from '../../bridge/current.ts'
import { setCalendarOn } from '../../core/calendar-link/edits.ts'
import { MISSING_MS } from '../../core/calendar-link/merge.ts'
import { isTaskEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { featureOn } from '../../store/shared/features.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'
import { syncOpenPlanner } from './run.ts'
import { deviceCalendarStore } from './state.ts'

const QUIET_MS = 1000

let timer: ReturnType<typeof setTimeout> | undefined
let running: Promise<void> = Promise.resolve()
let waiting: Promise<void> | null = null
let turnOnWhenOpen: string | null = null

export function startDeviceCalendarLink(): () => void {
  const soon = () => scheduleCalendarSync()
  const stops = [
    plannerStore.subscribe((now, before) => {
      if (now.data !== before.data || now.dataOf !== before.dataOf || now.status !== before.status) soon()
    }),
    onEditKeyChange((before) => isTaskEditKey(before) && soon()),
    getBridge().app?.onResume(soon),
    getBridge().calendar?.onChanged(soon),
  ]
  scheduleCalendarSync(0)
  return () => {
    for (const stop of stops) stop?.()
    clearTimeout(timer)
    timer = undefined
  }
}

export function scheduleCalendarSync(delayMs = QUIET_MS): void {
  if (!featureOn('deviceCalendar')) return
  clearTimeout(timer)
  timer = setTimeout(() => {
    timer = undefined
    void runCalendarSync()
  }, delayMs)
}

/** Begins when the run before it has ended; all who ask meanwhile share it. It never fails. */
export function runCalendarSync(now: () => number = Date.now): Promise<void> {
  waiting ??= running = running.then(async () => {
    waiting = null
    try {
      await runOnce(now())
    } catch (error) {
      console.warn('[calendar] the run ended early; the next one starts from the same planner', error)
    }
  })
  return waiting
}

async function runOnce(now: number): Promise<void> {
  if (turnOnWhenOpen !== null && turnOnWhenOpen === plannerStore.getState().dataOf) {
    if (await turnOnDeviceCalendar()) turnOnWhenOpen = null
    return
  }
  const { calendar } = getBridge()
  const waitsForDeletion = calendar && (await syncOpenPlanner(calendar, now))
  // A deletion must also travel when nobody touches anything after it.
  if (waitsForDeletion && timer === undefined) scheduleCalendarSync(MISSING_MS)
}

/** False when the planner takes no edits now. */
export async function turnOnDeviceCalendar(): Promise<boolean> {
  if (!plannerStore.applyLinked((data) => setCalendarOn(data, true))) return false
  const { calendar } = getBridge()
  try {
    if ((await calendar?.status()) === 'notDetermined')
      deviceCalendarStore.setState({ access: await calendar!.request() })
  } catch (error) {
    console.warn('[calendar] access could not be asked for', error)
  }
  scheduleCalendarSync(0)
  return true
}

/** For a planner that is made with the link on, and is not open yet. */
export function queueCalendarTurnOn(book: string): void {
  turnOnWhenOpen = book
  scheduleCalendarSync(0)
}
