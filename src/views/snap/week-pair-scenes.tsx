// A planner whose weeks have two pages, turned forward page by page.
import { useState } from 'react'
import { mondayOfKey } from '../../core/calendar/day-key.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleBook } from '../../print/sheets/sample-book.ts'
import { movePosition, todayKey } from '../../store/nav/moves.ts'
import { startNavSync } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'
import type { PagePosition } from '../../store/nav/position.ts'

/**
 * Four scenes show the same planner after none, one, two or three turns forward. The planner is
 * loaded with a diary for the current week and a setting under looks, and navigation sync is
 * started. Then the position is moved as often as the variant says, and the page at the last
 * position is drawn.
 */
export const scenes = drawnBy(
  WeekPairScene,
  [0, 1, 2, 3].map((turns) => ({
    name: `weekboth_${turns}`,
    width: 2000,
    height: 1277,
    variant: `${turns}`,
    optIn: true,
  })),
)

function WeekPairScene({ scene }: { scene: SnapScene }) {
  const [position] = useState(() => {
    const day = todayKey()
    const week = mondayOfKey(day)
    const { book, data } = sampleBook(day)
    const t = book.created
    const diary = {
      [week]: { text: 'Finished the draft. Feeling light!', wx: 'sun', mood: 'happy', t },
      [`w:${week}`]: { line: 'Little by little is fine', star: 4, t },
    }
    // The diary is filed by the month in which the week's Monday lies: a week of 2026-03-30 goes
    // under wdia-2026-03, even if today is in April.
    const ext = { ...data.ext, looks: { pages: { w2: 'diary' } }, [`wdia-${week.slice(0, 7)}`]: diary }
    plannerStore.useMemoryBook(book, { ...data, ext })
    startNavSync()
    let shown: PagePosition = { kind: 'weekly', day, week, front: null }
    // Each turn starts from the position the last one gave. Variant 0 skips the loop and shows the
    // starting page.
    for (let turn = 0; turn < Number(scene.variant); turn++) shown = movePosition(shown, 1, book)
    return shown
  })
  useSnapReady(true)
  return <PageFace {...position} />
}
