// A wooden deck in a clearing, with a bell tent and a fire before the firs.
import { blade, chance, dab, gradient, line, placed, recede, ridge, shape, spark, times, TURN } from '../brushes.mjs'
import {
  grassLayer,
  LANTERN,
  lanternLayer,
  LAWN,
  lightsLayer,
  OUTDOORS,
  panoramaLayer,
  shadeLayer,
} from '../outdoors.mjs'
import { crown, fir, frond, LEAF_GREENS, tuft } from '../plants.mjs'

/**
 * Dark to light, as in `LEAF_GREENS`; the first also fills the core of each fir.
 */
const NEEDLES = ['#1C342C', '#254433', '#31563B', '#436B43', '#5E844C', '#86A15C']
const MOSS = ['#4C5A33', '#5A693A', '#687741', '#778549', '#889354', '#9CA263']
/**
 * x, foot and height in degrees of the panorama. `clearing` and `lights` both place by it, so that
 * the glow falls exactly on the painted tent.
 */
const TENT = [2.2, 4.3, 8.8]
/**
 * The shader has a `FIRE` of its own, in ground coordinates, for the light on the grass. If the
 * fire moves, both must, while the glow on the panorama takes its longitude from this one.
 */
const FIRE = [-5.6, 5.5, 2.4]
/**
 * `tent` paints this outline by day and evening and `lights` fills it again with glow, so the two
 * cannot drift apart. `DOOR` is shared likewise.
 */
const CANVAS = 'M0-1Q-.3-.52-.74-.25L-.73-.02Q0 .06.73-.02L.74-.25Q.3-.52 0-1'
const DOOR = 'M-.1-.6Q-.17-.25-.34.012L.1.02Q-.04-.25-.1-.6'

function tent(surface) {
  dab(surface, '#1E2A1C70', 0.14, 0.02, 0.92, 0.07)
  shape(surface, gradient(surface, [-0.74, 0, 0.74, 0], ['#F3E6CB', '#FBF1DA', '#E2D2B4', '#ADA699']), CANVAS)
  shape(surface, '#5A4C3C38', 'M-.74-.25Q0-.14.74-.25L.73-.02Q0 .06-.73-.02')
  for (const x of [-0.74, -0.58, -0.36, 0.2, 0.44, 0.62, 0.74]) {
    // The height of the eave under each seam: -0.195 in the middle and -0.25 at x = 0.74, where
    // the corner of `CANVAS` is.
    const eave = -0.195 - 0.1 * x * x
    line(surface, '#8A785C58', 0.006, `M0-1Q${x * 0.4}-.52 ${x} ${eave}V0`)
    line(surface, '#E8DCC0C0', 0.005, `M${x} ${eave}L${x * 1.36} .07`)
  }
  // The dark opening goes first, and the two flaps after it cover its edges.
  shape(surface, gradient(surface, [0, -0.6, 0, 0], ['#33281F', '#7A5C3C']), DOOR)
  shape(surface, '#FFF7E4', 'M-.1-.62Q-.16-.3-.31-.14L-.34.012L-.39.01Q-.3-.3-.1-.62')
  shape(surface, '#EFE0C2', 'M-.1-.62Q-.04-.3.08-.14L.1.02L.16.02Q.08-.3-.1-.62')
  line(surface, '#6A5238', 0.014, 'M0-.99V-1.05')
}

function fireplace(surface, between) {
  dab(surface, '#2E2822', 0, 0, 0.7, 0.14)
  for (const x of [-0.45, 0.42, -0.2, 0.22])
    line(surface, x < 0 ? '#7A5A3C' : '#513A28', 0.13, `M${x} 0L${-x * 0.15}-.42`)
  // The angle runs from -0.33 to 3.47 radians, and y points down, so the stones form the near side
  // of the ring and lie over the feet of the logs.
  times(11, (_, along) => {
    const [x, y] = [0.75 * Math.cos(along * 3.8 - 0.33), 0.15 * Math.sin(along * 3.8 - 0.33)]
    dab(
      surface,
      gradient(surface, [x, y - 0.1, x + 0.05, y + 0.1], ['#BDB6A8', '#54524E']),
      x,
      y,
      between(0.12, 0.17),
      0.1,
    )
  })
}

/**
 * Painted from far to near. `recede` is called between the groups with a pale tint, after the
 * trees it is meant for and before the nearer ones, so a new group belongs at its own depth.
 */
function clearing(surface) {
  const between = chance(11)
  ridge(surface, between, ['#7F9DB8', '#BFD0D4'], 0.6, 7.5)
  times(190, () => fir(surface, between, NEEDLES, [between(-70, 70), between(0.6, 1.2), between(2.5, 5)]))
  recede(surface, 1.3, '#B9CFD070')
  // The foot sinks from 1.3 to 2.3 as `near` grows, so that later firs stand in front of earlier
  // ones.
  times(70, (_, near) => fir(surface, between, NEEDLES, [between(-70, 70), 1.3 + near, between(5, 9.5)]))
  times(60, () => crown(surface, between, LEAF_GREENS, [between(-70, 70), between(1.8, 2.3), between(1, 2), 0.7], 0.12))
  recede(surface, 0.8, '#C4D6C840')
  // Chosen by hand to leave a gap from -10.5 to 13, in which the fire at -5.6 and the tent at 2.2
  // stand free.
  for (const x of [-62, -53, -44, -36, -29, -22, -16, -10.5, 13, 19, 26, 32, 40, 49, 58, 66]) {
    const foot = between(2.8, 4.4)
    dab(surface, '#1E2A1C50', x + 1.5, foot + 0.1, 4.5, 0.35)
    fir(surface, between, NEEDLES, [x, foot, between(14, 23)])
  }
  placed(surface, TENT, () => tent(surface))
  placed(surface, FIRE, () => fireplace(surface, between))
  times(420, () => {
    const [x, foot] = [between(-70, 70), between(3, 5.9)]
    // No tufts grow across the fire and the tent, except in front of the tent: x = 5 is skipped
    // with a foot of 4 and kept with 5.2. Both numbers are drawn before the test.
    if (x < -8 || x > 12 || (foot > 4.9 && x > -3)) tuft(surface, between, MOSS, [x, foot, foot * 0.12])
  })
}

function lights(surface) {
  const between = chance(12)
  placed(surface, TENT, () => {
    // The layer is black and adds its colours, so these are amounts of light: the door's comes on
    // top of the canvas's.
    shape(surface, gradient(surface, [0, -1, 0, 0], ['#2A1808', '#7A4A1C', '#96602A', '#5A3412']), CANVAS)
    shape(surface, gradient(surface, [0, -0.6, 0, 0], ['#40280C', '#8A6A3A']), DOOR)
  })
  for (const end of [-11, 14])
    times(13, (_, along) => {
      // Both strings start at -4.6, close to the tent's peak at 4.3 - 8.8 = -4.5, sag to -1.5
      // halfway and end at -2.8.
      const y = -4.6 + 1.8 * along + 2.2 * Math.sin(along * Math.PI)
      spark(surface, '#E0A858', TENT[0] + (end - TENT[0]) * along, y, 0.085)
    })
  placed(surface, FIRE, () => {
    spark(surface, '#E87A28', 0, -0.3, 0.16, 14)
    times(22, () => {
      const x = between(-0.3, 0.3)
      // Flames are highest in the middle: at x = 0.3 only 0.46 of the height is left. The angle
      // below tilts the outer ones inwards, for a pointed fire.
      const height = between(0.5, 1.25) * (1 - 1.8 * Math.abs(x))
      blade(surface, '#C8501490', x, -0.06, -TURN / 4 - x * 0.4, height, 0.14, between(-0.2, 0.2))
    })
    times(14, () => dab(surface, '#E88A38', between(-0.35, 0.45), between(-2.2, -0.9), 0.018))
  })
}

/**
 * The shader reads these by their keys, as in `view(at)`, `litterSoft` or `grassSoft` in `LAWN`,
 * so a key cannot be renamed here alone.
 */
export const textures = {
  lantern: lanternLayer,
  grass: grassLayer(MOSS),
  view: panoramaLayer(clearing),
  lights: lightsLayer(lights),
  shade: shadeLayer((surface) => {
    const between = chance(13)
    times(210, () => {
      const [x, y] = [between(-140, 140), between(-140, 70)]
      const bough = [x, y, between(16, 30), between(-0.2, 1.7)]
      // Boughs that start within 19 of (-8, -8) are left out to keep a sunlit patch there; the
      // three below are then set by hand around it. With a palette of one black, any tone is
      // shadow.
      if (Math.hypot(x + 8, y + 8) > 19) frond(surface, between, ['#000'], bough, 0.1)
    })
    for (const bough of [
      [-24, -26, 25, 0.5],
      [-27, 2, 22, 0.7],
      [22, 22, 20, 3.9],
    ])
      frond(surface, between, ['#000'], bough, 0.1)
  }, 1.1),
  litter: {
    rect: [-60, -60, 60, 40],
    scale: 24,
    paint(surface) {
      const between = chance(14)
      times(190, () =>
        placed(surface, [between(-58, 58), between(-58, 38), between(0.7, 1.1), between(0, TURN)], () => {
          // The needles' shadow: the same pair, wider and a little lower, drawn first.
          line(surface, '#2A1C1050', 0.13, 'M2.6.4Q1.4.1 0 .1Q1.4 0 2.7-.2')
          line(surface, between() < 0.4 ? '#6E7C42' : '#C8A066', 0.075, 'M2.6.3Q1.4 0 0 0Q1.4-.1 2.7-.3')
        }),
      )
    },
  },
}

/**
 * `offDeck` is negative on the deck, which spans x from -118 to 118 and y from -77 to 147. A frame
 * 5 wide runs around it; at the sides x and y are swapped so that the grain follows the board. By
 * day the painted shade gives way to noise between 110 and 150 from the origin, ahead of the end
 * of its texture at 160. Grass darkens to .35 at the deck's edge and is at full light 16 away.
 */
export const glsl = /* glsl */ `${OUTDOORS}${LAWN}${LANTERN}
const vec2 LAMP = vec2(-20., -54.), FIRE = vec2(-33., -270.);

float offDeck(vec2 p) { return toBox(p - vec2(0., 35.), vec2(118., 112.), 1.); }

vec3 ground(vec2 p, float px) {
  float off = offDeck(p);
  if (off < 0.) {
    vec3 wood = planks(p + vec2(0., 4.), px, 9., rgb(0xBFA27C), rgb(0x7A5E42), 3.);
    if (off > -5.) wood = mix(rgb(0x8E7252), rgb(0x5E4630), grain(abs(p.x) > 113. ? p.yx : p, px, 8.)) * (.5 + .5 * ramp(-5., -4.4, off));
    vec2 nail = vec2(mod(p.x + 30., 40.) - 20., mod(p.y + 4., 4.5) - 2.25);
    wood *= 1. - .65 * inside(length(nail) - .2, px) - .15 * spot(nail, vec2(.9, .4));
    return over(wood, litterSoft(p, px), vec3(1.));
  }
  float trodden = ramp(.45, .75, .55 * fbm(p * .03, 4, 6.) + .55 * spot(p - vec2(-12., -210.), vec2(60., 190.)));
  vec3 earth = rgb(0x9A8260) * (.7 + .6 * fbm(p * .4, 3, 7.));
  return mix(lawn(p, 2. * px), earth, trodden) * (.35 + .65 * ramp(0., 16., off));
}

vec3 light(vec2 p) {
  float foot = 1. - .75 * spot(p - LAMP - vec2(1. - evening, 0.) * 3., vec2(7.5, 5.));
  if (evening > .5) {
    float flames = .8 * lampPool(p, vec3(LAMP + vec2(6., 16.), 46.)) + 1.2 * spot(p - LAMP, vec2(24.)) + 2.4 * spot(p - FIRE, vec2(42., 80.))
      + 1.2 * spot(p - vec2(14., -340.), vec2(50., 90.));
    return (.2 * MOONLIGHT + FLAME * flames) * foot;
  }
  float far = ramp(.4, .65, fbm(p * vec2(.012, .016), 3, 5.));
  return (SKYLIGHT + SUNLIGHT * (1. - .85 * mix(shade(p).a, far, ramp(110., 150., length(p))))) * foot;
}

vec3 glow(vec2 p, float px) { return vec3(0.); }
vec4 standing(vec2 p) { return lanternAt(p / 22.4); }

vec3 beyond(vec3 eye, vec3 ray) {
  vec2 at = degreesOf(ray);
  vec3 colour = at.y > .5 ? groundSeen(eye, ray)
    : sky(at, mood(0xEAF0E6, 0x46557E), mood(0xB4D5EC, 0x28365E), mood(0x79B0E2, 0x131C3C), mood(0xFFFDF6, 0x323E64));
  vec3 night = .17 * MOONLIGHT + FLAME * (.5 * spot(at - vec2(${FIRE[0]}, 4.), vec2(6., 5.)) + .2 * spot(at - vec2(3., 0.), vec2(15., 7.)));
  colour = over(colour, view(at), evening > .5 ? night : vec3(1.1));
  float shafts = ramp(.45, .9, noise(vec2((at.x - .7 * at.y) * .3, 0.), 2.)) * spot(at - vec2(-14., -6.), vec2(26., 8.));
  return colour + (1. - evening) * .13 * SUNLIGHT * shafts + 1.6 * lights(at).rgb;
}`
