// The standard cover: art in the planner's colour, its name on a card, and what is printed around them.

import type { CSSProperties, ReactNode } from 'react'
import type { CoverArt, CoverTitle } from '../../core/cover/design.ts'
import type { CoverCrop, CoverPhoto } from '../../core/cover/photo.ts'
import { coverFaceLayout, coverTitleBox, type CoverTitleBox } from '../../core/front/layout.ts'
import { FONT_STACKS, handFontOf } from '../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK, paletteColour } from '../../core/page/colours.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import { pad2 } from '../../core/base/text.ts'
import { fitTwoLines } from '../../core/lettering/title-fit.ts'
import { ClothWeave } from '../cover/book-cloth.tsx'
import { ClassicCoverArt } from '../cover/classic-art.tsx'
import { CoverHead } from '../cover/cover-head.tsx'
import { titleTape, titleTapeLook } from '../cover/tape.ts'
import { WashiStrip } from '../cover/washi-strip.tsx'
import { PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import { PaperGrain } from '../frame/paper-sheet.tsx'
import { AlignedSvgText } from '../text/paper-text.tsx'
import { useHandFontId } from '../text/use-hand-font.ts'

export interface StandardCoverFaceProps {
  readonly kind: PageKind
  readonly name: string
  /**
   * Goes to the head of the cover, and to the tag unless that shows a number.
   */
  readonly years?: string | undefined
  /**
   * Printed only if the layout also gives it a baseline.
   */
  readonly period?: string | undefined
  /** The planner's cover colour. */
  readonly concept: number
  readonly art: CoverArt
  /**
   * With null, art of kind 'photo' is laid out as 'color'.
   */
  readonly photo: { readonly photo: CoverPhoto; readonly crop: CoverCrop | null } | null
  readonly title: CoverTitle
  /**
   * Makes the card pure white, leaves out data-cover-paper and turns the grain off unless `grain`
   * is given.
   */
  readonly printing?: boolean
  readonly grain?: boolean
  /** Marks the planner's own cover, on which things can be stuck. */
  readonly paper?: boolean
  /**
   * Comes after the printed parts. The face takes no pointer events and children inherit that, so
   * one that is to be pressed must set pointerEvents itself.
   */
  readonly children?: ReactNode
}

/**
 * Works out one layout with coverTitleBox and hands its rectangles to the art, card, name and tag,
 * so that these stay in line with each other.
 */
export function StandardCoverFace(props: StandardCoverFaceProps) {
  const {
    kind,
    name,
    years,
    period,
    concept,
    art,
    photo,
    title,
    printing = false,
    grain = !printing,
    paper,
    children,
  } = props
  const current = useHandFontId()
  const L = coverFaceLayout(kind)
  const { accent } = paletteColour(concept)
  const artKind = art.kind === 'photo' && !photo ? 'color' : art.kind
  const place = { size: title.size, pos: title.pos, period: title.period }
  // The kind after the fallback above counts here, so the layout fits the art that can be shown.
  // An empty sub or tag is left out of the object altogether.
  const box = coverTitleBox(kind, artKind, {
    ...place,
    ...(title.sub && { sub: title.sub }),
    ...(title.tag && { tag: title.tag }),
  })
  const card = printing ? '#fff' : PAPER_INK.paper
  // The size is a percentage: 150 gives 1.5, and the label's corner radius of 16 becomes 24.
  const g = title.size / 100
  return (
    <div
      data-cover-face={kind}
      data-cover-paper={paper && !printing ? '' : undefined}
      style={{ position: 'absolute', left: 0, top: 0, width: L.W, height: L.H, pointerEvents: 'none' }}
    >
      {grain && <CoverBoard kind={kind} />}
      <ClassicCoverArt kind={kind} art={art} photo={photo} concept={concept} grain={grain} artRect={box.artRect} />
      <TitleCard kind={title.card} rect={box.card} paper={card} {...{ accent, grain, g }} />
      <Name {...{ box, card, g, name, title }} font={title.font ?? current} portrait={L.portrait} />
      {box.tag && <CoverTag rect={box.tag} paper={card} {...{ title, years, accent }} />}
      <PageDrawing>
        <CoverHead kind={kind} years={years} />
        {period && box.period !== undefined && <CoverPeriod text={period} x={L.cx} baseline={box.period} />}
      </PageDrawing>
      {children}
    </div>
  )
}

/** The cover is stiffer than its pages: light falls across it, and it folds along a crease beside the binding. */
export function CoverBoard({ kind }: { kind: PageKind }) {
  // A daily cover is creased near its left side, from 30 to 36; the others near the top.
  const across = kind === 'daily'
  // Two stops at 2.5px make a hard edge between shadow and highlight, and the fade ends at 6px,
  // the width of the strip.
  const crease =
    'rgba(60, 50, 36, 0.13) 0, rgba(60, 50, 36, 0.05) 2.5px, rgba(255, 255, 255, 0.9) 2.5px, transparent 6px'
  return (
    <>
      <ClothWeave opacity={0.2} />
      <div style={{ position: 'absolute', inset: 0, background: boardLight }} />
      <div
        style={{
          position: 'absolute',
          ...(across ? { left: 30, top: 0, width: 6, height: '100%' } : { left: 0, top: 30, width: '100%', height: 6 }),
          background: `linear-gradient(${across ? 'to right' : 'to bottom'}, ${crease})`,
        }}
      />
    </>
  )
}

const boardLight =
  'linear-gradient(158deg, rgba(255, 255, 255, 0.5), rgba(255, 255, 255, 0) 38%, rgba(96, 80, 56, 0.07))'

interface CardProps {
  readonly rect: Rect
  /** The card stands on its short side. */
  readonly upright?: boolean
  readonly accent: string
  readonly paper: string
  readonly grain: boolean
  /** The title's size as a factor. */
  readonly g: number
}

/**
 * For a kind other than label or tape this is false, which React draws as nothing.
 */
export function TitleCard({ kind, ...card }: CardProps & { kind: CoverTitle['card'] }) {
  return kind === 'label' ? <Label {...card} /> : kind === 'tape' && <Tape {...card} />
}

export const CoverPeriod = (props: { text: string; x: number; baseline: number; fill?: string }) => (
  <AlignedSvgText {...props} align={0.5} size={34} weight={500} tracking={3} />
)

interface TagProps extends Pick<CardProps, 'rect' | 'accent' | 'paper'> {
  readonly title: Pick<CoverTitle, 'tag' | 'no'>
  readonly years: string | undefined
}

/**
 * Any tag but 'no' shows the years; if these are undefined, the box is drawn empty.
 */
export function CoverTag({ rect, title, years, accent, paper }: TagProps) {
  return (
    <div data-cover-tag={title.tag} style={{ ...rectStyle(rect), ...tagStyle(rect.height, accent, paper) }}>
      {title.tag === 'no' ? `No. ${pad2(title.no)}` : years}
    </div>
  )
}

/**
 * Corners, inset and line grow together with g: at 0.5 the outer radius is 8 and the inset 5.6.
 * Without grain there is neither shadow nor paper texture.
 */
function Label({ rect, accent, paper, grain, g }: CardProps) {
  return (
    <div
      data-cover-card="label"
      style={{
        ...rectStyle(rect),
        borderRadius: 16 * g,
        background: paper,
        boxShadow: grain ? labelShadow : undefined,
      }}
    >
      {grain && <PaperGrain opacity={0.5} style={{ borderRadius: 16 * g }} />}
      <div
        style={{
          position: 'absolute',
          inset: 11.2 * g,
          borderRadius: 10.8 * g,
          boxShadow: `inset 0 0 0 ${1.6 * g}px ${hexWithAlpha(accent, 0.55)}`,
        }}
      />
    </div>
  )
}

const labelShadow =
  'inset 0 1px 0 rgba(255, 255, 255, 0.9), 0 1px 1.5px rgba(30, 20, 10, 0.42), 0 4px 9px rgba(30, 20, 10, 0.2)'

/**
 * The strip's place is derived from the card's rect by titleTape. `paper` plays no part, as the
 * look comes from the accent.
 */
const Tape = ({ rect, upright = false, accent, grain, g }: CardProps) => (
  <WashiStrip rect={titleTape(rect, g, upright)} tape={titleTapeLook(accent, g)} {...{ upright, grain }} />
)

interface NameProps {
  readonly box: CoverTitleBox
  readonly card: string
  readonly g: number
  readonly name: string
  readonly title: CoverTitle
  readonly font: Parameters<typeof handFontOf>[0]
  readonly portrait: boolean
}

/**
 * The font size is a product of three: nameSize, the factor fitTwoLines found for this box, and
 * the font's own scale. With 100, 0.8 and 1.1 the name is set at 88px.
 */
function Name({ name, title, font, portrait, box, card, g }: NameProps) {
  const { nameBox, nameSize, sub } = box
  const { stack, scale } = handFontOf(font)
  const fitted = fitTwoLines(name, nameSize, nameBox.width, nameBox.height, font)
  // Only a title without a card gets a glow around its letters, in the card's colour. The radii
  // grow with g: at 0.5, 18, 6 and 2 become 9, 3 and 1px.
  const halo = (...radii: number[]) =>
    title.card === 'none' ? radii.map((radius) => `0 0 ${radius * g}px ${card}`).join(', ') : undefined
  // Shared by name and sub, so both are centred in the same column. 'pre' keeps the line break
  // that joins the fitted lines and stops the browser from adding its own.
  const centred: CSSProperties = {
    position: 'absolute',
    left: nameBox.x,
    width: nameBox.width,
    fontFamily: stack,
    textAlign: 'center',
    whiteSpace: 'pre',
  }
  // The sub is placed from its baseline: with baseline 500, size 40 and scale 1 its box runs from
  // 460 to 512, and what sticks out is cut off.
  return (
    <>
      <div
        data-cover-font={font}
        style={{
          ...centred,
          top: nameBox.y,
          height: (portrait ? 188 : 172) * g,
          display: 'flex',
          alignItems: 'center',
          justifyContent: 'center',
          fontSize: nameSize * fitted.scale * scale,
          lineHeight: 1,
          color: PAPER_INK.text,
          textShadow: halo(18, 6, 2),
        }}
      >
        {fitted.lines.join('\n')}
      </div>
      {sub && (
        <div
          data-cover-sub=""
          style={{
            ...centred,
            top: sub.baseline - sub.size * scale,
            height: 1.3 * sub.size * scale,
            overflow: 'hidden',
            fontSize: sub.size * scale,
            lineHeight: 1.3,
            color: hexWithAlpha(PAPER_INK.text, 0.78),
            textShadow: halo(10, 3),
          }}
        >
          {title.sub}
        </div>
      )}
    </>
  )
}

/**
 * The border is an inset shadow, so it takes no room from the text, which is 0.4 of the height:
 * 24px in a tag 60 high.
 */
function tagStyle(height: number, accent: string, card: string): CSSProperties {
  return {
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    background: card,
    boxShadow: `inset 0 0 0 2px ${hexWithAlpha(accent, 0.6)}`,
    fontFamily: FONT_STACKS.print,
    fontSize: 0.4 * height,
    fontWeight: 700,
    letterSpacing: 2,
    color: accent,
  }
}
