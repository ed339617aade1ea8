// Two perforated tickets, one lying across the other, with a pencil. Behind them stands a coffee.
const float LOWER = 1., UPPER = 2., CUP = 3., COFFEE = 4., PENCIL = 5.;
const vec3 CUP_AT = vec3(-2.35, 0, 3.1);
const vec2 HALF = vec2(1.45, .62);
const float TEAR = .72;

vec3 inTicket(vec3 p, float which) {
  p -= which == UPPER ? vec3(.08, .075, -.42) : vec3(-.02, .02, .5);
  p.xz = turn(which == UPPER ? -.13 : .24) * p.xz;
  // Paper that has been in a pocket curls, and bends where it is to be torn.
  p.y -= (which == UPPER ? .1 : .05) * max(p.x - TEAR, 0.) + .012 * p.x * p.x;
  return p;
}

float ticket(vec3 q) {
  vec2 a = abs(q.xz);
  float sheet = max(a.x - HALF.x, a.y - HALF.y);
  sheet = max(sheet, .036 - length(vec2(a.x - HALF.x, mod(q.z, .124) - .062)));
  sheet = max(sheet, .085 - length(vec2(q.x - TEAR, a.y - HALF.y)));
  sheet = max(sheet, .017 - length(vec2(q.x - TEAR, mod(q.z, .07) - .035)));
  sheet = max(sheet, .06 - length(q.xz - vec2(1.18, .36)));
  return .95 * max(sheet, abs(q.y) - .007);
}

vec3 inPencil(vec3 p) {
  p -= vec3(1.75, .085, .9);
  p.xz = turn(-1.05) * p.xz;
  return p;
}

vec2 things(vec3 p) {
  vec3 c = p - CUP_AT;
  float around = length(c - vec3(0, .4, 0)) - 1.7;
  vec2 near = around > .8 ? vec2(around, CUP) : nearer(vec2(min(cup(c), plate(c, 1.5)), CUP), vec2(coffee(c), COFFEE));
  near = nearer(near, vec2(ticket(inTicket(p, LOWER)), LOWER));
  near = nearer(near, vec2(ticket(inTicket(p, UPPER)), UPPER));
  vec3 q = inPencil(p);
  float shaft = max(max(abs(q.y), abs(q.z) * .866 + abs(q.y) * .5) - .085, q.x - 2.6);
  return nearer(near, vec2(carve(shaft, (length(q.yz) - .19 * (q.x + .75)) * .95, .01), PENCIL));
}

float line(float off, float width) { return ramp(width, width * .5, abs(off)); }

// A sun over waves in a medallion, fine waving lines as on a banknote, and bars on the stub.
vec3 printed(vec2 p, vec3 ink, vec3 paper) {
  vec2 m = p - vec2(-.33, 0), frame = abs(m) - vec2(.96, .52);
  float edge = max(frame.x, frame.y), r = length(m), angle = atan(m.y, m.x);
  float inked = line(edge, .014) + line(edge + .04, .006);
  if (edge < -.07 && r > .43) {
    for (float i = -1.; i < 2.; i += 2.) inked += .6 * line(mod(m.y + i * .045 * sin(m.x * 11.) * cos(m.y * 3.), .06) - .03, .007);
    if (abs(m.y) < .1) inked = 1. - line(abs(m.y) - .075, .007) - ramp(.045, .038, abs(mod(m.x, .14) - .07) + abs(m.y));
  }
  inked += line(r - .4 - .012 * sin(angle * 36.), .012) + line(r - .355, .006);
  vec3 colour = paper;
  if (r < .33 && m.y < -.03) inked += 1. - line(mod(m.y + .014 * sin(m.x * 34.), .065) - .03, .012);
  else if (r < .33) colour = mix(paper, vec3(.62, .24, .03), r < .16 ? 1. : line(mod(r, .05) - .025, .008));
  vec2 stub = p - vec2(1.08, -.14);
  if (abs(stub.x) < .22 && abs(stub.y) < .33) inked += step(.45, hash(vec2(floor(stub.y * 55.), ink.r * 90.)));
  inked *= .9 + .12 * noise(p * 90.);
  return mix(colour, ink, clamp(inked, 0., 1.)) * (.9 + .06 * noise(p * 120.) + .08 * clouded(p * 3., 3));
}

Surface surface(vec3 p, float thing, inout vec3 normal) {
  if (thing == COFFEE) return latte((p - CUP_AT).xz, normal);
  if (thing == CUP) return Surface(vec3(.75, .71, .63), .95, 0., .1);
  if (thing == PENCIL) {
    vec3 q = inPencil(p);
    if (q.x < -.6) return Surface(vec3(.03), .5, 0., 0.);
    if (length(q.yz) > .19 * (q.x + .75) - .006) return Surface(vec3(.7, .48, .27), 0., 0., 0.);
    return Surface(vec3(.03, .1, .07), .8, 0., 0.);
  }
  vec2 q = inTicket(p, thing).xz;
  normal = normalize(normal + .22 * vec3(clouded(q * 2.5, 4) - .5, 0, clouded(q * 2.5 + 8., 4) - .5));
  vec3 colour = thing == UPPER ? printed(q, vec3(.24, .022, .014), vec3(.66, .55, .38)) : printed(q, vec3(.01, .065, .08), vec3(.4, .5, .42));
  return Surface(colour, .05, 0., 0.);
}

vec3 shoot(vec2 film) {
  vec3 from, along;
  aim(film, vec3(.2, 5.2, -4.5), vec3(.05, .05, -.08), 2.1, .15, from, along);
  return .9 * onTable(from, along);
}
