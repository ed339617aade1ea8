// A finger on the open page: it turns the page by the curl, by the flat turn, or at least when it lifts.

import { swipeAxisOf, swipeIntent, type Axis } from '../../core/page/steps.ts'
import { isInking } from '../../paper/ink/session-store.ts'
import { flip } from '../../store/nav/flip.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { penJustUsed } from '../../ui/input/pen-mode.ts'
import { attachedCurl } from './attached-curl.ts'
import { fingerTurn, turnCommits, turnProgress } from './finger-turn.ts'
import type { TurnStep } from './flat-flip.ts'

/** What a finger on each of these does is not a swipe of the page; the first that holds the target counts. */
const ownTouches =
  'input, textarea, select, [contenteditable]:not([contenteditable="false"]), [data-timetable], [data-curl-corner], ' +
  '[data-paper-pad], [data-text-box].picked, [role="menu"], [role="dialog"], button, a'

/** Whether a finger that comes down there touches bare paper. */
function touchesPaper(target: EventTarget | null): boolean {
  return target instanceof Element && !target.closest(ownTouches) && target.closest('[data-page-kind]') !== null
}

interface Gesture {
  readonly id: number
  readonly x: number
  readonly y: number
  readonly axis: Axis
  /** The way of a whole turn, in pixels. */
  readonly span: number
  state: 'wait' | 'curl' | 'finger' | 'flip'
  step: TurnStep
  offset: number
  velocity: number
  time: number
}

const FLIP_PX = 60
/** A finger that rests this long before it lifts throws nothing. */
const STILL_MS = 80

/** Returns a function that ends it. */
export function installTouchTurns(): () => void {
  let gesture: Gesture | null = null

  const start = (event: TouchEvent) => {
    if (gesture) return end(false)
    const touch = event.touches[0]
    const axis = swipeAxisOf(currentPos().kind)
    if (!touch || event.touches.length > 1 || !axis || !touchesPaper(event.target) || isInking()) return
    // The hand that holds a pen rests on the page, and slides as it writes.
    if (penJustUsed()) return
    const { identifier: id, clientX: x, clientY: y } = touch
    const span = axis === 'x' ? innerWidth : innerHeight
    gesture = { id, x, y, axis, span, state: 'wait', step: 1, offset: 0, velocity: 0, time: event.timeStamp }
  }

  const move = (event: TouchEvent) => {
    if (!gesture) return
    const touch = event.touches[0]
    if (event.touches.length > 1 || touch?.identifier !== gesture.id || isInking()) return end(false)
    const [dx, dy] = [touch.clientX - gesture.x, touch.clientY - gesture.y]
    const offset = gesture.axis === 'x' ? dx : dy
    if (gesture.state === 'wait') {
      const intent = swipeIntent(currentPos().kind, dx, dy)
      if (intent === 'none') gesture = null
      if (intent === 'wait' || intent === 'none') return
      begin(gesture!, intent, offset)
      return
    }
    const change = offset - gesture.offset
    if (gesture.state === 'curl') attachedCurl()?.touchSwipe('changed', change)
    gesture.velocity = change / Math.max(1, event.timeStamp - gesture.time)
    gesture.time = event.timeStamp
    gesture.offset = offset
    if (gesture.state === 'finger') fingerTurn()?.move(turnProgress(offset, gesture.step, gesture.span))
  }

  const begin = (begun: Gesture, step: TurnStep, offset: number) => {
    begun.step = step
    begun.offset = offset
    begun.state = 'flip'
    if (attachedCurl()?.touchSwipe('began', offset)) {
      begun.state = 'curl'
      return
    }
    const answer = fingerTurn()?.begin(step)
    if (answer === 'ok') {
      begun.state = 'finger'
      fingerTurn()?.move(turnProgress(offset, step, begun.span))
    } else if (answer === 'end') {
      // Nothing to turn to: the page says so by its shake.
      gesture = null
      flip(step)
    }
  }

  const end = (commit: boolean, at = 0) => {
    const ended = gesture
    gesture = null
    if (!ended) return
    const { state, step, offset, span } = ended
    const velocity = at - ended.time > STILL_MS ? 0 : ended.velocity
    if (state === 'curl') attachedCurl()?.touchSwipe(commit ? 'ended' : 'cancelled', 0, commit ? velocity : 0)
    else if (state === 'finger')
      fingerTurn()?.end(commit && turnCommits(turnProgress(offset, step, span), velocity, step))
    else if (state === 'flip' && commit && Math.abs(offset) > FLIP_PX) flip(step)
  }

  const listeners = new AbortController()
  const options = { passive: true, capture: true, signal: listeners.signal }
  addEventListener('touchstart', start, options)
  addEventListener('touchmove', move, options)
  addEventListener('touchend', ({ timeStamp }) => end(true, timeStamp), options)
  addEventListener('touchcancel', () => end(false), options)
  addEventListener('blur', () => end(false), { signal: listeners.signal })
  return () => {
    end(false)
    listeners.abort()
  }
}
