// A lawn by a lake, under a cherry tree in blossom.
import {
  box,
  chance,
  dab,
  gradient,
  line,
  placed,
  radial,
  recede,
  ridge,
  shape,
  spark,
  times,
  toneOf,
  TURN,
} from '../brushes.mjs'
import { grassLayer, LAWN, lightsLayer, OUTDOORS, panoramaLayer, shadeLayer } from '../outdoors.mjs'
import { crown, LEAF_GREENS, tree } from '../plants.mjs'

/**
 * Dark to light. toneOf takes a place along this list, so a low `light` gives the shaded pinks and
 * one near 1 the almost white ones.
 */
const BLOSSOM = ['#B98298', '#D49BB0', '#E8B4C4', '#F4C9D5', '#FADDE4', '#FFEFF1']
/**
 * A petal of length 1 from its base at the origin to a notched tip, so the size given to `placed`
 * is the petal's length.
 */
const PETAL = 'M0 0C.25-.42.8-.48 1-.13L.87 0L1 .13C.8.48.25.42 0 0'
/**
 * The x, the y and the size. The painted lantern and its glowing silk are placed by it, and the
 * script takes the glow's middle, -2.4 + 4.6 / 2 = -0.1, and the reflection's x from it.
 */
const LANTERN = [-5.5, -2.4, 4.6]

function flower(surface, between, x, y, size, light) {
  placed(surface, [x, y, size, between(0, TURN)], () => {
    // Squashing before the turns below flattens the flower as a whole, as if it were seen at a
    // slant. Set inside the loop, it would narrow the petals one after another.
    surface.scale(1, between(0.6, 1))
    times(5, () => {
      surface.rotate(TURN / 5)
      shape(surface, toneOf(BLOSSOM, light + between(-0.1, 0.1)), PETAL)
    })
    dab(surface, '#D8708E', 0, 0, 0.17)
  })
}

/** Draws the wood, and answers the places on it that bear flowers. */
function bough(surface, between, [x, y], angle, length, width) {
  // Gathers this bough's own places and those of its shoots, so the caller can paint all wood
  // first and flowers afterwards. A stretch without a shoot bears a place by chance: with a length
  // of 2 half of them do, and from 4 upwards all do.
  const places = []
  let heading = angle
  let from = [x, y]
  times(8, (step, along) => {
    // The bough wavers, but a third of its drift is taken back at each step: 0.4 off course
    // becomes 0.26 before the new random turn. Without that pull it could curl round on itself.
    heading += between(-0.3, 0.3) + 0.35 * (angle - heading)
    const to = [from[0] + (length / 8) * Math.cos(heading), from[1] + (length / 8) * Math.sin(heading)]
    line(surface, '#4B3836', Math.max(0.05, width * (1 - 0.8 * along)), `M${from}L${to}`)
    // Shoots leave by turns to either side, not from the first stretch. A shoot is at most 0.3 of
    // its parent, and one of 5 or less bears none, which ends the recursion: 44 gives at most
    // 13.2, that gives 3.96, and there it stops.
    if (length > 5 && step > 0) {
      const side = (step % 2 ? 1 : -1) * between(0.4, 0.9)
      places.push(
        ...bough(surface, between, to, heading + side, length * between(0.18, 0.3), width * 0.35 * (1 - 0.6 * along)),
      )
    } else if (between() < length / 4) places.push(to)
    from = to
  })
  return places
}

function branches(surface) {
  const between = chance(23)
  // The limbs enter from the sides and from above. Angles near 3.14 point to the left, so those on
  // the right grow inwards. flatMap finishes the wood of all five before any flower is painted.
  const places = [
    [[-46, -12], 0.04, 44, 1.2],
    [[44, -15], 2.98, 35, 1.1],
    [[-70, -7], 0, 42, 1.5],
    [[70, -8], 3.1, 44, 1.5],
    [[-22, -19], 0.4, 28, 0.8],
  ].flatMap((limb) => bough(surface, between, ...limb))
  // The whole tree is gone over three times, from dark to light, with two flowers at each place in
  // each pass. Finishing place by place would lay the dark flowers of one over the light ones of
  // its neighbour.
  for (const light of [0.35, 0.62, 0.88])
    for (const [x, y] of places)
      times(2, () =>
        flower(surface, between, x + between(-0.7, 0.7), y + between(-0.6, 0.6), between(0.24, 0.38), light),
      )
  times(150, () =>
    placed(surface, [between(-60, 60), between(-6, 10), between(0.15, 0.34), between(0, TURN)], () =>
      shape(surface, BLOSSOM[4], PETAL),
    ),
  )
  // The lantern is painted after the blossom, so it hangs in front. The silk must have the same
  // outline as in `lights`, which is why both go through `silk`.
  placed(surface, LANTERN, () => {
    line(surface, '#3A2C28', 0.014, 'M0-.9V0')
    silk(surface, ['#B8323C', '#E2565A', '#A82C38'], ['#2C4C94', '#4A74C0', '#263F80'])
    line(surface, '#3A2C28', 0.03, 'M-.27.1L0-.02L.27.1ZM-.27.9H.27')
    line(surface, '#C23A42', 0.04, 'M0 .92V1.2')
  })
}

/** The lantern's shade: red above, blue below. */
function silk(surface, red, blue) {
  box(surface, gradient(surface, [-0.27, 0, 0.27, 0], red), -0.27, 0.1, 0.54, 0.3)
  box(surface, gradient(surface, [-0.27, 0, 0.27, 0], blue), -0.27, 0.4, 0.54, 0.5)
  line(surface, '#00000040', 0.012, 'M-.14.1V.9M.14.1V.9')
}

function farShore(surface) {
  const between = chance(21)
  ridge(surface, between, ['#8FA6C4', '#CBD8E0'], 1, 7)
  ridge(surface, between, ['#7C9C94', '#B4C8B4'], 1, 4)
  times(110, () =>
    crown(
      surface,
      between,
      between() < 0.4 ? BLOSSOM : LEAF_GREENS,
      [between(-70, 70), between(-0.9, 0.4), 1.5, 0.9],
      0.14,
    ),
  )
  recede(surface, 1.4, '#D8E2E868')
  // The bank reaches down to 1.4, a little past the 1.3 at which `beyond` turns from this panorama
  // to the ground, so no gap opens along the waterline.
  box(surface, gradient(surface, [0, 0.7, 0, 1.4], ['#A9BC7C', '#8CA468', '#5E6E50']), -70, 0.7, 140, 0.7)
  times(46, (_, along) =>
    tree(surface, between, BLOSSOM, [140 * along - 70 + between(-1, 1), between(0.9, 1.15), between(2.4, 3.9)], 0.09),
  )
  recede(surface, 0.6, '#E8E4EC20')
}

export const textures = {
  grass: grassLayer(['#6C884C', '#7A9655', '#88A35E', '#96AF69', '#A5BA76', '#B6C688']),
  shore: panoramaLayer(farShore),
  boughs: panoramaLayer(branches),
  shoreLights: lightsLayer((surface) => {
    const between = chance(25)
    // The lights stand about 3.6 apart, shifted by up to 0.8, just above the bank's upper edge at
    // 0.7.
    times(40, (_, along) => spark(surface, '#F0B070', 140 * along - 70 + between(-0.8, 0.8), 0.5, 0.08, 9))
  }),
  lights: lightsLayer((surface) =>
    placed(surface, LANTERN, () => {
      // This layer is added to the picture, so dark tones here mean little light. The silk is
      // bright in the middle and dim at the sides, and the flame's soft spot comes over it.
      silk(surface, ['#901C18', '#F0603C', '#901C18'], ['#142868', '#4468C0', '#142868'])
      dab(surface, radial(surface, 0, 0.5, 0.3, ['#C8A060', '#60401880', '#00000000']), 0, 0.5, 0.3)
    }),
  ),
  shade: shadeLayer((surface) => {
    const between = chance(24)
    times(60, () => {
      const [x, y] = [between(-140, 140), between(-50, 70)]
      if (Math.hypot(x, y) > 26) crown(surface, between, ['#000'], [x, y, 15, 10], 1.5)
    })
  }, 4),
  petals: {
    rect: [-70, -70, 70, 40],
    scale: 28,
    // 140 by 110 units at 28 pixels each ask for a canvas of 3920 by 3080, so enlarging the rect
    // or the scale soon costs much memory.
    paint(surface) {
      const between = chance(22)
      times(300, (drift) => {
        // The middles keep 4 away from the rect's edges, of which the scatter of the petals takes
        // up to 3. Squaring the count makes small drifts common and large ones rare: half of them
        // ask for fewer than 4, the largest for up to 9.
        const [x, y] = [between(-66, 66), between(-66, 36)]
        times(between(1, 3) ** 2, () =>
          placed(surface, [x + between(-3, 3), y + between(-3, 3), between(0.75, 1.1), between(0, TURN)], () => {
            dab(surface, '#30402038', 0.55, 0.08, 0.55, 0.42)
            shape(
              surface,
              gradient(surface, [0, 0, 1, 0], [BLOSSOM[2], BLOSSOM[4], toneOf(BLOSSOM, between(0.5, 1))]),
              PETAL,
            )
          }),
        )
        // Every ninth drift, beginning with the first, also gets a whole flower, which makes 34.
        if (drift % 9 === 0) flower(surface, between, x, y, 1.1, 0.8)
      })
    },
  },
}

/**
 * offshore is above zero on the lake: p.y = -40 lies about 7 out, give or take the noise. `ground`
 * and `glow` blend over the same width there, one fading as the other rises. The water reads the
 * far view at 2.6 - at.y, a mirror line at 1.3, which is also where `beyond` changes over, so
 * shore and reflection meet. Change both together. The boughs are not in `farView`, so the water
 * does not mirror them, and the lantern gets a glint of its own. Petals cover both lawn and water,
 * hence their part in both functions.
 */
export const glsl = /* glsl */ `${OUTDOORS}${LAWN}
/** How far out on the lake a point is. Blades of grass fray the bank. */
float offshore(vec2 p) { return -33. - p.y + 7. * (noise(vec2(p.x * .045, 0.), 2.) - .5) + 2.6 * (noise(p * vec2(2.2, .35), 3.) - .5); }

vec3 farView(vec2 at) {
  vec3 air = sky(at, mood(0xF3EEF0, 0x4E5480), mood(0xC4DDF2, 0x2C3662), mood(0x8FBDE8, 0x171E42), mood(0xFFFCFA, 0x3E4672));
  air += evening * moon(at - vec2(.2, -4.6), 1.);
  vec3 night = .2 * MOONLIGHT + .3 * FLAME * spot(vec2(0., at.y - .3), vec2(1.6));
  return over(air, shore(at), evening > .5 ? night : vec3(1.05)) + 1.5 * shoreLights(at).rgb;
}

vec3 ground(vec2 p, float px) {
  float off = offshore(p);
  return over(lawn(p, px) * inside(off, .2 + px) * (.6 + .4 * ramp(0., -5., off)), petalsSoft(p, px), vec3(.92));
}

vec3 light(vec2 p) {
  vec3 rig = rigLight(p);
  return evening > .5 ? mix(rig, vec3(luma(rig)), .55) * (.2 + .7 * spot(p - vec2(-8., -10.), vec2(36.))) + .16 * MOONLIGHT : rig * mix(vec3(1.), vec3(.6, .65, .78), shade(p).a);
}

vec3 glow(vec2 p, float px) {
  float off = offshore(p);
  if (off < -1.) return vec3(0.);
  vec2 at = degreesAt(p), slope = ripples(p, px);
  vec3 mirrored = farView(vec2(at.x, 2.6 - at.y) + slope * vec2(.7, .3 + .17 * at.y));
  vec3 water = mix(mood(0x55878A, 0x131C30), mirrored, .82 - .03 * min(at.y, 18.) + .14 * slope.y) * (.55 + .45 * ramp(0., 9., off));
  water += evening * ramp(.1, .6, slope.y) * (vec3(.2, .2, .18) * spot(at - vec2(.2, 8.), vec2(1.2, 6.)) + .2 * FLAME * spot(at - vec2(${LANTERN[0]}, 13.), vec2(1.8, 4.)));
  return water * (1. - inside(off, .2 + px)) * (1. - petalsSoft(p, px).a);
}

vec3 beyond(vec3 eye, vec3 ray) {
  vec2 at = degreesOf(ray), fromLantern = at - vec2(${LANTERN[0]}, ${LANTERN[1] + LANTERN[2] / 2});
  vec3 colour = at.y > 1.3 ? groundSeen(eye, ray) : farView(at);
  vec3 night = vec3(.09, .09, .17) + .75 * FLAME * spot(fromLantern, vec2(12., 8.));
  colour = over(colour, boughs(at), evening > .5 ? night : vec3(1.05));
  return colour + 1.4 * lights(at).rgb + evening * .2 * FLAME * exp(-length(fromLantern) / 2.2);
}`
