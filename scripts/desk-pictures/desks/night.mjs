// Dark reddish wood with a close grain.

export const tile = /* glsl */ `
vec3 surface(vec2 uv) { return mix(rgb(0x593A2B), rgb(0x24140E), clamp(1.35 * tiledWood(uv, 30., 71.) - .05, 0., 1.)); }`
