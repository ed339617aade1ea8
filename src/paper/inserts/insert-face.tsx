// A slot of a day: the inserted page that stands there, or the day's own page.

import { type ReactNode, useLayoutEffect, useRef } from 'react'
import type { DayKey } from '../../core/records/types.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { InsertPageHost } from './host.tsx'
import { useInsertAt } from './lookup.ts'

interface InsertPageFaceProps {
  readonly day: DayKey
  readonly slot: number
  readonly interactive: boolean
  /** Shown where no inserted page stands. */
  readonly fallback: ReactNode
}

export function InsertPageFace({ day, slot, interactive, fallback }: InsertPageFaceProps) {
  const entry = useInsertAt(day, slot)
  const look = entry ? [entry.kind, entry.look, entry.kept].join('|') : 'daily'
  return (
    <>
      <LookSwapFade place={`${day}|${slot}`} look={look} animate={interactive} />
      {entry ? <InsertPageHost entry={entry} day={day} interactive={interactive} /> : fallback}
    </>
  )
}

/** Fades in what follows it when the page changes without being turned. */
function LookSwapFade({ place, look, animate }: { place: string; look: string; animate: boolean }) {
  const marker = useRef<HTMLSpanElement>(null)
  const last = useRef({ place, look })
  useLayoutEffect(() => {
    const before = last.current
    last.current = { place, look }
    if (!animate || before.place !== place || before.look === look || prefersReducedMotion()) return
    for (let face = marker.current?.nextElementSibling; face; face = face.nextElementSibling)
      face.animate({ opacity: [0, 1] }, { duration: 180, easing: 'ease-in-out' })
  }, [place, look, animate])
  return <span ref={marker} hidden />
}
