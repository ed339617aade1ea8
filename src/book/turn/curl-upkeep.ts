// What every curl does beside turning: it takes pictures anew once they are old, and gives them back when nobody sees them.

import { CatalogStore } from '../../core/art/catalog-store.ts'
import { onHandFontChange } from '../../core/lettering/current-font.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editStore } from '../../ui/state/editing.ts'
import type { PageCurlController } from '../curl/controller.ts'
import type { PageCurlRenderer } from '../gpu/renderer.ts'
import { followTime } from './page-identity.ts'
import { PREWARM_MS } from './prewarm.ts'

/** Pictures of a hidden window are dropped after this time. */
const HIDDEN_MS = 20_000

interface Curl {
  readonly controller: Pick<PageCurlController<never>, 'finishNow' | 'reset'>
  readonly snapshots: { clear(): void }
  readonly renderer: PageCurlRenderer
  readonly prewarm: { schedule(ms: number): void }
}

/** Calls `edited` when the pages look otherwise than on their pictures. Answers the function that stops it. */
export function keepCurl({ controller, snapshots, renderer, prewarm }: Curl, edited: () => void): () => void {
  let purgeTimer: ReturnType<typeof setTimeout> | undefined
  const begin = () => prewarm.schedule(PREWARM_MS.started)

  function onVisibility(): void {
    clearTimeout(purgeTimer)
    if (!document.hidden) return begin()
    controller.finishNow()
    purgeTimer = setTimeout(() => snapshots.clear(), HIDDEN_MS)
  }
  document.addEventListener('visibilitychange', onVisibility)

  renderer.onLost = () => {
    controller.finishNow()
    controller.reset()
    snapshots.clear()
  }
  renderer.onRestored = begin

  const offs = [
    plannerStore.subscribe((now, before) => now.data !== before.data && edited()),
    editStore.subscribe(({ key }) => key === null && edited()),
    onHandFontChange(edited),
    CatalogStore.subscribe(edited),
    followTime(edited),
  ]
  return () => {
    clearTimeout(purgeTimer)
    document.removeEventListener('visibilitychange', onVisibility)
    for (const off of offs) off()
  }
}
