// The hidden canvas in which pages are laid out for their pictures, exactly as they lie in the window.

import { useLayoutEffect, useMemo, useRef } from 'react'
import { useStore } from 'zustand'
import { PaperViewContext, usePaperView } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import type { CaptureSurface, PageCaptureCache } from './capture-cache.ts'
import './capture-canvas.css'

export function CaptureCanvas({ snapshots }: { snapshots: PageCaptureCache }) {
  const { pages, generation, geometry } = useStore(snapshots.mounts)
  const canvas = useRef<CaptureSurface>(null)
  const view = usePaperView()
  // Beside whole rings the page itself has none; its picture covers a part of them and has to show it.
  const still = useMemo(() => ({ ...view, strands: view.strands === 'live' ? 'still' : 'always' }) as const, [view])
  const shown = geometry !== null

  useLayoutEffect(() => {
    const surface = canvas.current
    if (!surface) return
    surface.layoutSubtree = true
    snapshots.attach(surface)
    return () => snapshots.attach(null)
  }, [snapshots, shown])
  useLayoutEffect(() => snapshots.mountedCommitted(generation), [snapshots, generation])

  if (!geometry) return null
  const { x, y, width, height, pixelWidth, pixelHeight } = geometry
  return (
    <canvas
      ref={canvas}
      className="bk-capture"
      inert
      aria-hidden
      width={pixelWidth}
      height={pixelHeight}
      style={{ left: x, top: y, width, height }}
    >
      <PaperViewContext value={still}>
        {pages.map(({ key, position: { kind, day, week, front, slot } }) => (
          <div key={key} data-snap-key={key} style={{ width, height }}>
            <div className="bk-capture-window" style={{ left: -x, top: -y }}>
              <PageFace kind={kind} day={day} week={week} front={front} slot={slot} interactive={false} tabs />
            </div>
          </div>
        ))}
      </PaperViewContext>
    </canvas>
  )
}
