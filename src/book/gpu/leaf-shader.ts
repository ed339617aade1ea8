// One frame of a leaf that turns in the open book. Only the leaf, the page that it uncovers and their shadows are drawn: the
// rest of the book stays live under the canvas. Colours are premultiplied.

import { SHADER_COMMON } from './shader-common.ts'

/**
 * Each pixel is traced back to two places on the unbent leaf: `lower`, on the strip at the hinge
 * or the near half of the roll, and `upper`, on the part folded over it. The colours are then laid
 * over each other from below: the revealed page or a bare shadow, the lower layer, the upper
 * layer. `drawSpread` sets these uniforms for each frame through locations that are looked up by
 * name. A name here that the shader doesn't use gets a null location, and WebGL silently ignores
 * values set there, so list and declarations must change together.
 */
export const LEAF_UNIFORMS = [
  'uLiftRect',
  'uOppRect',
  'uRim',
  'uViewSize',
  'uPixelScale',
  'uPageSize',
  'uAxisPoint',
  'uNormal',
  'uRadius',
  'uEffect',
  'uHinge',
  'uSigma',
  'uHalfGutter',
  'uHoldTop',
  'uHorizontal',
  'uHasRevealed',
  'uLifted',
  'uTheta',
  'uCosTheta',
  'uSinTheta',
  'uFront',
  'uBack',
  'uRevealed',
] as const

/**
 * A tilted strip looks shortened, so its paper is found by dividing by the cosine: with the normal
 * along x and a tilt of 60 degrees, a pixel 100 from the hinge shows the paper at 100 / 0.5 = 200.
 * Near 90 degrees the cosine is held at 1e-4 or more, with its sign, to avoid a division by zero.
 * Past 90 degrees the strip shows its back. `paperAt` takes derivatives, which are undefined
 * inside branches that differ between pixels, so its calls stand before the `if`. Dither needs an
 * opaque pixel, because added colour could exceed a low premultiplied alpha.
 */
export const LEAF_SHADER = `${SHADER_COMMON}
uniform vec4 uLiftRect, uOppRect, uRim;
uniform vec2 uViewSize, uPixelScale, uPageSize, uAxisPoint, uNormal;
uniform float uRadius, uEffect, uHinge, uSigma, uHalfGutter, uTheta, uCosTheta, uSinTheta;
uniform bool uHoldTop, uHorizontal, uHasRevealed, uLifted;
uniform sampler2D uFront, uBack, uRevealed;
out vec4 colour;

vec2 turned(vec2 p) { return uHorizontal ? p.yx : p; }
float held(float along) { return uHoldTop ? uPageSize.y - along : along; }

/** A point of the leaf in the picture of the page that it lies on: side 1 before the turn, -1 after it. */
vec2 pictureAt(vec2 s, float side, vec4 rect) {
  vec2 p = turned(vec2(uHinge + side * uSigma * s.x, turned(uLiftRect.xy).y + held(s.y)));
  return (p - rect.xy) / rect.zw;
}

/** A blur of 0 reads paper that lies flat exactly as it is. */
vec4 paperAt(sampler2D picture, vec2 uv, float blur) {
  return textureGrad(picture, uv, blur * dFdx(uv), blur * dFdy(uv));
}

vec4 withRim(vec4 paper, float inside) {
  float rim = uRim.a * uEffect * (1.0 - smoothstep(0.0, 1.5 * uPixelScale.x, inside));
  return vec4(mix(paper.rgb, uRim.rgb * paper.a, rim), paper.a);
}

/** The page that lands on the other side; the writing of the front shows through it a little. */
vec4 backOf(vec4 paper, vec3 through, float angle, float inside) {
  vec3 ink = clamp(1.0 - through / PAPER_FRONT, 0.0, 1.0);
  float light = mix(1.0, backLight(angle, 1.0 - smoothstep(0.0, 1.5, inside)), uEffect);
  vec3 rgb = paper.rgb * (1.0 - 0.035 * uEffect * ink) * light + highlight(angle) * uEffect * paper.a;
  return withRim(vec4(rgb, paper.a), inside);
}

vec4 over(vec4 below, vec4 paper, float cover) { return paper * cover + below * (1.0 - paper.a * cover); }

void main() {
  vec2 view = vec2(gl_FragCoord.x, uViewSize.y * uPixelScale.y - gl_FragCoord.y) / uPixelScale;
  float W = uPageSize.x, r = uRadius, pixel = 2.0 / (uPixelScale.x + uPixelScale.y);
  float along = turned(view - uLiftRect.xy).y;
  vec2 q = vec2(uSigma * (turned(view).x - uHinge), held(along));

  // The roll moves over the hinge with the strip that carries it.
  bool pivoted = uTheta > 0.0, upright = uTheta > 0.5 * PI;
  float d = dot(q - uAxisPoint, uNormal);
  float axisX = uAxisPoint.x - uNormal.y / uNormal.x * (q.y - uAxisPoint.y);
  float stripEnd = r * uSinTheta;
  float fromRoll = d + ((1.0 - uCosTheta) * axisX + stripEnd) * uNormal.x;
  float angle = asin(clamp(fromRoll, 0.0, r) / max(r, 1e-4));
  bool onStrip = upright || fromRoll <= stripEnd;
  bool untouched = onStrip && !pivoted;
  float cosine = (uCosTheta < 0.0 ? -1.0 : 1.0) * max(abs(uCosTheta), 1e-4);
  float stripArc = d + q.x * (1.0 / cosine - 1.0) * uNormal.x;

  // The places on the leaf that lie here as its lower and its upper layer.
  vec2 lower = q + uNormal * ((onStrip ? stripArc : r * (angle - uTheta)) - d);
  vec2 upper = q + uNormal * (r * (PI - angle - uTheta) + max(-fromRoll, 0.0) - d);
  vec2 gutter = vec2(uHalfGutter, 0.0), paper = uPageSize - gutter;
  float lowerInside = insideRect(lower - gutter, paper), upperInside = insideRect(upper - gutter, paper);
  float lowerPixels = insideRectPixels(lower - gutter, paper), upperPixels = insideRectPixels(upper - gutter, paper);

  float moving = uEffect > 0.0 ? 1.0 : 0.0;
  vec4 front = paperAt(uFront, pictureAt(lower, 1.0, uLiftRect), untouched ? 0.0 : 1.0);
  vec4 stripBack = paperAt(uBack, pictureAt(lower, -1.0, uOppRect), moving);
  vec4 back = paperAt(uBack, pictureAt(upper, -1.0, uOppRect), moving);
  vec3 through = paperAt(uFront, pictureAt(upper, 1.0, uLiftRect), 3.0).rgb;

  float silhouette = clamp((r - fromRoll) / pixel + 0.5, 0.0, 1.0);
  bool underFlap = fromRoll <= (upright ? stripEnd : r);
  float lowerCover = clamp(lowerPixels + 0.5, 0.0, 1.0) * (onStrip ? (upright && stripArc > 0.0 ? 0.0 : 1.0) : silhouette);
  float upperCover = uLifted && (underFlap || !upright) ? clamp(upperPixels + 0.5, 0.0, 1.0) * silhouette : 0.0;

  // What lies below, in the shadows of the roll, of the flap and of the leaf that stands at the hinge.
  float stand = smoothstep(0.0, 0.5 * PI, uTheta);
  float shadowWidth = 0.012 * W + 1.6 * r;
  float beyond = upright ? (q.x - uHalfGutter * uCosTheta) * uNormal.x : fromRoll - r;
  float near = 1.0 - smoothstep(0.0, shadowWidth, max(beyond, 0.0));
  float drop = 0.30 * uEffect * near * near * smoothstep(-0.5 * shadowWidth, 0.2 * shadowWidth, lowerInside);
  drop *= q.x >= uHalfGutter ? 1.0 : stand;
  float outside = max(-upperInside, 0.0);
  float flap = underFlap ? 0.22 * uEffect * (1.0 - smoothstep(0.0, 1.5 + 1.1 * r + 0.02 * W, outside)) : 0.0;
  float hinge = 0.10 * uEffect * stand * (1.0 - smoothstep(0.0, 0.08 * W, abs(q.x)));
  vec2 uv = (view - uLiftRect.xy) / uLiftRect.zw;
  if (uHasRevealed && uv == clamp(uv, 0.0, 1.0)) {
    colour = textureLod(uRevealed, uv, 0.0);
    colour.rgb *= (1.0 - drop) * (1.0 - flap) * (1.0 - hinge);
  } else {
    bool onBook = along >= 0.0 && along <= uPageSize.y;
    colour = vec4(0.0, 0.0, 0.0, onBook ? clamp(drop + flap + hinge, 0.0, 1.0) : 0.0);
  }

  float tilt = onStrip ? uTheta : angle;
  float bend = max(r, 1e-4);
  float crease = uEffect * smoothstep(-0.9 * bend, 0.3 * bend, fromRoll - stripEnd);
  float onFront = underFlap ? 0.2 * uEffect * (1.0 - smoothstep(0.0, 1.5 + 1.1 * r, outside)) : 0.0;
  float light = (untouched ? 1.0 : frontShade(tilt)) * (1.0 - 0.10 * crease) * (1.0 - onFront);
  light *= 1.0 - 0.14 * (1.0 - smoothstep(0.0, 1.5, lowerPixels)) * smoothstep(0.0, 0.6, tilt);
  vec4 lowerPaper = upright
    ? backOf(stripBack, front.rgb, PI - uTheta, lowerPixels)
    : withRim(vec4(front.rgb * light, front.a), lowerPixels);
  colour = over(over(colour, lowerPaper, lowerCover), backOf(back, through, angle, upperPixels), upperCover);

  bool shaded = drop + flap + hinge > 0.0 || moving * (upperCover + lowerCover * (untouched ? crease + onFront : 1.0)) > 0.0;
  if (shaded && colour.a > 0.999) colour.rgb = clamp(colour.rgb + ditherAt(gl_FragCoord.xy), 0.0, 1.0);
}
`
