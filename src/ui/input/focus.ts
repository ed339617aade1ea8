// Who has the keyboard, and who could have it.
import { isComposing } from './composition.ts'

const FOCUSABLE = 'button, a[href], input, select, textarea, [tabindex]:not([tabindex="-1"])'

/** The elements of a container that the Tab key reaches, in their order. */
export function focusables(container: Element): HTMLElement[] {
  return [...container.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (element) =>
      !element.hasAttribute('disabled') &&
      element.tabIndex !== -1 &&
      !element.closest('[aria-hidden="true"], [inert]') &&
      element.getClientRects().length > 0 &&
      getComputedStyle(element).visibility !== 'hidden',
  )
}

const NOT_TYPED_INTO = new Set(['button', 'checkbox', 'radio', 'range', 'color', 'submit', 'reset', 'file', 'image'])

/** The mark of a task, wherever on the open pages the task stands now. */
export const taskMark = (id: string): HTMLElement | null =>
  document.querySelector<HTMLElement>(`[data-task-mark="${CSS.escape(id)}"]:not([inert] *)`)

/** Whether keys typed at this element write text (or choose in a list). */
export function isEditableTarget(target: EventTarget | null): boolean {
  // A field that only waits for a first letter leaves all other keys to the window.
  if (!(target instanceof HTMLElement) || target.hasAttribute('data-waiting-field')) return false
  if (target instanceof HTMLInputElement) return !NOT_TYPED_INTO.has(target.type)
  return target instanceof HTMLTextAreaElement || target instanceof HTMLSelectElement || target.isContentEditable
}

/** A field on a page keeps the keys that write in it: in an empty one an arrow would turn the page. What is pressed with Ctrl does. */
export function keepWritingKeys(
  event: Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'target' | 'stopPropagation'>,
): void {
  const isPlain = !event.ctrlKey && !event.metaKey && !isComposing(event)
  if (isPlain && isEditableTarget(event.target)) event.stopPropagation()
}

/** As Tab does: what is typed next takes the place of what stands there. */
export function focusWhole(field: HTMLInputElement | HTMLTextAreaElement | null | undefined): void {
  field?.focus()
  field?.select()
}

/** Keeps Tab and Shift+Tab going round inside the container, from what has the keys or had them last. */
export function cycleTab(event: KeyboardEvent, container: HTMLElement, active = document.activeElement): void {
  if (event.key !== 'Tab') return
  const reachable = focusables(container)
  const first = reachable[0]
  const last = reachable.at(-1)
  // Of a grid only one cell is reachable, and another may have the keys.
  const leadsTo = event.shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING
  const inside = container.contains(active) && active !== container
  const goesOn = inside && reachable.some((element) => active!.compareDocumentPosition(element) & leadsTo)
  const next = goesOn ? null : event.shiftKey ? last : first
  if (next === null) return
  event.preventDefault()
  ;(next ?? container).focus()
}

/** In a panel a press on what takes none leaves a field that is being written its letters: they would go nowhere. Text can be selected. */
export function keepFieldInside(press: MouseEvent): void {
  const [panel, target, field] = [press.currentTarget as Element, press.target as Element, document.activeElement]
  if (!isEditableTarget(field) || !panel.contains(field) || isEditableTarget(target)) return
  const taker = target.closest(`${FOCUSABLE}, label, [tabindex], [draggable="true"]`)
  const takesIt = taker !== null && taker !== panel && panel.contains(taker)
  if (!takesIt && !/text|all/.test(getComputedStyle(target).userSelect)) press.preventDefault()
}

/** It has all keys until it closes: nothing that comes over it would hear of Escape. */
export const isMenuOpen = (): boolean => document.querySelector('[role="menu"]') !== null

/** Whether a menu or a modal dialog is open and takes the keys. */
export function isOverlayOpen(): boolean {
  return document.querySelector('[role="menu"], [aria-modal="true"]') !== null
}

/** Whether the newest panel has the keys, and lies over this field. */
export function isBeneathPanel(field: Element): boolean {
  const panel = [...document.querySelectorAll('[role="menu"], [role$="dialog"], [aria-modal="true"]')].at(-1)
  const follows = panel && field.compareDocumentPosition(panel) & Node.DOCUMENT_POSITION_FOLLOWING
  return Boolean(follows) && field !== document.activeElement
}

/** In a panel Tab goes on from where the hand was. One that is down may be marking words, and they stay marked. */
export const isInUse = (): boolean =>
  isOverlayOpen() || document.querySelector('[role="dialog"], :active') !== null || !getSelection()!.isCollapsed

/** Marks the field that takes the keys until the one is there that was asked for. */
export const TYPED_AHEAD = 'data-typed-ahead'

/** Its value while nobody knows what a press will open. */
export const FOR_PRESS = 'press'

/** Its value once that press is answered. */
export const PRESS_OPENS = 'opens'

/** Its value as long as that press waits. What comes up meanwhile was asked for before, and gets neither the letters nor the focus. */
export const PRESS_WAITS = 'waits'

/** Of what is picked: it waits for the first letter of its text. One that is kept ready for a press takes none yet. */
export const PICKED = `[data-waiting-field]:not([${TYPED_AHEAD}])`

/** Lets go of the text field that has the focus, unless it lies in an area that keeps it. Answers the field. */
export function blurTextField(): HTMLElement | null {
  const active = document.activeElement
  if (!(active instanceof HTMLInputElement || active instanceof HTMLTextAreaElement)) return null
  if (active.closest(`[data-keep-focus], [${TYPED_AHEAD}]`)) return null
  active.blur()
  return active
}
