/*
 * Holds the desk's light sets, the shadow bounds, the tint curves and the preview's poses to
 * worked numbers. The shadow bounds are computed when baked-sets.ts loads, from the baked
 * directions and the model facts, so a change to either can move the numbers expected here.
 */
import { expect, test } from 'vitest'
import { BAKED_LIGHT_SETS, gammaCurves } from './baked-sets.ts'
import { bakedDefaultLightSet, lightSetAtEvening, lightSetFor, mixLightSets } from './light-sets.ts'
import { dragPose, easePose, PREVIEW_POSES } from './poses.ts'

/**
 * Two digits allow a difference below 0.005, enough for directions that are stored rounded.
 */
const near = (values: readonly number[]) => values.map((value) => expect.closeTo(value, 2))

test('the plain desk by day has the light that the models were baked in', () => {
  const { key, keyE, ambE, shadow } = bakedDefaultLightSet()
  expect(lightSetFor('default', 'day')).toMatchObject({
    key: near(key),
    keyE,
    ambE,
    shadow: { offset: near(shadow.offset), opacity: expect.closeTo(0.28), softCm: expect.closeTo(2.2) },
  })
})

test('a weak sky is raised, and the shadow of a low sun is held back', () => {
  // The key light falling on the flat desk is 0.8 * 0.7005, about 0.56. A quarter of that, 0.14,
  // is more than the baked ambient 0.1 and replaces it.
  expect(lightSetFor('beach', 'evening').ambE).toBeCloseTo(0.25 * 0.8 * 0.7005, 3)
  const { offset, opacity, softCm } = lightSetFor('night', 'day').shadow
  expect([Math.hypot(...offset), opacity, softCm]).toEqual(near([3, 0.45, 3.52]))
})

// The weights lie at the edges: 0.009 is still day, 0.01 is already a mix, and 1.4 is past full
// evening. 'constructor' is a name that plain objects inherit, so it must not pass for a desk.
test.each([
  ['default', 0.009, 'default:day'],
  ['default', 0.01, 'default:mix:0.02'],
  ['cafe', 0.995, 'cafe:evening'],
  ['sakura', 0, 'sakura:day'],
  ['pool', 1.4, 'default:evening'],
  ['constructor', 0, 'default:day'],
])('the desk %s at an evening of %f has the light %s', (theme, weight, id) => {
  expect(lightSetAtEvening(theme, weight).id).toBe(id)
})

test('half way between lights from opposite sides there still is a direction', () => {
  // The baked directions have x -0.7647 and 0.8547, which nearly cancel. Their plain average is
  // only about 0.55 long, so the mix has to be brought back to length 1.
  const { key } = mixLightSets(lightSetFor('school', 'day'), lightSetFor('school', 'evening'), 0.5)
  expect(Math.hypot(...key)).toBeCloseTo(1)
})

test('a shadow picture reaches further away from a low light', () => {
  expect(BAKED_LIGHT_SETS.daily!['default-day']!.shadowRectCm).toEqual(near([-10.954, -15.401, 11.605, 13.8]))
  // This light stands at z 0.1045, to the right and far side, so the left and near edges move far
  // out while the far edge stays at 13.8.
  expect(BAKED_LIGHT_SETS.daily!['night-day']!.shadowRectCm).toEqual(near([-18.594, -30.184, 10.004, 13.8]))
})

test('taking a tint out makes its own colour white, leaves white light alone and survives black', () => {
  const [tinted, white, black] = gammaCurves([0.8, 1, 0])
  // 204 / 255 is the tint 0.8 itself and becomes 255; 102 is half of it and becomes 127.5, rounded
  // to 128. For the black tint the divisor stops at 0.001, so 0 stays 0 and 20 is capped at white.
  expect([tinted![204], tinted![102], white![102], black![0], black![20]]).toEqual([255, 128, 102, 0, 255])
})

test('the preview turns round, never over, and comes to rest', () => {
  // Yaw passes 180 and goes on from -180, while pitch stops at 40 above and -10 below.
  expect(dragPose({ yaw: 170, pitch: 0 }, 30, 900)).toEqual({ yaw: -172, pitch: 40 })
  expect(dragPose({ yaw: -170, pitch: 0 }, -30, -900)).toEqual({ yaw: 172, pitch: -10 })
  expect(easePose({ yaw: 0.1, pitch: 10 }, PREVIEW_POSES.front).done).toBe(false)
  // Once both angles are close, the pose becomes exactly the target, so the easing ends.
  expect(easePose({ yaw: 0.1, pitch: 4.1 }, PREVIEW_POSES.front)).toEqual({ pose: PREVIEW_POSES.front, done: true })
})
