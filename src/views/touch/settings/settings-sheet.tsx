// The settings of the touch forms: a tall sheet with a list, over which one pane at a time comes in.
import { type ComponentType, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { translate } from '../../../core/texts/translate.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { busListen } from '../../../store/shared/bus.ts'
import { useSyncView } from '../../../store/shared/sync-view.ts'
import { guideTourShowing } from '../../../store/tours/presence.ts'
import { GlassButton } from '../../../ui/controls/buttons.tsx'
import { Icon, SettingsTile } from '../../../ui/icons/icon.tsx'
import { blurTextField } from '../../../ui/input/focus.ts'
import { isNobodys } from '../../../ui/input/type-ahead.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { NavBar, Sheet, useSheetContext } from '../../../ui/overlays/sheet.tsx'
import { overlayStore, useOverlay } from '../../../ui/state/overlay-requests.ts'
import { SettingsActionSlot } from '../../settings/action-slot.ts'
import { SettingsPaneSwitch } from '../../settings/pane-switch.tsx'
import { paneSubtitle, touchOnlyPanes, touchPaneIcon, touchPaneOf, touchPaneTitle } from './panes.ts'
import { SettingsRootList } from './root-list.tsx'
import './settings-sheet.css'

/**
 * Without a request the sheet is unmounted, so its stack and the remembered place in the list
 * start afresh at the next opening.
 */
export function SettingsSheetHost() {
  const request = useOverlay(({ settings }) => settings)
  return request && <SettingsSheet request={request} />
}

interface PaneStack {
  /** Null for the list. */
  readonly pane: string | null
  /** The sheet was opened at this pane, so that leaving it closes the sheet. */
  readonly deep: boolean
  /**
   * Null until something has moved, so a sheet that opens at its list carries no direction. Page
   * writes it to `data-dir`.
   */
  readonly dir: 'in' | 'back' | null
}

function closeSettings(): void {
  // What is being typed is handed over when its field is left.
  blurTextField()
  plannerStore.setEditingDDay(null)
  overlayStore.getState().closeSettings()
}

/**
 * The pane changes in three ways: by a new request, by a message on the bus, and by `show` from
 * within the sheet. They differ in what becomes of `deep`.
 */
function SettingsSheet({ request }: { request: { readonly pane: string | null } }) {
  const [{ pane, deep, dir }, setStack] = useState<PaneStack>({ pane: null, deep: false, dir: null })
  const [taken, setTaken] = useState<typeof request | null>(null)
  // Setting state while drawing makes React draw again before anything is shown, so the list does
  // not flash up ahead of the pane. Requests are compared as objects, so a new one for the same
  // pane counts. `setTaken` is what ends the repetition.
  if (taken !== request) {
    setTaken(request)
    const asked = touchPaneOf(request.pane)
    // With no tour showing, a request for 'bars' gives a deep pane, and leaving it closes the
    // sheet. While a tour shows, the same request gives `deep: false`, and leaving it leads to the
    // list. A request without a usable pane keeps the stack as it is.
    if (asked) setStack({ pane: asked, deep: !guideTourShowing(), dir: 'in' })
  }
  // Listens once for the life of the sheet. That works with no dependencies because the stack is
  // changed through a function and never read from an old drawing.
  useEffect(
    () =>
      busListen(({ type, payload }) => {
        const asked = type === 'settings.pane' && touchPaneOf(payload)
        // `deep` is kept, so a sheet that was opened at a pane still closes on leaving after a
        // message has switched the pane.
        if (asked) setStack((stack) => ({ ...stack, pane: asked, dir: 'in' }))
      }),
    [],
  )

  // Clears `deep`: whoever goes on from a deep pane to another one finds the list behind it, not
  // the end of the sheet.
  const show = (next: string | null) => {
    blurTextField()
    setStack({ pane: touchPaneOf(next), deep: false, dir: next ? 'in' : 'back' })
  }
  // The answer tells the sheet whether the step was used up here. A pane over the list goes back
  // and answers true; the list and a deep pane answer false, and the sheet is left. `pane` is
  // still the value of this drawing after `show(null)`, so the answer stays true.
  const backStep = () => {
    if (pane && !deep) show(null)
    return pane !== null && !deep
  }
  // Kept here because the list's Page is unmounted while a pane shows. Panes are given no such
  // memory and begin at their top.
  const listScroll = useRef(0)
  return (
    <Sheet
      label={translate('설정')}
      className="ts-sheet"
      sheetHeight="tall"
      width={pane === 'composition' ? 980 : 580}
      zIndex={LAYERS.settings}
      backStep={backStep}
      onClose={closeSettings}
    >
      {pane ? (
        <SettingsPane key={pane} id={pane} dir={dir} onUp={deep ? null : () => show(null)} open={show} />
      ) : (
        <>
          <NavBar title={translate('설정')} trailing={<DoneButton />} />
          <Page dir={dir} scroll={listScroll}>
            <SettingsRootList open={show} />
          </Page>
        </>
      )}
    </Sheet>
  )
}

/**
 * A component of its own because the sheet's context can be read only inside the Sheet, and
 * SettingsSheet stands outside the one it draws.
 */
const DoneButton = () => (
  <GlassButton strong onClick={useSheetContext().close}>
    {translate('완료')}
  </GlassButton>
)

/** Begins at its top, or where `scroll` last saw it. */
function Page(props: { dir: PaneStack['dir']; scroll?: { current: number }; children: ReactNode }) {
  const { dir, scroll, children } = props
  const page = useRef<HTMLDivElement>(null)
  // A layout effect, so the place is set before the browser paints and no jump is seen.
  useLayoutEffect(() => {
    const scroller = page.current!.closest('.qm-sheet-body')!
    // The row that was pressed has gone, and the focus with it.
    if (isNobodys()) scroller.closest<HTMLElement>('.qm-sheet')?.focus()
    scroller.scrollTop = scroll?.current ?? 0
    if (!scroll) return
    // Noted at every scroll and not on leaving, when the content may already have been exchanged
    // and the position with it.
    const remember = () => void (scroll.current = scroller.scrollTop)
    scroller.addEventListener('scroll', remember, { passive: true })
    // The scroller belongs to the sheet and outlives this page. A listener left behind would
    // overwrite the list's place with that of the next pane.
    return () => scroller.removeEventListener('scroll', remember)
  }, [scroll])
  return (
    <div ref={page} className="ts-page" data-dir={dir}>
      {children}
    </div>
  )
}

interface SettingsPaneProps {
  readonly id: string
  readonly dir: PaneStack['dir']
  /** Null where leaving the pane closes the sheet. */
  readonly onUp: (() => void) | null
  readonly open: (id: string) => void
}

/** These introduce themselves. */
const WITHOUT_INTRO = ['sync', 'about']

/**
 * Drawn with the id as its key, so another pane starts with fresh state and the action of the one
 * before does not linger in the bar.
 */
function SettingsPane({ id, dir, onUp, open }: SettingsPaneProps) {
  const { close } = useSheetContext()
  const inGroup = useSyncView((view) => view.inGroup)
  // The component is wrapped in an object because React would call a bare function given to the
  // setter as an updater.
  const [action, setAction] = useState<{ readonly Button: ComponentType } | null>(null)
  const { icon, tint } = touchPaneIcon(id)
  // A pane made for touch alone goes before the shared switch. Both receive the same way on to
  // other panes.
  const OwnPane = touchOnlyPanes[id]?.Pane
  // One button for both cases: without `onUp` it closes the sheet, and its label says so.
  const back = (
    <GlassButton label={onUp ? translate('설정으로 돌아가기') : translate('설정 닫기')} onClick={onUp ?? close}>
      <Icon name="chevronLeft" font={16} weight="semibold" />
    </GlassButton>
  )
  return (
    <SettingsActionSlot value={setAction}>
      <NavBar title={touchPaneTitle(id)} leading={back} trailing={action && <action.Button />} />
      <Page dir={dir}>
        {!WITHOUT_INTRO.includes(id) && (
          <div className="ts-intro">
            <SettingsTile icon={icon} tint={tint} size={40} />
            <p>{paneSubtitle(id, inGroup)}</p>
          </div>
        )}
        {OwnPane ? <OwnPane go={open} /> : <SettingsPaneSwitch id={id} go={open} />}
      </Page>
    </SettingsActionSlot>
  )
}
