// Oiled walnut, a latte on its saucer, the ring that another cup left, and two beans.

export const tile = /* glsl */ `
vec3 surface(vec2 uv) {
  vec3 pale = mix(rgb(0x926A48), rgb(0x8A6040), tiled(uv, vec2(1., 4.), 2, 20.));
  return mix(pale, rgb(0x43291A), clamp(1.45 * tiledWood(uv, 14., 21.) - .12, 0., 1.));
}`

/**
 * A `solid` prop declares `part`, built up from shapes with heights, while a `flat` one declares
 * `stain`, a colour with its opacity. The coffee is assigned last, within a radius of 34.2, and
 * replaces whatever the cup's shapes left there, so it has to stay behind them. The stain is two
 * rings, the second shifted and at 0.45 of the strength; their sum is capped at 1 before it
 * becomes opacity. In `bean`, `max` keeps the base of `pow` from going negative outside the
 * outline, where the result would be undefined.
 */
export const props = {
  'coffee-cup': {
    solid: /* glsl */ `
vec3 latte(vec2 p) {
  float r = length(p);
  vec2 q = turn(.5) * p + 1.2 * vec2(noise(p * .12, 1.), noise(p * .12, 2.)) - .6;
  // A heart, poured in rings and drawn through.
  vec2 h = vec2(q.x, (q.y - 9. + sqrt(abs(q.x) * 9. + .3)) * 1.12);
  float size = length(h), milk = inside(size - 19., 1.);
  milk *= 1. - .62 * ramp(.55, 1., sin(size * 1.35 + 1.)) * ramp(6., 10., size);
  milk *= 1. - .5 * inside(abs(q.x) - .25, .6) * ramp(8., -12., q.y);
  vec3 crema = mix(rgb(0xC9935B), rgb(0x8A4F26), ramp(17., 35., r) * (.6 + .6 * fbm(p * .15, 3, 4.)));
  return mix(crema, rgb(0xFAF0DE), max(milk, .22 * inside(size - 20., 4.))) * (.95 + .08 * noise(p * 1.6, 5.));
}
Part part(vec2 at) {
  vec2 p = at + vec2(2., 3.);
  float r = length(p);
  vec3 china = rgb(0xF3EFE7);
  Part top = NOTHING;
  put(top, r - 60., 2. + 5. * ramp(38., 62., r) + rounded(r - 60., 1.6), abs(r - 55.5) < .5 ? rgb(0x6F8F86) : china, .5);
  float handle = toSegment(p, vec2(33., 17.), vec2(48., 25.)) - 4.6;
  put(top, handle, 13. + rounded(handle, 4.6), china, .6);
  float rim = abs(r - 38.6) - 1.9;
  put(top, rim, 21. + rounded(rim, 1.9), china, .7);
  put(top, r - 38., 17. + 4. * ramp(33., 39., r), mix(rgb(0xC79C6E), china, ramp(34.2, 35.4, r)), .4);
  if (r < 34.2) top = Part(17., latte(p), .04);
  return top;
}`,
  },
  'ring-stain': {
    flat: /* glsl */ `
float ring(vec2 p, float seed) {
  vec2 way = normalize(p);
  float wet = ramp(.22, .75, noise(way * 1.3 + 5., seed)), width = .3 + 2. * wet;
  float off = abs(length(p) - 32. - 1.2 * noise(way * 3. + 9., seed + 1.)) - width;
  // Coffee dries darkest at its edge.
  return inside(off, .4) * (.45 + .55 * ramp(-1.1, 0., off)) * ramp(0., .25, wet);
}
vec4 stain(vec2 p) {
  float drop = length(p - vec2(31., 29.)) - 2.2;
  float all = ring(p + 2.5, 1.) + .45 * ring(p - vec2(3., 2.), 7.) + inside(drop, .4) * (.5 + .4 * ramp(-1., 0., drop));
  return vec4(rgb(0x2A150A), min(1., all) * (.42 + .2 * noise(p * .7, 3.)));
}`,
  },
  beans: {
    solid: /* glsl */ `
void bean(inout Part top, vec2 p, float seed) {
  float size = length(p / vec2(7.4, 5.3)), cleft = abs(p.y - .55 * sin(p.x * .5 + seed));
  float height = 1. + 3.8 * pow(max(1. - size * size, 0.), .45) - 1.1 * ramp(1.1, 0., cleft) + .12 * noise(p * 1.3, seed);
  vec3 roast = mix(rgb(0x5E3820), rgb(0x3B2112), noise(p * .4, seed));
  put(top, size - 1., height, cleft < .3 ? rgb(0xB08654) : roast * (.4 + .6 * ramp(.2, 1., cleft)), .4);
}
Part part(vec2 p) {
  Part top = NOTHING;
  bean(top, turn(.55) * (p - vec2(-8.3, -1.6)), 1.);
  bean(top, turn(-.5) * (p - vec2(6.8, -.4)), 4.);
  return top;
}`,
  },
}
