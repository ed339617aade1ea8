// For a bar that fades out: it is drawn a moment longer with what it last showed.
import { useEffect, useState } from 'react'

export function useLingering<Value>(value: Value | null, ms: number): Value | null {
  const [last, setLast] = useState(value)
  if (value !== null && value !== last) setLast(value)
  useEffect(() => {
    if (value !== null) return undefined
    const timer = setTimeout(() => setLast(null), ms)
    return () => clearTimeout(timer)
  }, [value, ms])
  return value ?? last
}
