// What the scenes in the open share. A place in the panorama is `at`, in degrees: the longitude, and down from the horizon.
import { blade, box, chance, dab, gradient, line, radial, recede, shape, times, toneOf, TURN } from './brushes.mjs'

/** A texture over all of the panorama that a tilt can show. */
export const panoramaLayer = (paint) => ({ rect: [-70, -28, 70, 14], scale: 20, paint })

/** Lights that are added to the panorama in the evening. On black, a halo has far finer steps than in the alpha. */
export const lightsLayer = (paint) =>
  panoramaLayer((surface, evening) => {
    // This is the rectangle of `panoramaLayer` again, as a width of 140 and a height of 42, so the
    // two change together. By day it stays plain black, which adds nothing where `beyond` sums
    // `lights(at).rgb`.
    box(surface, '#000', -70, -28, 140, 42)
    surface.globalCompositeOperation = 'lighter'
    if (evening) paint(surface)
  })

/** Shadows on the ground, by day. */
export const shadeLayer = (paint, blur) => ({
  rect: [-160, -160, 160, 80],
  scale: 6,
  paint(surface, evening) {
    if (evening) return
    paint(surface)
    recede(surface, blur)
  },
})

/** A square of lawn from above, which repeats; `lawn` in `LAWN` reads it. */
export const grassLayer = (palette) => ({
  rect: [0, 0, 40, 40],
  scale: 36,
  paint(surface) {
    const between = chance(5)
    // A blade within 5 of an edge is drawn again one tile further on, so that the part cut off
    // there comes in at the opposite side: 2 gives 2 and 42, 38 gives 38 and -2, 20 only itself.
    // Near a corner that makes four blades.
    const repeats = (at) => [at, ...(at < 5 ? [at + 40] : at > 35 ? [at - 40] : [])]
    box(surface, palette[1], 0, 0, 40, 40)
    times(9000, (_, top) => {
      const [x, y] = [between(0, 40), between(0, 40)]
      // Later blades lie on top and are lighter: the tone is drawn from -0.05 to 0.35 where `top`
      // is 0, and from 0.6 to 1 where it is 1.
      const colour = toneOf(palette, 0.1 + 0.65 * top + between(-0.15, 0.25))
      // Drawn once, before the loops, because the copies of a blade must be identical for the tile
      // to join.
      const form = [-TURN / 4 + between(-1.2, 1.2), between(1.6, 3.6), between(0.14, 0.26), between(-0.3, 0.3)]
      for (const left of repeats(x)) for (const foot of repeats(y)) blade(surface, colour, left, foot, ...form)
    })
    recede(surface, 1)
  },
})

/**
 * The 40 in `mod` is the side of the tile in `grassLayer`. Dividing by alpha undoes the
 * premultiplied colour, so the tile needs paint at each point. `lush` varies over far longer
 * distances than the tile's grain and tints it from warm to cool, which hides the repeat.
 */
export const LAWN = /* glsl */ `
vec3 lawn(vec2 p, float px) {
  float lush = .6 * noise(p * .035, 3.) + .4 * noise(p * .009, 4.);
  vec4 blades = grassSoft(mod(p, 40.), px);
  return blades.rgb / blades.a * mix(vec3(1.25, 1.12, .9), vec3(.74, .88, .95), lush);
}`

/** A glass lantern one unit high, its foot at the origin; `lanternAt` in `LANTERN` reads it. */
export const lanternLayer = {
  rect: [-0.4, -1.05, 0.4, 0.05],
  scale: 500,
  paint(surface, evening) {
    const tones = evening ? ['#2A1F18', '#7A5632', '#3A2A1E', '#1E1814'] : ['#39463F', '#86968A', '#46554C', '#28322D']
    const metal = gradient(surface, [-0.25, 0, 0.25, 0], tones)
    // Even at its rim the lit pane covers about 78% (C8 is 200 of 255), while the day's glass
    // falls to about 16% in its middle.
    const flame = radial(surface, 0, -0.4, 0.34, ['#FFF6D6', '#FFD08AF4', '#E8963EE0', '#B8662AC8'])
    const glass = gradient(surface, [-0.2, 0, 0.2, 0], ['#FFFFFF90', '#DDEBEA38', '#DDEBEA28', '#FFFFFF68'])
    line(surface, metal, 0.018, 'M-.15-.72C-.24-1.08.24-1.08.15-.72')
    box(surface, evening ? flame : glass, -0.205, -0.66, 0.41, 0.58, 0.03)
    const wax = gradient(surface, [0, -0.33, 0, -0.08], evening ? ['#FFF0C8', '#E09A4C'] : ['#FBF5E6', '#D8CCB2'])
    box(surface, wax, -0.07, -0.33, 0.14, 0.25, 0.02)
    if (evening) shape(surface, '#FFFFFF', 'M0-.34C-.06-.36-.03-.44 0-.52C.03-.44.06-.36 0-.34')
    // These posts come after the pane to hide its upright edges: the pane ends at .205, and a
    // stroke of .026 around .21 covers .197 to .223.
    line(surface, metal, 0.026, 'M-.21-.66V-.08M.21-.66V-.08')
    line(surface, metal, 0.012, 'M-.125-.66V-.08M.125-.66V-.08')
    shape(surface, metal, 'M-.25-.64V-.68Q-.1-.73-.07-.8H.07Q.1-.73.25-.68V-.64Q0-.62-.25-.64')
    dab(surface, metal, 0, -0.81, 0.09, 0.025)
    shape(surface, metal, 'M-.235-.11Q0-.08.235-.11L.255-.025Q0 .02-.255-.025')
  },
}

/**
 * The texture's y runs down, hence `-q.y`. The floor of 1e-3 keeps the division finite where there
 * is no paint. In the evening white grows 2.6 times as bright while dark metal hardly changes, so
 * the flame glows and the frame does not.
 */
export const LANTERN = /* glsl */ `
/** q is from its foot, y up, in its own heights. The colour is not multiplied by the cover. */
vec4 lanternAt(vec2 q) {
  vec4 paint = lantern(vec2(q.x, -q.y));
  return vec4(paint.rgb / max(paint.a, 1e-3) * (1. + 1.6 * evening * luma(paint.rgb)), paint.a);
}`

/**
 * Straight ahead is -y, so a ray of (0, -1, 0) is at (0, 0) degrees. A star keeps .2 of its cell's
 * width from the borders, which lets `stars` look at one cell only. `sky` takes a second sample of
 * the cloud higher up and to the left: where that is thinner, the point is lit. `ripples` sums
 * waves of 3, 9, 27 and 81, and drops those too small for the pixel: size 3 is whole up to a px of
 * .6 and gone at 1.5.
 */
export const OUTDOORS = /* glsl */ `
const vec3 FLAME = vec3(1., .68, .38), MOONLIGHT = vec3(.3, .44, .85), SUNLIGHT = vec3(.66, .6, .46), SKYLIGHT = vec3(.42, .45, .58);
/** The tilt looks down, which draws out what stands at the horizon. */
const float UPRIGHT_STRETCH = 1.2;

vec2 degreesOf(vec3 ray) { return degrees(vec2(atan(ray.x, -ray.y), -asin(ray.z))); }
/** Where the panorama shows a point of the ground. */
vec2 degreesAt(vec2 p) { return degreesOf(normalize(vec3(p, 0.) - panoramaEye)); }
vec3 mood(int day, int night) { return rgb(evening > .5 ? night : day); }
vec3 over(vec3 below, vec4 paint, vec3 tint) { return below * (1. - paint.a) + paint.rgb * tint; }
float spot(vec2 from, vec2 radii) { return exp(-dot(from / radii, from / radii)); }
/** The light of a lamp over the ground, 1 at the origin. */
float lampPool(vec2 p, vec3 lamp) { return lampOnGround(p, lamp) / lampOnGround(vec2(0.), lamp); }

float stars(vec2 at) {
  vec2 cell = floor(at / .9);
  float size = pow(hash(cell, 3.), 7.);
  return (.04 + size) * step(.5, hash(cell, 9.)) * spot(at - (cell + .2 + .6 * hash2(cell, 4.)) * .9, vec2(.04 + .03 * size));
}

vec3 moon(vec2 from, float radius) {
  from.y *= UPRIGHT_STRETCH;
  float face = inside(length(from) - radius, .05) * (.7 + .5 * fbm(from * 1.8 / radius, 3, 2.));
  return vec3(1., .94, .78) * face + vec3(.1, .12, .17) * exp(-length(from) / (2.2 * radius));
}

/** Clouds grow flatter towards the horizon and are lit from above. */
vec3 sky(vec2 at, vec3 low, vec3 middle, vec3 high, vec3 cloud) {
  float up = max(-at.y, 0.);
  vec3 colour = mix(mix(low, middle, 1. - exp(-up / 3.)), high, ramp(2., 18., up)) + evening * stars(at) * ramp(2., 7., up);
  vec2 q = vec2(at.x * .11, 2.6 * log(up + 2.5));
  float mass = fbm(q, 5, 21.), above = fbm(q + vec2(-.05, .16), 3, 21.);
  vec3 shaded = mix(mix(cloud, middle, .4), cloud, ramp(-.06, .08, mass - above));
  return mix(colour, shaded, .9 * ramp(.54, .7, mass) * ramp(.3, 2.5, up));
}

/** The slope of small waves. */
vec2 ripples(vec2 p, float px) {
  vec2 slope = vec2(0.);
  for (float size = 3.; size < 100.; size *= 3.) {
    vec2 q = p / size * vec2(.5, 1.);
    slope += fine(size, 2. * px) * (vec2(noise(q, size), noise(q + 40., size)) - .5);
  }
  return slope;
}`
