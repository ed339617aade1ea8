// Below the stage: the ruler that straightens, the aspects, turning and mirroring.
import { type PointerEvent, useRef } from 'react'
import { sameJson } from '../../../core/base/same.ts'
import {
  defaultPhotoCrop,
  flipCrop,
  rotateCropQuarter,
  setCropAspect,
  tiltCrop,
  tiltCropBy,
} from '../../../core/photos/crop.ts'
import { CROP_ASPECTS, MOST_STRAIGHTENING, type PhotoCrop } from '../../../core/photos/record.ts'
import { photoText } from '../../../core/photos/texts.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { Radios } from '../../../ui/controls/radios.tsx'
import type { CropEditing } from './crop-history.ts'
import { sliderStep } from './slider-keys.ts'

/**
 * The keys are also the ends of the text keys, as in `crop.rotate`, so a new glyph needs a text of
 * that name.
 */
const GLYPHS = {
  rotate:
    'M11 10h7a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2h-7a2 2 0 0 1-2-2v-7a2 2 0 0 1 2-2zM14 4H9a5 5 0 0 0-5 5v3M1.5 9.5 4 12l2.5-2.5',
  flip: 'M12 3v2m0 3v2m0 3v2m0 3v2M8.5 7v10H3zM15.5 7v10H21z',
  reset: 'M4 5v5h5M4.5 10A8 8 0 1 1 5 15.5',
}

export function CropTools({ editing }: { editing: CropEditing }) {
  const { crop, W, H, change } = editing
  // What reset returns to. Its button is drawn only while the crop differs from this, and
  // resetting is a change like the others, so it can be undone.
  const whole = defaultPhotoCrop(W, H)
  // `next` gets the crop as it is when the change is applied, so quick clicks build on each other.
  const button = (name: keyof typeof GLYPHS, next: (crop: PhotoCrop) => PhotoCrop) => (
    <button type="button" className="qm-ui" data-twice="" onClick={() => change(next)}>
      <svg viewBox="0 0 24 24" aria-hidden>
        <path d={GLYPHS[name]} />
      </svg>
      {photoText(`crop.${name}`)}
    </button>
  )
  return (
    <div className="crop-tools">
      <StraightenRuler editing={editing} />
      <Radios
        label={photoText('crop.aspect')}
        className="crop-aspects"
        options={CROP_ASPECTS}
        value={crop.ar}
        draw={(aspect) => photoText(`ar.${aspect}`)}
        buttonOf={(aspect) => ({ 'aria-label': photoText(`ar.${aspect}`) })}
        onPick={(aspect) => change((now) => setCropAspect(now, aspect, W, H))}
      />
      <div className="crop-buttons">
        {button('rotate', (now) => rotateCropQuarter(now, W, H))}
        {button('flip', (now) => flipCrop(now, W, H))}
        {!sameJson(crop, whole) && button('reset', () => whole)}
      </div>
    </div>
  )
}

/**
 * At 9 pixels a degree, a width of 300 shows about 33 degrees, some 16 to each side of the middle
 * mark.
 */
const RULER = { width: 300, height: 36, degreePx: 9 }
/**
 * The limit is stored in tenths of a degree, as the crop's angle is.
 */
const MOST_DEGREES = MOST_STRAIGHTENING / 10
/**
 * The one extra entry is the zero in the middle: a limit of 2 would give -2, -1, 0, 1, 2.
 */
const DEGREES = Array.from({ length: 2 * MOST_DEGREES + 1 }, (_, index) => index - MOST_DEGREES)

export function StraightenRuler({ editing: { crop, W, H, change } }: { editing: CropEditing }) {
  // A ref, since nothing drawn depends on it. `moved` tells whether this drag has already left its
  // step for undo.
  const drag = useRef<{ readonly x: number; readonly crop: PhotoCrop; moved: boolean } | null>(null)
  const angle = crop.a / 10
  // Gives the undo history a step of its own, unlike the later moves of a drag.
  const level = () => change((now) => tiltCropBy(now, 0, W, H))
  // Dragging right lowers the angle, so that the scale follows the finger: 18 pixels to the right
  // are 18 × 10 / 9 = 20 tenths, or 2 degrees less.
  const move = ({ clientX }: PointerEvent) => {
    const from = drag.current
    if (!from) return
    // From the crop at the press: what had to shrink on the way out grows again on the way back.
    const next = tiltCrop(from.crop, Math.round(from.crop.a - ((clientX - from.x) * 10) / RULER.degreePx), W, H)
    // A tenth of a degree is 0.9 pixels, so small moves may round to the same angle. Leaving here
    // also keeps the tick below from repeating while the angle rests at zero.
    if (next.a === crop.a) return
    if (next.a === 0) hapticFeedback.tick()
    // The first change of a drag is recorded, with the crop from before it, and the later ones are
    // passing. One undo thus takes back the whole drag. Were the first passing too, there would be
    // nothing to undo.
    change(() => next, from.moved)
    from.moved = true
  }
  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={photoText('crop.straighten')}
      aria-valuemin={-MOST_DEGREES}
      aria-valuemax={MOST_DEGREES}
      aria-valuenow={angle}
      aria-valuetext={photoText('crop.degrees', { n: angle.toFixed(1) })}
      className="qm-ui crop-ruler"
      onPointerDown={(event) => {
        if (event.button !== 0) return
        // Moves keep arriving when the pointer leaves the ruler, and the drag ends when the
        // capture is lost, however that happens.
        event.currentTarget.setPointerCapture(event.pointerId)
        drag.current = { x: event.clientX, crop, moved: false }
      }}
      onPointerMove={move}
      onLostPointerCapture={() => (drag.current = null)}
      onDoubleClick={level}
      onKeyDown={(event) => {
        // In tenths: an arrow step of 1 is 0.1°, with Shift 1°.
        const step = sliderStep(event) * (event.shiftKey ? 10 : 1)
        // `tiltCropBy` is given the angle to reach and not the difference, hence the sum here and
        // the plain 0 in `level`.
        if (step) change((now) => tiltCropBy(now, now.a + step, W, H))
        else if (event.key === 'Home') level()
      }}
    >
      <b className={angle ? 'accent' : undefined}>{photoText('crop.degrees', { n: String(angle) })}</b>
      <svg width={RULER.width} height={RULER.height} aria-hidden>
        <g transform={`translate(${RULER.width / 2 - angle * RULER.degreePx})`}>
          {DEGREES.map((degree) => (
            <g
              key={degree}
              className={degree ? undefined : 'accent'}
              transform={`translate(${degree * RULER.degreePx})`}
            >
              <path d={degree % 5 ? 'M0 10v8' : 'M0 6v14'} />
              {degree % 15 === 0 && <text y={33}>{degree}</text>}
            </g>
          ))}
        </g>
        <path className="accent" d={`M${RULER.width / 2} 1v21`} strokeWidth={2} />
      </svg>
    </div>
  )
}
