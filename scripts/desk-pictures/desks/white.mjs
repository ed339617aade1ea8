// A matt white top. Its fine texture is all there is, so that the shadows of the leaves have the stage.

export const tile = /* glsl */ `
vec3 surface(vec2 uv) {
  float pebbles = tiled(uv, vec2(190.), 2, 61.), wiped = tiled(uv, vec2(3., 90.), 3, 62.);
  return rgb(0xEBE9E4) * (.94 + .07 * pebbles + .035 * wiped + .015 * tiled(uv, vec2(4.), 2, 63.));
}`
