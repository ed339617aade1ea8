// Two begin one text within a second of each other: the second one finds the first one's half sentence there, and writes behind it.
import { afterEach, expect, test } from 'vitest'
import { mergeTexts } from '../core/joint-text/merge-texts.ts'
import type { PlannerData } from '../core/records/types.ts'
import { longTexts } from './long-texts.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { endDevices, groupOf, settleLines, syncAll } from './testing.ts'

afterEach(endDevices)

const ENGLISH = 'We built a snowman.'
/**
 * Each entry is the whole text after a keystroke, not one more letter. A syllable is rewritten
 * while it is composed: '누' becomes '눈'.
 */
const KOREAN = [
  'ㄴ',
  '누',
  '눈',
  '눈ㅅ',
  '눈사',
  '눈삼',
  '눈사ㅁ',
  '눈사람',
  '눈사람 ',
  '눈사람 만',
  '눈사람 만들',
  '눈사람 만들다',
]

// A form keeps the words that are written in it to itself.
const onPages = [...longTexts, ...oneLineTexts].filter(({ editKey, isBeside }) => editKey !== null && !isBeside)
for (const { what, editKey, read, write } of onPages)
  test.each([2, 5, 7])(`neither sentence is cut by the other in a ${what}, begun behind letter %i`, async (seen) => {
    const { devices } = await groupOf(2)
    const [one, other] = devices
    const typed = new Map([one, other].map((device) => [device, '']))
    const type = (device: typeof one, text: string) => {
      // Carries the step from this device's last typed text to the new one over to what the data
      // reads now, so that letters which came from the other device in between are kept.
      device.edit((data) => write(data, mergeTexts(read(data as PlannerData), typed.get(device)!, text)))
      typed.set(device, text)
    }
    const gap = longTexts.some((text) => text.what === what) ? '\n' : ' '
    for (const device of devices) device.focus(editKey)
    for (let at = 1; at <= seen; at++) {
      type(one, ENGLISH.slice(0, at))
      await settleLines()
    }
    typed.set(other, read(other.data))
    const start = read(other.data) + gap
    for (let at = seen + 1; at <= ENGLISH.length; at++) {
      // After seven letters, twelve of the nineteen are left, just enough for all twelve entries.
      // After two or five the Korean ends sooner and only the English goes on.
      if (KOREAN[at - seen - 1]) type(other, start + KOREAN[at - seen - 1])
      type(one, ENGLISH.slice(0, at))
      await settleLines(at % 3 ? 30 : 2)
    }
    for (const device of devices) device.focus(null)
    await syncAll(devices)
    // The gap is a line break in long texts and a space in others, so both are compared as one
    // space. The English must be whole, though the Korean was begun behind 'We'.
    const texts = devices.map(({ data }) => read(data).replace(/\s+/g, ' '))
    expect(texts).toEqual(Array(2).fill(`${ENGLISH} ${KOREAN.at(-1)}`))
  })
