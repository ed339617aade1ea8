// Hints that several demo planners give on their first pages.
import type { SampleText } from '../sample-text.ts'

export const DATE_HINT: SampleText = [
  '맨 위 날짜를 누르면\n날짜 모양을 바꿔요',
  'Tap the date at the top\nto change how it looks',
]

export const HOURS_HINT: SampleText = [
  '형광펜으로 칠한 시간은\n통계에 모여요',
  'The hours you paint\nadd up in the statistics',
]
