// Rows about the open planner, for the menus of phone and tablet alike.
import { getBridge } from '../../bridge/current.ts'
import { bookmarkText } from '../../core/bookmarks/texts.ts'
import { padText } from '../../core/pads/texts.ts'
import { composeEntryText } from '../../core/page-plan/entry-texts.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { settingsText } from '../../core/settings/texts.ts'
import { looksLikeSample } from '../../core/shelf/sample-name.ts'
import { translate } from '../../core/texts/translate.ts'
import { openBookmarkList } from '../../paper/bookmarks/state.ts'
import { openAllPadsSheet } from '../../paper/pads/desk/all-pads-store.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { openComposerEdit } from '../../ui/state/composer.ts'
import { MenuRow } from './tool-menu.tsx'
import { toolbarActions, useActivePlanner } from './toolbar-actions.ts'

/**
 * Supplies menu rows that switch between planners, go to the shelf, or open tools for the planner
 * in use. The list of planners and the active id come from the shared mirror, so the rows follow
 * changes there; the selections go out through the toolbar actions or open their sheet directly. A
 * sample gets a tag after its name unless the name already looks like one.
 */
const listedPlannerName = ({ name, isSample }: BookEntry): string =>
  isSample && !looksLikeSample(name) ? `${name}  · ${translate('예시')}` : name

export const ShelfRow = () => (
  <MenuRow label={translate('책장으로 가기')} glyph="booksFill" onSelect={toolbarActions.shelf} />
)

/**
 * The active planner shows its bare name with a check mark, so the sample tag can appear on the
 * others alone.
 */
export function PlannerChoices() {
  const activeId = useMirror((mirror) => mirror.activeId)
  return useMirror((mirror) => mirror.books).map((book) => (
    <MenuRow
      key={book.id}
      label={book.id === activeId ? book.name : listedPlannerName(book)}
      checked={book.id === activeId}
      onSelect={() => toolbarActions.activate(book.id)}
    />
  ))
}

export const ComposeRow = () => (
  <MenuRow
    label={composeEntryText('menu')}
    glyph="calendar"
    disabled={!useActivePlanner()}
    onSelect={() => openComposerEdit('days')}
  />
)

export const AllPadsRow = () => <MenuRow label={padText('allPads')} glyph="squareStack" onSelect={openAllPadsSheet} />

/**
 * The PDF row depends on the bridge having a print capability; without one the row is left out,
 * not greyed.
 */
export const PlannerWorkRows = () => (
  <>
    <MenuRow label={settingsText('manage')} glyph="books" onSelect={() => toolbarActions.settings('books')} />
    <ComposeRow />
    <MenuRow label={`${bookmarkText('title')}…`} glyph="bookmark" onSelect={() => openBookmarkList()} />
    {getBridge().print && (
      <MenuRow label={translate('PDF로 내보내기…')} glyph="printer" onSelect={() => toolbarActions.settings('pdf')} />
    )}
  </>
)
