// The first and the last page give way a little when somebody leafs on, and come back: the planner ends here.

import { useEffect } from 'react'
import { onBump } from '../../store/nav/flip.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'

const reach = 14

export function useEndNudge(): void {
  useEffect(
    () =>
      onBump((n) => {
        const page = document.querySelector('.qm-page-layer')
        if (!page || prefersReducedMotion()) return
        const way = n > 0 ? -reach : reach
        const offset = sharedStore.getState().kind === 'daily' ? `${way}px 0` : `0 ${way}px`
        page.getAnimations().forEach((running) => running.cancel())
        page.animate([{ translate: '0 0' }, { translate: offset, offset: 0.35 }, { translate: '0 0' }], {
          duration: 320,
          easing: 'cubic-bezier(0.3, 0.7, 0.3, 1)',
        })
      }),
    [],
  )
}
