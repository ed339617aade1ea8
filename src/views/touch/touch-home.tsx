// The shelf over a touch form.
import { useMemo } from 'react'
import { DeskHome } from '../../book/shelf/desk-home.tsx'
import { PageFrameContext } from '../../paper/frame/page-context.ts'
import { useDevice } from '../../ui/state/device.ts'
import { openComposerCreate } from '../../ui/state/composer.ts'

const MARGIN = 8

export function TouchHome() {
  const { width, height } = useDevice((device) => device.stable)
  const { top, right, bottom, left } = useDevice((device) => device.insets)
  // With 400 by 800 and insets of 40 above and 20 below, the room begins at 8, 48 and measures 384
  // by 724. Memoised so that readers of the context are not redrawn while the numbers stay the
  // same.
  const room = useMemo(
    () => ({
      x: left + MARGIN,
      y: top + MARGIN,
      width: width - left - right - 2 * MARGIN,
      height: height - top - bottom - 2 * MARGIN,
    }),
    [width, height, top, right, bottom, left],
  )
  // The whole window decides the kind, not the room; a square one counts as upright.
  return (
    <div className="touch-home">
      <PageFrameContext value={room}>
        <DeskHome kind={width > height ? 'weekly' : 'daily'} onNewPlanner={openComposerCreate} />
      </PageFrameContext>
    </div>
  )
}
