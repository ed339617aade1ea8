// A photo in its frame, the same on the page, in the editor and in print.
import { memo, type ReactNode, useId } from 'react'
import { WEEKDAYS_UPPER } from '../../core/calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import type { StoredImage } from '../../core/images/stored.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { cropMatrix, defaultPhotoCrop } from '../../core/photos/crop.ts'
import {
  frameGeometry,
  type FrameGeometry,
  type FramePart,
  frameWindow,
  type FrameWindow,
} from '../../core/photos/frames.ts'
import type { FrameTone, PhotoCrop, PhotoFrame } from '../../core/photos/record.ts'
import type { DayKey } from '../../core/records/types.ts'
import { useHand } from '../text/use-hand-font.ts'
import { usePictureSource } from './picture.ts'
import './photos.css'

export interface PhotoFrameArtProps {
  readonly fr: PhotoFrame
  /**
   * Null leaves the tone to the frame; a moulding then takes the grain of wood.
   */
  readonly tone: FrameTone | null
  readonly w: number
  readonly h: number
  readonly picture: StoredImage | null
  /**
   * Null shows the default crop of the picture.
   */
  readonly cr: PhotoCrop | null
  /**
   * Drawn only in a frame whose geometry has a place for a caption.
   */
  readonly cap?: string
  readonly day: DayKey | null
  /** Without a shadow. */
  readonly still?: boolean
  /** Written in the window of a picture that is missing. */
  readonly missing?: string | undefined
}

/**
 * ISO weekdays count from 1 and the list from 0, so weekday 1 reads entry 0 and weekday 7 entry 6.
 * Without a day the tag is empty.
 */
export const weekdayTag = (day: DayKey | null): string => (day ? WEEKDAYS_UPPER[isoWeekdayOfKey(day) - 1]! : '')

/**
 * Parts are drawn in the order of the geometry, so a later one covers an earlier one, with caption
 * and stub on top. `memo` compares props by identity: a new `cr` object draws again even when its
 * numbers are the same.
 */
export const PhotoFrameArt = memo(function PhotoFrameArt(props: PhotoFrameArtProps) {
  const { fr, tone, w, h, cap, day, still } = props
  // The outer size is given, but `frameGeometry` wants the width and the shape of the photo. So
  // the window is measured first and its ratio handed on: 300 by 200 gives 1.5. The tiny lower
  // bound keeps a window without height from dividing by zero.
  const room = frameWindow(fr, w, h)
  const frame = frameGeometry(fr, w, room.w / Math.max(1e-6, room.h), tone, { day, weekday: weekdayTag(day) })
  const { parts, caption, stub } = frame
  // The shadow is no shape of its own but becomes a CSS filter, with its blur halved: a blur of 8
  // is written as 4px.
  const shadow = parts.find((part) => part.k === 'shadow')
  // The second, tight shadow tells a white frame from the paper on all sides.
  const filter =
    shadow &&
    `drop-shadow(0 0 0.6px #0003) drop-shadow(0 ${shadow.dy}px ${shadow.blur / 2}px rgba(0,0,0,${shadow.alpha}))`
  return (
    <svg
      width={w}
      height={h}
      style={{ display: 'block', overflow: 'visible', filter: still ? undefined : filter }}
      aria-hidden
    >
      {/* In print a filter would turn photo and caption into one picture: the shadow falls from the bare frame. */}
      {still && filter && (
        <g style={{ filter }}>
          {parts.map((part, index) => part.k !== 'photo' && <g key={index}>{drawPart(part, frame)}</g>)}
        </g>
      )}
      {parts.map((part, index) => (
        <g key={index}>{part.k === 'photo' ? <Picture {...props} frame={frame} /> : drawPart(part, frame)}</g>
      ))}
      {caption && cap && <Caption {...caption} text={cap} room={room.w} />}
      {stub?.lines.map(({ text, size, weight, baseline }) => (
        <text
          key={baseline}
          x={stub.x}
          y={baseline}
          textAnchor="middle"
          fill={`#${stub.color}`}
          opacity={stub.alpha}
          style={{ font: `${weight === 'demiBold' ? 600 : 500} ${size}px ${FONT_STACKS.print}` }}
        >
          {text}
        </text>
      ))}
    </svg>
  )
})

/**
 * Turns a box into the attributes of an SVG element. SVG does not allow a negative height, so a
 * box squeezed below zero is drawn with none.
 */
const placed = ({ x, y, w, h }: FrameWindow) => ({ x, y, width: w, height: Math.max(0, h) })

function Picture({
  picture,
  cr,
  missing,
  frame: { window: room, radius },
}: PhotoFrameArtProps & { frame: FrameGeometry }) {
  // The same photo can be drawn several times in one document, as in the editor's preview and
  // tiles. `url(#…)` looks through the whole document, so each drawing needs an id of its own.
  const clip = useId()
  const src = usePictureSource(picture)
  // Serves three ends: the ground behind the missing text, the shape that clips the picture, and
  // the ground that shows behind the picture itself.
  const pane = <rect {...placed(room)} rx={radius} fill="#EDEAE2" />
  if (!picture || !src)
    return (
      <>
        {pane}
        <foreignObject {...placed(room)}>
          <div className="photo-missing" style={{ fontSize: Math.max(14, 0.05 * room.w) }}>
            {missing}
          </div>
        </foreignObject>
      </>
    )
  // Maps pixels of the picture to the window, measured from the window's own corner. SVG applies
  // the rightmost transform first, so the picture is cropped and scaled before `translate` moves
  // it to its place in the frame.
  const matrix = cropMatrix(cr ?? defaultPhotoCrop(picture.w, picture.h), picture.w, picture.h, room.w, room.h)
  return (
    <>
      <clipPath id={clip}>{pane}</clipPath>
      {pane}
      <g clipPath={`url(#${clip})`}>
        <image
          href={src}
          width={picture.w}
          height={picture.h}
          preserveAspectRatio="none"
          transform={`translate(${room.x} ${room.y}) matrix(${matrix.join(' ')})`}
        />
      </g>
    </>
  )
}

/** A long one is written smaller, and stays on the frame. */
function Caption({
  x,
  baseline,
  size,
  color,
  text,
  room,
}: NonNullable<FrameGeometry['caption']> & { text: string; room: number }) {
  const hand = useHand()
  // Even a short text is written at nine tenths of the size. With size 20 and room 300, a text 250
  // wide would allow 1.2 and is held to 0.9, so 18; one 400 wide gets 0.75, so 15. The scale of
  // the hand is applied only afterwards, in the style.
  const fitted = size * Math.min(0.9, room / TextFit.width(text, size, hand.id))
  return (
    <text
      x={x}
      y={baseline}
      textAnchor="middle"
      fill={`#${color}`}
      style={{ font: `${fitted * hand.scale}px ${hand.stack}`, whiteSpace: 'pre' }}
    >
      {text}
    </text>
  )
}

function drawPart(part: FramePart, { w, h, radius, tone, window: room }: FrameGeometry): ReactNode {
  // Sets `fill` to none along with the stroke, so a part that also wants a fill must name it after
  // the spread.
  const line = (colour: string, width: number, opacity = 1) => ({
    fill: 'none',
    stroke: `#${colour}`,
    strokeWidth: width,
    strokeOpacity: opacity,
  })
  switch (part.k) {
    case 'card':
      return <rect width={w} height={h} rx={part.radius} fill={`#${part.fill}`} />
    case 'ticket':
      // The fill has to follow the spread, which would otherwise overwrite it with none.
      return <path d={ticketPath(w, h, part)} {...line('000000', 1, 0.1)} fill={`#${part.fill}`} />
    case 'poly':
      return <Moulding {...part} tone={tone} unit={w} />
    case 'lip':
      return <rect {...placed(part)} {...line(part.stroke, part.lw)} />
    case 'mat':
      return <rect {...placed(part)} fill={`#${part.fill}`} />
    case 'edge':
      // A stroke lies half on either side of its path, so the rectangle is drawn in by half the
      // line. At width 420 and a line of 2 it runs from 1 to 419, and the line ends flush with the
      // frame.
      return (
        <rect
          {...placed({ x: part.lw / 2, y: part.lw / 2, w: w - part.lw, h: h - part.lw })}
          rx={radius}
          {...line(part.color, part.lw, part.alpha)}
        />
      )
    case 'inner':
    case 'bevel':
      return <rect {...placed(room)} {...line(part.color, part.lw, part.alpha)} />
    case 'perf':
      return (
        <path
          d={`M${part.x} ${part.y0}V${part.y1}`}
          strokeDasharray={part.dash.join(' ')}
          strokeLinecap="round"
          {...line(part.color, part.lw, part.alpha)}
        />
      )
    // The shadow ends up here, as it is drawn by the filter in `PhotoFrameArt`.
    default:
      return null
  }
}

type Stop = readonly [offset: number, colour: string, opacity: number]

/** How light falls across a moulding, from its outer edge to the picture: a round back, and a lip that lies in the shade. */
const PROFILE: readonly Stop[] = [
  [0, '#000', 0.3],
  [0.07, '#000', 0.04],
  [0.26, '#fff', 0.3],
  [0.5, '#fff', 0.05],
  [0.74, '#000', 0.1],
  [0.88, '#000', 0.24],
  [0.92, '#fff', 0.22],
  [1, '#000', 0.18],
]

/** The lines along a moulding: the grain of wood, the strokes of a brush in paint, and of a polish in brass. */
const GRAIN: Partial<Record<FrameTone, readonly [colour: string, opacity: number]>> = {
  wood: ['#2a1405', 0.34],
  brass: ['#fff6d8', 0.24],
  black: ['#fff', 0.07],
  white: ['#6b5b3f', 0.1],
}
const LINES = 11

type MouldingProps = Extract<FramePart, { k: 'poly' }> & { readonly tone: FrameTone | null; readonly unit: number }

/**
 * One side of a frame as a four-cornered piece. The order of `pts` matters: along the outer edge,
 * then back along the inner one. Fill, grain and light are laid over one another in that order.
 */
function Moulding({ pts, fill, tone, unit }: MouldingProps) {
  const id = useId()
  const [from, to, toInner, fromInner] = pts as readonly [Spot, Spot, Spot, Spot]
  // The middles of the outer and inner edge. The gradient runs between them, and so straight
  // across the moulding whichever side of the frame it is.
  const [outer, inner] = [between(from, to, 0.5), between(fromInner, toInner, 0.5)]
  // Without a tone the grain is that of wood. A tone that has no entry gets lines of opacity 0,
  // which do not show.
  const [colour, opacity] = GRAIN[tone ?? 'wood'] ?? ['#000', 0]
  const lines = Array.from({ length: LINES }, (_, at) => {
    // Each bends its own way, the same in every drawing, and ends on the mitre.
    const lot = (n: number) =>
      ((Math.sin(12.9898 * (at + 1) + 78.233 * n + fill.charCodeAt(1)) * 43758.5453) % 1) * 0.045
    // How far in from the outer edge the line lies, as a share of the depth: 0.7 / 11.4, about
    // 0.06, for the first and 10.7 / 11.4, about 0.94, for the last, so none begins on an edge.
    const deep = (at + 0.7) / (LINES + 0.4)
    // Goes `along` both edges by the same share, then across between the two points. At 0 and 1
    // that lands on the slanting ends of the piece, which is how a line meets the mitre.
    const spot = (along: number, aside: number) =>
      between(between(from, to, along), between(fromInner, toInner, along), deep + aside)
        .map((value) => value.toFixed(2))
        .join(' ')
    // `S` mirrors the control point before it, so the two halves of the line join at the middle
    // without a kink.
    return `M${spot(0, 0)}C${spot(0.18, lot(1))} ${spot(0.32, lot(2))} ${spot(0.5, lot(3) / 2)}S${spot(0.82, lot(4))} ${spot(1, 0)}`
  })
  return (
    <>
      <linearGradient id={id} gradientUnits="userSpaceOnUse" x1={outer[0]} y1={outer[1]} x2={inner[0]} y2={inner[1]}>
        {PROFILE.map(([offset, light, strength]) => (
          <stop key={offset} offset={offset} stopColor={light} stopOpacity={strength} />
        ))}
      </linearGradient>
      {/* Its own outline closes the hairline between two mouldings. */}
      <polygon points={pts.join(' ')} fill={`#${fill}`} stroke={`#${fill}`} strokeWidth={0.5} />
      <path d={lines.join('')} fill="none" stroke={colour} strokeOpacity={opacity} strokeWidth={0.0021 * unit} />
      <polygon points={pts.join(' ')} fill={`url(#${id})`} />
    </>
  )
}

type Spot = readonly [x: number, y: number]

/**
 * The point at a share of the way: 0 is the first, 1 the second, and 0.25 from [0, 0] to [8, 4] is
 * [2, 1].
 */
const between = ([x, y]: Spot, [toX, toY]: Spot, share: number): Spot => [x + (toX - x) * share, y + (toY - y) * share]

/**
 * Runs clockwise from the top left, with corners rounded by `c`. The arcs at `x` sweep the other
 * way and so bite into the ticket from above and below: with `x` 300 and `r` 6 the gap goes from
 * 294 to 306.
 */
function ticketPath(w: number, h: number, { radius: c, notch: { x, r } }: Extract<FramePart, { k: 'ticket' }>): string {
  const top = `M${c} 0H${x - r}A${r} ${r} 0 0 0 ${x + r} 0H${w - c}Q${w} 0 ${w} ${c}`
  const bottom = `V${h - c}Q${w} ${h} ${w - c} ${h}H${x + r}A${r} ${r} 0 0 0 ${x - r} ${h}H${c}Q0 ${h} 0 ${h - c}`
  return `${top}${bottom}V${c}Q0 0 ${c} 0Z`
}
