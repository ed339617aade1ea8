// The cover on the card of a planner, as it really is, with what is stuck on it.
import type { Size } from '../../core/base/rect.ts'
import { coverFaceLayout } from '../../core/front/layout.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { translate } from '../../core/texts/translate.ts'
import { useCoverPictures } from '../../paper/cover/pictures/cache.ts'
import { coverYearsText } from '../../paper/front/period-text.ts'
import { StandardCoverFace } from '../../paper/front/standard-cover.tsx'
import type { CoverStillItemsProps } from '../../paper/pads/cover/cover-item.tsx'
import { onFirstNeed } from '../../ui/first-need.tsx'
import type { CardCover } from './planners.ts'

/**
 * The code for the stuck items is loaded by a dynamic import. The second function tells from the
 * props whether it is needed: a cover with an empty list does not ask for it. The view below draws
 * the face live from the summary's cover, with these items inside, and falls back to a picture of
 * the face when there is no cover.
 */
const StillItems = onFirstNeed<CoverStillItemsProps>(
  async () => (await import('../../paper/pads/cover/cover-item.tsx')).CoverStillItems,
  ({ items }) => items.length > 0,
)

/**
 * `cover` is null when the summary has none. The outer box keeps the same size either way, so the
 * two forms can take each other's place without moving the card.
 */
export function CardCoverView({ entry, cover, size }: { entry: BookEntry; cover: CardCover | null; size: Size }) {
  const { width, height } = size
  const { W, H } = coverFaceLayout('daily')
  // The smaller ratio lets the whole face fit. A face of 400 by 500 in a room of 120 by 100 gives
  // min(0.3, 0.2) = 0.2, so it is drawn at 80 by 100 with a margin of 20 on either side.
  const scale = Math.min(width / W, height / H)
  // CSS `scale` does not change the room an element takes in the layout. That is why the outer box
  // gets the scaled size, while the inner one is laid out at full W by H and shrunk from its top
  // left corner.
  return (
    <div
      className="dh-face"
      role="img"
      aria-label={translate('{name} 표지', { name: entry.name })}
      style={{ width: W * scale, height: H * scale, marginInline: (width - W * scale) / 2 }}
    >
      {cover ? (
        <div style={{ width: W, height: H, scale, transformOrigin: '0 0' }}>
          <StandardCoverFace
            {...cover}
            kind="daily"
            name={entry.name}
            years={coverYearsText(entry)}
            period={cover.title.period ? plannerPeriodLabel(entry) : undefined}
            concept={entry.cover}
            printing
          >
            <StillItems items={cover.items} kind="daily" accent={paletteColour(entry.cover).accent} />
          </StandardCoverFace>
        </div>
      ) : (
        <CardCoverFace entry={entry} />
      )}
    </div>
  )
}

/**
 * A component of its own, so that useCoverPictures runs only for a card without a cover to draw.
 */
function CardCoverFace({ entry }: { entry: BookEntry }) {
  const { face } = useCoverPictures(entry)
  // As long as there is no face, no image is put in and the box stays empty.
  return face && <img alt="" draggable={false} src={face} style={{ display: 'block', width: '100%', height: '100%' }} />
}
