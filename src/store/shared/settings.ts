// Settings that belong to no single planner: pen sets, timetable markers and the like. They live in a file of their own; every
// window keeps a copy and hears of changes.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { SharedReadResult } from '../../bridge/contract.ts'
import { getBridge } from '../../bridge/current.ts'
import { deepJson, isTooDeep } from '../../core/base/deep-json.ts'
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { sameJson } from '../../core/base/same.ts'
import { busListen, busPost } from './bus.ts'

export type SharedSettings = PlainRecord

/** Another window or the synchronisation changed the file. */
export const SHARED_SETTINGS_MSG = 'shared-settings:changed'

/** The storage behind the settings; a write fails when the file has another revision than the one named. */
export interface SettingsStorage {
  readShared?(): Promise<SharedReadResult>
  writeShared?(text: string, revision: string): Promise<string | null>
}

export interface SharedUpdateOptions {
  /** False leaves the copies of the windows alone. */
  readonly publish?: boolean
  /** Made by a person here, not by other devices. */
  readonly local?: boolean
}

export const sharedSettingsStore = createStore<{ settings: SharedSettings; loaded: boolean }>()(() => ({
  settings: {},
  loaded: false,
}))

export function useSharedSettings<T>(selector: (settings: SharedSettings) => T): T {
  return useStore(sharedSettingsStore, (state) => selector(state.settings))
}

/** The settings, empty when there are none yet; null when they cannot be read. */
export async function readSharedFrom(storage: SettingsStorage | null | undefined): Promise<SharedSettings | null> {
  return (await readRevision(storage))?.settings ?? null
}

interface Revision {
  readonly settings: SharedSettings
  /** Entries that nothing could compare or send on: no reader sees them, and they stay in the file. */
  readonly skipped: SharedSettings
  readonly revision: string
}

async function readRevision(storage: SettingsStorage | null | undefined): Promise<Revision | null> {
  try {
    const file = await storage?.readShared?.()
    if (!file || file.status === 'unreadable') return null
    const stored: unknown = file.status === 'missing' ? {} : JSON.parse(file.text)
    if (!isRecord(stored)) return null
    const those = (deep: boolean) =>
      Object.fromEntries(Object.entries(stored).filter(([, value]) => isTooDeep(value) === deep))
    return { settings: those(false), skipped: those(true), revision: file.revision }
  } catch {
    return null
  }
}

const queues = new WeakMap<SettingsStorage, Promise<unknown>>()
/** Losing to another window does not count: each time that one has come a step nearer to its end. */
const mostRefusalsOfOneRevision = 10

/** Updates the file; those of one storage run one after the other. Null when it could not be read or written. */
export function updateSharedIn(
  storage: SettingsStorage,
  update: (settings: SharedSettings) => unknown,
  options: SharedUpdateOptions = {},
): Promise<SharedSettings | null> {
  const result = (queues.get(storage) ?? Promise.resolve()).then(() => updateNow(storage, update, options))
  queues.set(
    storage,
    result.catch(() => {}),
  )
  return result
}

async function updateNow(
  storage: SettingsStorage,
  update: (settings: SharedSettings) => unknown,
  { publish = true, local = false }: SharedUpdateOptions,
): Promise<SharedSettings | null> {
  let tried: string | null = null
  let refusals = 0
  while (storage.writeShared) {
    const current = await readRevision(storage)
    refusals = current?.revision === tried ? refusals + 1 : 0
    if (!current || refusals === mostRefusalsOfOneRevision) return null
    tried = current.revision
    const next = update(current.settings)
    if (!isRecord(next)) return current.settings
    const changed = !sameJson(next, current.settings)
    // Another window was faster: what it wrote is read, and the update made again on top of it.
    if (changed && (await storage.writeShared(deepJson({ ...current.skipped, ...next }), tried)) === null) continue
    if (publish) publishShared(next, changed, local)
    return next
  }
  return null
}

/** Takes the settings over here, and tells the other windows to read them. */
export function publishShared(settings: SharedSettings, announce = true, local = false): void {
  sharedSettingsStore.setState({ settings, loaded: true })
  if (announce) busPost(SHARED_SETTINGS_MSG, { local })
}

let loading: Promise<void> | null = null

export function loadSharedSettings(force = false): Promise<void> {
  if (!loading || force) loading = load()
  return loading
}

async function load(): Promise<void> {
  const settings = await readSharedFrom(getBridge().storage)
  sharedSettingsStore.setState({ loaded: true, ...(settings && { settings }) })
}

let hook: (() => void) | null = null

/** Called when a person changed the settings, in this window or another. */
export function setSharedSettingsEngineHook(next: (() => void) | null): void {
  hook = next
}

let listening = false

export function listenSharedSettings(): void {
  if (listening) return
  listening = true
  busListen(({ type, payload }) => {
    if (type !== SHARED_SETTINGS_MSG) return
    void loadSharedSettings(true)
    if (isRecord(payload) && payload.local === true) hook?.()
  })
}

export async function updateSharedSettings(
  update: (settings: SharedSettings) => unknown,
): Promise<SharedSettings | null> {
  const settings = await updateSharedIn(getBridge().storage, update, { local: true })
  if (settings) hook?.()
  return settings
}

/** An edit that shows at once. When it can't be written, the window shows what the file says again. */
export async function applySharedSettingsChange(
  update: (settings: SharedSettings) => SharedSettings,
): Promise<SharedSettings | null> {
  const { settings, loaded } = sharedSettingsStore.getState()
  if (loaded) sharedSettingsStore.setState({ settings: update(settings) })
  const written = await updateSharedSettings(update)
  if (!written) await loadSharedSettings(true)
  return written
}

/** For as long as the window lives. */
export function followSharedSettings(): void {
  listenSharedSettings()
  void loadSharedSettings()
}
