// What this device knows of the plans that it linked. It is never synchronised.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { isRecord, jsonOrNull } from '../../core/base/json.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { isPlanCode, partnerLinkOf } from '../../core/partner/link.ts'
import { addresses } from '../../core/program/addresses.ts'
import type { HasExt } from '../../core/records/ext-bag.ts'
import type { Task } from '../../core/records/types.ts'
import { partnerTaskPolicy, type PartnerTaskPolicy } from '../../core/tasks/partner-locks.ts'
import { storedText, storeText } from '../device/device-choice.ts'
import { useSharedSettings } from '../shared/settings.ts'
import { notePlanLinks, planLinks } from './plan-links.ts'

const DEVICE_KEY = 'quillmoor:partnerPlan.device'
const MOST_SEEN = 200

/** All by the plan's code. */
export interface PartnerDeviceRecord {
  seen: string[]
  /** Where its events go on. */
  cur: Record<string, string>
  /** These two of links that an earlier version made: those that ended, and the id that the partner was given. */
  end: Record<string, true>
  readonly pid: Readonly<Record<string, string>>
  /** The plan that it went into. */
  into: Record<string, string>
}

export function readDevice(): PartnerDeviceRecord {
  const parsed = jsonOrNull(storedText(DEVICE_KEY))
  const stored = isRecord(parsed) ? parsed : {}
  const table = <Value>(given: unknown, fits: (value: unknown) => value is Value) =>
    Object.fromEntries(Object.entries(isRecord(given) ? given : {}).filter(([, value]) => fits(value))) as Record<
      string,
      Value
    >
  return {
    seen: Array.isArray(stored.seen) ? stored.seen.filter(isPlanCode).slice(-MOST_SEEN) : [],
    cur: table(stored.cur, (cursor) => typeof cursor === 'string'),
    end: table(stored.end, (ended) => ended === true),
    pid: table(stored.pid, isPlanCode),
    into: table(stored.into, isPlanCode),
  }
}

export function writeDevice(change: (device: PartnerDeviceRecord) => unknown): void {
  const device = readDevice()
  change(device)
  storeText(DEVICE_KEY, JSON.stringify(device))
  linkStateStore.setState({ end: device.end })
}

/** Without a planner of theirs they would never be noted. */
export const hasOlderLinks = (): boolean => Object.keys(readDevice().pid).length > 0

interface LinkState {
  readonly end: PartnerDeviceRecord['end']
  /** There is a server to ask. */
  readonly reachable: boolean
}

export const linkStateStore = createStore<LinkState>(() => ({
  end: readDevice().end,
  reachable: addresses.partnerApi !== null,
}))

export function hasPlanEnded(code: string): boolean {
  const note = planLinks().get(code)
  return note ? note.end !== undefined : linkStateStore.getState().end[code] === true
}

export async function noteEnded(code: string): Promise<void> {
  const note = planLinks().get(code)
  if (note) await notePlanLinks({ ...note, end: toIsoSeconds(new Date()) })
  else writeDevice(({ end }) => (end[code] = true))
}

/** Whether the person's study still comes in from there. */
export const isPlanLive = (code: string): boolean => linkStateStore.getState().reachable && !hasPlanEnded(code)

export function usePlanLive(code: string | undefined): boolean {
  const isLive = () => code !== undefined && isPlanLive(code)
  useSharedSettings(isLive)
  return useStore(linkStateStore, isLive)
}

/** Once its plan has ended, a task is the person's own. */
export function policyOfTask(data: HasExt, { id, mark }: Pick<Task, 'id' | 'mark'>): PartnerTaskPolicy {
  const code = partnerLinkOf(data)?.c
  return partnerTaskPolicy(data, id, mark, code !== undefined && isPlanLive(code))
}
