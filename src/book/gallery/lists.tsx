// The gallery as a list: the hits of a search, or the titles of the diary.

import { type ComponentType, Fragment, memo, type ReactNode, useLayoutEffect, useMemo, useRef } from 'react'
import {
  galleryDayOrSectionLabel,
  type GalleryEntry,
  galleryEntryLabel,
  isInPlaceOfDay,
  sectionTitle,
} from '../../core/gallery/entries.ts'
import { HIT_LIMIT, searchFieldLabel, type SearchHit } from '../../core/gallery/search.ts'
import { galleryText, searchText } from '../../core/gallery/texts.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { useHand } from '../../paper/text/use-hand-font.ts'
import { choiceAt, choiceList } from './choices.ts'
import type { GalleryContents } from './contents.ts'
import type { ShownSearch } from './written-search.ts'

interface ListProps<Item> {
  /**
   * An index into the items. Below zero no row is marked as selected, and the list starts at its
   * top.
   */
  readonly selected: number
  readonly onOpen: (item: Item) => void
}

/**
 * A null `total` leaves the count out; one above `HIT_LIMIT` adds how many are listed. Without
 * hits the list is unmounted, so the next one with a selected row puts that row in the middle.
 */
export function SearchResults({ result: { hits, total }, ...list }: ListProps<SearchHit> & { result: ShownSearch }) {
  if (!hits.length) return <Nothing>{searchText('none')}</Nothing>
  return (
    <Rows {...list} label={searchText('placeholder')} items={hits} Row={HitRow}>
      <p className="pg-found" role="status">
        {total !== null && searchText('count', { n: total })}
        {total !== null && total > HIT_LIMIT && ` · ${searchText('more', { n: HIT_LIMIT })}`}
      </p>
    </Rows>
  )
}

/**
 * Gets nothing but the hit, so moving the selection does not render the row's content again.
 */
const HitRow = memo(function HitRow({ item: hit }: { item: SearchHit }) {
  const { entry } = hit
  // An insert that belongs to a day without taking its place is named by that day as well; for
  // other entries the label is enough.
  const label = galleryEntryLabel(entry)
  return (
    <>
      <span className="pg-where">
        {entry.type === 'insert' && entry.day && !isInPlaceOfDay(entry)
          ? `${galleryDayOrSectionLabel(entry)} · ${label}`
          : label}
        <small>{searchFieldLabel(hit)}</small>
      </span>
      <span className="pg-what">
        {hit.parts.map(({ text, hit }, at) => (hit ? <mark key={at}>{text}</mark> : text))}
      </span>
    </>
  )
})

interface DiaryContentsProps extends ListProps<GalleryEntry> {
  readonly contents: GalleryContents
  readonly shown: readonly GalleryEntry[]
}

export function DiaryContents({ contents, shown, selected, onOpen }: DiaryContentsProps) {
  // Keeps the lines the same objects from render to render. `Rows` compares the first one by
  // identity and would otherwise take each render for a new list and scroll again.
  const items = useMemo(
    () =>
      shown.map((entry): DiaryLine => {
        const title = entry.page && findInsertPage(contents.data, entry.page)?.item.title
        // The title of a stored page may be missing or of another type; the row then stays blank.
        return { entry, title: typeof title === 'string' ? title : '', current: entry === contents.current }
      }),
    [contents, shown],
  )
  // `Rows` hands back the whole line, while the caller wants its entry.
  const open = ({ entry }: DiaryLine) => onOpen(entry)
  return <Rows label={galleryText('diary')} items={items} selected={selected} Row={DiaryRow} onOpen={open} />
}

/**
 * `Rows` gives a row just its item, so what the row shows has to be in here; `entry` is also read
 * for the headings.
 */
interface DiaryLine {
  readonly entry: GalleryEntry
  readonly title: string
  readonly current: boolean
}

const DiaryRow = memo(function DiaryRow({ item: { entry, title, current } }: { item: DiaryLine }) {
  // The size follows the font of the hand: a scale of 1.1 makes 22 into 24.2.
  const { stack, scale } = useHand()
  return (
    <>
      <span className="pg-where">{galleryDayOrSectionLabel(entry)}</span>
      <span className="pg-what title" style={{ fontFamily: stack, fontSize: 22 * scale }}>
        {title}
      </span>
      {current && <span className="pg-tag">{galleryText('current')}</span>}
    </>
  )
})

export const Nothing = ({ children }: { children: string }) => (
  <p className="pg-nothing" role="status">
    {children}
  </p>
)

interface RowsProps<Item> extends ListProps<Item> {
  readonly label: string
  readonly items: readonly Item[]
  /**
   * Has to be the same component in each render. One made while rendering would mount every row
   * anew.
   */
  readonly Row: ComponentType<{ item: Item }>
  /**
   * Stands above the rows and scrolls with them, but outside the element that is the list of
   * choices.
   */
  readonly children?: ReactNode
}

/**
 * A heading comes before each row whose section differs from the row above it, so items of one
 * section must stand together or its heading is repeated.
 */
function Rows<Item extends { readonly entry: GalleryEntry }>(props: RowsProps<Item>) {
  const { items, selected, label, Row, onOpen, children } = props
  const area = useRef<HTMLDivElement>(null)
  // A list that only grows at its end stays where it was scrolled to.
  const [first] = items
  const placed = useRef<Item>(null)
  useLayoutEffect(() => {
    const row = area.current!.querySelector('.selected')
    // With the same first item the list is the same one and moves just as far as the selected row
    // needs; a new list shows that row in the middle.
    if (row) row.scrollIntoView({ block: placed.current === first ? 'nearest' : 'center' })
    else area.current!.scrollTop = 0
    // Noted after the scrolling, which still has to compare with the list before.
    placed.current = first ?? null
  }, [first, selected])

  return (
    <div ref={area} className="pg-area" tabIndex={-1}>
      <div className="pg-list">
        {children}
        <div {...choiceList} aria-label={label}>
          {items.map((item, at) => (
            <Fragment key={at}>
              {item.entry.section !== items[at - 1]?.entry.section && (
                <h3 role="presentation">{sectionTitle(item.entry.section)}</h3>
              )}
              <button
                type="button"
                {...choiceAt(at, selected < 0 ? 'first' : selected)}
                className={at === selected ? 'qm-ui pg-row selected' : 'qm-ui pg-row'}
                tabIndex={-1}
                onClick={() => onOpen(item)}
              >
                <Row item={item} />
              </button>
            </Fragment>
          ))}
        </div>
      </div>
    </div>
  )
}
