// Where an open book lies open. That follows from the window's position and from the leaves that the planner has, so a day
// that is hidden or added earlier in the book renumbers the leaves and leaves the person on their page.

import { createStore, type StoreApi } from 'zustand/vanilla'
import { type BookPage, leafKey, pagesOf, leafSides, type TurnPages } from '../../core/page-plan/book-layout.ts'
import { countBook, countedUpTo } from '../../core/page-plan/book-record.ts'
import { isDayHidden } from '../../core/page-plan/hidden-days.ts'
import {
  type BookLeafRef,
  type BookSequence,
  isPageLeaf,
  leafIndexOf,
  leafToSpread,
  spreadForLeaf,
  spreadPages,
} from '../../core/page-plan/leaves.ts'
import { pagesAroundDay, pagesStay } from '../../core/page-plan/sequence.ts'
import type { BookEntry, PageKind, PlannerData } from '../../core/records/types.ts'
import { isHandwriting } from '../../paper/ink/session-store.ts'
import { onWeekStartChange } from '../../store/device/week-start.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { activePlanner, applyPosition, currentPos, type NavState, navStore } from '../../store/nav/nav-store.ts'
import {
  bookRange,
  pageIndexOf,
  pageIndexRange,
  type PagePosition,
  positionKey,
  weekStartDay,
  withSlot,
} from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editStore } from '../../ui/state/editing.ts'
import { leafDay, leafToPos, posToLeaf } from './leaf-position.ts'
import type { LeafDirection } from './leaf-turn.ts'

/** Where a turn ends. */
export interface Landing {
  /** Without one, the first page that the turn comes to. */
  readonly focus?: BookLeafRef
  readonly today?: boolean
}

export interface TurnPlan extends Landing {
  readonly dir: LeafDirection
  /** Spreads. */
  readonly from: number
  readonly to: number
  readonly pages: TurnPages
  readonly fade: boolean
}

export interface BookState {
  readonly planner: BookEntry | undefined
  readonly book: BookSequence | null
  /** The leaf of the window's position. */
  readonly focus: number
  readonly spread: number
  /** The flat turn that runs. */
  readonly turn: TurnPlan | null
  /** The page that the curl draws in its place. */
  readonly lifted: BookPage | null
  /** The curl has brought the pages: they need not fade in. */
  readonly curled: boolean
  readonly glow: { readonly leaf: string; readonly serial: number } | null
  /** Laid out for their pictures. */
  readonly pictured: readonly BookPage[]
}

interface Turning {
  busy(): boolean
  /** Another planner has opened, or somebody else has moved the window: what turns leads nowhere. */
  stop(): void
}

/** Counting goes through the whole planner: after an edit that leaves the open pages where they are it waits for a pause. */
const COUNT_AFTER_MS = 400

export class BookPlace {
  readonly kind: PageKind
  readonly store: StoreApi<BookState>
  private turning: Turning | null = null
  private counted: { readonly id: string; readonly data: PlannerData; readonly reach: number } | null = null
  /** Since then a page may have come, gone or become a hidden one. Most edits are letters on a page that stays. */
  private mayHaveMoved = false
  /** Behind the last dated page the window's position cannot follow the book. */
  private beyondEnd: BookLeafRef | null = null
  private moving = false
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(kind: PageKind) {
    this.kind = kind
    const open = { planner: undefined, book: null, focus: -1, spread: 0 }
    this.store = createStore<BookState>(() => ({
      ...open,
      turn: null,
      lifted: null,
      curled: false,
      glow: null,
      pictured: [],
    }))
    this.refresh()
  }

  get now(): BookState {
    return this.store.getState()
  }

  set(patch: Partial<BookState>): void {
    const { now } = this
    if (Object.entries(patch).some(([name, value]) => now[name as keyof BookState] !== value))
      this.store.setState(patch)
  }

  /** Follows the planner and the window's position; the answer ends it. */
  follow(turning: Turning): () => void {
    this.turning = turning
    const interrupted = () => {
      if (this.moving) return
      turning.stop()
      this.set({ curled: false })
      this.refresh()
    }
    const pageOf = (nav: NavState) => positionKey({ ...nav, kind: this.kind })
    const stops = [
      // A week stays open while another of its days is pressed.
      navStore.subscribe((now, before) => pageOf(now) !== pageOf(before) && interrupted()),
      onWeekStartChange(interrupted),
      plannerStore.subscribe((now, before) => {
        if (identityOf(activePlanner()) !== (this.counted?.id ?? '')) interrupted()
        else if (now.data !== before.data) this.edited(before.data)
        else this.set({ planner: activePlanner() })
      }),
    ]
    this.refresh()
    return () => {
      clearTimeout(this.timer)
      for (const stop of stops) stop()
    }
  }

  /** Makes the leaves true to the planner, as far as the page that is asked for. */
  refresh(asked?: PagePosition): void {
    clearTimeout(this.timer)
    const planner = activePlanner()
    const position = this.position()
    const leaf = posToLeaf(position, planner)
    if (!planner || !leaf) {
      this.counted = null
      return this.set({ planner, book: null, focus: -1 })
    }
    const book = this.count(planner, asked ?? position)
    const open = this.beyondEnd && leafToSpread(leafIndexOf(this.beyondEnd, book))
    const spread = spreadForLeaf(leaf, open || null, book)
    if (spread !== open) this.beyondEnd = null
    this.set({ planner, book, focus: leafIndexOf(leaf, book), spread })
  }

  /** Makes the leaf the window's position, with the book open at `spread` where that has no page to be on. */
  moveTo(leaf: BookLeafRef, { spread, today }: { spread?: number; today?: boolean | undefined } = {}): void {
    const { book, planner, glow } = this.now
    if (!book) return
    const { verso, recto } = spread === undefined ? { verso: leaf, recto: null } : spreadPages(spread, book)
    this.beyondEnd = isPageLeaf(verso) || isPageLeaf(recto) ? null : verso
    this.moving = true
    try {
      applyPosition(leafToPos(leaf, this.position(), planner))
    } finally {
      this.moving = false
    }
    this.refresh()
    if (today) this.set({ glow: { leaf: leafKey(leaf), serial: (glow?.serial ?? 0) + 1 } })
  }

  private position(): PagePosition {
    const position = currentPos()
    return position.kind === this.kind ? position : withSlot({ ...position, kind: this.kind }, 0)
  }

  private count(planner: BookEntry, asked: PagePosition): BookSequence {
    const { kind, counted } = this
    const { data } = plannerStore.getState()
    const [range, today, id] = [bookRange(planner), todayKey(), identityOf(planner)]
    const latest = Math.max(
      ...[asked, { ...asked, day: today, front: null }].map((at) => pageIndexOf(at, range, today)),
    )
    const isSame = counted?.id === id
    if (isSame && counted.data === data && countedUpTo(latest) <= countedUpTo(counted.reach)) return this.now.book!
    if (!isSame) this.beyondEnd = null
    const reach = isSame ? Math.max(latest, counted.reach) : latest
    const [, last] = pageIndexRange(kind, range)
    this.counted = { id, data, reach }
    this.mayHaveMoved = false
    return countBook({
      kind,
      data,
      planner,
      weekStart: weekStartDay(),
      last: Number.isFinite(last) ? last : null,
      latest: reach,
    })
  }

  private edited(latest: PlannerData): void {
    const { data } = plannerStore.getState()
    const before = this.counted?.data ?? data
    this.mayHaveMoved ||= !pagesStay(latest, data)
    const moved =
      this.mayHaveMoved &&
      (['layout', 'looks', 'skip', 'shown'].some((name) => before.ext[name] !== data.ext[name]) ||
        this.openDaysIn(before) !== this.openDaysIn(data))
    if (moved && !this.turning?.busy()) this.refresh()
    else this.countLater()
  }

  private countLater(): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => {
      if (this.turning?.busy() || editStore.getState().key !== null || isHandwriting()) this.countLater()
      else this.refresh()
    }, COUNT_AFTER_MS)
  }

  /** How many pages the days have that lie open. */
  private openDaysIn(data: PlannerData): string {
    const { book, planner, spread } = this.now
    if (!book || !planner || this.kind !== 'daily') return ''
    const days = pagesOf(leafSides(book, { spread })).flatMap(({ leaf }) =>
      leaf.type === 'dated' ? leafDay(leaf, 'daily', planner)! : [],
    )
    return days
      .map((day) => {
        const { before, after } = pagesAroundDay(data, planner, day, weekStartDay())
        return isDayHidden(data, day, planner) ? '' : `${before.length} ${after.length}`
      })
      .join()
  }
}

const identityOf = (planner: BookEntry | undefined): string =>
  planner ? [planner.id, planner.start, planner.end, weekStartDay()].join('|') : ''
