// A planner drawn small: a closed book seen from the front, with its spine, its pages at the edge and a label.
import type { CSSProperties } from 'react'
import type { CoverPattern, CoverTitle } from '../../core/cover/design.ts'
import { hexWithAlpha, paletteColour } from '../../core/page/colours.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { fitTitleLines } from '../../core/lettering/title-fit.ts'
import { useHand } from '../text/use-hand-font.ts'
import './book-miniature.css'

/**
 * Draws a closed book out of styled spans, with its measures derived from a single width.
 * `BookMiniature` gets height, corner radius, page edge and spine from `miniatureGeometry` and
 * hands them to the stylesheet as custom properties, next to the two colours of the cover. On the
 * board it lays either a picture or the background from `patternSwatch`, then a fitted title or a
 * blank hint of a label. `Label` asks `miniatureGeometry` again with the same width, so its text
 * is fitted to the book that is drawn.
 */
export interface BookMiniatureProps {
  /** A cover colour, 0 to 8. */
  readonly cover: number
  readonly width?: number
  /** Written on the label; without it the label is only hinted at. */
  readonly title?: string
  /**
   * Drawn along with a title; without a title, or with a `face`, it is dropped.
   */
  readonly caption?: string
  readonly ribbon?: boolean
  readonly muted?: boolean
  /** Null is paper without a pattern. */
  readonly pattern?: CoverPattern | null
  /** The address of a picture, which hides the pattern. */
  readonly photo?: string
  /** The address of a picture of the whole cover, which hides photo and label. */
  readonly face?: string
  readonly pos?: CoverTitle['pos']
}

export interface MiniatureGeometry {
  readonly height: number
  readonly radius: number
  /** How far the pages look out at the edge. */
  readonly peek: number
  readonly spine: number
}

/**
 * Height and peek are whole pixels, radius and spine may be fractions, and the lower bounds keep
 * each part visible on tiny books. A width of 34 gives height 46, radius 2.38, peek 2 and spine
 * 4.42.
 */
export function miniatureGeometry(width: number): MiniatureGeometry {
  return {
    height: Math.round(width * 1.34),
    radius: Math.max(1.2, width * 0.07),
    peek: Math.max(1, Math.round(width * 0.045)),
    spine: Math.max(1.5, width * 0.13),
  }
}

/** A cover's pattern at the size of a small book. */
export function patternSwatch(pattern: CoverPattern | null, tint: string, accent: string, width: number): string {
  // The 3 px floor holds up to a width of 25; at 34 a cell is 4.08 px, of which the last pixel is
  // the line.
  const cell = Math.max(3, width * 0.12)
  const line = hexWithAlpha(accent, 0.4)
  const lines = (side: string) =>
    `repeating-linear-gradient(to ${side}, transparent 0 ${cell - 1}px, ${line} ${cell - 1}px ${cell}px)`
  // Inner and outer radius of a dot; the gap between them softens its rim.
  const dot = [Math.max(0.6, cell * 0.12), Math.max(0.8, cell * 0.16)]
  const marks = {
    'base/lined': lines('bottom'),
    'base/grid': `${lines('bottom')}, ${lines('right')}`,
    'base/dot': `radial-gradient(circle, ${line} ${dot[0]}px, transparent ${dot[1]}px) 0 0 / ${cell}px ${cell}px`,
  }
  // The tint stands last because CSS takes a plain colour in the final background layer alone. A
  // null pattern leaves just the tint.
  return pattern ? `${marks[pattern]}, ${tint}` : tint
}

const HINT_TOP = { top: 0.12, mid: 0.28, bottom: 0.56 }

/** Smaller books have no label. */
const LABEL_FROM = 16

export function BookMiniature({
  cover,
  width = 34,
  title,
  caption,
  ribbon,
  muted,
  pattern,
  photo,
  face: picture,
  pos = 'mid',
}: BookMiniatureProps) {
  const { accent, tint } = paletteColour(cover)
  const { height, radius, peek, spine } = miniatureGeometry(width)
  const style = {
    width,
    height,
    '--bm-accent': accent,
    '--bm-tint': tint,
    '--bm-w': `${width}px`,
    '--bm-r': `${radius}px`,
    '--bm-peek': `${peek}px`,
    '--bm-spine': `${spine}px`,
  } as CSSProperties
  // The front without spine and page edge: 34 - 2 - 4.42 = 27.58. The hint starts 0.18 of it after
  // the spine and is 0.64 wide, which leaves 0.18 on the right and so centres it.
  const face = width - peek - spine
  // The whole book is hidden from screen readers, so a control that shows it needs a name of its
  // own. An undefined `pattern` adds no art span, while null adds one in plain tint.
  return (
    <span className={`bm ${width > 40 ? 'large' : ''} ${muted ? 'muted' : ''}`} style={style} aria-hidden>
      <span className="bm-pages" />
      <span className="bm-board">
        {picture || photo ? (
          <img className="bm-art" alt="" draggable={false} src={picture ?? photo} />
        ) : (
          pattern !== undefined && (
            <span className="bm-art" style={{ background: patternSwatch(pattern, tint, accent, width) }} />
          )
        )}
        {picture ? null : title ? (
          <Label title={title} caption={caption} width={width} pos={pos} />
        ) : (
          width >= LABEL_FROM && (
            <span
              className="bm-hint"
              style={{
                left: spine + 0.18 * face,
                width: 0.64 * face,
                top: height * HINT_TOP[pos],
                height: height * 0.2,
              }}
            />
          )
        )}
      </span>
      {ribbon && <Ribbon width={width} />}
    </span>
  )
}

function Label({
  title,
  caption,
  width,
  pos,
}: {
  title: string
  caption: string | undefined
  width: number
  pos: string
}) {
  const hand = useHand()
  const { height, peek, spine } = miniatureGeometry(width)
  const size = width * 0.2 * 0.9
  const captionSize = Math.max(7, width * 0.085)
  // Height left for the title once margins and caption are taken off. At width 100 it is 107.2 -
  // 9.38 = 97.82, and a caption takes 19.94 more.
  const room = height * 0.8 - 2 * height * 0.035 - (caption ? height * 0.06 + 1.4 * captionSize : 0)
  const line = (width - peek - spine) * 0.78 - 2 * width * 0.05
  const { scale, lines } = fitTitleLines(title, size, line, room, { font: hand.id })
  return (
    <span className={`bm-face ${pos}`}>
      <span
        className="bm-label"
        data-cover-label-scale={scale.toFixed(3)}
        style={{
          minHeight: height * 0.2,
          fontFamily: hand.stack,
          fontSize: size * scale * hand.scale,
        }}
      >
        {lines.map((text, index) => (
          <span key={index}>{text}</span>
        ))}
      </span>
      {caption && (
        <span className="bm-caption" style={{ fontFamily: FONT_STACKS.print, fontSize: captionSize }}>
          {caption}
        </span>
      )}
    </span>
  )
}

/**
 * The negative `bottom` hangs the ribbon below the book with 1 px still overlapping, so no gap
 * shows. At width 34 it is 4.42 by about 7.29, and the notched shape is stretched to fit.
 */
function Ribbon({ width }: { width: number }) {
  const wide = Math.max(3, width * 0.13)
  const high = Math.max(5, width * 1.34 * 0.16)
  return (
    <svg
      className="bm-ribbon"
      viewBox="0 0 10 16"
      preserveAspectRatio="none"
      width={wide}
      height={high}
      style={{ right: width * 0.24, bottom: 1 - high }}
    >
      <path d="M0 0H10V16L5 11.5 0 16Z" />
    </svg>
  )
}
