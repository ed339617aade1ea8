// A latte with a heart in its foam, on a saucer with a spoon. Far behind it lies a book.
const float CUP = 1., COFFEE = 2., SPOON = 3., BOOK = 4.;

vec3 inBook(vec3 p) {
  p -= vec3(1.7, .2, 4.3);
  p.xz = turn(.5) * p.xz;
  return p;
}

vec2 things(vec3 p) {
  vec2 near = vec2(length(max(abs(inBook(p)) - vec3(1.9, .17, 1.3), 0.)) - .03, BOOK);
  float around = length(p - vec3(0, .3, 0)) - 1.9;
  if (around > .8) return nearer(near, vec2(around, CUP));
  vec3 q = p;
  q.xz = turn(.45) * q.xz;
  near = nearer(near, vec2(min(cup(q), plate(p, 1.62)), CUP));
  near = nearer(near, vec2(coffee(p), COFFEE));
  q = p - vec3(-.62, .23, -1.);
  q.xz = turn(.2) * q.xz;
  float scoop = carve(abs(egg(q - vec3(0, .04, 0), vec3(.33, .12, .2))) - .01, q.y - .02, .015);
  float stem = egg(q - vec3(1.02, .02 + .02 * q.x, 0), vec3(.8, .02, .035 + .035 * ramp(.6, 1.6, q.x))) * .8;
  return nearer(near, vec2(blend(scoop, stem, .04), SPOON));
}

Surface surface(vec3 p, float thing, inout vec3 normal) {
  if (thing == COFFEE) return latte(p.xz, normal);
  if (thing == SPOON) return Surface(vec3(.85, .66, .36), .92, 1., 0.);
  if (thing == BOOK) return Surface(abs(inBook(p).y) > .15 ? vec3(.13, .032, .022) * (.8 + .4 * noise(p * 30.)) : vec3(.75, .68, .55), .1, 0., 0.);
  // The glaze runs thin on the rims and has specks of iron.
  float r = length(p.xz);
  vec3 glaze = mix(vec3(.12, .22, .2), vec3(.19, .3, .26), noise(p * 3.));
  if (r < 1.05 && p.y > .9 && (r < .99 || p.y > 1.)) glaze = vec3(.82, .78, .7);
  glaze = mix(glaze, vec3(.42, .3, .17), ramp(1.56, 1.62, r) * step(p.y, .4));
  return Surface(glaze * (1. - .55 * ramp(.86, .93, noise(p * 42.))), .96, 0., .05);
}

vec3 shoot(vec2 film) {
  vec3 from, along;
  aim(film, vec3(0, 6.3, -5.3), vec3(.05, .75, -.05), 2.05, .17, from, along);
  return onTable(from, along);
}
