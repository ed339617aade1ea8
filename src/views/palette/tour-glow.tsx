// The palette during a tour: it takes no presses, the buttons that a step speaks of glow, and it tells where they are.
import { useEffect } from 'react'
import { createPortal } from 'react-dom'
import { PALETTE_FRAMES_MSG, type PaletteFrames, TOUR_GLOW_TARGETS } from '../../core/tours/desktop/topics.ts'
import { grownRect } from '../../core/tours/shapes.ts'
import type { PaletteSide } from '../../core/window/palette-edge.ts'
import { busPost } from '../../store/shared/bus.ts'
import { paletteFramesStore, useSharedTour } from '../../store/tours/palette.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { markedRect, useMeasured } from '../tours/anchors.ts'
import './tour-glow.css'

/**
 * Kept outside the component so that the same function is handed to the measuring hook on every
 * render. The origin is the place of this window on the screen.
 */
const measure = () => ({
  origin: { x: screenX, y: screenY },
  buttons: TOUR_GLOW_TARGETS.flatMap((id) => {
    // A target that has no rect now is dropped from the list, so it gets neither a frame nor a
    // glow.
    const rect = markedRect(id)
    return rect ? [{ id, rect }] : []
  }),
})

interface GlowProps {
  readonly side: PaletteSide
  readonly ownWindow: boolean
}

/**
 * The hook runs on every render, but Glow is mounted, and measures, only while there is a shared
 * tour.
 */
export const PaletteTourGlow = (props: GlowProps) => useSharedTour() && <Glow {...props} />

function Glow({ side, ownWindow }: GlowProps) {
  const { running = false, glow = [] } = useSharedTour() ?? {}
  const { origin, buttons } = useMeasured(measure, 400)
  useEffect(() => {
    // Adding the origin turns places in the window into places on the screen: a button at x 20 in
    // a window at x 100 is told as x 120.
    const onScreen = buttons.map(({ id, rect }) => [id, { ...rect, x: rect.x + origin.x, y: rect.y + origin.y }])
    const palette: PaletteFrames = { frames: Object.fromEntries(onScreen), side }
    // The bus passes over the window that speaks.
    if (ownWindow) busPost(PALETTE_FRAMES_MSG, palette)
    else paletteFramesStore.setState({ palette })
  }, [origin, buttons, side, ownWindow])
  // The layer covers the palette as blocking only in its own window and while the tour runs; the
  // glow itself needs neither.
  return createPortal(
    <div
      data-tour-layer
      className={`pal-tour ${ownWindow && running ? 'blocking' : ''}`}
      style={{ zIndex: LAYERS.tour - 1 }}
      onContextMenu={(event) => event.preventDefault()}
    >
      {buttons.map(({ id, rect }) => {
        const { x, y, width, height } = grownRect(rect, 4)
        return (
          glow.includes(id) && (
            <i key={id} className="tour-glow" data-glow={id} style={{ left: x, top: y, width, height }} />
          )
        )
      })}
    </div>,
    document.body,
  )
}
