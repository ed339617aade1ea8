import { useEffect, useState } from 'react'

/** Whether the condition has held for so long without a break. A new `round` begins the wait anew. */
export function useWaited(waiting: boolean, ms: number, round = 0): boolean {
  const [over, setOver] = useState<number | null>(null)
  if (!waiting && over !== null) setOver(null)
  useEffect(() => {
    if (!waiting) return
    const timer = setTimeout(setOver, ms, round)
    return () => clearTimeout(timer)
  }, [waiting, ms, round])
  return waiting && over === round
}
