// Small pictures of the tools for the bars of the touch forms. The buttons around them carry the names.
import type { CSSProperties, ReactNode } from 'react'
import type { Size } from '../../core/base/rect.ts'
import { normaliseHex, paletteColour } from '../../core/page/colours.ts'
import { ERASER_ART, PaletteEraserArt, PalettePenArt, PEN_ART } from '../../paper/pens/tool-art.tsx'
import type { ToolLook } from '../../paper/pens/tool-look.ts'
import { MarkerGlyph } from '../../paper/timetable/markers.tsx'
import { Icon, KitIcon } from '../../ui/icons/icon.tsx'
import { useToday } from '../../ui/state/today.ts'
import './look.css'

export const ERASER_BLUE = '#7FA7E0'
const PLUM = '#3C3357'

interface Lying {
  /** It stands, with its tip up. */
  readonly upright?: boolean
  /** Its tip points to the right. */
  readonly mirrored?: boolean
}

function ToolArt({ size, upright, children }: { size: Size; upright: boolean; children: ReactNode }) {
  return (
    <span
      className={upright ? 'touch-art upright' : 'touch-art'}
      style={upright ? { width: size.height, height: size.width } : size}
      aria-hidden
    >
      {children}
    </span>
  )
}

export function HighlighterArt({ color, upright = false, mirrored = false }: Lying & { readonly color: string }) {
  return (
    <ToolArt size={PEN_ART} upright={upright}>
      <PalettePenArt colour={normaliseHex(color)} flip={mirrored && !upright} />
    </ToolArt>
  )
}

export function EraserArt({ upright = false, mirrored = false }: Lying) {
  return (
    <ToolArt size={ERASER_ART} upright={upright}>
      <PaletteEraserArt flip={mirrored && !upright} />
    </ToolArt>
  )
}

/** A marker's picture in the colour of the text, as large as an icon beside type of the size `font`. */
export function MarkerIcon({ marker, font = 17 }: { marker: string; font?: number }) {
  const size = Math.round(font * 1.2)
  return (
    <svg className="touch-marker" width={size} height={size} aria-hidden>
      <MarkerGlyph marker={marker} x={0} y={0} size={size} colour="currentColor" />
    </svg>
  )
}

/** The tool in hand as a round badge. */
export function PenBadge({ look, size = 22 }: { look: ToolLook; size?: number }) {
  const fill = 'pen' in look ? look.pen : 'eraser' in look ? ERASER_BLUE : PLUM
  const style = { width: size, height: size, '--fill': fill, '--ring': `${Math.max(2, 0.1 * size)}px` } as CSSProperties
  return (
    <span className={'pen' in look ? 'touch-badge pen' : 'touch-badge'} style={style} aria-hidden>
      {'eraser' in look && <KitIcon name="eraser" size={0.6 * size} />}
      {'icon' in look && <Icon name="pencilLine" font={0.46 * size} weight="bold" />}
      {'marker' in look && <MarkerIcon marker={look.marker} font={0.46 * size} />}
    </span>
  )
}

/** A day's colour. */
export function ConceptDot({ concept, size = 26 }: { concept: number; size?: number }) {
  const { accent, tint } = paletteColour(concept)
  const style = { width: size + 10, height: size + 10, '--fill': accent, '--tint': tint } as CSSProperties
  return <span className="touch-concept-dot" style={style} aria-hidden />
}

/** A leaf of a tear-off calendar. */
export function TodayIcon() {
  return (
    <span className="touch-today" aria-hidden>
      {Number(useToday().slice(8))}
    </span>
  )
}
