// The planner's name on a free cover, with its card, subtitle, days and tag.
import { memo } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import type { CoverArt } from '../../../core/cover/design.ts'
import type { TitleLayer } from '../../../core/cover/layer-records.ts'
import { COVER_INK } from '../../../core/cover/tables.ts'
import { fitVerticalTitle, titleCardLayout, verticalName } from '../../../core/cover/title-layout.ts'
import { coverTitleBox } from '../../../core/front/layout.ts'
import { hexWithAlpha, PAPER_INK, paletteColour } from '../../../core/page/colours.ts'
import { PageDrawing, rectStyle } from '../../frame/page-drawing.tsx'
import { CoverPeriod, CoverTag, TitleCard } from '../../front/standard-cover.tsx'
import { inkRim } from '../cover-head.tsx'
import {
  fill,
  haloOf,
  isLightInk,
  type LayerProps,
  useIsWritten,
  useShownLayer,
  VerticalGlyphs,
} from './layer-parts.tsx'
import { fitCoverTitle, fontStyle } from './lettering.ts'

export const TEXT_ALIGN = { l: 'left', c: 'center', r: 'right' } as const

interface TitleLayerProps extends LayerProps<TitleLayer> {
  /**
   * Name, years and period come from outside the layer, so the layer holds only how they are
   * shown.
   */
  readonly name: string
  readonly years: string | undefined
  readonly period: string | undefined
  /** What lies below the days is dark, or a picture. */
  readonly dark: boolean
  /**
   * This goes only to the rim around the days; the choice of their ink looks at `dark`.
   */
  readonly onPicture: boolean
  /** The art of the upright standard cover, where that lies behind. */
  readonly art: CoverArt['kind'] | null
}

/**
 * One layout of the title places the card, name, subtitle, days and tag. The name and subtitle
 * then go one of two ways, upright as a grid of glyphs or level as lines of text, and the days and
 * tag are drawn after them.
 */
export const CoverTitleLayer = memo(function CoverTitleLayer(props: TitleLayerProps) {
  const { stored, level, look, name, years, period, dark, onPicture, art } = props
  const title = useShownLayer(stored, look.editing)
  const written = useIsWritten(title.id, look.editing)
  // What remains in `layout` is used below only for the baseline of the days.
  const { centre, card, nameBox, subSize, subAt, tag, ...layout } = titleCardLayout(title)
  const { col, vt, sub, r, size, pos } = title
  // The size is a percentage, and `g` is the factor that lengths are multiplied by: a size of 150
  // gives 1.5, so a halo of 18 becomes 27. A title without a font of its own takes the hand of the
  // look.
  const [g, font] = [size / 100, title.font ?? look.hand]
  const { accent } = paletteColour(look.concept)
  // Printing turns the card, the tag and the halo pure white. The ink of the days does not use
  // this value and keeps the paper colour.
  const paper = look.printing ? '#fff' : PAPER_INK.paper
  const halo = isLightInk(col)
    ? haloOf(hexWithAlpha(PAPER_INK.text, 0.25), 18 * g, 6 * g)
    : haloOf(paper, 18 * g, 6 * g, 2 * g)
  const line = {
    position: 'absolute',
    left: nameBox.x,
    width: nameBox.width,
    textAlign: TEXT_ALIGN[title.al],
    whiteSpace: 'pre',
  } as const
  // Giving the name a colour must not move the days onto the band or the photo.
  const staysPut = art && !title.xy && !vt && !r && title.period
  // An unmoved, level and unturned title over the standard art takes the baseline of the standard
  // cover. Moving, turning or setting it upright switches to the title's own layout, which may
  // have no baseline; then no days are drawn. The assertion relies on the days being asked for
  // with `period: true`.
  const baseline = staysPut
    ? coverTitleBox('daily', art, { size, pos, sub: sub ?? '', period: true }).period!
    : layout.period
  const daysInk = periodInk(title, dark)
  const subFont = fontStyle(font, subSize)
  // Only an upright subtitle uses this column. It is one letter wide, centred on `subAt`, and
  // stays clear of the card's ends: at size 100, a card 400 high leaves 310.
  const column = rectXYWH(subAt - subSize / 2, card.y + 45 * g, subSize, card.height - 90 * g)

  // This is called only while the name is not being written in place. The card, subtitle, days and
  // tag stay visible meanwhile.
  function drawName() {
    if (vt) {
      const { grid, ...at } = verticalName(name, title)
      return <VerticalGlyphs grid={grid} at={at} font={font} />
    }
    // The fitted size may differ from the layer's own, so the font style is made from it. The
    // lines are joined by line breaks, which show only because `line` sets `whiteSpace` to `pre`.
    const { size: fitted, lines, height } = fitCoverTitle(name, title, look.hand)
    return (
      <div
        data-cover-font={font}
        style={{ ...line, ...fontStyle(font, fitted), top: nameBox.y, height, alignContent: 'center', lineHeight: 1 }}
      >
        {lines.join('\n')}
      </div>
    )
  }

  // Two nested boxes fill the cover. The outer one holds the stacking level, and the inner one
  // turns about the title's centre with the card, name, subtitle and days. The tag stands outside
  // the inner box and so stays level.
  return (
    <div data-cover-layer="title" data-cover-title={title.xy ? 'free' : pos} style={{ ...fill, zIndex: level }}>
      <div style={{ ...fill, rotate: r ? `${r}deg` : undefined, transformOrigin: `${centre.x}px ${centre.y}px` }}>
        <TitleCard kind={title.card} rect={card} upright={vt} {...{ accent, paper, g }} grain={look.grain} />
        <div style={{ color: `#${col}`, textShadow: title.card === 'none' ? halo : undefined }}>
          {!written && drawName()}
          {sub && (
            <div
              data-cover-sub=""
              style={{
                ...(vt
                  ? rectStyle(column)
                  : { ...line, ...subFont, top: subAt - subFont.fontSize, lineHeight: 1.3, overflow: 'hidden' }),
                color: hexWithAlpha(col, 0.78),
              }}
            >
              {vt ? (
                <VerticalGlyphs grid={fitVerticalTitle(sub, subSize, column)} at={{ x: 0, y: 0 }} font={font} />
              ) : (
                sub
              )}
            </div>
          )}
        </div>
        {period && baseline !== null && (
          <PageDrawing>
            <g style={inkRim({ fill: isLightInk(daysInk) ? PAPER_INK.paper : daysInk, onPicture })}>
              <CoverPeriod text={period} x={centre.x} baseline={baseline} fill={daysInk} />
            </g>
          </PageDrawing>
        )}
      </div>
      {tag && <CoverTag rect={tag} {...{ title, years, accent, paper }} />}
    </div>
  )
})

/** The days stand on the background and not on the card: ink that would vanish there gives way to print. */
function periodInk({ col, card }: TitleLayer, dark: boolean): string {
  // The standard ink is free to follow the ground: paper on dark, print otherwise. A chosen colour
  // is kept, with one exception: on a dark ground, an ink that is not light and was picked for a
  // card gives way to paper. Without a card the same ink stays as chosen.
  if (col === COVER_INK) return dark ? PAPER_INK.paper : PAPER_INK.print
  return dark && card !== 'none' && !isLightInk(col) ? PAPER_INK.paper : `#${col}`
}
