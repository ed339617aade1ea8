// A slice of strawberry cake on a plate, with crumbs and a fork. Behind it stands a coffee.
const float CAKE = 1., CREAM = 2., BERRY = 3., PLATE = 4., CRUMB = 5., FORK = 6., CUP = 7., COFFEE = 8.;
const vec3 CUP_AT = vec3(2.75, 0, 3.5);
const float LENGTH = 2.35, HEIGHT = 1.2;

// From the tip of the slice along its middle.
vec3 inSlice(vec3 p) {
  p -= vec3(1.2, .1, -.28);
  p.xz = turn(PI + .36) * p.xz;
  return p;
}

vec3 inBerry(vec3 q) {
  q -= vec3(1.5, HEIGHT + .36, 0);
  q.xy = turn(.3) * q.xy;
  return q;
}

float sponge(vec3 q) {
  float y = q.y + .05 * (noise(q.xz * 4.) - .5) + .025 * (noise(q * 17.) - .5);
  return ramp(.135, .12, min(abs(y - .11), min(abs(y - .56) + .015, abs(y - .99) + .025))) * ramp(LENGTH - .08, LENGTH - .1, length(q.xz));
}

// The distance to the nearest seed, in rows that are set against each other.
float seed(vec3 b) {
  vec2 at = vec2(atan(b.z, b.x) / PI * 7., b.y * 12.);
  at.x += .5 * floor(at.y);
  return length((fract(at) - .5) * vec2(1.5, 1));
}

vec2 things(vec3 p) {
  vec3 c = p - CUP_AT;
  float around = length(c - vec3(0, .4, 0)) - 1.7;
  vec2 near = around > .8 ? vec2(around, CUP) : nearer(vec2(min(cup(c), plate(c, 1.5)), CUP), vec2(coffee(c), COFFEE));
  around = length(p) - 2.5;
  if (around > .8) return nearer(near, vec2(around, PLATE));
  near = nearer(near, vec2(plate(p, 1.95), PLATE));

  vec3 q = inSlice(p);
  float slice = carve(dot(vec2(q.x, abs(q.z)), vec2(-.33, .944)), length(q.xz) - LENGTH, .08);
  slice = carve(slice, q.y - HEIGHT, .09);
  if (slice < .08) {
    float baked = sponge(q);
    slice = .75 * (slice + baked * (.002 + .018 * noise(q * 21.)) + .022 * noise(q * vec3(2.5, 6, 5)) - .015);
  }
  near = nearer(near, vec2(slice, CAKE));

  vec3 d = vec3(q.x - 1.98, q.y - HEIGHT, abs(q.z) - .33);
  float piped = length(d * vec3(1, .85, 1) - vec3(0, .04, 0)) - .23 + .13 * max(d.y, 0.) * ramp(.0, .2, length(d.xz));
  piped += .022 * sin(8. * atan(d.z, d.x) + d.y * 14.) * ramp(0., .12, length(d.xz));
  float bed = egg(q - vec3(1.5, HEIGHT, 0), vec3(.34, .13, .32)) + .018 * sin(9. * atan(q.z, q.x - 1.5));
  near = nearer(near, vec2(.7 * min(piped, bed), CREAM));

  vec3 b = inBerry(q);
  float berry = egg(b, vec3(.27 - .2 * clamp(b.y, -.15, .4), .36, .27 - .2 * clamp(b.y, -.15, .4)));
  if (berry < .05) berry += .011 * ramp(.5, .1, seed(b));
  near = nearer(near, vec2(.8 * berry, BERRY));

  vec3 lot = hash3(floor(p.xz * 5.));
  vec3 k = vec3((fract(p.xz * 5.) - .3 - .4 * lot.xy) / 5., p.y - .11);
  bool crumbled = lot.z > .55 && length((floor(p.xz * 5.) + .5) / 5. - vec2(.45, -.65)) < .75;
  if (crumbled && p.y < .3) near = nearer(near, vec2(.7 * (length(k) - .04 * lot.x * lot.x - .028 * noise(p * 40.)), CRUMB));

  vec3 f = p - vec3(-.75, .2, -1.2);
  f.xz = turn(.12) * f.xz;
  f.y -= .035 * f.x + .05 * sin(f.x * 3. - 2.) * ramp(1.5, .3, f.x);
  float wide = mix(.135, .035, ramp(.45, .8, f.x)) + .045 * ramp(1., 2.4, f.x);
  float fork = carve(carve(abs(f.z) - wide, abs(f.x - 1.2) - 1.3, .08), abs(f.y) - .016, .025);
  fork = max(fork, min(.024 + .014 * ramp(.3, -.1, f.x) - abs(abs(f.z) - .052), .38 - f.x));
  return nearer(near, vec2(.8 * fork, FORK));
}

const vec3 WHIPPED = vec3(.86, .8, .69), BAKED = vec3(.82, .58, .24);

Surface cut(vec3 q, inout vec3 normal) {
  float baked = sponge(q), pores = ramp(.55, .85, noise(q * 34.)) + .5 * ramp(.5, .9, noise(q * 75.));
  vec3 colour = mix(WHIPPED, mix(BAKED, vec3(.5, .26, .06), .45 * pores + .5 * ramp(.06, 0., q.y)), baked);
  normal = normalize(normal + baked * .6 * (vec3(noise(q * 50.), noise(q * 50. + 3.), noise(q * 50. + 6.)) - .5));

  // Halved berries in the two layers of cream: red skin, pale heart, and rays between.
  float layer = step(.56, q.y), along = length(q.xz) / .5 + layer * .45;
  vec3 lot = hash3(vec2(floor(along), layer));
  vec2 h = turn(.35 * (lot.x - .5)) * vec2((fract(along) - .5) * .5, q.y - mix(.345, .785, layer));
  h /= vec2(.17 + .05 * lot.y, .092 + .1 * h.x * sign(lot.z - .5));
  float r = length(h) + .14 * (noise(q * 14.) - .5), inside = step(length(q.xz), LENGTH - .12);
  vec3 flesh = mix(vec3(.88, .5, .4), vec3(.62, .02, .015), ramp(.05, .85, r + .14 * sin(atan(h.y, h.x) * 13.)));
  colour = mix(colour, vec3(.85, .42, .38), .5 * ramp(1.25, 1., r) * inside * (1. - baked));
  float berry = ramp(1.03, .97, r) * inside;
  return Surface(mix(colour, flesh, berry), mix(.12 * (1. - baked), .7, berry), 0., .55);
}

Surface surface(vec3 p, float thing, inout vec3 normal) {
  if (thing == CAKE) return cut(inSlice(p), normal);
  if (thing == CREAM) return Surface(WHIPPED, .15, 0., .55);
  if (thing == CRUMB) return Surface(BAKED, 0., 0., .5);
  if (thing == FORK) return Surface(vec3(.85, .66, .36), .9, 1., 0.);
  if (thing == COFFEE) return latte((p - CUP_AT).xz, normal);
  if (thing == CUP) return Surface(vec3(.75, .71, .63), .95, 0., .1);
  if (thing == PLATE) return Surface(mix(vec3(.24, .33, .35), vec3(.45, .33, .2), ramp(1.89, 1.95, length(p.xz))) * (1. - .4 * ramp(.86, .93, noise(p * 38.))), .9, 0., 0.);
  vec3 b = inBerry(inSlice(p));
  vec3 skin = mix(vec3(.46, .008, .008), vec3(.68, .06, .02), ramp(.1, -.3, b.y) * .7 + .3 * noise(b * 9.));
  return Surface(mix(skin, vec3(.7, .45, .08), ramp(.2, .12, seed(b))), .9, 0., .4);
}

vec3 shoot(vec2 film) {
  vec3 from, along;
  aim(film, vec3(.4, 4.2, -7.2), vec3(0, .88, -.4), 2.15, .14, from, along);
  return .9 * onTable(from, along);
}
