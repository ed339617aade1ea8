// A woven mat on a lawn, under trees hung with lights.
import { box, chance, dab, gradient, line, placed, recede, ridge, shape, spark, times } from '../brushes.mjs'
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
import { crown, LEAF_GREENS, tree, tuft } from '../plants.mjs'

/**
 * The tones run from dark to light. Both the lawn's own layer and the tufts of the panorama take
 * them, so a change here keeps the near and the far grass in one colour.
 */
const GRASS = ['#567A3A', '#658A42', '#76994A', '#87A854', '#9AB662', '#B0C678']
/** Where each string of lights begins and ends, and how far it sags. */
const STRINGS = [
  [-20, -5.4, 17, -6, 2.6],
  [-20, -5.4, -52, -4, 3],
  [17, -6, 50, -4, 3],
  [-20, -10, 17, -9, 3],
]

/**
 * Hands over each string as twenty points, with t going from 0 to 1 in steps of 1/19. The term 4 *
 * sag * t * (1 - t) is nothing at both ends and the full sag halfway: the first string would hang
 * at -5.7 + 2.6 = -3.1 in its middle. The painted bulbs and their glow both come from here, which
 * keeps them together.
 */
function eachString(draw) {
  for (const [x0, y0, x1, y1, sag] of STRINGS)
    draw(
      Array.from({ length: 20 }, (_, bulb) => bulb / 19).map((t) => [
        x0 + (x1 - x0) * t,
        y0 + (y1 - y0) * t + 4 * sag * t * (1 - t),
      ]),
    )
}

/**
 * Drawn from back to front around a foot at y = 0, with up as minus. The handle, the dark opening
 * and the food come before the body, which then hides their lower ends.
 */
function basket(surface) {
  dab(surface, '#3A2C1C58', 0.14, -0.02, 0.66, 0.09)
  line(surface, '#8A6234', 0.045, 'M-.4-.48C-.42-1.15.42-1.15.4-.48')
  line(surface, '#CFA468', 0.02, 'M-.41-.49C-.43-1.16.41-1.16.39-.49')
  dab(surface, '#5A3E22', 0, -0.5, 0.55, 0.08)
  line(surface, '#D8A45C', 0.15, 'M.1-.45L.36-.82')
  line(surface, '#F6DEB0', 0.022, 'M.17-.62l.11-.01M.23-.71l.11-.01M.29-.79l.09-.01')
  for (const [x, colour] of [
    [-0.27, '#C8483C'],
    [-0.07, '#A8B848'],
  ]) {
    dab(surface, colour, x, -0.53, 0.11)
    dab(surface, '#FFFFFF50', x - 0.04, -0.58, 0.03)
  }
  // The outline is filled twice, first with the dark ground of the weave and later with the
  // shading over it, so the shading ends where the basket does.
  const body = 'M-.55-.5Q0-.38.55-.5L.46-.04Q0 .06-.46-.04Z'
  shape(surface, '#74502A', body)
  times(8, (row, down) =>
    times(10 - (row % 2), (column) => {
      // Even rows have ten strands from -1 to 1. Odd rows have nine, moved by half a strand, from
      // about -0.89 to 0.89, which gives the bond of a weave. Below, the row narrows with the
      // basket's sides, and the square of `across` lifts its ends like the curve of the rim.
      const across = (column + (row % 2) / 2) / 4.5 - 1
      dab(
        surface,
        row % 2 ? '#D6AC6E' : '#C69858',
        across * (0.49 - 0.08 * down),
        -0.41 + 0.39 * down - 0.045 * across ** 2,
        0.052,
        0.027,
      )
    }),
  )
  shape(surface, gradient(surface, [-0.55, 0, 0.55, 0], ['#FFF0D020', '#00000000', '#2A1A1060']), body)
  line(surface, '#B8884C', 0.05, 'M-.55-.5Q0-.38.55-.5')
  shape(surface, '#FBF6EA', 'M-.5-.53Q-.3-.47-.06-.47L-.3-.17Z')
  line(surface, '#D2604EC0', 0.018, 'M-.45-.5L-.295-.25L-.13-.46')
}

/**
 * Paints from the far hills to the near basket, so the order of the steps decides what covers
 * what. All placing draws on the one source `between`: a draw added or taken out halfway changes
 * what the later ones get, and with it the look of the rest.
 */
function park(surface) {
  const between = chance(51)
  ridge(surface, between, ['#8FB0BC', '#C6DAD2'], 0.8, 4.4)
  times(90, () => crown(surface, between, LEAF_GREENS, [between(-70, 70), between(-0.5, 0.5), 2, 1.2], 0.16))
  recede(surface, 1.3, '#CFE2DC78')
  for (const x of [-64, -56, -44, -36, -29, -12, -7, 6.5, 11, 25, 32, 40, 58, 66]) {
    const foot = between(1.3, 2.1)
    dab(surface, '#2A4A2850', x + 0.8, foot, 2.6, 0.16)
    tree(surface, between, LEAF_GREENS, [x, foot, between(3.6, 5.8)], 0.11)
  }
  recede(surface, 0.7, '#D8E8D838')
  // These four trees carry the strings of lights: their x values are the ends in STRINGS, and the
  // strings' ends lie between foot and top. Move a tree and its strings must move too.
  for (const [x, foot, height] of [
    [-52, 5, 18],
    [50, 5, 18],
    [-20, 5.6, 19],
    [17, 5, 18],
  ]) {
    // Each dab is nearly clear, so the shadow builds up where many overlap. Two spreads added
    // together, 6 and 5 to either side, gather the dabs towards the middle and thin them out as
    // far as 11 away.
    times(260, () =>
      dab(
        surface,
        '#24402818',
        x + 2 + between(-6, 6) + between(-5, 5),
        foot + between(-0.5, 0.5) + between(-0.3, 0.6),
        1.1,
        0.12,
      ),
    )
    tree(surface, between, LEAF_GREENS, [x, foot, height], 0.2)
  }
  // The foot is counted downwards from the horizon, so a larger one is nearer and needs a larger
  // tuft: 3.5 gives a size of about 0.26, and 9.2 gives 0.69.
  times(700, () => {
    const [x, foot] = [between(-70, 70), between(3.5, 9.2)]
    tuft(surface, between, GRASS, [x, foot, foot * 0.075])
    // About four tufts in ten get a flower, of which seven in ten are white: some 196 white and 84
    // yellow ones among the 700.
    if (between() < 0.4) dab(surface, between() < 0.7 ? '#FFFDF2' : '#F6D660', x, foot * 0.93, foot * 0.014)
  })
  eachString((bulbs) => {
    // A list put into a string is joined by commas, and in a path further pairs after M are
    // straight lines, so this draws the whole wire through the points.
    line(surface, '#3A4038', 0.045, `M${bulbs}`)
    // The bulb hangs from the wire, its middle at y + 0.21. The glow in `lights` sits at y + 0.22,
    // so the two should be moved together.
    for (const [x, y] of bulbs) box(surface, '#FBF2D8', x - 0.11, y + 0.06, 0.22, 0.3, 0.11)
  })
  placed(surface, [-5.6, 11.1, 6], () => basket(surface))
}

export const textures = {
  lantern: lanternLayer,
  grass: grassLayer(GRASS),
  view: panoramaLayer(park),
  lights: lightsLayer((surface) =>
    eachString((bulbs) => bulbs.forEach(([x, y]) => spark(surface, '#E8B060', x, y + 0.22, 0.14))),
  ),
  shade: shadeLayer((surface) => {
    const between = chance(52)
    times(70, () => {
      // Clumps that fall within 24 of the origin are dropped, which leaves a sunny clearing there.
      // The three fixed clumps below lie 22 to 25 away, so that leaf shadows still play along its
      // edge.
      const [x, y] = [between(-130, 130), between(-90, 70)]
      if (Math.hypot(x, y) > 24) leaves(x, y)
    })
    for (const at of [
      [-15, -17],
      [17, 15],
      [-22, 12],
    ])
      leaves(...at)
    function leaves(x, y) {
      times(70, () => {
        // The angle runs a little past a full turn, which is 6.28. As `out` is drawn evenly and
        // not by area, the leaves lie closer together near the clump's middle.
        const [angle, out] = [between(0, 7), between(0, 14)]
        placed(
          surface,
          [x + out * Math.cos(angle), y + 0.8 * out * Math.sin(angle), between(2.4, 3.8), angle + between(-1, 1)],
          () => shape(surface, '#000', 'M0 0Q.4-.55 1 0Q.4.55 0 0'),
        )
      })
    }
  }, 1.5),
}

/**
 * The script reads the textures by their keys above, such as view(at). Distances from offMat are
 * below zero on the mat, and `ground` uses them to choose between straw and lawn. For the check,
 * fromBand is the distance from the middle of a band in every 16: p.x = 8 gives 0, inside the dark
 * band, and p.x = 10.8 gives 2.8, on the thin red line. LAMP serves both `light` and `beyond`, so
 * the pool of light stays under the lantern. Evening counts from 0.5 upwards wherever a branch is
 * taken.
 */
export const glsl = /* glsl */ `${OUTDOORS}${LAWN}${LANTERN}
const vec2 LAMP = vec2(16., -97.);

float offMat(vec2 p) { return toBox(p - vec2(0., -24.), vec2(56., 92.), 3.); }

vec3 ground(vec2 p, float px) {
  float off = offMat(p) + .5 * noise(p * .08, 1.);
  vec2 fromBand = abs(mod(p, 16.) - 8.);
  // The check fades towards the back, where plates and panorama, seen from two eyes, would show it twice.
  float dyed = .15 + .85 * ramp(-75., -30., p.y);
  vec3 straw = rgb(0xD8C6A0) * (1. - .25 * evening) * (.94 + .12 * noise(p * vec2(.07, 2.5), 2.));
  for (int way = 0; way < 2; way++) {
    straw *= mix(vec3(1.), vec3(.66, .78, .72), dyed * inside(fromBand[way] - 1.6, px));
    straw *= mix(vec3(1.), vec3(.92, .55, .48), dyed * inside(abs(fromBand[way] - 2.8) - .2, px));
  }
  straw = mix(straw, rgb(0x6E8A76), inside(-off - 3., px));
  straw *= mix(.96, .35 + .65 * weave(p * 2.5, vec2(4096.), 3.), fine(.5, px)) * (.94 + .12 * noise(p * .06, 4.));
  return mix(lawn(p, px) * (.6 + .4 * ramp(0., 4., off)), straw, inside(off, px));
}

vec3 light(vec2 p) {
  float foot = 1. - .6 * spot(p - LAMP - vec2(2. * (1. - evening), 0.), vec2(6.5, 6.));
  if (evening < .5) return (SKYLIGHT + SUNLIGHT * (1. - .62 * shade(p).a)) * foot;
  float flames = .7 * lampPool(p, vec3(24., -26., 46.)) + 1.1 * spot(p - LAMP, vec2(26., 36.)) + .35 * spot(p - vec2(0., -270.), vec2(300., 170.));
  return (.16 * MOONLIGHT + FLAME * flames) * foot * (1. + .4 * ramp(0., 2., offMat(p)));
}

vec3 glow(vec2 p, float px) { return vec3(0.); }

vec3 beyond(vec3 eye, vec3 ray) {
  vec2 at = degreesOf(ray), fromLamp = (at - degreesAt(LAMP)) * vec2(1., -1.);
  vec3 colour = at.y > .6 ? groundSeen(eye, ray)
    : sky(at, mood(0xEEF4EE, 0x505682), mood(0xB0D8F4, 0x2A3562), mood(0x74B2EA, 0x151D42), mood(0xFFFFFA, 0x384068));
  vec3 night = .15 * MOONLIGHT + FLAME * (.4 * spot(vec2(abs(at.x + 1.5) - 19., at.y + 3.), vec2(9., 5.)) + .4 * spot(fromLamp, vec2(16., 6.)) + .08 * ramp(3., 6., at.y));
  colour = over(colour, view(at), evening > .5 ? night : vec3(1.08)) + 1.6 * lights(at).rgb;
  vec4 lamp = lanternAt(fromLamp / 6.4);
  return mix(colour, lamp.rgb, lamp.a) + evening * .16 * FLAME * spot(fromLamp - vec2(0., 2.6), vec2(2.6));
}`
