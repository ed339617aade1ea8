// A wooden table by a window, for the close-ups. A photo defines `things`, their `surface`, and `shoot` by way of `onTable`.
const vec3 WINDOW = normalize(vec3(-.85, .66, -.3));

struct Surface { vec3 colour; float gloss; float metal; float waxy; };

// The distance to the nearest thing on the table, and which one it is.
vec2 things(vec3 p);
Surface surface(vec3 p, float thing, inout vec3 normal);

vec2 nearer(vec2 a, vec2 b) { return a.x < b.x ? a : b; }
float blend(float a, float b, float k) {
  float h = max(k - abs(a - b), 0.) / k;
  return min(a, b) - h * h * k * .25;
}
float carve(float a, float b, float k) { return -blend(-a, -b, k); }
float egg(vec3 p, vec3 radii) {
  float k = length(p / radii);
  return k * (k - 1.) / length(p / (radii * radii));
}

float plate(vec3 p, float radius) {
  float r = length(p.xz), lift = .07 + .075 * radius * ramp(.55 * radius, 1.15 * radius, r);
  return carve((abs(p.y - lift) - .028) * .9, r - radius, .05);
}

const float COFFEE_LEVEL = .95;

float cup(vec3 p) {
  float bowl = carve(abs(egg(p - vec3(0, 1.02, 0), vec3(1, .95, 1))) - .042, p.y - 1.04, .07);
  vec3 q = p - vec3(1.13, .67, 0);
  float handle = length(vec2(length(q.xy * vec2(.9, 1.05)) - .24, q.z * .65)) - .055;
  return blend(bowl, max(handle, -egg(p - vec3(0, 1.02, 0), vec3(1, .95, 1))), .06);
}
float coffee(vec3 p) { return max(p.y - COFFEE_LEVEL, egg(p - vec3(0, 1.02, 0), vec3(.99, .94, .99))); }

Surface latte(vec2 p, inout vec3 normal) {
  float r = length(p);
  vec2 q = turn(.2) * p + .03 * vec2(clouded(p * 3., 3) - .5, clouded(p * 3. + 7., 3) - .5);
  q = vec2(abs(q.x), q.y + .56) / 1.02;
  // Two round lobes that run out into a point.
  float heart = q.x + q.y > 1. ? length(q - vec2(.25, .75)) - .3536 : (q.x - q.y) * .7071 - .03 * sin(PI * clamp(q.x + q.y, 0., 1.));
  float swirl = clouded(vec2(heart * 16., 0) + p * 2.5, 4);
  vec3 colour = mix(vec3(.33, .14, .042), vec3(.13, .04, .011), clamp(ramp(.22, 0., heart) * .7 + ramp(.75, .97, r) * .6 + (swirl - .55) * 1.3, 0., 1.));
  colour = mix(colour, vec3(.62, .4, .2), .55 * ramp(.035, 0., abs(heart - .15 - .1 * (swirl - .5))));
  float rings = ramp(.35, 1., sin(heart * 62. + 5. * swirl)) * ramp(-.34, -.02, heart);
  vec3 milk = mix(vec3(.74, .65, .52), vec3(.42, .22, .08), .7 * rings + .6 * ramp(.018, 0., q.x) * ramp(.2, .7, q.y));
  colour = mix(colour, milk, ramp(.018, -.022, heart + .03 * (swirl - .5)));
  vec3 bubble = cells(p * 34.);
  colour *= 1. - .45 * ramp(.3, .15, bubble.x) * step(bubble.z, .03 + .5 * ramp(.78, .95, r));
  normal = normalize(normal + .1 * vec3(noise(p * 70.) - .5, 0, noise(p * 70. + 4.) - .5));
  return Surface(colour, .25, 0., .2);
}

Surface boards(vec2 p) {
  p = turn(.32) * p;
  float board = floor(p.y / 2.3 + .72), across = abs(fract(p.y / 2.3 + .72) - .5);
  p.x += board * 17.;
  float rings = clouded(p * vec2(.09, .75), 4) * 17.;
  float grain = pow(fract(rings), 2.) * .4 + .6 * clouded(p * vec2(.7, 26), 4);
  vec3 colour = mix(vec3(.31, .17, .085), vec3(.1, .045, .02), ramp(.1, .85, grain)) * (.8 + .35 * hash(vec2(board, 2)));
  colour *= 1. - .3 * ramp(.6, .85, noise(p * vec2(5, 95)));
  return Surface(colour * mix(1., .2, ramp(.49, .498, across)), .22, 0., 0.);
}

// What glaze and metal mirror.
vec3 room(vec3 d) {
  vec3 side = normalize(cross(WINDOW, vec3(0, 1, 0)));
  vec2 pane = abs(vec2(dot(d, side), dot(d, cross(side, WINDOW))));
  float window = step(0., dot(d, WINDOW)) * ramp(.42, .36, max(pane.x, pane.y)) * ramp(.012, .03, min(pane.x, pane.y));
  return mix(vec3(.16, .09, .045), vec3(.55, .52, .48), ramp(-.2, .6, d.y)) + vec3(11, 10.5, 10) * window;
}

// Bars of the window and the leaves of a plant, which keep the light off the table's far side.
float throughWindow(vec3 p) {
  vec2 q = (p - WINDOW * p.y / WINDOW.y).xz;
  float bar = ramp(.1, .75, abs(dot(q, vec2(.45, .9)) - 2.75)) * ramp(.1, .9, abs(dot(q, vec2(.9, -.3)) + 3.));
  float leaves = mix(1., ramp(.38, .6, noise(q * .9 + 3.)), ramp(2., 3.6, length(q)));
  return .12 + .88 * bar * leaves;
}

// Everything stands below this height and within this reach.
const float TOP = 2.4, REACH = 22.;

vec2 march(vec3 from, vec3 along, float far) {
  float t = along.y < 0. ? max((TOP - from.y) / along.y, 0.) : 0.;
  for (int i = 0; i < 90 && t < far; i++) {
    vec2 near = things(from + along * t);
    if (near.x < .0015) return vec2(t, near.y);
    t += near.x;
  }
  return vec2(far, 0);
}

vec3 onTable(vec3 from, vec3 along) {
  vec2 hit = march(from, along, along.y < 0. ? min(-from.y / along.y, REACH * 2.) : REACH * 2.);
  vec3 p = from + along * hit.x, normal = vec3(0, 1, 0);
  Surface it = boards(p.xz);
  if (hit.y > 0.) {
    normal = vec3(0);
    // The bound hides from the compiler that there are four rounds: unrolled, the shader takes minutes to compile.
    for (int i = min(int(pass), 0); i < 4; i++) {
      vec3 corner = vec3(((i + 3) >> 1) & 1, (i >> 1) & 1, i & 1) * 2. - 1.;
      normal += corner * things(p + corner * .002).x;
    }
    normal = normalize(normal);
  }
  vec3 lifted = p + normal * .012, shape = normal;
  if (hit.y > 0.) it = surface(p, hit.y, normal);

  vec3 lot = fract(hash3(gl_FragCoord.xy) + pass * vec3(.819173, .671044, .549700));
  vec3 toLight = normalize(WINDOW + (lot - .5) * .3);
  float sun = 1., t = .02;
  for (int i = 0; i < 28 && sun > 0. && lifted.y + toLight.y * t < TOP; i++) {
    float d = things(lifted + toLight * t).x;
    sun = min(sun, 14. * d / t);
    t += max(d, .025);
  }
  sun = max(sun, 0.) * throughWindow(p);
  float open = 1.;
  for (int i = min(int(pass), 0); i < 4; i++) {
    float reach = .035 * pow(2.6, float(i) + lot.x * .6);
    vec3 q = p + shape * reach;
    open -= .24 * clamp(1. - min(things(q).x, q.y) / reach, 0., 1.);
  }

  float facing = dot(normal, WINDOW);
  vec3 lit = vec3(1.4, 1.27, 1.1) * max(facing, 0.) * sun;
  lit += open * mix(vec3(.3, .2, .125), vec3(.27, .265, .275), .5 + .5 * normal.y) * (1. + .35 * facing);
  lit += it.waxy * it.colour * vec3(.42, .34, .24) * open;
  vec3 mirrored = normalize(reflect(along, normal) + (lot.yzx - .5) * .5 * (1. - it.gloss));
  float mirror = it.gloss * (.045 + .8 * pow(1. - max(dot(normal, -along), 0.), 5.));
  vec3 seen = min(room(mirrored), .6 + 12. * sun) * open;
  return mix(it.colour * lit + mirror * seen, it.colour * (min(seen, 2.5) + .15 * lit), it.metal);
}
