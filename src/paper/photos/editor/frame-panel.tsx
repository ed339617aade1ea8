// The second step: the photo as it will lie on the paper, and its frame, tone and caption.
import { useRef } from 'react'
import { flushSync } from 'react-dom'
import type { StoredImage } from '../../../core/images/stored.ts'
import { frameColour, frameGeometry } from '../../../core/photos/frames.ts'
import {
  DIARY_PHOTO_FRAMES,
  PHOTO_LIMITS,
  photoCaption,
  storedTone,
  toneIn,
  tonesOf,
} from '../../../core/photos/record.ts'
import { photoText } from '../../../core/photos/texts.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { FormField } from '../../../ui/controls/fields.tsx'
import { Radios } from '../../../ui/controls/radios.tsx'
import { BEGINS_WRITING } from '../../../ui/input/press.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { PhotoFrameArt, type PhotoFrameArtProps } from '../frame-art.tsx'
import type { PhotoLook } from '../job.ts'

interface FramePanelProps {
  readonly picture: StoredImage
  readonly look: PhotoLook
  readonly day: DayKey | null
  /**
   * Carries only what changed, and never the crop, which belongs to the step before.
   */
  readonly onChange: (change: Partial<Omit<PhotoLook, 'cr'>>) => void
}

/**
 * Holds no choice of its own: each pick goes out through `onChange` and comes back in `look`.
 */
export function FramePanel({ picture, look: { cr, fr, ft, cap }, day, onChange }: FramePanelProps) {
  // Shared by the preview and the tiles, so that every tile shows this very photo and crop in its
  // own frame.
  const photo = { picture, cr, day }
  const caption = photoText('frame.caption')
  // Null unless the frame is `instant`, since only then is the caption field drawn.
  const field = useRef<HTMLTextAreaElement>(null)
  // The words under a photo are written at once, but for whoever has no other keyboard than one that covers the frames.
  const writeCaption = () => void (isTouchForm() || field.current?.focus())
  return (
    <div className="frame-panel">
      <div
        className="frame-preview"
        role="img"
        aria-label={photoText('a11y.photo', { frame: photoText(`frame.${fr}`) })}
      >
        <FittedPhoto {...photo} fr={fr} tone={ft} cap={cap} />
      </div>
      <Radios
        label={photoText('photo.frame')}
        className="frame-tiles"
        options={DIARY_PHOTO_FRAMES}
        value={fr}
        onPick={(frame, how) => {
          // The new frame must be on the screen before the next line runs. Coming from another
          // frame, the caption field does not exist until `instant` is drawn, and without the
          // flush there would be nothing to focus.
          flushSync(() => onChange({ fr: frame }))
          // Only a press leads on to the caption. Whoever walks the frames by keys keeps the focus
          // on the radios and can go on to the next one. For frames without a caption the call
          // finds no field and does nothing.
          if (how === 'press') writeCaption()
        }}
        draw={(frame) => (
          <>
            <span>
              <FittedPhoto {...photo} fr={frame} tone={null} still />
            </span>
            {photoText(`frame.${frame}`)}
          </>
        )}
        buttonOf={(frame) => ({
          'aria-label': photoText(`frame.${frame}`),
          ...(frame === 'instant' && !isTouchForm() && BEGINS_WRITING),
        })}
      />
      <div className="frame-details">
        {tonesOf(fr).length > 0 && (
          <Radios
            label={photoText('photo.tone')}
            className="frame-tones"
            options={tonesOf(fr)}
            value={toneIn(fr, ft)}
            onPick={(tone) => onChange({ ft: storedTone(fr, tone) })}
            draw={(tone) => <i title={photoText(`tone.${tone}`)} style={{ background: frameColour(fr, tone) }} />}
            buttonOf={(tone) => ({ 'aria-label': photoText(`tone.${tone}`) })}
          />
        )}
        {fr === 'instant' && (
          <FormField
            autoFocus={!isTouchForm()}
            className="frame-caption"
            field={field}
            label={caption}
            placeholder={caption}
            value={cap}
            maxLength={PHOTO_LIMITS.cap}
            onChange={(text) => onChange({ cap: photoCaption(text) })}
            onEnter={() => field.current?.blur()}
          />
        )}
      </div>
    </div>
  )
}

/**
 * Every photo here is drawn at this width and then scaled by its `viewBox`. Borders, caption and
 * shadow therefore keep the same proportions in a small tile as in the large preview.
 */
const DRAWN_WIDTH = 420

/** As large as its holder lets it be. */
function FittedPhoto(props: Omit<PhotoFrameArtProps, 'w' | 'h'> & Pick<PhotoLook, 'cr'>) {
  // The height follows from the frame and the shape of the crop: a crop of 300 by 200 hands over
  // 1.5. The same height must go to the `viewBox`, the holder and the art, or the photo would be
  // cut off or leave a gap.
  const { h } = frameGeometry(props.fr, DRAWN_WIDTH, props.cr.w / props.cr.h)
  return (
    <svg className="frame-fitted" viewBox={`0 0 ${DRAWN_WIDTH} ${h}`}>
      <foreignObject width={DRAWN_WIDTH} height={h}>
        <PhotoFrameArt {...props} w={DRAWN_WIDTH} h={h} />
      </foreignObject>
    </svg>
  )
}
