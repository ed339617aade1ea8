// The tablet's menu of pads and stickers. It rises from below and leaves the paper in view and in reach.
import { useEffect, useRef, useState } from 'react'
import { getBridge } from '../../../bridge/current.ts'
import { clamp } from '../../../core/base/numbers.ts'
import { type Rect, rectMidX } from '../../../core/base/rect.ts'
import { DECORATE_SHEET, MEMO_MENU_TIMING } from '../../../core/pads/desk/decorate-sheet.ts'
import { memoText } from '../../../core/pads/desk/memo-texts.ts'
import { squaresIn, type Zone } from '../../../core/pads/desk/side-column.ts'
import { STICKER_SIDE } from '../../../core/pads/geometry.ts'
import { shareText } from '../../../core/share/texts.ts'
import { stickerSheetById } from '../../../core/stickers/book.ts'
import { STICKER_SHEET_SIZE, type StickerSheet } from '../../../core/stickers/sheets.ts'
import { stickerText } from '../../../core/stickers/texts.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { openAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import {
  closePadDrawer,
  type DrawerTab,
  openPadDrawer,
  padDrawerStore,
  usePadDrawerTab,
} from '../../../paper/pads/drawer/drawer-store.ts'
import { DrawerTabs } from '../../../paper/pads/drawer/drawer-tabs.tsx'
import { carriedStickerSide } from '../../../paper/pads/drawer/item-specs.ts'
import { useDrawerTargets } from '../../../paper/pads/drawer/targets.ts'
import { clearPadSelection, insideSelectedPaperPad } from '../../../paper/pads/selection.ts'
import { decoStuckEvents } from '../../../paper/pads/sticking.ts'
import { RecentStickers, SheetShelf, StickerSearchField, StickerSearchHits } from '../../../paper/stickers/finding.tsx'
import { useStickerBookOpen } from '../../../paper/stickers/host.ts'
import { OpenSheet, StickerSizeRadio } from '../../../paper/stickers/open-sheet.tsx'
import { sheetHeight } from '../../../paper/stickers/sheet-art.tsx'
import { openTabletShare, pageElementOf } from '../../../print/share/open.ts'
import { currentPos } from '../../../store/nav/nav-store.ts'
import { openSheet, stickerBookStore, useStickerBook } from '../../../store/stickers/book.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hasBackTarget } from '../../../ui/input/back-step.ts'
import { registerBackTarget } from '../../../ui/input/back-targets.ts'
import { isEscapeKey } from '../../../ui/input/composition.ts'
import { isEditableTarget, isOverlayOpen } from '../../../ui/input/focus.ts'
import { takePress } from '../../../ui/input/gate.ts'
import { useClosedByLock } from '../../../ui/overlays/floating.tsx'
import { type ShownTouchDesk, useTouchDesk } from '../pads/desk.ts'
import { useScrollEdges } from '../../../ui/lists/scroll-edges.ts'
import {
  CoverEditorLead,
  LeadButton,
  MemoBoxButton,
  PadLooks,
  PadSizeChoice,
  PeelArea,
  usePadLooks,
  usePadSize,
} from './cells.tsx'
import { menuRules } from './menu-rules.ts'
import { isPeeling } from './peel.ts'
import { useDrawerRect } from './place.ts'
import '../look.css'

/**
 * The tab shown outlives the open one by the time of the closing animation, so that the menu still
 * has its contents while it leaves.
 */
export function TabletDecorateMenu({ visible }: { visible: Rect }) {
  const open = usePadDrawerTab()
  const [shown, setShown] = useState(open)
  // Set while rendering, so React starts over before it paints and the old tab is not seen first.
  // A null is not copied here; the effect below clears it later.
  if (open && open !== shown) setShown(open)
  useEffect(() => {
    // Opening again within that time cancels the timer, and the same menu stays mounted with its
    // state.
    if (open) return
    const timer = setTimeout(() => setShown(null), MEMO_MENU_TIMING.menuOut)
    return () => clearTimeout(timer)
  }, [open])
  return shown && <Menu tab={shown} visible={visible} closing={!open} />
}

function Menu({ tab, visible, closing }: { tab: DrawerTab; visible: Rect; closing: boolean }) {
  const rect = useDrawerRect(visible)
  const { paper, stickers: takesAny } = useDrawerTargets()
  // The function itself is passed, so React calls it once, on mount. Calling menuRules() on each
  // render and using the result would lose the rest and the earlier zoom in the middle of a drag.
  const [rules] = useState(menuRules)
  const sheet = stickerSheetById(useStickerBook((book) => book.sheet))
  useClosedByLock(closePadDrawer)
  // The watch ends as soon as closing begins, so a menu on its way out takes no more presses, keys
  // or back steps.
  useEffect(() => (closing ? undefined : watchDismissal()), [closing])
  // Only the tab of stickers can be disabled, when there is nothing that takes them. Pads stay
  // usable, and their rules tell a refusal where they cannot go.
  return (
    <PeelArea rules={rules} disabled={tab === 'deco' && !takesAny} showPads={() => openPadDrawer('pad')}>
      <div
        role="dialog"
        aria-label={memoText('menu.title')}
        className={`tp-book tb-dmenu ${closing ? 'closing' : ''}`}
        inert={closing}
        style={{ ...rectStyle(rect), position: 'fixed', borderRadius: DECORATE_SHEET.radius }}
      >
        <Head tab={tab} cover={takesAny && !paper} />
        {tab === 'pad' ? <PadsTab rect={rect} /> : <MenuStickerBook rect={rect} />}
      </div>
      {tab === 'deco' && sheet && !closing && <MenuSheetPop sheet={sheet} menu={rect} visible={visible} />}
    </PeelArea>
  )
}

/**
 * The cover flag is set when stickers are taken but no paper is there. The lead to the cover's
 * editor then stands in for the memo box, on either tab.
 */
function Head({ tab, cover }: { tab: DrawerTab; cover: boolean }) {
  // Makes a selector for one zone that answers a plain number, so a desk that changes without
  // changing its counts gives an equal result. The top is counted from the squares drawn there,
  // the bottom from the board's memo count; without a tablet's desk both are 0.
  const count = (zone: Zone) => (state: { desk: ShownTouchDesk | null }) => {
    const model = state.desk?.model
    if (model?.device !== 'tablet') return 0
    return zone === 'top' ? squaresIn(zone, model.drawn).length : model.board.memoCount
  }
  const [p, m] = [useTouchDesk(count('top')), useTouchDesk(count('bottom'))]
  return (
    <header className="tb-dmenu-head">
      <DrawerTabs
        aria-label={memoText('menu.title')}
        className="sb-segments"
        tab={tab}
        nameOf={(own) => memoText(own === 'pad' ? 'menu.pads' : 'menu.stickers')}
      />
      <div ref={useScrollEdges()} className="tb-dmenu-leads qm-scroll-x">
        {cover ? (
          <CoverEditorLead onDone={closePadDrawer} />
        ) : (
          tab === 'pad' && <MemoBoxButton onDone={closePadDrawer} />
        )}
        <span />
        {pageElementOf(currentPos()) && (
          <LeadButton onDone={closePadDrawer} go={openTabletShare}>
            {shareText('title')} ›
          </LeadButton>
        )}
        <LeadButton onDone={closePadDrawer} go={openAllPadsSheet}>
          {memoText('menu.allPads', { p, m })}
        </LeadButton>
      </div>
      <button
        type="button"
        className="qm-ui tb-dmenu-close"
        aria-label={memoText('menu.close')}
        onClick={closePadDrawer}
      >
        <Icon name="xmark" font={12} weight="bold" />
      </button>
    </header>
  )
}

function PadsTab({ rect }: { rect: Rect }) {
  const sz = usePadSize('m')
  // Two rows, so an odd number leaves one place empty: 9 looks need 5 columns, and so do 10.
  const columns = Math.ceil(usePadLooks().length / 2)
  // The height left after 112 for the rest of the menu is shared by two rows: at 240 it is 64
  // each, and the picture gets 64 - 26 = 38. A very low menu stops at 36, a high one at 76.
  const cell = clamp(Math.floor((rect.height - 112) / 2), 36, 76)
  return (
    <>
      <PadLooks
        sz={sz}
        side={cell - 26}
        row={{ gridTemplate: `repeat(2, ${cell}px) / repeat(${columns}, minmax(62px, 1fr))` }}
      />
      <footer className="tb-dmenu-foot">
        <p className="tp-note">{memoText('menu.hintPad')}</p>
        <PadSizeChoice sz={sz} />
      </footer>
    </>
  )
}

function MenuStickerBook({ rect }: { rect: Rect }) {
  // The height that is left, divided by the height of a sheet of width 1, gives the width of a
  // cover. If that height were 1.5, a menu of 250 would give 86 / 1.5, rounded down to 57. The
  // limits hold it between 36 and 66.
  const cover = clamp(Math.floor((rect.height - 164) / sheetHeight(1)), 36, 66)
  useStickerBookOpen()
  // Trimmed, so a search of nothing but spaces leaves the shelf in place.
  const query = useStickerBook((book) => book.query.trim())
  return (
    <>
      <div className="tb-dmenu-find">
        <StickerSearchField />
        <RecentStickers side={38} />
        <StickerSizeRadio />
      </div>
      {query ? <StickerSearchHits side={52} /> : <SheetShelf width={cover} />}
      <p className="tp-note">{stickerText('sheet.hint')}</p>
    </>
  )
}

function MenuSheetPop({ sheet, menu, visible }: { sheet: StickerSheet; menu: Rect; visible: Rect }) {
  const { width: W, height: H } = STICKER_SHEET_SIZE
  // Taken once as the sheet is mounted, so its size does not jump with a later zoom of the page.
  // The ratio brings the stickers on the sheet to the size that a carried one has.
  const [k] = useState(() => carriedStickerSide(100) / STICKER_SIDE)
  const room = menu.y - visible.y - 154
  // The smallest of the natural width, the width that fits the height and 460, but not less than
  // 200. A natural 500 with room for 410 gives 410; with room for only 150 it gives 200, and the
  // sheet is then taller than the room worked out above.
  const width = Math.round(Math.max(200, Math.min(W * k, (room * W) / H, 460)))
  const panel = useRef<HTMLDivElement>(null)
  // A tapped sticker goes to the middle of the page, which the sheet covers: for a moment it lets that show.
  useEffect(() => decoStuckEvents.on(() => void panel.current?.animate({ opacity: [0.2, 0.2, 1] }, 900)), [])
  // The key gives each sheet an OpenSheet of its own, so no state passes from one sheet to the
  // next. The panel's left edge is 16 short of centred: a menu with its middle at 512 and a width
  // of 400 puts it at 296.
  return (
    <div
      ref={panel}
      role="group"
      aria-label={memoText('menu.stickers')}
      className="tp-book tb-dmenu-pop"
      style={{ left: Math.round(rectMidX(menu) - width / 2 - 16), top: menu.y - 10 }}
    >
      <OpenSheet key={sheet.id} sheet={sheet} width={width} foot={false} onClose={() => openSheet(null)} />
    </div>
  )
}

/**
 * A press inside one of these leaves the menu open and goes on as usual. A control that must work
 * beside the open menu has to be listed here, or its first press will be spent on closing.
 */
const LEAVES_IT_OPEN =
  '.tb-dmenu, .tb-dmenu-pop, .tb-rail, .tb-handle, .tb-bar-row, .tb-toast-row, .touch-zoom-pill, [data-memo-tab], .qm-catch'

/** An open sheet of stickers goes first. */
function stepBack(): void {
  // A thing on the finger keeps the menu where it is, since closing would unmount the area and end
  // the carry.
  if (isPeeling()) return
  // The tab is checked as well, because a sheet stays chosen in the book while the pads are shown.
  // Without this, a step back there would close something that nobody sees.
  if (padDrawerStore.getState().open === 'deco' && stickerBookStore.getState().sheet) openSheet(null)
  else closePadDrawer()
}

/**
 * Three ways out lead to the same stepBack: a press outside, Escape and the host's back step. The
 * function answered undoes all of them.
 */
function watchDismissal(): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const onPress = (event: PointerEvent) => {
    const { target, isPrimary } = event
    // Second fingers, a press during a peel and anything under an open overlay are not meant for
    // this menu.
    if (!isPrimary || isPeeling() || isOverlayOpen() || !(target instanceof Element)) return
    // A sticker that has just been stuck on may be put right with the menu still there.
    if (target.closest(LEAVES_IT_OPEN) || insideSelectedPaperPad(target) || target.closest('[data-pad-mark]')) return
    takePress(event)
    clearPadSelection()
    stepBack()
  }
  const onKey = (event: KeyboardEvent) => {
    // Escape is left to whoever has already handled it, and to a text field such as the search for
    // stickers, where it belongs to the writing.
    if (!isEscapeKey(event) || event.defaultPrevented || isEditableTarget(event.target) || isOverlayOpen()) return
    event.preventDefault()
    stepBack()
  }
  // Capture on the window hears the press before the paper under it does. The key listener below
  // waits for bubbling instead, so that defaultPrevented can show whether someone else has used
  // the key.
  addEventListener('pointerdown', onPress, { capture: true, signal })
  addEventListener('keydown', onKey, { signal })
  // The back target is registered for as long as the menu is open. The host's part may be absent,
  // so its stop can be undefined, which the clean-up allows for.
  const stops = [
    registerBackTarget(() => true),
    getBridge().app?.onBack(() => {
      if (hasBackTarget() || isOverlayOpen()) return false
      stepBack()
      return true
    }),
  ]
  return () => {
    // The one signal removes both listeners, for presses and for keys.
    listening.abort()
    for (const stop of stops) stop?.()
  }
}
