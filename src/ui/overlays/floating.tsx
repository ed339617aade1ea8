// What menus and popovers share: a panel over the page, the catcher beneath it, and the ways to dismiss it.
import {
  type CSSProperties,
  type KeyboardEvent as ReactKeyboardEvent,
  type MouseEvent as ReactMouseEvent,
  type PointerEvent as ReactPointerEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal, flushSync } from 'react-dom'
import { getBridge } from '../../bridge/current.ts'
import { pressBelowField } from '../input/below-words.ts'
import { isEnterKey, isEscapeKey } from '../input/composition.ts'
import { cycleTab, isEditableTarget, isOverlayOpen, keepFieldInside, taskMark, TYPED_AHEAD } from '../input/focus.ts'
import { isPageComing, redirect, seenBeneath } from '../input/gate.ts'
import { isWritten, leaveTextFor, opensPanel } from '../input/press.ts'
import { askedAgoMs, isNobodys } from '../input/type-ahead.ts'
import { LAYERS } from '../look/layers.ts'
import { deviceStore, isTouchForm } from '../state/device.ts'
import { endEdit, goOnWriting, interruptedWriting, type LeftWriting, writing } from '../state/editing.ts'
import type { Size } from '../../core/base/rect.ts'
import './floating.css'

/** The newest value in a ref, so that listeners set up once call the handler of the latest drawing. */
export function useLatest<T>(value: T): RefObject<T> {
  const ref = useRef(value)
  useLayoutEffect(() => void (ref.current = value))
  return ref
}

export const windowRoom = (): Size => ({ width: innerWidth, height: innerHeight })

/**
 * Places a panel once it has been measured, and again whenever its own size or the window's changes. `before` is where it lies by then: what
 * somebody is about to press must not jump to the other side of its anchor.
 */
export function usePlacement<At extends { x: number; y: number }>(place: (size: Size, before: At | null) => At) {
  const ref = useRef<HTMLDivElement>(null)
  const [at, setAt] = useState<At | null>(null)
  const latest = useLatest(place)
  useLayoutEffect(() => {
    const panel = ref.current
    if (!panel) return
    let before: At | null = null
    const settle = () => {
      before = latest.current({ width: panel.offsetWidth, height: panel.offsetHeight }, before)
      setAt(before)
    }
    settle()
    const watcher = new ResizeObserver(settle)
    watcher.observe(panel)
    addEventListener('resize', settle)
    return () => {
      watcher.disconnect()
      removeEventListener('resize', settle)
    }
  }, [latest])
  // Unseen until then, but not hidden: what is hidden can't take the focus.
  const style: CSSProperties = at ? { left: at.x, top: at.y } : { left: 0, top: 0, opacity: 0 }
  return { ref, at, style }
}

export const safeInsets = () => deviceStore.getState().insets

/** The element that holds everything floating over the page, so that a locked window can shut it all off at once. */
export function overlayPlace(): HTMLElement {
  const place = document.getElementById('qm-overlays')
  if (place) return place
  const made = document.createElement('div')
  made.id = 'qm-overlays'
  document.body.append(made)
  return made
}

type Belongs = 'page' | 'window'

const open = new Map<() => void, Belongs>()

export const floatingNow = (): readonly (() => void)[] => [...open.keys()]

/** Closes every menu and popover as the window is being locked, or those that belong to a page as it is turned. */
export function closeFloating(belonging: Belongs = 'window', those = floatingNow()): void {
  for (const close of those.toReversed()) if (belonging === 'window' || open.get(close) === 'page') close()
}

/**
 * For a command of the person that leads elsewhere: the text that is written ends, wherever its field is. What lies beside the page closes; a
 * panel that stays gets no more letters.
 */
export function makeWay(endText: () => void = endEdit): void {
  const field = document.activeElement
  if (isEditableTarget(field) && field!.closest('[data-keep-focus]')) (field as HTMLElement).blur()
  closeFloating('page')
  endText()
}

export function useClosedByLock(onLock: () => void, to: Belongs = 'window'): void {
  const latest = useLatest(onLock)
  useEffect(() => {
    const close = () => latest.current()
    open.set(close, to)
    return () => void open.delete(close)
  }, [latest, to])
}

/** Also by the lock. What was not answered must not be answered for the person. */
export const useClosedWithPage = (onGone: () => void): void => useClosedByLock(onGone, 'page')

const left = new Set<() => void>()

/**
 * A tool is taken from a palette with a window of its own: no glass sees that press beside the panels, and the newest would take the first stroke
 * of the tool.
 */
export const leaveFloating = (): void => [...left].toReversed().forEach((leave) => leave())

export function useLeftForTool(onAway: () => void): void {
  const latest = useLatest(onAway)
  useEffect(() => {
    const leave = () => latest.current()
    left.add(leave)
    return () => void left.delete(leave)
  }, [latest])
}

/**
 * Whoever writes on beneath a panel has no use for it: the next press is for what lies there again. Answers a ref for the panel's glass, which
 * every later panel follows in the document.
 */
function useClosedByWriting(onGone: () => void): RefObject<HTMLDivElement | null> {
  const glass = useRef<HTMLDivElement>(null)
  const latest = useLatest(onGone)
  useEffect(() => {
    const onInput = ({ target }: Event) => {
      const field = target as Element
      const isBeneath =
        !overlayPlace().contains(field) ||
        field.compareDocumentPosition(glass.current!) & Node.DOCUMENT_POSITION_FOLLOWING
      // What is typed ahead may be for the panel.
      if (isBeneath && !field.hasAttribute(TYPED_AHEAD)) latest.current()
    }
    addEventListener('input', onInput)
    return () => removeEventListener('input', onInput)
  }, [latest])
  return glass
}

interface CatcherProps {
  onAway: () => void
  /** For a panel to which a press beside it is an answer: nothing else must give that for the person. */
  onLock?: (() => void) | undefined
  dim?: boolean | undefined
  className?: string | undefined
  layer?: number | undefined
  children: ReactNode
}

/**
 * A press beside a panel closes it and does nothing else, but for one where one writes or opens another: that line, field or panel is begun.
 */
export function pressAway(press: ReactPointerEvent, onAway: () => void): void {
  keepFocusOnClose(press)
  const from = document.querySelectorAll('[aria-expanded="true"]')
  const seen = seenBeneath(beneathGlass(press), press.nativeEvent)
  flushSync(onAway)
  // The panel may stay.
  const under = seen() ?? document.elementFromPoint(press.clientX, press.clientY)
  // Whoever presses again what has opened it only closes it.
  const opens = opensPanel(under) && ![...from].some((opener) => opener.contains(under))
  if (press.pointerType !== 'mouse' || !(opens || isWritten(under) || isEditableTarget(under))) return
  leaveTextFor(under, press.button)
  redirect(press.nativeEvent, under!)
}

/**
 * A sheet of glass over the whole window with the panel on it. The secondary button goes on to what lies beneath, so that one menu follows
 * the other.
 */
export function Catcher({ onAway, onLock = onAway, dim, className = '', layer = LAYERS.menu, children }: CatcherProps) {
  useClosedWithPage(onLock)
  useLeftForTool(onAway)
  const glass = useClosedByWriting(onLock)
  return createPortal(
    <>
      <div
        ref={glass}
        className={`qm-catch ${dim ? 'dim' : ''} ${className}`}
        style={{ zIndex: layer }}
        aria-hidden
        onMouseDown={(event) => event.preventDefault()}
        onPointerDown={(event) => event.button === 0 && pressAway(event, onAway)}
        onContextMenu={(event) => {
          event.preventDefault()
          const beneath = beneathGlass(event)
          onAway()
          const { clientX, clientY } = event
          beneath?.dispatchEvent(
            new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2, clientX, clientY }),
          )
        }}
      />
      {children}
    </>,
    overlayPlace(),
  )
}

function beneathGlass({ currentTarget, clientX, clientY }: ReactMouseEvent): Element | null {
  const glass = currentTarget as HTMLElement
  glass.style.pointerEvents = 'none'
  const beneath = document.elementFromPoint(clientX, clientY)
  glass.style.pointerEvents = ''
  return beneath
}

/**
 * For whatever lies on top of the page, or is picked on it. Escape closes the newest alone, before any field or shortcut sees the key;
 * so does a phone's back button, which only leaves the text field while the soft keyboard is up. `false` from `onBack` leaves that button to what lies beneath.
 */
export function useEscape(onEscape: () => unknown, active = true, onBack = onEscape): void {
  const latest = useLatest({ onEscape, onBack })
  useEffect(() => {
    if (active)
      return takeEscape(
        () => latest.current.onEscape(),
        () => latest.current.onBack(),
      )
  }, [active, latest])
}

/** The same for what is no part of the drawing; the answer ends it. */
export function takeEscape(onEscape: () => unknown, onBack = onEscape): () => void {
  const token = {}
  escapeOrder = [...escapeOrder, token]
  const onKey = (event: KeyboardEvent) => {
    if (escapeOrder.at(-1) !== token || !isEscapeKey(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    onEscape()
  }
  addEventListener('keydown', onKey, true)
  const stopBack = getBridge().app?.onBack(() => {
    // Without the keyboard nobody would see that a field was left.
    const { visible } = deviceStore.getState().keyboard
    return (leaveTextField() && visible) || onBack() !== false
  })
  return () => {
    removeEventListener('keydown', onKey, true)
    stopBack?.()
    escapeOrder = escapeOrder.filter((each) => each !== token)
  }
}

let escapeOrder: readonly object[] = []

function leaveTextField(): boolean {
  const field = document.activeElement
  if (!isEditableTarget(field)) return false
  ;(field as HTMLElement).blur()
  return true
}

const CHOSEN = '[role="radio"][aria-checked="true"], [aria-pressed="true"]'

/**
 * The keys of a panel: Tab goes round in it, and never on to the page behind. Enter on what is chosen already does not choose it again, but takes
 * the form.
 */
export function answerPanelKey(event: KeyboardEvent, panel: HTMLElement): void {
  // Enter has ended the text of a field.
  cycleTab(event, panel, isNobodys() ? (writing.field as Element | null) : undefined)
  const target = event.target as Element
  if (!isEnterKey(event) || event.defaultPrevented || !panel.contains(target) || !target.matches(CHOSEN)) return
  // What ends the form stands last.
  const take = [...panel.querySelectorAll<HTMLElement>('button.primary')].at(-1)
  if (!take) return
  event.preventDefault()
  if (!event.repeat) take.click()
}

/** What opens from a panel has keys of its own. */
export function keepKeysInside({ nativeEvent, currentTarget, target }: ReactKeyboardEvent<HTMLElement>): void {
  if (currentTarget.contains(target as Node)) answerPanelKey(nativeEvent, currentTarget)
}

interface Origin {
  readonly element: Element | null
  /** Its field goes when the panel takes the focus. */
  readonly writing: LeftWriting | null
}

/** What had the focus before each panel that took it. */
const cameFrom = new WeakMap<Element, Origin>()

/** A field that has gone along into the panel is its own by now. */
function originOf(panel: Element): Origin {
  const from = cameFrom.get(panel)!
  return panel.contains(from.element) ? { ...from, element: null } : from
}

/**
 * A menu's row goes with its menu: whoever chose it came from what had the focus before that. The mark of a task goes with the task to
 * another day.
 */
function whereFrom({ element, writing }: Origin): Element | LeftWriting | null {
  if (element?.isConnected && !isNobodys(element)) return element
  if (writing) return writing
  const task = element?.getAttribute('data-task-mark')
  if (task) return taskMark(task)
  let panel = element
  while (panel && !cameFrom.has(panel)) panel = panel.parentElement
  return panel && whereFrom(originOf(panel))
}

/** One panel may follow another, and a page that is turned takes its panels along. */
const isFree = () => isNobodys() && !isOverlayOpen() && !isPageComing()

function keepField(press: MouseEvent): void {
  // On a phone such a press puts the keyboard away.
  if (deviceStore.getState().keyboard.visible) return
  keepFieldInside(press)
  if (press.defaultPrevented) pressBelowField(press)
}

/** On a busy computer the picture of a panel takes a while, and then a hand that is about to press does so whatever comes under it. */
const SEEN_WITHIN_MS = 600

/** Whoever has waited for a panel may have gone elsewhere. Until it can have been seen each press is one beside it. */
export function usePassedUntilSeen(panel: RefObject<Element | null>): void {
  // Read while drawing, as its field may have the letters by the time effects run.
  const [askedAgo] = useState(askedAgoMs)
  useLayoutEffect(() => {
    if (!askedAgo) return
    const duration = Math.min(askedAgo, SEEN_WITHIN_MS)
    panel.current?.animate({ pointerEvents: ['none', 'none'] }, { id: 'qm-unseen', duration })
  }, [panel, askedAgo])
}

/**
 * Gives the focus back when a panel that took it goes, unless the person has moved on to something else. Whoever was writing on paper goes
 * on there.
 */
export function useFocusReturn(
  panel: RefObject<HTMLElement | null>,
  first: () => HTMLElement | null | undefined,
  from?: Element | null,
): void {
  const start = useLatest(first)
  // Read while drawing: a field with autoFocus has the focus by the time effects run.
  const [before] = useState((): Origin => ({
    element: from ?? document.activeElement,
    writing: from ? null : interruptedWriting(),
  }))
  usePassedUntilSeen(panel)
  useEffect(() => {
    const own = panel.current
    if (own) cameFrom.set(own, before)
    own?.addEventListener('mousedown', keepField)
    if (!own?.contains(document.activeElement)) start.current()?.focus({ preventScroll: true })
    return () => {
      own?.removeEventListener('mousedown', keepField)
      const free = isNobodys() || own?.contains(document.activeElement)
      const back = free && own && whereFrom(originOf(own))
      if (back instanceof HTMLElement) back.focus({ preventScroll: true })
      else if (back && 'key' in back) queueMicrotask(() => isFree() && goOnWriting(back))
    }
  }, [panel, start, before])
}

/**
 * For a press beside a panel that closes it. The panel is gone before the mouse button counts as down, which would then take the focus
 * that was just given back: a dialog beneath would hear no more keys, not even Escape.
 */
export const keepFocusOnClose = (press: { preventDefault(): void }): void => press.preventDefault()

/**
 * For a menu, and for a panel, which hands itself in. On a touch form the window changes only as the soft keyboard comes or the device is turned: a
 * panel stays with what is begun in it. On the desktop it stays only over a keyboard of its own, which leaves the window its width.
 */
export function useClosedByResize(onClose: () => void, panel?: RefObject<Element | null>): void {
  const latest = useLatest(onClose)
  useEffect(() => {
    const width = innerWidth
    const onResize = () => {
      const isAsWide = Math.abs(innerWidth - width) < 2
      const stays = isTouchForm() ? panel || isAsWide : isAsWide && panel?.current?.contains(document.activeElement)
      if (!stays) latest.current()
    }
    addEventListener('resize', onResize)
    return () => removeEventListener('resize', onResize)
  }, [latest, panel])
}

/** For a menu, which would be in the way when the person comes back from another window. A panel stays, with all that was begun in it. */
export function useClosedByBlur(onClose: () => void): void {
  const latest = useLatest(onClose)
  useEffect(() => {
    const close = () => latest.current()
    addEventListener('blur', close)
    return () => removeEventListener('blur', close)
  }, [latest])
}

/** A panel over a field that is being written must leave it the focus, or the writing would end. */
export const isWriting = () => isEditableTarget(document.activeElement)
