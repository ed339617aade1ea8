// What fills a standard cover: a band of cloth in the planner's colour, a photo, or paper with a pattern.

import type { CSSProperties } from 'react'
import type { CoverArt, CoverPattern } from '../../core/cover/design.ts'
import { type CoverCrop, coverPhotoFrame, type CoverPhoto, cropImageStyle } from '../../core/cover/photo.ts'
import { coverFaceLayout } from '../../core/front/layout.ts'
import { hexWithAlpha, paletteColour } from '../../core/page/colours.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { PaperGrain } from '../frame/paper-sheet.tsx'
import { ClothWeave } from './book-cloth.tsx'
import { imageDataUrl } from '../../core/images/stored.ts'

/**
 * Chooses and draws the material of a standard cover. `ClassicCoverArt` picks one of three fills
 * by the kind of art, and a photo cover whose photo is absent falls through to the cloth band. The
 * photo and the cloth take their place from the page kind, whereas the pattern fills the `artRect`
 * it is given. `grain` adds surface effects to cloth and pattern; the photo ignores it.
 */
export interface ClassicCoverArtProps {
  readonly kind: PageKind
  readonly art: CoverArt
  /** Without it a photo cover shows its colour. */
  readonly photo: { readonly photo: CoverPhoto; readonly crop: CoverCrop | null } | null
  /** The planner's cover colour. */
  readonly concept: number
  /** Whether the material shows: grain, weave and light. */
  readonly grain: boolean
  readonly artRect: Rect
}

export function ClassicCoverArt({ kind, art, photo, concept, grain, artRect }: ClassicCoverArtProps) {
  if (art.kind === 'photo' && photo) return <CoverPhotoFill kind={kind} {...photo} />
  if (art.kind === 'pattern') return <PatternPaper rect={artRect} pattern={art.pt} concept={concept} grain={grain} />
  return <ClothBand rect={coverFaceLayout(kind).band} concept={concept} grain={grain} />
}

/**
 * Covers the parent and lets clicks through to what lies below.
 */
const fill: CSSProperties = { position: 'absolute', inset: 0, pointerEvents: 'none' }

function ClothBand({ rect, concept, grain }: { rect: Rect; concept: number; grain: boolean }) {
  const { accent } = paletteColour(concept)
  // Later layers paint over earlier ones: weave, grain, light, then the two pressed lines. Without
  // grain the band is the flat accent colour with no shadow.
  return (
    <div style={{ ...rectStyle(rect), background: accent, boxShadow: grain ? bandShadow : undefined }}>
      {grain && (
        <>
          <ClothWeave />
          <PaperGrain opacity={0.55} />
          <div style={{ ...fill, background: bandLight }} />
          <Fillet edge="top" />
          <Fillet edge="bottom" />
        </>
      )}
    </div>
  )
}

/** The cloth lies on the board: its upper edge catches the light, its lower one casts a shadow. */
const bandShadow = '0 1.5px 2px rgba(43, 38, 30, 0.34), 0 5px 12px rgba(43, 38, 30, 0.13)'
const bandLight =
  'linear-gradient(168deg, rgba(255, 250, 238, 0.13), rgba(255, 250, 238, 0) 46%, rgba(30, 20, 10, 0.12))'

/** A line pressed into the cloth along an edge. */
function Fillet({ edge }: { edge: 'top' | 'bottom' }) {
  // `edge` becomes the CSS property itself, so the same line serves both sides: it runs from 17 to
  // 20.4 units in from its edge.
  return (
    <div
      style={{
        position: 'absolute',
        left: 0,
        right: 0,
        [edge]: 17,
        height: 3.4,
        background: 'rgba(24, 16, 10, 0.26)',
        boxShadow: '0 1.6px 0 rgba(255, 255, 255, 0.3), 0 -1px 1px rgba(24, 16, 10, 0.12)',
      }}
    />
  )
}

function CoverPhotoFill({ kind, photo, crop }: { kind: PageKind; photo: CoverPhoto; crop: CoverCrop | null }) {
  const frame = coverPhotoFrame(kind)
  // The crop can make the image larger than its frame, so the frame clips it, and `maxWidth:
  // 'none'` keeps a general image rule from shrinking it.
  return (
    <div style={{ ...rectStyle(frame), overflow: 'hidden', background: '#E9E6DE' }}>
      <img
        alt=""
        draggable={false}
        src={imageDataUrl(photo)}
        style={{ position: 'absolute', maxWidth: 'none', ...cropImageStyle(crop, photo.w, photo.h, frame) }}
      />
    </div>
  )
}

/**
 * Each mark is a path within one square tile, and must meet its neighbours when repeated. The
 * ruled line fills the last 2 units, 74.12 to 76.12; the dot has radius 3.2 around 25.15, half of
 * 50.3.
 */
const patterns: Readonly<Record<CoverPattern, { readonly tile: number; readonly mark: string }>> = {
  'base/lined': { tile: 76.12, mark: 'M0 74.12h76.12v2H0z' },
  'base/grid': { tile: 50.3, mark: 'M0 0h50.3v1.6H0zM0 1.6h1.6v48.7H0z' },
  'base/dot': { tile: 50.3, mark: 'M21.95 25.15a3.2 3.2 0 1 0 6.4 0a3.2 3.2 0 1 0 -6.4 0z' },
}

function PatternPaper(props: { rect: Rect; pattern: CoverPattern | null; concept: number; grain: boolean }) {
  const { rect, pattern, concept, grain } = props
  const { accent, tint } = paletteColour(concept)
  // Null stays null here, so no picture is built and the bare tint shows.
  const drawn = pattern && patterns[pattern]
  // The tile size is used for the drawing and again as the background size, so marks repeat
  // unscaled. Encoding is needed below because the quotes in this markup would otherwise end the
  // `url("…")` early.
  const picture =
    drawn &&
    `<svg xmlns="http://www.w3.org/2000/svg" width="${drawn.tile}" height="${drawn.tile}"><path d="${drawn.mark}" fill="${hexWithAlpha(accent, 0.4)}"/></svg>`
  // The attribute drops the five characters of `base/`, so `base/grid` reads `grid`, and no
  // pattern reads `none`.
  return (
    <div data-cover-pattern={pattern?.slice(5) ?? 'none'} style={{ ...rectStyle(rect), background: tint }}>
      {grain && <PaperGrain opacity={0.4} />}
      {picture && (
        <div
          style={{
            ...fill,
            backgroundImage: `url("data:image/svg+xml,${encodeURIComponent(picture)}")`,
            backgroundSize: drawn.tile,
          }}
        />
      )}
    </div>
  )
}
