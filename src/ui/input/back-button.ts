// The system's back button, for what lies over the page. Whatever came last is asked first.
import { useEffect } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { useLatest } from '../overlays/floating.tsx'

/** `onBack` answers whether it took the press. One that nobody takes sends the app away. */
export function useBackButton(onBack: () => boolean): void {
  const latest = useLatest(onBack)
  useEffect(() => getBridge().app?.onBack(() => latest.current()), [latest])
}
