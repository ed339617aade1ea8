// A value that a control hands over only now and then, as each time is a step of its own: a title that is typed, a slider that is drawn.
import { useEffect, useRef, useState } from 'react'
import { useLatest } from '../../ui/overlays/floating.tsx'

/**
 * `hold` is told how the value is handed over before the control is left, such as `holdDraft` of the planner. What was made in a control
 * that is taken away goes where it was made for.
 */
export function usePending<Value>(
  stored: Value,
  onCommit: (value: Value) => void,
  hold: (write: () => void) => () => void,
) {
  const [pending, setPending] = useState<{ value: Value } | null>(null)
  const unwritten = useRef<{ value: Value } | null>(null)
  const write = useLatest(() => {
    const made = unwritten.current
    unwritten.current = null
    if (made && made.value !== stored) onCommit(made.value)
  })
  useEffect(() => {
    const store = () => write.current()
    const release = hold(store)
    return () => {
      release()
      store()
    }
  }, [write, hold])
  return {
    // Saving may hand it over between two keys: the control keeps what it shows.
    shown: pending ? pending.value : stored,
    change: (value: Value) => setPending((unwritten.current = { value })),
    commit: () => {
      write.current()
      setPending(null)
    },
  }
}
