// Once a day the install says that it exists, unless its owner has switched that off.
import type { PingRecord } from '../../bridge/members/usage.ts'
import { isUuid, randomUuid } from '../../core/base/ids.ts'
import { HOUR_MS } from '../../core/base/waits.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { addresses } from '../../core/program/addresses.ts'
import { type PingFacts, pingText } from '../../core/usage/ping.ts'
import type { AppSettings } from '../data/app-settings.ts'
import { type Line, postJson } from '../publisher.ts'

const FIRST_AFTER_MS = 5000

interface PingParts extends Line {
  readonly settings: AppSettings
  /** Null in a run that must not ping. */
  readonly address: string | null
  readonly facts: () => PingFacts
}

export class DailyPing {
  readonly #parts: PingParts
  /**
   * Starting at -Infinity makes the time since the last try infinite, so the first check of a run
   * is not held back by the hour's pause.
   */
  #lastTry = -Infinity

  constructor(parts: PingParts) {
    this.#parts = parts
  }

  /** Whether anything at all may be reported. Settings that cannot be read may hold a "no". */
  get allowed(): boolean {
    return this.#parts.settings.canWrite && this.#enabled
  }

  /**
   * A stored choice wins. Without one the answer is `canWrite`, so settings that cannot be written
   * count as switched off.
   */
  get #enabled(): boolean {
    const { settings } = this.#parts
    return (settings.get('telemetryEnabled') ?? settings.canWrite) !== false
  }

  record(): PingRecord {
    const { settings, address } = this.#parts
    const lastPingDay = settings.get('telemetryLastPingDay')
    return {
      enabled: this.#enabled,
      installId: this.#installId(),
      lastPingDay: isDayKey(lastPingDay) ? lastPingDay : '',
      hasReceiver: (address ?? addresses.ping) !== null,
    }
  }

  async setEnabled(on: boolean): Promise<PingRecord> {
    // The choice is stored first because both the ping and the returned record read it back. The
    // ping is not waited for, so the record may still show the earlier ping day.
    await this.#parts.settings.set({ telemetryEnabled: on })
    void this.pingIfDue()
    return this.record()
  }

  /** Empty when nothing could be sent. */
  text(): string {
    return pingText(this.#installId(), this.#parts.facts()) ?? ''
  }

  /**
   * The check comes back hourly instead of daily, so a run that lasts past midnight, or a try that
   * failed, gets its ping without a timer of its own.
   */
  start(): void {
    const { clock, address } = this.#parts
    if (address === null) return
    clock.after(FIRST_AFTER_MS, () => void this.pingIfDue())
    clock.every(HOUR_MS, () => void this.pingIfDue())
  }

  /** The receiver's status; null when none was sent. */
  async pingIfDue(): Promise<number | null> {
    const { clock, settings } = this.#parts
    const sinceTry = clock.now().getTime() - this.#lastTry
    if (settings.get('telemetryLastPingDay') === formatDayKey(clock.now())) return null
    // After a failed try at 10:00, a check at 10:30 gives null and one at 11:00 pings again. A
    // negative span means that the clock was set back, and that must not block the ping until the
    // old time is reached.
    return sinceTry >= 0 && sinceTry < HOUR_MS ? null : this.ping()
  }

  async ping(): Promise<number | null> {
    const { address, clock, settings } = this.#parts
    // `allowed` is asked before `text()`, because building the text may create and store an
    // install id.
    const text = address !== null && this.allowed && this.text()
    if (!text) return null
    const now = clock.now()
    // Noted before the request, so a failed or still running one also starts the pause.
    this.#lastTry = now.getTime()
    const status = await postJson(this.#parts, address, text)
    // The day is that of the sending, even if the answer comes after midnight. Any status outside
    // 200 to 299 leaves the day open for another try.
    if (status >= 200 && status < 300) await settings.set({ telemetryLastPingDay: formatDayKey(now) })
    return status
  }

  #installId(): string {
    const { settings } = this.#parts
    const stored = settings.get('telemetryInstallID')
    // A stored id with capitals is replaced by a new one, not converted.
    if (isUuid(stored) && stored === stored.toLowerCase()) return stored
    const telemetryInstallID = randomUuid().toLowerCase()
    void settings.set({ telemetryInstallID })
    return telemetryInstallID
  }
}
