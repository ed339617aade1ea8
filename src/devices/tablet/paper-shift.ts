// The little that the paper gives way to a drag that turns nothing, and its spring back.
import { SPRING_BOUNCE, springKeyframes } from '../../book/open/slot-springs.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'

export function createPaperShift(paper: HTMLElement) {
  let shift = 0
  let spring: Animation | null = null
  const to = (dx: number) => {
    spring?.cancel()
    shift = dx
    paper.style.transform = dx ? `translate(${dx}px, 0)` : ''
  }
  return {
    to,
    // One that has ended would begin again, and take the paper from under the finger.
    holdStill: () => spring?.playState === 'running' && spring.pause(),
    goOn: () => spring?.playState === 'paused' && spring.play(),
    release(): void {
      const from = shift
      if (from === 0) return
      to(0)
      if (prefersReducedMotion()) return
      const { values, duration } = springKeyframes(SPRING_BOUNCE)
      spring = paper.animate({ transform: values.map((share) => `translate(${from * share}px, 0)`) }, duration)
    },
  }
}
