// Where a tablet's drawer of pads and stickers lies.
import type { Rect } from '../../../core/base/rect.ts'
import { decorateSheetRect } from '../../../core/pads/desk/decorate-sheet.ts'
import { useDevice, visibleHeight } from '../../../ui/state/device.ts'

export function useDrawerRect(visible: Rect): Rect {
  const keyboardTop = useDevice(({ keyboard, viewport, stable }) =>
    visibleHeight({ keyboard: keyboard.height, viewportHeight: viewport.height, stableHeight: stable.height }),
  )
  const resting = decorateSheetRect(visible)
  // Its search field must stay above the keyboard that it has raised.
  return { ...resting, y: Math.max(visible.y, Math.min(resting.y, keyboardTop - resting.height - 12)) }
}
