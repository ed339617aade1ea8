// The three ruled lines under the tasks of a time log.

import { memo } from 'react'
import { TIME_LOG_LAYOUT } from '../../../core/daily/layout.ts'
import { padTextLineCount } from '../../../core/lettering/ruled-text.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { timeLogText } from '../../../core/time-log/texts.ts'
import { TIME_LOG_LIMITS, timeLogMemo } from '../../../core/time-log/time-log.ts'
import { timeLogMemoEditKey } from '../../../store/edit-keys.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { RuledTextField } from '../../fields/ruled-field.tsx'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { useHand } from '../../text/use-hand-font.ts'

const { region } = TIME_LOG_LAYOUT.memo

/**
 * The planner holds the text, and each change goes straight back to it. Whether a text fits is
 * judged by the lines it fills at the region's font size and width in the page's handwriting, so
 * the same words may fit in one hand and not in another. The limit on characters holds besides.
 */
export const TimeLogMemo = memo(function TimeLogMemo({ day, interactive }: { day: DayKey; interactive: boolean }) {
  const hand = useHand()
  // Lines are counted from measured widths, so the field is drawn again once a face has loaded.
  useFontsVersion()
  const planner = usePlanner()
  const text = usePlannerStore((state) => timeLogMemo(state.data, day))
  return (
    <div data-tlog-memo="">
      <RuledTextField
        fieldKey={timeLogMemoEditKey(day)}
        value={text}
        label={timeLogText('memoLabel')}
        slots={region}
        max={TIME_LOG_LIMITS.memoChars}
        interactive={interactive}
        fits={(next) => padTextLineCount(next, region.fs, region.width, hand.id) <= TIME_LOG_LIMITS.memoLines}
        onChange={(next) => planner.setTlogMemo(day, next)}
      />
    </div>
  )
})
