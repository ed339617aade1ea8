// The pictures of markers outside of a timetable, and the choice between them.
import { hexWithAlpha } from '../../../../core/page/colours.ts'
import { currentLanguage } from '../../../../core/texts/translate.ts'
import {
  BUILT_IN_MARKER_PARTS,
  isMarkerIcon,
  MARKER_ICONS,
  type MarkerIcon,
  PICTURE_SIZE,
} from '../../../../core/timetable/marker-pictures.ts'
import { markerPaneText } from '../../../../core/timetable/marker-pane-texts.ts'
import { isBuiltInMarker } from '../../../../core/timetable/markers.ts'
import { MarkerParts } from '../../../../paper/timetable/markers.tsx'
import { KitRow } from '../../../../ui/adaptive.tsx'
import { Radios } from '../../../../ui/controls/radios.tsx'

/** `icon` is one of the icons, or the key of one of the program's own markers. */
export function MarkerPicture({ icon, size, colour }: { icon: string; size: number; colour: string }) {
  // An icon name is looked up first, then a built-in marker's key. A string that is neither gets
  // the parts of 'meal', so there is always something to draw.
  const parts = isMarkerIcon(icon)
    ? MARKER_ICONS[icon].parts
    : BUILT_IN_MARKER_PARTS[isBuiltInMarker(icon) ? icon : 'meal']
  return (
    <svg className="mk-picture" viewBox={`0 0 ${PICTURE_SIZE} ${PICTURE_SIZE}`} width={size} height={size} aria-hidden>
      <MarkerParts parts={parts} colour={colour} />
    </svg>
  )
}

/**
 * The picture takes 0.56 of 30, which is 16.8 pixels, and shares its colour with the border. As in
 * MarkerPicture, icon may also be a built-in marker's key.
 */
export const MarkerListBadge = ({ icon, colour }: { icon: string; colour: string }) => (
  <span className="mk-badge" style={{ borderColor: colour }}>
    <MarkerPicture icon={icon} size={30 * 0.56} colour={colour} />
  </span>
)

/**
 * Object.keys gives plain strings, hence the cast. The order of the table is the order in the
 * picker.
 */
const icons = Object.keys(MARKER_ICONS) as MarkerIcon[]

interface IconPickerProps {
  /**
   * Null means that no icon is chosen, so none is highlighted.
   */
  readonly value: string | null
  readonly accent: string
  /**
   * The second argument lets a caller tell a press from a move with the arrow keys, for example to
   * close the picker only after a press.
   */
  readonly onPick: (icon: MarkerIcon, how: 'press' | 'arrow') => void
}

/**
 * Holds no choice of its own: the highlight follows value, so the caller has to pass the picked
 * icon back. The buttons need their spoken names because the pictures are hidden from screen
 * readers.
 */
export function MarkerIconPicker({ value, accent, onPick }: IconPickerProps) {
  const nameOf = (icon: MarkerIcon) => MARKER_ICONS[icon].name[currentLanguage()]
  return (
    <KitRow>
      <Radios
        className="mk-icons"
        label={markerPaneText('icon')}
        options={icons}
        value={value}
        onPick={onPick}
        buttonOf={(icon) => ({
          'aria-label': nameOf(icon),
          title: nameOf(icon),
          ...(icon === value && { style: { background: hexWithAlpha(accent, 0.14) } }),
        })}
        draw={(icon) => <MarkerPicture icon={icon} size={19} colour={icon === value ? accent : 'currentColor'} />}
      />
    </KitRow>
  )
}
