// The window of the pads beside the planner.
import type { EventArgs } from '../../bridge/contract.ts'
import { type Rect, sameRect } from '../../core/base/rect.ts'
import type { SideCues, SideModel } from '../../core/pads/desk/records.ts'
import { quickMemoText } from '../../core/pads/shortcut/texts.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Host } from '../services/host.ts'
import { openCompanion } from '../windows/companion.ts'
import { comes, hasKeys } from '../windows/place.ts'

/** The colour of the guide: where a cut window has not been drawn yet, it shows. */
const GROUND = '#F6F3EC'
/** The planner's picture is on the screen so soon after its window is shown. */
const PICTURE_MS = 60

type Push = 'deskpads.onEndWriting' | 'deskpads.onWritten' | 'deskpads.onFocusPad' | 'deskpads.onCarryOff'

export interface ColumnWindow {
  /**
   * Right behind the planner's first picture, which a window that opens would hold up. Not on first need: it may take the keyboard,
   * and so call off the carry that needs it.
   */
  open(planner: DesktopWindow, hear: { readonly crashed: () => void; readonly heldBack: () => void }): Promise<void>
  /** Its view listens. */
  ready(): void
  /** False while there is no view to draw it. */
  show(bounds: Rect, model: SideModel, cues: SideCues): boolean
  /** Its first place tells how the window system treats it, before there is anything to see. */
  hide(place: Rect | null): void
  /** The window system keeps windows on the screen: it has put this one elsewhere than it was told. */
  heldBack(): boolean
  /** Ends when it has the keyboard. */
  hasKeys(): Promise<DesktopWindow | null>
  /** Gives the keys to the planner. */
  handBack(): void
  shown(): DesktopWindow | null
  push<Name extends Push>(name: Name, ...args: EventArgs<Name>): void
  /** Otherwise presses go through a clear window. A cut one lets them pass by its shape. */
  takeMouse(on: boolean): void
}

export function createColumnWindow(host: Host): ColumnWindow {
  const { bridge, clock, desktop } = host
  const isCut = !desktop.can.transparent
  let window: DesktopWindow | null = null
  let loaded = false
  let sent = 'null'
  let takesMouse = false
  let asked: Rect | null = null
  let isHeldBack = false
  let handBack = () => {}

  bridge.serve({
    'deskpads.outline'(_, parts) {
      if (isCut) window?.setShape([...parts])
    },
  })

  return {
    async open(planner, { crashed, heldBack }) {
      if (!planner.state().visible) await comes(planner, 'shown')
      await new Promise<void>((done) => clock.after(PICTURE_MS, done))
      if (planner.destroyed()) return
      const opened = await openCompanion({ host, window: planner }, 'deskside', {
        title: quickMemoText('columnWindow'),
        bounds: { width: 200, height: 200 },
        ...(isCut && { look: { background: GROUND, sparse: true } }),
      })
      if (!opened) return
      window = opened
      takesMouse = false
      handBack = () => void (planner.destroyed() || planner.state().minimized || planner.focus())
      opened.setLayer({ offTaskbar: true, ...(!isCut && { clickThrough: true }) })
      if (isCut) opened.setShape([])
      opened.on('moved', ({ bounds, ended }) => {
        if (!isCut || !ended || !asked || isHeldBack) return
        isHeldBack = Math.abs(bounds.x - asked.x) > 1 || Math.abs(bounds.y - asked.y) > 1
        if (isHeldBack) heldBack()
      })
      opened.on('focused', () => void (opened.state().visible || handBack()))
      opened.on('gone', () => {
        loaded = false
        if (isCut) opened.setShape([])
        if (opened.state().focused) handBack()
        crashed()
      })
      opened.on('closed', () => {
        if (window !== opened) return
        window = null
        loaded = false
      })
    },
    ready() {
      loaded = true
      sent = 'null'
    },
    show(bounds, model, cues) {
      if (!window || !loaded) return false
      asked = bounds
      if (!sameRect(window.bounds(), bounds)) window.setBounds(bounds)
      const text = JSON.stringify(model)
      if (text !== sent || Object.keys(cues).length > 0) bridge.push(window, 'deskpads.onSide', { ...model, ...cues })
      sent = text
      if (!window.state().visible) window.show({ focus: false })
      if (cues.edit) window.focus()
      return true
    },
    hide(place) {
      if (!window) return
      if (isCut && loaded && place && !asked) window.setBounds((asked = place))
      if (sent !== 'null') bridge.push(window, 'deskpads.onSide', null)
      sent = 'null'
      const { visible, focused } = window.state()
      if (!visible) return
      window.hide()
      if (focused) handBack()
    },
    heldBack: () => isHeldBack,
    hasKeys: async () => window && hasKeys(window),
    handBack: () => handBack(),
    shown: () => (loaded && window?.state().visible ? window : null),
    push(name, ...args) {
      if (window) bridge.push(window, name, ...args)
    },
    takeMouse(on) {
      if (isCut || on === takesMouse) return
      takesMouse = on
      window?.setLayer({ clickThrough: !on })
    },
  }
}
