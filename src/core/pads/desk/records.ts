// What the planner window, the host and the two desk windows tell each other about the pads on the desktop.
import type { Point, Rect } from '../../base/rect.ts'
import type { StaticInkGroup } from '../../ink/on-pad.ts'
import type { HandFontId } from '../../lettering/fonts.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import type { PadSize } from '../geometry.ts'
import type { PageView } from '../on-page.ts'
import type { PadLoc, PadView } from '../records.ts'
import type { BoardModel } from './lists.ts'
import type { Zone } from './side-column.ts'
import type { dropGuide } from './side-drop.ts'
import type { StoredPad } from './squares.ts'

// ---------------------------------------------------------------- from the planner window

export interface DeskPadEntry extends StoredPad {
  readonly ns: string
  readonly ink?: readonly StaticInkGroup[]
  /** Its day takes no tasks. */
  readonly noTasks?: true
  /** The number of the last text that came from another window. */
  readonly seq?: number
}

export interface SpreadPage {
  readonly side: 'verso' | 'recto'
  readonly rect: Rect
  readonly takes: 'paper' | 'cover' | null
  readonly at?: PageKey
}

export interface ShownMemoPage {
  readonly page: PageView
  readonly verso: Rect
  readonly recto: Rect
  readonly turning?: boolean
}

/** The pads beside the page in front. Rectangles count from the planner window's corner. */
export interface PadSnapshot {
  readonly bookId: string | null
  readonly ready: boolean
  readonly hidden: boolean
  readonly today: DayKey
  readonly page: PageView
  readonly pads: readonly DeskPadEntry[]
  /** The planner's own handwriting. */
  readonly hand?: HandFontId | null
  /** Pads that have just come back, by an undo or from a task. */
  readonly back?: readonly string[]
  readonly memo?: ShownMemoPage | null
  readonly pages?: readonly SpreadPage[] | null
}

export interface NewPadAsk {
  readonly id: string
  readonly sz: PadSize
  readonly at: PageKey
  /** False leaves the keyboard where it is: the planner window writes the pad, or nobody does. */
  readonly edit?: boolean
  readonly shortcut?: boolean
}

export interface NewPadPlace {
  readonly loc: PadLoc
  /** Why it cannot be shown beside the planner now. */
  readonly unseen?: 'noRoom' | 'noDay'
}

export interface SlotAsk {
  readonly bookId: string
  /** All the pads beside the page, when absent. */
  readonly id?: string
  readonly sz?: PadSize
  readonly at?: PageKey
}

// ---------------------------------------------------------------- carrying

export type CarryStart =
  | {
      readonly source: 'paper' | 'drawer'
      readonly id: string
      readonly sz: PadSize
      readonly look: string | null
      readonly text?: string
      readonly at?: PageKey
      readonly fold?: boolean
      /** Where it is held, in shares of its side. */
      readonly grab: { readonly fx: number; readonly fy: number }
    }
  | {
      readonly source: 'sticker'
      readonly id?: string
      readonly k: string
      /** In pixels. */
      readonly side: number
      readonly r?: number
      readonly accent: string
    }

/** A move names no point: the host reads the cursor itself. */
export type CarryRequest =
  | ({ readonly t: 'start' } & CarryStart)
  | { readonly t: 'move' }
  | { readonly t: 'end'; readonly cancel?: true }

export interface CarryAnswer {
  /** The pointer is outside the planner window. */
  readonly outside?: boolean
  /** Let go over the planner window, taken by the desk, or refused. */
  readonly end?: 'paper' | 'stick' | 'back'
  /** Why it goes back, in words. */
  readonly refusal?: string
  /** None for a new pad that has no room beside the planner: it shows on the memo board. */
  readonly loc?: PadLoc
}

/** A pad from beside the planner that is being carried over the paper; its corner and side in pixels of the planner window. */
export interface PaperCarry extends Point {
  readonly id: string
  readonly s: number
  readonly look: string | null
  readonly sz: PadSize
  readonly text?: string
  readonly pr?: number
  readonly fold?: boolean
}

// ---------------------------------------------------------------- the column

export interface DrawnPad extends Point, Pick<PadView, 'at' | 'sz' | 'look' | 'text' | 'fold' | 'al' | 'tsz'> {
  readonly id: string
  readonly zone: Zone
  readonly s: number
  /** Less than the side while it is folded. */
  readonly h: number
  readonly tag: string | null
  readonly ink?: readonly StaticInkGroup[]
  readonly seq?: number | undefined
  /** It is in somebody's hand. */
  readonly held?: true
}

export interface CarriedSticker {
  readonly k: string
  readonly r: number
  readonly accent: string
}

export interface DrawnCarry {
  readonly pad: DrawnPad
  readonly deco?: CarriedSticker
  /** The planner window draws it just now. */
  readonly onPaper: boolean
  /** Why it would not stay where it is. */
  readonly refusal: string | null
}

export interface SideTab extends Rect {
  readonly count: number
  readonly why: 'collapsed' | 'noRoom'
}

export type GuideModel = ReturnType<typeof dropGuide>

/** What happens once; each comes with the first model that holds its pad. */
export interface SideCues {
  readonly edit?: { readonly id: string }
  readonly toast?: { readonly id: string; readonly text: string }
  readonly settle?: { readonly id: string; readonly how: 'stick' | 'back' | 'fly' | 'appear' }
}

/** All that the column's window draws, from its own corner. */
export interface SideModel extends SideCues {
  /** The paper's corner. A pad has moved only when it lies elsewhere from here: the window itself may have grown. */
  readonly origin: Point
  readonly pads: readonly DrawnPad[]
  readonly tab: SideTab | null
  readonly guide: GuideModel | null
  readonly carry: DrawnCarry | null
  readonly reduced: boolean
  readonly hand: HandFontId | null
  readonly back: readonly string[]
}

/** A pad of the column that is written with the keyboard of the planner window, with its caret or what is selected. */
export interface WrittenFromPaper {
  readonly id: string
  readonly text: string
  readonly from: number
  readonly to: number
  /** How often something has found no room, since letters were last taken away. */
  readonly refused: number
}

/** With each letter. `was` is the text that it changes, and `since` the number of the first: they are one step to undo. */
export interface TextAct {
  readonly t: 'text'
  readonly id: string
  readonly text: string
  readonly was: string
  readonly seq: number
  readonly since: number
  /** The person has left it. */
  readonly done: boolean
}

export type SideAct =
  | TextAct
  /** "rest" says that nothing in the column needs the keyboard any more. */
  | { readonly t: 'ready' | 'tab' | 'new' | 'rest' }
  | { readonly t: 'down' | 'dragMove' | 'toTasks' | 'delete'; readonly id: string }
  /** `grab` is the pointer's place on the pad. */
  | { readonly t: 'dragStart'; readonly id: string; readonly grab: Point }
  | { readonly t: 'dragEnd'; readonly id: string; readonly cancel: boolean }
  | { readonly t: 'editing'; readonly id: string | null }
  | { readonly t: 'menu'; readonly id: string; readonly at: Point }
  | { readonly t: 'tabMenu'; readonly at: Point }
  | { readonly t: 'align'; readonly id: string; readonly al: 'l' | 'c' | 'r' }
  | { readonly t: 'nudge'; readonly id: string; readonly dx: number; readonly dy: number }
  | { readonly t: 'undo'; readonly redo: boolean }

// ---------------------------------------------------------------- the board

export interface BoardPush {
  readonly model: BoardModel
  readonly hand: HandFontId | null
  /** With the push that opens the board: a fresh sheet of this look takes the keyboard. It may be a pad already. */
  readonly opening?: { readonly look: string; readonly pad: string | null }
}

export type BoardAct =
  | TextAct
  /** "opened" says that the fresh sheet waits for words. */
  | { readonly t: 'ready' | 'opened' | 'closed' | 'allPads' }
  | { readonly t: 'newText'; readonly id: string; readonly text: string }
  | { readonly t: 'pin' | 'toTasks'; readonly id: string }
  | { readonly t: 'reveal'; readonly id: string | null }
  | { readonly t: 'undo'; readonly redo: boolean }

export const DESK_NOTE_MS = 1800
