import { useLayoutEffect, useRef, useState } from 'react'

/** The width of an element, and `guess` until it has one. */
export function useWidth<Measured extends HTMLElement>(guess: number) {
  const ref = useRef<Measured>(null)
  const [width, setWidth] = useState(guess)
  useLayoutEffect(() => {
    const element = ref.current!
    const measure = () => setWidth(element.clientWidth || guess)
    const watcher = new ResizeObserver(measure)
    measure()
    watcher.observe(element)
    return () => watcher.disconnect()
  }, [guess])
  return [ref, width] as const
}
