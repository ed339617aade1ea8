/*
 * Traces single rays against single shapes in an otherwise empty room and compares the distance
 * and the face with values worked out by hand. Shadow rays are then checked for their range and
 * for shapes that opt out. At last each registered room is rendered whole, at three points between
 * day and evening, to see that it gets darker and that no pixel is broken. The cases share one
 * grey material and one room, which nothing changes.
 */
import { expect, test } from 'vitest'
import { unit } from '../light/vector.ts'
import { runAtOnce } from '../steps.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { flatMaterial } from './materials.ts'
import { ROOM_PAINTERS, traceRoom } from './painters.ts'
import {
  extentOf,
  FACE,
  makeBox,
  makeCyl,
  makeCylX,
  makeDisc,
  makeGroup,
  type SceneShape,
  shadowless,
} from './shapes.ts'
import { isShadowed, traceScene } from './trace.ts'

const mat = flatMaterial('#808080')
/**
 * Walls stand 500 cm from the origin on each side, so a ray straight ahead that misses its shape
 * must report 500 and face 3.
 */
const room = { ...extentOf([-500, 500], [-500, 500], [0, 500]), mat }
const ahead: Vector3 = [0, -1, 0]
const farWall = { t: 500, face: 3 }

// The ray starts at the origin, which is 72 cm over the floor.
const rays: [name: string, shape: SceneShape, direction: Vector3, hit: { t: number; face: number }][] = [
  ['the front of a box', makeBox([-5, 5], [-30, -20], [0, 100], mat), ahead, { t: 20, face: FACE.front }],
  ['the wall, from within a box', makeBox([-5, 5], [-5, 5], [0, 100], mat), ahead, farWall],
  ['the wall, passing a box', makeBox([1, 5], [-30, -20], [0, 100], mat), ahead, farWall],
  [
    'the side of a post in a group',
    makeGroup([makeCyl([0, -30], 5, [0, 100], mat)]),
    ahead,
    { t: 25, face: FACE.front },
  ],
  ['the cap of a post, from within', makeCyl([0, 0], 5, [0, 100], mat), [0, 0, 1], { t: 28, face: FACE.bottom }],
  ['the top of a low post', makeCyl([0, -40], 5, [0, 42], mat), unit([0, -4, -3]), { t: 50, face: FACE.top }],
  ['a lying roll', makeCylX([-9, 9], -30, 72, 5, mat), ahead, { t: 25, face: FACE.bottom }],
  ['a turned leaf', makeDisc([0, 4], 62, 5, 1, Math.PI / 2, mat), [0, 0, -1], { t: 10, face: FACE.top }],
  ['the floor beside a leaf', makeDisc([0, 4], 62, 5, 1, 0, mat), [0, 0, -1], { t: 72, face: 5 }],
]
// The low post's top lies 30 cm under the origin, and the ray falls 0.6 for each 0.8 ahead, so it
// lands after 50 on the post's axis. The leaf is centred 4 cm off with radii 5 and 1: turned by a
// quarter its long radius covers the origin, unturned it misses and the floor is met at 72.
test.each(rays)('a ray meets %s', (_, shape, direction, { t, face }) =>
  expect(traceScene({ objs: [shape], room }, [0, 0, 0], direction)).toMatchObject({ t: expect.closeTo(t), face }),
)

test('only what stands before the light and is not shadowless throws a shadow', () => {
  const box = makeBox([-5, 5], [-30, -20], [0, 100], mat)
  // The shape is wrapped in a group, so the search must also go down into groups. The box begins
  // 20 cm ahead: a light 100 cm away lies behind it, one 10 cm away in front.
  const blocks = (shape: SceneShape, range: number) => isShadowed([makeGroup([shape])], [0, 0, 0], ahead, range)
  expect([blocks(box, 100), blocks(box, 10), blocks(shadowless(box), 100)]).toEqual([true, false, false])
})

test.each(Object.keys(ROOM_PAINTERS))('the room of %s darkens towards the evening, and no pixel is lost', (theme) => {
  const [day, dusk, evening] = [0, 0.5, 1].map((w) => {
    // At this scale the picture is only 47 by 33 pixels, which keeps tracing all rooms three times
    // affordable.
    const { data } = runAtOnce(traceRoom({ theme, w, view: { width: 1180, height: 820 }, hzY: 410, edgeY: 560 }, 0.04))
    // Bytes come in fours, with blue third. A colour that is not a number turns into 0 when stored
    // as a byte, so a single zero here fails the test.
    const blue = data.filter((_, at) => at % 4 === 2)
    expect(blue).not.toContain(0)
    // Alpha is summed as well, but the renderer does not write it, so it adds the same to each of
    // the three sums.
    return data.reduce((sum, byte) => sum + byte)
  })
  expect([day! > dusk!, dusk! > evening!]).toEqual([true, true])
})
