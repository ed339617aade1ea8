// The records that pass between the host and the views.
import type { LineAlign } from '../core/lettering/ruled-text.ts'
import type { BookEntry, Category, DayKey, PageKind } from '../core/records/types.ts'
import type { Language } from '../core/texts/translate.ts'
import type { ViewName } from './view-names.ts'

export type { ViewName }

/** A long text that is handed over bit by bit, and only what changed of it since the last time. */
export interface TextInPieces {
  readonly pieces: readonly string[]
}

export const wholeText = (text: string | TextInPieces): string =>
  typeof text === 'string' ? text : text.pieces.join('')

/** What reading a file of the data folder gives; a read never fails. */
export type ReadResult =
  | { readonly status: 'ok'; readonly text: string }
  | { readonly status: 'missing' }
  /** `quarantined` is the path of the byte copy beside the file, or null when none could be made. */
  | { readonly status: 'unreadable'; readonly error: string; readonly quarantined: string | null }

/** The shared settings with the revision that a later write has to name. */
export type SharedReadResult = ReadResult & { readonly revision: string }

export type LanguageChoice = 'system' | Language

export interface LanguageState {
  readonly choice: LanguageChoice
  /** The language of this run. */
  readonly shown: Language
  /** The system's preferred language tags, best first. */
  readonly system: readonly string[]
}

export type Edge = 'left' | 'right' | 'top' | 'bottom'
export type SpreadSide = 'verso' | 'recto'

/** One record for the whole program, held by the host and pushed whole to every window after each change. */
export interface SharedViewState {
  readonly kind: PageKind
  readonly tool: string
  /** The chosen highlighter pen. */
  readonly category: number
  /** The pen that was chosen automatically; null once the user has chosen one. */
  readonly penAuto: number | null
  readonly categories: readonly Category[]
  readonly concept: number
  readonly marker?: string
  /** The edge the palette docks to, and the one it really stands at. */
  readonly paletteEdge: Edge
  readonly paletteSide: Edge
  readonly paletteCollapsed: boolean
  readonly paletteAutoCollapse: boolean
  /** The binding rings are drawn on the paper itself. */
  readonly paperStrands: boolean
  readonly pinned?: boolean
  readonly folded?: boolean
  readonly galleryOpen?: boolean
  /** Two pages are shown; they are wanted; a view holds them back; the screen is too narrow. */
  readonly spread?: boolean
  readonly spreadOn?: boolean
  readonly spreadHold?: boolean
  readonly spreadNarrow?: boolean
  readonly spreadSolo?: { readonly side: SpreadSide } | null
  readonly spreadMemo?: boolean
  readonly spreadMemoCount?: number
  readonly padFit?: { readonly daily?: number; readonly weekly?: number }
  /** What forms hold that have not been taken yet, by their names. */
  readonly forms?: Readonly<Record<string, object>>
  /** Further keys by the name of their subject. */
  readonly ext: Readonly<Record<string, unknown>>
}

export const sharedDefaults: SharedViewState = {
  kind: 'daily',
  tool: 'pen',
  category: 0,
  penAuto: 0,
  categories: [],
  concept: 0,
  paletteEdge: 'right',
  paletteSide: 'right',
  paletteCollapsed: false,
  paletteAutoCollapse: false,
  paperStrands: false,
  ext: {},
}

/** The host alone writes these keys; it drops them from what a view sets. */
export const hostSharedKeys = [
  'kind',
  'paletteSide',
  'paperStrands',
  'pinned',
  'folded',
  'spread',
  'spreadNarrow',
  'spreadSolo',
  'padFit',
] as const satisfies readonly (keyof SharedViewState)[]

export interface BusMessage {
  readonly type: string
  readonly payload?: unknown
  /** A command that waits for an answer carries the id of its request. */
  readonly rid?: string
  /** When the person gave the command, by the computer's clock. */
  readonly at?: number
  /** Who sent it; written by the host on delivery. */
  readonly from?: ViewName | 'host'
}

export interface RingsLayout {
  readonly kind: PageKind
  /** Pixels per design unit of the page. */
  readonly u: number
  /** Pixels from the window's outer edge to the page. */
  readonly outside: number
  readonly along?: number
  readonly visible: boolean
  /** Pixels at the outer side that lie off the work area. */
  readonly clip: number
}

export type { SpreadShape } from '../core/window/spread-region.ts'

export interface TutorialFlags {
  readonly onboardingDone: boolean
  readonly tourDone: boolean
  /** The planner to go back to after a tour. */
  readonly returnBook: string | null
  readonly onboardingOpen: boolean
}

export interface ComposeRequest {
  readonly mode: 'create' | 'edit'
  /** 0 to 7. */
  readonly step?: number
  /** Required when editing. */
  readonly bookId?: string
}

export type UpdateStatus =
  | { readonly state: 'idle' | 'checking' | 'none' }
  | { readonly state: 'available' | 'ready'; readonly version: string }
  | { readonly state: 'downloading'; readonly percent: number }
  | { readonly state: 'error'; readonly message: string }
  | { readonly state: 'disabled'; readonly reason: string }

export interface PopupMenuItem {
  readonly id?: string
  readonly label?: string
  readonly type?: 'normal' | 'checkbox' | 'separator'
  readonly checked?: boolean
  /** False greys the row out. */
  readonly enabled?: boolean
  readonly icon?: string
  readonly danger?: boolean
}

export type SavedFile =
  | { readonly ok: true; readonly path: string; readonly name: string }
  | { readonly ok: false; readonly canceled?: boolean; readonly error?: string }

export type OpenedFile =
  | { readonly ok: true; readonly text: string; readonly name: string }
  | { readonly ok: false; readonly canceled?: boolean; readonly error?: string }

/** "text" saves a plain text; without a kind it is a backup of planners. */
export interface SaveTextOptions {
  readonly kind?: 'text'
  readonly title?: string
}

export interface PickedImage {
  /** For `readPickedImage`; null when the file is too large to be read. */
  readonly id: number | null
  readonly name: string
  readonly mime: string
  readonly size: number
}

export interface BookFileInfo {
  readonly size: number
  readonly mtime: number
}

export interface BackupBook {
  readonly id: string
  readonly name: string
  readonly size: number
  /** The planner as the list in the backup has it. */
  readonly entry?: BookEntry
  /** When it was deleted, as the name of a timed backup; it is read from "deleted/" and this. */
  readonly deleted?: string
}

export interface BackupEntry {
  /** The folder's name: a date, a date and time, or "deleted" for the planners that were deleted. */
  readonly day: string
  readonly path: string
  readonly books: readonly BackupBook[]
}

export interface AppInfo {
  readonly version: string
  readonly build: string
  readonly packaged: boolean
  readonly platform: string
  readonly osRelease: string
  readonly arch: 'arm64' | 'x86_64'
  readonly lang: Language
  /** Versions of the host's runtime and of the engine that draws the views. */
  readonly runtime: string
  readonly engine: string
  /** A copied secret is kept out of the system's clipboard history. */
  readonly secretClipboard?: boolean
}

export interface SyncCredentials {
  readonly gid: string
  readonly deviceId: string
  readonly token: string
  readonly key: string
}

export interface SyncCredentialsRead {
  readonly credentials: SyncCredentials | null
  readonly problem: 'unreadable' | null
  /** The system's own encryption is in use. */
  readonly secure: boolean
}

export interface LinkPreview {
  readonly title?: string
  readonly site?: string
  /** Ids of cached pictures. */
  readonly image?: string
  readonly icon?: string
}

export type LockMinutes = 5 | 10 | 30 | 60

export interface LockStatus {
  readonly form: 'pc' | 'mobile'
  readonly enabled: boolean
  readonly locked: boolean
  readonly authenticating: boolean
  /** Rises each time the lock engages. */
  readonly generation: number
  readonly minutes: LockMinutes | null
  readonly widgets: boolean | null
  /** On a phone: no picture of the screen can be taken while the lock is on. */
  readonly screenshotsBlocked?: boolean
  readonly method: string
  readonly availability: 'available' | 'noDeviceLock' | 'unavailableNow' | 'unsupported' | 'moduleBroken'
  readonly remote: boolean
  readonly notice: 'turnedOff' | 'unavailableNow' | 'needDeviceLock' | null
  readonly coverNote: 'helloBusy' | 'helloForgot' | 'reinstall' | null
}

export interface ReminderPermission {
  readonly permission: 'authorized' | 'notDetermined' | 'denied' | 'unsupported'
  readonly exactAlarms: boolean
}

export interface ReminderRecord {
  readonly id: string
  /** Milliseconds since the epoch. */
  readonly at: number
  readonly title: string
  readonly body: string
  readonly book: string
  readonly day: DayKey
  readonly task: string
  /** Changes whenever the reminder has to be armed anew. */
  readonly sig: string
}

export type TextAlign = LineAlign
