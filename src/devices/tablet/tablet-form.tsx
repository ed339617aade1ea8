// The tablet form: the paper on its desk, with the rail or the bottom bar and what else floats over it.
import { useEffect, useLayoutEffect } from 'react'
import { DeskTouchLayer, ForwardHint } from '../../book/desk/touch-layer.tsx'
import { type Rect, rectMidX } from '../../core/base/rect.ts'
import { InkToolbar } from '../../paper/ink/ink-toolbar.tsx'
import { usePadDrawerTab } from '../../paper/pads/drawer/drawer-store.ts'
import { useNav } from '../../store/nav/nav-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { setChromeReserve, useDevice } from '../../ui/state/device.ts'
import { useDrawerRect } from '../touch/decorate/place.ts'
import { TabletPaintBubble } from '../touch/paint/bubbles.tsx'
import { ZoomPill } from '../touch/zoom-pill.tsx'
import { installTabletBack } from './back.ts'
import { flyCarriedTasks } from './carry-glow.ts'
import { type ShownPlan, useTabletPlan } from './plan.ts'
import { TabletRail } from './rail/rail.tsx'
import { TabletStage } from './stage.tsx'
import { ToastRow } from './toast-row.tsx'
import { TabletToolBar } from './tool-bar.tsx'
import { useZoomUi, zoomController } from './zoom.ts'
import './tablet.css'

/**
 * The module is imported when `onFirstNeed` calls this loader, not along with the form. The
 * month's page is needed only in a narrow window.
 */
const TouchMonthlyPage = onFirstNeed(async () => (await import('../touch/month/touch-month.tsx')).TouchMonthlyPage)

const TabletDeskPads = onFirstNeed(async () => (await import('./desk-pads.tsx')).TabletDeskPads)
/**
 * The second argument tells when the menu is needed: as soon as a tab of the drawer is open. It is
 * a hook, so it has to be called while rendering.
 */
const TabletDecorateMenu = onFirstNeed<{ visible: Rect }>(
  async () => (await import('../touch/decorate/menu.tsx')).TabletDecorateMenu,
  () => usePadDrawerTab() !== null,
)

export function TabletForm() {
  const plan = useTabletPlan(useShared((shared) => shared.kind))
  const { screen, layout, visible } = plan
  const { bar, book, reserve } = layout
  // Set before the paint, so that what reads the reserve does not show one frame with the old one.
  useLayoutEffect(() => setChromeReserve(reserve), [reserve])
  // The reserve is cleared in an effect of its own that ends only with the form. As the cleanup of
  // the effect above, it would also empty the reserve between two values.
  useEffect(() => () => setChromeReserve({}), [])
  useEffect(installTabletBack, [])
  // Runs only while a book lies open, and starts anew when the layout brings another `book`
  // object, since the flight needs its current places.
  useEffect(() => (book ? flyCarriedTasks(book) : undefined), [book])

  const { width, height, insets } = screen
  const typing = useDevice(({ keyboard }) => keyboard.visible)
  const front = useNav((nav) => nav.front)
  // In a narrow window a month's paper would be too small to read.
  const dashboard = bar !== null && plan.kind === 'monthly' && !front
  // Turns a place measured from the top into a CSS `bottom`, with a gap of 10. On a screen 1000
  // high with the bar at 930 it is 80. Without a bar it is null, which the `??` below passes over.
  const aboveBar = bar && height - bar.y + 10
  const drawer = useDrawerRect(visible)
  // Null while no tab is open. The toast row takes the first of drawer, bar and screen edge that
  // is there, so an open drawer lifts the toasts above itself even where there is a bar.
  const aboveDrawer = usePadDrawerTab() && height - drawer.y + 10
  return (
    <>
      <TabletStage plan={plan} bare={dashboard}>
        <Boundary name="desk pads">{!dashboard && <TabletDeskPads plan={plan} />}</Boundary>
      </TabletStage>
      <Boundary name="decorating">{!dashboard && <TabletDecorateMenu visible={visible} />}</Boundary>
      {dashboard && (
        <Boundary name="month">
          <TouchMonthlyPage frame={{ ...insets, top: insets.top + 12, bottom: height - bar.y + 8, zIndex: 30 }} />
        </Boundary>
      )}
      <DeskTouchLayer />
      <Boundary name="tablet tools">
        <ForwardHint centreX={rectMidX(visible)} top={visible.y + 62} />
        <TabletZoomPill plan={plan} />
        {bar ? <TabletToolBar rect={bar} available={width - insets.left - insets.right} /> : <TabletRail plan={plan} />}
        <div
          className="tb-ink-row"
          // It would ride on the keyboard, over the line that is typed.
          inert={typing}
          style={{ left: visible.x, width: visible.width, bottom: aboveBar ?? insets.bottom + 14 }}
        >
          <InkToolbar />
        </div>
        <TabletPaintBubble />
        <ToastRow bottom={aboveDrawer ?? aboveBar ?? insets.bottom + 24} />
      </Boundary>
    </>
  )
}

/**
 * A component of its own, so that a changing zoom draws the pill again and not the whole form.
 */
function TabletZoomPill({ plan: { visible } }: { plan: ShownPlan }) {
  // Rounding to hundredths hides changes too small to read: 1.004 stays 1, and 1.236 becomes 1.24.
  // While the zoom is off or on its way back, the pill is told 1 at once and does not count down.
  const zoom = useZoomUi(({ z, off, returning }) => (off || returning ? 1 : Math.round(z * 100) / 100))
  return <ZoomPill zoom={zoom} centreX={rectMidX(visible)} top={visible.y + 10} onFit={() => zoomController.fit()} />
}
