// The button in the palette's foot that pulls out the drawer of memo pads and stickers.
import { sideText } from '../../core/pads/side-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { useDeskSide } from '../../store/shared/desk-side.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { FitLabel } from './art.tsx'

/**
 * Only sends the command and keeps no state of its own. Whether it looks pressed follows from the
 * shared `padBar`, so it stays right when the drawer is opened or closed by other means.
 */
export function PaletteDecorateButton() {
  // Either of the two values counts as out; with any other the button is unpressed.
  const isOut = useShared(({ ext }) => ext.padBar === 'pad' || ext.padBar === 'deco')
  const atHome = useShared(({ ext }) => ext.deskHome === true)
  // Above zero the number appears as a badge and is added to the spoken label; at zero both leave
  // it out.
  const noRoom = useDeskSide((side) => side.noRoom)
  return (
    <button
      type="button"
      className="qm-ui pal-chip"
      data-tour="pads"
      data-decorate=""
      title={translate('꾸미기 — 아래 서랍에서 메모지 · 스티커를 골라 붙여요 (Ctrl+N 으로 메모지를 바로 만들어요)')}
      aria-label={translate('꾸미기') + (noRoom > 0 ? `, ${sideText('tab.noRoom')} ${noRoom}` : '')}
      aria-pressed={isOut}
      aria-expanded={isOut}
      inert={atHome}
      onClick={() => sendCommand('ui.decorate', {})}
    >
      <KitIcon name="star" size={13} />
      <FitLabel text={translate('꾸미기')} most={38} least={0.75} />
      {noRoom > 0 && <span className="pal-no-room">{noRoom}</span>}
    </button>
  )
}
