// The three ruled lines under the tasks of a time log.

import { memo } from 'react'
import { entryTop, TIME_LOG_LAYOUT } from '../../../core/daily/layout.ts'
import type { HandFont } from '../../../core/lettering/hand-fonts.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { handBaselineNow, handFontSize } from '../../../core/lettering/current-font.ts'
import { TextFit } from '../../../core/lettering/text-fit.ts'
import { timeLogText } from '../../../core/time-log/texts.ts'
import { cutTimeLogMemo, TIME_LOG_LIMITS, timeLogMemo } from '../../../core/time-log/time-log.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { keepFocusPress } from '../../../ui/input/press.ts'
import { beginEdit, useIsEditing } from '../../../ui/state/editing.ts'
import { TaskTextField } from '../../fields/daily-field.tsx'
import { handStyleOf, rectStyle } from '../../frame/page-drawing.tsx'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { useHand } from '../../text/use-hand-font.ts'

const { top, pitch, count, left, width, fs } = TIME_LOG_LAYOUT.memo.region
const linesOf = (text: string, hand: HandFont) => TextFit.wrap(text, fs, width, hand.id)

const breakLine = () => void document.execCommand('insertText', false, '\n')

export const TimeLogMemo = memo(function TimeLogMemo({ day, interactive }: { day: DayKey; interactive: boolean }) {
  const hand = useHand()
  useFontsVersion()
  const planner = usePlanner()
  const text = usePlannerStore((state) => timeLogMemo(state.data, day))
  const fieldKey = `tlm|${day}`
  const editing = useIsEditing(fieldKey) && interactive
  const px = handFontSize(fs, hand)
  const lineTop = entryTop(pitch, fs, hand)
  if (editing)
    return (
      <TaskTextField
        fieldKey={fieldKey}
        value={text}
        label={timeLogText('memoLabel')}
        onChange={(next) => {
          const cut = cutTimeLogMemo(next)
          // What does not fit its three lines is not taken; what stands there already may always become shorter.
          if (linesOf(cut, hand).length <= TIME_LOG_LIMITS.memoLines || cut.length < text.length)
            planner.setTlogMemo(day, cut)
        }}
        x={left}
        baseline={top + lineTop + handBaselineNow(hand) * px}
        width={width}
        size={fs}
        height={count * pitch}
        maxHeight={count * pitch}
        line={pitch}
        keys={{ multiline: true, onSubmit: breakLine }}
      />
    )
  return (
    <div
      data-tlog-memo=""
      aria-label={timeLogText('memoLabel')}
      style={{
        ...rectStyle({ x: left, y: top, width, height: count * pitch }),
        cursor: interactive ? 'text' : undefined,
        pointerEvents: interactive ? undefined : 'none',
      }}
      onMouseDown={interactive ? (event) => keepFocusPress(event, () => beginEdit(fieldKey, 'press')) : undefined}
    >
      {linesOf(text, hand)
        .slice(0, count)
        .map((line, index) => (
          <div
            key={index}
            style={{ position: 'absolute', left: 0, top: index * pitch + lineTop, ...handStyleOf(hand, px) }}
          >
            {line}
          </div>
        ))}
    </div>
  )
})
