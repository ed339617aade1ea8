// The page with its rings and its palette, side by side as on the desktop.
import { useState } from 'react'
import {
  isPaletteEdge,
  paletteHandleRect,
  type PaletteSide,
  placePaletteBeside,
} from '../../core/window/palette-edge.ts'
import { type Rect, rectBottom, rectRight, type Size } from '../../core/base/rect.ts'
import { ringStripRect } from '../../core/page/rings.ts'
import { fitPage } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PageFrameContext, PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { createPlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { buildMirror } from '../../store/shared/send-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { DeskRings } from '../main/open-page.tsx'
import { PaletteStage } from '../palette/stage.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/** The palette at each side of both kinds of pages, and its handle with each kind of tool. */
const paletteScenes: readonly SnapScene[] = (['right', 'left', 'top', 'bottom'] as const).flatMap((edge) => {
  // At the left or right the palette stands beside the page and adds to the width; at the top or
  // bottom it adds to the height. The sizes below follow from that.
  const upright = edge === 'right' || edge === 'left'
  // The order matters: the first kind is the one that also gets the closed scenes.
  const kinds = upright ? (['daily', 'weekly'] as const) : (['weekly', 'daily'] as const)
  // Each window holds the page, its rings and the palette with a margin around them. With the
  // palette at the right, a daily page 877 high plus twice 28 makes 933; with it at the top, a
  // weekly page 1270 wide plus twice 28 makes 1326. A change to the page sizes or the margin has
  // to be carried over here.
  const sizes = upright
    ? { daily: { width: 737, height: 933 }, weekly: { width: 1430, height: 922 } }
    : { daily: { width: 882, height: 1037 }, weekly: { width: 1326, height: 996 } }
  // The variant packs side and state into one string, such as `left:closed-eraser`, which
  // `PaletteScene` takes apart again.
  const scene = (kind: 'daily' | 'weekly', state: string): SnapScene => ({
    name: `palette_${edge}_${kind}_${state}`,
    ...sizes[kind],
    kind,
    data: 'sample',
    variant: `${edge}:${state}`,
    optIn: true,
  })
  const closed = ['pen', 'eraser', 'text', 'meal'].map((tool) => scene(kinds[0], `closed-${tool}`))
  // Two open and four closed scenes for a side, 24 for the four sides together.
  return [...kinds.map((kind) => scene(kind, 'open')), ...closed]
})

export const scenes = drawnBy(PaletteScene, [
  { name: 'palette', width: 737, height: 933, variant: 'right:open' },
  { name: 'palette_en', width: 737, height: 933, variant: 'right:open', lang: 'en' },
  { name: 'palette_collapsed', width: 737, height: 933, variant: 'right:closed-pen' },
  ...paletteScenes,
])

const pageSizes: Readonly<Record<PageKind, Size>> = {
  daily: { width: 560, height: 877 },
  weekly: { width: 1270, height: 811 },
  monthly: { width: 1270, height: 811 },
}
const MARGIN = 28
/** Large enough that the palette always has room on its side. */
const endless = { x: -4000, y: -4000, width: 12_000, height: 12_000 }
/**
 * From the word in a scene's name to the tool's name in the store. A pen has no entry and falls
 * through to the highlighter.
 */
const tools: Readonly<Record<string, string>> = { eraser: 'eraser', text: 'note', meal: 'meal' }

function PaletteScene({ scene: { kind = 'daily', variant = '' } }: { scene: SnapScene }) {
  // `left:closed-eraser` gives the side `left` and the state `closed-eraser`. An empty variant
  // gives an open palette at the right.
  const [wanted = '', state = 'open'] = variant.split(':')
  const edge: PaletteSide = isPaletteEdge(wanted) ? wanted : 'right'
  // Runs once, during the first render, so the stores are filled before the page, the rings and
  // the palette read them.
  const [planner] = useState(() => {
    const store = createPlannerStore()
    const { entry, data } = samplePlanner(currentLanguage())
    store.useMemoryBook(entry, data)
    const mirror = buildMirror(store.getState())
    // Replaces the whole mirror, so nothing from before stays in it. The nav is set to the scene's
    // kind because the mirror was built from a planner that knows nothing of the scene.
    mirrorStore.setState({ ...mirror, ready: true, nav: { ...mirror.nav, kind, front: null } }, true)
    const [pen] = data.prefs.categories
    // The part after the dash names the tool. `open` has no dash, so it ends at the highlighter as
    // well.
    sharedStore.setState({ kind, category: pen?.id ?? 0, tool: tools[state.split('-')[1] ?? ''] ?? 'highlighter' })
    return store
  })

  // Null until the palette has been laid out and reports its size through `onSize`. The scene is
  // not ready before that, since the page may still move.
  const [size, setSize] = useState<Size | null>(null)
  useSnapReady(size !== null)
  const page = { x: 0, y: 0, ...pageSizes[kind] }
  const place = size && placePaletteBeside(size, page, endless, edge, kind)
  // Takes in the palette's full frame even when only the handle is drawn, so the page stays in the
  // same place whether the palette is open or closed.
  const around = unionOf([page, ringStripRect(page, kind), ...(place ? [place.frame] : [])])
  // Moves a rectangle so that the union starts one margin from the window's corner. If the union
  // began at x -40, the page at 0 would come to 0 + 40 + 28 = 68.
  const shifted = (rect: Rect): Rect => ({ ...rect, x: rect.x - around.x + MARGIN, y: rect.y - around.y + MARGIN })
  const open = state === 'open'
  // The handle's place is worked out from the full frame, so it needs the measured size too.
  const card = place && shifted(open ? place.frame : paletteHandleRect(place.frame, place.side))
  const paper = shifted(page)

  // While there is no card, the palette is laid out far to the left in a box of 1600 by 1600,
  // where it is out of sight and has room to take its own size.
  return (
    <PlannerStoreContext value={planner}>
      <PaperViewContext value={plainPaper}>
        <PageFrameContext value={paper}>
          <div style={{ position: 'fixed', inset: 0, background: '#d9d9d9' }} />
          <PageFace kind={kind} day={sampleDay} week={sampleDay} front={null} interactive={false} />
          <DeskRings kind={kind} page={fitPage(kind, paper)} />
          <div
            style={{
              position: 'fixed',
              ...(card
                ? { left: card.x, top: card.y, width: card.width, height: card.height }
                : { left: -5000, top: 0, width: 1600, height: 1600 }),
            }}
          >
            <PaletteStage side={place?.side ?? edge} room={endless} open={open} onSize={setSize} />
          </div>
        </PageFrameContext>
      </PaperViewContext>
    </PlannerStoreContext>
  )
}

/**
 * The smallest rectangle around all the given ones. The list must not be empty, or the edges would
 * be infinite.
 */
function unionOf(rects: readonly Rect[]): Rect {
  const x = Math.min(...rects.map((rect) => rect.x))
  const y = Math.min(...rects.map((rect) => rect.y))
  // Measured from the furthest right edge, not from the widest rectangle: one from 0 to 560 and
  // one from 580 to 680 give 680.
  const width = Math.max(...rects.map(rectRight)) - x
  return { x, y, width, height: Math.max(...rects.map(rectBottom)) - y }
}
