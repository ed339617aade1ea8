// A path under yellow trees in haze. The trees stand on planes, one behind the other.
float pathAt(float z) { return .0028 * z * z - .03 * z; }

vec3 haze(vec3 d) {
  return mix(vec3(.5, .42, .22), vec3(1.7, 1.45, .95), exp(-3.6 * length(d.xy - vec2(.07, .13))));
}

vec3 leafColour(float lot) {
  return lot < .75 ? mix(vec3(.68, .29, .012), vec3(.9, .55, .04), lot / .75) : mix(vec3(.55, .2, .02), vec3(.42, .4, .04), (lot - .75) * 4.);
}

// One leaf to a cell, turned its own way. Answers how far inside it the point is, and two numbers of its own.
vec3 leaf(vec2 p, float share) {
  vec3 lot = hash3(floor(p));
  vec2 q = turn(lot.x * 40.) * (fract(p) - .5 - .2 * (lot.yz - .5));
  float inside = (.14 + .16 * lot.y) * (1. - q.x * q.x / .18) - abs(q.y);
  return vec3(hash(floor(p) + 5.) < share ? inside : -1., lot.z, lot.y);
}

vec3 ground(vec2 p) {
  float aside = abs(p.x - pathAt(p.y)) + .7 * (clouded(p * 1.2, 3) - .5);
  vec3 colour = vec3(.2, .155, .115) * (.55 + .5 * clouded(p * 3., 4) + .35 * noise(p * 70.));
  colour = mix(colour, vec3(.07, .05, .015), ramp(1., 1.5, aside));
  float share = mix(.035, .9, ramp(.45, 1.6, aside));
  for (float i = 0.; i < 6.; i++) {
    vec3 fallen = leaf(turn(i * 1.1) * p * (7. + .5 * i) + 13. * i, share);
    colour *= 1. - .35 * ramp(-.09, 0., fallen.x);
    if (fallen.x > 0.) colour = leafColour(fallen.y) * (.3 + .06 * i + .4 * fallen.z);
  }
  vec2 shade = turn(.35) * p;
  float sun = ramp(.44, .6, clouded(shade * vec2(.55, 1.3), 4));
  return colour * mix(vec3(.48, .46, .52), vec3(1.75, 1.5, 1.1), sun);
}

// How far the point lies outside of a tree's wood, and where across the trunk it is.
vec2 wood(vec2 p, vec3 lot) {
  p.x += (lot.x - .5) * .14 * p.y + .22 * (noise(vec2(p.y * .55, lot.y * 50.)) - .5);
  float radius = (.12 + .08 * lot.z) * (1. - .085 * p.y) + .08 * exp(-p.y * 4.);
  float outside = abs(p.x) - radius;
  for (float i = 0.; i < 6.; i++) {
    float up = p.y - 1.9 - .55 * i - lot.y, side = mod(i, 2.) * 2. - 1.;
    float reach = side * up * (.55 + .5 * fract(lot.x * 7. + i * .37)) + .4 * min(up, 1.) * (noise(vec2(up * 1.4, i + lot.z * 40.)) - .5);
    if (up > 0.) outside = min(outside, abs(p.x - reach) - .07 * (1. - up / 3.6));
  }
  return vec2(outside, p.x / radius);
}

vec3 shoot(vec2 film) {
  vec3 from, along;
  aim(film, vec3(0, 1.35, 0), vec3(.1, 1.95, 8), 1.05, .018, from, along);
  float toGround = along.y < 0. ? -from.y / along.y : 400., far = toGround;
  vec3 colour = vec3(-1);
  for (float row = 0.; row < 30. && colour.x < 0.; row++) {
    float z = 4.2 + row * 1.15 + row * row * .03, t = z / along.z;
    if (t > toGround) break;
    vec2 p = (from + along * t).xy - vec2(pathAt(z), 0);
    float side = mod(row, 2.) * 2. - 1.;

    float clump = clouded(p * .85 + row * 11., 4);
    float crown = ramp(-.3, 1.1, p.y - 2.5 - 1.5 * exp(-p.x * p.x * .35) + 2.6 * (clump - .5)) * ramp(.42, .6, clump);
    float bush = ramp(2.6, 4.2, abs(p.x)) * ramp(.2, -.2, p.y - 2.6 * (clump - .3));
    for (float i = 0.; i < 3. && crown + bush > 0.; i++) {
      vec3 hanging = leaf(turn(i + row) * p * (8. + i) + row * 7., .8 * crown + bush);
      if (hanging.x <= 0.) continue;
      float lit = ramp(.3, .72, clouded(p * 1.1 + row * 5., 3));
      colour = leafColour(hanging.y) * (.08 + 1.15 * lit * lit + .3 * hanging.z) * (bush > crown ? vec3(.32, .42, .4) : vec3(1));
    }

    for (float i = 0.; i < 2. && colour.x < 0.; i++) {
      vec3 lot = hash3(vec2(row, i + 3.));
      float x = i == 0. ? side * (1.75 + .5 * lot.y) : -side * (4. + 4. * lot.y);
      vec2 trunk = wood(p - vec2(x, 0), lot);
      if (trunk.x > 0.) continue;
      float bark = clouded(p * vec2(34, 4) + row, 4), rim = ramp(.1, 1., -sign(x) * clamp(trunk.y, -1., 1.));
      colour = vec3(.05, .034, .022) * (.2 + 1.5 * bark * bark * 2.) * (.7 + 2.6 * rim * rim);
    }
    if (colour.x >= 0.) far = t;
  }
  if (colour.x < 0.) colour = along.y < 0. ? ground((from + along * toGround).xz) : vec3(1);
  vec2 fromSun = along.xy - vec2(.3, .62);
  float rays = ramp(.4, .85, clouded(vec2(atan(fromSun.x, -fromSun.y) * 9., 1), 3)) * ramp(1., .3, length(fromSun));
  return .8 * (mix(colour, haze(along), 1. - exp(-pow(far * .026, 1.6))) + vec3(.13, .085, .03) * rays * min(far * .07, 1.));
}
