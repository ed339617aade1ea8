/*
 * Holds the width tables and the font loader against what the browser really draws, so it needs a
 * page with a working canvas and font set. The first step loads the classic face and starts
 * measuring, and the width checks build on that. The tests share one current handwriting and one
 * stored choice. Their order therefore matters: the failed load expects that nothing has been
 * stored yet, and later tests store choices of their own.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { HAND_FONTS, HAND_FONT_IDS } from '../../core/lettering/fonts.ts'
import {
  advanceOf,
  ASCII_ADVANCES,
  CLASSIC_METRICS,
  SPECIAL_WIDTHS,
  WIDE_RANGES,
} from '../../core/lettering/advances.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { canvasWidth, startTextMeasuring } from './canvas-measurers.ts'
import './fonts.css'
import { applyBookHandFont, chooseHandFont, loadHandFontOnce, storedHandFont } from './hand-font-loader.ts'
import { measureText } from './role-text.ts'

beforeAll(async () => {
  // A load without a sample text asks only for the parts of a face that cover a blank; the
  // syllable brings in the Korean part.
  await document.fonts.load("40px 'Poor Story'", '가')
  startTextMeasuring()
})

test('the classic face is as wide as the table that lines are measured with', () => {
  // The place in the ASCII table plus 0x20 is the character's code, so the first entry is the
  // blank. Of each wide range only both ends and the middle are tried.
  const codes = [
    ...ASCII_ADVANCES.map((_, index) => index + 0x20),
    // The face lacks the hyphens behind these.
    ...[...SPECIAL_WIDTHS.keys()].filter((code) => code < 0x2010),
    ...WIDE_RANGES.flatMap(([first, last]) => [first, Math.floor((first + last) / 2), last]),
  ]
  // Drawing at 1024px and dividing by 1024 gives the width as a share of the font size, the unit
  // of the tables.
  const drawn = (char: string) => canvasWidth(`1024px 'Poor Story', 'no such font'`, char)! / 1024
  // Wrong characters are gathered with their table width, so that a failure lists them all instead
  // of stopping at the first.
  const wrong = codes
    .map((code) => [String.fromCodePoint(code), advanceOf(code)] as const)
    .filter(([char, advance]) => Math.abs(drawn(char) - advance) > 0.001)
  expect(wrong).toEqual([])
  expect(drawn('가나다')).toBeCloseTo(3 * CLASSIC_METRICS.wide, 3)
})

test('a face that does not load leaves the earlier handwriting and the earlier choice', async () => {
  const { load } = document.fonts
  document.fonts.load = () => Promise.reject(new Error('no file'))
  try {
    expect(await chooseHandFont('pen')).toBe(false)
  } finally {
    document.fonts.load = load
  }
  expect([currentHandFontId(), storedHandFont()]).toEqual(['classic', null])
})

test('a face that comes after the limit is still drawn', async () => {
  const load = document.fonts.load.bind(document.fonts)
  let letThrough = () => {}
  const gate = new Promise<void>((open) => (letThrough = open))
  const slow = vi.spyOn(document.fonts, 'load').mockImplementation((...asked) => gate.then(() => load(...asked)))
  // Only the timeouts are faked: the limit passes at once, while promises still settle by
  // themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  try {
    const outcome = applyBookHandFont('clean')
    await vi.runAllTimersAsync()
    expect([await outcome, currentHandFontId()]).toEqual(['failed', 'classic'])
  } finally {
    // The poll below waits on real timers, so they must be back before it.
    vi.useRealTimers()
    slow.mockRestore()
  }
  letThrough()
  await expect.poll(currentHandFontId).toBe('clean')
  // Takes the planner's wish away again, so that the tests after this one start from the window's
  // own handwriting.
  await applyBookHandFont(null)
})

test('every handwriting loads and can write Hangul', async () => {
  for (const id of HAND_FONT_IDS) expect(await loadHandFontOnce(id), HAND_FONTS[id].fontName).toBe(true)
  const width = (text: string) => TextFit.width(text, 100, 'pen')
  // A nominal 100 in this hand is compared with 95px on the canvas, and the two may differ by less
  // than 0.05.
  expect(width('가나')).toBeCloseTo(canvasWidth(`95px ${HAND_FONTS.pen.stack}`, '가나')!, 1)
})

test('the tabs in a row of a spreadsheet are drawn as wide as they are measured', async () => {
  const row = '1\t김민준\t3반\t수학\t92'
  const drawn = document.body.appendChild(document.createElement('span'))
  drawn.textContent = row
  for (const id of HAND_FONT_IDS) {
    await loadHandFontOnce(id)
    const { stack, scale } = HAND_FONTS[id]
    // Without white-space:pre the browser would fold each tab into a blank, and the widths could
    // not be compared.
    drawn.style.cssText = `position:absolute;white-space:pre;font:${100 * scale}px ${stack}`
    const share = drawn.getBoundingClientRect().width / TextFit.width(row, 100, id)
    expect(Math.abs(share - 1), `${id}: ${share}`).toBeLessThan(0.01)
  }
  drawn.remove()
})

test('a planner keeps its own handwriting when another is chosen for the device', async () => {
  await applyBookHandFont('cute')
  expect(currentHandFontId()).toBe('cute')
  // True means that the choice was loaded and stored, though the planner's own handwriting goes on
  // being drawn.
  expect(await chooseHandFont('bold')).toBe(true)
  expect([currentHandFontId(), storedHandFont()]).toEqual(['cute', 'bold'])
  await applyBookHandFont(null)
  expect(currentHandFontId()).toBe('bold')
})

test('of two quick choices only the last is drawn', async () => {
  // Neither call is awaited before the other starts, so both are under way together.
  const first = chooseHandFont('round')
  const second = chooseHandFont('classic')
  expect(await Promise.all([first, second])).toEqual([true, true])
  expect([currentHandFontId(), storedHandFont()]).toEqual(['classic', 'classic'])
})

test('labels measure by their tables, other letters on the canvas', () => {
  expect(measureText('10', 'stamp', 100, 900, 2)).toBeCloseTo(135.1)
  expect(measureText('A—', 'print', 10)).toBeCloseTo(13)
  expect(measureText('가', 'ui', 20)).toBeGreaterThan(10)
  // The thumb is one character but two UTF-16 units. A spacing of 5 must add 5, where counting
  // units would add 10.
  expect(measureText('👍', 'ui', 20, 400, 5) - measureText('👍', 'ui', 20)).toBeCloseTo(5)
})
