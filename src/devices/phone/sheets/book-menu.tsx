// The phone's main menu: the planners, what belongs to them, and whatever the head bar had no room for.
import { useState } from 'react'
import type { Rect } from '../../../core/base/rect.ts'
import { galleryText } from '../../../core/gallery/texts.ts'
import { shareText } from '../../../core/share/texts.ts'
import { translate, translateInContext } from '../../../core/texts/translate.ts'
import { barAtBottom } from '../../../core/touch/bar-placement.ts'
import { ddayPasteEntry, openDDayPaste } from '../../../paper/tools/bar-entries.ts'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { usePenInput } from '../../../ui/input/pen-mode.ts'
import { MenuSection } from '../../../ui/overlays/popover-menu.tsx'
import { deviceStore } from '../../../ui/state/device.ts'
import { openSheet, usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { useToolBarPlace } from '../../touch/bar-place.ts'
import { useHandAndPen } from '../../touch/hand-and-pen.ts'
import { AllPadsRow, PlannerChoices, PlannerWorkRows, ShelfRow } from '../../touch/planner-rows.tsx'
import { MenuRow, ToolMenu } from '../../touch/tool-menu.tsx'
import { toolbarActions } from '../../touch/toolbar-actions.ts'

/** The planner's chip at the height of its bar; without a chip, the middle of where the bar would be. */
function chipAnchor(low: boolean): Rect {
  // Read once and without a hook, as this runs inside a state initialiser.
  const { stable, insets } = deviceStore.getState()
  const chip = document.querySelector('.ph-bookchip')
  const bar = chip?.closest('.ph-head') ?? chip
  // Height and y come from the bar, x and width from the chip: the menu clears the whole bar and
  // still lines up with the chip. If the chip is in no head bar, it serves as its own bar.
  if (chip && bar) return { ...rectOf(bar), x: rectOf(chip).x, width: rectOf(chip).width }
  // A square of 44 in the middle: on a screen 390 wide, x is 195 - 22 = 173. For a low bar on a
  // screen 844 high with an inset of 34, y is 758, so the square ends 8 above the inset. For a
  // high bar it begins 6 below the upper inset.
  return {
    x: stable.width / 2 - 22,
    y: low ? stable.height - insets.bottom - 52 : insets.top + 6,
    width: 44,
    height: 44,
  }
}

export function PhoneBookMenu({ onClose }: { onClose: () => void }) {
  const low = barAtBottom(useToolBarPlace())
  // Measured on the first render only, so the open menu keeps its place even if the head bar
  // changes behind it.
  const [anchor] = useState(() => chipAnchor(low))
  // Rows about pens show once a pen was seen, or while pen mode is on, so that the setting stays
  // within reach even without a pen in sight.
  const stylus = usePenInput(({ penSeen, penMode }) => penSeen || penMode === 'on')
  const { penOnly, inkPen, inkPenOnly } = useHandAndPen()
  return (
    <ToolMenu
      anchor={anchor}
      placement={low ? 'above' : 'below'}
      label={translate('플래너')}
      width={250}
      checks
      onClose={onClose}
    >
      <MenuSection>
        <ShelfRow />
      </MenuSection>
      <MenuSection title={translateInContext('list', '플래너')}>
        <PlannerChoices />
      </MenuSection>
      <MenuSection>
        <PlannerWorkRows />
        <AllPadsRow />
        <TuckedRows />
      </MenuSection>
      {stylus && (
        <MenuSection title={translate('손과 펜')}>
          <MenuRow {...penOnly} />
        </MenuSection>
      )}
      <MenuSection title={translate('필기')}>
        <MenuRow {...inkPen} />
        {stylus && <MenuRow {...inkPenOnly} />}
      </MenuSection>
    </ToolMenu>
  )
}

/** A week's head bar never has a button for sharing. */
function TuckedRows() {
  const kind = useShared((shared) => shared.kind)
  const front = useNav((nav) => nav.front)
  // Both flags say what the head bar had to leave out; a row here stands in for a missing button.
  const { gallery, extras } = usePhoneUi(({ headerTuck }) => headerTuck)
  // False means no row. A day offers sharing only when its button was tucked away, a week at all
  // times, worded for the single sheet when one is in front, and a month not at all.
  const share = {
    daily: extras && shareText('entry'),
    weekly: front ? translate('이 장을 이미지로 공유…') : translate('이번 주를 이미지로 공유…'),
    monthly: false as const,
  }[kind]
  // Pasting a D-day needs both a week and tucked extras; the gallery row depends on its own flag
  // alone.
  return (
    <>
      {share && <MenuRow label={share} glyph="shareTray" onSelect={() => openSheet('share')} />}
      {extras && kind === 'weekly' && (
        <MenuRow label={ddayPasteEntry().label} glyph="flagFill" onSelect={() => openDDayPaste()} />
      )}
      {gallery && <MenuRow label={galleryText('title')} glyph="magnifyingglass" onSelect={toolbarActions.gallery} />}
    </>
  )
}
