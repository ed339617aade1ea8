// Marks a scroller with `data-more-start` and `data-more-end` where it holds more than it shows, so that it can fade there.
import { useCallback } from 'react'
import './scroll-edges.css'

/** Answers a `ref` for an element of the class `qm-scroll-x` or `qm-scroll-y`. */
export function useScrollEdges(axis: 'x' | 'y' = 'x') {
  return useCallback(
    (element: HTMLElement | null) => {
      if (!element) return undefined
      const mark = () => {
        const [at, shown, whole] =
          axis === 'x'
            ? [element.scrollLeft, element.clientWidth, element.scrollWidth]
            : [element.scrollTop, element.clientHeight, element.scrollHeight]
        element.toggleAttribute('data-more-start', at > 1)
        element.toggleAttribute('data-more-end', at + shown < whole - 1)
      }
      const sizes = new ResizeObserver(mark)
      const children = new MutationObserver(mark)
      mark()
      sizes.observe(element)
      children.observe(element, { childList: true })
      element.addEventListener('scroll', mark, { passive: true })
      return () => {
        sizes.disconnect()
        children.disconnect()
        element.removeEventListener('scroll', mark)
      }
    },
    [axis],
  )
}
