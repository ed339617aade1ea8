// The list of bookmarks, the menu of one, and the field for its name, each while it is asked for.

import { useEffect, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { BOOKMARK_COLOURS, BOOKMARK_LIMITS, bookmarkPageName, readBookmarks } from '../../core/bookmarks/bookmarks.ts'
import { type ShownBookmark, shownBookmarks } from '../../core/bookmarks/shown.ts'
import { bookmarkText as text } from '../../core/bookmarks/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { FormField } from '../../ui/controls/fields.tsx'
import { type MenuItem, PopupMenu } from '../../ui/overlays/menus.tsx'
import { AnchoredPopover, PopoverOrSheet } from '../../ui/overlays/popovers.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { keptForm, useForm } from '../../ui/state/form.ts'
import { BookmarkList } from './list.tsx'
import { bookmarkUiStore, closeBookmarkUi, openBookmarkRename, useBookmarkUi } from './state.ts'
import './panels.css'

/**
 * Answers a handler and does not close anything yet, which is why the effect below calls it twice
 * over.
 */
const close = (panel: 'list' | 'menu' | 'rename') => () => bookmarkUiStore.setState({ [panel]: null })
/**
 * Without an anchor the panel goes to the upper right: 1000 pixels of width give x = 640, which
 * leaves 40 free beside the 320. In a window narrower than 360 it starts at 0.
 */
const anchorOr = (anchor: Rect | null): Rect =>
  anchor ?? { x: Math.max(0, innerWidth - 360), y: 56, width: 320, height: 1 }

/**
 * Draws the panels that the bookmark store asks for. The store holds ids and places, while the
 * bookmarks themselves come from the planner, so an open panel follows changes to name, colour and
 * order.
 */
export function BookmarkOverlay() {
  const { list, menu, rename } = useBookmarkUi((ui) => ui)
  // Null while the planner cannot be edited, and then no panel is drawn.
  const book = usePlannerStore((planner) => (isEditable(planner) ? planner.dataOf : null))
  const bookmarks = usePlannerStore((planner) => shownBookmarks(planner.data, planner.activeBook() ?? null))
  // The panels belong to one planner, so they close when another one's data comes in. The effect
  // hands back the unsubscribing function for its cleanup.
  useEffect(() => plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && closeBookmarkUi()), [])

  // Undefined once the bookmark is gone. Its panel then disappears at this drawing, and the effect
  // below clears the request.
  const inMenu = bookmarks.find(({ id }) => id === menu?.id)
  const renamed = bookmarks.find(({ id }) => id === rename?.id)
  // A bookmark that comes back by undo must not bring its panels along.
  useEffect(() => {
    if (menu && !inMenu) close('menu')()
    if (rename && !renamed) close('rename')()
  }, [menu, inMenu, rename, renamed])
  // Stands after the hooks, which React needs to run in the same order at each drawing.
  if (!book) return null
  return (
    <>
      {list && (
        <PopoverOrSheet anchor={anchorOr(list.anchor)} width={320} label={text('title')} onClose={close('list')}>
          <BookmarkList book={book} bookmarks={bookmarks} />
        </PopoverOrSheet>
      )}
      {menu && inMenu && (
        <PopupMenu
          x={menu.x}
          y={menu.y}
          dim={isTouchForm()}
          items={bookmarkMenuItems(book, inMenu, bookmarks, { x: menu.x, y: menu.y, width: 1, height: 1 })}
          onClose={close('menu')}
        />
      )}
      {rename && renamed && (
        <BookmarkRename key={renamed.id} book={book} bookmark={renamed} anchor={anchorOr(rename.anchor)} />
      )}
    </>
  )
}

/**
 * The rectangle is the point where the menu opened, so the name field appears there too.
 */
function bookmarkMenuItems(book: string, bookmark: ShownBookmark, all: readonly ShownBookmark[], at: Rect): MenuItem[] {
  const { id } = bookmark
  const { recolor, step, remove } = plannerStore.bookmarks
  const colours = ([0, 1, 2, 3, 4, 5] as const).map((c) => ({
    label: text(`color.${c}`),
    swatch: BOOKMARK_COLOURS[c].face,
    checked: c === bookmark.c,
    onSelect: () => recolor(book, id, c),
  }))
  // The ends of the list are told by identity, which works because the bookmark was found in this
  // same array. With a single bookmark both moves are disabled.
  return [
    { label: text('rename'), onSelect: () => openBookmarkRename(id, at) },
    { kind: 'submenu', label: text('color'), nest: true, items: colours },
    { kind: 'separator' },
    { label: text('bookmarkUp'), disabled: bookmark === all[0], onSelect: () => step(book, id, -1) },
    { label: text('bookmarkDown'), disabled: bookmark === all.at(-1), onSelect: () => step(book, id, 1) },
    { kind: 'separator' },
    { label: text('remove'), danger: true, onSelect: () => remove(book, id) },
  ]
}

/**
 * The field for one name. It keeps what is typed when it is left, and can put a bookmark back that
 * was removed while the field was open.
 */
function BookmarkRename({ book, bookmark, anchor }: { book: string; bookmark: ShownBookmark; anchor: Rect }) {
  const own = usePlannerStore(({ data }) => bookmarkPageName(data, bookmark.at))
  // A bookmark that bears its page's own name starts with an empty field, and that name shows as
  // the placeholder.
  const shown = bookmark.name === own ? '' : bookmark.name
  // Fetched once for this bookmark in this planner, so later drawings work with the same kept
  // form.
  const [kept] = useState(() => keptForm(`bookmark ${book} ${bookmark.id}`))
  // This may be text kept from earlier instead of the stored name. The field selects its content
  // only when the two are equal, so the first key does not wipe out unfinished text.
  const [begun] = useState(() => kept.begin({ typed: shown }).typed)
  const [typed, setTyped] = useState(begun)
  const keep = () => {
    const { toggle, rename } = plannerStore.bookmarks
    const { id, at } = bookmark
    // Read from the store at this moment, since the bookmark in the props may be out of date.
    const listed = readBookmarks(plannerStore.getState().data)
    // Looked for by id first and then by page: if it was removed and the page was marked again,
    // the new bookmark has another id and takes the name.
    const now = listed.find((each) => each.id === id) ?? listed.find((each) => each.at === at)
    // It comes back where somebody else has taken it out meanwhile.
    if (!now && at !== null) toggle(book, at, id)
    // When the bookmark was just put back, it has the old id again, so that is the one to rename.
    rename(book, now?.id ?? id, typed)
  }
  const form = useForm({
    kept,
    // The text typed so far, against the opening text given below it.
    entered: () => ({ typed }),
    opened: { typed: shown },
    // Answers true whatever keep did, so the form is not held open.
    take: () => (keep(), true),
    keep: () => void keep(),
    close: close('rename'),
  })
  // Enter and the button go the same way: the form is left first, and the panel closes only if
  // leaving was allowed.
  const save = () => form.leave() && form.close()
  return (
    <AnchoredPopover anchor={anchor} width={300} label={text('rename')} onClose={form.giveUp} onLeave={form.leave}>
      <div className={isTouchForm() ? 'bm-panel bm-rename touch' : 'bm-panel bm-rename'}>
        <h2>{text('rename')}</h2>
        <FormField
          autoFocus
          selects={begun === shown}
          className="bm-name"
          label={text('rename')}
          value={typed}
          placeholder={own}
          maxLength={BOOKMARK_LIMITS.name}
          onChange={setTyped}
          onEnter={save}
        />
        <p>{text('nameHint', { n: BOOKMARK_LIMITS.name, date: own })}</p>
        <div>
          <button type="button" className="qm-ui bm-button" onClick={form.giveUp}>
            {translate('취소')}
          </button>
          <button type="button" className="qm-ui bm-button filled" onClick={save}>
            {text('renameDone')}
          </button>
        </div>
      </div>
    </AnchoredPopover>
  )
}
