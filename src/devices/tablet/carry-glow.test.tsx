/*
 * Holds the text size worked out for a flying task to the size the daily page really draws. It
 * renders a sample day in each hand, finds each task's first line by its text, and compares the
 * two sizes.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { currentHandFontId, setCurrentHandFont } from '../../core/lettering/current-font.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { taskRowPlace } from './carry-glow.ts'

test.each(['classic', 'clean'] as const)('in the %s hand a task flies as large as it is written', (hand) => {
  const before = currentHandFontId()
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  setCurrentHandFont(hand)
  const holder = document.body.appendChild(document.createElement('div'))
  const root = createRoot(holder)
  // Registered before anything is drawn, so a failed check also puts back the hand font, which
  // other code shares.
  onTestFinished(() => {
    root.unmount()
    setCurrentHandFont(before)
  })
  // Drawn at once, since the next lines read the elements.
  flushSync(() => root.render(<PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} />))

  const lines = [...holder.querySelectorAll('div')].filter((each) => each.style.fontSize)
  const tasks = data.days[sampleDay]!.tasks
  // With no tasks the loop would pass without checking anything.
  expect(tasks).not.toHaveLength(0)
  for (const { id } of tasks) {
    // A page at its design size has a scale of 1, so both sizes are in the same unit.
    const { text, fontSize } = taskRowPlace(data, sampleDay, id, { x: 0, y: 0, ...PAGE_DESIGN_SIZE.daily })!
    const written = lines.find((line) => line.textContent === text)!
    expect(fontSize).toBeCloseTo(Number.parseFloat(written.style.fontSize), 2)
  }
})
