// The drawer at the foot of the planner window, from which memo pads and stickers are taken.
import { type CSSProperties, useEffect, useState } from 'react'
import { isRecord } from '../../../core/base/json.ts'
import { DRAWER_GEOMETRY as G, drawerPlacement, springEasing } from '../../../core/pads/drawer.ts'
import { PAD_SIZES, type PadSize } from '../../../core/pads/geometry.ts'
import { viewPadsAndDecos } from '../../../core/pads/on-page.ts'
import { paperPadText } from '../../../core/pads/paper-texts.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { padText } from '../../../core/pads/texts.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { isEscapeKey } from '../../../ui/input/composition.ts'
import { isEditableTarget, isOverlayOpen } from '../../../ui/input/focus.ts'
import { releasePressedButton } from '../../../ui/input/press.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { useWindowRoom } from '../../frame/page-frame.tsx'
import { StickerTab } from '../../stickers/drawer-tab.tsx'
import { deskPadPrefs, useDeskPadPrefs } from '../desk-prefs.ts'
import { openAllPadsSheet } from '../desk/all-pads-store.ts'
import { shownPageView } from '../desk/requests.ts'
import { DrawerGhost } from './drawer-ghost.tsx'
import { PadRow } from './drawer-rows.tsx'
import { DrawerScroller, moveItemFocus } from './drawer-scroller.tsx'
import { closePadDrawer, type DrawerTab, usePadDrawerTab } from './drawer-store.ts'
import { DrawerTabs } from './drawer-tabs.tsx'
import { useDrawerTargets } from './targets.ts'
import './drawer.css'

/**
 * Keeps the drawer on the page while the store names a tab, and for a slide's length plus 60 ms
 * after it names none, so that the way out can be seen. DrawerHost turns the store's tab into the
 * one still shown. MemoDrawer measures the window, places the bar and fills it with pads or
 * stickers. The chosen size goes into the desk preferences and comes back from there, so the rows
 * and the size buttons follow one value.
 */
const EXIT_MS = G.slideMs + 60

/**
 * While `open` is null, `shown` still holds the last tab, and that difference is what MemoDrawer
 * gets as `leaving`.
 */
export function DrawerHost() {
  const open = usePadDrawerTab()
  const [shown, setShown] = useState(open)
  // Set while rendering, so a newly opened tab is drawn without waiting for an effect. The
  // comparison keeps this from looping, and a null is left to the timer below.
  if (open && open !== shown) setShown(open)
  useEffect(() => {
    if (!open) {
      // Opening again before this fires clears it, so a drawer called back in the middle of its
      // slide is not taken away.
      const exit = setTimeout(() => setShown(null), EXIT_MS)
      return () => clearTimeout(exit)
    }
    // The first item is to be on the page in the very frame in which it is let go.
    void import('../layer/paper-items.tsx')
    addEventListener('keydown', closeByEscape)
    return () => removeEventListener('keydown', closeByEscape)
  }, [open])
  // The ghost stands beside the drawer and not in it, so an item on its way is still drawn when
  // the drawer is gone.
  return (
    <>
      {shown && <MemoDrawer tab={shown} leaving={!open} />}
      <DrawerGhost />
    </>
  )
}

/** Whatever is carried, written or picked has taken the key before. */
function closeByEscape(event: KeyboardEvent): void {
  // Escape inside a field or under an open overlay belongs to that, and a key already marked as
  // handled is left alone.
  if (!isEscapeKey(event) || event.defaultPrevented || isEditableTarget(document.activeElement) || isOverlayOpen())
    return
  event.preventDefault()
  closePadDrawer()
}

/**
 * Passes the geometry of the core on to the styles as custom properties, so that sizes and times
 * are written down once. The lift is negated because up is negative on the screen.
 */
const measures = {
  '--pad-bar-r': `${G.r}px`,
  '--pad-bar-px': `${G.padX}px`,
  '--pad-bar-py': `${G.padY}px`,
  '--pad-bar-tabs': `${G.tabsW}px`,
  '--pad-bar-tools': `${G.toolsW}px`,
  '--pad-bar-spacing': `${G.spacing}px`,
  '--pad-bar-hover-scale': G.hoverScale,
  '--pad-bar-hover-lift': `${-G.hoverLift}px`,
  '--pad-bar-hover-ms': `${G.hoverMs}ms`,
  '--pad-bar-hover-ease': springEasing(G.hoverMs, 0.7),
  '--pad-bar-ms': `${G.slideMs}ms`,
  '--pad-bar-ease': springEasing(G.slideMs, G.slideDamping),
  '--pad-bar-slide': `${G.slideDistance}px`,
  '--pad-bar-fade-ms': `${G.fadeMs}ms`,
}

/**
 * While leaving it is inert, so nothing in it can be pressed or focused during the slide. The
 * attribute `data-pad-bar` and the class `leaving` are also read by overPadBar, which finds the
 * bar by the one and passes it over by the other.
 */
export function MemoDrawer({ tab, leaving = false }: { tab: DrawerTab; leaving?: boolean }) {
  const room = useWindowRoom()
  const bar = drawerPlacement(room, room)
  const height = tab === 'pad' ? bar.height : G.stickersH
  const { x, width } = bar
  // The bottom edge stays where the pad bar has it and the height grows upwards: a bar at 600 with
  // height 120 ends at 720, so stickers 300 high start at 420. In a low window the top stops at
  // the inset instead.
  const y = Math.max(G.screenInset, bar.y + bar.height - height)
  const targets = useDrawerTargets()
  // Medium until a size has been chosen.
  const sz = useDeskPadPrefs(({ lastSize }) => lastSize ?? 'm')
  const isPads = tab === 'pad'
  const cell = isPads ? G.padCell : G.stickerCell
  const padHint = targets.desk ? sideText('drawer.hint') : paperPadText('drawer.paperHint')
  const stickerHint = targets.stickers ? sideText('drawer.stickerHint') : padText('stickerOnlyPaper')
  const place = { left: x, top: y, width, height, zIndex: LAYERS.bar, '--pad-bar-cell': `${cell}px` }
  return (
    <div
      role="toolbar"
      aria-label={padText(isPads ? 'padLong' : 'sticker')}
      className={`pad-bar ${tab} ${leaving ? 'leaving' : ''}`}
      data-pad-bar=""
      data-pad-drawer={tab}
      inert={leaving}
      style={{ ...measures, ...place } as CSSProperties}
      onKeyDown={moveItemFocus}
      onClickCapture={releasePressedButton}
    >
      <DrawerTabs
        aria-label={paperPadText('drawer')}
        aria-orientation="vertical"
        className="pad-bar-tabs"
        tab={tab}
        nameOf={(own) => padText(own === 'pad' ? 'pad' : 'sticker')}
      />
      {isPads ? (
        <DrawerScroller cell={cell} hint={padHint}>
          <PadRow sz={sz} targets={targets} />
        </DrawerScroller>
      ) : (
        <StickerTab bar={{ x, y, width, height }} hint={stickerHint} leaving={leaving} />
      )}
      <div className="pad-bar-tools">
        <div className="pad-bar-head">
          {isPads && (
            <span>{targets.desk ? <DeskPadCount /> : `${padText('menu.size')} · ${padText(`size.${sz}`)}`}</span>
          )}
          <button
            type="button"
            className="qm-ui pad-bar-close"
            aria-label={paperPadText('drawer.close')}
            title={paperPadText('drawer.closeKey')}
            onClick={closePadDrawer}
          >
            <KitIcon name="xmark" size={10} />
          </button>
        </div>
        {isPads && <SizeButtons chosen={sz} />}
        {isPads && (
          <button type="button" className="qm-ui pad-bar-all" disabled={!targets.ready} onClick={showAllPads}>
            {padText('allPads')}
          </button>
        )}
      </div>
    </div>
  )
}

/**
 * Closing the drawer also cancels a press that is still live on an item, as the press machine
 * listens to the drawer's store.
 */
function showAllPads(): void {
  closePadDrawer()
  openAllPadsSheet()
}

/**
 * Holds no state of its own: a click writes `lastSize`, and MemoDrawer reads it and hands it back
 * as `chosen`. The squares grow by step, 7 pixels for the first size and 10.5 for the second.
 */
function SizeButtons({ chosen }: { chosen: PadSize }) {
  return (
    <div role="group" aria-label={padText('menu.size')} className="pad-bar-sizes">
      {PAD_SIZES.map((sz, step) => (
        <button
          key={sz}
          type="button"
          className="qm-ui"
          aria-label={padText(`size.${sz}`)}
          title={padText(`size.${sz}`)}
          aria-pressed={sz === chosen}
          onClick={() => deskPadPrefs.setState({ lastSize: sz })}
        >
          <i style={{ width: 7 + 3.5 * step, height: 7 + 3.5 * step }} />
        </button>
      ))}
    </div>
  )
}

/** The pads beside the page in front, and how many of them find no room there. */
function DeskPadCount() {
  // Answers a plain number, so changes in the planner that leave the count alone draw nothing
  // anew. Two pinned pads and three of the day make 5; without a desk view it is 0.
  const n = usePlannerStore(({ data }) => {
    const { desk } = viewPadsAndDecos(data, shownPageView(), todayKey())
    return desk ? desk.pin.length + desk.day.length : 0
  })
  // The shared extension has no fixed shape, so anything but a record counts as 0. A `noRoom` that
  // is no number becomes NaN, which is not above 0, and the plain heading is shown.
  const m = useShared(({ ext: { deskSide } }) => (isRecord(deskSide) ? Number(deskSide.noRoom) : 0))
  return m > 0 ? sideText('drawer.headNoRoom', { n, m }) : sideText('drawer.head', { n })
}
