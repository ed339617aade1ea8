// Tells every window when a planner's cover has changed, by whatever hand: the editor, the drawer, another window or another device.
import { onHandFontChange } from '../../../core/lettering/current-font.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { coverContentKey } from '../../picture/content-key.ts'
import { handOfPlanner } from '../../text/use-hand-font.ts'
import { announceCoverChange } from './cache.ts'

/** A run of steps is told once. */
const SETTLE_MS = 250

export function followCovers(): () => void {
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  const soon = (id: string, run = () => announceCoverChange(id)) => {
    clearTimeout(timers.get(id))
    timers.set(id, setTimeout(run, SETTLE_MS))
  }
  const written = new Map<string, string>()
  let seen = plannerStore.getState()
  const lookAtOpen = () => {
    const [before, now] = [seen, plannerStore.getState()]
    seen = now
    if (before.dataOf === now.dataOf && coverContentKey(before.data) === coverContentKey(now.data)) return
    for (const id of new Set([before.dataOf, now.dataOf])) if (id) announceCoverChange(id)
  }
  const stops = [
    plannerStore.subscribe(({ data }, before) => data.ext !== before.data.ext && soon('open', lookAtOpen)),
    plannerStore.subscribeBookWritten((id, data) => {
      // Other devices write in a planner many times in a row, and hardly ever on its cover. Whoever asks for it has its file read.
      const content = `${coverContentKey(data)} ${handOfPlanner(data.ext)}`
      if (written.get(id) !== content) soon(id)
      written.set(id, content)
    }),
    onHandFontChange(() => plannerStore.getState().library.books.forEach(({ id }) => soon(id))),
  ]
  return () => {
    for (const stop of stops) stop()
    timers.forEach((timer) => clearTimeout(timer))
  }
}
