// What this device knows of the plans that it linked. It is never synchronised.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { isRecord, jsonOrNull } from '../../core/base/json.ts'
import { isPlanCode } from '../../core/partner/link.ts'
import { addresses } from '../../core/program/addresses.ts'
import { storedText, storeText } from '../device/device-choice.ts'

const DEVICE_KEY = 'quillmoor:partnerPlan.device'
const MOST_SEEN = 200

/** All by the plan's code. */
export interface PartnerDeviceRecord {
  seen: string[]
  /** Where its events go on. */
  cur: Record<string, string>
  /** It was unlinked, is gone, or went into another. */
  end: Record<string, true>
  /** The id that its partner was given. */
  pid: Record<string, string>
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

interface LinkState {
  readonly end: PartnerDeviceRecord['end']
  /** There is a server to ask. */
  readonly reachable: boolean
}

export const linkStateStore = createStore<LinkState>(() => ({
  end: readDevice().end,
  reachable: addresses.partnerApi !== null,
}))

/** Whether the person's study still comes in from there. */
export const isPlanLive = (code: string, { end, reachable } = linkStateStore.getState()): boolean =>
  reachable && !end[code]

export const usePlanLive = (code: string | undefined): boolean =>
  useStore(linkStateStore, (state) => code !== undefined && isPlanLive(code, state))
