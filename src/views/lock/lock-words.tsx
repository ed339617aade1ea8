// What stands on the lock's cover: that the planner is locked, and the way in.
import { useEffect, useRef } from 'react'
import { lockCoverText } from '../../core/lock/cover-texts.ts'
import { Icon, Spinner } from '../../ui/icons/icon.tsx'

export interface LockWordsProps {
  readonly note: string | null
  readonly busy: boolean
  readonly onUnlock: () => void
}

/**
 * While busy the button gains a spinner but is not disabled, so it keeps the focus.
 */
export function LockWords({ note, busy, onUnlock }: LockWordsProps) {
  const button = useRef<HTMLButtonElement>(null)
  // Runs once, when the words mount. They are loaded apart from the cover, so the focus can't be
  // set before this; later changes of note or busy leave it where it is.
  useEffect(() => button.current?.focus({ preventScroll: true }), [])
  return (
    <div className="lk-words">
      <Icon name="lockFill" font={30} inner="var(--cover)" />
      <h1>{lockCoverText('locked')}</h1>
      <button ref={button} type="button" className="qm-ui lk-unlock" aria-busy={busy} onClick={onUnlock}>
        {busy && <Spinner size={15} />}
        {lockCoverText('unlock')}
      </button>
      <p role="status">{note}</p>
    </div>
  )
}
