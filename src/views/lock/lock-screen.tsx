// The cover that hides the planner while the app is locked.
import { type CSSProperties, useEffect } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { lockCoverText, lockReasonText } from '../../core/lock/cover-texts.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useLockState } from '../../store/shared/lock.ts'
import { beforeFirstNeed } from '../../ui/after-start.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { lockCoverColor } from './lock-wiring.ts'
import type { LockWordsProps } from './lock-words.tsx'
import './lock.css'

/** Few starts are locked ones: only the cover itself is there from the first moment on. */
const LockWords = beforeFirstNeed(async () => (await import('./lock-words.tsx')).LockWords)

export function LockCover({ colour, ...words }: LockWordsProps & { colour: string }) {
  return (
    <div
      className="lk-cover"
      data-lock-cover=""
      role="dialog"
      aria-modal="true"
      aria-label={lockCoverText('announceLocked')}
      style={{ '--cover': colour, zIndex: LAYERS.lock } as CSSProperties}
    >
      <span className="lk-band" aria-hidden />
      <LockWords {...words} />
    </div>
  )
}

export function LockScreen() {
  const { locked, authenticating, coverNote, generation } = useLockState((lock) => lock)
  const cover = usePlannerStore((planner) => planner.activeBook()?.cover ?? 0)
  useEffect(() => {
    if (!locked) return
    // The host shows the window again once the cover has been painted.
    let painted = requestAnimationFrame(() => {
      painted = requestAnimationFrame(() => getBridge().lock?.covered?.(generation))
    })
    return () => cancelAnimationFrame(painted)
  }, [locked, generation])
  if (!locked) return null
  return (
    <LockCover
      colour={lockCoverColor(cover)}
      note={lockReasonText(coverNote)}
      busy={authenticating}
      onUnlock={() => getBridge().lock?.unlock()}
    />
  )
}
