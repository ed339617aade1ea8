// The phases of a page turn side by side, as the curl draws them.
import { useEffect, useMemo, useRef, useState } from 'react'
import { bindingEdgeOf, fitPageRect } from '../../core/page/sizes.ts'
import type { Rect, Point } from '../../core/base/rect.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { pad2 } from '../../core/base/text.ts'
import { curlFrameStats } from '../../book/curl/frame-stats.ts'
import { turnFingers } from '../../book/curl/glide.ts'
import { CurlFrame } from '../../book/curl/page-fold.ts'
import { makePoint } from '../../book/curl/vectors.ts'
import { PageCurlRenderer } from '../../book/gpu/renderer.ts'
import { CaptureCanvas } from '../../book/snapshots/capture-canvas.tsx'
import { PageCaptureCache } from '../../book/snapshots/capture-cache.ts'
import { PageFrameContext, PaperViewContext, plainPaper, type PaperView } from '../../paper/frame/page-context.ts'
import { sampleDay, sampleEmptyDay } from '../../paper/sample-planner.ts'
import { positionKey, type PagePosition } from '../../store/nav/position.ts'
import { PlannerStoreContext } from '../../store/planner-store.ts'
import { useSamplePlanner } from './page-scene.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/** One frame of a turn fills the window, and what was measured in it goes to the log. */
const CHECKED_FRAMES = 12
/**
 * Twelve frames for each of two kinds make 24 scenes, with variants from curl:0 to curl:11.
 */
const curlScenes = (['daily', 'weekly'] as const).flatMap((kind) =>
  Array.from({ length: CHECKED_FRAMES }, (_, frame): SnapScene => {
    const size = kind === 'daily' ? { width: 639, height: 1000 } : { width: 1000, height: 639 }
    return { name: `curl_${kind}_${pad2(frame)}`, ...size, kind, variant: `curl:${frame}`, optIn: true }
  }),
)
/**
 * Gives null for any variant that is not a checked frame. Frame 0 is a real frame, so callers must
 * compare with null and not test for truth.
 */
const checkedFrame = (variant = '') => (variant.startsWith('curl:') ? Number(variant.slice('curl:'.length)) : null)

export const scenes = drawnBy(TurnScene, [
  { name: 'turn', width: 1400, height: 1100, kind: 'daily' },
  { name: 'turn_blank', width: 1400, height: 1100, kind: 'daily', data: 'blank' },
  { name: 'turn_back', width: 1400, height: 1100, kind: 'daily', variant: 'backward' },
  { name: 'turn_pull', width: 1400, height: 1100, kind: 'daily', variant: 'pull' },
  { name: 'turn_weekly', width: 1400, height: 1830, kind: 'weekly' },
  { name: 'turn_weekly_back', width: 1400, height: 1830, kind: 'weekly', variant: 'backward' },
  { name: 'turn_weekly_pull', width: 1400, height: 1830, kind: 'weekly', variant: 'pull' },
  ...curlScenes,
])

const view: PaperView = { ...plainPaper, strands: 'always' }
/**
 * The number of canvases in a scene that shows several phases. The list of pulls below has as many
 * entries, since each point is drawn on the canvas with the same index.
 */
const PHASES = 8
const nextWeek = '2026-04-08'
const GAP = 16

/** Where a hand may hold the free corner, in parts of the page. */
const pulls = [
  [0.96, 0.98],
  [0.9, 0.96],
  [0.8, 0.7],
  [0.6, 0.95],
  [0.4, 0.6],
  [0.3, 1.1],
  [0, 0.9],
  [-0.5, 0.95],
] as const

/**
 * Gives the places of the finger, one for each canvas: a single one for a checked frame, the fixed
 * pulls, or a turn forward or backward.
 */
function fingersOf(frame: CurlFrame, variant: string): Point[] {
  const checked = checkedFrame(variant)
  // The whole turn is worked out and one point cut from it, still as a list: for curl:5 that is
  // slice(5, 6). The place of a frame thus depends on the full count of 12.
  if (checked !== null) return turnFingers(frame, true, CHECKED_FRAMES).slice(checked, checked + 1)
  // The pulls are parts of the page, so they are scaled to its size. Values above 1 or below 0 put
  // the finger outside it.
  if (variant === 'pull') return pulls.map(([x, y]) => makePoint(x * frame.W, y * frame.H))
  // Two points more than there are canvases are asked for, and the first and last are dropped, so
  // the ends of the turn take up no canvas.
  return turnFingers(frame, variant !== 'backward', PHASES + 2).slice(1, -1)
}

function TurnScene({ scene }: { scene: SnapScene }) {
  const { kind = 'daily' } = scene
  const planner = useSamplePlanner(kind)
  const alone = checkedFrame(scene.variant) !== null
  const [columns, gap] = alone ? [1, 0] : [kind === 'daily' ? 4 : 2, GAP]
  // There is a gap on both outer sides as well as between columns. Daily pages get (1400 - 16 * 5)
  // / 4 = 330 each, weekly ones (1400 - 16 * 3) / 2 = 676.
  const width = (scene.width - gap * (columns + 1)) / columns
  // Only the fitted size is kept; the page itself starts at 0, 0. The effect below depends on this
  // object, so without the memo each render, even the one after drawing, would start the drawing
  // again.
  const room = useMemo(() => {
    const page = fitPageRect(kind, { x: 0, y: 0, width, height: scene.height }, 1)
    return { x: 0, y: 0, width: page.width, height: page.height }
  }, [kind, width, scene.height])

  // Made once per mount, so that the capture canvas in the tree and the drawing share one cache.
  const [tools] = useState(createTools)
  const sheet = useRef<HTMLDivElement>(null)
  const [drawn, setDrawn] = useState(false)
  useEffect(() => {
    // The children are the canvases in the order of their index. They exist by now, because
    // effects run after the elements are in the document.
    const phases = [...(sheet.current?.children ?? [])] as HTMLCanvasElement[]
    if (tools) void drawPhases(tools, scene, room, phases).then(() => setDrawn(true))
    else console.error('[curl snap] WebGL2 unavailable')
  }, [tools, scene, room])
  // Without WebGL2 nothing will ever be drawn, so the scene counts as ready at once instead of
  // waiting for it.
  useSnapReady(drawn || !tools)

  return (
    <PlannerStoreContext value={planner}>
      <PaperViewContext value={view}>
        <PageFrameContext value={room}>{tools && <CaptureCanvas snapshots={tools.snapshots} />}</PageFrameContext>
      </PaperViewContext>
      <div
        ref={sheet}
        style={{
          position: 'fixed',
          inset: 0,
          zIndex: 1,
          background: '#dcd9d2',
          display: 'flex',
          flexWrap: 'wrap',
          gap,
          padding: gap,
          boxSizing: 'border-box',
        }}
      >
        {Array.from({ length: alone ? 1 : PHASES }, (_, index) => (
          <canvas
            key={index}
            width={Math.round(room.width * devicePixelRatio)}
            height={Math.round(room.height * devicePixelRatio)}
            style={{ width: room.width, height: room.height }}
          />
        ))}
      </div>
    </PlannerStoreContext>
  )
}

/**
 * The canvas never enters the document. One renderer draws every phase on it, and the result is
 * copied to the visible canvases. Without a renderer the result is empty, and the scene checks for
 * that.
 */
function createTools() {
  const canvas = document.createElement('canvas')
  const gl = PageCurlRenderer.create(canvas, { allowSoftware: true })
  return gl && { canvas, gl, snapshots: new PageCaptureCache(gl, positionKey) }
}

async function drawPhases(
  { canvas, gl, snapshots }: NonNullable<ReturnType<typeof createTools>>,
  { name, kind = 'daily', variant = 'forward', data }: SnapScene,
  room: Rect,
  phases: readonly HTMLCanvasElement[],
): Promise<void> {
  // The visible canvases round their sides in the same way. Both must agree, since the copy below
  // is made without scaling.
  const [pixelWidth, pixelHeight] = [room.width, room.height].map((side) => Math.round(side * devicePixelRatio))
  snapshots.setGeometry({ ...room, pixelWidth: pixelWidth!, pixelHeight: pixelHeight! })
  const pageOf = (day: string): PagePosition => ({ kind, day, week: day, front: null })
  // The first page lies on top and the second under it. The blank scene swaps them, so the empty
  // day is the one that turns.
  const days = [sampleDay, kind === 'weekly' ? nextWeek : sampleEmptyDay]
  const [top, under] = await snapshots.capture((data === 'blank' ? days.toReversed() : days).map(pageOf))
  // This ends the function without throwing, so the caller still marks the scene as drawn; it then
  // shows empty canvases and the reason is in the log.
  if (!top || !under || !gl.waitReady()) return console.error(`[curl snap] page capture failed: ${snapshots.lastError}`)
  canvas.width = pixelWidth!
  canvas.height = pixelHeight!
  const frame = new CurlFrame(bindingEdgeOf(kind), room)
  // Nothing in this loop may wait. The shared canvas is overwritten by the next phase, and what
  // WebGL has drawn may be gone once control returns to the browser, so each phase is copied
  // straight after it is drawn.
  for (const [index, finger] of fingersOf(frame, variant).entries()) {
    const [fold, surface] = [frame.fold(finger), phases[index]!.getContext('2d')!]
    gl.draw(frame, fold, top, under, canvas)
    surface.drawImage(canvas, 0, 0)
    // Only a checked frame is measured; the side by side scenes skip the reading of pixels.
    if (checkedFrame(variant) === null) continue
    // The pixels come from the copy, because getImageData belongs to the 2D context and the shared
    // canvas has a WebGL one.
    const { data: pixels, width, height } = surface.getImageData(0, 0, canvas.width, canvas.height)
    console.warn(
      `[curl check] ${JSON.stringify({ shot: name, ...curlFrameStats(pixels, width, height, frame, fold) })}`,
    )
  }
}
