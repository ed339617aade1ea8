// The cover that hides the planner while the app is locked.
import { type CSSProperties, useEffect, useRef } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { lockCoverText, lockReasonText } from '../../core/lock/cover-texts.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useLockState } from '../../store/shared/lock.ts'
import { Icon, Spinner } from '../../ui/icons/icon.tsx'
import { LAYERS } from '../../ui/look/layers.ts'
import { lockCoverColor } from './lock-wiring.ts'
import './lock.css'

interface LockCoverProps {
  colour: string
  note: string | null
  busy: boolean
  onUnlock: () => void
}

export function LockCover({ colour, note, busy, onUnlock }: LockCoverProps) {
  const button = useRef<HTMLButtonElement>(null)
  useEffect(() => button.current?.focus({ preventScroll: true }), [])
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
      <div className="lk-words">
        <Icon name="lockFill" font={30} inner="var(--cover)" />
        <h1>{lockCoverText('locked')}</h1>
        <button ref={button} type="button" className="qm-ui lk-unlock" aria-busy={busy} onClick={onUnlock}>
          {busy && <Spinner size={15} />}
          {lockCoverText('unlock')}
        </button>
        <p role="status">{note}</p>
      </div>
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
