// What goes by itself may do so under a hand that is about to press it.
import { type RefObject, useLayoutEffect } from 'react'
import { LAYERS } from '../look/layers.ts'
import { overlayPlace } from './floating.tsx'

/** Whoever has not seen by then that it goes can't hold the hand back any more. */
const GOES_MS = 300

/**
 * Its picture fades in its place and takes such a press, which would otherwise turn a page or paint an hour beneath. What somebody answers
 * or closes is gone at once.
 */
export function useGoesSlowly(panel: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const own = panel.current!
    let isAnswered = false
    const answer = ({ target }: Event) => void (isAnswered ||= (target as Element).closest('button') !== null)
    own.addEventListener('click', answer, true)
    return () => {
      own.removeEventListener('click', answer, true)
      if (!isAnswered) leavePicture(own)
    }
  }, [panel])
}

function leavePicture(own: HTMLElement): void {
  const { x, y, width, height } = own.getBoundingClientRect()
  const picture = own.cloneNode(true) as HTMLElement
  picture.inert = true
  Object.assign(picture.style, {
    width: '100%',
    maxWidth: 'none',
    boxSizing: 'border-box',
    // The glass lies where a hand has drawn it.
    translate: 'none',
    animation: 'none',
  })
  const glass = document.createElement('div')
  glass.className = 'qm-catch'
  // What let presses through still does.
  glass.style.pointerEvents = getComputedStyle(own).pointerEvents
  glass.addEventListener('mousedown', (press) => press.preventDefault())
  Object.assign(glass.style, { left: `${x}px`, top: `${y}px`, width: `${width}px` })
  Object.assign(glass.style, { height: `${height}px`, zIndex: LAYERS.notice })
  glass.append(picture)
  overlayPlace().append(glass)
  glass.animate({ opacity: [1, 0] }, GOES_MS).onfinish = () => glass.remove()
}
