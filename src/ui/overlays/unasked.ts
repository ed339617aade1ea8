// For what opens by itself: it takes the keyboard from nobody who writes, and no press that was meant for the page.
import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { THOUGHT_MS } from '../../core/base/waits.ts'
import { isCodeLoading } from '../first-need.tsx'
import { isMenuOpen, isOverlayOpen } from '../input/focus.ts'
import { redirect } from '../input/gate.ts'
import { nowMs } from '../input/motion.ts'
import { isLine, leaveTextFor } from '../input/press.ts'
import { isStillWriting } from '../input/still-writing.ts'
import { nextFrame, pause } from '../state/waiting.ts'
import { overlayPlace } from './floating.tsx'

const LOOK_MS = 500

/** True from the first moment on in which it is due and nobody writes or has a menu open, for as long as it is due. */
export function useUnasked(due: boolean): boolean {
  const [opened, setOpened] = useState(false)
  useEffect(() => {
    if (!due) return
    let timer: ReturnType<typeof setTimeout>
    const look = () => {
      if (isStillWriting(THOUGHT_MS) || isMenuOpen()) timer = setTimeout(look, LOOK_MS)
      else setOpened(true)
    }
    look()
    return () => {
      clearTimeout(timer)
      setOpened(false)
    }
  }, [due])
  return due && opened
}

/** Whoever has turned to another page, or pressed something there, goes on within this time. */
const GOES_ON_MS = 2000
let movedOnAt = -Infinity

/** The person has gone on to something else: a question about what was done before waits. */
export const moveOn = (): void => void (movedOnAt = nowMs())

/** A form that was asked for may still be on its way. */
export const isAtWork = (): boolean =>
  isStillWriting() || isOverlayOpen() || isCodeLoading() || nowMs() - movedOnAt < GOES_ON_MS

/** Sooner nobody has read a question that was not expected, nor brought the hand to its answers. */
const READ_AFTER_MS = 600

interface RaisedQuestion {
  readonly isOpen: () => boolean
  /** Closes it without an answer. It comes again. */
  readonly putOff: () => void
}

/**
 * Called as a question opens that an edit has raised. Until somebody can have read it each press is for what lies beneath; later its answers
 * are pressed on purpose, but its words still give way to a line beneath them. Returns whether it counts as read.
 */
export function yieldToPage({ isOpen, putOff }: RaisedQuestion): () => boolean {
  let isRead = false
  const listening = new AbortController()
  const onPress = (press: PointerEvent) => {
    if (!isOpen()) return listening.abort()
    if (!press.isTrusted || !press.isPrimary || (isRead && !isForLine(press))) return
    moveOn()
    flushSync(putOff)
    listening.abort()
    const under = document.elementFromPoint(press.clientX, press.clientY)
    // The tap of a finger goes there by itself.
    if (!under || press.button !== 0 || press.pointerType === 'touch') return
    leaveTextFor(under, press.button)
    redirect(press, under)
  }
  addEventListener('pointerdown', onPress, { capture: true, signal: listening.signal })
  void (async () => {
    await nextFrame()
    await nextFrame()
    await pause(READ_AFTER_MS)
    isRead = true
  })()
  return () => isRead
}

function isForLine({ target, pointerType, clientX, clientY }: PointerEvent): boolean {
  const question = pointerType !== 'touch' && target instanceof Element && target.closest('[role="alertdialog"]')
  if (!question || (target as Element).closest('button')) return false
  const beneath = document.elementsFromPoint(clientX, clientY).find((each) => !overlayPlace().contains(each))
  return isLine(beneath ?? null)
}
