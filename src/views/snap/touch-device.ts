// For scenes of the touch forms, which are drawn in a window of the desktop.
import { setSingleWindow } from '../../bridge/single-window.ts'
import type { DeskThemeId } from '../../core/desk/theme-ids.ts'
import { loadStampWeights } from '../../paper/text/font-waits.ts'
import { setDeskTheme } from '../../store/device/desk.ts'
import { appearanceStore } from '../../ui/look/appearance.ts'
import { deviceStore, type Edges, pretendDevice } from '../../ui/state/device.ts'

interface TouchDevice {
  readonly device: 'phone' | 'tablet'
  readonly insets?: Partial<Edges>
  readonly dark?: boolean
  readonly desk?: DeskThemeId
}

/** Call it before the form is drawn. */
export function showAsDevice({ device, insets = {}, dark = false, desk = 'default' }: TouchDevice): void {
  const { style } = document.documentElement
  setSingleWindow(true)
  // As the real forms have them.
  void loadStampWeights()
  // Without the evening light the picture is the same at any hour.
  setDeskTheme({ theme: desk, eveningLight: false })
  appearanceStore.set(dark ? 'dark' : 'light')
  document.documentElement.dataset.theme = appearanceStore.get()
  for (const [side, px] of Object.entries(insets)) style.setProperty(`--safe-area-inset-${side}`, `${px}px`)
  pretendDevice(device)
}

/** As a host tells of a keyboard that lies over the window. */
export const showKeyboard = (height: number) => deviceStore.setState({ keyboard: { visible: true, height } })
