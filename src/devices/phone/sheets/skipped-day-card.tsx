// On a skipped day that another device wrote on, the way to restore it stands over the pen case, where a thumb reaches it.
import { useLayoutEffect, useRef } from 'react'
import { createStore } from 'zustand/vanilla'
import { useVeiled } from '../../../paper/daily/veiled.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { isLying, phoneBarEdges } from '../../../core/touch/phone-bars.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { useDevice } from '../../../ui/state/device.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { useToolBarPlace } from '../../touch/bar-place.ts'
import '../../touch/look.css'
import './sheets.css'

/** Where the card begins on the screen while it shows: the snack bar stays above it. */
export const dailyHeadTopStore = createStore<{ readonly top: number | null }>(() => ({ top: null }))
export const useDailyHeadTop = storeHook(dailyHeadTopStore)

/**
 * The hooks run on each render, and the last line decides: the card shows in the daily view when
 * the day is veiled and a day is in front. A front page or a slot other than 0 gives null for the
 * day.
 */
export function SkippedDayCard() {
  const daily = useShared(({ kind }) => kind === 'daily')
  const day = useNav((nav) => (nav.front || nav.slot !== 0 ? null : nav.day))
  const veiled = useVeiled(day)
  return daily && veiled && day && <Card day={day} />
}

function Card({ day }: { day: DayKey }) {
  const stable = useDevice((device) => device.stable)
  const insets = useDevice((device) => device.insets)
  const place = useToolBarPlace()
  const screen = { ...stable, insets, place }
  const pencilCase = !isLying(screen)
  const bars = phoneBarEdges(screen, { pencilCase, weekStrip: false, topBar: true })
  // The distance from the bottom of the screen to the card. On a screen 800 high with bars
  // beginning at 700 it is 800 - 700 + 10 = 110. Without bars the inset counts, at least 12, so an
  // inset of 0 gives 22.
  const bottom = stable.height - (bars ?? stable.height - Math.max(insets.bottom, 12)) + (isLying(screen) ? 6 : 10)

  const card = useRef<HTMLDivElement>(null)
  // The observer reports once as soon as it begins to observe, which sets the first top. A card
  // that moves without changing its size would go unreported, so the effect runs anew when the
  // bottom or the screen changes.
  useLayoutEffect(() => {
    const element = card.current!
    const sizes = new ResizeObserver(() => dailyHeadTopStore.setState({ top: element.getBoundingClientRect().top }))
    sizes.observe(element)
    return () => {
      sizes.disconnect()
      // Null hands the snack bar back to its usual floor once the card is gone.
      dailyHeadTopStore.setState({ top: null })
    }
  }, [bottom, stable])

  const restore = async () => {
    hapticFeedback.tap()
    // The module is fetched on the press, so the card can show without it.
    const { restoreDayWithJournal } = await import('../../../paper/tools/page-work.ts')
    restoreDayWithJournal(day)
  }
  return (
    <div
      ref={card}
      className="touch-glass ph-skipped"
      style={{ left: insets.left + 12, right: insets.right + 12, bottom }}
    >
      <Icon name="calendar" font={15} weight="semibold" />
      <span>{translate('생략한 날이에요. 적은 것이 있어 보여 드려요.')}</span>
      <button type="button" className="qm-ui" onClick={() => void restore()}>
        {translate('이 날 되살리기')}
      </button>
    </div>
  )
}
