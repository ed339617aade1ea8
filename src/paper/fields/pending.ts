// A value that a control hands over only now and then, as each time is a step of its own: a title that is typed, a slider that is drawn.
import { useEffect, useId, useRef, useState } from 'react'
import type { PlannerStore } from '../../store/planner-store.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'

/**
 * `home` keeps it, and may ask for it before the control is left. What was made in a control that is taken away goes where it was made
 * for.
 */
export function usePending<Value>(
  stored: Value,
  onCommit: (value: Value) => void,
  home: Pick<PlannerStore, 'holdDraft' | 'inRun'>,
) {
  const [pending, setPending] = useState<{ value: Value } | null>(null)
  const unwritten = useRef<{ value: Value } | null>(null)
  const field = useId()
  /** How often it was left: whoever comes back to it begins a new step. */
  const visits = useRef(0)
  const write = useLatest(() => {
    const made = unwritten.current
    unwritten.current = null
    if (made && made.value !== stored) home.inRun(`${field}${visits.current}`, () => onCommit(made.value))
  })
  useEffect(() => {
    const store = () => write.current()
    const release = home.holdDraft(store)
    return () => {
      release()
      store()
    }
  }, [write, home])
  return {
    // Saving may hand it over between two keys: the control keeps what it shows.
    shown: pending ? pending.value : stored,
    change: (value: Value) => setPending((unwritten.current = { value })),
    commit: () => {
      write.current()
      visits.current++
      setPending(null)
    },
  }
}
