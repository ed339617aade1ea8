// The button in the palette's foot that tucks the pads beside the planner into their tab.
import { sideText } from '../../core/pads/side-texts.ts'
import { useDeskSide } from '../../store/shared/desk-side.ts'
import { sendCommand } from '../../ui/commands.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { PaletteSettingsButton } from './settings-button.tsx'

/** It shares a line with the settings, so that the palette keeps its length when a turn brings pads. */
export function PaletteFoldAndSettings() {
  const collapsed = useDeskSide((side) => side.collapsed)
  const isOffered = useDeskSide((side) => side.collapsed || side.shown > 0)
  const label = sideText(collapsed ? 'menu.expand' : 'menu.collapse')
  return (
    <div className="pal-pair">
      {isOffered && (
        <button
          type="button"
          className="qm-ui pal-button"
          data-side-fold=""
          title={label}
          aria-label={label}
          aria-pressed={collapsed}
          onClick={() => sendCommand('deskside.collapse', {})}
        >
          <KitIcon name={collapsed ? 'chevronRight' : 'chevronLeft'} size={14} />
        </button>
      )}
      <PaletteSettingsButton />
    </div>
  )
}
