/*
 * Checks the motion tables through the poses and styles they yield, with no browser or clock.
 * Effects are sampled at chosen times, and the results are turned into CSS text or key frames for
 * sample items. The expected figures fix the tuned durations, scales and angles, so retuning a
 * motion means changing them here too.
 */
import { expect, test } from 'vitest'
import { decoFxFrame, fxKeyframes, fxPoseStyle, padFxFrame } from './motion-style.ts'
import { type FxMove, liftedPose, PadFx, REST_POSE, samplePose, smoothLean } from './motion.ts'

const lengths: [FxMove, pad: number, sticker: number][] = [
  ['peel', 260, 200],
  ['peelDrawer', 270, 200],
  ['stick', 220, 240],
  ['appear', 220, 240],
  ['back', 402, 442],
  ['fly', 379, 419],
]

for (const [move, ...ms] of lengths)
  test(`"${move}" takes its time and ends in the pose that the item then keeps`, () => {
    for (const [at, kind] of (['pad', 'deco'] as const).entries()) {
      const effect = PadFx(kind, move)
      expect(effect.ms).toBe(ms[at])
      // A peel has no lean track, so it ends with lean 0 where liftedPose gives 1.
      const held = { ...liftedPose(kind, false), lean: 0 }
      expect(samplePose(effect, effect.ms)).toEqual(move.startsWith('peel') ? held : REST_POSE)
    }
  })

const pad = padFxFrame({ s: 200, h: 200, tilt: -1, shaped: false, from: { x: 30, y: -10 }, lean: 2 })

test('a dropped pad starts where it was let go, and is pressed further to the side that it hangs to', () => {
  const stick = PadFx('pad', 'stick')
  expect(fxPoseStyle(samplePose(stick, 0), pad).transform).toBe(
    'translate(30px, -10px) rotate(1deg) translate(0px, 100px) scale(1.05) translate(0px, -100px)',
  )
  // By now the lean has faded to 0 and the press tilt is full: -1 - 0.4 = -1.4.
  expect(fxPoseStyle(samplePose(stick, 90), pad).transform).toContain('rotate(-1.4deg)')
})

test('a sticker taken at its centre tips about the level axis', () => {
  // A grab of no length has no direction, so the axis falls back to level; 800 / 0.5 gives the
  // 1600px.
  const frame = decoFxFrame({ side: 100, grab: { x: 0, y: 0 }, u: 0.5 })
  expect(fxPoseStyle(samplePose(PadFx('deco', 'peel'), 90), frame).transform).toContain(
    'perspective(1600px) rotate3d(1, 0, 0, 10deg)',
  )
})

test('with less motion nothing moves', () => {
  const { main, curl, glue } = fxKeyframes(PadFx('pad', 'back', true), pad)
  expect(Object.keys(main[0]!).sort()).toEqual(['boxShadow', 'offset', 'opacity'])
  expect([main[0]!.opacity, main.at(-1)!.offset, curl, glue]).toEqual([0.35, 1, undefined, undefined])
  expect([smoothLean(0, 9000, 500, true), smoothLean(0, -9000, 500, false)]).toEqual([0, -2.5])
})
