/*
 * Runs the desk's light from the themes' rigs to the bytes of the paper's map and the shadows'
 * CSS, and checks what would be seen there. Light is sampled for day and evening, toned together
 * by `w`, where 0 is day and 1 evening, and then turned into the map. Many checks are limits or
 * signs, so a rig can be retuned as long as the page stays readable and shadows fall the right
 * way.
 */
import { expect, test } from 'vitest'
import { rectXYWH } from '../../base/rect.ts'
import { sceneMetaOf } from '../scene-pictures.ts'
import { runAtOnce } from '../steps.ts'
import { DESK_TIMES } from '../themes.ts'
import { luminance, luminanceOf, whiteBalanced } from './colour.ts'
import { encodeHardLight } from './desk-map.ts'
import { goboVisibility } from './gobos.ts'
import { cellX, cellY, irradianceGrid, type LightGrid, rigSampler } from './irradiance.ts'
import { irradianceAt, lightRigFor } from './model.ts'
import { monotoneCurve } from './monotone-curve.ts'
import { paperMap } from './paper-map.ts'
import { ALL_THEME_LIGHTS, GOBOS, THEME_LIGHTS, themeRigFor } from './rigs.ts'
import { readSceneMeta } from './scene-fields.ts'
import { litVariablesOf } from './shadow-css.ts'
import { objectShadow } from './shadows.ts'
import { tonedLight } from './toned-light.ts'

const themes = Object.keys(ALL_THEME_LIGHTS)
/**
 * Covers 40 cm each way round the origin, enough for the page and a margin on all sides. With
 * 6,400 cells it is far quicker to fill than `LIGHT_GRID`.
 */
const grid: LightGrid = { x0: -20, y0: -20, step: 0.5, width: 80, height: 80 }
const page = { width: 13.4, height: 21 }

/**
 * Works through all the steps at once, day before evening. The map has four bytes a cell and the
 * fourth is left out; a level of 1 means 255 in the other three.
 */
function paperLevels(theme: string, w: number) {
  const [day, evening] = DESK_TIMES.map((time) => runAtOnce(irradianceGrid(rigSampler(theme, time), grid)))
  const { data } = runAtOnce(paperMap(runAtOnce(tonedLight(grid, day!, evening!, w)), theme, w, page))
  return Array.from({ length: grid.width * grid.height }, (_, cell) => ({
    x: cellX(grid, cell % grid.width),
    y: cellY(grid, Math.floor(cell / grid.width)),
    level: luminanceOf(data[4 * cell]!, data[4 * cell + 1]!, data[4 * cell + 2]!) / 255,
  }))
}

test('a lamp is warm to an eye that is used to daylight, and every rig gives the book its exposure', () => {
  expect(whiteBalanced(2900, 4200)).toEqual([1.4, 0.94, 0.44].map((value) => expect.closeTo(value, 1)))
  for (const theme of themes) {
    const levels = DESK_TIMES.map((time) => lightRigFor(theme, time)).map(
      (light) => luminance(irradianceAt(light, [0, 0, 0])) * light.expo,
    )
    // These are the exposures in `DESK_SCENE_CONSTANTS`, day first. The gobos are left out above
    // because `lightRigFor` sets `expo` without them.
    expect(levels).toEqual([expect.closeTo(1.12), expect.closeTo(1.22)])
  }
})

test.each(['school', 'white', 'beach'] as const)('the sun of %s throws a pattern', (theme) => {
  // Each point moves 4 cm across and 0.2 cm down, so the 400 points sweep the desk in slanting
  // lines. Even shade or even sun would fail one of the two limits.
  const seen = Array.from(
    { length: 400 },
    (_, at) => goboVisibility(THEME_LIGHTS[theme].day, [(at % 20) * 4 - 40, at / 5 - 40, 0]).v,
  )
  expect(Math.min(...seen)).toBeLessThan(0.3)
  expect(Math.max(...seen)).toBeGreaterThan(0.8)
})

test('no sun comes in by a window in the wrong wall', () => {
  // A wall that the sun cannot enter by gives exactly 0, which no other factor can raise.
  expect(goboVisibility({ ...THEME_LIGHTS.cafe.day, gobos: [GOBOS.school] }, [0, 0, 0]).v).toBe(0)
})

test.each(themes)('on %s the paper stays bright enough to write on, at any hour', (theme) => {
  for (const w of [0, 0.5, 1]) {
    // Keeps an ellipse of 0.8 of the page's half width and half height, about 5.4 by 8.4 cm. The
    // corners may be darker.
    const written = paperLevels(theme, w).filter(
      ({ x, y }) => Math.hypot((2 * x) / page.width, (2 * y) / page.height) < 0.8,
    )
    expect(Math.min(...written.map(({ level }) => level))).toBeGreaterThan(
      theme === 'beach' || theme === 'sakura' ? 0.78 : 0.9,
    )
  }
})

test("in a scene the paper's light runs out beside the book without an edge", () => {
  // Row 60 has its middle at -20 + 60.5 × 0.5 = 10.25, just inside the page's half height of 10.5.
  // Another `step` or `y0` could leave this filter empty.
  const row = paperLevels('sakura', 1).filter(({ y }) => y === 10.25)
  const steps = row.slice(1).map(({ level }, at) => Math.abs(level - row[at]!.level))
  expect([row[0]!.level, row.at(-1)!.level]).toEqual([expect.closeTo(1), expect.closeTo(1)])
  expect(Math.min(...row.map(({ level }) => level))).toBeLessThan(0.88)
  expect(Math.max(...steps)).toBeLessThan(0.05)
})

test('the shadow of the page falls away from the light, and at dusk both shadows show', () => {
  const at = (w: number) => litVariablesOf('school', w, { book: rectXYWH(0, 0, 350, 548), pageH: 548 })
  // The sun stands on the left, the lamp on the right.
  expect([0, 1].map((w) => Math.sign(Number(at(w)['--qm-kx'])))).toEqual([1, -1])
  // Counts the colours in the shadow list: four for one light, and both sets of four at dusk.
  expect([0, 0.5, 1].map((w) => at(w)['--qm-lit-page']!.split('rgba').length - 1)).toEqual([4, 8, 4])
})

test('curves and bytes of light', () => {
  // 0.5 / 2 × 255 rounds to 64. Doubling a base of 0.5 would need the full range, but the cap of
  // 0.9 gives 0.95 × 255, so 242.
  expect([encodeHardLight(0.5, 0.3), encodeHardLight(2, 0.5)]).toEqual([64, 242])
  const curve = monotoneCurve([
    [0.5, 0.1],
    [0.2, 0.08],
  ])
  // The points are given out of order on purpose here: the curve must still start at 0, meet both
  // and stay level after the last.
  expect([0, 0.2, 0.5, 9].map(curve)).toEqual([0, 0.08, 0.1, 0.1])
  expect(monotoneCurve([[0, 0]])(0.3)).toBe(0.3)
})

test.each([null, {}, { tmax: { day: 1, evening: 1 }, near: {}, far: {} }])(
  "a scene's facts of %j are refused",
  (meta) => expect(() => readSceneMeta(meta)).toThrow('damaged'),
)

test.each(['beach', 'camp'])('on %s the evening shadow of the paper falls away from the standing lantern', (theme) => {
  // The lantern's place is measured from the origin, where the shadow is asked for, so both signs
  // must be opposite.
  const [x, y] = sceneMetaOf(theme)!.evening.standing[0]!.at
  const { dx, dy } = objectShadow(themeRigFor(theme, 'evening'), [0, 0, 1], 1).key
  expect([Math.sign(dx), Math.sign(dy)]).toEqual([-Math.sign(x), -Math.sign(y)])
})
