// The collapsed palette: a handle that shows the tool in hand.
import type { CSSProperties } from 'react'
import { translate } from '../../core/texts/translate.ts'
import { markerName } from '../../core/timetable/marker-texts.ts'
import { handleToolLook, handToolLook, type ToolLook } from '../../paper/pens/tool-look.ts'
import { MarkerGlyph } from '../../paper/timetable/markers.tsx'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { useTimetableMarker } from '../../ui/state/tool.ts'
import { PaletteArrow } from './art.tsx'
import { usePaletteCard } from './context.ts'
import { useHeldByHand, usePaletteTool } from './held-tool.ts'
import { paletteHandleSize } from './size.ts'

interface PaletteHandleProps {
  onPin: () => void
  /**
   * `buttons` are the mouse buttons held down as the pointer crosses the edge, 0 for none. They
   * let the receiver tell a drag that passes by from a pointer that comes to rest.
   */
  onHover: (over: boolean, buttons: number) => void
}

/**
 * A click pins the palette open, while entering and leaving are only reported through `onHover`.
 * The tool in hand is shown as a badge and named in the title and description.
 */
export function PaletteHandle({ onPin, onHover }: PaletteHandleProps) {
  const { side, isRow } = usePaletteCard()
  const { word, pen } = usePaletteTool()
  const byHand = useHeldByHand()
  const pens = useMirror((mirror) => mirror.categories)
  const key = useTimetableMarker()
  const marker = { key, name: markerName(useMarkerCatalog(), key) }
  // The hand's tool decides only when there is no tool word. Otherwise a missing pen becomes NaN,
  // which equals no number and so no pen's id; `??` leaves a pen with id 0 as it is.
  const { look, name } =
    word === null && byHand
      ? handToolLook(byHand.tool, byHand.marker)
      : handleToolLook(word ?? '', pen ?? NaN, pens, marker)
  return (
    <button
      type="button"
      className={isRow ? 'qm-ui pal-handle row' : 'qm-ui pal-handle'}
      style={paletteHandleSize(side)}
      title={translate('팔레트 펼치기 (Ctrl+\\) — 지금 도구: {name}', { name })}
      aria-label={translate('팔레트 펼치기')}
      aria-description={translate('지금 도구: {name}', { name })}
      onClick={onPin}
      onPointerEnter={(event) => onHover(true, event.buttons)}
      onPointerLeave={(event) => onHover(false, event.buttons)}
    >
      <HandleToolBadge look={look} />
      <span className="pal-grip" />
      <PaletteArrow toward={side} size={8} />
    </button>
  )
}

/**
 * Tells the looks apart by the key they carry. Pen and eraser are drawn by the stylesheet alone,
 * the pen with its colour in `--pen`. What has neither key nor an icon is taken to be a marker, so
 * a new kind of look needs its branch before that.
 */
function HandleToolBadge({ look }: { look: ToolLook }) {
  if ('pen' in look) return <span className="pal-badge pen" style={{ '--pen': look.pen } as CSSProperties} />
  if ('eraser' in look) return <span className="pal-badge eraser" />
  return (
    <span className="pal-badge">
      {'icon' in look ? (
        <KitIcon name={look.icon} size={10} />
      ) : (
        <svg width={10} height={10} aria-hidden>
          <MarkerGlyph marker={look.marker} x={0} y={0} size={10} colour="currentColor" />
        </svg>
      )}
    </span>
  )
}
