// The field that takes the keys while a page comes. An input method then knows of it once the page is there and a line is pressed.
import { focusField } from '../../paper/fields/field-focus.ts'
import { whenStarted } from '../../ui/after-start.ts'
import { isPageComing } from '../../ui/input/gate.ts'
import { isReadyField, readyField } from '../../ui/input/type-ahead.ts'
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

/** After a key that may have asked for another page. A touch form would show its keyboard. */
export async function readyForComingPage(): Promise<void> {
  // What an input method has made of that key is no word. A press that has brought it to an end goes on with the field.
  if (ready?.field.value) {
    await pause(0)
    ready.end()
  }
  // Without a curl the turn begins as the new page is drawn.
  await Promise.resolve()
  if (!isPageComing() || document.activeElement !== document.body || isTouchForm()) return
  const own = readyField()
  ready = own
  focusField(own.field)
  while (isPageComing()) await nextFrame()
  own.end()
}
