// Fetches what the person studied at a partner, on a schedule, until the plan is unlinked.
import { getBridge } from '../../bridge/current.ts'
import { eventsPath } from '../../core/partner/api.ts'
import { applyPartnerEvents } from '../../core/partner/apply-events.ts'
import { readEventsAnswer } from '../../core/partner/events.ts'
import { partnerLinkOf } from '../../core/partner/link.ts'
import { mergesTold } from '../../core/partner/plan.ts'
import {
  afterPoll,
  FAST_POLL_MS,
  mayPoll,
  type PollMode,
  type PollSchedule,
  whileStudying,
} from '../../core/partner/schedule.ts'
import { isPlanLive, noteEnded, readDevice, writeDevice } from '../../store/partner/device.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { catchUpGate, checkCaughtUp } from '../../store/shared/catch-up-gate.ts'
import { noteOlderLinks } from './ending.ts'
import { editAndSave, mergeDuplicateBooks, type PartnerBookEntry, partnerBooks } from './planners.ts'
import { askPartner, learnPartnerHost } from './server.ts'

/** All by the plan's code. */
const schedules = new Map<string, PollSchedule>()
const underWay = new Map<string, Promise<void>>()

/** No message of a failure is logged: it could hold an address, and with it the plan's code. */
const failed = () => console.warn('[partner] a poll failed')

/** Never rejects. While a plan is being polled, everybody waits for that poll. */
export function pollCode(code: string, mode: PollMode = 'force'): Promise<void> {
  async function poll() {
    await learnPartnerHost()
    const entry = (await partnerBooks()).find(({ c }) => c === code)
    if (entry) await pollPlan(entry, mode)
  }
  const polling =
    underWay.get(code) ??
    poll()
      .catch(failed)
      .finally(() => underWay.delete(code))
  underWay.set(code, polling)
  return polling
}

async function pollPlan({ id, c: code, sb }: PartnerBookEntry, mode: PollMode): Promise<void> {
  const live = () => isPlanLive(code)
  const start = Date.now()
  if (!live() || !checkCaughtUp() || !mayPoll(schedules.get(code) ?? {}, start, mode)) return
  schedules.set(code, { ...schedules.get(code), last: start })
  const answer = await askPartner(sb, eventsPath(code, readDevice().cur[code]))
  if (!live()) return
  if (answer.status === 410) return noteEnded(code)
  const read = answer.status === 200 ? readEventsAnswer(answer.body) : null
  schedules.set(code, afterPoll(schedules.get(code)!, start, Date.now(), read ?? answer))
  if (!read) return
  writeDevice(({ into }) => Object.assign(into, Object.fromEntries(mergesTold(answer.body, code))))
  const { events, cursor } = read
  const tzMin = -new Date().getTimezoneOffset()
  // The cursor stays until they are saved, so that the same events come again otherwise.
  if (events.length && !(await editAndSave(id, (data) => live() && applyPartnerEvents(data, events, tzMin)))) return
  if (cursor !== null && live()) writeDevice(({ cur }) => (cur[code] = cursor))
}

let cycle: Promise<void> | null = null

/** Each plan's schedule says whether it is asked, so a round that is too early costs nothing. */
export function pollAll(mode: PollMode): Promise<void> {
  async function round() {
    await learnPartnerHost()
    const books = await partnerBooks()
    if (checkCaughtUp()) await noteOlderLinks(books)
    for (const { c } of books) await pollCode(c, mode)
    if (checkCaughtUp()) await mergeDuplicateBooks()
  }
  return (cycle ??= round()
    .catch(failed)
    .finally(() => (cycle = null)))
}

/** For as long as the window lives. */
export function startPartnerPolling(): void {
  const { app, partner } = getBridge()
  const due = () => void pollAll('due')
  const front = () => void (document.hidden || pollAll('front'))
  setInterval(due, FAST_POLL_MS)
  partner?.onTick(due)
  catchUpGate.onOpen(due)
  app?.onResume(front)
  document.addEventListener('visibilitychange', front)
  // A desktop window stays visible behind the browser in which the lecture ran.
  addEventListener('focus', front)
  due()
}

/** One of the open plan's pages was opened: news of it will come soon. */
export function partnerStudying(): void {
  const code = partnerLinkOf(plannerStore.getState().data)?.c
  if (code) schedules.set(code, whileStudying(schedules.get(code) ?? {}, Date.now()))
}
