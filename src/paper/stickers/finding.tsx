// The ways to a sticker: the shelf of sheets, the recent row and the search.
import { useMemo } from 'react'
import { pickKoEn, sheetUse, stickerFinishOf, stickerName } from '../../core/stickers/book.ts'
import { availableCatalogSheets, catalogSheet } from '../../core/stickers/catalog.ts'
import { searchCatalog, searchStickerBook } from '../../core/stickers/search.ts'
import { BOOK_SHEETS, STICKER_SIZES, type StickerSheet } from '../../core/stickers/sheets.ts'
import { stickerText } from '../../core/stickers/texts.ts'
import {
  openSheet,
  recentStickers,
  setBookQuery,
  setBookTab,
  stickerSize,
  useStickerBook,
} from '../../store/stickers/book.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { isEscapeKey } from '../../ui/input/composition.ts'
import { useScrollEdges } from '../../ui/lists/scroll-edges.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { useStickerDrawing } from '../pads/art/kept-drawings.ts'
import { StickerArt } from '../pads/art/sticker-art.tsx'
import { useBookHost, useCatalogItems, useStickerCounts } from './host.ts'
import { StickerBookSheet } from './sheet-art.tsx'

export function StickerBookTabs() {
  const shown = useStickerBook(({ tab }) => tab)
  return (
    <div role="tablist" aria-label={stickerText('title')} className="sb-segments">
      {(['stickers', 'pads'] as const).map((tab) => (
        <button
          key={tab}
          type="button"
          role="tab"
          className="qm-ui"
          aria-selected={tab === shown}
          onClick={() => setBookTab(tab)}
        >
          {stickerText(`tab.${tab}`)}
        </button>
      ))}
    </div>
  )
}

/**
 * The typed text lives in the book's store and not in the field, so the tab and the list of hits
 * follow each letter, and a field that is mounted again shows the same words.
 */
export function StickerSearchField() {
  const query = useStickerBook(({ query }) => query)
  const words = stickerText('search.placeholder')
  return (
    <label className="sb-search">
      <KitIcon name="magnifyingglass" size={13} />
      <input
        type="search"
        className="qm-ui"
        value={query}
        placeholder={words}
        aria-label={words}
        spellCheck={false}
        onChange={({ target }) => setBookQuery(target.value)}
        onKeyDown={(event) => {
          if (!isEscapeKey(event)) return
          // An empty field lets the key through, to whatever holds the book.
          if (!query) return event.currentTarget.blur()
          event.preventDefault()
          // The open sheet listens for Escape on the document. Without this stop, the press that
          // empties the field would travel on to that listener as well.
          event.stopPropagation()
          setBookQuery('')
        }}
      />
    </label>
  )
}

/**
 * The reference itself is the key, so the row relies on holding each sticker once.
 */
export function RecentStickers({ side = 40 }: { side?: number }) {
  const recent = recentStickers.use()
  return (
    <div ref={useScrollEdges()} className="sb-recent qm-scroll-x" role="group" aria-label={stickerText('recent')}>
      <b>{stickerText('recent')}</b>
      {recent.map((k) => (
        <StickerCell key={k} k={k} side={side} />
      ))}
      {!recent.length && <span className="sb-quiet">{stickerText('recent.empty')}</span>}
    </div>
  )
}

/** The drawer of the desktop scrolls these rows itself. */
const scroller = () => (isTouchForm() ? 'qm-scroll-x' : '')

/**
 * Hits of the built-in book come first, then those of the published catalog. A host without
 * `PadHit` gets no pads at all.
 */
export function StickerSearchHits({ side = 44 }: { side?: number }) {
  const { PadHit } = useBookHost()
  const query = useStickerBook(({ query }) => query)
  const found = [...searchStickerBook(query), ...searchCatalog(query, useCatalogItems())]
  // Pads are taken out before the list is tested for emptiness, so where pads cannot be shown, a
  // query that matches only pads gives the message for no hits. In the list below, the prefix in a
  // pad's key keeps it apart from a sticker with the same reference.
  const hits = found.filter(({ kind }) => kind === 'sticker' || PadHit)
  return (
    <div ref={useScrollEdges()} className={`sb-hits ${scroller()}`}>
      {hits.map(({ kind, ref }) =>
        kind === 'pad' && PadHit ? (
          <PadHit key={`pad ${ref}`} look={ref} name={stickerName(ref)} />
        ) : (
          <StickerCell key={ref} k={ref} side={side} />
        ),
      )}
      {!hits.length && (
        <span role="status" className="sb-quiet">
          {stickerText('search.none')}
        </span>
      )}
    </div>
  )
}

/** A sticker off its sheet, with its name. */
export function StickerCell({ k, side }: { k: string; side: number }) {
  // The chosen size goes to the cell as `s`, for the sticker that will be placed. `side` only sets
  // how large the cell is here, so changing the size does not change the row.
  const { Cell, accent } = useBookHost()
  // The drawing's measures serve to fit it into the square. The scale is the smaller of a common
  // one and one that just fits: for a side of 30 these are 24 / 180, about 0.133, and 30 over the
  // longer edge. An edge of 200 would allow 0.15, so the common scale is used; an edge of 240
  // allows only 0.125 and is shrunk to fit. Thus ordinary stickers keep their sizes relative to
  // each other.
  const { w, h } = useStickerDrawing(k, accent)
  const name = stickerName(k)
  return (
    <span className="sb-loose">
      <Cell
        k={k}
        s={STICKER_SIZES[stickerSize.use()]}
        finish={stickerFinishOf(k)}
        name={name}
        className="sb-loose-cell"
        style={{ width: side, height: side }}
      >
        <StickerArt k={k} scale={Math.min((side - 6) / 180, side / Math.max(w, h))} accent={accent} />
      </Cell>
      <em aria-hidden>{name}</em>
    </span>
  )
}

/**
 * The built-in sheets stand before those of the catalog, so arriving sheets do not push them
 * along.
 */
export function SheetShelf({ width = 56 }: { width?: number }) {
  const items = useCatalogItems()
  const counts = useStickerCounts()
  // The same sheet objects are kept until the catalog items change. `StickerBookSheet` is memoised
  // on its props, so a new count of used stickers does not make it draw each cover again.
  const sheets = useMemo(() => [...BOOK_SHEETS, ...availableCatalogSheets(items).map(catalogSheet)], [items])
  return (
    <div ref={useScrollEdges()} className={`sb-shelf ${scroller()}`}>
      {sheets.map((sheet, index) => (
        <SheetCover key={index} sheet={sheet} width={width} used={sheetUse(sheet, counts).used > 0} />
      ))}
    </div>
  )
}

/**
 * The cover is a switch: a click on the open sheet's cover closes it, and on another it replaces
 * the open sheet, since the store holds one id. The dot in the accent colour appears once
 * something from the sheet is in use.
 */
export function SheetCover({ sheet, width, used }: { sheet: StickerSheet; width: number; used: boolean }) {
  const { accent } = useBookHost()
  // Gives a boolean and not the id, so opening a sheet changes the value only for the cover that
  // opens and the one that closes.
  const open = useStickerBook((book) => book.sheet === sheet.id)
  const [title, count] = [pickKoEn(sheet.title), stickerText('sheet.count', { n: sheet.stickers.length })]
  return (
    <button
      type="button"
      className="qm-ui sb-cover"
      data-sheet-cover={sheet.id}
      aria-label={`${title}, ${count} — ${stickerText('sheet.open')}`}
      aria-expanded={open}
      onClick={() => openSheet(open ? null : sheet.id)}
    >
      <span className={`sb-cover-art ${sheet.finish}`}>
        <StickerBookSheet sheet={sheet} width={width} accent={accent} />
        {used && <i style={{ background: `#${accent}` }} />}
      </span>
      <b>{title}</b>
      <small>{count}</small>
    </button>
  )
}
