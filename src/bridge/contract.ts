// The contract between the host and the views: the type of the one object through which a view reaches the host, and a
// row for each of its members that says who may use it and with what.
import {
  backupName,
  between,
  type Check,
  finite,
  flag,
  list,
  matching,
  nullOr,
  oneOf,
  optional,
  pictureId,
  record,
  recordUpTo,
  text,
  uuid,
  wholeBetween,
} from './checks.ts'
import type * as r from './records.ts'
import type { ViewName } from './records.ts'

export * from './records.ts'

/** Ends a subscription. */
export type Unsubscribe = () => void
type Listen<T extends unknown[]> = (listener: (...args: T) => void) => Unsubscribe

/**
 * What a view can ask of the host. Members that a host or a view does not have are absent, and callers test for those
 * marked optional.
 */
export interface Bridge {
  readonly kind: 'desktop' | 'browser' | 'phone'
  readonly platform: string
  readonly version: string
  readonly qaBuild: boolean
  readonly storage: {
    readLibrary(): Promise<r.ReadResult>
    readBook(id: string): Promise<r.ReadResult>
    /** Ids of the planner files found, in upper case. */
    listBooks(): Promise<string[]>
    /** Fails with a message when the file was not written. */
    writeLibrary(text: string): Promise<void>
    writeBook(id: string, text: string | r.TextInPieces): Promise<void>
    /** Moves the file to the deleted planners of the backups. */
    deleteBook(id: string): Promise<void>
    readShared(): Promise<r.SharedReadResult>
    /** The new revision, or null when the file has changed since the given one: read and apply again. */
    writeShared(text: string, revision: string): Promise<string | null>
    dataDir(): Promise<string>
    revealDataDir(): Promise<void>
    /** Makes today's backup when there is none yet; the path of its folder, or null without data. */
    backupNow(): Promise<string | null>
    /** Makes a further backup named by date and time. */
    snapshotNow(): Promise<string | null>
  }
  readonly undoJournal?: {
    read(id: string): Promise<string | null>
    write(id: string, text: string): Promise<void>
    remove(id: string): Promise<void>
  }
  readonly language: {
    get(): Promise<r.LanguageState>
    /** Shows after the next start. */
    set(choice: r.LanguageChoice): Promise<void>
    restart(): Promise<void>
  }
  /** The view's own window; what is optional belongs to the planner window. */
  readonly window: {
    minimize(): void
    close?(): void
    /** The planner could not save: its window stays open although it was asked to close. */
    stay?(): void
    /** The planner is still being saved: its window is given more time to close. */
    saving?(): void
    isMaximized(): Promise<boolean>
    onMaximizedChange: Listen<[fitted: boolean]>
    toggleMaximize(): void
    /** Ends when the window has the shape of that page. */
    setKind(kind: r.SharedViewState['kind']): Promise<void>
    reportViewport?(width: number, height: number): void
    togglePin?(): void
    toggleFold?(): void
    setFoldHeight?(height: number): void
    setSpreadShape?(shape: r.SpreadShape | null): Promise<boolean>
    setSpreadSolo?(side: r.SpreadSide | null): Promise<boolean>
  }
  readonly palette: {
    /**
     * Whether the palette has a window beside that of the planner: one that the desktop shines through round its card, or
     * one that is cut to it. Without, the planner's view draws it beside the page.
     */
    readonly window: 'clear' | 'cut' | 'none'
    show(): void
    hide(): void
    setSize(width: number, height: number, options?: { edge?: r.Edge; shrunk?: boolean }): void
    setFocusable(on: boolean): void
  }
  readonly rings?: { onLayout: Listen<[layout: r.RingsLayout]> }
  readonly tutorial?: {
    flags(): Promise<r.TutorialFlags>
    setFlags(flags: Partial<Pick<r.TutorialFlags, 'onboardingDone' | 'tourDone' | 'returnBook'>>): void
    openOnboarding(): void
    finishOnboarding(how: { open?: boolean }): Promise<boolean>
    handOver(): Promise<boolean>
    wizardSize(on: boolean): void
    onCloseRequest: Listen<[why?: { partner: true }]>
  }
  readonly compose?: {
    open(request: r.ComposeRequest): void
    /** While on, closing the window asks the page first. */
    guard(on: boolean): void
    close(): void
    onCloseRequest: Listen<[]>
  }
  readonly shared: {
    get(): Promise<r.SharedViewState>
    set(patch: Partial<r.SharedViewState>): void
    onChange: Listen<[state: r.SharedViewState]>
  }
  readonly bus: {
    /** To every other window. */
    post(message: r.BusMessage): void
    /** To the settings window alone. */
    postPrivate?(message: r.BusMessage): void
    on: Listen<[message: r.BusMessage]>
  }
  readonly updates: {
    check(): Promise<void>
    install(): Promise<void>
    onStatus: Listen<[status: r.UpdateStatus]>
  }
  /** `active` is true in the snapshot and print views: pages are still pictures there. */
  readonly snap: { readonly active: boolean; ready(): void }
  readonly shell: {
    saveTextFile(name: string, text: string, options?: r.SaveTextOptions): Promise<r.SavedFile>
    openTextFile(): Promise<r.OpenedFile>
    pickImageFiles?(multiple: boolean): Promise<r.PickedImage[]>
    /** The id of the chosen row; the point counts from the window's corner, without one the pointer is taken. */
    popupMenu(items: readonly r.PopupMenuItem[], point?: r.Point): Promise<string | null>
    /** Keeps the window out of pictures of the screen. */
    protectScreen?(on: boolean): void
    openSettings(pane?: string): void
    closeSettings?(): void
    guardSettingsClose?(on: boolean): void
    focusMain(): void
    bookFileInfo(id: string): Promise<r.BookFileInfo | null>
    listBackups(): Promise<r.BackupEntry[]>
    readBackupBook(day: string, id: string): Promise<string | null>
    revealPath(path: string): void
    appInfo(): Promise<r.AppInfo>
    /** Opens a link of the program itself; links of the user go through `links.open`. */
    openExternal(address: string): void
    copySecret(text: string, clearAfterMs?: number): Promise<boolean>
  }
  readonly sync?: {
    /** Address of the sync server given from outside; empty when unset. */
    readonly envUrl: string
    /** Why this bridge cannot synchronise, as a sentence; absent where it can. */
    readonly unavailable?: string
    getCredentials(): Promise<r.SyncCredentialsRead>
    setCredentials(credentials: r.SyncCredentials | null): Promise<void>
    deviceInfo(): Promise<{ hostname: string; username: string }>
    readSettings(): Promise<string | null>
    writeSettings(text: string): Promise<void>
    onPower?: Listen<[what: 'sleep' | 'wake']>
  }
  readonly addLinks?: { on: Listen<[link: string]> }
  readonly clipboard?: {
    readText(): Promise<string | null>
    writeText(text: string): Promise<boolean>
    hasText(): Promise<boolean>
  }
  readonly links?: {
    preview(address: string): Promise<r.LinkPreview | null>
    /** A cached picture as a data address. */
    image(id: string): Promise<string | null>
    open(address: string): void
  }
  /** Absent where the system has no sign-in. */
  readonly lock?: {
    /** The state at the start of the view. */
    initial(): r.LockStatus
    onChange: Listen<[status: r.LockStatus]>
    enable(): Promise<'on' | 'error' | 'needDeviceLock' | 'canceled'>
    disable(): Promise<'off' | 'canceled'>
    setMinutes(minutes: number): Promise<void>
    setWidgets(on: boolean): Promise<void>
    lockNow(): void
    openDeviceSettings(): void
    unlock(): void
    confirmSensitive(what: 'recovery' | 'link'): Promise<boolean>
    ackNotice(): void
    setCoverColor?(color: string): void
    /** The planner window has drawn the cover of this generation. */
    covered?(generation: number): void
  }
  /** Absent where the system shows no notifications. */
  readonly reminders?: {
    readonly device: string
    permission(): Promise<r.ReminderPermission>
    request(): Promise<r.ReminderPermission>
    openSettings(which: 'notifications' | 'exactAlarm'): void
    /** Replaces the armed reminders of that planner. */
    schedule(book: string, records: readonly r.ReminderRecord[]): Promise<void>
    onOpen: Listen<[target: { book: string; day: string }]>
  }
  readonly paper?: {
    /** The alignment of the field being written, for its edit menu; null without one. */
    editAlign(align: r.TextAlign | null): void
    onAlign: Listen<[align: r.TextAlign]>
  }
}

type Service = {
  [S in keyof Bridge]-?: NonNullable<Bridge[S]> extends object ? S : never
}[keyof Bridge]

/** A member by its full name, such as "storage.readBook". */
export type MemberName =
  | Exclude<keyof Bridge, Service>
  | { [S in Service]: `${S}.${keyof NonNullable<Bridge[S]> & string}` }[Service]

export type MemberOf<M extends MemberName> = M extends `${infer S extends Service}.${infer F}`
  ? NonNullable<NonNullable<Bridge[S]>[F & keyof NonNullable<Bridge[S]>]>
  : M extends keyof Bridge
    ? Bridge[M]
    : never

/**
 * How a member travels: a `value` is known when the view starts (`initial` as well, read through a function); a `call` is
 * answered; a `send` is not; an `event` is pushed by the host, whose handler of that name runs whenever a view begins to
 * listen, so that it can send what waited; `view` members are answered by the view itself.
 */
export type Way = 'value' | 'initial' | 'call' | 'send' | 'event' | 'view'

export interface BridgeRule {
  readonly way: Way
  readonly callers: readonly ViewName[]
  /** A check for each argument; further arguments are dropped. */
  readonly args: readonly Check[]
  /** What a refused call answers. */
  readonly neutral: unknown
  /** A refused call fails instead, so that nobody takes it for done. */
  readonly fails?: true
  /** Refused while the app is locked. */
  readonly closedWhileLocked?: true
  /** The snapshot view may use it as well while the program only draws snapshots. */
  readonly snapshots?: true
}

const P: ViewName = 'main'
const T: ViewName = 'palette'
const R: ViewName = 'rings'
const S: ViewName = 'settings'
const C: ViewName = 'compose'
const F: ViewName = 'pdf'
const K: ViewName = 'print'
const O: ViewName = 'onboarding'
const D: ViewName = 'deskside'
const B: ViewName = 'deskboard'
const N: ViewName = 'snap'
const interactive = [P, T, S, C, F, O, D, B]
const all = [...interactive, R, K, N]

type Extra = Partial<Omit<BridgeRule, 'way' | 'callers' | 'args'>>

const value = (): BridgeRule => ({ way: 'value', callers: all, args: [], neutral: undefined })
const event = (...callers: ViewName[]): BridgeRule => ({ way: 'event', callers, args: [], neutral: undefined })
const send = (callers: readonly ViewName[], args: readonly Check[] = [], extra: Extra = {}): BridgeRule => ({
  way: 'send',
  callers,
  args,
  neutral: undefined,
  ...extra,
})
const call = (
  callers: readonly ViewName[],
  args: readonly Check[],
  neutral: unknown,
  extra: Extra = {},
): BridgeRule => ({
  way: 'call',
  callers,
  args,
  neutral,
  ...extra,
})
/** A write: refusing it is a failure. */
const write = (callers: readonly ViewName[], ...args: readonly Check[]): BridgeRule =>
  call(callers, args, undefined, { fails: true })

const snapshots = { snapshots: true } as const
const closedWhileLocked = { closedWhileLocked: true } as const

const plannerText = text(128 * 1024 * 1024)
const busMessage = record({ type: text(200), rid: optional(text(200)) })
const credential = matching(/^[A-Za-z0-9_.~-]{8,512}$/)
const unreadable = { status: 'unreadable', error: 'refused', quarantined: null }
const canceled = { ok: false, canceled: true }

export const bridgeRules = {
  kind: value(),
  platform: value(),
  version: value(),
  qaBuild: value(),

  'storage.readLibrary': call([P, O], [], unreadable, snapshots),
  'storage.readBook': call([P, O], [uuid], unreadable, snapshots),
  'storage.listBooks': call([P, O], [], [], snapshots),
  'storage.writeLibrary': write([P, O], plannerText),
  'storage.writeBook': write([P, O], uuid, plannerText),
  'storage.deleteBook': write([P, O], uuid),
  'storage.readShared': call(all, [], { ...unreadable, revision: '' }),
  'storage.writeShared': write([P, S], plannerText, text(200)),
  'storage.dataDir': call([P, S], [], '', { fails: true, ...snapshots }),
  'storage.revealDataDir': call([P, S], [], undefined),
  'storage.backupNow': write([P, S]),
  'storage.snapshotNow': write([P]),

  'undoJournal.read': call([P], [text(200)], null, snapshots),
  'undoJournal.write': write([P], text(200), text(16 * 1024 * 1024)),
  'undoJournal.remove': write([P], text(200)),

  'language.get': call(all, [], { choice: 'system', shown: 'ko', system: [] }),
  'language.set': call([P, S, O], [oneOf('system', 'ko', 'en')], undefined),
  'language.restart': call([P, S, O], [], undefined),

  'window.minimize': send(all),
  'window.close': send(all),
  'window.stay': send([P]),
  'window.saving': send([P]),
  'window.isMaximized': call(all, [], false),
  'window.onMaximizedChange': event(...all),
  'window.toggleMaximize': send([P]),
  'window.setKind': call([P], [oneOf('daily', 'weekly', 'monthly')], undefined),
  'window.reportViewport': send([P], [between(1, 100_000), between(1, 100_000)]),
  'window.togglePin': send([P]),
  'window.toggleFold': send([P]),
  'window.setFoldHeight': send([P], [finite]),
  'window.setSpreadShape': call([P], [nullOr(record({ width: finite, height: finite }))], false),
  'window.setSpreadSolo': call([P], [oneOf(null, 'verso', 'recto')], false),

  'palette.window': value(),
  'palette.show': send([P, T]),
  'palette.hide': send([P, T]),
  'palette.setSize': send(
    [T],
    [
      between(20, 4000),
      between(20, 4000),
      optional(record({ edge: optional(oneOf('left', 'right', 'top', 'bottom')), shrunk: optional(flag) })),
    ],
  ),
  'palette.setFocusable': send([T], [flag]),
  'rings.onLayout': event(R),

  'tutorial.flags': call(all, [], { onboardingDone: true, tourDone: true, returnBook: null, onboardingOpen: false }),
  'tutorial.setFlags': send([P, S, O], [record({ onboardingDone: optional(flag), tourDone: optional(flag) })]),
  'tutorial.openOnboarding': send([P, S], [], closedWhileLocked),
  'tutorial.finishOnboarding': call([O], [optional(record({ open: optional(flag) }))], false),
  'tutorial.handOver': call([O], [], false),
  'tutorial.wizardSize': send([O], [flag]),
  'tutorial.onCloseRequest': event(O),

  'compose.open': send(
    [P],
    [record({ mode: oneOf('create', 'edit'), step: optional(wholeBetween(0, 7)), bookId: optional(uuid) })],
    closedWhileLocked,
  ),
  'compose.guard': send([C], [flag]),
  'compose.close': send([C]),
  'compose.onCloseRequest': event(C),

  'shared.get': call(all, [], null),
  'shared.set': send([P, T, S], [recordUpTo(1024 * 1024)]),
  'shared.onChange': event(...all),

  'bus.post': send(interactive, [busMessage]),
  'bus.postPrivate': send([P], [busMessage]),
  'bus.on': event(...all),

  'updates.check': call([P, S], [], undefined),
  'updates.install': call([P, S], [], undefined),
  'updates.onStatus': event(P, S),

  'snap.active': value(),
  'snap.ready': send([N]),

  'shell.saveTextFile': call(
    [P, S],
    [text(1000), plannerText, optional(record({ kind: optional(oneOf('text')), title: optional(text(1000)) }))],
    canceled,
    closedWhileLocked,
  ),
  'shell.openTextFile': call([P, S], [], canceled, closedWhileLocked),
  'shell.pickImageFiles': call([P, C, O], [optional(flag)], [], closedWhileLocked),
  'shell.popupMenu': call(
    interactive,
    [
      list(record({ id: optional(text(1000)), label: optional(text(1000)) }), 200),
      optional(record({ x: finite, y: finite })),
    ],
    null,
    closedWhileLocked,
  ),
  'shell.protectScreen': send(interactive, [flag]),
  'shell.openSettings': send([P, T, S, O], [optional(matching(/^[a-z][a-zA-Z-]{0,39}$/))], closedWhileLocked),
  'shell.closeSettings': send([P, S]),
  'shell.guardSettingsClose': send([S], [flag]),
  'shell.focusMain': send([P, T, S, O]),
  'shell.bookFileInfo': call([P, S], [uuid], null, snapshots),
  'shell.listBackups': call([P, S], [], [], snapshots),
  'shell.readBackupBook': call([P, S], [backupName, uuid], null, snapshots),
  'shell.revealPath': send([P, S], [text(4096)]),
  'shell.appInfo': call(all, [], null),
  'shell.openExternal': send(interactive, [text(4096)]),
  'shell.copySecret': call([P, S], [text(4096), optional(finite)], false),

  'sync.envUrl': value(),
  'sync.unavailable': value(),
  'sync.getCredentials': call([P], [], undefined, { fails: true }),
  'sync.setCredentials': write(
    [P],
    nullOr(record({ gid: credential, deviceId: credential, token: credential, key: credential })),
  ),
  'sync.deviceInfo': call([P], [], { hostname: '', username: '' }),
  'sync.readSettings': call([P], [], null),
  'sync.writeSettings': write([P], text(65_536)),
  'sync.onPower': event(P),

  'addLinks.on': event(P),

  'clipboard.readText': call([P], [], null),
  'clipboard.writeText': call([P], [plannerText], false),
  'clipboard.hasText': call([P], [], false),

  'links.preview': call([P], [text(4096)], null),
  'links.image': call([P, C, F, K, N], [pictureId], null),
  'links.open': send([P], [text(4096)]),

  'lock.initial': { way: 'initial', callers: all, args: [], neutral: undefined },
  'lock.onChange': event(...all),
  'lock.enable': call([P, S], [], 'error'),
  'lock.disable': call([P, S], [], 'canceled'),
  'lock.setMinutes': call([P, S], [oneOf(5, 10, 30, 60)], undefined, closedWhileLocked),
  'lock.setWidgets': call([P, S], [flag], undefined),
  'lock.lockNow': send([P, S]),
  'lock.openDeviceSettings': send([P, S]),
  'lock.unlock': send([P]),
  'lock.confirmSensitive': call([P], [oneOf('recovery', 'link')], false),
  'lock.ackNotice': send([P]),
  'lock.setCoverColor': send([P], [matching(/^#[0-9A-F]{6}$/)]),
  'lock.covered': send([P], [finite]),

  'reminders.device': value(),
  'reminders.permission': { way: 'view', callers: [P], args: [], neutral: undefined },
  'reminders.request': { way: 'view', callers: [P], args: [], neutral: undefined },
  'reminders.openSettings': send([P], [oneOf('notifications', 'exactAlarm')]),
  'reminders.schedule': call([P], [matching(/^[0-9a-f-]{1,40}$/i), Array.isArray], undefined),
  'reminders.onOpen': event(P),

  'paper.editAlign': send([P, C], [oneOf('l', 'c', 'r', null)]),
  'paper.onAlign': event(P, C),
} satisfies Record<MemberName, BridgeRule>

type AnyFunction = (...args: never[]) => unknown
type Answer<T> = T extends Promise<infer A> ? A | Promise<A> : T

/** What the host pushes to the listeners of an event. */
export type EventArgs<M extends MemberName> =
  MemberOf<M> extends (listener: (...args: infer Args) => void) => Unsubscribe ? Args : never

/** The host's side: a function for each member that it serves. The first argument tells which window asks. */
export type BridgeHandlers<Caller> = {
  [M in MemberName as MemberOf<M> extends AnyFunction ? M : never]?: MemberOf<M> extends (
    ...args: infer Args
  ) => infer Result
    ? Result extends Unsubscribe
      ? (caller: Caller) => void
      : (caller: Caller, ...args: Args) => Answer<Result>
    : never
}

export function mayCall(rule: BridgeRule, view: ViewName, snapshotMode: boolean): boolean {
  return rule.callers.includes(view) || (snapshotMode && view === 'snap' && rule.snapshots === true)
}

/** The arguments that a service gets, or null when one of them has the wrong form. */
export function fitArguments(rule: BridgeRule, args: readonly unknown[]): unknown[] | null {
  return rule.args.every((check, index) => check(args[index])) ? args.slice(0, rule.args.length) : null
}
