// The menus that the tablet's rail and its bottom bar open.
import { padText } from '../../core/pads/texts.ts'
import { shareText } from '../../core/share/texts.ts'
import { translate, translateInContext } from '../../core/texts/translate.ts'
import { ddayPasteEntry, toolFoldLabel } from '../../paper/tools/bar-entries.ts'
import { openTabletShare, pageElementOf } from '../../print/share/open.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { setSharedStore, useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import { MenuSection } from '../../ui/overlays/popover-menu.tsx'
import { decorateEntry } from '../touch/decorate/opening.ts'
import { useHandAndPen } from '../touch/hand-and-pen.ts'
import { AllPadsRow, ComposeRow, PlannerChoices, PlannerWorkRows, ShelfRow } from '../touch/planner-rows.tsx'
import { MenuRow } from '../touch/tool-menu.tsx'
import {
  openPenSettings,
  PEN_SETTINGS_ENTRY,
  toolbarActions,
  useActivePlanner,
  useKindChoices,
  useTurnAvailability,
  useUndoTitles,
} from '../touch/toolbar-actions.ts'
import { useRailSide } from './plan.ts'

const SettingsRow = () => <MenuRow label={translate('설정…')} glyph="gear" onSelect={() => toolbarActions.settings()} />

/**
 * Without a page element for the current position the row renders nothing. The position is read
 * during render with a plain call, not a hook, so this row does not by itself follow later page
 * turns.
 */
const ShareRow = () =>
  pageElementOf(currentPos()) && <MenuRow label={shareText('entry')} glyph="shareTray" onSelect={openTabletShare} />

/**
 * Every setting shown here lives in a store, so a choice made in a row comes back through the
 * hooks as a new tick or label. The foldable prop adds the row that folds the tools away or brings
 * them back.
 */
export function PlannerMenu({ foldable }: { foldable: boolean }) {
  const { penOnly, inkPen, inkPenOnly } = useHandAndPen()
  const side = useRailSide()
  const collapsed = useShared((shared) => shared.paletteCollapsed)
  // Needs both values: the side decides which way folding goes, and the collapsed state whether
  // the row offers to fold or to unfold. The row below then sends the opposite of the state read
  // here.
  const { label, glyph } = toolFoldLabel(side, collapsed)
  return (
    <>
      <MenuSection>
        <ShelfRow />
      </MenuSection>
      <MenuSection title={translateInContext('list', '플래너')}>
        <PlannerChoices />
        <PlannerWorkRows />
        <ShareRow />
      </MenuSection>
      <MenuSection title={translate('손과 펜')}>
        <MenuRow {...penOnly} />
        <MenuRow {...inkPen} />
        <MenuRow {...inkPenOnly} />
        <MenuRow
          label={translate('왼손잡이 (도구를 왼쪽에)')}
          glyph="hand"
          toggle
          checked={side === 'left'}
          onSelect={() => setSharedStore({ paletteEdge: side === 'left' ? 'right' : 'left' })}
        />
        {foldable && <MenuRow label={label} glyph={glyph} onSelect={() => toolbarActions.fold(!collapsed)} />}
      </MenuSection>
      <MenuSection title={padText('touch.decorate')}>
        <MenuRow {...decorateEntry()} onSelect={() => sendCommand('ui.decorate')} />
        <AllPadsRow />
      </MenuSection>
      <MenuSection>
        <SettingsRow />
      </MenuSection>
    </>
  )
}

interface MoreMenuProps {
  /** What the bar has buttons for needs no row. */
  readonly roomy: boolean
  /**
   * True when the bar has its own buttons for turning pages; the section with the two turning rows
   * is then left out.
   */
  readonly arrows: boolean
  /**
   * Called only from the planner row, which is there when roomy is false.
   */
  readonly onBook: () => void
  readonly onDDay: () => void
}

/**
 * The hook for hand and pen is called inside the markup, in a row that is rendered
 * unconditionally. Should that row ever depend on a condition, the call has to move up to the
 * others, because React needs the same hooks in the same order at each render.
 */
export function MoreMenu({ roomy, arrows, onBook, onDDay }: MoreMenuProps) {
  const weekly = useShared(({ kind }) => kind === 'weekly')
  const book = useActivePlanner()
  const { canRedo } = useUndoTitles()
  const { canPrev, canNext } = useTurnAvailability()
  // Both are taken off their object and called bare, so neither may rely on this.
  const { flip, redo } = toolbarActions
  return (
    <>
      <MenuSection>
        <SettingsRow />
        <MenuRow {...useHandAndPen().penOnly} />
        {weekly && <MenuRow label={ddayPasteEntry().label} glyph="flag" onSelect={onDDay} />}
        <MenuRow label={translate('다시 하기')} glyph="redo" disabled={!canRedo} onSelect={redo} />
        <ComposeRow />
        <ShareRow />
        {!roomy && <MenuRow label={book?.name ?? translate('플래너')} glyph="book" onSelect={onBook} />}
      </MenuSection>
      {!arrows && (
        <MenuSection>
          <MenuRow label={translate('이전 장')} glyph="chevronLeft" disabled={!canPrev} onSelect={() => flip(-1)} />
          <MenuRow label={translate('다음 장')} glyph="chevronRight" disabled={!canNext} onSelect={() => flip(1)} />
        </MenuSection>
      )}
    </>
  )
}

/**
 * Returns a bare array of rows, which is why each carries a key. It calls hooks, so it has to be
 * rendered as a component, as the rail does with Body, and not called as a plain function.
 */
export function KindMenu() {
  const shown = useShared((shared) => shared.kind)
  return useKindChoices().map(({ kind, name, glyph }) => (
    <MenuRow
      key={kind}
      label={name()}
      glyph={glyph}
      checked={kind === shown}
      onSelect={() => toolbarActions.kind(kind)}
    />
  ))
}

export const PenMenu = () => (
  <MenuRow label={PEN_SETTINGS_ENTRY.label()} glyph={PEN_SETTINGS_ENTRY.glyph} onSelect={openPenSettings} />
)
