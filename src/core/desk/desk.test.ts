/*
 * Checks the desk from the clock to the finished pixels: sun times and evening weight, theme
 * colours, the placing of props, the contrast under the status bar, the quick painting and the
 * tilted scene. The cases use the real themes and scene pictures, so a change to that data can
 * fail them as well as a change to the code. Many expected numbers are therefore tied to one
 * theme, such as the school's props or the night's circles. The tests share no changing state and
 * can run in any order.
 */
import { describe, expect, test } from 'vitest'
import { type Rect, rectBottom, rectRight, rectXYWH } from '../base/rect.ts'
import { PHONE_BAR_PLACEMENTS } from '../touch/bar-placement.ts'
import { phoneDeskLayout } from '../touch/desk-layouts.ts'
import { deskBackdropOps } from './backdrop-ops.ts'
import type { DeskLayout } from './layout.ts'
import { mixColour } from './light/colour.ts'
import { placeDeskProps } from './props.ts'
import { groundBeyond, SCENE_PICTURES, sceneMetaOf } from './scene-pictures.ts'
import { scenePlateSteps, tiltedFiles } from './scene-plate.ts'
import { contrastRatio, statusBandColour } from './status-band.ts'
import { blankPixels, runAtOnce } from './steps.ts'
import { eveningWeight, nextLightChangeMs, sunTimes } from './sun-clock.ts'
import { deskThemeCss } from './theme-css.ts'
import { deskThemeById } from './themes.ts'
import { tiltCamera } from './tilt-camera.ts'

describe('the sun', () => {
  // The last rows cover zones without a usable place: plain UTC, null and `constructor`, a name
  // that every ordinary object inherits, must all give 6:00 and 18:00. Longyearbyen has no sunset
  // in June, yet a sunrise and a sunset are still expected.
  const days: [zone: string | null, month: number, sunrise: string, sunset: string][] = [
    ['Asia/Seoul', 6, '5:11', '19:56'],
    ['Asia/Seoul', 12, '7:43', '17:17'],
    ['Europe/London', 12, '8:00', '16:30'],
    ['Arctic/Longyearbyen', 6, '4:30', '21:00'],
    ['Pacific/Apia', 6, '6:49', '18:08'],
    ['Etc/UTC', 6, '6:00', '18:00'],
    ['constructor', 6, '6:00', '18:00'],
    [null, 6, '6:00', '18:00'],
  ]
  test.each(days)('in %s on the 21st of month %d rises at %s and sets at %s', (zone, month, ...wanted) => {
    const { sunrise, sunset } = sunTimes(2024, month, 21, zone)
    // Turns a clock time into minutes of the day: '5:11' becomes 5 × 60 + 11 = 311.
    const minutes = wanted.map((time) => time.split(':').reduce((sum, part) => sum * 60 + Number(part), 0))
    expect(Math.max(Math.abs(sunrise - minutes[0]!), Math.abs(sunset - minutes[1]!))).toBeLessThan(2)
  })

  test('goes by the clock of noon on the day when the clocks change', () => {
    const [before, after] = [9, 10].map((day) => sunTimes(2024, 3, day, 'America/New_York').sunset)
    // New York's clocks went forward on 10 March 2024, which moves the sunset by 60 minutes, and
    // the lengthening day adds about one more.
    expect(after! - before!).toBeCloseTo(61, 0)
  })

  test('turns the light in an hour, and is asked each minute only then', () => {
    // With sunrise at 360 and sunset at 1080, the half-way points are 375 and 1065. The light thus
    // turns from 345 to 405 and from 1035 to 1095.
    expect([300, 375, 405, 1035, 1065, 1095].map((minute) => eveningWeight(minute, 360, 1080))).toEqual([
      1, 0.5, 0, 0, 0.5, 1,
    ])
    const waitAt = (minute: number) => nextLightChangeMs({ y: 2024, m: 1, d: 1, minute }, null) / 60_000
    // The wait ends where a change begins: from 1025 it is 10 minutes to 1035, and from 340 it is
    // 5 to 345. At 1034.5 it is a whole minute instead of half of one, and far from any change it
    // is 30.
    expect([720, 1025, 1034.5, 1060, 1380, 340].map(waitAt)).toEqual([30, 10, 1, 1, 30, 5])
  })
})

test('every desk but the plain one colours the root and the bars, by day and in the evening', () => {
  const css = deskThemeCss()
  // Counts the closing braces, and so the rules; a new desk theme that adds rules will change this
  // number.
  expect(css.split('}').length - 1).toBe(48)
  expect(css).toContain("[data-desk='school'][data-desk-time='evening']{--qm-desk:#6B543E;--qm-desk-edge:#4D3C2D;")
  expect(css).toContain('--qm-track:rgba(107,95,83,0.13);')
  expect(css).not.toContain('default')
})

describe('props', () => {
  const insets = { top: 47, right: 0, bottom: 34, left: 0 }
  const overlap = (a: Rect, b: Rect) =>
    a.x < rectRight(b) && b.x < rectRight(a) && a.y < rectBottom(b) && b.y < rectBottom(a)
  const { props } = deskThemeById('school')

  test('lie by their anchors, three at most', () => {
    const layout: DeskLayout = { width: 1000, height: 700, insets, paper: [rectXYWH(300, 50, 400, 600)], bars: [] }
    const placed = placeDeskProps(props, layout)
    expect(placed.map(({ prop }) => prop.id)).toEqual(['pencil', 'eraser', 'doodle-tally'])
    expect(placed[0]).toMatchObject({ x: 816, width: 158.7 })
  })

  test.each(PHONE_BAR_PLACEMENTS)(
    'are small on a phone and keep clear of paper, bars and each other (bars: %s)',
    (place) => {
      const layout = phoneDeskLayout({ width: 402, height: 920, insets, place })
      const placed = placeDeskProps(props, layout)
      expect(placed.length).toBeGreaterThan(0)
      for (const prop of placed) {
        expect(Math.max(prop.width, prop.height)).toBeLessThanOrEqual(36)
        // A prop overlaps itself, so a list with just that prop means that it touches nothing
        // else. The comparisons are strict, so shared edges are allowed.
        expect([...layout.paper, ...layout.bars, ...placed].filter((rect) => overlap(rect, prop))).toEqual([prop])
      }
    },
  )
})

test('the band under the status bar is just strong enough for the worst spot', () => {
  const [dark, middle] = [
    [0.1, 0.1, 0.1],
    [0.7, 0.6, 0.5],
  ] as const
  expect(statusBandColour([dark], 'light').alpha).toBe(0)
  const { colour, alpha } = statusBandColour([dark, middle], 'light')
  // The middle tone is the brighter of the two and so the worst for white text. Covered with the
  // band at the returned strength, it must reach a contrast of about 5.2, not more.
  expect(contrastRatio([1, 1, 1], mixColour(middle, colour, alpha))).toBeCloseTo(5.2, 1)
})

test('the quick painting leaves out what does not shine at that time', () => {
  const circles = (w: number) =>
    deskBackdropOps({ theme: 'night', w, view: { width: 400, height: 800 }, hzY: 300, edgeY: 500 }).filter(
      ({ op }) => op === 'circle',
    )
  // By day only the sun is left, half way there are sun, moon and 14 stars, and in the evening the
  // sun is gone, which leaves 15.
  expect([0, 0.5, 1].map((w) => circles(w).length)).toEqual([1, 16, 15])
})

test('a tilted scene shows the near plate under the paper, its lamp upright and the panorama above', () => {
  const pictures = sceneMetaOf('camp')!.day
  const shades = { pano: 10, far: 60, wide: 110, near: 160, lamp: 210 }
  const sources = tiltedFiles(pictures).map((file) => {
    const pixels = blankPixels(2, 2)
    // Each picture gets its own value in the red byte, chosen by the fourth part of its file name,
    // so a pixel of the result tells which plate it came from.
    for (let at = 0; at < 16; at += 4) pixels.data[at] = shades[file.split('_')[3] as keyof typeof shades]
    return [file, pixels] as const
  })
  const stage = { view: { width: 1180, height: 820 }, paper: rectXYWH(345, 220, 490, 380), pageH: 380 }
  const camera = { ...stage, pose: tiltCamera({ ...stage, p: 1 }) }
  const { width, height, data } = runAtOnce(scenePlateSteps([{ pictures, alpha: 1 }], new Map(sources), camera, 0.1))
  const red = data.filter((_, at) => at % 4 === 0)
  expect([red[width / 2], red[(height - 5) * width + width / 2]]).toEqual([shades.pano, shades.near])
  // Lists the shades that appear nowhere in the result; an empty list proves that every plate was
  // drawn somewhere.
  expect(Object.values(shades).filter((shade) => !red.includes(shade))).toEqual([])
})

test.each([...SCENE_PICTURES])(
  'the ground of %s has no gap between the painted desk and the distance',
  (_, { day }) => {
    const edgeCm = -36
    const spans = groundBeyond(day, edgeCm).map(({ plate: { rect }, fadeShare }) => ({
      wholeFrom: rect[1] + fadeShare * (rect[3] - rect[1]),
      to: rect[3],
    }))
    // Follows the plates outwards and moves the end on only if the next one is fully opaque by the
    // point reached so far. A gap leaves the end where it was, short of the desk's edge.
    const reached = spans.reduce((end, { wholeFrom, to }) => (wholeFrom <= end + 1e-9 ? to : end), spans[0]!.to)
    expect(reached).toBeGreaterThanOrEqual(edgeCm)
  },
)
