// The touch desk: its pads, the guides and the memo tab in the layer that the camera moves, and over it the pills and the menus.
import { useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { createPortal } from 'react-dom'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import type { MemoTab } from '../../../core/pads/desk/memo-tab.ts'
import { memoText } from '../../../core/pads/desk/memo-texts.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { deskRecordsOf, type PadDeskScene, deskSideModel, type TouchDeskModel } from '../../../core/touch/pads/model.ts'
import { offScreenPills, tuckedAt } from '../../../core/touch/pads/pills.ts'
import { touchPadText } from '../../../core/touch/pads/texts.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { setTouchDesk } from '../../../paper/pads/desk-link.ts'
import { useDeskPadsHidden } from '../../../paper/pads/desk-prefs.ts'
import { openAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import { memoViewEvent, memoViewStore } from '../../../paper/pads/desk/memo-view.ts'
import { deviceChoice } from '../../../store/device/device-choice.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { overlayPlace } from '../../../ui/overlays/floating.tsx'
import { MenuSheet } from '../../../ui/overlays/menus.tsx'
import { showToast } from '../../../ui/overlays/toast.ts'
import { useEditKey } from '../../../ui/state/editing.ts'
import { watchDeskPresses } from './desk-presses.ts'
import { revealMemoPage, showCarried, touchDeskStore, type TouchDeskSurface } from './desk.ts'
import { DropGuides } from './guides.tsx'
import { closeDeskMenu, deskMenuStore } from './menus.ts'
import { paperToDeskSlots } from './moves.ts'
import { OffScreenPill } from './pill.tsx'
import '../look.css'
import './pads.css'

/**
 * Draws the desk around the paper on touch devices and keeps the rest of the program informed of
 * it. Planner records and the scene become one model, which feeds the pads, guides, memo tab and
 * pills and is published in touchDeskStore along with the layer's element. The layer carries the
 * camera's transform, while pills and menus go through a portal and so stay outside that scaling.
 * The code that draws pads is loaded the first time a model has records. Pads also wait for the
 * layer element, as it is part of what the store publishes.
 */
const TouchDeskPads = onFirstNeed<{ model: TouchDeskModel }>(
  async () => (await import('./desk-pads.tsx')).TouchDeskPads,
  ({ model }) => model.records.length > 0,
)

export function TouchPadSurface({ surface }: { surface: TouchDeskSurface }) {
  const { scene, layer } = surface
  const hidden = useDeskPadsHidden()
  // Hidden pads give an empty list, so the model, the first hint and the button that opens the
  // full list all act as if there were none. The shallow comparison keeps the old array while its
  // records are the same, which lets the memo below hold.
  const records = usePlannerStore(useShallow(({ data }) => (hidden ? [] : deskRecordsOf(data, scene))))
  const model = useMemo(() => deskSideModel(scene, records), [scene, records])
  // State and not a ref: attaching the element has to cause another render, which publishes the
  // desk and lets the pads in.
  const [element, setElement] = useState<HTMLElement | null>(null)
  useLayoutEffect(
    () => touchDeskStore.setState({ desk: element && { surface, model, element } }),
    [surface, model, element],
  )
  // Depends on the device alone, so camera moves and edits do not restart the press watcher. When
  // the device changes the scene does too, and as React runs cleanups before new layout effects,
  // the desk that the cleanup sets to null is published again in the same commit.
  useLayoutEffect(() => serveDesk(scene.device), [scene.device])
  useFirstHint(scene.device, records.length > 0)
  return (
    <div
      ref={setElement}
      className="tp-layer"
      style={{ transform: `scale(${layer.scale}) translate(${-layer.ox}px, ${-layer.oy}px)` }}
    >
      {model.device === 'tablet' && model.board.tab && <MemoTabButton tab={model.board.tab} on={model.memo} />}
      <DropGuides model={model} />
      {element && <TouchDeskPads model={model} />}
      {createPortal(<Pills model={model} surface={surface} />, overlayPlace())}
    </div>
  )
}

/**
 * Registers the desk and starts watching presses. The returned function undoes both and also
 * clears the published desk, a carried pad and an open menu, so that nothing points at a layer
 * that is gone.
 */
function serveDesk(device: PadDeskScene['device']): () => void {
  setTouchDesk({ ...paperToDeskSlots, tablet: device === 'tablet' })
  const stop = watchDeskPresses()
  return () => {
    stop()
    setTouchDesk({})
    touchDeskStore.setState({ desk: null })
    showCarried(null)
    closeDeskMenu()
  }
}

/**
 * Any stored text other than "1" reads as not shown yet.
 */
export const deskPadHintShown = deviceChoice('quillmoor:deskPadHint', {
  read: (text) => text === '1',
  write: (on) => (on ? '1' : null),
})

function useFirstHint(device: PadDeskScene['device'], hasPads: boolean): void {
  useEffect(() => {
    if (!hasPads || deskPadHintShown.get()) return
    // Marked before the toast, so a second run of the effect, as after a change of device, finds
    // the mark and stays silent.
    deskPadHintShown.set(true)
    const first = sideText('touch.first')
    showToast(device === 'tablet' ? touchPadText('firstOnTablet') : touchPadText('firstOnPhone', { first }), {
      glyph: 'hand',
      unasked: true,
    })
  }, [device, hasPads])
}

/**
 * The button covers the hit area, and the label is placed inside it by the difference: with rect.y
 * 30 and hit.y 20 the label starts 10 px down.
 */
function MemoTabButton({ tab: { rect, hit, label }, on }: { tab: MemoTab; on: boolean }) {
  return (
    <button
      type="button"
      className={`qm-ui tp-memo-tab ${on ? 'on' : ''}`}
      aria-label={memoText(on ? 'memo.a11yTabBack' : 'memo.a11yTabOpen')}
      aria-pressed={on}
      data-memo-tab=""
      data-pad-hold=""
      style={rectStyle(hit)}
      onClick={() => {
        hapticFeedback.tap()
        // From a further page of the day the tab leads to a memo page that is open already.
        const hidden = !on && memoViewStore.getState().on
        // The order matters: when the memo is open but out of sight, the left side is true and the
        // tab event is not sent, so the view is revealed and not switched. Otherwise the event
        // runs, and a page is revealed only if the view is on afterwards.
        if (hidden || memoViewEvent('tab').on) revealMemoPage()
      }}
    >
      <span style={{ top: rect.y - hit.y, height: rect.height }}>{label}</span>
    </button>
  )
}

function Pills({ model, surface }: { model: TouchDeskModel; surface: TouchDeskSurface }) {
  // While something is being edited the pills give way, but the menu and the hidden button for the
  // full list remain.
  const writing = useEditKey() !== null
  const n = model.records.length
  return (
    <>
      {offScreenPills(model).map((pill) => (
        <OffScreenPill
          key={pill.key}
          hidden={writing}
          pill={pill}
          tuck={tuckedAt(pill, model)}
          onPress={() => surface.reveal(pill.shows)}
        />
      ))}
      {n > 0 && (
        <button type="button" className="qm-hidden-text" onClick={openAllPadsSheet}>
          {touchPadText('openAll', { n })}
        </button>
      )}
      <DeskMenu />
    </>
  )
}

function DeskMenu() {
  const menu = useStore(deskMenuStore, (state) => state.menu)
  return menu && <MenuSheet {...menu} dim onClose={closeDeskMenu} />
}
