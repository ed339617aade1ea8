// One frame of a turning page. Each pixel asks which paper lies there: the page below, the front, or the back of the sheet
// that rolls about its fold.

import { SHADER_COMMON } from './shader-common.ts'

/**
 * The signed distance `d` of a pixel from the fold axis decides what it shows. From it come two
 * places on the sheet, one with its front up and one with its back, and the paper is mixed from
 * below: the page beneath in its shadow, then the front, then the back, each by its cover. The
 * result is opaque. `draw` sets these uniforms for each frame by name, so the list must match the
 * declarations. A `uDrawableH` above 0 serves a canvas that shows only a part of the page, which
 * begins at `uOrigin`.
 */
export const PAGE_UNIFORMS = [
  'uViewSize',
  'uPixelScale',
  'uPageSize',
  'uAxisPoint',
  'uNormal',
  'uRadius',
  'uTransposed',
  'uEffect',
  'uTopScale',
  'uUnderScale',
  'uOrigin',
  'uDrawableH',
  'uTop',
  'uUnder',
] as const

/**
 * Paper on the roll is measured along its arc: with r = 10 and d = 5 the angle is asin(0.5), about
 * 0.52, so the front there lies 5.2 past the axis and the back 10 * (PI - 0.52), about 26.2. At a
 * radius of 0 the floor of 1e-4 prevents a division by zero, and the back gets no cover. Flat
 * paper is read with zero gradients, thus from the sharpest level, and is dithered only where
 * something shades it, so the rest keeps its exact colours. `transposed` swaps the axes for a turn
 * from the top edge, and back again for the picture.
 */
export const PAGE_SHADER = `${SHADER_COMMON}
uniform vec2 uViewSize;
uniform vec2 uPixelScale;
uniform vec2 uPageSize;
uniform vec2 uAxisPoint;
uniform vec2 uNormal;
uniform float uRadius;
uniform float uEffect;
uniform bool uTransposed;
uniform vec2 uTopScale;
uniform vec2 uUnderScale;
uniform vec2 uOrigin;
uniform float uDrawableH;
uniform sampler2D uTop;
uniform sampler2D uUnder;
out vec4 colour;

vec2 transposed(vec2 p) { return uTransposed ? p.yx : p; }

void main() {
  float height = uDrawableH > 0.0 ? uDrawableH : uViewSize.y * uPixelScale.y;
  vec2 view = vec2(gl_FragCoord.x, height - gl_FragCoord.y) / uPixelScale + uOrigin;
  vec2 q = transposed(view);
  float pixel = 2.0 / (uPixelScale.x + uPixelScale.y);

  float r = uRadius;
  float d = dot(q - uAxisPoint, uNormal);
  float angle = asin(clamp(d, 0.0, r) / max(r, 1e-4));
  // The places on the sheet that lie here with their front and with their back up.
  vec2 front = q + uNormal * (min(d, 0.0) + r * angle - d);
  vec2 back = q + uNormal * (r * (PI - angle) + max(-d, 0.0) - d);
  float frontInside = insideRect(front, uPageSize);
  float backInside = insideRect(back, uPageSize);
  float frontPixels = insideRectPixels(front, uPageSize);
  float backPixels = insideRectPixels(back, uPageSize);
  vec2 frontUv = transposed(front) / uViewSize;
  vec2 backUv = transposed(back) / uViewSize;
  vec2 frontDx = dFdx(frontUv), frontDy = dFdy(frontUv);
  vec2 backDx = dFdx(backUv), backDy = dFdy(backUv);

  bool flatPaper = d <= 0.0;
  float silhouette = clamp((r - d) / pixel + 0.5, 0.0, 1.0);
  float frontCover = flatPaper ? 1.0 : clamp(frontPixels + 0.5, 0.0, 1.0) * silhouette;
  float backCover = r > 0.0 ? clamp(backPixels + 0.5, 0.0, 1.0) * silhouette : 0.0;

  // The page below, in the shadow of the roll.
  float shadowWidth = 0.012 * uPageSize.x + 1.6 * r;
  float near = 1.0 - smoothstep(0.0, shadowWidth, max(d - r, 0.0));
  float drop = 0.30 * uEffect * near * near * smoothstep(-0.5 * shadowWidth, 0.2 * shadowWidth, frontInside);
  vec3 rgb = textureLod(uUnder, view / uViewSize * uUnderScale, 0.0).rgb * (1.0 - drop);

  // The front.
  float bend = max(r, 1e-4);
  float crease = uEffect * smoothstep(-0.9 * bend, 0.3 * bend, d);
  float outside = max(-backInside, 0.0);
  float flap = d <= r ? 0.2 * uEffect * (1.0 - smoothstep(0.0, 1.5 + 1.1 * r, outside)) : 0.0;
  vec2 flatten = flatPaper ? vec2(0.0) : vec2(1.0);
  vec3 frontRgb = textureGrad(uTop, frontUv * uTopScale, frontDx * flatten * uTopScale, frontDy * flatten * uTopScale).rgb;
  frontRgb *= flatPaper ? 1.0 : frontShade(angle);
  frontRgb *= (1.0 - 0.10 * crease) * (1.0 - flap);
  frontRgb *= 1.0 - 0.14 * (1.0 - smoothstep(0.0, 1.5, frontPixels)) * smoothstep(0.0, 0.6, angle);
  rgb = mix(rgb, frontRgb, frontCover);

  // The back: bare paper through which the ink shows a little.
  vec3 through = textureGrad(uTop, backUv * uTopScale, 3.0 * backDx * uTopScale, 3.0 * backDy * uTopScale).rgb;
  vec3 ink = clamp(1.0 - through / PAPER_FRONT, 0.0, 1.0);
  float squeeze = max(length(backDx * uViewSize * uPixelScale), length(backDy * uViewSize * uPixelScale));
  float fine = (cellHash(back * uPixelScale.x * 0.8) - 0.5) * clamp(2.2 - squeeze, 0.0, 1.0);
  float mottle = valueNoise(back / 18.0) - 0.5;
  float edge = 1.0 - smoothstep(0.0, 1.5, backPixels);
  vec3 backRgb = PAPER_BACK * (1.0 - 0.065 * ink) * (1.0 + 0.028 * fine + 0.020 * mottle);
  backRgb = backRgb * backLight(angle, edge) + highlight(angle);
  rgb = mix(rgb, backRgb, backCover);

  bool shaded = (!flatPaper && frontCover > 0.0) || crease > 0.0 || flap > 0.0 || backCover > 0.0 || drop > 0.0;
  colour = vec4(rgb + (shaded ? ditherAt(gl_FragCoord.xy) : 0.0), 1.0);
}
`
