// Evening clouds, lit from below, above roofs and wires.
const vec2 SUN = vec2(.1, -.36);

float cloud(vec2 p) {
  p += .35 * vec2(clouded(p * 1.3, 3), clouded(p * 1.3 + 9., 3));
  return clouded(p, 7) + .22 * (noise(p * .35 + 3.) - .5);
}

vec3 evening(vec2 p) {
  float high = p.y + .42, near = length((p - SUN) * vec2(.7, 1.5));
  vec3 colour = mix(vec3(1.05, .42, .13), vec3(.5, .33, .3), ramp(0., .36, high));
  colour = mix(colour, vec3(.085, .15, .3), ramp(.15, .95, high));
  colour += vec3(1.6, .85, .25) * exp(-near * 5.5);

  vec2 above = vec2(p.x, 1.) / (high + .2);
  float wisps = clouded(turn(.5) * above * vec2(1.2, 4.5) + 2. * clouded(above, 3), 6);
  colour = mix(colour, vec3(.85, .5, .4), .45 * ramp(.5, .85, wisps));

  vec2 q = above * vec2(2.1, 2.5) + vec2(12.3, 4.6);
  float here = cloud(q), sunward = cloud(q + vec2(.02, .13));
  float lit = clamp(.42 + 4.2 * (here - sunward), 0., 1.) * (1. - .75 * ramp(.52, .74, here));
  vec3 glow = mix(vec3(1.9, .75, .2), vec3(1.15, .42, .27), ramp(.1, 1., near));
  vec3 shade = mix(vec3(.3, .13, .11), vec3(.1, .085, .14), ramp(.1, .7, high));
  return mix(colour, mix(shade, glow, lit), ramp(.44, .6, here) * ramp(.02, .2, high));
}

float box(vec2 p, vec2 centre, vec2 half_) { return step(max(abs(p.x - centre.x) - half_.x, abs(p.y - centre.y) - half_.y), 0.); }

// Gabled houses, and flat roofs with a tank; some have a chimney or an aerial.
float roofs(vec2 p, float width, float base, float seed) {
  vec3 lot = hash3(vec2(floor(p.x / width), seed));
  vec2 q = vec2(fract(p.x / width) - .5, (p.y - base) / width - .3 * lot.x);
  bool gabled = lot.y > .35;
  float solid = step(q.y, gabled ? min(.24 - .5 * abs(q.x), .1 + .2 * lot.z) : .06);
  solid += box(q, vec2(.5 * lot.z - .25, .14), gabled ? vec2(.03, .14) : vec2(.09, .07));
  if (lot.z > .55) {
    solid += box(q, vec2(-.1, .3), vec2(.004, .24));
    for (float i = 0.; i < 3.; i++) solid += box(q, vec2(-.1, .5 - .04 * i), vec2(.05 + .015 * i, .003));
  }
  return min(solid, 1.);
}

float pole(vec2 p, vec2 top, float scale) {
  vec2 q = (p - top) / scale;
  q.x += .015 * q.y;
  float solid = box(q, vec2(0, -.5), vec2(.006 - .006 * q.y, .5)) + box(q, vec2(.024, -.17), vec2(.015, .026));
  for (float i = 0.; i < 2.; i++) {
    solid += box(q, vec2(0, -.03 - .055 * i), vec2(.062, .003));
    solid += box(vec2(abs(abs(q.x) - .04), q.y), vec2(.015, -.021 - .055 * i), vec2(.003, .008));
  }
  return min(solid, 1.);
}

float wire(vec2 p, vec2 a, vec2 b, float sag) {
  float t = (p.x - a.x) / (b.x - a.x);
  return t < 0. || t > 1. ? 0. : step(abs(p.y - mix(a.y, b.y, t) + sag * 4. * t * (1. - t)), .0007);
}

// A round of leaves: its edge is ragged, and it has no holes.
float leaves(vec2 p, vec2 centre, float radius) {
  float edge = .3 * (noise(p * 70.) - .5) + .34 * (noise(p * 170.) - .5) + .2 * (noise(p * 360.) - .5);
  return step(length((p - centre) * vec2(.94, 1.08)), radius * (1. + edge));
}

float branch(vec2 p, vec2 from, vec2 to, float thick) {
  float along = clamp(dot(p - from, to - from) / dot(to - from, to - from), 0., 1.);
  return step(length(p - mix(from, to, along)), thick * (1. - .6 * along));
}

float tree(vec2 p) {
  vec2 foot = vec2(.535, -.5), fork = vec2(.53, -.375);
  float solid = branch(p, foot, fork, .0125) + branch(p, fork, vec2(.47, -.27), .008) + branch(p, fork, vec2(.53, -.22), .008);
  solid += branch(p, fork, vec2(.6, -.29), .007);
  solid += leaves(p, vec2(.5, -.19), .04) + leaves(p, vec2(.55, -.172), .041) + leaves(p, vec2(.597, -.212), .042);
  solid += leaves(p, vec2(.456, -.232), .042) + leaves(p, vec2(.52, -.235), .05) + leaves(p, vec2(.578, -.262), .05);
  solid += leaves(p, vec2(.63, -.268), .034) + leaves(p, vec2(.42, -.283), .034) + leaves(p, vec2(.472, -.29), .044);
  solid += leaves(p, vec2(.535, -.297), .04) + leaves(p, vec2(.606, -.32), .036) + leaves(p, vec2(.438, -.33), .026);
  return min(solid + leaves(p, vec2(.492, -.338), .024), 1.);
}

vec3 shoot(vec2 p) {
  vec3 colour = evening(p);
  colour = mix(colour, vec3(.4, .19, .15), .75 * step(p.y, -.41 + .13 * clouded(vec2(p.x * 2.2, 3.), 5)));
  colour = mix(colour, vec3(.12, .065, .065), roofs(p, .07, -.405, 3.));
  float dark = max(roofs(p + vec2(.05, 0), .19, -.47, 8.), tree(p));
  vec2 near = vec2(-.3, .03), far = vec2(.31, -.22);
  dark = max(dark, max(pole(p, near, 1.), pole(p, far, .45)));
  for (float i = 0.; i < 5.; i++) {
    vec2 hook = i < 4. ? vec2(mod(i, 2.) * .11 - .055, -.014 - .055 * floor(i / 2.)) : vec2(0, -.23);
    dark += wire(p, near + hook, far + .45 * hook, .035 + .006 * i);
    dark += wire(p, vec2(-.9, .2) + 1.6 * hook, near + hook, .05);
    dark += wire(p, far + .45 * hook, vec2(.75, -.33) + .2 * hook, .015);
  }
  colour = mix(colour, vec3(.014, .011, .016) + vec3(.09, .03, .01) * exp(-length(p - SUN) * 5.), min(dark, 1.));
  return colour * .85;
}
