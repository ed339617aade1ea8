/*
 * Checks that a spring which is already over is not set going again by the next finger. Each table
 * row ends the spring in one way, by finishing it or by a second drag that cancels it, and the
 * body then compares the paper's x with its resting place after holdStill and after goOn.
 */
import { expect, onTestFinished, test } from 'vitest'
import { createPaperShift } from './paper-shift.ts'

const ended: [name: string, end: (shift: ReturnType<typeof createPaperShift>, spring: Animation) => void][] = [
  ['has sprung back', (_, spring) => spring.finish()],
  ['was taken along by another finger before', (shift) => (shift.to(-4), shift.to(0), shift.release())],
]
test.each(ended)('paper that %s lies still under the next finger', (_, end) => {
  const paper = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => paper.remove())
  const place = () => paper.getBoundingClientRect().x
  const rest = place()
  const shift = createPaperShift(paper)
  shift.to(-30)
  shift.release()
  const [spring] = paper.getAnimations()
  // The inline transform is already cleared here; the spring's first keyframe alone still holds
  // the paper 30 px off.
  expect(place()).toBe(rest - 30)
  end(shift, spring!)
  shift.holdStill()
  expect(place()).toBe(rest)
  shift.goOn()
  expect(place()).toBe(rest)
})
