// Light wood that many pupils have written on, a green pencil, an eraser and their doodles.

export const tile = /* glsl */ `
vec3 surface(vec2 uv) {
  vec3 wood = mix(rgb(0xD5BB94), rgb(0xA27D53), tiledWood(uv, 22., 11.));
  for (float i = 0.; i < 26.; i++) {
    vec2 p = turn(6.3 * hash(i, 3.)) * (fract(uv - hash2(vec2(i, 0.), 2.) + .5) - .5) * 512.;
    float reach = 6. + 30. * hash(i, 4.), bent = p.y + p.x * p.x * .012 * (hash(i, 5.) - .5);
    float line = inside(abs(bent) - .25, .45) * ramp(reach, reach * .4, abs(p.x)) * (.5 + .5 * noise(p * .8, i));
    wood = i < 11. ? mix(wood, rgb(0x55535A), .26 * line) : mix(wood, rgb(0xF3E3C6), .4 * line);
  }
  return wood;
}`

/**
 * Makes a doodle of pen strokes, each a flat list of numbers. `doodle` only adds to the surface's
 * current path: it neither begins nor strokes it and sets no colour or width.
 */
const strokes = (...lines) => ({
  doodle(surface) {
    // The first two numbers are the starting point, and every four after them a control point and
    // an end point. `[-19, -10, -10, -12, -1, -11]` starts at (-19, -10), is drawn towards (-10,
    // -12) and ends at (-1, -11).
    for (const [x, y, ...curve] of lines) {
      surface.moveTo(x, y)
      // Each curve goes on from the end of the last. The heart's outline has 18 numbers, thus four
      // curves. A list that leaves a group of fewer than four makes the call throw.
      for (let at = 0; at < curve.length; at += 4) surface.quadraticCurveTo(...curve.slice(at, at + 4))
    }
  },
})

/**
 * The pencil's point is a cone that starts at x -77 and meets the six-sided body. Paint shows
 * where the cone would be higher than the facets: from about x -56.6 along the middle, but only
 * from -53.5 at the edge of the top facet, which gives the scalloped border. Before x -69 the cone
 * is lead. `max` keeps the root from a negative number beside the cone. The eraser's far end is
 * rounder and smudged, since the sleeve leaves it bare.
 */
export const props = {
  pencil: {
    solid: /* glsl */ `
Part part(vec2 at) {
  vec2 p = turn(-.345) * at + vec2(1., 1.5);
  Part top = NOTHING;
  float side = abs(p.y), cone = (p.x + 77.) * .235;
  float facets = min(4.8, (5.5 - side) * 1.73), turned = sqrt(max(cone * cone - side * side, 0.));
  float outline = max(side - min(5.5, cone), p.x - 76.), end = min(1., .4 + (76. - p.x) * .5);
  vec3 paint = p.x > 68. ? rgb(0x1F3F31) : abs(p.x - 66.) < .9 ? rgb(0xD9BC72) : rgb(0x2F7655);
  // The maker's mark is worn to a few dashes.
  if (side < 1.1 && p.x > 22. && p.x < 56. && noise(p * vec2(.9, .7), 3.) > .48) paint = mix(paint, rgb(0xD9BC72), .75);
  if (turned > facets) put(top, outline, 4. + facets * end, paint, .45);
  else if (p.x < -69.) put(top, outline, 4. + turned, rgb(0x38383E), .6);
  else put(top, outline, 4. + turned, rgb(0xE8C9A0) * (.85 + .25 * noise(p * vec2(.2, 2.), 1.)), .05);
  return top;
}`,
  },
  eraser: {
    solid: /* glsl */ `
Part part(vec2 at) {
  vec2 p = turn(.5) * (at - vec2(-2., -4.));
  Part top = NOTHING;
  float rubber = toBox(p, vec2(17., 9.), p.x < 0. ? 5.5 : 1.5), sleeve = toBox(p - vec2(5.5, 0.), vec2(11., 9.4), .5);
  vec3 smudged = mix(rgb(0xF4F1E8), rgb(0x8F8D90), .55 * ramp(-11., -18., p.x) * noise(p * .5, 2.));
  put(top, rubber, 4. + rounded(rubber, p.x < 0. ? 3. : 1.5), smudged, .03);
  put(top, sleeve, 6.2 + rounded(sleeve, 1.), abs(p.y) < 2.6 ? rgb(0xF2EEE2) : abs(p.y) < 3.6 ? rgb(0xE0A04A) : rgb(0x4672A8), .15);
  for (float i = 0.; i < 9.; i++) {
    vec2 q = turn(6.3 * hash(i, 1.)) * (at - vec2(-10., 14.) - (hash2(vec2(i), 5.) - .5) * vec2(22., 11.));
    float crumb = toSegment(q + vec2(0., .12 * q.x * q.x), vec2(-1.8 * hash(i, 2.) - .2, 0.), vec2(1., 0.)) - .55;
    put(top, crumb, .3 + rounded(crumb, .55), rgb(0xC4C1BC), 0.);
  }
  return top;
}`,
  },
  'doodle-tally': strokes(
    [-19, -10, -10, -12, -1, -11],
    [-10, -11, -9, 0, -10, 10],
    [-10, -1, -6, -1, -2, -2],
    [-16, -3, -16, 3, -16, 10],
    [-20, 11, -10, 9, 1, 10],
    [4, -10, 12, -11, 20, -11],
    [12, -10, 13, 0, 12, 10],
    [12, -1, 16, -1, 20, -2],
  ),
  'doodle-heart': strokes(
    [0, -6, -4, -17, -12, -13, -22, -4, 0, 15, 21, -3, 13, -13, 5, -18, -1, -4],
    [-9, -3, -6, -6, -5, -8],
    [-7, 2, -2, -2, 7, -10],
    [-3, 6, 3, 0, 11, -7],
  ),
  'doodle-star': strokes([-7, 11, -4, 0, 0, -12, 4, 0, 8, 11, -2, 3, -11, -3, 0, -4, 11, -4, 2, 3, -8, 12]),
  'doodle-smile': strokes(
    [2, -12, -11, -13, -12, 0, -11, 12, 0, 12, 12, 11, 12, -1, 11, -12, -3, -12],
    [-4, -5, -4, -3, -4, -1],
    [4, -5, 4, -3, 4, -2],
    [-6, 3, 0, 10, 7, 2],
  ),
}
