/*
 * A table of typed texts is read into clock times in one go and compared as a whole, so a failure
 * shows all the rows that differ together.
 */
import { expect, test } from 'vitest'
import { parseClockText } from './typed-time.ts'

/** What people type, and which time it is. */
const times: Record<string, string | null> = {
  '9': '09:00',
  '930': '09:30',
  ' 12:30 ': '12:30',
  '14.30': '14:30',
  '2:30 pm': '14:30',
  '2:30PM': '14:30',
  '3 p.m.': '15:00',
  '12 am': '00:00',
  '12pm': '12:00',
  '오후 3시': '15:00',
  '오후3시 반': '15:30',
  '3시 5분': '03:05',
  '오전 12:10': '00:10',
  '오후　１：４０': '13:40',
  '새벽 1시': '01:00',
  '아침 8시 반': '08:30',
  '낮 12시': '12:00',
  '낮 11시': '11:00',
  '저녁 7시': '19:00',
  '밤 10시': '22:00',
  '밤 12시': '00:00',
  '밤 1:30': '01:30',
  자정: '00:00',
  Noon: '12:00',
  '0:00': '00:00',
  '24:00': null,
  '25': null,
  '7:5': null,
  '13 pm': null,
  '2:30 p': '14:30',
  '2:30 px': null,
  soon: null,
  '': null,
}

// "24:00" passes the first reading as minute 1440 and becomes null only because a clock text must
// stay below that.
test('a time is read as people type it, and never as another one', () => {
  expect(Object.fromEntries(Object.keys(times).map((typed) => [typed, parseClockText(typed)]))).toEqual(times)
})
