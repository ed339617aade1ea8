// Oat-coloured linen with the soft folds of a cloth that was put away, dried lavender, and a wooden button.

export const tile = /* glsl */ `
vec3 surface(vec2 uv) {
  vec2 threads = vec2(200.), drawn = uv + .005 * vec2(tiled(uv, vec2(5., 14.), 2, 1.), tiled(uv, vec2(14., 5.), 2, 2.));
  float slubs = ramp(.78, .98, tiled(drawn, vec2(12., 200.), 1, 3.)) + ramp(.8, .98, tiled(drawn, vec2(200., 12.), 1, 4.));
  vec3 flax = mix(rgb(0xBFB39B), rgb(0xC8BEA8), tiled(uv, vec2(6.), 3, 5.));
  return flax * mix(1., weave(drawn * threads, threads, 51.), .8) * (1. + .11 * slubs);
}`

/**
 * `level` is a grey around 0.5, which is what level cloth gets. It compares the height a little
 * further along the diagonal with that a little before, and `tanh` keeps even the steepest fold
 * between 0.26 and 0.74. The small term under the root rounds the crease, which would otherwise be
 * a sharp kink.
 */
export const overlays = {
  desk_linen_folds: /* glsl */ `
float height(vec2 uv) {
  vec2 drawn = uv + .1 * vec2(tiled(uv, vec2(2.), 2, 1.), tiled(uv, vec2(2.), 2, 2.));
  float wrinkles = tiled(vec2(drawn.x + drawn.y, drawn.x - drawn.y), vec2(6., 1.), 2, 3.) - .5;
  return .7 * tiled(drawn, vec2(3., 4.), 2, 4.) - .8 * sqrt(wrinkles * wrinkles + .002);
}
float level(vec2 uv) { return .5 + .24 * tanh((height(uv + .002) - height(uv - .002)) * 26.); }`,
}

/**
 * Eleven stems fan out around number 5, and the outermost are 8.75 shorter for it. Whatever lies
 * more than 5 from a stem's axis skips its 24 buds, which saves most of the work but would cut off
 * buds made much wider. Buds come in whorls of three: bud 7 is in whorl 2, in the middle, at size
 * 0.84. In the button, `abs(p)` folds the four quarters into one, so a single circle makes four
 * holes, and `max` with its negative cuts them out of the disc.
 */
export const props = {
  lavender: {
    solid: /* glsl */ `
Part part(vec2 at) {
  vec2 p = turn(.66) * (at - vec2(-15., 19.));
  Part top = NOTHING;
  for (float stem = 0.; stem < 11.; stem++) {
    vec2 q = turn((stem - 5.) * .062 + .03 * hash(stem, 1.)) * p - vec2((stem - 5.) * .3, 0.);
    float tall = 60. + 17. * hash(stem, 2.) - .35 * (stem - 5.) * (stem - 5.), lift = 1. + 2. * hash(stem, 3.);
    q.x -= .0012 * (hash(stem, 4.) - .5) * q.y * q.y;
    if (abs(q.x) > 5.) continue;
    float stalk = toSegment(q, vec2(0., 24. + 5. * hash(stem, 5.)), vec2(0., -tall)) - .55;
    put(top, stalk, lift + rounded(stalk, .55), mix(rgb(0x8C9670), rgb(0xA9A57E), hash(stem, 6.)), .05);
    for (float bud = 0.; bud < 24.; bud++) {
      vec2 own = vec2(stem, bud);
      float whorl = floor(bud / 3.), side = mod(bud, 3.) - 1., size = .75 + .045 * whorl;
      vec2 middle = vec2(side * 1.7 * size, -tall + whorl * (2.7 + .16 * whorl) + abs(side)) + hash2(own, 7.) - .5;
      float calyx = toEllipse(turn(side * .6) * (q - middle), vec2(1.15, 2.1) * size);
      vec3 violet = mix(rgb(0x6B5A9C), rgb(0xAB9BD0), hash(own, 8.));
      put(top, calyx, lift + 1.2 - .6 * abs(side) + rounded(calyx, 1.15 * size), violet, .03);
    }
  }
  for (float loop = 0.; loop < 4.; loop++) {
    float twine = toSegment(p, vec2(-3., loop * 1.5 - 1.5), vec2(3., loop * 1.5 - 2.4)) - .85;
    put(top, twine, 4.5 + rounded(twine, .85), rgb(0xB08F5E) * (.85 + .15 * sin(p.x * 4. + p.y * 4.)), 0.);
  }
  float bow = min(abs(toEllipse(turn(.5) * (p - vec2(8., -2.)), vec2(5.5, 3.))), toSegment(p + vec2(0., .8 * sin(p.x * .5)), vec2(3., 1.), vec2(14., 9.))) - .6;
  put(top, bow, 1.2 + rounded(bow, .6), rgb(0xB08F5E), 0.);
  return top;
}`,
  },
  button: {
    solid: /* glsl */ `
Part part(vec2 at) {
  vec2 p = turn(.4) * (at + vec2(.8, 1.2));
  float r = length(p), holes = length(abs(p) - 2.9) - 1.35;
  Part top = NOTHING;
  float height = .6 + rounded(r - 12.3, 1.8) + .9 * ramp(8., 9.6, r) - .8 * ramp(.8, 0., holes);
  put(top, max(r - 12.3, -holes), height, mix(rgb(0xC39764), rgb(0x7C5230), 1.3 * grain(p * .35, .02, 3.)), .25);
  return top;
}`,
  },
}
