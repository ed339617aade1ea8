// Tooltips stand in the title attribute. With a pen or a finger the system would pop them up on every press, so while
// one of these is in use every title waits in a data attribute, and speaks through the accessible name or description.
// So does the title of what has come under a mouse that rests.
import type { Point } from '../../core/base/rect.ts'

const TITLE_DATA_ATTR = 'data-qm-title'
const TITLE_ARIA_ATTR = 'data-qm-title-aria'
const ariaAttribute = { label: 'aria-label', desc: 'aria-description' } as const

export const isPenOrTouch = (pointerType: string) => pointerType === 'pen' || pointerType === 'touch'

const hasAny = (element: Element, ...names: string[]) => names.some((name) => element.hasAttribute(name))

/** The attribute that the title has to speak through: the one it filled before, else what the element lacks. */
function spokenThrough(element: Element): keyof typeof ariaAttribute | null {
  const before = element.getAttribute(TITLE_ARIA_ATTR)
  if (before === 'label' || before === 'desc') return before
  if (!element.textContent?.trim() && !hasAny(element, 'aria-label', 'aria-labelledby')) return 'label'
  return hasAny(element, 'aria-description', 'aria-describedby') ? null : 'desc'
}

export function moveTitleToData(element: Element): void {
  const title = element.getAttribute('title')
  if (title === null) return
  element.setAttribute(TITLE_DATA_ATTR, title)
  element.removeAttribute('title')
  const way = title.trim() ? spokenThrough(element) : null
  if (!way) return
  element.setAttribute(ariaAttribute[way], title)
  element.setAttribute(TITLE_ARIA_ATTR, way)
}

export function restoreTitle(element: Element): void {
  const title = element.getAttribute(TITLE_DATA_ATTR)
  if (title === null) return
  const way = element.getAttribute(TITLE_ARIA_ATTR)
  if (way === 'label' || way === 'desc') element.removeAttribute(ariaAttribute[way])
  element.removeAttribute(TITLE_DATA_ATTR)
  element.removeAttribute(TITLE_ARIA_ATTR)
  if (!element.hasAttribute('title')) element.setAttribute('title', title)
}

export function moveTitlesToData(root: ParentNode): void {
  for (const element of root.querySelectorAll('[title]')) moveTitleToData(element)
}

export function restoreTitles(root: ParentNode): void {
  for (const element of root.querySelectorAll(`[${TITLE_DATA_ATTR}]`)) restoreTitle(element)
}

/** Tremor, and what a scaled screen rounds off. */
const REST_PX = 2
let mouse: Point | null = null
let rests = false

/** A page that was turned or a window that has grown comes under the mouse without being pointed at. */
export const mouseRests = (): boolean => rests

function followMouse({ type, screenX: x, screenY: y }: PointerEvent): void {
  const hasMoved = mouse && Math.hypot(x - mouse.x, y - mouse.y) > REST_PX
  if (hasMoved) rests = false
  else if (type === 'pointerover') rests = true
  if (hasMoved || !mouse) mouse = { x, y }
}

/** Follows the pointer in use from now on. Returns a function that stops it. */
export function installTitleTooltips(view: Window = window): () => void {
  const { document } = view
  let moved = false
  let unasked: Element[] = []
  const watcher = new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes) {
      if (type === 'attributes') moveTitleToData(target as Element)
      for (const node of addedNodes)
        if (node instanceof Element) {
          moveTitleToData(node)
          moveTitlesToData(node)
        }
    }
  })
  const onPointer = (event: PointerEvent) => {
    if (isPenOrTouch(event.pointerType)) {
      rests = false
      if (moved) return
      moved = true
      moveTitlesToData(document)
      watcher.observe(document, { subtree: true, childList: true, attributeFilter: ['title'] })
      return
    }
    const isOver = event.type === 'pointerover'
    if (moved && isOver) return
    if (moved) restore()
    followMouse(event)
    if (!rests) {
      unasked.forEach(restoreTitle)
      unasked = []
    } else if (isOver)
      for (let element = event.target as Element | null; element; element = element.parentElement)
        if (element.hasAttribute('title')) {
          moveTitleToData(element)
          unasked.push(element)
        }
  }
  const onOut = ({ relatedTarget }: PointerEvent) => relatedTarget || (mouse = null)
  const restore = () => {
    moved = false
    watcher.disconnect()
    restoreTitles(document)
  }
  const types = ['pointerover', 'pointerdown', 'pointermove'] as const
  for (const type of types) view.addEventListener(type, onPointer, true)
  view.addEventListener('pointerout', onOut, true)
  return () => {
    view.removeEventListener('pointerout', onOut, true)
    for (const type of types) view.removeEventListener(type, onPointer, true)
    if (moved) restore()
  }
}
