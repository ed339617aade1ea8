// For a panel that opens by itself: it takes the keyboard from nobody who writes.
import { useEffect, useState } from 'react'
import { THOUGHT_MS } from '../../core/base/waits.ts'
import { isStillWriting } from '../input/still-writing.ts'

const LOOK_MS = 500

/** True from the first moment on in which it is due and nobody writes, for as long as it is due. */
export function useUnasked(due: boolean): boolean {
  const [opened, setOpened] = useState(false)
  useEffect(() => {
    if (!due) return
    let timer: ReturnType<typeof setTimeout>
    const look = () => {
      if (isStillWriting(THOUGHT_MS)) timer = setTimeout(look, LOOK_MS)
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
