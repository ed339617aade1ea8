// The field that takes the keys while a page comes. An input method then knows of it once the page is there and a line is pressed.
import { focusField } from '../../paper/fields/field-focus.ts'
import { whenStarted } from '../../ui/after-start.ts'
import { isPageComing } from '../../ui/input/gate.ts'
import { isNobodys, isReadyField, readyField, readyForNextPress } from '../../ui/input/type-ahead.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { nextFrame, pause } from '../../ui/state/waiting.ts'

let ready: ReturnType<typeof readyField> | null = null

/** What an input method takes there may be a command. */
export const isForComingPage = (target: EventTarget | null): boolean => isReadyField(target) && target === ready?.field

/** A start goes on behind its first page, and may keep a key waiting, and with it the field that it asks for. */
export async function readyForStart(early: ReturnType<typeof readyField>): Promise<void> {
  ready = early
  if (isReadyField(early.field)) early.field.dataset.waitingField = ''
  await whenStarted()
  await new Promise((idle) => requestIdleCallback(idle))
  early.end()
}

/** After a key or a press that may have asked for another page. A touch form would show its keyboard. */
export async function readyForComingPage(isPressed = false): Promise<void> {
  // What an input method has made of that key is no word. A press that has brought it to an end goes on with the field.
  if (!isPressed && ready?.field.value) {
    await pause(0)
    ready.end()
  }
  // Without a curl the turn begins as the new page is drawn.
  await Promise.resolve()
  if (!isPageComing() || isTouchForm()) return
  // It was for the press that has brought this page.
  if (isPressed || document.activeElement === document.body) ready?.end()
  if (!isNobodys()) return
  if (document.activeElement === document.body) {
    ready = readyForNextPress()
    focusField(ready.field)
  }
  const { field } = ready!
  while (isPageComing()) await nextFrame()
  // However long somebody looks at the page: a screen reader finds that there.
  if (isNobodys(field)) field.ariaLabel = document.title
}
