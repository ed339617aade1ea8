// The open planner, as a small book. A press leads to the shelf, a right click to another planner.
import { type CSSProperties, type MouseEvent } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { settingsText } from '../../core/settings/texts.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { looksLikeSample } from '../../core/shelf/sample-name.ts'
import { translate } from '../../core/texts/translate.ts'
import { useCoverPictures } from '../../paper/cover/pictures/cache.ts'
import { mirrorStore, useMirror } from '../../store/shared/mirror.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import type { WindowMenuRow } from '../../ui/overlays/window-menu.ts'
import { usePaletteCard } from './context.ts'
import { below, openPaletteMenu } from './menu.ts'

/**
 * One row for each planner, with the active one checked. A sample gets the extra word only if its
 * name doesn't already look like that of a sample.
 */
function plannerMenu(books: readonly BookEntry[], activeId: string | null): WindowMenuRow[] {
  const planners = books.map(({ id, name, isSample }): WindowMenuRow => ({
    label: isSample && !looksLikeSample(name) ? `${name}  · ${translate('예시')}` : name,
    checked: id === activeId,
    run: () => sendCommand('book.activate', { id }),
  }))
  const manage = {
    label: settingsText('manage'),
    // The command goes out before the settings are asked for, in the same order as at the settings
    // button.
    run() {
      sendCommand('ui.awaitWindow')
      getBridge().shell.openSettings('books')
    },
  }
  // The separator comes only with planners above it: two planners make four rows, and none leaves
  // the one row that leads to the settings.
  return planners.length ? [...planners, { type: 'separator' }, manage] : [manage]
}

export function PaletteBookButton() {
  const card = usePaletteCard()
  // Undefined when no planner is active or the active id is not among the books; title, cover and
  // name below each allow for that.
  const book = useMirror(({ books, activeId }) => books.find(({ id }) => id === activeId))
  // Tells a planner that doesn't exist from one that hasn't arrived yet. Until the mirror is
  // ready, a missing book gives neither a title nor the words for having no planner.
  const isKnown = useMirror(({ ready }) => ready)
  const atHome = useShared(({ ext }) => ext.deskHome === true)
  const shelf = translate('책장')

  // Reads the books from the store at the moment of the click, so the menu shows the list as it is
  // then and not as it was when the button was last drawn. The browser's own menu is held back.
  const chooseBook = (event: MouseEvent<HTMLElement>) => {
    event.preventDefault()
    const { books, activeId } = mirrorStore.getState()
    void openPaletteMenu(card, plannerMenu(books, activeId), below(event.currentTarget))
  }
  const title = book
    ? translate('{name} · {periodText} — 누르면 책장, 오른쪽 클릭: 플래너 목록', {
        name: book.name,
        periodText: plannerPeriodLabel(book),
      })
    : isKnown
      ? translate('플래너를 만들어 주세요')
      : undefined
  // The cover's colour falls back to number 0 without a book. It is set even when there is a
  // picture, which is drawn inside the coloured cover.
  return (
    <button
      type="button"
      className="qm-ui pal-button pal-book"
      data-tour="book"
      title={title}
      aria-label={book ? `${shelf}, ${book.name}` : shelf}
      aria-pressed={atHome}
      style={{ '--cover': paletteColour(book?.cover ?? 0).accent } as CSSProperties}
      onClick={() => sendCommand('ui.deskHome')}
      onContextMenu={chooseBook}
    >
      <span className="pal-cover">{book && <CoverPicture book={book} />}</span>
      <span className="pal-book-name">{book?.name ?? (isKnown && translate('플래너 없음'))}</span>
    </button>
  )
}

/** A designed cover or a cover photo, over the colour. */
function CoverPicture({ book }: { book: BookEntry }) {
  // The designed face wins over the photo; with neither, no image is drawn and the colour stays
  // visible.
  const { face, photo } = useCoverPictures(book)
  return (face ?? photo) ? <img alt="" draggable={false} src={face ?? photo} /> : null
}
