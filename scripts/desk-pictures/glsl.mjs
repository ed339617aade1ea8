// What the shaders of all desks and scenes share.

export const COMMON = /* glsl */ `
const float PI = 3.14159265;

vec3 rgb(int hex) { return pow(vec3(hex >> 16, (hex >> 8) & 255, hex & 255) / 255., vec3(2.2)); }
float luma(vec3 colour) { return dot(colour, vec3(.2126, .7152, .0722)); }
mat2 turn(float angle) { float c = cos(angle), s = sin(angle); return mat2(c, -s, s, c); }
/** Like smoothstep, and falls where the ends are given the other way round. */
float ramp(float from, float to, float x) { float t = clamp((x - from) / (to - from), 0., 1.); return t * t * (3. - 2. * t); }
/** 1 inside a shape of which the signed distance is given, with an edge this soft. */
float inside(float outside, float soft) { return ramp(soft, -soft, outside); }
/** 1 where detail of this size can be seen in pixels of that width. */
float fine(float size, float px) { return ramp(size, size * .4, px); }

/** Bright light is bent towards white by its luminance, so that a lamp's pool never clips to yellow. */
vec3 display(vec3 colour) {
  colour = max(colour, 0.);
  float level = luma(colour), peak = max(colour.r, max(colour.g, colour.b));
  if (peak > .7) {
    float bent = .7 + .28 * (1. - exp(-(peak - .7) / .28));
    vec3 bleached = min(colour, .7 + .28 * (1. - exp(-max(colour - .7, 0.) / .28)));
    colour = mix(mix(colour * bent / peak, bleached, .45), vec3(bent), .4 * ramp(1., 6., level));
  }
  return pow(colour, vec3(1. / 2.2));
}

float hash(vec2 cell, float seed) {
  uvec3 v = uvec3(ivec3(cell, seed));
  uint h = v.x * 374761393u + v.y * 668265263u + v.z * 1442695041u;
  h = (h ^ (h >> 13)) * 1274126177u;
  return float((h ^ (h >> 16)) >> 8) / 16777216.;
}
float hash(float index, float seed) { return hash(vec2(index, 7.), seed); }
vec2 hash2(vec2 cell, float seed) { return vec2(hash(cell, seed), hash(cell, seed + 101.)); }

/** From 0 to 1. It repeats after the whole numbers in period. */
float noise(vec2 p, vec2 period, float seed) {
  vec2 cell = floor(p), f = p - cell;
  f = f * f * f * (f * (f * 6. - 15.) + 10.);
  vec2 a = cell - period * floor((cell + .5) / period), b = a + 1. - period * floor((a + 1.5) / period);
  return mix(mix(hash(a, seed), hash(vec2(b.x, a.y), seed), f.x), mix(hash(vec2(a.x, b.y), seed), hash(b, seed), f.x), f.y);
}
float noise(vec2 p, float seed) { return noise(p, vec2(65536.), seed); }

float fbm(vec2 p, int octaves, float seed) {
  float sum = 0., total = 0., strength = .5;
  for (int i = 0; i < octaves; i++, strength *= .5, p = turn(.6) * p * 2.03 + 11.) {
    sum += strength * noise(p, seed + float(17 * i));
    total += strength;
  }
  return sum / total;
}

/** Noise for a tile: uv runs from 0 to 1 over so many cells. */
float tiled(vec2 uv, vec2 cells, int octaves, float seed) {
  float sum = 0., total = 0., strength = .5;
  for (int i = 0; i < octaves; i++, strength *= .5, cells *= 2.) {
    sum += strength * noise(uv * cells + .37 * float(i), cells, seed + float(17 * i));
    total += strength;
  }
  return sum / total;
}

// Signed distances, below 0 inside.

float toBox(vec2 p, vec2 halfSize, float radius) {
  vec2 q = abs(p) - halfSize + radius;
  return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - radius;
}
float toSegment(vec2 p, vec2 a, vec2 b) { return length(p - a - (b - a) * clamp(dot(p - a, b - a) / dot(b - a, b - a), 0., 1.)); }
float toEllipse(vec2 p, vec2 radii) { return (length(p / radii) - 1.) * min(radii.x, radii.y); }
/** Pointed at both ends, lying along x. */
float toLeaf(vec2 p, vec2 halfSize) {
  float radius = (halfSize.x * halfSize.x / halfSize.y + halfSize.y) / 2.;
  return length(vec2(p.x, abs(p.y) + radius - halfSize.y)) - radius;
}

/** The grain of a board that runs along x, in centimetres: 0 is its light wood and 1 its dark. */
float grain(vec2 p, float px, float seed) {
  float across = p.y + 5. * fbm(p * vec2(.018, .09), 3, seed);
  float rings = pow(fract(across * 1.1 + 2. * noise(vec2(across * .5, 0.), seed + 1.)), 2.5);
  float fibres = noise(vec2(p.x * .35, across * 14.), seed + 2.);
  return .4 * fbm(vec2(p.x * .03, across * .5), 3, seed + 3.) + .35 * mix(.29, rings, fine(.6, px)) + .25 * mix(.5, fibres, fine(.12, px));
}

/** Boards of this width along x, each of its own tone, with dark gaps. */
vec3 planks(vec2 p, float px, float width, vec3 pale, vec3 dark, float seed) {
  float board = floor(p.y / width), toGap = width * (.5 - abs(fract(p.y / width) - .5));
  vec3 wood = mix(pale, dark, grain(p + vec2(900., 40.) * hash(board, seed), px, seed)) * (.88 + .24 * hash(board, seed + 5.));
  float soft = max(px, .05), gap = (inside(toGap - .16, soft) - inside(toGap + .16, soft));
  return wood * (1. - .8 * gap) * (.88 + .12 * ramp(0., .7, toGap));
}

/** Plain weave, one thread for each unit of p: its brightness around 1. It repeats after an even number of threads. */
float weave(vec2 p, vec2 threads, float seed) {
  vec2 thread = mod(floor(p), threads), f = fract(p), bulge = sin(PI * f);
  bool warpUp = mod(thread.x + thread.y, 2.) < 1.;
  vec2 along = p / threads * ceil(threads / 14.);
  float warp = hash(thread.x, seed) * .5 + noise(vec2(along.y, thread.x), vec2(ceil(threads.y / 14.), 65536.), seed + 1.);
  float weft = hash(thread.y, seed + 2.) * .5 + noise(vec2(along.x, thread.y), vec2(ceil(threads.x / 14.), 65536.), seed + 3.);
  float height = warpUp ? sqrt(bulge.x) * (.6 + .4 * bulge.y) : sqrt(bulge.y) * (.6 + .4 * bulge.x);
  return (.68 + .5 * height) * (.78 + .3 * (warpUp ? warp : weft));
}

/** How much of a point is covered by scattered leaves of this length, where the crown is so dense (0 to 1). */
float foliage(vec2 p, float size, float density, float soft, float seed) {
  float open = 1.;
  vec2 home = floor(p / size * 1.6);
  for (int i = 0; i < 9; i++) {
    vec2 cell = home + vec2(i % 3 - 1, i / 3 - 1);
    vec2 local = turn(6.3 * hash(cell, seed + 1.)) * (p - (cell + hash2(cell, seed)) * size / 1.6);
    float there = ramp(-.08, .08, density - hash(cell, seed + 2.));
    open *= 1. - there * inside(toLeaf(local, size * vec2(.5, .2) * (.7 + .3 * hash(cell, seed + 3.))), soft);
  }
  return 1. - open;
}

/** What a small light at a point over the ground gives a point of it. */
float lampOnGround(vec2 p, vec3 lamp) { vec3 way = lamp - vec3(p, 0.); return way.z / pow(dot(way, way), 1.5); }
`
