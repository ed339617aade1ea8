#version 300 es
// What all photos share: noise, and a camera with a lens. A photo defines `shoot`, which answers the light at a point of the film.
precision highp float;
uniform vec2 size;
uniform float pass, passes;
out vec4 light;

const float PI = 3.14159265;

vec3 hash3(vec3 p) {
  p = fract(p * vec3(.1031, .1030, .0973));
  p += dot(p, p.yxz + 33.33);
  return fract((p.xxy + p.yxx) * p.zyx);
}
vec3 hash3(vec2 p) { return hash3(vec3(p, p.x + 17.)); }
float hash(vec2 p) {
  vec3 q = fract(p.xyx * .1031);
  q += dot(q, q.yzx + 33.33);
  return fract((q.x + q.y) * q.z);
}

float noise(vec2 p) {
  vec2 i = floor(p), f = fract(p);
  f = f * f * (3. - 2. * f);
  return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + 1.), f.x), f.y);
}
float noise(vec3 p) {
  float i = floor(p.z), f = smoothstep(0., 1., fract(p.z));
  return mix(noise(p.xy + i * vec2(37, 17)), noise(p.xy + (i + 1.) * vec2(37, 17)), f);
}

mat2 turn(float angle) { return mat2(cos(angle), sin(angle), -sin(angle), cos(angle)); }

float clouded(vec2 p, int octaves) {
  float sum = 0., weight = .5;
  for (int i = 0; i < octaves; i++) {
    sum += weight * noise(p);
    p = mat2(1.6, 1.2, -1.2, 1.6) * p + 7.;
    weight *= .5;
  }
  return sum + weight;
}

// Rises from 0 to 1 between two values, also when the first is the greater.
float ramp(float from, float to, float x) { return smoothstep(0., 1., (x - from) / (to - from)); }

// The distances to the nearest and the second nearest of scattered points, and a number that belongs to the nearest.
vec3 cells(vec2 p) {
  vec3 found = vec3(9, 9, 0);
  for (int i = 0; i < 9; i++) {
    vec2 cell = floor(p) + vec2(i % 3 - 1, i / 3 - 1);
    vec3 lot = hash3(cell);
    float d = length(cell + lot.xy - p);
    found = d < found.x ? vec3(d, found.x, lot.z) : vec3(found.x, min(found.y, d), found.z);
  }
  return found;
}

// The passes lie on a spiral over the lens, which each pixel turns its own way so that blur shows no copies.
void aim(vec2 film, vec3 eye, vec3 target, float zoom, float aperture, out vec3 from, out vec3 along) {
  vec3 ahead = normalize(target - eye), right = normalize(cross(vec3(0, 1, 0), ahead)), up = cross(ahead, right);
  vec2 lens = turn(pass * 2.39996 + 6.283 * hash(gl_FragCoord.xy))[0] * sqrt((pass + .5) / passes) * aperture;
  from = eye + right * lens.x + up * lens.y;
  along = normalize(eye + (ahead + (right * film.x + up * film.y) / zoom) * length(target - eye) - from);
}

vec3 shoot(vec2 film);

void main() {
  vec2 jitter = (fract(pass * vec2(.754878, .569840)) - .5) * 1.25;
  light = vec4(min(shoot((gl_FragCoord.xy + jitter - .5 * size) / min(size.x, size.y)), 12.), 1);
}
