// Lays the pads of the planner's last snapshot out beside its paper, whenever either of them changes.
import { insetRect, type Rect, rectBottom, rectXYWH, unionOfRects } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import type { DeskPadEntry, PadSnapshot, SideCues } from '../../core/pads/desk/records.ts'
import { type DeskLayout, layoutDesk } from '../../core/pads/desk/screen-layout.ts'
import {
  clearSideBounds,
  cutSideBounds,
  drawnPad,
  type SideContent,
  sideModelIn,
} from '../../core/pads/desk/side-model.ts'
import { changedLoc } from '../../core/pads/desk/squares.ts'
import { DRAWER_CLEARANCE } from '../../core/pads/drawer.ts'
import { setPadScales } from '../../core/pads/geometry.ts'
import { mergeLoc, type PadLoc } from '../../core/pads/records.ts'
import { MEMO_SPACING } from '../../core/pads/spacing.ts'
import { displayMostOverlapping } from '../../core/window/rects.ts'
import type { SharedState } from '../../services/shared-state.ts'
import { isAppLocked, onLockEngaged, onLockReleased } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'
import type { WindowManager } from '../windows/window-manager.ts'
import { type ColumnWindow, createColumnWindow } from './column-window.ts'

/** A pad is shown where it was asked to go for so long, if the planner window does not say that it is there. */
const PENDING_MS = 5000
const COLLAPSED_KEY = 'padSideCollapsed'

export interface Column {
  readonly window: ColumnWindow
  snapshot(): PadSnapshot | null
  setSnapshot(snapshot: PadSnapshot | null): void
  /** With the place that it was last asked to take. */
  pad(id: string): DeskPadEntry | undefined
  /** Null while the column cannot be shown. */
  layout(): DeskLayout | null
  /** Also while pads are put out of sight. */
  layoutAnyway(): DeskLayout | null
  /**
   * Like `cue`, this only takes note; the change is seen at the next `refresh`, which the caller
   * asks for.
   */
  expect(id: string, loc: PadLoc): void
  cue(cues: SideCues): void
  collapsed(): boolean
  setCollapsed(on: boolean): void
  refresh(): void
  /** The pad that is being written, and its planner. */
  written: { readonly id: string; readonly bookId: string } | null
  /** Adds what is being carried. Without a layout nothing can be. */
  withCarry: (layout: DeskLayout | null, content: SideContent) => SideContent
}

/**
 * Each draw starts from the last snapshot, the paper's place, the pending places and the settings.
 * It lays the pads out, lets `withCarry` add the carry, and then shows or hides the window.
 * `refresh` is a draw that also tells the window manager when the outcome concerns it.
 */
export function createColumn(host: Host, shared: SharedState, manager: WindowManager): Column {
  const { clock, desktop, settings, windows } = host
  const window = createColumnWindow(host)
  // Places asked for but not yet confirmed by a snapshot, by pad id, each with the means to stop
  // its time limit.
  const pending = new Map<string, { readonly loc: PadLoc; readonly stop: () => void }>()
  let snapshot: PadSnapshot | null = null
  let paper: Rect | null = null
  let layout: DeskLayout | null = null
  let cues: SideCues = {}
  /** What has to stay on the screen for the window to go along with the planner; null while it cannot. */
  let room: Rect | null = null

  const collapsed = () => settings.get(COLLAPSED_KEY) === true
  // Lays the pending place over the stored one in a copy; the snapshot itself stays as it came.
  const shownPad = (pad: DeskPadEntry): DeskPadEntry => {
    const loc = pending.get(pad.id)?.loc
    return loc ? { ...pad, item: { ...pad.item, loc: mergeLoc(pad.item.loc, loc) } } : pad
  }
  const storedPad = (id: string) => snapshot?.pads.find((pad) => pad.id === id)

  // Stops the clock as well, or the old time limit would later remove a newer place of the same
  // pad.
  function forget(id: string): void {
    pending.get(id)?.stop()
    pending.delete(id)
  }

  function layoutAnyway(): DeskLayout | null {
    const planner = windows.of('main')
    // Paper that overlaps no display is laid out on the first one.
    const screen = paper && (displayMostOverlapping(paper, desktop.screens()) ?? desktop.screens()[0])
    // Nothing is laid out while the app is locked or the planner is out of sight, so the next draw
    // hides the column.
    if (!snapshot?.bookId || !paper || !screen || !planner?.state().visible || isAppLocked()) return null
    const { spread = false, padFit = {}, ext } = shared.get()
    setPadScales(padFit)
    const palette = manager.paletteRoom()
    return layoutDesk(snapshot, snapshot.pads.map(shownPad), {
      paper,
      visible: screen.workArea,
      scale: screen.scale,
      corner: planner.bounds(),
      attachments: manager.sideAttachments(),
      palettes: palette ? [palette] : [],
      pinOnly: spread,
      collapsed: collapsed(),
      drawer: DRAWER_CLEARANCE[ext.padBar as keyof typeof DRAWER_CLEARANCE],
    })
  }

  function draw(): void {
    // A pending place has done its work once the stored pad is there. For a pad that is missing
    // from the snapshot it waits for its time limit.
    for (const [id, { loc }] of pending) if (storedPad(id) && !changedLoc(storedPad(id)!.item, loc)) forget(id)
    layout = snapshot?.hidden ? null : layoutAnyway()
    tellOtherWindows()
    const resting = layout?.pads.map((spot) => drawnPad(shownPad(storedPad(spot.id)!), spot)) ?? []
    const content = column.withCarry(layout, { pads: resting, guide: null, carry: null })
    const least = layout && clearSideBounds(layout, content, column.written?.id ?? null)
    // No room is claimed during a carry, nor when the window system has put the window elsewhere,
    // since it cannot go along with the planner then.
    room = layout && least && !content.carry && !window.heldBack() ? roomOf(layout) : null
    const cut = layout && cutSideBounds(layout.scene, window.heldBack())
    if (!layout || !least) return window.hide(cut)

    const bounds = desktop.can.transparent ? least : cut!
    const isDrawn = (id: string) => content.pads.some((pad) => pad.id === id)
    // A cue waits until its pad is drawn: a toast for a pad that is still out of sight is kept for
    // a later draw.
    const due = Object.entries(cues).filter(([, { id }]) => isDrawn(id))
    const model = {
      ...sideModelIn(bounds, layout, content),
      reduced: desktop.reducedMotion(),
      hand: snapshot!.hand ?? null,
      back: snapshot!.back?.filter(isDrawn) ?? [],
    }
    // Cues are given up only once the window has taken them. When it has no view yet, `show`
    // returns false and they all stay.
    if (window.show(bounds, model, Object.fromEntries(due)))
      cues = Object.fromEntries(Object.entries(cues).filter(([, { id }]) => !isDrawn(id)))
  }

  function tellOtherWindows(): void {
    const tucked = layout?.column.tab?.count ?? 0
    const drawn = layout?.pads.length ?? 0
    // With one pad drawn and four tucked away, a collapsed column reports 5 shown and 0 without
    // room. An open one with three drawn and two tucked away reports 3 and 2.
    const deskSide = collapsed()
      ? { collapsed: true, shown: drawn + tucked, noRoom: 0 }
      : { collapsed: false, shown: drawn, noRoom: tucked }
    if (!sameJson(shared.get().ext.deskSide, deskSide)) shared.set({ ext: { deskSide } })
  }

  const column: Column = {
    window,
    written: null,
    // Leaves the content as it is until the carrying puts its own function here.
    withCarry: (_, content) => content,
    snapshot: () => snapshot,
    setSnapshot(next) {
      snapshot = next
      column.refresh()
    },
    pad: (id) => storedPad(id) && shownPad(storedPad(id)!),
    layout: () => layout,
    layoutAnyway,
    expect(id, loc) {
      forget(id)
      const stop = clock.after(PENDING_MS, () => {
        forget(id)
        column.refresh()
      })
      pending.set(id, { loc, stop })
    },
    // One cue of each kind is kept: a second toast before the next draw replaces the first, while
    // a waiting `settle` stays.
    cue: (more) => void (cues = { ...cues, ...more }),
    collapsed,
    setCollapsed(on) {
      void settings.set({ [COLLAPSED_KEY]: on })
      column.refresh()
    },
    refresh() {
      // What the window manager depends on: where the shown window is and the room it needs. It is
      // told only when a draw has changed one of them.
      const glue = () => [window.shown()?.bounds(), room]
      const before = glue()
      draw()
      if (!sameJson(before, glue())) manager.sideChanged()
    },
  }

  manager.attachSide({
    follow(page) {
      // Draws without `refresh`, as the manager is the one calling and need not be told of a
      // change that it caused.
      paper = page
      draw()
    },
    window: window.shown,
    room: () => room,
  })
  // Only a change that names `padBar` counts, because it alters the drawer's clearance. `draw`
  // itself writes `deskSide` into the same `ext`, and must not set off another draw by that.
  shared.onViewChange(({ ext }) => void (ext && 'padBar' in ext && column.refresh()))
  onLockEngaged(column.refresh)
  onLockReleased(column.refresh)
  return column
}

/** Null while the screen's edge holds a pad back or keeps one out: every step of the planner may change that. */
function roomOf({ pads, tab, scene: { visible, paper } }: DeskLayout): Rect | null {
  if (tab?.why === 'noRoom') return null
  const drawn = unionOfRects([...pads.map(({ x, y, s }) => rectXYWH(x, y, s, s)), ...(tab ? [tab] : [])])
  const box = insetRect(drawn, 0, -MEMO_SPACING.innerGap, 0, 0)
  // The smaller of the left and the bottom margin must exceed half a pixel: margins of 12 and 0.3
  // give 0.3, and so no room. The paper's top must not lie above the visible area either.
  const inside = Math.min(box.x - visible.x, rectBottom(visible) - rectBottom(box)) > 0.5 && paper.y >= visible.y
  return inside ? box : null
}
