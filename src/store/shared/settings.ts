// Settings that belong to no single planner: pen sets, timetable markers and the like. They live in a file of their own; every
// window keeps a copy and hears of changes.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { SharedReadResult } from '../../bridge/contract.ts'
import { getBridge } from '../../bridge/current.ts'
import { deepJson, isTooDeep } from '../../core/base/deep-json.ts'
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { messageOf } from '../../core/base/errors.ts'
import { sameJson } from '../../core/base/same.ts'
import { translate } from '../../core/texts/translate.ts'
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

interface SharedState {
  readonly settings: SharedSettings
  readonly loaded: boolean
  /** The file is damaged. The settings are what was read last, and nothing is written. */
  readonly unreadable: boolean
  /** Why the last change of a person was not kept. */
  readonly refusal: string | null
}

export const sharedSettingsStore = createStore<SharedState>()(() => ({
  settings: {},
  loaded: false,
  unreadable: false,
  refusal: null,
}))

export function useSharedSettings<T>(selector: (settings: SharedSettings) => T): T {
  return useStore(sharedSettingsStore, (state) => selector(state.settings))
}

/** The settings, empty when there are none yet; null when they cannot be read. */
export async function readSharedFrom(storage: SettingsStorage | null | undefined): Promise<SharedSettings | null> {
  const read = await readRevision(storage)
  return read === 'unreadable' ? null : (read?.settings ?? null)
}

interface Revision {
  readonly settings: SharedSettings
  /** Entries that nothing could compare or send on: no reader sees them, and they stay in the file. */
  readonly skipped: SharedSettings
  readonly revision: string
}

/** Null where there is no such file to read. */
async function readRevision(storage: SettingsStorage | null | undefined): Promise<Revision | 'unreadable' | null> {
  try {
    const file = await storage?.readShared?.()
    if (!file) return null
    if (file.status === 'unreadable') return 'unreadable'
    const stored: unknown = file.status === 'missing' ? {} : JSON.parse(file.text)
    if (!isRecord(stored)) return 'unreadable'
    const those = (deep: boolean) =>
      Object.fromEntries(Object.entries(stored).filter(([, value]) => isTooDeep(value) === deep))
    return { settings: those(false), skipped: those(true), revision: file.revision }
  } catch {
    return 'unreadable'
  }
}

const queues = new WeakMap<SettingsStorage, Promise<unknown>>()
/** Losing to another window does not count: each time that one has come a step nearer to its end. */
const mostRefusalsOfOneRevision = 10

/** Updates the file; those of one storage run one after the other. Null when it could not be read or written. */
export async function updateSharedIn(...update: Parameters<typeof tryUpdate>): Promise<SharedSettings | null> {
  const { settings = null, refusal } = await tryUpdate(...update)
  if (!settings) console.warn(`[shared settings] not written: ${refusal}`)
  return settings
}

/** The settings as they are now, or why they were not written, for the person who changed them. */
interface Outcome {
  readonly settings?: SharedSettings
  readonly refusal?: string
}

function tryUpdate(
  storage: SettingsStorage,
  update: (settings: SharedSettings) => unknown,
  options: SharedUpdateOptions = {},
): Promise<Outcome> {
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
): Promise<Outcome> {
  const refused = (message: string): Outcome => ({ refusal: translate('저장하지 못했어요: {message}', { message }) })
  let tried: string | null = null
  let refusals = 0
  while (storage.writeShared) {
    const current = await readRevision(storage)
    if (current === 'unreadable') return refused(translate('세트와 표시를 모아 둔 파일이 상했어요'))
    refusals = current?.revision === tried ? refusals + 1 : 0
    if (!current || refusals === mostRefusalsOfOneRevision) break
    tried = current.revision
    const next = update(current.settings)
    if (!isRecord(next)) return current
    const changed = !sameJson(next, current.settings)
    try {
      // Another window was faster: what it wrote is read, and the update made again on top of it.
      if (changed && (await storage.writeShared(deepJson({ ...current.skipped, ...next }), tried)) === null) continue
    } catch (error) {
      return refused(messageOf(error))
    }
    if (publish) publishShared(next, changed, local)
    return { settings: next }
  }
  return { refusal: translate('저장하지 못했어요') }
}

/** As the file had them last; a window may show a change that is still on its way there. */
let kept = sharedSettingsStore.getState().settings

/** Takes the settings over here, and tells the other windows to read them. */
export function publishShared(settings: SharedSettings, announce = true, local = false): void {
  sharedSettingsStore.setState({ settings: (kept = settings), loaded: true, unreadable: false })
  if (announce) busPost(SHARED_SETTINGS_MSG, { local })
}

let loading: Promise<void> | null = null

export function loadSharedSettings(force = false): Promise<void> {
  if (!loading || force) loading = load()
  return loading
}

async function load(): Promise<void> {
  const read = await readRevision(getBridge().storage)
  const unreadable = read === 'unreadable'
  if (read && !unreadable) kept = read.settings
  sharedSettingsStore.setState({ settings: kept, loaded: true, unreadable })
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

/** An edit of a person here. Answers why it was not kept; null when it was. */
export async function changeSharedSettings(update: (settings: SharedSettings) => unknown): Promise<string | null> {
  const { refusal = null } = await tryUpdate(getBridge().storage, update, { local: true })
  if (refusal === null) hook?.()
  return refusal
}

/** The same for an edit that shows at once. When it can't be written, the window shows what the file says again. */
export async function applySharedSettingsChange(update: (settings: SharedSettings) => SharedSettings): Promise<void> {
  const { settings, loaded } = sharedSettingsStore.getState()
  if (loaded) sharedSettingsStore.setState({ settings: update(settings), refusal: null })
  const refusal = await changeSharedSettings(update)
  if (refusal === null) return
  await loadSharedSettings(true)
  sharedSettingsStore.setState({ refusal })
}

/** For as long as the window lives; ends when they were read. */
export function followSharedSettings(): Promise<void> {
  listenSharedSettings()
  return loadSharedSettings()
}
