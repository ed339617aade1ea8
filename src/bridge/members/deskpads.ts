// Memo pads on the desktop: the column beside the planner, and the memo board.
import { isRecord } from '../../core/base/json.ts'
import type { Point, Rect } from '../../core/base/rect.ts'
import type { BoardModel } from '../../core/pads/desk/lists.ts'
import type { DeskPlacement } from '../../core/pads/desk/put-back.ts'
import type * as Desk from '../../core/pads/desk/records.ts'
import { PAD_SIZES } from '../../core/pads/geometry.ts'
import type { QuickMemoPatch, QuickMemoSettingsView } from '../../core/pads/shortcut/settings.ts'
import {
  between,
  type Check,
  day,
  finite,
  flag,
  list,
  maybe,
  nullOr,
  oneOf,
  optional,
  record,
  tagged,
  text,
  wholeBetween,
} from '../checks.ts'
import { call, closedWhileLocked, event, type Listen, send, value } from '../rule.ts'

export type ShortcutAnswer = { readonly ok: true } | { readonly ok: false; readonly why: 'invalid' | 'taken' }

export interface DeskPadsService {
  /** Whether the desktop shines through the two windows, or they are cut to what they draw. */
  readonly window: 'clear' | 'cut'
  readonly can: Readonly<Record<'shortcut' | 'tray' | 'login', boolean>>

  // The planner window
  publish(snapshot: Desk.PadSnapshot): void
  publishBoard(model: BoardModel): void
  answer(rid: string, ok: boolean): void
  placeNew(pad: Desk.NewPadAsk): Promise<Desk.NewPadPlace | null>
  /** Null when none is any more. */
  written(pad: Desk.WrittenFromPaper | null): void
  place(pads: Desk.SlotAsk): Promise<readonly DeskPlacement[]>
  carry(request: Desk.CarryRequest): Promise<Desk.CarryAnswer>
  onPaperCarry: Listen<[carry: Desk.PaperCarry | null]>
  /** The button was let go at this point where no window saw it; null when the carry is called off. */
  onCarryEnded: Listen<[at: Point | null]>
  /**
   * The planner was pressed: whoever was writing a pad beside it now means the paper. Or it has the keyboard by itself, such as when
   * another program goes: then that pad is meant.
   */
  cameBack(pressed: boolean): void
  /** Ends when both windows have handed over what was being written. */
  finishWriting(): Promise<void>
  askKeepAlive(): void

  // The settings, too
  /** Without a word it changes to the other state. */
  collapse(on?: boolean): void
  /** With a new pad that has no room beside the planner: it is the fresh sheet. `here` says that this window goes on writing it. */
  openBoard(pad?: string, here?: boolean): void
  settingsGet(): Promise<QuickMemoSettingsView | null>
  settingsSet(patch: QuickMemoPatch): Promise<QuickMemoSettingsView | null>
  onSettings: Listen<[settings: QuickMemoSettingsView]>
  shortcutTry(keys: string | null): Promise<ShortcutAnswer>
  shortcutPause(on: boolean): void

  /** The keyboard goes on to the next of paper, pads and palette. The column names the pad that has it. */
  focusCycle(back: boolean, pad?: string | null): void

  // The column
  act(act: Desk.SideAct): void
  hover(overPad: boolean): void
  outline(parts: readonly Rect[]): void
  onSide: Listen<[model: Desk.SideModel | null]>
  onEndWriting: Listen<[]>
  onWritten: Listen<[pad: Desk.WrittenFromPaper | null]>
  onFocusPad: Listen<[id: string | null]>
  onCarryOff: Listen<[]>

  // The board
  boardAct(act: Desk.BoardAct): void
  /** Null asks it to close. */
  onBoard: Listen<[push: Desk.BoardPush | null]>
}

const size = oneOf(...PAD_SIZES)
const point = record({ x: finite, y: finite })
const rect = record({ x: finite, y: finite, width: between(0, 100_000), height: between(0, 100_000) })
const weekStart = oneOf(1, 7)
const page = tagged('kind', {
  daily: { day },
  dailyBook: { days: list(day, 2) },
  weekly: { monday: day, weekStart },
  weeklyBook: { mondays: list(day, 2), weekStart },
  insert: { id: text, anchor: optional(text) },
  month: {},
  home: {},
  cover: {},
  other: {},
})

const snapshot = record({
  bookId: nullOr(text),
  ready: flag,
  hidden: flag,
  today: day,
  page,
  pads: list(record({ id: text, ns: text, item: record(), ink: optional(list(record({ st: text }))) })),
  hand: maybe(text),
  back: optional(list(text)),
  memo: maybe(record({ page, verso: rect, recto: rect })),
  pages: maybe(list(record({ rect, takes: oneOf('paper', 'cover', null), at: optional(text) }), 2)),
})

const boardPads = list(record({ id: text, ns: text, at: text, sz: size, text, hasInk: flag }))
const boardModel = record({
  book: oneOf('ready', 'unreadable', 'none'),
  bookId: nullOr(text),
  planner: text,
  today: day,
  todayHead: text,
  pinned: boardPads,
  day: boardPads,
})

const carriedPad = { id: text, sz: size, at: optional(text), grab: record({ fx: finite, fy: finite }) }
const carryStart = tagged('source', {
  paper: carriedPad,
  drawer: carriedPad,
  sticker: { id: optional(text), k: text, side: finite, r: optional(finite), accent: text },
})
const carryRequest: Check = (given): given is unknown =>
  isRecord(given) && (given.t === 'start' ? carryStart(given) : given.t === 'move' || given.t === 'end')

const id = text
const count = wholeBetween(0, Number.MAX_SAFE_INTEGER)
const sharedActs = {
  ready: {},
  text: { id, text, was: text, seq: count, since: count, done: flag },
  toTasks: { id },
  undo: { redo: flag },
}
const sideAct = tagged<Desk.SideAct['t']>('t', {
  ...sharedActs,
  tab: {},
  new: {},
  rest: {},
  down: { id },
  delete: { id },
  dragStart: { id, grab: point },
  dragMove: { id },
  dragEnd: { id, cancel: flag },
  editing: { id: nullOr(id) },
  menu: { id, at: point },
  tabMenu: { at: point },
  align: { id, al: oneOf('l', 'c', 'r') },
  nudge: { id, dx: finite, dy: finite },
})
const boardAct = tagged<Desk.BoardAct['t']>('t', {
  ...sharedActs,
  opened: {},
  closed: {},
  allPads: {},
  newText: { id, text },
  pin: { id },
  reveal: { id: nullOr(id) },
})

export const deskPadsRules = {
  window: value(),
  can: value(),
  publish: send(['main'], [snapshot]),
  publishBoard: send(['main'], [boardModel]),
  answer: send(['main'], [text, flag]),
  placeNew: call(['main'], [record({ id, sz: size, at: text })], null, closedWhileLocked),
  written: send(['main'], [nullOr(record({ id: text, text, from: finite, to: finite, refused: finite }))]),
  place: call(['main'], [record({ bookId: text, id: optional(id), sz: optional(size), at: optional(text) })], []),
  carry: call(['main'], [carryRequest], { outside: false }),
  onPaperCarry: event('main'),
  onCarryEnded: event('main'),
  cameBack: send(['main'], [flag]),
  finishWriting: call(['main'], [], undefined),
  askKeepAlive: send(['main'], [], closedWhileLocked),
  collapse: send(['main', 'settings'], [maybe(flag)]),
  openBoard: send(['main', 'settings'], [maybe(text), maybe(flag)], closedWhileLocked),
  settingsGet: call(['main', 'settings'], [], null),
  settingsSet: call(['main', 'settings'], [record()], null),
  onSettings: event('main', 'settings'),
  shortcutTry: call(['settings'], [nullOr(text)], { ok: false, why: 'invalid' }),
  shortcutPause: send(['settings'], [flag]),
  focusCycle: send(['main', 'palette', 'deskside'], [flag, maybe(id)]),
  act: send(['deskside'], [sideAct]),
  hover: send(['deskside'], [flag]),
  outline: send(['deskside'], [list(rect, 100_000)]),
  onSide: event('deskside'),
  onEndWriting: event('deskside'),
  onWritten: event('deskside'),
  onFocusPad: event('deskside'),
  onCarryOff: event('deskside'),
  boardAct: send(['deskboard'], [boardAct]),
  onBoard: event('deskboard'),
}
