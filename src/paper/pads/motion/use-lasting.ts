import { useEffect, useState } from 'react'

/** A sticker that only passes over a place where it cannot stick needs no sentence about it. */
const SAY_AFTER_MS = 400

/** Whether a refusal has lasted long enough to be put into words. */
export function useLastingRefusal(refused: boolean): boolean {
  const [lasted, setLasted] = useState(false)
  useEffect(() => {
    if (!refused) return
    const timer = setTimeout(() => setLasted(true), SAY_AFTER_MS)
    return () => {
      clearTimeout(timer)
      setLasted(false)
    }
  }, [refused])
  return refused && lasted
}
