// The drawer's row: longer than the window, moved by wheel, by its arrows and by keys.
import { type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import { drawerKeyMap, padBarPageStep } from '../../../core/pads/drawer.ts'
import { paperPadText } from '../../../core/pads/paper-texts.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { isEditableTarget, isOverlayOpen } from '../../../ui/input/focus.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { hasPadSelection } from '../selection.ts'

/**
 * A wheel step from this size on glides; a smaller one, as a touchpad sends, moves the row
 * directly.
 */
const NOTCH_PX = 40
/**
 * What one line counts for when the wheel reports lines instead of pixels.
 */
const LINE_PX = 32
/**
 * Scroll positions can be fractions, so a row this close to an end counts as being there and shows
 * no arrow.
 */
const AT_END_PX = 2

/** Each with the space behind it. */
const sentencesOf = (text: string) => text.split(/(?<=\. )/)

export function DrawerScroller({ cell, hint, children }: { cell: number; hint: string; children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null)
  const [more, setMore] = useState({ before: false, after: false })
  const turn = (direction: number) => glide(row.current!, direction * padBarPageStep(row.current!.clientWidth, cell))

  // A layout effect, so that the arrows are right before the first paint. Later it looks again
  // whenever the row is resized or scrolled.
  useLayoutEffect(() => {
    const own = row.current!
    const look = () => {
      const before = own.scrollLeft > AT_END_PX
      const after = own.scrollWidth - own.clientWidth - own.scrollLeft > AT_END_PX
      // Returning the old object spares a render for each scroll event that changes neither end.
      setMore((was) => (was.before === before && was.after === after ? was : { before, after }))
    }
    look()
    const sizes = new ResizeObserver(look)
    sizes.observe(own)
    own.addEventListener('scroll', look, { passive: true })
    return () => {
      sizes.disconnect()
      own.removeEventListener('scroll', look)
    }
  }, [])

  useEffect(() => {
    const own = row.current!
    const listening = new AbortController()
    const { signal } = listening
    const onWheel = (event: WheelEvent) => {
      // With Ctrl the wheel means zoom, which stays with the browser.
      if (event.ctrlKey) return
      // Anywhere on the drawer the wheel is the row's, and turns no page.
      event.preventDefault()
      event.stopPropagation()
      const { deltaX, deltaY, deltaMode } = event
      // The larger of the two directions counts, turned into pixels by `deltaMode`: 0 is pixels, 1
      // lines, 2 pages. Three lines make 3 × 32 = 96 and glide; 4 pixels are added at once.
      const by = (Math.abs(deltaX) > Math.abs(deltaY) ? deltaX : deltaY) * [1, LINE_PX, own.clientWidth][deltaMode]!
      if (Math.abs(by) >= NOTCH_PX) glide(own, by)
      else own.scrollLeft += by
    }
    // Without `passive: false` the browser could ignore `preventDefault` and scroll all the same.
    own.closest<HTMLElement>('[data-pad-bar]')?.addEventListener('wheel', onWheel, { passive: false, signal })
    const onKey = (event: globalThis.KeyboardEvent) => {
      // Asked as if the focus were outside the drawer, so only the moves of the view are meant
      // here. The walk from item to item belongs to `moveItemFocus`.
      const meaning = drawerKeyMap(event, { typing: isEditableTarget(event.target), focusInBar: false })
      if (!meaning || isOverlayOpen()) return
      event.preventDefault()
      event.stopImmediatePropagation()
      glide(own, (meaning === 'viewBack' ? -1 : 1) * padBarPageStep(own.clientWidth, cell))
    }
    // Caught on the way down at the window, so a key the row takes does not reach the handlers
    // further in. The signal takes off the wheel listener too, when `cell` changes or the drawer
    // goes.
    addEventListener('keydown', onKey, { capture: true, signal })
    return () => listening.abort()
  }, [cell])

  const arrow = (direction: -1 | 1) => {
    const label = paperPadText(direction < 0 ? 'bar.back' : 'bar.forward')
    return (
      <button
        type="button"
        className={`qm-ui pad-bar-arrow ${direction < 0 ? 'back' : 'forward'}`}
        tabIndex={-1}
        aria-label={label}
        title={`${label} (Alt+${direction < 0 ? '←' : '→'})`}
        onClick={() => turn(direction)}
      >
        <KitIcon name={direction < 0 ? 'chevronLeft' : 'chevronRight'} size={11} />
      </button>
    )
  }
  return (
    <div className="pad-bar-middle">
      <div ref={row} className="pad-bar-row" data-before={more.before} data-after={more.after}>
        {children}
      </div>
      {more.before && arrow(-1)}
      {more.after && arrow(1)}
      <p className="pad-bar-hint" title={`${hint} · ${paperPadText('bar.hint')}`}>
        {sentencesOf(hint).map((sentence) => (
          <span key={sentence}>{sentence}</span>
        ))}
        {(more.before || more.after) && <span>{` · ${paperPadText('bar.hint')}`}</span>}
      </p>
    </div>
  )
}

/** Where a row that still glides will come to rest: quick notches add up. */
const goals = new WeakMap<HTMLElement, number>()

/**
 * Adds to the goal of a glide that is still under way, not to the place reached so far. Two
 * notches of 96 from 0 lead to 192, even if the row has only come to 20 when the second arrives.
 */
function glide(row: HTMLElement, by: number): void {
  const left = clamp((goals.get(row) ?? row.scrollLeft) + by, 0, row.scrollWidth - row.clientWidth)
  // Without a movement no `scrollend` follows, and a goal noted here would never be cleared.
  if (Math.abs(left - row.scrollLeft) < 1) return
  goals.set(row, left)
  row.addEventListener('scrollend', () => goals.delete(row), { once: true })
  row.scrollTo({ left, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
}

/** With the focus in the drawer the arrows go from item to item. */
export function moveItemFocus(event: KeyboardEvent<HTMLElement>): void {
  // React also passes on events from portals, whose elements are not inside the drawer's DOM.
  // Those are left alone, and so are the keys while something on the paper is selected.
  if (!event.currentTarget.contains(event.target as Node) || hasPadSelection()) return
  const meaning = drawerKeyMap(event, { typing: isEditableTarget(event.target), focusInBar: true })
  if (!meaning?.startsWith('item')) return
  event.preventDefault()
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-drawer-item]:enabled, [data-sheet-cover]')]
  const at = items.indexOf(event.target as HTMLElement)
  // If the focus is on none of the items, a step leads to the first. Beyond either end `next` is
  // undefined and the focus stays where it is.
  const step = at < 0 ? 0 : at + (meaning === 'itemNext' ? 1 : -1)
  const next = items[meaning === 'itemFirst' ? 0 : meaning === 'itemLast' ? items.length - 1 : step]
  // Focusing alone would scroll in the browser's own way, so that is switched off and the next
  // line moves the row only as far as needed.
  next?.focus({ preventScroll: true })
  next?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}
