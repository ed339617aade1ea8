// The phases of a page turn side by side, as the curl draws them.
import { useEffect, useMemo, useRef, useState } from 'react'
import { bindingEdgeOf, fitPageRect } from '../../core/page/sizes.ts'
import type { Rect, Point } from '../../core/base/rect.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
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

export const scenes = drawnBy(TurnScene, [
  { name: 'turn', width: 1400, height: 1100, kind: 'daily' },
  { name: 'turn_blank', width: 1400, height: 1100, kind: 'daily', data: 'blank' },
  { name: 'turn_back', width: 1400, height: 1100, kind: 'daily', variant: 'backward' },
  { name: 'turn_pull', width: 1400, height: 1100, kind: 'daily', variant: 'pull' },
  { name: 'turn_weekly', width: 1400, height: 1830, kind: 'weekly' },
  { name: 'turn_weekly_back', width: 1400, height: 1830, kind: 'weekly', variant: 'backward' },
  { name: 'turn_weekly_pull', width: 1400, height: 1830, kind: 'weekly', variant: 'pull' },
])

const view: PaperView = { ...plainPaper, strands: 'always' }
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

function fingersOf(frame: CurlFrame, variant: string): Point[] {
  if (variant === 'pull') return pulls.map(([x, y]) => makePoint(x * frame.W, y * frame.H))
  return turnFingers(frame, variant !== 'backward', PHASES + 2).slice(1, -1)
}

function TurnScene({ scene }: { scene: SnapScene }) {
  const { kind = 'daily' } = scene
  const planner = useSamplePlanner(kind)
  const columns = kind === 'daily' ? 4 : 2
  const width = (scene.width - GAP * (columns + 1)) / columns
  const room = useMemo(() => {
    const page = fitPageRect(kind, { x: 0, y: 0, width, height: scene.height }, 1)
    return { x: 0, y: 0, width: page.width, height: page.height }
  }, [kind, width, scene.height])

  const [tools] = useState(createTools)
  const sheet = useRef<HTMLDivElement>(null)
  const [drawn, setDrawn] = useState(false)
  useEffect(() => {
    const phases = [...(sheet.current?.children ?? [])] as HTMLCanvasElement[]
    if (tools) void drawPhases(tools, scene, room, phases).then(setDrawn)
  }, [tools, scene, room])
  useSnapReady(drawn)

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
          gap: GAP,
          padding: GAP,
          boxSizing: 'border-box',
        }}
      >
        {Array.from({ length: PHASES }, (_, index) => (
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

function createTools() {
  const canvas = document.createElement('canvas')
  const gl = PageCurlRenderer.create(canvas, { allowSoftware: true })
  return gl && { canvas, gl, snapshots: new PageCaptureCache(gl, positionKey) }
}

async function drawPhases(
  { canvas, gl, snapshots }: NonNullable<ReturnType<typeof createTools>>,
  { kind = 'daily', variant = 'forward', data }: SnapScene,
  room: Rect,
  phases: readonly HTMLCanvasElement[],
): Promise<boolean> {
  const [pixelWidth, pixelHeight] = [room.width, room.height].map((side) => Math.round(side * devicePixelRatio))
  snapshots.setGeometry({ ...room, pixelWidth: pixelWidth!, pixelHeight: pixelHeight! })
  const pageOf = (day: string): PagePosition => ({ kind, day, week: day, front: null })
  const days = [sampleDay, kind === 'weekly' ? nextWeek : sampleEmptyDay]
  const [top, under] = await snapshots.capture((data === 'blank' ? days.toReversed() : days).map(pageOf))
  if (!top || !under || !gl.waitReady()) {
    console.error('the pages could not be pictured', snapshots.lastError)
    return false
  }
  canvas.width = pixelWidth!
  canvas.height = pixelHeight!
  const frame = new CurlFrame(bindingEdgeOf(kind), room)
  for (const [index, finger] of fingersOf(frame, variant).entries()) {
    gl.draw(frame, frame.fold(finger), top, under, canvas)
    phases[index]?.getContext('2d')?.drawImage(canvas, 0, 0)
  }
  return true
}
