// The open planner, as a small book. A press leads to the shelf, a right click to another planner.
import { type CSSProperties, type MouseEvent } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { PopupMenuItem } from '../../bridge/records.ts'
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
import { usePaletteCard } from './context.ts'
import { below, openPaletteMenu } from './menu.ts'

export function plannerMenu(books: readonly BookEntry[], activeId: string | null): PopupMenuItem[] {
  const planners = books.map(({ id, name, isSample }): PopupMenuItem => ({
    id: `open:${id}`,
    label: isSample && !looksLikeSample(name) ? `${name}  · ${translate('예시')}` : name,
    type: 'checkbox',
    checked: id === activeId,
  }))
  const manage = { id: 'manage', label: settingsText('manage') }
  return planners.length ? [...planners, { type: 'separator' }, manage] : [manage]
}

export function PaletteBookButton() {
  const card = usePaletteCard()
  const book = useMirror(({ books, activeId }) => books.find(({ id }) => id === activeId))
  const atHome = useShared(({ ext }) => ext.deskHome === true)
  const shelf = translate('책장')

  const chooseBook = async (event: MouseEvent<HTMLElement>) => {
    event.preventDefault()
    const { books, activeId } = mirrorStore.getState()
    const chosen = await openPaletteMenu(card, plannerMenu(books, activeId), below(event.currentTarget))
    const id = /^open:(.+)$/.exec(chosen ?? '')?.[1]
    if (id) sendCommand('book.activate', { id })
    else if (chosen === 'manage') getBridge().shell.openSettings('books')
  }
  const title = book
    ? translate('{name} · {periodText} — 누르면 책장, 오른쪽 클릭: 플래너 목록', {
        name: book.name,
        periodText: plannerPeriodLabel(book),
      })
    : translate('플래너를 만들어 주세요')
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
      <span className="pal-book-name">{book?.name ?? translate('플래너 없음')}</span>
    </button>
  )
}

/** A designed cover or a cover photo, over the colour. */
function CoverPicture({ book }: { book: BookEntry }) {
  const { face, photo } = useCoverPictures(book)
  return (face ?? photo) ? <img alt="" draggable={false} src={face ?? photo} /> : null
}
