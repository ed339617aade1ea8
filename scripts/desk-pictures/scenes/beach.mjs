// Rippled sand with a few shells, by a bay.
import { chance, dab, gradient, line, placed, recede, shape, spark, times, TURN } from '../brushes.mjs'
import { LANTERN, lanternLayer, lightsLayer, OUTDOORS, panoramaLayer } from '../outdoors.mjs'
import { crown, LEAF_GREENS, palm, tuft } from '../plants.mjs'

function scallop(surface, colour) {
  shape(surface, colour, 'M-.3.75L-.34.5H.34L.3.75Z')
  times(11, (rib, across) => {
    const angle = (across - 0.5) * 1.75
    // The ribs fan out by 0.875 radians to each side of the hinge, and the outer ones are shorter:
    // 1.4 in the middle, about 1.25 at the edge.
    const tip = [1.25 * Math.sin(angle), 0.65 - (1.4 - 0.2 * angle * angle) * Math.cos(angle)]
    const fill = gradient(surface, [0, 0.65, ...tip], [colour, '#FFF8EE', colour, rib % 2 ? '#FFFAF2' : '#F2E2D2'])
    // The dark stroke is 0.03 wider than the fill after it, which leaves a thin outline. Both are
    // drawn rib by rib, so that a rib's outline also shows against its neighbour.
    line(surface, '#A8846C', 0.2, `M0 .6L${tip}`)
    line(surface, fill, 0.17, `M0 .6L${tip}`)
  })
}

function whelk(surface, colour) {
  times(7, (_, along) => {
    // The whorls run from a tip of radius 0.06 at y = -1 to one of 0.48 at 0.45. The powers crowd
    // the small ones near the tip.
    const [y, radius] = [-1 + 1.45 * along ** 1.5, 0.06 + 0.42 * along ** 1.4]
    // A darker whorl, 0.03 higher, is left showing as the seam above the light one.
    dab(surface, '#9A7A60', 0, y - 0.03, radius, radius * 0.85, 0.3)
    dab(
      surface,
      gradient(surface, [-radius, y, radius, y], ['#FFF9EE', '#F6E8D4', colour]),
      0,
      y,
      radius,
      radius * 0.85,
      0.3,
    )
  })
  dab(surface, '#C08E78', 0.14, 0.6, 0.15, 0.27, 0.6)
}

function starfish(surface, colour) {
  times(5, () => {
    // The turns add up, so each arm is drawn upwards with the same path, and after five the
    // surface is back at its first angle.
    surface.rotate(TURN / 5)
    shape(
      surface,
      gradient(surface, [-0.3, 0, 0.3, 0], ['#F0B890', colour]),
      'M-.3.05Q-.12-.6-.02-1.08Q.06-1.16.1-1.04Q.14-.6.3.05',
    )
    times(7, (_, along) => dab(surface, '#FCE6CC', 0.04 * along, -0.1 - 0.88 * along, 0.04 - 0.018 * along))
  })
}

/**
 * Painter, colour, then the place handed to `placed`: x, y, size and turn. Places are on the
 * ground, where a smaller y is further off, and a shell must fit into the `rect` of the texture
 * `shells`.
 */
const SHELLS = [
  [scallop, '#E6B4A0', 4.2, -13.2, 1.3, 0.5],
  [whelk, '#C8A07C', -4.6, 13, 1.2, 1.1],
  [starfish, '#D98A62', -21, -12, 2.8, 0.3],
  [scallop, '#D8C0A4', 15.2, 6, 1.1, -0.8],
  [whelk, '#D0A490', 24, -14, 1.5, -0.6],
  [scallop, '#E2AC98', -15.4, 7.5, 1.4, 2.4],
  [starfish, '#E0A070', 24, -48, 3.4, 1],
  [scallop, '#DDB8A0', -42, -38, 2, 0],
  [whelk, '#C8A07C', 6, -62, 2.2, 1.3],
]

function parasol(surface) {
  dab(surface, '#46506A48', 0.02, -0.02, 0.56, 0.05)
  shape(surface, '#E9A08C', 'M.08.012L.13-.05H.5L.55.012Z')
  line(surface, '#FBF3E6', 0.008, 'M.1-.008H.53M.125-.035H.51')
  // The shadow and the towel are drawn before this turn and lie level; the pole and the canopy
  // come after it and lean to the left together.
  surface.rotate(-0.13)
  line(surface, '#B79A74', 0.016, 'M0 0V-1.03')
  dab(surface, '#A5AE9E', 0, -0.74, 0.56, 0.045)
  times(6, (gore) => {
    // Equal angles around a round canopy, seen from the side: the ribs stand at 0, 0.29, 0.50 and
    // 0.58 from the middle, so the outer gores look narrower.
    const [left, right] = [gore, gore + 1].map((rib) => -0.58 * Math.cos((rib * Math.PI) / 6))
    // At the outermost ribs this gives -0.74, the height of the underside drawn before.
    const [from, to] = [left, right].map((x) => -0.78 + 0.12 * x * x)
    const tones = gore % 2 ? ['#B9D4C0', '#8FB09C'] : ['#FFFDF6', '#E6E0D4']
    const rim = `v.035Q${(left + right) / 2} ${(from + to) / 2 + 0.07} ${right} ${to + 0.035}v-.035`
    shape(
      surface,
      gradient(surface, [-0.3, -1, 0.3, -0.7], tones),
      `M0-1Q${left * 0.7}-.96 ${left} ${from}${rim}Q${right * 0.7}-.96 0-1`,
    )
  })
}

/**
 * Painted from far to near, in degrees with y down from the horizon: headland, wooded shore, boat,
 * palms, parasol. Each may cover what came before, so the order is the depth.
 */
function bay(surface) {
  const between = chance(31)
  shape(
    surface,
    gradient(surface, [0, -2, 0, 0.2], ['#6F95AC', '#9CBCCB']),
    'M-34 .15Q-29-.6-26-1.7Q-23-2.6-20-1.4Q-17-1.5-15-.6L-11 .15Z',
  )
  times(60, () => {
    const x = between(17, 70)
    // The wooded shore rises to the right, from 0.2 at x = 17 to its full 3.4 at 33.
    const height = Math.min(3.4, (x - 16) / 5)
    crown(surface, between, LEAF_GREENS, [x, 0.9 - height * between(0, 0.7), 2.4, 0.4 + 0.3 * height], 0.16)
  })
  recede(surface, 1.2, '#BCD8E460')
  placed(surface, [-4.5, 0.7, 1.7], () => {
    shape(surface, '#FFFDF6', 'M0-1Q-.28-.55-.36-.14H0ZM.04-.86Q.3-.45.3-.14H.04Z')
    shape(surface, '#46607A', 'M-.4-.1H.38L.27 0H-.32Z')
  })
  for (const [x, foot, height, lean] of [
    [24, 2.4, 6, 0.1],
    [19.5, 3, 6.4, -0.25],
    [32, 3.4, 8, -0.12],
    [42, 4, 11, -0.1],
    [56, 4, 12, 0.15],
  ]) {
    palm(surface, between, [x, foot, height], lean)
    times(8, () => tuft(surface, between, LEAF_GREENS, [x + between(-2, 2), foot + between(0, 0.3), 0.9]))
  }
  placed(surface, [7.5, 6.2, 8.8], () => parasol(surface))
}

export const textures = {
  lantern: lanternLayer,
  view: panoramaLayer(bay),
  lights: lightsLayer((surface) => {
    // Small lights just above the horizon, within the headland's span of -34 to -11 in `bay`.
    const between = chance(32)
    times(9, () => spark(surface, '#C89858', between(-30, -14), between(-0.3, 0), 0.045))
  }),
  shells: {
    rect: [-50, -70, 40, 20],
    scale: 40,
    paint(surface) {
      // Here `paint` is the shell's own painter from `SHELLS` and hides the method's name.
      for (const [paint, colour, ...place] of SHELLS) placed(surface, place, () => paint(surface, colour))
    },
  },
}

/**
 * `offshore` is 0 at the waterline and negative on land. Its root is a soft bend: `right` nears 0
 * far to the left and p.x + 20 far to the right; at x = -20 it is 15, so the water starts at y =
 * -141.5, give or take 10. `ground` fades out by `inside(off, 1.)` and `glow` in by the rest, so
 * both must use the same edge; that is also why `glow` can stop below -1. Breakers lie around 42,
 * 168 and 378 out, bent by noise.
 */
export const glsl = /* glsl */ `${OUTDOORS}${LANTERN}
const vec2 LAMP = vec2(-18., -77.);

/** How far out to sea a point is. On the right the shore runs away. */
float offshore(vec2 p) {
  float right = .5 * (p.x + 20. + sqrt((p.x + 20.) * (p.x + 20.) + 900.));
  return -104. - 2.5 * right - p.y + 20. * (noise(p * vec2(.03, .012), 2.) - .5);
}

vec3 air(vec2 at) {
  vec3 low = mix(mood(0xE2F1FA, 0xA8849C), mood(0xE2F1FA, 0xF2B094), spot(at - vec2(-10., 0.), vec2(24., 6.)));
  return sky(at, low, mood(0xA6D2F4, 0x5C5690), mood(0x6FAEE8, 0x222E66), mood(0xFFFFFF, 0x94789C));
}

vec3 ground(vec2 p, float px) {
  float phase = (p.y + .22 * p.x + 9. * fbm(p * vec2(.05, .06), 3, 1.)) * 1.75;
  float slope = (cos(phase) + .35 * cos(2. * phase + .6)) * fine(3., px) * ramp(.1, .7, noise(p * .06, 5.) + .15);
  float grains = (noise(p * 11., 6.) - .5) * fine(.2, px) + .5 * (noise(p * 3.5, 7.) - .5) * fine(.5, px);
  float off = offshore(p), wet = ramp(-24., -10., off);
  vec3 sand = rgb(0xE2CFAE) * (.93 + .14 * noise(p * .04, 8.) + .16 * grains);
  sand *= 1. + slope * (1. - wet) * mix(vec3(.13, .12, .09), vec3(-.2), evening);
  sand *= 1. - .45 * shellsSoft(p - vec2(-.05, mix(-.22, .4, evening)), .25 + px).a;
  return over(sand * (1. - .3 * wet), shellsSoft(p, px), vec3(.86)) * inside(off, 1.) * (1. - .62 * evening);
}

vec3 light(vec2 p) {
  vec3 rig = rigLight(p);
  if (evening < .5) return rig / (1. + 1.3 * luma(rig));
  float pool = .1 * min(luma(rig), 2.) * ramp(150., 60., length(p - LAMP)) + .5 * spot(p - LAMP, vec2(62.)) + 1.6 * spot(p - LAMP, vec2(22.));
  return (FLAME * pool + vec3(.07, .095, .2)) * (1. - .7 * spot(p - LAMP, vec2(7., 6.)));
}

vec3 glow(vec2 p, float px) {
  float off = offshore(p);
  if (off < -1.) return vec3(0.);
  vec2 at = degreesAt(p), slope = ripples(p, px);
  vec3 water = mix(mood(0xC4D6C0, 0x5C5A78), mood(0x62C6CE, 0x3E4E84), ramp(0., 55., off));
  water = mix(water, mood(0x2A82B2, 0x28386E), 1. - exp(-off / 520.));
  float swell = noise(vec2(at.x * 5. / (at.y + 1.), 26. * log(at.y + .6)), 4.) - .5;
  water = mix(water, air(vec2(at.x, -.4 * at.y)), clamp(.14 + .3 * slope.y + .24 * swell, 0., 1.));
  float lace = fbm(p * vec2(.22, .12), 3, 9.), foam = ramp(9., 2., off + 16. * (lace - .5));
  for (float wave = 1.; wave < 4.; wave++) {
    float behind = off - 42. * wave * wave + 40. * wave * (noise(p * .02 / wave, wave) - .5);
    foam += ramp(-2., 1., behind) * ramp(.35, .7, lace + .3 - behind / (50. * wave)) * ramp(.25, .6, noise(p * .015, wave + 5.)) * ramp(40. * wave, 10., behind);
  }
  return mix(water, mood(0xF8FBFA, 0x9C96BA), .9 * min(foam, 1.)) * (1. - inside(off, 1.));
}

vec4 standing(vec2 p) { return lanternAt(p / 21.6); }

vec3 beyond(vec3 eye, vec3 ray) {
  vec2 at = degreesOf(ray);
  vec3 colour = air(at) + evening * moon(at - vec2(-1., -4.6), .6);
  if (at.y > 0.) colour = mix(colour, groundSeen(eye, ray), ramp(0., .15, at.y));
  return over(colour, view(at), evening > .5 ? vec3(.17, .15, .26) : vec3(1.05)) + 1.5 * lights(at).rgb;
}`
