// The statistics over the shelf of a phone.
import { useEscape } from '../../../ui/overlays/floating.tsx'
import { useDevice } from '../../../ui/state/device.ts'
import { HomeDashboard } from './home-dashboard.tsx'
import { StatsCorner, type StatsFrameProps, StatsMessage, statsTitle, useStatsSource } from './source.tsx'

/**
 * Room for the corner's button, added to the top inset: an inset of 40 starts the dashboard at 96.
 */
const BAR_HEIGHT = 56

/**
 * Reads the planner just as the desktop's dialog does, and shows either the message or the
 * dashboard. The close button stays in both cases, so a planner that cannot be read can still be
 * left.
 */
export function TouchStatsSheet({ book, name, onClose, onPress }: StatsFrameProps) {
  const { open, data } = useStatsSource(book)
  const insets = useDevice((device) => device.insets)
  useEscape(onClose)
  return (
    <div className="sx-root touch" role="dialog" aria-modal="true" aria-label={statsTitle(name)}>
      {typeof data === 'string' ? (
        <StatsMessage state={data} />
      ) : (
        <HomeDashboard
          top={insets.top + BAR_HEIGHT}
          data={data}
          onPress={(press) => {
            // The sheet closes before the press is passed on, so it no longer lies over the page
            // that the press leads to.
            onClose()
            onPress(press)
          }}
        />
      )}
      <StatsCorner open={open} onClose={onClose} style={{ top: insets.top + 8, right: insets.right + 10 }} />
    </div>
  )
}
