// Joins the controller to the planner window: its store, its events and the other windows.
import { getBridge } from '../../bridge/current.ts'
import { isSingleWindow } from '../../bridge/single-window.ts'
import { writtenBeside } from '../../paper/pads/desk/text-order.ts'
import { taskDetailAskStore } from '../../paper/tasks/details.ts'
import { pagesInSight } from '../../paper/tools/show-restored.ts'
import { taskDetailEditKey } from '../../store/edit-keys.ts'
import { setBeforeClose } from '../../store/files/closing.ts'
import { openDay } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { busListen, busPost } from '../../store/shared/bus.ts'
import { catchUpGate } from '../../store/shared/catch-up-gate.ts'
import { setSharedSettingsEngineHook } from '../../store/shared/settings.ts'
import { SYNC_VIEW_MSG, SYNC_VIEW_REQUEST, syncViewStore } from '../../store/shared/sync-view.ts'
import { openUnasked } from '../../ui/input/unasked-page.ts'
import { editStore, onEditKeyChange } from '../../ui/state/editing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { SyncController } from './controller.ts'

/** The slip of a task lies over the page, and no field of the page is written then. */
function slipKey(): string | null {
  // A slip that was asked for by another planner's store gives no key here.
  const { ask } = taskDetailAskStore.getState()
  return ask?.planner === plannerStore ? taskDetailEditKey(ask.day, ask.id) : null
}

/** For as long as the window lives. */
export function startController(): SyncController {
  const bridge = getBridge()
  const controller = new SyncController({
    store: plannerStore,
    backend: bridge.storage,
    bridge,
    gate: catchUpGate,
    // The first key that is there wins: the edited field, then the text written beside, then the
    // slip.
    editingKey: () => editStore.getState().key ?? writtenBeside.getState().key ?? slipKey(),
    pagesInSight: () => pagesInSight().flatMap(({ keys }) => keys),
    showDay: (day) =>
      void openUnasked(() => {
        openDay(day)
        return true
      }),
    // These are the same three sources that editingKey reads, so a source added there needs a
    // subscription here too. The returned function ends all of them.
    onEditingChange(listener) {
      const beside = [writtenBeside, taskDetailAskStore].map((store) => store.subscribe(listener))
      const stops = [onEditKeyChange(listener, { first: true }), ...beside]
      return () => stops.forEach((stop) => stop())
    },
    publish(view) {
      // With true the view replaces the whole state, so no field of an older one stays behind.
      syncViewStore.setState(view, true)
      if (!isSingleWindow()) busPost(SYNC_VIEW_MSG, view)
    },
    // The level doubles as the name of the console method; debug lines are dropped.
    log: (level, message, detail = '') => level !== 'debug' && console[level](`[sync] ${message}`, detail),
  })
  const { waking } = controller

  setSharedSettingsEngineHook(() => controller.saved({ library: true }))
  setBeforeClose(() => controller.beforeClose())
  // A window that opens later has missed the earlier posts, so it asks for the view.
  busListen(({ type }) => {
    if (type === SYNC_VIEW_REQUEST) controller.publishNow()
    else if (type === 'settings.closed') controller.settingsClosed()
  })
  // Only the change from open to closed counts. Settings in a window of their own report it over
  // the bus instead.
  overlayStore.subscribe((now, before) => before.settings && !now.settings && controller.settingsClosed())

  // Going offline needs no listener, as networkChanged does nothing when told false.
  addEventListener('online', () => waking.networkChanged(true))
  if (bridge.kind === 'phone') {
    addEventListener('focus', () => waking.nudge())
    // Hiding the page and pausing the app can both report the same move. A second suspend returns
    // at once, and a second resume becomes a nudge, which is dropped within 20 seconds of the
    // last.
    document.addEventListener('visibilitychange', () => (document.hidden ? waking.suspend() : waking.resume()))
    bridge.app?.onPause(() => waking.suspend())
    bridge.app?.onResume(() => waking.resume())
    bridge.network?.onChange(({ connected }) => waking.networkChanged(connected))
  } else {
    // Unlike a nudge, this also begins a catch-up, at most once in 15 seconds while the engine is
    // syncing.
    addEventListener('focus', () => waking.foreground())
    // A hidden window here keeps its engine running and just sends what waits.
    document.addEventListener('visibilitychange', () => document.hidden && waking.sendPendingSoon())
    // Whatever is not 'sleep' counts as waking, which restarts an engine that is in a group, since
    // its socket may have died.
    bridge.sync?.onPower?.((what) => (what === 'sleep' ? waking.willSleep() : waking.didWake()))
  }
  return controller
}
