// The calendars of a phone, in memory, for tests and scenes. They can be edited from outside, refuse, fail and answer late.
import { getBridge, useBridge as setBridge } from '../src/bridge/current.ts'
import type { Bridge } from '../src/bridge/contract.ts'
import type { CalendarAccess, CalendarService, DeviceCalendar } from '../src/bridge/members/calendar.ts'
import type { DeviceEvent, DeviceOp } from '../src/core/calendar-link/events.ts'

/**
 * One map holds the events of several calendars, so each event carries the id of its own. `events`
 * filters by it, and an op for an event of another calendar is refused.
 */
export type StoredEvent = DeviceEvent & { readonly calendar: string }

export class MemoryCalendar implements CalendarService {
  access: CalendarAccess = 'granted'
  /** What the person says when asked for access. */
  grants = true
  list: DeviceCalendar[] = [
    { id: 'home', account: 'me@example.org', title: 'Home', writable: true },
    { id: 'work', account: 'me@example.com', title: 'Work', writable: true },
    { id: 'holidays', account: '', title: 'Holidays', writable: false },
  ]
  readonly stored = new Map<string, StoredEvent>()
  /** What the planner deleted. */
  readonly removed: StoredEvent[] = []
  readonly applied: DeviceOp[] = []
  failsRead: (calendar: string) => boolean = () => false
  failsOp: (op: DeviceOp) => boolean = () => false
  /** Runs between a call's work and its answer. */
  late: (call: 'events' | 'apply') => unknown = () => {}
  now: () => number = Date.now
  readonly #listeners = new Set<() => void>()
  #count = 0

  /** Makes it the calendar of this window. */
  install(bridge: Partial<Bridge> = getBridge()): this {
    setBridge({ ...bridge, calendar: this } as Bridge)
    return this
  }

  /**
   * `more` is spread last and wins over the defaults, even over the eid, while the returned id is
   * the one counted here. The first call gives `e00001` with the uid `uid-e00001`.
   */
  add(title: string, day: string, more: Partial<StoredEvent> = {}): string {
    const eid = `e${String(++this.#count).padStart(5, '0')}`
    const plain = { calendar: 'home', uid: `uid-${eid}`, endDay: day, recurring: false, hasAlarm: false }
    this.#put({ ...plain, eid, title, day, ...more })
    return eid
  }

  edit(eid: string, change: Partial<StoredEvent>): void {
    // A new day pulls `endDay` along, so the event then covers that one day, unless the change
    // brings its own `endDay`. The eid must be stored already.
    this.#put({ ...this.stored.get(eid)!, ...(change.day && { endDay: change.day }), ...change })
  }

  /** Turns an event into a series with further instances on these days. */
  repeat(eid: string, days: readonly string[]): void {
    this.edit(eid, { recurring: true })
    // The series flag is set before this copy is taken, so the instances inherit it. The eid is
    // left out because `add` would let it win and put each instance over the first event.
    const { eid: _eid, ...first } = this.stored.get(eid)!
    for (const day of days) this.add(first.title, day, { ...first, day, endDay: day, occ: day })
  }

  delete(eid: string): void {
    this.stored.delete(eid)
    this.#tell()
  }

  status = async () => this.access
  request = async () => (this.access = this.grants ? 'granted' : 'denied')
  openSettings(): void {}
  calendars = async () => this.list

  async events(calendar: string, from: string, to: string): Promise<DeviceEvent[]> {
    if (this.access !== 'granted' || this.failsRead(calendar)) throw new Error('The calendar cannot be read')
    // The answer is gathered before `late` runs, so an edit made there is not in it. Days compare
    // as strings, and both ends count.
    const found = [...this.stored.values()].filter(
      (event) => event.calendar === calendar && !(event.day < from || event.day > to),
    )
    await this.late('events')
    return found
  }

  async apply(calendar: string, ops: readonly DeviceOp[]) {
    // Each op is tried, also after one that failed. `failsOp` is asked first, so an op that it
    // refuses changes nothing.
    const failed = ops.filter((op) => this.failsOp(op) || !this.#carryOut(calendar, op)).map(({ link }) => link)
    await this.late('apply')
    return { failed }
  }

  onChanged(listener: () => void): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /**
   * An eid that is not stored has no calendar and is refused too. Only ops that were carried out
   * reach `applied`.
   */
  #carryOut(calendar: string, op: DeviceOp): boolean {
    if (op.op === 'create') this.add(op.title, op.day, { calendar, mark: op.mark, notes: op.notes })
    else if (this.stored.get(op.eid)?.calendar !== calendar) return false
    else if (op.op === 'update') this.edit(op.eid, { title: op.title, day: op.day })
    else if (op.op === 'stripAlarm') this.edit(op.eid, { hasAlarm: false })
    else {
      // Noted before the deletion, after which the event can no longer be looked up.
      this.removed.push(this.stored.get(op.eid)!)
      this.delete(op.eid)
    }
    this.applied.push(op)
    return true
  }

  #put(event: StoredEvent): void {
    // This stamp replaces any `modifiedMs` that the event brings, so a test sets the time through
    // `now`. Listeners hear of the change once the map holds it.
    this.stored.set(event.eid, { ...event, modifiedMs: this.now() })
    this.#tell()
  }

  #tell(): void {
    for (const listener of this.#listeners) listener()
  }
}
