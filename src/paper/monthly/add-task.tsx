// The line in a cell of the month in which a task is added to its day.

import { useEffect, useRef, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { cutCharacters } from '../../core/base/text.ts'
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
    const added = planner.getState().dataOf === book && planner.addTaskToDay(day, waiting.current)
    if (added) waiting.current = ''
    else showInfo(monthText('notSaved'))
    return added
  }
  const latestAdd = useLatest(add)
  useEffect(() => {
    const last = latestAdd
    return () => void last.current()
  }, [latestAdd])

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
      onChange={(event) => setText((waiting.current = cutCharacters(event.target.value, MAX_CHARACTERS)))}
      onPointerDown={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        event.stopPropagation()
        if (isEscapeKey(event)) waiting.current = ''
        if ((isEscapeKey(event) || isEnterKey(event)) && add()) endEditIf(key)
      }}
      // Also for another window: the palette is one, and may open another planner next.
      onBlur={() => {
        if (!waiting.current.trim()) leave()
        else if (add()) endEditIf(key)
      }}
    />
  )
}
