// The pane about how writing looks on this device: the hand, tasks that are too long, and notes on the timetable.
import { useHandFontId } from '../../../../paper/text/use-hand-font.ts'
import { HandFontChoice } from './hand-font-choice.tsx'
import { LongTaskOption } from './long-task-option.tsx'
import { TimetableTextOption } from './timetable-text-option.tsx'
import './handwriting.css'

export function HandwritingPane() {
  const font = useHandFontId()
  return (
    <>
      <HandFontChoice />
      <LongTaskOption font={font} />
      <TimetableTextOption font={font} />
    </>
  )
}
