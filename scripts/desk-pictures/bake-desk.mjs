// Makes the pictures of a desk. Its module exports
// - `tile`: GLSL that defines `vec3 surface(vec2 uv)`, the linear colour of a square that repeats;
// - `overlays`, by asset: GLSL that defines `float level(vec2 uv)`, a grey round 0.5 that repeats;
// - `props`, by id: `{ solid }`, GLSL that defines `Part part(vec2 p)`, p in pixels from the middle of the footprint;
//   or `{ flat }`, which defines `vec4 stain(vec2 p)`; or `{ doodle(surface) }`, which adds lines to a path in those pixels.
import { checkMean, checkWraps } from './checks.mjs'
import { canvasOf, paintTextures, releaseTextures, savePicture, shade, textureOf } from './shader.mjs'

/**
 * Bakes a theme's tile, its overlays and then its props, one after the other. Each piece of GLSL
 * from the desk's module is joined with a `picture` function that turns its result into a pixel;
 * `shade` draws that and the canvas made of it is saved. Props are drawn at this many pixels for
 * each unit of their footprint, and a solid one takes two passes, heights first.
 */
const PROP_SCALE = 3

export async function bakeDesk(theme, { tile, overlays, props }) {
  const surface = await bakeTile(
    theme.tile,
    1024,
    `${WOOD}${tile} vec4 picture(vec2 uv) { return vec4(display(surface(uv)), 1.); }`,
  )
  // `bakeTile` answers its canvas for this comparison with the day's desk colour; overlays get
  // only the check of their edges.
  checkMean(theme.tile, surface, theme.day.tokens.desk)
  for (const { asset } of theme.overlays)
    await bakeTile(asset, 512, `${overlays[asset]} vec4 picture(vec2 uv) { return vec4(vec3(level(uv)), 1.); }`)
  for (const prop of theme.props) await savePicture(prop.asset, canvasOf(propPicture(prop, props[prop.id])), 0.92)
}

/**
 * The edges are checked before the picture is saved.
 */
async function bakeTile(name, size, glsl) {
  const canvas = canvasOf(shade({ width: size, height: size, glsl }))
  checkWraps(name, canvas)
  await savePicture(name, canvas, 0.9)
  return canvas
}

/**
 * `years` must be a whole number. One tile further down, `across * years` has grown by `years`,
 * and `fract` hides only whole steps: 6 closes without a seam, while 6.5 would break a ring in
 * half at the edge. `late` climbs slowly through a year and drops quickly at its end, which gives
 * each ring its sharp side.
 */
const WOOD = /* glsl */ `
/** Sawn wood that repeats, with so many years across it: 0 is its light wood and 1 its dark. */
float tiledWood(vec2 uv, float years, float seed) {
  float across = uv.y + .1 * tiled(uv, vec2(1., 3.), 2, seed) + .012 * tiled(uv, vec2(3., 12.), 2, seed + 1.);
  vec2 along = vec2(uv.x, across);
  float year = fract(across * years + 2.5 * tiled(along, vec2(1., 7.), 2, seed + 2.));
  float late = ramp(.1, .88, year) * ramp(1., .88, year) * (.35 + .9 * tiled(along, vec2(2., 14.), 2, seed + 3.));
  float fibres = tiled(along, vec2(5., 150.), 3, seed + 4.);
  float pores = ramp(.68, .9, tiled(along, vec2(44., 420.), 1, seed + 5.)) * (.3 + late);
  return .3 * late * late + .42 * tiled(along, vec2(1., 9.), 3, seed + 6.) + .36 * fibres + .2 * pores - .05;
}`

/**
 * `NOTHING` lies at -1, so that even a part of height 0 replaces it and a negative height can mean
 * bare desk. Of two parts at the same height the first one put stays. With a radius of 2,
 * `rounded` gives 0 at the outline, about 1.73 one unit inside, and 2 from two units inwards.
 */
const PART = /* glsl */ `
struct Part { float height; vec3 colour; float gloss; };
const Part NOTHING = Part(-1., vec3(0.), 0.);
/** Adds a part where its signed distance is below 0 and nothing lies higher. */
void put(inout Part top, float outside, float height, vec3 colour, float gloss) {
  if (outside < 0. && height > top.height) top = Part(height, colour, gloss);
}
/** The height of an edge that is rounded with this radius. */
float rounded(float outside, float radius) { float rest = max(radius + outside, 0.); return sqrt(max(radius * radius - rest * rest, 0.)); }`

/**
 * Red holds the height and green whether there is a part at all. The shadows need both, because
 * bare desk and a part of height 0 have the same red.
 */
const HEIGHTS = /* glsl */ `
vec4 picture(vec2 uv) { float height = part((uv - .5) * footprint).height; return vec4(max(height, 0.), step(0., height), 0., 1.); }`

// Lit softly and from nearly above: the desk's own light is laid over it later.
const SOLID = /* glsl */ `
float shadeAt(vec2 p, float level) {
  float hidden = 0.;
  for (float i = 0.; i < 48.; i++) {
    float far = pow((i + .5) / 48., 1.4) * 7.;
    vec2 other = heightsSoft(p + turn(i * 2.4) * vec2(far, 0.) - far * vec2(.2, .32), .3 + .35 * far).rg;
    hidden += other.g * clamp((other.r - level - .3) / (.6 * far + .6), 0., 1.);
  }
  return hidden / 48.;
}
vec4 picture(vec2 uv) {
  vec2 p = (uv - .5) * footprint, margin = footprint / 2. - abs(p);
  Part top = part(p);
  if (top.height < 0.) return vec4(.1, .07, .05, .72 * shadeAt(p, 0.) * ramp(0., 2.5, min(margin.x, margin.y)));
  vec2 slope = (vec2(part(p + vec2(.02, 0.)).height, part(p + vec2(0., .02)).height) - top.height) / .02;
  vec3 normal = normalize(vec3(-clamp(slope, -5., 5.), 1.)), toLight = normalize(vec3(-.42, -.55, .72));
  float open = 1. - .75 * shadeAt(p, top.height + .8 * min(length(slope), 3.));
  float light = (.42 * (.6 + .4 * normal.z) + .78 * max(dot(normal, toLight), 0.)) * open;
  float glint = pow(max(dot(normal, normalize(toLight + vec3(0., 0., 1.))), 0.), 8. + 70. * top.gloss);
  return vec4(display(top.colour * light + top.gloss * .55 * glint * open), 1.);
}`

/**
 * Closes any code that defines `stain`, a module's own or the pencil's. Only the colour goes
 * through `display`; the alpha passes as it is.
 */
const FLAT =
  'vec4 picture(vec2 uv) { vec4 mark = stain((uv - .5) * footprint); return vec4(display(mark.rgb), mark.a); }'

/**
 * Only the alpha of the drawn lines is read, so the colour a doodle strokes with has no effect.
 * Noise shifts the place where the lines are looked up and thins them like uneven pressure and
 * rough paper; a faint blurred copy adds the smear. The alpha stops at .85, so the desk shows
 * through even the darkest stroke.
 */
const PENCIL = /* glsl */ `
vec4 stain(vec2 p) {
  vec2 shaky = p + .7 * vec2(noise(p * .3, 1.), noise(p * .3, 2.)) - .35;
  float pressure = .55 + .45 * noise(p * .16, 3.), tooth = .5 + .7 * noise(p * vec2(1.1, 2.6), 4.);
  return vec4(rgb(0x45444B), min(.85, lines(shaky).a * pressure * tooth + .12 * linesSoft(p, 2.5).a));
}`

/**
 * A footprint of 40 by 25.5 becomes a picture of 120 by 77 pixels. `flat` is tried before `solid`,
 * and what has neither must have a `doodle`.
 */
function propPicture({ footprint }, { solid, flat, doodle }) {
  const [width, height] = footprint.map((side) => Math.round(side * PROP_SCALE))
  // The footprint as left, top, right and bottom round its middle: 40 by 20 gives -20, -10, 20,
  // 10.
  const rect = [-1, -1, 1, 1].map((sign, index) => (sign * footprint[index % 2]) / 2)
  // Takes over the textures it is given and releases them after drawing, so they can't be used for
  // a second picture.
  const render = (glsl, textures = {}) => {
    const picture = shade({ width, height, glsl, textures, uniforms: { footprint }, samples: 3 })
    releaseTextures(textures)
    return picture
  }
  if (flat) return render(flat + FLAT)
  // The inner pass draws the heights alone. The outer one reads them as a texture under the same
  // `rect`, so that shadows can look up blurred heights around a point.
  if (solid) return render(PART + solid + SOLID, { heights: textureOf(render(PART + solid + HEIGHTS), rect) })
  const paint = (surface) => {
    // The line style is set before the doodle runs, which may thus change it. The stroke comes
    // afterwards, so a doodle need only add to the path.
    doodle(Object.assign(surface, { lineWidth: 1.25, lineCap: 'round', lineJoin: 'round' }))
    surface.stroke()
  }
  return render(PENCIL + FLAT, paintTextures({ lines: { rect, scale: 8, paint } }))
}
