// The planner's window as a sheet of paper on the desktop: it has the shape of its page, remembers its place, and carries its
// rings and its palette along. Serves desktops that can show such windows.
import { overflowOn, PALETTE_EDGES, paletteFitsBeside, ringsOnSide } from '../../core/window/palette-edge.ts'
import { type Point, type Rect, sameRect, type Size } from '../../core/base/rect.ts'
import type { SpreadSide } from '../../bridge/records.ts'
import { SPREAD_ASPECT, spreadPageWidth } from '../../core/page/spread.ts'
import type { PageKind } from '../../core/records/types.ts'
import { foldStripAt } from '../../core/window/fold.ts'
import {
  clampFrameToArea,
  leastPageSize,
  padFitOf,
  pageAspect,
  pageAtSpot,
  pageSizeFor,
  settledPageShape,
  spotOf,
  usableArea,
} from '../../core/window/page-frames.ts'
import { displayMostOverlapping, overlapArea, sameFrame } from '../../core/window/rects.ts'
import { MIN_SPREAD_SIZE, spreadHalfOf, spreadTarget } from '../../core/window/spread-frames.ts'
import { rememberSize, type WindowMemory } from '../../core/window/state.ts'
import type { SharedState } from '../../services/shared-state.ts'
import type { DesktopWindow, WindowOptions } from '../desktop/contract.ts'
import type { Bus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'
import { createChanges } from './changes.ts'
import { openCompanions, type SideCompanion } from './companions.ts'
import { isFitted, toggleFit } from './fit.ts'
import { fold, setFoldHeight, unfold } from './fold.ts'
import { createFollower } from './follow.ts'
import { frameIn, morph, reshape } from './morph.ts'
import type { Paper } from './paper.ts'
import { servePinAndFold, setPinned, togglePinned } from './pin.ts'
import { loaded } from './place.ts'
import { createSpreadOutline, endSolo, setSolo, wantsSpread } from './spread.ts'
import { openWindowMemory } from './window-memory.ts'

const SCREENS_SETTLE_MS = 150
/** How long a page that has loaded waits for its rings and its palette, and a window for its page. */
const COMPANIONS_MS = 900
const PAGE_MS = 3000

export interface WindowManager {
  /** How the planner's window opens: where it was left, in the shape of its page. */
  opening(): Partial<WindowOptions>
  /** Takes care of a window that has opened so. The answer comes when it can be seen: the page and all that belongs to it. */
  attach(window: DesktopWindow): Promise<void>
  /** A window that goes: what runs comes to its end, and its place is kept. */
  leave(): void
  /** The view has started anew: nothing that only it could take back may last. */
  restarted(): void
  attachSide(side: SideCompanion): void
  /** The column has changed: it is looked at anew when the planner is dragged. */
  sideChanged(): void
  sideAttachments(): Rect[]
  paletteRoom(): Rect | null
  setPaletteFocusable(on: boolean): void
}

export function createWindowManager(host: Host, shared: SharedState, bus: Bus): WindowManager {
  const { bridge, clock, desktop } = host
  const after = (ms: number) => new Promise<void>((done) => clock.after(ms, done))
  const memory = openWindowMemory(host)
  let current: ReturnType<typeof attachPaper> | null = null
  let side: SideCompanion | null = null
  let opensAt: Point | null = null

  const areaOf = (frame: Rect): Rect => {
    const screens = desktop.screens()
    return (displayMostOverlapping(frame, screens) ?? screens[0]!).workArea
  }

  const openingSize = (kind: PageKind, { sizes }: WindowMemory) =>
    pageSizeFor(kind, desktop.screens()[0]!.workArea, shared.get().paletteEdge, sizes?.[kind]?.width)

  function opening(): Partial<WindowOptions> {
    const { x, y, kind = shared.get().kind } = memory.get()
    const edge = shared.get().paletteEdge
    const main = desktop.screens()[0]!.workArea
    const size = openingSize(kind, memory.get())
    const usable = usableArea(main, edge, kind, size.width)
    const centred = {
      ...size,
      x: Math.round(usable.x + (usable.width - size.width) / 2),
      y: Math.round(usable.y + Math.max(0, usable.height - size.height) / 2),
    }
    let frame: Rect = x !== undefined && y !== undefined ? { x, y, ...size } : centred
    const seen = Math.max(...desktop.screens().map(({ workArea }) => overlapArea(frame, workArea)))
    if (seen < 0.3 * size.width * size.height) frame = centred
    opensAt = spotOf(frame)
    const area = areaOf(frame)
    const isOff =
      PALETTE_EDGES.some((side) => overflowOn(side, frame, area) + ringsOnSide(side, kind, frame.width) > 0) ||
      !paletteFitsBeside(frame, kind, edge, area)
    if (isOff) frame = clampFrameToArea(frame, kind, edge, area)
    shared.set({ spread: false, spreadSolo: null })
    shared.set({ kind, paletteSide: edge, folded: false, galleryOpen: false, pinned: memory.get().pinned === true })
    // The page is fitted to the screen by the host, in its own shape.
    return {
      bounds: frame,
      limits: { maximizable: false },
      look: { frame: false, corners: 'round', shadow: true, background: '#FCFBF7' },
    }
  }

  function attachPaper(window: DesktopWindow) {
    let told: boolean | null = null
    let gone = false
    /** Known to the memory, or given by the host: drivers tell of that as of what a person does, whose choice alone is kept. */
    let knownSize: Size = window.bounds()
    let tellDrawn = () => {}
    const pageDrawn = new Promise<void>((done) => (tellDrawn = done))
    const frame = () => window.bounds()
    let spot = opensAt ?? spotOf(frame())
    const changes = createChanges(clock, {
      frame,
      place: (to) => paper.place(to),
      reducedMotion: () => desktop.reducedMotion(),
    })
    const paper: Paper = {
      host,
      shared,
      bus,
      window,
      memory,
      changes,
      kind: shared.get().kind,
      spread: false,
      solo: null,
      put: frame(),
      morphing: false,
      covered() {},
      fold: null,
      fittedFrom: null,
      leftFitted: new Map(),
      viewport: null,
      frame,
      spot() {
        if (!paper.put || !sameFrame(paper.put, frame())) {
          paper.put = frame()
          // Two pages begin where the one does.
          const { width } = paper.spread
            ? pageSizeFor('daily', paper.area(), paper.edge(), memory.get().sizes?.daily?.width)
            : frame()
          spot = spotOf({ ...frame(), width })
        }
        return spot
      },
      edge: () => shared.get().paletteEdge,
      area: (of = seenFrame()) => areaOf(of),
      clamped: (edge) =>
        paper.spread
          ? spreadTarget(frame(), paper.area(), edge, frame().width)
          : clampFrameToArea(frame(), paper.kind, edge, paper.area()),
      place(to) {
        if (gone) return
        knownSize = to
        paper.put = to
        outline.follow(to)
        desktop.windows.moveTogether([{ window, bounds: to }, ...companions.movesFor(to, true)])
      },
      layout() {
        if (gone) return
        if (!changes.running()) updatePadFit()
        outline.follow(frame())
        const moves = companions.movesFor(frame(), false).filter((move) => !sameRect(move.window.bounds(), move.bounds))
        if (moves.length > 0) desktop.windows.moveTogether(moves)
        follower.capture(paper.area(), changes.running() || paper.fold ? null : companions.glued())
      },
      applyLimits: () => window.setLimits({ ...limits(), resizable: true }),
      remember(withSize) {
        if (gone || paper.fold || paper.morphing || window.state().minimized) return
        const { width, height } = frame()
        const isPage = Math.abs(width / height - limits().aspect) < 0.01
        const chosen = withSize && isPage && !isFitted(paper)
        const { kind, spread } = paper
        const next = chosen ? rememberSize(memory.get(), kind, spread, { width, height }) : memory.get()
        // The next run begins with one page.
        const { x, y } = pageAtSpot(paper.spot(), openingSize(kind, next))
        memory.set({ ...next, x, y, kind })
      },
      tellFitted() {
        if (gone || paper.fold || window.state().minimized) return
        const fitted = isFitted(paper)
        if (!fitted) paper.fittedFrom = null
        if (fitted === told) return
        told = fitted
        bridge.broadcast('window.onMaximizedChange', [fitted])
      },
    }
    const outline = createSpreadOutline(paper)
    const follower = createFollower(desktop, window)
    const companions = openCompanions(paper)
    if (side) companions.attachSide(side)

    function seenFrame(): Rect {
      return paper.solo ? spreadHalfOf(frame(), paper.solo) : frame()
    }

    function limits() {
      if (paper.spread) return { least: MIN_SPREAD_SIZE, aspect: SPREAD_ASPECT }
      return { least: leastPageSize(paper.kind, paper.area(), paper.edge()), aspect: pageAspect(paper.kind) }
    }

    /** Once it has ended everything lies where it belongs, and goes along with a drag again. */
    async function change<Result>(run: () => Promise<Result>): Promise<Result> {
      const result = await changes.queue(run)
      paper.layout()
      return result
    }

    /** The wish, a hold or the screen may be another. A change that runs is waited for: it may be one to the opposite. */
    function spreadChanged() {
      if (gone || (!changes.running() && wantsSpread(paper, paper.kind) === paper.spread)) return
      void change(async () => {
        if (!gone) await reshape(paper, companions.rings.fade)
      })
    }

    function updatePadFit() {
      const page = paper.spread ? { ...frame(), width: Math.round(spreadPageWidth(frame().width)) } : frame()
      const fit = padFitOf(paper.kind, page)
      const { padFit = {} } = shared.get()
      if (fit === null || paper.kind === 'monthly' || Math.abs((padFit[paper.kind] ?? 0) - fit) <= 0.0005) return
      shared.set({ padFit: { ...padFit, [paper.kind]: fit } })
    }

    /** The page comes back onto a screen that is there. */
    function screensChanged() {
      const lies = seenFrame()
      const area = paper.area()
      const half = overlapArea(lies, area) >= (lies.width * lies.height) / 2
      if (paper.fold) return half ? undefined : paper.place(foldStripAt(lies, area))
      if (paper.spread || shared.get().spreadOn) spreadChanged()
      if (window.state().minimized || changes.running()) return
      // The screen that had no room for it may be gone again.
      const chosen = paper.solo ? lies : frameIn(paper, paper)
      if (chosen.width > lies.width + 1) paper.place(chosen)
      else if (!half || lies.width > area.width || lies.height > area.height) paper.place(paper.clamped(paper.edge()))
      paper.applyLimits()
      paper.layout()
      paper.tellFitted()
    }

    /** A press while the window changes is no press. Whatever is asked of a folded window unfolds it. */
    const onPress = (run: typeof fold) => () => {
      if (!changes.running()) void change(() => (paper.fold ? unfold(paper, screensChanged) : run(paper)))
    }
    const [toggleFold, toggleLargest] = [onPress(fold), onPress(toggleFit)]

    paper.applyLimits()
    setPinned(paper, memory.get().pinned === true)
    servePinAndFold(paper, toggleFold)
    window.on('captionPressed', toggleLargest)
    // Rings and palette go ahead of the paper that a person drags: all of them move in the same moment.
    window.on('willMove', ({ to, onDevice }) => {
      if (!changes.running() && !follower.to(to, onDevice)) desktop.windows.moveTogether(companions.movesFor(to, true))
    })
    window.on('moved', ({ ended }) => {
      if (changes.running() || paper.fold || (!ended && follower.arrived())) return
      paper.layout()
      if (!ended) return
      paper.tellFitted()
      paper.remember(false)
      spreadChanged()
    })
    window.on('resized', ({ bounds, ended }) => {
      if (changes.running() || paper.fold) return
      paper.layout()
      if (!ended) return
      const isNew = Math.abs(bounds.width - knownSize.width) > 1 || Math.abs(bounds.height - knownSize.height) > 1
      const { least, aspect } = limits()
      paper.spot()
      const settled = settledPageShape(bounds, paper.kind, least, aspect)
      if (settled) paper.place(settled)
      paper.tellFitted()
      knownSize = paper.frame()
      paper.remember(isNew)
    })
    for (const change of ['minimized', 'restored', 'shown', 'hidden'] as const) window.on(change, () => paper.layout())
    window.on('closed', () => {
      changes.finish()
      gone = true
      memory.flush()
      if (current?.paper === paper) current = null
    })

    return {
      paper,
      companions,
      tellDrawn,
      drawn: Promise.race([
        Promise.all([loaded(window), pageDrawn])
          .then(() => Promise.race([companions.drawn, after(COMPANIONS_MS)]))
          .then(() => {}),
        after(PAGE_MS),
      ]),
      screensChanged,
      toggleFold,
      toggleLargest,
      spreadChanged,
      outline,
      setSolo: (half: SpreadSide | null) => change(() => setSolo(paper, half)),
      forgetOutline() {
        outline.set(null)
        if (paper.solo) void change(() => endSolo(paper))
      },
      setKind: (kind: PageKind) =>
        change(async () => {
          if (gone) return shared.set({ kind })
          if (paper.fold) await unfold(paper, screensChanged)
          await morph(paper, kind, companions.rings.fade)
        }),
    }
  }

  let stopSettling = () => {}
  desktop.on('screensChanged', () => {
    stopSettling()
    stopSettling = clock.after(SCREENS_SETTLE_MS, () => current?.screensChanged())
  })
  shared.onViewChange((patch) => {
    if (patch.galleryOpen !== undefined) current?.companions.setGalleryOpen(patch.galleryOpen)
    if ('spreadOn' in patch || 'spreadHold' in patch) current?.spreadChanged()
  })

  bridge.offer({ 'palette.window': desktop.can.transparent ? 'clear' : 'cut' })
  bridge.serve({
    'window.isMaximized': () => current !== null && isFitted(current.paper),
    'window.toggleMaximize': () => current?.toggleLargest(),
    'window.setKind': (_, kind) => current?.setKind(kind) ?? shared.set({ kind }),
    'window.covered': () => current?.paper.covered(),
    'window.reportViewport'(_, width, height) {
      if (!current) return
      const { paper } = current
      current.tellDrawn()
      if (paper.viewport?.width === width && paper.viewport.height === height) return
      paper.viewport = { width, height }
      if (!paper.changes.running()) paper.layout()
    },
    'window.setSpreadShape': (_, shape) => current?.outline.set(shape) ?? false,
    'window.setSpreadSolo': (_, half) => current?.setSolo(half) ?? false,
    'window.togglePin': () => current && togglePinned(current.paper),
    'window.toggleFold': () => current?.toggleFold(),
    'window.setFoldHeight': (_, height) => current && setFoldHeight(current.paper, height),
    'palette.show': () => current?.companions.palette.hold(false),
    'palette.hide': () => current?.companions.palette.hold(true),
    'palette.setSize': (_, width, height, options = {}) =>
      current?.companions.palette.setSize({ width, height }, options),
    'palette.setFocusable': (_, on) => current?.companions.palette.setFocusable(on),
    'rings.onLayout': () => current?.companions.rings.listens(),
  })

  return {
    opening,
    attach(window) {
      current = attachPaper(window)
      return current.drawn
    },
    leave() {
      current?.paper.changes.finish()
      memory.flush()
    },
    restarted() {
      current?.paper.changes.finish()
      current?.companions.setGalleryOpen(false)
      current?.forgetOutline()
    },
    attachSide(next) {
      side = next
      current?.companions.attachSide(next)
    },
    sideChanged: () => current?.paper.layout(),
    sideAttachments: () => current?.companions.sideAttachments() ?? [],
    paletteRoom: () => current?.companions.palette.room() ?? null,
    setPaletteFocusable: (on) => current?.companions.palette.setFocusable(on),
  }
}
