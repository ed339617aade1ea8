// A mat of green felt, a ginkgo leaf that was dried in a book, and a brass clip.

export const tile = /* glsl */ `
vec3 surface(vec2 uv) {
  // Fibres in four directions, each of which repeats on the square.
  vec2 bent = uv + .012 * vec2(tiled(uv, vec2(36.), 2, 1.), tiled(uv, vec2(36.), 2, 2.)), slanted = vec2(bent.x + bent.y, bent.x - bent.y);
  vec4 fibres = vec4(tiled(bent, vec2(60., 420.), 1, 3.), tiled(bent, vec2(420., 60.), 1, 4.), tiled(slanted, vec2(40., 300.), 1, 5.), tiled(slanted, vec2(300., 40.), 1, 6.));
  float nap = dot(pow(fibres, vec4(3.)), vec4(.25));
  return mix(rgb(0x3A5645), rgb(0x6F9079), .72 * nap + .16 * tiled(uv, vec2(28.), 3, 7.));
}`

/**
 * The leaf is drawn in polar form from its foot, with angle 0 along its middle; a narrow dip of 8
 * in `edge` near that angle makes the split. The clip is the nearest of three half circles and
 * four straight pieces, less 0.8 for the wire's radius. `bend` answers 99 on its open side so that
 * `min` passes it over. The pieces meet only while their numbers agree: the half circle around y
 * -1.1 with radius 4.3 ends at 3.2 and -5.4, just where two of the straight pieces lie.
 */
export const props = {
  ginkgo: {
    solid: /* glsl */ `
Part part(vec2 at) {
  vec2 p = turn(-.55) * at - vec2(0., 6.);
  float r = length(p), angle = atan(p.x, -p.y);
  float edge = 23.5 - 2.2 * angle * angle + 1.3 * noise(vec2(angle * 7., 0.), 1.) - 8. * ramp(.1, 0., abs(angle + .04));
  float blade = max(r - edge, (abs(angle) - (.55 + .62 * ramp(0., 17., r))) * r - .7);
  float veins = sin(angle * 58. + 2. * noise(p * .2, 2.)) * ramp(3., 12., r);
  vec3 yellow = mix(rgb(0xEDC94A), rgb(0xD6A030), fbm(p * .12, 3, 3.)) * (.96 + .05 * veins);
  Part top = NOTHING;
  put(top, blade, 1. + .03 * veins + .035 * r * sin(angle * 5. + 1.) * .6 + .03 * r, mix(yellow, rgb(0xA8722A), .6 * ramp(-2., 0., r - edge)), .06);
  float stalk = max(abs(p.x - .016 * p.y * p.y) - .75, abs(p.y - 8.) - 10.);
  put(top, stalk, .6 + rounded(stalk, .75), rgb(0xC29A3C), .1);
  return top;
}`,
  },
  'paper-clip': {
    solid: /* glsl */ `
/** Half a circle that bulges to the side given. */
float bend(vec2 p, vec2 middle, float radius, float side) { return (p.x - middle.x) * side > 0. ? abs(length(p - middle) - radius) : 99.; }
Part part(vec2 at) {
  vec2 p = turn(.08) * (at + vec2(.4, .7));
  float wire = min(bend(p, vec2(16.5, 0.), 5.4, 1.), min(bend(p, vec2(-17.5, -1.1), 4.3, -1.), bend(p, vec2(9., .1), 3.1, 1.)));
  wire = min(wire, min(toSegment(p, vec2(-11., 5.4), vec2(16.5, 5.4)), toSegment(p, vec2(-17.5, -5.4), vec2(16.5, -5.4))));
  wire = min(wire, min(toSegment(p, vec2(-17.5, 3.2), vec2(9., 3.2)), toSegment(p, vec2(-9., -3.), vec2(9., -3.)))) - .8;
  Part top = NOTHING;
  put(top, wire, .8 + rounded(wire, .8), rgb(0xD2A958) * (.8 + .4 * noise(p * .2, 1.)), .9);
  return top;
}`,
  },
}
