// A menu that is higher than its window: first its rows move closer, then its submenus fold, and only then it scrolls.
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { KitIcon } from '../icons/icon.tsx'

const fits = ['roomy', 'tight', 'folded'] as const

/** Settles before the menu is first painted. Rows for fingers keep their height. */
export function useMenuFit(panel: RefObject<HTMLElement | null>, touch: boolean): (typeof fits)[number] {
  const [step, setStep] = useState(0)
  useLayoutEffect(() => {
    const menu = panel.current
    // oxlint-disable-next-line react/set-state-in-effect -- only the drawn menu tells how high it is
    if (menu && !touch && step < fits.length - 1 && menu.scrollHeight > menu.clientHeight) setStep(step + 1)
  }, [panel, touch, step])
  return fits[step]!
}

/** An arrow at an edge of its menu while rows lie beyond it; a press on it brings them in. */
export function MoreRows({ side }: { side: 'above' | 'below' }) {
  const edge = useRef<HTMLDivElement>(null)
  const [more, setMore] = useState(false)
  useEffect(() => {
    const menu = edge.current!.parentElement!
    const look = () =>
      setMore((side === 'above' ? menu.scrollTop : menu.scrollHeight - menu.clientHeight - menu.scrollTop) > 6)
    look()
    menu.addEventListener('scroll', look, { passive: true })
    return () => menu.removeEventListener('scroll', look)
  })
  const scroll = () => {
    const menu = edge.current!.parentElement!
    menu.scrollBy({ top: menu.clientHeight * (side === 'above' ? -0.7 : 0.7), behavior: 'smooth' })
  }
  return (
    <div ref={edge} className={`qm-menu-more ${side}`} aria-hidden>
      {more && (
        // The press ends before the arrow goes: it cannot choose the row that comes to lie there.
        <span onClick={scroll}>
          <KitIcon name={side === 'above' ? 'chevronUp' : 'chevronDown'} size={13} />
        </span>
      )}
    </div>
  )
}
