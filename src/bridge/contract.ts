// The contract between the host and the views: the one object through which a view reaches the host. Each of its services has a
// file in `members`, with its type and a row for each member that says who may use it and with what.
import { addLinksRules, type AddLinksService } from './members/add-links.ts'
import { busRules, type BusService } from './members/bus.ts'
import { calendarRules, type CalendarService } from './members/calendar.ts'
import { clipboardRules, type ClipboardService } from './members/clipboard.ts'
import { composeRules, type ComposeService } from './members/compose.ts'
import { deskPadsRules, type DeskPadsService } from './members/deskpads.ts'
import {
  accessibilityRules,
  type AccessibilityService,
  appRules,
  type AppService,
  deviceFlagsRules,
  type DeviceFlagsService,
  keyboardRules,
  type KeyboardService,
  networkRules,
  type NetworkService,
  systemRules,
  type SystemService,
} from './members/device.ts'
import { hapticsRules, type HapticsService } from './members/haptics.ts'
import { languageRules, type LanguageService } from './members/language.ts'
import { linksRules, type LinksService } from './members/links.ts'
import { lockRules, type LockService } from './members/lock.ts'
import { type NewsBridge, newsRules } from './members/news.ts'
import { paletteRules, type PaletteService } from './members/palette.ts'
import { paperRules, type PaperService } from './members/paper.ts'
import { partnerRules, type PartnerService } from './members/partner.ts'
import { printRules, type PrintService } from './members/print.ts'
import { qrRules, type QrService } from './members/qr.ts'
import { remindersRules, type RemindersService } from './members/reminders.ts'
import { ringsRules, type RingsService } from './members/rings.ts'
import { shareRules, type ShareService } from './members/share.ts'
import { sharedRules, type SharedService } from './members/shared.ts'
import { shellRules, type ShellService } from './members/shell.ts'
import { snapRules, type SnapService } from './members/snap.ts'
import { storageRules, type StorageService } from './members/storage.ts'
import { syncRules, type SyncService } from './members/sync.ts'
import { tutorialRules, type TutorialService } from './members/tutorial.ts'
import { undoJournalRules, type UndoJournalService } from './members/undo-journal.ts'
import { updatesRules, type UpdatesService } from './members/updates.ts'
import { windowRules, type WindowService } from './members/window.ts'
import type { ViewName } from './records.ts'
import {
  type AbsentRule,
  type BridgeRule,
  mayBeAbsent,
  type RulesOf,
  type Unsubscribe,
  value,
  whereOffered,
} from './rule.ts'

export * from './records.ts'
export type { BridgeRule, Unsubscribe } from './rule.ts'

/**
 * What a view can ask of the host. Members that a host or a view does not have are absent, and callers test for those
 * marked optional.
 */
export interface Bridge {
  readonly kind: 'desktop' | 'browser' | 'phone'
  readonly platform: string
  readonly version: string
  readonly qaBuild: boolean
  /** Query values that a debug build of the phone app was started with. */
  readonly qa?: string
  readonly storage: StorageService
  readonly undoJournal?: UndoJournalService
  readonly language: LanguageService
  /** The view's own window; what is optional belongs to the planner window. */
  readonly window: WindowService
  readonly palette: PaletteService
  readonly rings?: RingsService
  readonly tutorial?: TutorialService
  readonly compose?: ComposeService
  readonly shared: SharedService
  readonly bus: BusService
  readonly updates: UpdatesService
  /** `active` is true in the snapshot and print views: pages are still pictures there. */
  readonly snap: SnapService
  readonly shell: ShellService
  readonly sync?: SyncService
  readonly addLinks?: AddLinksService
  readonly clipboard?: ClipboardService
  readonly links?: LinksService
  /** Absent where the system has no sign-in. */
  readonly lock?: LockService
  /** Absent where the system shows no notifications. */
  readonly reminders?: RemindersService
  readonly paper?: PaperService
  /** Absent where windows cannot stand beside the planner's. */
  readonly deskpads?: DeskPadsService
  /** Absent in a plain browser. */
  readonly print?: PrintService
  /** Absent in a plain browser, like `partner`. */
  readonly news?: NewsBridge
  readonly partner?: PartnerService
  readonly haptics?: HapticsService
  readonly app?: AppService
  readonly keyboard?: KeyboardService
  readonly system?: SystemService
  readonly network?: NetworkService
  readonly accessibility?: AccessibilityService
  readonly deviceFlags?: DeviceFlagsService
  readonly qr?: QrService
  readonly share?: ShareService
  readonly calendar?: CalendarService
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

const serviceRules: {
  readonly [S in Service]: undefined extends Bridge[S]
    ? Record<keyof NonNullable<Bridge[S]>, AbsentRule>
    : RulesOf<Bridge[S]>
} = {
  storage: storageRules,
  undoJournal: whereOffered(undoJournalRules),
  language: languageRules,
  window: windowRules,
  palette: paletteRules,
  rings: whereOffered(ringsRules),
  tutorial: whereOffered(tutorialRules),
  compose: whereOffered(composeRules),
  shared: sharedRules,
  bus: busRules,
  updates: updatesRules,
  snap: snapRules,
  shell: shellRules,
  sync: whereOffered(syncRules),
  addLinks: whereOffered(addLinksRules),
  clipboard: whereOffered(clipboardRules),
  links: whereOffered(linksRules),
  lock: whereOffered(lockRules),
  reminders: whereOffered(remindersRules),
  paper: whereOffered(paperRules),
  deskpads: whereOffered(deskPadsRules),
  print: whereOffered(printRules),
  news: whereOffered(newsRules),
  partner: whereOffered(partnerRules),
  haptics: whereOffered(hapticsRules),
  app: whereOffered(appRules),
  keyboard: whereOffered(keyboardRules),
  system: whereOffered(systemRules),
  network: whereOffered(networkRules),
  accessibility: whereOffered(accessibilityRules),
  deviceFlags: whereOffered(deviceFlagsRules),
  qr: whereOffered(qrRules),
  share: whereOffered(shareRules),
  calendar: whereOffered(calendarRules),
}

const valueRules: Record<Exclude<keyof Bridge, Service>, BridgeRule> = {
  kind: value(),
  platform: value(),
  version: value(),
  qaBuild: value(),
  qa: mayBeAbsent(value()),
}

export const bridgeRules = Object.fromEntries([
  ...Object.entries(valueRules),
  ...Object.entries(serviceRules).flatMap(([service, rules]) =>
    Object.entries<BridgeRule>(rules).map(([member, rule]) => [`${service}.${member}`, rule]),
  ),
]) as Readonly<Record<MemberName, BridgeRule>>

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
