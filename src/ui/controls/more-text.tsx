// Arrows beside a text that is longer than its place: nobody is to take what is in sight for all.
import { useEffect, useRef, useState } from 'react'
import { KitIcon } from '../icons/icon.tsx'
import './more-text.css'

/** Lies in the frame of what scrolls. */
export function MoreText() {
  const place = useRef<HTMLDivElement>(null)
  const [above, showAbove] = useState(false)
  const [below, showBelow] = useState(false)
  const scroller = () => place.current!.parentElement!.querySelector<HTMLElement>('textarea, [data-scroller]')

  // Also after each letter.
  useEffect(() => {
    const frame = place.current!.parentElement!
    const look = () => {
      const text = scroller()
      if (!text) return
      const half = parseFloat(getComputedStyle(text).lineHeight) / 2
      showAbove(text.scrollTop > half)
      showBelow(text.scrollHeight - text.clientHeight - text.scrollTop > half)
    }
    look()
    frame.addEventListener('scroll', look, { capture: true, passive: true })
    return () => frame.removeEventListener('scroll', look, { capture: true })
  })

  /** One line stays in sight. */
  function leadOn(way: 1 | -1): void {
    const text = scroller()!
    const line = parseFloat(getComputedStyle(text).lineHeight)
    text.scrollBy({ top: way * Math.max(line, text.clientHeight - line), behavior: 'smooth' })
  }
  const arrow = (way: 1 | -1) => (
    <span className={way < 0 ? 'above' : 'below'} onClick={() => leadOn(way)}>
      <KitIcon name={way < 0 ? 'chevronUp' : 'chevronDown'} style={{ width: '1.2em', height: '2.2em' }} />
    </span>
  )
  return (
    <div
      ref={place}
      className="qm-more-text"
      aria-hidden
      // The text keeps the keys, and its caret.
      onPointerDown={(event) => event.stopPropagation()}
      onMouseDown={(event) => {
        event.preventDefault()
        event.stopPropagation()
      }}
    >
      {above && arrow(-1)}
      {below && arrow(1)}
    </div>
  )
}
