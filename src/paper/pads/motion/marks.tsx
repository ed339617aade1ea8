// What is drawn only while a pad or sticker is carried.
import { lookupPackItem } from '../../../core/art/lookup.ts'
import type { Rect } from '../../../core/base/rect.ts'
import { curlScale } from '../../../core/pads/motion-style.ts'
import { PAD_MOTION } from '../../../core/pads/motion.ts'

/**
 * Exported because the sticker draws its own refusal frame with it.
 */
export const REFUSAL_RED = 'rgba(214, 72, 64, 0.85)'

interface PeelCornerProps {
  readonly side: number
  readonly left?: boolean
  readonly curl: number
  readonly look: string | null
}

/** The lower corner of a lifted pad shows the back of its paper. */
export function PeelCorner({ side, left = false, curl, look }: PeelCornerProps) {
  // A look that is null or not found counts as a plain pad with square corners.
  const { shape, corner = 0 } = lookupPackItem(look, 'pad') ?? {}
  // The curl is made for a straight lower corner, so a pad with a shape of its own goes without.
  if (shape) return null
  const size = side * PAD_MOTION.pad.curl.drawer
  // The corner is given in thousandths of the side and stops at half of it: on a side of 400, 50
  // gives 20px, while 600 would give 240 and is held at 200.
  const round = `${Math.min((corner * side) / 1000, side / 2)}px`
  // The outer box cuts the curl to the round corner of the pad. The inner one scales from that
  // same corner, and its gradient is clear up to the middle, so the paper shows in the half next
  // to the corner.
  return (
    <div
      style={{
        position: 'absolute',
        [left ? 'left' : 'right']: 0,
        bottom: 0,
        width: size,
        height: size,
        overflow: 'hidden',
        [left ? 'borderBottomLeftRadius' : 'borderBottomRightRadius']: round,
        pointerEvents: 'none',
        zIndex: 3,
      }}
    >
      <div
        data-fx-curl=""
        style={{
          height: '100%',
          transform: curlScale(curl),
          transformOrigin: left ? '0 100%' : '100% 100%',
          [left ? 'borderTopRightRadius' : 'borderTopLeftRadius']: '70% 20%',
          background:
            `linear-gradient(${left ? 225 : 135}deg, transparent 49%, rgba(0, 0, 0, 0.1) 50%, ` +
            'rgba(250, 248, 242, 0.98) 56%, rgba(226, 222, 212, 0.98) 100%)',
        }}
      />
    </div>
  )
}

/** Where an item will land. Its line looks the same at any scale `u`. */
export function LandingOutline({ box, u = 1, round = false }: { box: Rect; u?: number; round?: boolean }) {
  // Dividing by the scale undoes it: at 0.5 the line is 3 units wide and is seen as 1.5. The line
  // lies inside the box, so the outline is exactly as large as the landing place. The round
  // corners are a share of the box and grow with it.
  return (
    <div
      data-paper-landing=""
      style={{
        position: 'absolute',
        boxSizing: 'border-box',
        left: box.x,
        top: box.y,
        width: box.width,
        height: box.height,
        border: `${1.5 / u}px dashed rgba(43, 43, 47, 0.45)`,
        borderRadius: round ? '18%' : 3 / u,
        background: 'rgba(43, 43, 47, 0.08)',
        pointerEvents: 'none',
        zIndex: 19,
      }}
    />
  )
}
