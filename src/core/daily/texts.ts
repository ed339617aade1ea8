// Texts of the daily page.

import { textTable } from '../texts/textTable.ts'

/** The tags above the date. */
export const headerTagText = textTable({
  weekend: ['주말', 'WEEKEND'],
  offDay: ['쉬는 요일', 'OFF DAY'],
  holiday: ['공휴일', 'HOLIDAY'],
  kept: ['이 날의 다른 장', 'Also on this day'],
  keptHelp: [
    '속지를 바꾸기 전에 적은 장이에요. 지워지지 않아요.',
    'Written before the page type changed. It isn’t deleted.',
  ],
})
