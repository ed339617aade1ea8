// How far it is evening where the device is. Its time zone stands for the place, so nobody is asked where they are.
// Times of day are minutes after local midnight.
import { clamp, degToRad, smoothstep } from '../base/numbers.ts'
import { MINUTE_MS } from '../base/waits.ts'
import { DEFAULT_DESK_THEME, type DeskTime } from './themes.ts'
import places from './zone-places.json' with { type: 'json' }

export const SUN_CLOCK = {
  fixed: { sunrise: 360, sunset: 1080 },
  clamp: { sunrise: [270, 480], sunset: [990, 1260] },
  /** The light changes in these minutes around sunset and sunrise. */
  dusk: [-45, 15],
  dawn: [-15, 45],
  zenithDeg: 90.833,
  tokensSwitchAt: 0.35,
} as const

/** Latitude and longitude; made by `scripts/make-zone-places.mjs`. */
export const TIME_ZONE_COORDS: Readonly<Record<string, readonly number[]>> = places

const DAY_MINUTES = 1440

export interface DateParts {
  readonly y: number
  /** From 1. */
  readonly m: number
  readonly d: number
  readonly minute: number
}

export interface SunTimes {
  readonly sunrise: number
  readonly sunset: number
  readonly source: 'fixed' | 'sun'
}

export function localDateParts(date: Date): DateParts {
  const minute = date.getHours() * 60 + date.getMinutes() + date.getSeconds() / 60
  return { y: date.getFullYear(), m: date.getMonth() + 1, d: date.getDate(), minute }
}

export function sunTimes(y: number, m: number, d: number, zone: string | null): SunTimes {
  const fixed = { ...SUN_CLOCK.fixed, source: 'fixed' } as const
  if (!zone || !Object.hasOwn(TIME_ZONE_COORDS, zone)) return fixed
  const [latitude, longitude] = TIME_ZONE_COORDS[zone]!
  try {
    const [sunrise, sunset] = noaaSunTimes(dayOfYear(y, m, d), latitude!, longitude!, zoneOffsetMinutes(zone, y, m, d))
    // Beyond the date line a zone's clock is a whole day ahead of its sun.
    const ahead = Math.floor((sunrise + sunset) / 2 / DAY_MINUTES) * DAY_MINUTES
    const { sunrise: rising, sunset: setting } = SUN_CLOCK.clamp
    return { sunrise: clamp(sunrise - ahead, ...rising), sunset: clamp(sunset - ahead, ...setting), source: 'sun' }
  } catch {
    // A zone that is newer than the browser.
    return fixed
  }
}

export function eveningWeight(minute: number, sunrise: number, sunset: number): number {
  const [dawn, dusk] = twilights(sunrise, sunset)
  return Math.max(smoothstep(...dusk, minute), 1 - smoothstep(...dawn, minute))
}

export function eveningWeightNow({ y, m, d, minute }: DateParts, zone: string | null): number {
  const { sunrise, sunset } = sunTimes(y, m, d, zone)
  return eveningWeight(minute, sunrise, sunset)
}

/** `setting` is the switch of the evening light; `evening` is asked only when the sun decides. */
export function deskEveningWeight(desk: { dark: boolean; theme: string; setting: boolean; evening(): number }): number {
  if (desk.dark) return 1
  return desk.theme === DEFAULT_DESK_THEME || !desk.setting ? 0 : desk.evening()
}

export const tokenTime = (weight: number): DeskTime => (weight >= SUN_CLOCK.tokensSwitchAt ? 'evening' : 'day')

/** A minute in the twilight; else until the next one, but never so long that a changed clock goes unnoticed. */
export function nextLightChangeMs({ y, m, d, minute }: DateParts, zone: string | null, cap = 30 * MINUTE_MS): number {
  const { sunrise, sunset } = sunTimes(y, m, d, zone)
  const windows = twilights(sunrise, sunset)
  const next = windows.find(([, end]) => minute <= end)?.[0] ?? DAY_MINUTES + windows[0][0]
  return clamp(Math.round((next - minute) * MINUTE_MS), MINUTE_MS, cap)
}

type Span = [start: number, end: number]

function twilights(sunrise: number, sunset: number): [dawn: Span, dusk: Span] {
  const { dawn, dusk } = SUN_CLOCK
  return [
    [sunrise + dawn[0], sunrise + dawn[1]],
    [sunset + dusk[0], sunset + dusk[1]],
  ]
}

const dayOfYear = (y: number, m: number, d: number) =>
  (Date.UTC(y, m - 1, d) - Date.UTC(y, 0, 1)) / (DAY_MINUTES * MINUTE_MS) + 1

const formats = new Map<string, Intl.DateTimeFormat>()

/** East of UTC, at noon of that day. Throws for a zone that is not known. */
function zoneOffsetMinutes(timeZone: string, y: number, m: number, d: number): number {
  const fields = ['year', 'month', 'day', 'hour', 'minute', 'second'] as const
  const numeric = Object.fromEntries(fields.map((field) => [field, 'numeric']))
  const format = formats.get(timeZone) ?? new Intl.DateTimeFormat('en-US', { timeZone, hourCycle: 'h23', ...numeric })
  formats.set(timeZone, format)
  const offsetAt = (instant: number) => {
    const parts = format.formatToParts(instant)
    const [year, month, day, hour, ...rest] = fields.map((field) =>
      Number(parts.find(({ type }) => type === field)!.value),
    )
    return Date.UTC(year!, month! - 1, day, hour! % 24, ...rest) - instant
  }
  const noon = Date.UTC(y, m - 1, d, 12)
  // The second look gets the day right on which the clocks change.
  return offsetAt(noon - offsetAt(noon)) / MINUTE_MS
}

/** The general solar position formulas of the NOAA. */
function noaaSunTimes(day: number, latitude: number, longitude: number, offset: number): Span {
  const { sin, cos, tan } = Math
  const g = ((2 * Math.PI) / 365) * (day - 1)
  const equation =
    229.18 * (0.000075 + 0.001868 * cos(g) - 0.032077 * sin(g) - 0.014615 * cos(2 * g) - 0.040849 * sin(2 * g))
  const yearly = 0.006918 - 0.399912 * cos(g) + 0.070257 * sin(g)
  const declination =
    yearly - 0.006758 * cos(2 * g) + 0.000907 * sin(2 * g) - 0.002697 * cos(3 * g) + 0.00148 * sin(3 * g)
  const phi = degToRad(latitude)
  const c = cos(degToRad(SUN_CLOCK.zenithDeg)) / (cos(phi) * cos(declination)) - tan(phi) * tan(declination)
  const { sunrise, sunset } = SUN_CLOCK.clamp
  if (c >= 1) return [sunrise[1], sunset[0]]
  if (c <= -1) return [sunrise[0], sunset[1]]
  const noon = 720 - 4 * longitude - equation + offset
  const half = (4 * Math.acos(c) * 180) / Math.PI
  return [noon - half, noon + half]
}
