// The flags of the first run and of the touch tour as this window holds them. The phone app keeps them in its settings file, a
// browser in its local storage.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { PlainRecord } from '../../core/base/json.ts'
import {
  type DeviceFlags,
  GUIDE_TOUR_FLAG_KEYS,
  GUIDE_TOUR_VERSION,
  readGuideTourFlags,
  writeGuideTourFlags,
} from '../../core/tours/touch/flags.ts'
import { todayKey } from '../nav/moves.ts'
import { mergeLocalRecord, readLocalRecord } from './local-record.ts'

const LOCAL_KEY = 'quillmoor:deviceFlags'

interface DeviceFlagsState extends DeviceFlags {
  readonly loaded: boolean
  /** What a launch decides about them has been decided. */
  readonly settled: boolean
}

export const deviceFlagsStore = createStore<DeviceFlagsState>(() => ({
  ...readGuideTourFlags({}, todayKey()),
  loaded: false,
  settled: false,
}))

export const useDeviceFlags = <T>(selector: (flags: DeviceFlagsState) => T): T => useStore(deviceFlagsStore, selector)

let loading: Promise<void> | null = null
let writesHeld = false

export function loadDeviceFlags(): Promise<void> {
  loading ??= storedKeys().then((keys) =>
    deviceFlagsStore.setState({ ...readGuideTourFlags(keys, todayKey()), loaded: true }),
  )
  return loading
}

async function storedKeys(): Promise<PlainRecord> {
  const { snap, deviceFlags } = getBridge()
  if (snap.active)
    return writeGuideTourFlags({ onboardingDone: true, status: 'done', version: GUIDE_TOUR_VERSION, weeklyHint: true })
  if (!deviceFlags) return readLocalRecord(LOCAL_KEY)
  return deviceFlags.read(Object.values(GUIDE_TOUR_FLAG_KEYS)).catch(() => ({}))
}

/** Holds at once. The answer says when it is stored too, and never fails. */
export async function setDeviceFlags(patch: Partial<DeviceFlags>): Promise<void> {
  deviceFlagsStore.setState(patch)
  const { snap, deviceFlags } = getBridge()
  if (writesHeld || snap.active) return
  const keys = writeGuideTourFlags(patch)
  if (!deviceFlags) return mergeLocalRecord(LOCAL_KEY, keys)
  await deviceFlags.write(keys).catch((error: unknown) => console.warn('[tour] flags were not stored', error))
}

/** For a run that is being tried out: changes stay in memory. */
export function holdDeviceFlagWrites(on: boolean): void {
  writesHeld = on
}
