// What a form holds is kept however it is left: by a press beside it, a pull or the way back, by another page or planner that comes, a
// window that closes or an app that is put away. Only Escape and "Cancel" give it up.
import { type RefObject, useEffect } from 'react'
import { useLatest } from '../overlays/floating.tsx'

/** May answer what takes it back, and nothing else: whatever it answers runs as the app comes back. */
export type Keep = () => (() => void) | undefined

const forms = new Set<RefObject<Keep>>()
/** What is kept while the app is away, each with what takes it back. */
const lent = new Map<RefObject<Keep>, () => void>()

/**
 * `write` runs when its control goes away, also with the window: whoever closes a panel right after typing means the words, too. With `keep` it
 * is a form of which something new is made. That runs in place of `write` as the window closes or the app is put away, and leaves the
 * words where they are, since the person may come back to them. The answer runs it sooner.
 */
export function useHandOver(write: () => void, keep?: Keep): () => void {
  const latest = useLatest(write)
  const kept = useLatest<Keep>(keep ?? (() => void write()))
  const lends = keep !== undefined
  useEffect(() => {
    const onHide = () => void (lent.has(kept) || kept.current())
    // What went while the app was away is written already.
    const leave = () => void (lent.delete(kept) || latest.current())
    if (lends) forms.add(kept)
    addEventListener('pagehide', onHide, true)
    return () => {
      forms.delete(kept)
      removeEventListener('pagehide', onHide, true)
      leave()
    }
  }, [latest, kept, lends])
  return () => void (lent.delete(kept) || kept.current())
}

/** As the app is put away, which may be its end. `store` runs one of them and answers what takes that back. */
export function lendForms(store: (keep: Keep) => () => void): void {
  for (const form of forms) if (!lent.has(form)) lent.set(form, store(form.current))
}

/** What the forms hold has been taken, or is where `keep` has put it. */
export const areFormsLent = (): boolean => lent.size > 0

/** The app is back, and its forms go on as they were: nothing of them stands there twice. */
export function takeFormsBack(): void {
  const back = [...lent.values()].reverse()
  lent.clear()
  for (const takeBack of back) takeBack()
}
