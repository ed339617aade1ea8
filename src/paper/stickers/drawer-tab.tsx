// The sticker book as the desktop's drawer holds it, with the open sheet standing above.
import { useEffect, useMemo, useRef } from 'react'
import { createPortal } from 'react-dom'
import { useStore } from 'zustand'
import type { Rect } from '../../core/base/rect.ts'
import { DRAWER_GEOMETRY } from '../../core/pads/drawer.ts'
import { seenDayOfView } from '../../core/pads/on-page.ts'
import { padText } from '../../core/pads/texts.ts'
import { pickKoEn, stickerBookWidth, stickerSheetById } from '../../core/stickers/book.ts'
import type { StickerSheet } from '../../core/stickers/sheets.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { openSheet, useStickerBook } from '../../store/stickers/book.ts'
import { isEscapeKey } from '../../ui/input/composition.ts'
import { isEditableTarget, isOverlayOpen } from '../../ui/input/focus.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { overlayPlace } from '../../ui/overlays/floating.tsx'
import { PadArt } from '../pads/art/pad-art.tsx'
import { deskPadPrefs } from '../pads/desk-prefs.ts'
import { DrawerItem } from '../pads/drawer/drawer-item.tsx'
import { DrawerScroller } from '../pads/drawer/drawer-scroller.tsx'
import { deskSpreadMemoOpen } from '../pads/desk/spread-state.ts'
import { createPadFromDrawer, stickerPlacement } from '../pads/drawer/item-specs.ts'
import { padCarrier, padCarryStore } from '../pads/drawer/press-machine.ts'
import { useDrawerTargets } from '../pads/drawer/targets.ts'
import { paperScale } from '../pads/hit-test.ts'
import { accentOfDay } from '../pads/layer/item-state.ts'
import { padPaperNow } from '../pads/page-in-front.ts'
import { RecentStickers, SheetShelf, StickerSearchField, StickerSearchHits } from './finding.tsx'
import {
  StickerBookContext,
  type StickerButtonProps,
  useBookHost,
  useCatalogItems,
  useStickerBookOpen,
} from './host.ts'
import { OpenSheet } from './open-sheet.tsx'

export interface StickerTabProps {
  /** Where the drawer lies in the window. */
  readonly bar: Rect
  readonly hint: string
  /**
   * The sheet is rendered outside the drawer's own element, so it would not go along with a
   * leaving drawer; it is taken away as soon as this is true.
   */
  readonly leaving: boolean
}

export function StickerTab({ bar, hint, leaving }: StickerTabProps) {
  useStickerBookOpen()
  const accent = useDayAccent()
  // The memo keeps one context value until the accent changes. A new object on each render would
  // make every part that reads the host render again with each typed letter.
  const host = useMemo(() => ({ accent, Cell, PadHit }), [accent])
  // Trimmed, so a field with nothing but spaces still shows the shelf, and a trailing space does
  // not change the scroller's key and throw away its position.
  const query = useStickerBook(({ query }) => query.trim())
  // Goes into the scroller's key, because sheets arriving from the catalog change the length of
  // the row.
  const published = useCatalogItems().length
  const sheet = stickerSheetById(useStickerBook(({ sheet }) => sheet))
  return (
    <StickerBookContext value={host}>
      <div className="sb-tab">
        <div className="sb-tab-top">
          <StickerSearchField />
          <RecentStickers side={30} />
        </div>
        {/* Another row begins at its start, and is measured anew. */}
        <DrawerScroller key={`${published} ${query}`} cell={DRAWER_GEOMETRY.stickerCell} hint={hint}>
          {query ? <StickerSearchHits side={40} /> : <SheetShelf width={38} />}
        </DrawerScroller>
      </div>
      {sheet && !leaving && <SheetPopover sheet={sheet} bar={bar} />}
    </StickerBookContext>
  )
}

/**
 * The page in front is looked up inside the selector, so it is read afresh whenever the selector
 * runs. Without such a page, a view of kind `other` stands in. The result is a plain string, so a
 * planner change that leaves the colour alone gives an equal value.
 */
export function useDayAccent(): string {
  return usePlannerStore((planner) =>
    accentOfDay(planner, seenDayOfView(padPaperNow() ?? { kind: 'other' }, todayKey())),
  )
}

/**
 * The placement is handed over as a function, so it is worked out when the drawer item asks for
 * it, with the accent, size and finish of the latest render. Class, style and children pass
 * through in `look`, which lets sheet cells and loose stickers share this one component.
 */
function Cell({ k, s, finish, name, ...look }: StickerButtonProps) {
  const { accent } = useBookHost()
  const spec = () => stickerPlacement(k, accent, s, finish)
  const disabled = !useDrawerTargets().stickers
  return (
    <DrawerItem
      src={`deco:${k}`}
      spec={spec}
      label={`${padText('sticker')}, ${name}`}
      title={name}
      disabled={disabled}
      {...look}
    />
  )
}

function PadHit({ look, name }: { look: string; name: string }) {
  // A new pad takes the last used size, or `m` while none is remembered.
  const spec = () => createPadFromDrawer(look, deskPadPrefs.getState().lastSize ?? 'm')
  const disabled = !useDrawerTargets().pads
  return (
    <span className="sb-loose">
      <DrawerItem
        src={`pad:${look}`}
        spec={spec}
        label={`${padText('pad')}, ${name}`}
        title={name}
        disabled={disabled}
        className="sb-loose-cell"
      >
        <span className="sb-pad">
          <PadArt look={look} sz="s" k={0.08} />
        </span>
      </DrawerItem>
      <em aria-hidden>{name}</em>
    </span>
  )
}

const PADDING = 12

/**
 * Stands in a portal, so the drawer's own box does not bound it. React context still reaches
 * through a portal, which is how the cells inside find the host given by `StickerTab`. Closing
 * means setting the open sheet in the store to null; the tab then stops rendering this component
 * and its listeners go with it.
 */
function SheetPopover({ sheet, bar }: { sheet: StickerSheet; bar: Rect }) {
  const panel = useRef<HTMLDivElement>(null)
  const carrying = useStore(padCarryStore, ({ ghost }) => ghost !== null && !ghost.leaving)
  // All the listeners share one signal, so a single abort takes them off. The effect runs once,
  // which works because the handlers read the current state when called and keep nothing from a
  // render.
  useEffect(() => {
    const listening = new AbortController()
    // The drawer's bar counts as part of the book, so pressing it, or typing in its search field,
    // is not a press outside.
    const isInBook = (target: EventTarget | null) =>
      target instanceof Element && target.closest('.sb-popover, [data-pad-bar]')
    const onKey = (event: KeyboardEvent) => {
      // Escape is left alone if something has already used it, while a sticker is being carried,
      // and while an overlay is open, since each of those comes before the sheet.
      if (!isEscapeKey(event) || event.defaultPrevented || !padCarrier.idle || isOverlayOpen()) return
      // A text field elsewhere keeps its own Escape. The search field belongs to the book, so once
      // it is empty its Escape closes the sheet.
      if (isEditableTarget(event.target) && !isInBook(event.target)) return
      // Marks the key as used, so that one press does not also close the drawer behind the sheet.
      event.preventDefault()
      openSheet(null)
    }
    const onPress = ({ target }: PointerEvent) => {
      if (padCarrier.idle && !isOverlayOpen() && !isInBook(target)) openSheet(null)
    }
    // On the document it comes after what is picked on the page, and before the drawer.
    document.addEventListener('keydown', onKey, { signal: listening.signal })
    // Listens in the capture phase, so a press is noticed even if the element under the pointer
    // stops it from travelling on.
    addEventListener('pointerdown', onPress, { capture: true, signal: listening.signal })
    // Keeps turns of the wheel over the sheet from listeners further up. Being passive, it does
    // not hold back scrolling inside the sheet.
    panel.current!.addEventListener('wheel', (event) => event.stopPropagation(), {
      passive: true,
      signal: listening.signal,
    })
    return () => listening.abort()
  }, [])

  const width = stickerBookWidth(bar.y, innerWidth, paperScale())
  // The pads of the memo page lie over this window, and over the left half of the drawer.
  const middle = bar.x + bar.width * (deskSpreadMemoOpen() ? 0.75 : 0.5)
  // Centres the padded box on `middle`, but keeps it 12 pixels inside the window. With a window of
  // 1000, a width of 400 and a middle of 500, left is 288 and the box of 424 ends at 712. A middle
  // of 900 would give 688, which is cut to 564, so the box ends at 988. In a window too narrow for
  // both margins the outer `max` wins and the left one is kept.
  const left = Math.max(PADDING, Math.min(innerWidth - width - 3 * PADDING, middle - width / 2 - PADDING))
  return createPortal(
    <div
      ref={panel}
      role="group"
      aria-label={pickKoEn(sheet.title)}
      className={carrying ? 'sb-popover carrying' : 'sb-popover'}
      style={{
        left,
        bottom: innerHeight - bar.y + 8,
        padding: PADDING,
        borderRadius: DRAWER_GEOMETRY.r,
        zIndex: LAYERS.bar,
      }}
    >
      <OpenSheet key={sheet.id} sheet={sheet} width={width} mouse onClose={() => openSheet(null)} />
    </div>,
    overlayPlace(),
  )
}
