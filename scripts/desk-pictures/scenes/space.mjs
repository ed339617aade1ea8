// A window in the floor of a space station, over the Earth, and the white cabin ahead.
import { box, chance, dab, gradient, line, placed, radial, spark, times, TURN } from '../brushes.mjs'
import { OUTDOORS } from '../outdoors.mjs'

/**
 * Centimetres on the wall. The script puts a dot straight after each number, so both must stay
 * whole: 25 becomes `25.`, but 25.5 would become `25.5.` and fail to compile.
 */
const PORTHOLE = { height: 25, radius: 19 }
/**
 * Left edges of sections 30 wide. With the two hatches and the middle panel, from -30 to 30, they
 * fill -150 to 150 without a gap or an overlap, so the wall can repeat sideways.
 */
const RACKS = [-150, -120, -60, 30, 60, 120]
const HATCHES = [-90, 90]
/**
 * The upper left corner of each lit area, 20 by 12. `cabin` paints a frame 1 wider all round, and
 * `displays` fills the inside, so both must read the same list.
 */
const SCREENS = [
  [-56, -33],
  [34, -37],
  [124, -35],
]

/** A texture over the cabin's back wall, in centimetres: y is minus the height. It repeats sideways. */
const wallLayer = (paint) => ({ rect: [-150, -110, 150, 0], scale: 9, paint })

function panel(surface, colour, x, y, width, height) {
  box(surface, '#59647A70', x + 0.2, y + 0.5, width, height, 1.2)
  box(surface, gradient(surface, [0, y, 0, y + height], ['#FAFBFC', colour, colour]), x, y, width, height, 1.2)
}

/**
 * Three strokes along one line: a wide shadow moved down and right, the rail itself, and a thin
 * highlight moved up and left. The light therefore seems to come from the upper left.
 */
function handrail(surface, x, y, dx, dy) {
  line(surface, '#4A566C48', 1.3, `M${x + 0.7} ${y + 1.2}l${dx} ${dy}`)
  line(surface, '#3F6FB4', 1.1, `M${x} ${y}l${dx} ${dy}`)
  line(surface, '#8FB4E6', 0.3, `M${x - 0.2} ${y - 0.2}l${dx} ${dy}`)
}

function rack(surface, between, left) {
  times(6, (shelf) => {
    // Shelves are 14 apart and boxes 13 high, which leaves a gap of 1. The lowest box ends at -6
    // and the highest begins at -89, level with the top of the door panels.
    const top = -19 - shelf * 14
    times(2, (side) => {
      // Two columns of 12.4 with 0.8 between them end at left + 27.6, inside the rack's 30.
      const x = left + 2 + side * 13.2
      const bag = between() < 0.35
      panel(surface, bag ? '#E6DFD0' : '#E4E8EE', x, top, 12.4, 13)
      // A bag gets its two straps and is done. The handle, label and slots below belong to hard
      // boxes, and a bag makes none of their random draws.
      if (bag) return [3, 8.4].forEach((strap) => box(surface, '#7C8FB0', x + strap, top, 1, 13))
      box(surface, '#98A2B4', x + 3.7, top + 10, 5, 0.9, 0.45)
      box(surface, between() < 0.3 ? '#E09A58' : '#B8C4D6', x + 1.3, top + 1.4, 3.6, 1.2)
      if (between() < 0.5) times(5, (slot) => box(surface, '#8892A6', x + 2, top + 4 + slot, 8.4, 0.35))
    })
  })
  handrail(surface, left + 0.4, -44, 0, 28)
}

/**
 * This is a filled disc, not a hollow ring. It looks like one only once a smaller disc is laid on
 * it, so callers must go from large to small.
 */
function ring(surface, radius, tones) {
  dab(surface, gradient(surface, [0, -radius, 0, radius], tones), 0, 0, radius)
}

function rim(surface, radius) {
  dab(surface, '#4A566C50', 0.3, 0.9, radius + 4.6)
  ring(surface, radius + 4.4, ['#FFFFFF', '#CDD3DE'])
  // Twenty bolts, 18 degrees apart. Their circle at radius + 3 lies midway between the two discs,
  // at radius + 4.4 and radius + 1.6. Mapping cos and sin gives the x and the y of each.
  times(20, (bolt) =>
    dab(surface, '#8892A6', ...[Math.cos, Math.sin].map((part) => (radius + 3) * part((bolt * TURN) / 20)), 0.38),
  )
  ring(surface, radius + 1.6, ['#6A7488', '#DDE2EA'])
}

/**
 * Racks go on first, then screens over them, then door and hatches. The strips along floor and
 * ceiling come last and cover whatever reaches into them.
 */
function cabin(surface) {
  const between = chance(61)
  box(surface, '#B4BCCA', -150, -110, 300, 110)
  for (const left of RACKS) rack(surface, between, left)
  for (const [x, y] of SCREENS) box(surface, '#232C40', x - 1, y - 1, 22, 14, 1.2)
  panel(surface, '#EBEEF2', -28.5, -89, 57, 84)
  for (const x of HATCHES) {
    panel(surface, '#E4E8EE', x + 0.8, -89, 28.6, 84)
    placed(surface, [x + 15, -24], () => {
      rim(surface, 9.5)
      // The discs shrink as 1 / (1 + 2 * depth), as equal rings do when they recede: 9.5 at depth
      // 0, 4.75 at a half and 3.17 at 1. The hatch window thus shows a passage behind it.
      times(6, (_, depth) => ring(surface, 9.5 / (1 + 2 * depth), ['#66728A', '#C4CCDA']))
    })
  }
  // The glass itself comes from the script, which lays the view outside over a circle of the same
  // middle and radius.
  placed(surface, [0, -PORTHOLE.height], () => rim(surface, PORTHOLE.radius))
  box(surface, gradient(surface, [0, -4, 0, 0], ['#9AA4B6', '#5C667A']), -150, -4, 300, 4)
  box(surface, gradient(surface, [0, -110, 0, -90], ['#C8CED8', '#F4F6F8']), -150, -110, 300, 20)
}

/**
 * `evening` reaches this through the further arguments of `paintTextures`, so whoever paints these
 * textures has to pass it, or the day's version results.
 */
function displays(surface, evening) {
  const between = chance(62)
  // What is painted here is added to the wall as light, and black adds nothing. The ground is
  // therefore black, not clear.
  box(surface, '#000', -150, -110, 300, 110)
  for (const [x, y] of SCREENS) {
    box(surface, '#14304E', x, y, 20, 12, 0.5)
    // 37 points half a unit apart span x + 1 to x + 19, inside the screen's 20. The wave keeps
    // between 1.9 and 7.1 below the top, clear of the bars at 9.4, and taking x into the phase
    // gives each screen its own curve.
    const orbit = Array.from({ length: 37 }, (_, step) => [x + 1 + step / 2, y + 4.5 + 2.6 * Math.sin(step / 4 + x)])
    line(surface, '#70C8E8', 0.25, `M${orbit}`)
    times(4, (bar) => box(surface, '#58B0A0', x + 1 + bar * 4.6, y + 9.4, between(1.5, 4), 0.9))
  }
  // From here on colours add up, so a glow brightens what it overlaps. Set before the opaque
  // screens, it would mix their colours with what lies below.
  surface.globalCompositeOperation = 'lighter'
  for (const left of RACKS)
    times(3, (lamp) => spark(surface, lamp ? '#48B078' : '#D89040', left + 21 + 2 * lamp, -17, 0.3, 4))
  // Strips of light near the floor and at height 52. The script brightens the night wall around
  // these two heights, so they belong together.
  for (const y of [-3, -52]) box(surface, evening ? '#4868C0' : '#C0C4C8', -150, y, 300, 0.7)
  if (!evening) return
  dab(surface, radial(surface, 26, -40, 22, ['#805C30', '#402C14', '#181008', '#000']), 26, -40, 22)
  spark(surface, '#F0C080', 26, -42, 1.1, 5)
}

export const textures = { wall: wallLayer(cabin), displays: wallLayer(displays) }

/**
 * `beyond` follows the ray to the plane at WALL. Below the floor it shows the ground, and
 * otherwise p is a place on the wall: hit.x = 160 wraps to -140. The height stops at 109 because
 * reading outside the texture's rect gives nothing. offGlass is below zero on glass, and `ground`
 * leaves those parts to `glow`, where `earth` shows. Bars 3.2 wide stand at 26 to either side. In
 * the porthole the globe's radius of 58 equals the depth of its middle, so its rim passes through
 * the porthole's centre line.
 */
export const glsl = /* glsl */ `${OUTDOORS}
const float WALL = -92.;

/** The Earth from above, where a unit of q is about the size of a country. */
vec3 earth(vec2 q, float px) {
  float height = fbm(q * .55 + vec2(3.4, 8.2), 7, 31.) - .47, land = ramp(0., .003 + px * .1, height);
  vec2 swirl = q + .7 * vec2(fbm(q * .7, 3, 32.), fbm(q * .7, 3, 33.));
  float cloud = ramp(.5, .72, fbm(swirl * vec2(1., 1.7), 4, 34.) + .2 * (fbm(swirl * 9., 4, 41.) - .6));
  if (evening > .5) {
    float people = land * ramp(.35, .75, fbm(q * 2.6, 4, 35.) + .22 * exp(-height * 30.));
    float roads = pow(1. - abs(2. * fbm(q * 5., 2, 36.) - 1.), 30.);
    float towns = mix(.08, pow(noise(turn(.5) * q * 46., 37.) * noise(q * 31., 38.), 2.5) * 3.5, fine(.04, px));
    vec3 dark = mix(mix(rgb(0x0F1B3A), rgb(0x1C2236), land), rgb(0x303C60), .6 * cloud);
    return dark + vec3(1., .6, .22) * people * people * (.04 + 1.6 * towns + .2 * roads) * (1. - .8 * cloud);
  }
  vec3 sea = mix(rgb(0x1C4C8E), rgb(0x2C6EAE), ramp(-.16, -.02, height));
  sea = mix(sea, rgb(0x58B4C4), .8 * ramp(-.03, .005, height));
  vec3 soil = mix(rgb(0x587E52), rgb(0xC2AC7C), ramp(.42, .7, fbm(q * 1.3, 4, 39.) + height)) * (.7 + .6 * fbm(q * 12., 3, 40.));
  float shadow = ramp(.5, .72, fbm((swirl - .035) * vec2(1., 1.7), 4, 34.));
  return mix(mix(sea, soil, land) * (1. - .4 * shadow), vec3(.9, .92, .95), .92 * cloud) * .94 + vec3(.015, .03, .06);
}

float offWindow(vec2 p) { return toBox(p - vec2(0., 6.), vec2(58., 42.), 24.); }
/** Two bars part the glass. */
float offGlass(vec2 p) { return max(offWindow(p), 1.6 - abs(abs(p.x) - 26.)); }

vec3 ground(vec2 p, float px) {
  float off = offWindow(p), edge = offGlass(p);
  // No seam runs on to the back, where plates and panorama, seen from two eyes, would show it twice.
  float seam = inside(min(abs(mod(p.x, 40.) - 20.), abs(mod(p.y, 40.) - 20.)) - .2, px) * ramp(-50., -38., p.y);
  vec3 deck = rgb(0x939EB2) * (1. - .45 * seam) * (.95 + .1 * noise(p * .05, 1.)) * (.6 + .4 * ramp(6., 9., off));
  float bolt = inside(length(vec2(mod(p.x, 8.) - 4., off - 3.6)) - .5, px) + inside(length(vec2(abs(p.x) - 26., mod(p.y, 8.) - 4.)) - .3, px) * step(off, 0.);
  vec3 frame = rgb(0xD6DBE4) * (.72 + .28 * ramp(.4, 1.3, edge)) * (1. - .55 * bolt) * (.12 + .88 * ramp(.35, .35 + px, edge));
  return mix(deck, frame, inside(off - 6., px)) * (1. - inside(edge, px));
}

vec3 light(vec2 p) {
  if (evening > .5) return .2 * MOONLIGHT + vec3(1., .84, .62) * lampPool(p, vec3(14., -8., 34.)) + vec3(.06, .12, .5) * ramp(-60., WALL, p.y);
  return vec3(.96, .99, 1.05) * (.75 + .25 * spot(p - vec2(-25., -25.), vec2(80.)));
}

vec3 glow(vec2 p, float px) {
  float edge = offGlass(p);
  if (edge > px) return vec3(0.);
  float sheen = .03 * spot(vec2(p.x + .7 * p.y + 14., 0.), vec2(5.)) * (1. - .8 * evening);
  vec3 lamp = evening * vec3(.035, .026, .016) * spot(p - vec2(10., -6.), vec2(16.));
  return (earth(p / 11., px / 11.) * (.55 + .45 * ramp(0., -3., edge)) + sheen + lamp) * inside(edge, px);
}

/** The Earth's rim under the stars, from the porthole's middle. */
vec3 outside(vec2 p) {
  vec2 globe = (p - vec2(-7., 58.)) / 58.;
  float above = (length(globe) - 1.) * 58.;
  vec3 air = mood(0x86C0FF, 0x3868C8), colour = rgb(0x0A0F22) + 2. * stars(p * .4);
  if (above < 0.) colour = earth(5. * globe / (1. + sqrt(1. - dot(globe, globe))) * 2.2, .03);
  return mix(colour, air, .9 * exp(above < 0. ? above / 1.8 : -above / .7));
}

vec3 beyond(vec3 eye, vec3 ray) {
  vec3 hit = eye + ray * (WALL - eye.y) / ray.y;
  if (hit.z < 0.) return groundSeen(eye, ray);
  vec2 p = vec2(mod(hit.x + 150., 300.) - 150., -min(hit.z * UPRIGHT_STRETCH, 109.)), fromPorthole = p + vec2(0., ${PORTHOLE.height}.);
  vec3 night = vec3(.03, .042, .1) + vec3(.03, .06, .22) * (exp(p.y / 6.) + exp(-abs(p.y + 52.) / 5.)) + .4 * FLAME * spot(p - vec2(28., -32.), vec2(15., 18.));
  vec3 colour = wallSoft(p, .2).rgb * (evening > .5 ? night : vec3(.8 + .2 * ramp(0., -25., p.y))) + 1.3 * displaysSoft(p, .25).rgb;
  float glass = inside(length(fromPorthole) - ${PORTHOLE.radius}., .12);
  return glass > 0. ? mix(colour, outside(fromPorthole), glass) : colour;
}`
