// What all curl shaders share: one triangle over the whole canvas, and the measures and noises of paper.

export const VERTEX_SHADER = `#version 300 es
void main() {
  vec2 corner = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
  gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0);
}
`

/**
 * The version line must stay the very first text of a shader, so each shader's own body goes after
 * this string. Adding 65536 keeps cells down to -65536 from going negative before the cast to
 * uint. insideBy gives 3 for the distances (3, 5) and -5 for (-3, -4), where the nearest point is
 * a corner. insideRectPixels needs a fragment shader for its derivatives, and its floor of 1e-5
 * prevents a division by zero where s doesn't change. frontShade falls from 1.0 at angle 0 to 0.74
 * at a right angle; highlight peaks at 0.075 where the angle is 0.42.
 */
export const SHADER_COMMON = `#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;

const float PI = 3.14159265358979;
const vec3 PAPER_FRONT = vec3(252.0, 251.0, 247.0) / 255.0;
const vec3 PAPER_BACK = vec3(242.0, 239.0, 232.0) / 255.0;

/** A noise that stays on the paper: the same cell always gives the same value. */
float cellHash(vec2 p) {
  ivec2 cell = ivec2(floor(p)) + 65536;
  uint h = (uint(cell.x) * 0x8da6b343u) ^ (uint(cell.y) * 0xd8163841u);
  h ^= h >> 15; h *= 0x2c1b3c6du;
  h ^= h >> 12; h *= 0x297a2d39u;
  h ^= h >> 15;
  return float(h) / 4294967296.0;
}

float valueNoise(vec2 p) {
  vec2 f = fract(p);
  vec2 w = f * f * (3.0 - 2.0 * f);
  return mix(
    mix(cellHash(p), cellHash(p + vec2(1.0, 0.0)), w.x),
    mix(cellHash(p + vec2(0.0, 1.0)), cellHash(p + vec2(1.0, 1.0)), w.x),
    w.y);
}

/** How far inside the rectangle a point lies; negative outside. */
float insideBy(vec2 m) {
  return min(m.x, m.y) < 0.0 ? -length(min(m, 0.0)) : min(m.x, m.y);
}
float insideRect(vec2 s, vec2 size) {
  return insideBy(min(s, size - s));
}
/** The same in pixels of the canvas, however much the paper is squeezed there. */
float insideRectPixels(vec2 s, vec2 size) {
  vec2 unitsPerPixel = max(vec2(length(vec2(dFdx(s.x), dFdy(s.x))), length(vec2(dFdx(s.y), dFdy(s.y)))), 1e-5);
  return insideBy(min(s, size - s) / unitsPerPixel);
}

/** Light on paper that is bent by an angle: 0 at the crease, a right angle at the edge of the roll. */
float frontShade(float angle) { return 0.78 + 0.22 * cos(angle) - 0.04 * sin(angle); }
float backLight(float angle, float edge) { return (0.66 + 0.30 * cos(angle)) * (1.0 - 0.18 * edge); }
float highlight(float angle) { float x = (angle - 0.42) / 0.24; return 0.075 * exp(-x * x); }

/** Hides the steps of 8 bits in soft shadows. */
float ditherAt(vec2 fragment) { return (cellHash(fragment + 7.0) - 0.5) / 255.0; }
`
