// The tools that write on the timetable in words and markers.
import type { ReactNode } from 'react'
import { visibleMarkers } from '../../core/timetable/marker-catalog.ts'
import { markerKind, markerName } from '../../core/timetable/marker-texts.ts'
import { markerPickHint, markerToolHint } from '../../core/timetable/marker-tool-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { MarkerGlyph } from '../../paper/timetable/markers.tsx'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import type { Point } from '../../core/base/rect.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { chooseTool, pickTimetableMarker, useTimetableMarker } from '../../ui/state/tool.ts'
import { FitLabel } from './art.tsx'
import { usePaletteCard } from './context.ts'
import { usePaletteTool } from './held-tool.ts'
import { atPointer, below, openPaletteMenu } from './menu.ts'

/**
 * Has no menu of its own: pressed while chosen, it just chooses 'note' again.
 */
export function PaletteTextTool() {
  const chosen = usePaletteTool().word === 'note'
  return (
    <button
      type="button"
      className="qm-ui pal-chip"
      data-tour="text"
      title={translate('타임테이블에 글씨 쓰기 — 칸을 누르거나 끌어서 쓰기 시작')}
      aria-pressed={chosen}
      onClick={() => chooseTool('note')}
    >
      <ChipFace icon={<KitIcon name="pencil" size={13} />} text={translate('글씨')} />
    </button>
  )
}

/** Pressed once more it offers all markers. */
export function PaletteMarkerTool() {
  const card = usePaletteCard()
  // The tool's word is 'meal' for whichever marker is picked. Which one that is comes from
  // `useTimetableMarker`, so the chip's pressed state and its face change independently.
  const chosen = usePaletteTool().word === 'meal'
  const marker = useTimetableMarker()
  const catalog = useMarkerCatalog()
  // Asks for the kind of the marker, not for the tool's word, which would be 'meal' for the others
  // too.
  const isMeal = markerKind(catalog, marker) === 'meal'
  const hint = isMeal
    ? translate('밥시간 — 시작 칸부터 끝 칸까지 끌기 (한 칸만 끌면 10분, 누르기만 하면 1시간)')
    : markerToolHint(catalog, marker)

  // Builds the rows when the menu opens, so they follow the current catalog and tick the current
  // marker. `openPaletteMenu` holds the palette open until the menu is done.
  const offer = (at: Point) => {
    const rows = visibleMarkers(catalog).map(({ key }) => ({
      label: markerName(catalog, key),
      checked: key === marker,
      run: () => pickTimetableMarker(key),
    }))
    void openPaletteMenu(card, rows, at)
  }
  return (
    <button
      type="button"
      className="qm-ui pal-chip"
      data-tour="meal"
      data-marker-tool={marker}
      title={`${hint}\n${markerPickHint()}`}
      aria-pressed={chosen}
      onClick={(event) => (chosen ? offer(below(event.currentTarget)) : chooseTool('meal'))}
      onContextMenu={(event) => {
        // Keeps the browser's own menu away. A right click offers the markers even while another
        // tool is chosen.
        event.preventDefault()
        offer(atPointer(event))
      }}
    >
      <ChipFace
        icon={
          <svg width={13} height={13} aria-hidden>
            <MarkerGlyph marker={marker} x={0} y={0} size={13} colour="currentColor" />
          </svg>
        }
        text={markerName(catalog, marker)}
      />
    </button>
  )
}

/**
 * The label has 36 pixels and may shrink to 0.75. A text 40 pixels wide is drawn at 36 / 40 = 0.9;
 * beyond 36 / 0.75 = 48 pixels it no longer fits by shrinking.
 */
export function ChipFace({ icon, text }: { icon: ReactNode; text: string }) {
  return (
    <>
      {icon}
      <FitLabel text={text} most={36} least={0.75} />
    </>
  )
}
