// The line in a cell of the month in which a task is added to its day.

import { useEffect, useRef, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { cutInserted } from '../../core/base/text.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { MONTH_CELL_LAYOUT } from '../../core/monthly/layout.ts'
import { monthText } from '../../core/monthly/texts.ts'
import { hexWithAlpha } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { addTaskEditKey } from '../../store/edit-keys.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { isEnterKey, isEscapeKey } from '../../ui/input/composition.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { showInfo } from '../../ui/overlays/toast.ts'
import { endEditIf } from '../../ui/state/editing.ts'
import { useFieldFocus } from '../fields/field-focus.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'

const MAX_CHARACTERS = 300

export function AddTaskField({ day, box, accent }: { day: DayKey; box: Rect; accent: string }) {
  const planner = usePlanner()
  const hand = useHand()
  const [book] = useState(() => planner.getState().dataOf)
  const field = useRef<HTMLInputElement>(null)
  const [text, setText] = useState('')
  /** Emptied once it is added or given up: Enter, the blur after it and the end of the field all pass here. */
  const waiting = useRef('')
  const key = addTaskEditKey(day)
  const leave = useFieldFocus(field, key)

  const add = (): boolean => {
    if (!waiting.current.trim()) return true
    const typed = waiting.current
    waiting.current = ''
    if (planner.getState().dataOf === book && planner.addTaskToDay(day, typed)) return true
    waiting.current = typed
    showInfo(monthText('notSaved'))
    return false
  }
  const finish = () => {
    if (add()) endEditIf(key)
  }
  const latest = useLatest({ add, finish })
  useEffect(() => {
    const last = latest
    const release = planner.holdDraft(() => last.current.finish())
    return () => {
      release()
      last.current.add()
    }
  }, [planner, latest])

  return (
    <input
      ref={field}
      className="mp-add"
      value={text}
      spellCheck={false}
      aria-label={monthText('addTask')}
      placeholder={monthText('addTask')}
      style={{
        ...rectStyle(box),
        fontFamily: hand.stack,
        fontSize: handFontSize(MONTH_CELL_LAYOUT.tasks.size, hand),
        borderColor: hexWithAlpha(accent, 0.6),
      }}
      onChange={({ target }) =>
        setText((waiting.current = cutInserted(target.value, target.selectionEnd ?? 0, MAX_CHARACTERS).text))
      }
      onPointerDown={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        event.stopPropagation()
        if (isEscapeKey(event)) waiting.current = ''
        if (isEscapeKey(event) || isEnterKey(event)) finish()
      }}
      // Another program in front is no end: the person comes back to the same word.
      onBlur={() => (waiting.current.trim() && document.hasFocus() ? finish() : leave())}
    />
  )
}
