// What the program says about the times of tasks.

import { clockText } from '../reminders/texts.ts'
import { textTable } from '../texts/text-table.ts'
import type { TimeLogEntry } from './time-log.ts'

/**
 * Both columns stay in the table and the language is looked up at each call, so a text may be
 * asked for before the language is set. No options are given: a value missing from an `in` call
 * leaves its name in braces on show, and no particles are fitted to values. A direct call takes
 * its required names from the Korean column, so both columns need the same names. An id without a
 * row throws when its column is read; ask `has` first for an id put together at run time.
 */
export const timeLogText = textTable({
  memoLabel: ['MEMO', 'MEMO'],
  timeHint: ['시간', 'Time'],
  timeStart: ['시작', 'Start'],
  timeEnd: ['끝', 'End'],
  timeClear: ['시간 지우기', 'Clear Time'],
  timeNow: ['지금부터', 'From Now'],
  done: ['완료', 'Done'],
  hours: ['시간', 'hours'],
  minutes: ['분', 'minutes'],
  'quick.30': ['+30분', '+30 min'],
  'quick.60': ['+1시간', '+1 hr'],
  'quick.120': ['+2시간', '+2 hr'],
  timeTyped: ['9-10:30 · 0930-1100 처럼 적어도 돼요', 'You can also type 9-10:30 or 0930-1100'],
  'error.end': ['끝 시간도 적어 주세요 (예: 9-10:30)', 'Add an end time too (e.g. 9-10:30)'],
  'error.format': [
    '시간을 읽지 못했어요 (예: 9:00-10:30 · 0930-1100)',
    'Couldn’t read that time (e.g. 9:00-10:30 or 0930-1100)',
  ],
  'error.range': ['0:00 부터 24:00 사이로 적어 주세요', 'Use times from 0:00 to 24:00'],
  'error.zero': ['시작과 끝이 같아요', 'Start and end are the same'],
  repaint: ['이 시간대로 다시 칠하기', 'Repaint from This Time'],
  stripTools: ['TIME OF DAY 는 형광펜 · 지우개로 칠해요', 'Paint the Time of Day with a highlighter or the eraser'],
  'a11y.time': ['{task}, {range}', '{task}, {range}'],
  'a11y.noTime': ['{task}, 시간 없음', '{task}, no time'],
  'a11y.strip': ['TIME OF DAY, {start} 부터', 'Time of Day, from {start}'],
})

/** "오전 1:00 – 오전 2:40": whoever typed "1시" sees which half of the day was understood. */
export const timeRangeOfDayText = ({ s, e }: TimeLogEntry): string =>
  [s, e].map((minute) => clockText(Math.floor(minute / 60) % 24, minute % 60)).join(' – ')
