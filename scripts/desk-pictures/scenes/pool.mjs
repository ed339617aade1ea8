// A teak deck by a hotel's pool, under palms.
import { box, chance, dab, gradient, line, placed, recede, shape, spark, times } from '../brushes.mjs'
import { LANTERN, lanternLayer, lightsLayer, OUTDOORS, panoramaLayer, shadeLayer } from '../outdoors.mjs'
import { crown, frond, LEAF_GREENS, palm } from '../plants.mjs'

/**
 * The list begins with two greens, so that a flowering bush keeps some leaf among its pinks.
 */
const FLOWERS = ['#34583A', '#4A7040', '#A83E70', '#D05A8C', '#EE8CB0']
/**
 * The level at which the hotel's walls end and the row of bushes stands. Windows and roofs are
 * measured up from it, so the building moves as one.
 */
const FOOT = 2.6
/** Left, width and storeys. */
const WINGS = [
  [-50, 17, 3],
  [-19, 11, 2],
  [6, 12, 2],
  [36, 20, 3],
  [-8, 14, 3],
]
/**
 * A window and its balcony take 1.02 of this height, which leaves 0.23 of bare wall between
 * storeys. A smaller value would soon make them overlap.
 */
const STOREY = 1.25
/**
 * The x of each parasol's pole. The `lamps` texture puts a light 3 to the right of each, just past
 * the second couch, which ends about 2.2 from the pole.
 */
const LOUNGERS = [-42, -30, -18.5, -6, 7, 17, 29, 41]

/**
 * Visits the windows wing by wing and from the ground floor up. The painted panes and the lit ones
 * both come through here, so they share their places. A wing 17 wide gets ten windows to a storey.
 * The 2.1 is a margin of 0.5 on both sides and a window's width of 1.1, so with `along` at 1 the
 * last window ends 0.5 before the corner.
 */
function eachWindow(draw) {
  for (const [left, width, storeys] of WINGS)
    times(storeys, (storey) =>
      times(Math.floor(width / 1.6), (_, along) =>
        draw(left + 0.5 + along * (width - 2.1), FOOT - 1.35 - storey * STOREY),
      ),
    )
}

function hotel(surface) {
  // The last wing fills -8 to 6, between one that ends at -8 and one that begins at 6. It is
  // taller and painted after them, so its eaves lie over their walls.
  for (const [left, width, storeys] of WINGS) {
    // Three storeys put the top at 2.6 - 0.5 - 3.75 = -1.65, above the horizon, and two put it at
    // -0.4. The roof rises another 0.9 and juts out by 0.6 at each side.
    const top = FOOT - 0.5 - storeys * STOREY
    box(surface, gradient(surface, [left, 0, left + width, 0], ['#FFF9EC', '#E8DECE']), left, top, width, FOOT - top)
    box(surface, '#6A6A8040', left, top, width, 0.3)
    shape(
      surface,
      gradient(surface, [0, top - 0.9, 0, top], ['#D8926A', '#B4664A']),
      `M${left - 0.6} ${top}l2-.9h${width - 2.8}l2 .9z`,
    )
  }
  // Windows wait until all wings stand, as a wing painted later could otherwise cover a
  // neighbour's. Each balcony is 0.15 wider than its window on both sides and hides the lowest
  // third of the pane.
  eachWindow((x, y) => {
    box(surface, gradient(surface, [0, y, 0, y + 0.9], ['#4A6274', '#8EB0C0']), x, y, 1.1, 0.9, [0.3, 0.3, 0, 0])
    box(surface, '#FFFFFFB0', x - 0.15, y + 0.6, 1.4, 0.32)
    box(surface, '#6A6A8050', x - 0.15, y + 0.92, 1.4, 0.1)
  })
}

/**
 * One parasol with a couch on either side, in units of the parasol's height: the pole stands on 0
 * and reaches up to -1. The caller's size turns these into the panorama's units.
 */
function loungers(surface) {
  dab(surface, '#40486040', 0.15, 0, 0.85, 0.05)
  line(surface, '#8A6A48', 0.025, 'M0 0V-1')
  shape(
    surface,
    gradient(surface, [-0.6, 0, 0.6, 0], ['#FFE0A8', '#F6B878', '#C88458']),
    'M0-1.05L.66-.78v.06H-.66v-.06Z',
  )
  for (const x of [-0.85, 0.14]) {
    line(surface, '#8A6240', 0.03, `M${x} -.1h.68M${x + 0.08} -.1v.1M${x + 0.6} -.1v.1`)
    line(surface, '#FFFDF6', 0.06, `M${x} -.15h.44l.22-.2`)
  }
}

/**
 * Works forward from the distant trees to the couches. The hotel must come after the far crowns
 * and before the bushes and palms, which overlap it.
 */
function resort(surface) {
  const between = chance(41)
  times(90, () => crown(surface, between, LEAF_GREENS, [between(-70, 70), between(0, 1.6), 3, 1.8], 0.2))
  recede(surface, 1.2, '#C4DCE068')
  hotel(surface)
  recede(surface, 0.5, '#DCEAF028')
  // 120 bushes over a width of 140 stand about 1.2 apart, which is also the size they are given,
  // so they close into a hedge over the line where the walls meet the ground.
  times(120, (_, along) =>
    crown(
      surface,
      between,
      between() < 0.12 ? FLOWERS : LEAF_GREENS,
      [140 * along - 70, FOOT, 1.2, between(0.5, 0.9)],
      0.1,
    ),
  )
  for (const x of [-60, -48, -37, -27, -21, -11.5, -6, 7.5, 13, 22, 27, 34, 46, 58])
    palm(surface, between, [x, between(3.2, 3.6), between(5.5, 8)], between(-0.2, 0.2))
  for (const x of LOUNGERS) placed(surface, [x, 4.1, 2.7], () => loungers(surface))
}

export const textures = {
  lantern: lanternLayer,
  view: panoramaLayer(resort),
  lights: lightsLayer((surface) => {
    const between = chance(42)
    // The ground floor lies at y = 1.25 and fails `y < 1`, so lights appear in the upper storeys,
    // at 0 and -1.25, in somewhat over half of the windows. The lit part is 0.6 high because the
    // balcony begins there. The first draw is made even for ground-floor windows, so the test's
    // order affects which others are lit.
    eachWindow(
      (x, y) =>
        between() < 0.55 &&
        y < 1 &&
        box(surface, between() < 0.5 ? '#C89450' : '#96682E', x, y, 1.1, 0.6, [0.3, 0.3, 0, 0]),
    )
  }),
  shade: shadeLayer((surface) => {
    // Eleven steps of 0.571 make 6.28, a full turn, so the fronds stand evenly around the trunk
    // before the small random shift. Each palm is further from the origin than its fronds are
    // long, such as 36.4 against 35 for the first, which leaves the middle in the sun.
    const between = chance(43)
    for (const [x, y, length] of [
      [-29, -22, 35],
      [35, 20, 36],
      [72, -42, 38],
      [-85, 10, 40],
      [-18, 52, 34],
    ])
      times(11, (index) =>
        frond(surface, between, ['#000'], [x, y, length * between(0.8, 1), index * 0.571 + between(-0.12, 0.12)], 0.15),
      )
  }, 0.8),
  lamps: lightsLayer((surface) => LOUNGERS.forEach((x) => spark(surface, '#E8B068', x + 3, 3.9, 0.11, 10))),
}

/**
 * offPool is below zero over the water. There `ground` goes to nothing and `glow` supplies the
 * colour, so both must cut at the same edge. The lantern is likewise taken out of `ground` and put
 * back in `glow`, which keeps the deck from showing through. Reflections read the far view at 8.6
 * - at.y, a mirror line at 4.3: a point at 5 shows what is at 3.6. The slope of the ripples shifts
 * that reading. In `farView` the lit windows are added after the paint, and only where its blue is
 * at least its green.
 */
export const glsl = /* glsl */ `${OUTDOORS}${LANTERN}
const vec2 LAMP = vec2(15., -35.);

float offPool(vec2 p) { return toBox(p - vec2(0., -204.), vec2(420., 152.), 30.); }

/** The lantern is laid on the ground as the panorama's eye sees it, so that it stands upright in the tilt. */
vec4 lampSeen(vec2 p) {
  float share = (LAMP.y - panoramaEye.y) / min(p.y - panoramaEye.y, -1.);
  return lanternAt(vec2(p.x * share - LAMP.x, panoramaEye.z * (1. - share)) / 10.5);
}

vec3 farView(vec2 at) {
  vec4 paint = view(at);
  vec3 air = sky(at, mood(0xE4F2F8, 0x44507E), mood(0x9CD0F4, 0x27325E), mood(0x5EA8EA, 0x141C42), mood(0xFFFFFF, 0x364068));
  vec3 night = .13 * MOONLIGHT + FLAME * .4 * spot(vec2(0., at.y - 3.4), vec2(2.6));
  // Leaves before a window keep its light in.
  float open = step(paint.g, paint.b);
  return over(air, paint, evening > .5 ? night : vec3(1.05)) + 1.5 * (open * lights(at).rgb + lamps(at).rgb);
}

/** The net of light on the pool's floor. */
float caustics(vec2 p, float px) {
  vec2 q = p * vec2(.11, .08) + 1.3 * vec2(noise(p * .07, 1.), noise(p * .07, 2.));
  float net = pow(1. - abs(2. * noise(q, 3.) - 1.), 7.) + .6 * pow(1. - abs(2. * noise(q * 1.9, 4.) - 1.), 7.);
  return mix(.3, net, fine(4., px));
}

vec3 ground(vec2 p, float px) {
  float off = offPool(p);
  vec3 deck = planks(p + vec2(0., 2.), px, 7., rgb(0xD2AE80), rgb(0x9A7048), 12.);
  float joint = inside(abs(mod(p.x + 12., 30.) - 15.) - .12, px) * fine(1., px);
  vec3 stone = rgb(0xE6DECE) * (.88 + .2 * fbm(p * .5, 3, 5.)) * (1. - .4 * joint) * (.8 + .2 * ramp(0., 1.5, off));
  float paved = inside(off - 9. - 30. * step(p.y, -200.), px);
  return mix(deck * (.7 + .3 * ramp(9., 10., off)), stone, paved) * (1. - inside(off, px)) * (1. - lampSeen(p).a);
}

vec3 light(vec2 p) {
  float foot = 1. - .6 * spot(p - LAMP - vec2(1.5 * (1. - evening), -.5), vec2(3.8, 3.));
  if (evening < .5) return (SKYLIGHT + 1.1 * SUNLIGHT * (1. - .85 * shade(p).a)) * foot;
  float flames = .8 * lampPool(p, vec3(15., -22., 38.)) + 1.3 * spot(p - LAMP, vec2(15.)) + .6 * ramp(-330., -420., p.y);
  return (.17 * MOONLIGHT + FLAME * flames + vec3(.02, .25, .33) * exp(-max(offPool(p), 0.) / 16.)) * foot;
}

vec3 glow(vec2 p, float px) {
  vec4 lamp = lampSeen(p);
  float off = offPool(p);
  vec3 water = vec3(0.);
  if (off < px) {
    vec2 at = degreesAt(p), slope = ripples(p, px);
    water = mix(mood(0x5ACCD6, 0x0C6E8C), mood(0x22A2D0, 0x0A4878), ramp(0., -110., off)) * (.85 + .5 * caustics(p, px));
    water += (1. - evening) * .13 * caustics(p, px);
    water *= 1. - .25 * shade(p).a;
    vec2 fromLamp = vec2(mod(p.x, 84.) - 42., p.y + 335.) + slope * vec2(9., 30.);
    float beams = 1.3 * spot(fromLamp, vec2(10., 26.)) + .6 * spot(fromLamp, vec2(24., 170.)) + .3 * spot(vec2(mod(p.x + 60., 70.) - 35., p.y + 58.), vec2(20., 30.));
    water += evening * vec3(.2, .95, 1.05) * beams * (.7 + caustics(p, px));
    water = mix(water, farView(vec2(at.x, 8.6 - at.y) + slope * vec2(.45, .5)), .34 * ramp(11., 4., at.y)) * inside(off, px);
  }
  return water * (1. - lamp.a) + lamp.rgb * lamp.a;
}

vec3 beyond(vec3 eye, vec3 ray) {
  vec2 at = degreesOf(ray);
  if (at.y < 2.4) return farView(at);
  vec3 floor = groundSeen(eye, ray);
  return mix(floor + 1.5 * lamps(at).rgb, farView(at), view(at).a);
}`
