// The eight components that the app's Android shell has to provide. Every call takes one record and answers one. A call that the
// installed shell lacks fails with the code "UNIMPLEMENTED"; only `info` and the file calls are needed for the planner to work.
//
// Beside them the shell must
// - register the standard services of `plugins.ts`, and follow `capacitor.config.json`;
// - switch off the cookies of its HTTP client, which else keeps what sites set while their previews are fetched;
// - hand over links of the scheme "quillmoor", and those to /add/ and /plan/ on the product's site;
// - have a drawable "ic_stat_reminder".
import type { PluginListenerHandle } from '@capacitor/core'
import type { CalendarAccess, DeviceCalendar } from '../../bridge/members/calendar.ts'
import type { KeyboardChange, SystemAppearance } from '../../bridge/members/device.ts'
import type { LanguageChoice, LockStatus } from '../../bridge/records.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { DeviceEvent, DeviceOp } from '../../core/calendar-link/events.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import type { WidgetBookIndex } from '../../core/widgets/book-index.ts'
import type { WidgetConfig } from '../../core/widgets/configs.ts'
import type { WidgetInboxItem } from '../../core/widgets/inbox.ts'
import type { WidgetPadMeta, WidgetPageMeta } from '../../core/widgets/pictures.ts'
import type { Edges } from '../../ui/state/device.ts'

interface Sends<Events> {
  addListener<Name extends keyof Events>(
    event: Name,
    listener: (record: Events[Name]) => void,
  ): Promise<PluginListenerHandle>
}

export interface NativeInfo {
  readonly debug: boolean
  readonly appId: string
  /** The app's private folder. */
  readonly filesDir: string
  readonly versionName?: string
  readonly versionCode: number
  readonly sdkInt: number
  readonly release: string
  readonly abi: string
  readonly locale: string
  readonly model?: string
  readonly manufacturer?: string
  readonly country?: string
  readonly usageQa?: boolean
  /** A receiver of usage reports on the developer's computer. */
  readonly usageUrl?: string
  readonly testLab?: boolean
  readonly emulator?: boolean
  /** The build may report at all. */
  readonly telemetryBuild?: boolean
  /** Query values for trial runs of a debug build. */
  readonly qa?: string
}

type Path = { path: string }
type Move = { from: string; to: string }

/** Paths are relative to the app's folder. A failure carries the system's code, such as "ENOSPC". */
export interface NativeFiles {
  /** Bytes that are no UTF-8 are the error "EILSEQ". */
  readText(file: Path): Promise<{ status: string; text?: string; code?: string; error?: string }>
  /** Whole or not at all, and on the disk when it answers. */
  writeAtomic(file: Path & { text: string }): Promise<void>
  /** Optional. Makes the file when it is missing; with `flush` all of it is on the disk when it answers. */
  appendText(file: Path & { text: string; flush: boolean }): Promise<void>
  copyNoReplace(move: Move): Promise<{ copied: boolean }>
  sameBytes(files: { a: string; b: string }): Promise<{ same: boolean }>
  list(folder: Path): Promise<{ names: string[] }>
  stat(file: Path): Promise<{ exists: boolean; dir?: boolean; size?: number; mtime?: number }>
  mkdirs(folder: Path): Promise<void>
  /** Takes the place of a file that is there, in one step. */
  rename(move: Move): Promise<void>
  copyFile(move: Move): Promise<void>
  /** What is not there is no error. */
  remove(file: Path & { recursive: boolean }): Promise<void>
}

export interface QuillmoorNative extends NativeFiles {
  info(): Promise<NativeInfo>
  openExternal(link: { url: string }): Promise<void>
  openNewsLink(link: { url: string }): Promise<void>
  openNotificationSettings(): Promise<void>
  clipboardRead(): Promise<{ ok: boolean; text?: string }>
  clipboardWrite(copy: { text: string }): Promise<{ ok: boolean }>
  clipboardHasText(): Promise<{ has: boolean }>
  /** Outside the app's folder, where the share sheet may hand it to other apps. */
  writeShareFile(file: { name: string; text?: string; base64?: string }): Promise<{ name: string; uri: string }>
  /** Follows no redirect. `body` is Base64, and comes with the status 200 only. */
  fetchNews(asked: { url: string; etag?: string; lastModified?: string }): Promise<{
    status: number
    body?: string
    etag?: string
    lastModified?: string
  }>
  readNewsCache(): Promise<{ text?: string }>
  writeNewsCache(cache: { text: string }): Promise<void>
  setLanguage(choice: { lang: LanguageChoice }): Promise<void>
  accessibility(): Promise<{ screenReader: boolean }>
  /** Why the app ended lately; "anr" is a hang, "oom" a lack of memory. */
  usageExits(how: { watch: boolean }): Promise<{ exits: string[] }>
  powerSave(): Promise<{ on: boolean }>
}

export interface QuillmoorChrome extends Sends<{
  safeArea: Partial<Edges>
  appearanceChange: SystemAppearance
  ime: KeyboardChange
}> {
  safeArea(): Promise<Partial<Edges>>
  appearance(): Promise<SystemAppearance>
  setAppearance(choice: { mode: 'system' | 'light' | 'dark' }): Promise<void>
  /** Starts the event "ime"; fails where the shell cannot send it. */
  followKeyboard(): Promise<void>
  orientation(page: { kind: PageKind }): Promise<void>
  repaint(): Promise<void>
  relayout(): Promise<void>
  gestureExclusion(zones: { rects: readonly Rect[] }): Promise<void>
  statusBar(bar: { shown: boolean }): Promise<void>
}

export type HapticKind = 'heavy' | 'strong' | 'tap' | 'tick' | 'success' | 'bump'

export interface QuillmoorHaptics {
  perform(haptic: { kind: HapticKind }): Promise<void>
}

export interface QuillmoorCalendar extends Sends<{ changed: unknown }> {
  status(): Promise<{ access: CalendarAccess }>
  request(): Promise<{ access: CalendarAccess }>
  openSettings(): Promise<void>
  calendars(): Promise<{ calendars: readonly DeviceCalendar[] }>
  /** Fails for a calendar that cannot be read. */
  events(span: { calendar: string; from: DayKey; to: DayKey }): Promise<{ events: readonly DeviceEvent[] }>
  apply(work: { calendar: string; ops: readonly DeviceOp[] }): Promise<{ failed: readonly string[] }>
  /** Starts the event "changed". */
  watch(): Promise<void>
}

/** The shell times the lock and draws its cover. */
export interface QuillmoorLock extends Sends<{ change: LockStatus }> {
  status(): Promise<LockStatus>
  enable(): Promise<{ value: 'on' | 'canceled' | 'needDeviceLock' | 'error' }>
  disable(): Promise<{ value: 'off' | 'canceled' | 'error' }>
  confirmSensitive(what: { kind: 'link' | 'recovery' }): Promise<{ value: boolean }>
  unlock(): Promise<void>
  setWidgets(whileLocked: { show: boolean }): Promise<void>
  openDeviceSettings(): Promise<void>
  ackNotice(): Promise<void>
  setCoverColor(cover: { color: string }): Promise<void>
}

export interface QuillmoorSync {
  /** They lie in the device's protected storage, never in the app's folder. */
  readCredentials(): Promise<{ status: string; text?: string; error?: string }>
  writeCredentials(secret: { text: string }): Promise<void>
  clearCredentials(): Promise<void>
  deviceName(): Promise<{ name?: string; model?: string; manufacturer?: string }>
  copySecret(secret: { text: string; clearAfterMs: number }): Promise<{ copied: boolean }>
  /** Keeps the screen out of screenshots and recordings. */
  secureScreen(wish: { on: boolean }): Promise<void>
  shareText(words: { text: string; title: string }): Promise<{ shared: boolean }>
  printHtml(job: { html: string; jobName: string }): Promise<{ printed: boolean }>
  pickSaveLocation(file: { name: string; mime: string }): Promise<{ canceled?: boolean; token?: string; name?: string }>
  writeDocument(file: { token: string; text: string }): Promise<{ name?: string }>
}

export interface QuillmoorPrint {
  /** Prints the web view as it is, and answers when the dialog has closed: "cancelled", "failed", or another word for success. */
  print(job: { jobName: string; landscape: boolean }): Promise<{ state?: string }>
}

/** Pictures are PNGs as Base64. */
export interface QuillmoorWidgets {
  configs(): Promise<{ configs: readonly Partial<WidgetConfig>[] }>
  /** The ticks made on widgets, oldest first; each is handed over once. */
  takeInbox(of: { book: string }): Promise<{ items: readonly WidgetInboxItem[] }>
  putBook(facts: { book: string; index: WidgetBookIndex }): Promise<void>
  putPage(picture: { key: string; png: string; meta: WidgetPageMeta }): Promise<void>
  putPad(picture: { key: string; png: string; meta: WidgetPadMeta }): Promise<void>
  refresh(): Promise<void>
  setHandFont(hand: { font: string }): Promise<void>
  /** The planner of the widget on which a new pad was asked for. */
  takeQuickPad(): Promise<{ book?: string }>
  usageTaps(): Promise<{ taps: string[] }>
  usageFacts(): Promise<Record<string, unknown>>
}
