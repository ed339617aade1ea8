// Ends a turn's animation early. Who turns pages by key, presses the new one and writes does not wait until it lies there.
import { focusField } from '../../paper/fields/field-focus.ts'
import { isPageComing } from '../../ui/input/gate.ts'
import { readyField } from '../../ui/input/type-ahead.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { nextFrame } from '../../ui/state/waiting.ts'

/** After a key that may have asked for another page. A touch form would show its keyboard. */
export async function readyForComingPage(): Promise<void> {
  // Without a curl the turn begins as the new page is drawn.
  await Promise.resolve()
  if (!isPageComing() || document.activeElement !== document.body || isTouchForm()) return
  const { field, end } = readyField()
  focusField(field)
  while (isPageComing()) await nextFrame()
  end()
}
