// The open book: as the desktop's window cut to its outline, on the desk of a browser, and as a tablet shows it.
import { type ReactNode, useEffect, useMemo, useState } from 'react'
import { SpreadLeaf } from '../../book/curl/spread-leaf.ts'
import type { OpenBookGeometry } from '../../book/open/leaf-turn.ts'
import { OpenBook } from '../../book/open/open-book.tsx'
import { SlotFlip } from '../../book/open/slot-flip.tsx'
import type { TurnDirector } from '../../book/open/turn-director.ts'
import { directorOf } from '../../book/open/use-turns.ts'
import { type Rect, rectXYWH, type Size, unionOfRects } from '../../core/base/rect.ts'
import { deskLoc } from '../../core/pads/desk/squares.ts'
import { addPad, PAD_DEFAULTS, padNamespaceOfDay } from '../../core/pads/records.ts'
import { turnDirectionOf } from '../../core/page/corners.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { SPREAD_GUTTER } from '../../core/page/spread.ts'
import { type BookLeafRef, landingLeaf, lastSpread } from '../../core/page-plan/leaves.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { WINDOW_CORNER_RADIUS } from '../../core/window/region.ts'
import { regionRects } from '../../core/window/spread-region.ts'
import { memoViewStore } from '../../paper/pads/desk/memo-view.ts'
import { deskSpreadHost, openDeskSpreadMemo, useDeskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { weekOf } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { setDeskFade } from '../../ui/state/desk-fade.ts'
import { Desk } from '../main/open-page.tsx'
import { DeskSpreadView } from '../main/spread/desk-spread-view.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

/**
 * Stages the open book for snapshots in four settings: cut to a window outline, on the desk, as a
 * sheet of curl phases, and on a tablet. Each scene component calls useBookScene, which fills the
 * shared stores from the sample planner, waits for the book to be drawn, runs the scene's own
 * preparation and only then reports ready. The preparations work on the turn director of the live
 * book, so the book has to be mounted even where the picture shows something else.
 */
const cut = { width: 1180, height: 933, kind: 'daily' } as const
const PHASES = [0.1, 0.5, 0.9, 0.98]
/**
 * Maps each row of the curl sheet to its turn direction. The cover stays last, because drawing
 * that row moves the book to the cover, and the rows before it need the open spread.
 */
const CURLS = { forward: 1, backward: -1, cover: 1 }

export const scenes = [
  ...drawnBy(CutWindow, [
    ...inBothLanguages(
      ['days', 'cover', 'end', 'memo'].map((variant) => ({ name: `spread_${variant}`, variant, ...cut })),
    ),
    { name: 'spread_back', variant: 'back', ...cut },
  ]),
  ...drawnBy(OnDesk, inBothLanguages([{ name: 'spread_desk', width: 1440, height: 900, kind: 'daily' }])),
  ...drawnBy(CurlPhases, [{ name: 'spread_curl', width: 1680, height: 1160, kind: 'daily' }]),
  ...drawnBy(Tablet, [
    { name: 'book_week', width: 900, height: 1200, kind: 'weekly' },
    { name: 'book_month', width: 900, height: 1200, kind: 'monthly' },
    { name: 'book_flat', width: 1200, height: 900, kind: 'daily', variant: '60' },
    { name: 'book_flat_120', width: 1200, height: 900, kind: 'daily', variant: '120' },
    { name: 'book_memo', width: 1200, height: 900, kind: 'daily', variant: 'memo' },
    { name: 'book_pair', width: 1200, height: 900, kind: 'daily', variant: 'pair' },
  ]),
]

const COVER: BookLeafRef = { type: 'cover' }

/**
 * Fills the stores in order: the planner comes first, since the inserts and pads are written into
 * it. A variant without a branch here, such as 'days', just opens the sample day.
 */
function openSample({ name, kind = 'daily', variant }: SnapScene): void {
  const { entry, data } = samplePlanner(currentLanguage())
  plannerStore.useMemoryBook({ ...entry, end: '2026-12-31T00:00:00Z' }, data)
  if (variant === 'pair')
    for (const page of ['note', 'cornell'] as const) plannerStore.inserts.addOne(entry.id, sampleDay, page, {})
  // Asks for the name and not the variant, because book_memo has the variant 'memo' too and gets
  // no pads.
  if (name === 'spread_memo') stickDeskPads()
  sharedStore.setState({ kind, spread: true, spreadOn: true })
  memoViewStore.setState({ on: variant === 'pair' || (variant === 'memo' && kind === 'daily') })
  navStore.getState().set({ day: sampleDay, week: weekOf(sampleDay), slot: variant === 'pair' ? 1 : 0 })
}

function stickDeskPads(): void {
  const { tasks, comment } = plannerStore.getState().day(sampleDay)
  const pads = [
    [tasks[0]!.text, 'm', 40, 540],
    [comment, 's', 360, 640],
  ] as const
  // Each pad's vertical offset also ends its id, so the ids stay the same from run to run. The
  // offsets must differ and keep three digits: 708677289 and 540 together make the twelve digits
  // of a UUID's last group.
  plannerStore.stepCleanup((data) => {
    for (const [text, sz, dx, dy] of pads) {
      const pad = {
        text,
        sz,
        look: PAD_DEFAULTS.look,
        t: `${sampleDay}T09:00:00Z`,
        loc: deskLoc(`d:${sampleDay}`, 'l', dx, dy),
      }
      addPad(data, padNamespaceOfDay(sampleDay), `0F8FAD5B-D9CB-469F-A165-708677289${dy}`, pad)
    }
  })
}

/** Opens the sample planner, and lets `prepare` bring the book that is drawn to where the scene shows it. */
function useBookScene(scene: SnapScene, prepare?: (director: TurnDirector, variant?: string) => unknown): void {
  // The state initializer runs during the first render, so the stores are filled before the child
  // components read them.
  useState(() => openSample(scene))
  const isDrawn = useDeskSpreadView(({ view }) => view !== null)
  const [ready, setReady] = useState(false)
  // The effect depends on prepare's identity, so pass a function declared at module level. An
  // inline one would be new on each render and prepare the scene again.
  useEffect(() => {
    if (!isDrawn) return
    void (async () => {
      await prepare?.(directorOf(document.querySelector('.tb-openbook'))!, scene.variant)
      await partsLoaded()
      // A timer turn lets the updates that are already queued reach the page before its animations
      // are collected. Each is then jumped to its end, so no endless animation may run in a scene:
      // finish throws on one, and ready would not be set.
      await new Promise((drawn) => setTimeout(drawn))
      for (const animation of document.getAnimations()) animation.finish()
      setReady(true)
    })()
  }, [isDrawn, prepare, scene])
  useSnapReady(ready)
}

function turnTo({ place }: TurnDirector, variant?: string): void {
  const book = place.now.book!
  // With a last spread of 184, 'end' lands on 183 and 'back' on 184.
  const spread = lastSpread(book)! - Number(variant === 'end')
  if (variant === 'cover') place.moveTo(COVER)
  if (variant === 'end' || variant === 'back') place.moveTo(landingLeaf(spread, 1, book), { spread })
  if (variant === 'memo') openDeskSpreadMemo()
}

/**
 * The window is moved by 40 pixels each way, so its width of 1100 leaves 40 on both sides of the
 * 1180 wide scene.
 */
const WINDOW = rectXYWH(0, 0, 1100, 852)

const Ground = ({ children }: { children: ReactNode }) => (
  <div style={{ position: 'fixed', inset: 0, background: 'linear-gradient(135deg, #4d7ea8, #8fb8a8)' }}>{children}</div>
)

function CutWindow({ scene }: { scene: SnapScene }) {
  useBookScene(scene, turnTo)
  // Until the view exists both sides are undefined, which is why right is compared with true
  // below. The memo scene counts the left side as present whatever its page type.
  const [left, right] = useDeskSpreadView(({ view }) => view)?.types.map(Boolean) ?? []
  const shape = {
    left: left || scene.variant === 'memo',
    right: right === true,
    covered: [],
    spans: [],
    coilOnEmpty: true,
  }
  const parts = regionRects({ ...WINDOW, ...shape, outer: WINDOW_CORNER_RADIUS })
  // Each rectangle becomes a closed subpath, such as M0 0h10v5h-10z for one of 10 by 5 at the
  // origin. All run the same way round, so overlapping ones add up under the default fill rule.
  const outline = parts.map(({ x, y, width, height }) => `M${x} ${y}h${width}v${height}h${-width}z`).join('')
  return (
    <Ground>
      <div
        style={{
          width: WINDOW.width,
          height: WINDOW.height,
          translate: '40px 40px',
          clipPath: `path("${outline}")`,
          background: '#6f7278',
        }}
      >
        <DeskSpreadView room={WINDOW} onDesk />
      </div>
    </Ground>
  )
}

function OnDesk({ scene }: { scene: SnapScene }) {
  useBookScene(scene)
  return <Desk kind="daily" spread />
}

/**
 * The live book is rendered only to supply the director and its renderer. Ground comes after it
 * and covers it with the sheet.
 */
function CurlPhases({ scene }: { scene: SnapScene }) {
  useBookScene(scene, drawPhases)
  return (
    <>
      <DeskSpreadView room={WINDOW} onDesk />
      <Ground>
        <canvas id="phases" width={scene.width} height={scene.height} />
      </Ground>
    </>
  )
}

/**
 * Fills a grid with one row per curl and one column per phase. At 1680 wide a cell takes 420 and
 * its picture 400, so the third column's picture starts at x 850.
 */
async function drawPhases(director: TurnDirector): Promise<void> {
  const { renderer, snapshots } = director.curl!
  const sheet = document.querySelector<HTMLCanvasElement>('#phases')!
  const surface = sheet.getContext('2d')!
  const canvas = renderer.gl.canvas as HTMLCanvasElement
  const [across, down] = [sheet.width / PHASES.length, sheet.height / 3]
  renderer.waitSpreadReady()
  for (const [row, [name, dir]] of Object.entries(CURLS).entries()) {
    if (name === 'cover') director.place.moveTo(COVER)
    const pictures = (await director.curl!.picturesOf(director.pagesOf(dir)!))!
    // Takes the front page of the opposite turn, which stays lying while the leaf moves. The cover
    // row has no such page.
    const [staying] = name === 'cover' ? [] : await snapshots.capture([director.pagesOf(-dir)!.front])
    for (const [column, progress] of PHASES.entries()) {
      // All pictures share the renderer's one canvas, so each is copied to the sheet right after
      // it is drawn. Nothing may be awaited between the two steps, as the next draw or a cleared
      // buffer would lose it.
      const draw = (way: number, at: number, shown = pictures) => {
        const hold = { geometry: director.stage!.overlay.spread, direction: turnDirectionOf(way), holdTop: false }
        renderer.drawSpread(SpreadLeaf.turn(hold, at, shown.stiffness), shown, canvas)
        const width = across - 20
        surface.drawImage(canvas, column * across + 10, row * down + 40, width, (width * canvas.height) / canvas.width)
      }
      // The other page, as a leaf at rest.
      if (staying) draw(-dir, 0, { ...pictures, front: staying, revealed: null })
      // Copied after the resting page, so that the turning leaf lies over it.
      draw(dir, progress)
    }
  }
}

function tabletBook(kind: PageKind, room: Size): { geo: OpenBookGeometry; u: number; bounds: Rect } {
  const page = PAGE_DESIGN_SIZE[kind]
  const u = 0.4
  const [width, height, gutter] = [page.width * u, page.height * u, SPREAD_GUTTER * u]
  // Moves each page from the middle by half a page and half the gutter. With a width of 400 and a
  // gutter of 20 that is 210 each way, leaving exactly 20 between the pages. Daily pages lie side
  // by side, the other kinds one above the other.
  const [dx, dy] = kind === 'daily' ? [(width + gutter) / 2, 0] : [0, (height + gutter) / 2]
  const at = (sign: number) =>
    rectXYWH((room.width - width) / 2 + sign * dx, (room.height - height) / 2 + sign * dy, width, height)
  const [verso, recto] = [at(-1), at(1)]
  const hinge = (kind === 'daily' ? room.width : room.height) / 2
  return {
    geo: { axis: kind === 'daily' ? 'h' : 'v', verso, recto, gutter, hinge },
    u,
    bounds: unionOfRects([verso, recto]),
  }
}

/** A drag holds the flat leaf at that angle. */
function holdLeaf(director: TurnDirector, variant?: string): void {
  setDeskFade(1)
  // 'memo', 'pair' and a missing variant all give NaN, so those scenes stop here with no leaf
  // lifted.
  const angle = Number(variant)
  if (!angle) return
  const { hinge, recto } = director.stage!.geo
  const x0 = recto.x + recto.width
  // Comes before the drag, so that the flat leaf is what gets held.
  director.takeCurl(null)
  // Places the pointer where the page's outer edge would be at that angle. With the hinge at 600
  // and the edge at 1000, 60 degrees gives 800, and 120 degrees gives 400, past the hinge.
  deskSpreadHost()!.drag({ axis: 'x', x0, y0: 0, x: hinge + (x0 - hinge) * Math.cos((angle * Math.PI) / 180), y: 0 })
}

function Tablet({ scene }: { scene: SnapScene }) {
  const { kind = 'daily' } = scene
  useBookScene(scene, holdLeaf)
  // The scene itself serves as the room, since it carries a width and a height. The memo keeps the
  // geometry the same object across renders.
  const { bounds, ...book } = useMemo(() => tabletBook(kind, scene), [kind, scene])
  return (
    <div style={{ position: 'fixed', inset: 0, background: '#dcd9d2' }}>
      <SlotFlip slot="book" rect={bounds} kind={kind}>
        <OpenBook kind={kind} {...book} />
      </SlotFlip>
    </div>
  )
}
