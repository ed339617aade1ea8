// Runs a fragment shader over a picture, and hands pictures to the script as files.
import { newSurface } from '../../src/book/desk/canvas.ts'
import { COMMON } from './glsl.mjs'

/**
 * One context serves the whole module, and its programs and textures work with no other. The
 * canvas can be a single pixel because drawing goes to a framebuffer of its own.
 */
const gl = new OffscreenCanvas(1, 1).getContext('webgl2')
// Without this extension WebGL 2 cannot draw into float textures such as the target in `shade`.
gl.getExtension('EXT_color_buffer_float')

/** Samples along each side of a pixel, and the share of their full size that scenes are painted at. */
export const settings = { samples: 2, size: 1 }
/**
 * Pictures are drawn in strips of this many rows, so the target stays small whatever the height. A
 * picture 300 high takes strips of 128, 128 and 44.
 */
const STRIP_ROWS = 128

/**
 * GLSL does not turn whole numbers into floats by itself, hence the dot: 3 becomes `3.` and 0.5
 * stays as it is.
 */
export const glslFloat = (value) => (Number.isInteger(value) ? `${value}.` : `${value}`)
export const glslVector = (values) => `vec${values.length}(${values.map(glslFloat).join(', ')})`

/**
 * `glsl` defines `vec4 picture(vec2 uv)`, uv from the top left, and may read `pictureSize` and the `uniforms`, which are numbers or
 * lists of them. Answers four numbers for each pixel.
 */
export function shade({ width, height, glsl, textures = {}, uniforms = {}, samples = settings.samples }) {
  // The last three come after the spread, so they win over uniforms of the same name. A plain
  // number has no length and is declared as a float, and a list of two as a vec2.
  const values = { ...uniforms, pictureSize: [width, height], samples, stripTop: 0 }
  const declared = Object.entries(values).map(
    ([name, value]) => `uniform ${value.length ? `vec${value.length}` : 'float'} ${name};`,
  )
  // GLSL needs a name declared before it is used. The uniforms and texture readers therefore
  // precede the scene's script, and MAIN, which calls `picture`, ends the source.
  const program = programOf([...declared, COMMON, ...Object.entries(textures).map(readerOf), glsl, MAIN].join('\n'))
  // The length picks the call, such as uniform1fv for a number or uniform2fv for a pair, and
  // flat() makes a list of either. A uniform the script does not use has no location, and WebGL
  // ignores the setting.
  const set = (name, value) => gl[`uniform${value.length ?? 1}fv`](gl.getUniformLocation(program, name), [value].flat())
  const target = gl.createTexture()
  gl.bindTexture(gl.TEXTURE_2D, target)
  gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA32F, width, STRIP_ROWS)
  const frame = gl.createFramebuffer()
  gl.bindFramebuffer(gl.FRAMEBUFFER, frame)
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, target, 0)
  // The target must not stay bound for reading while it is drawn into, since WebGL refuses such a
  // loop.
  gl.bindTexture(gl.TEXTURE_2D, null)
  gl.useProgram(program)
  for (const [name, value] of Object.entries(values)) set(name, value)
  Object.entries(textures).forEach(([name, { texture }], unit) => {
    gl.activeTexture(gl.TEXTURE0 + unit)
    gl.bindTexture(gl.TEXTURE_2D, texture)
    gl.uniform1i(gl.getUniformLocation(program, `${name}Texture`), unit)
  })
  const data = new Float32Array(width * height * 4)
  // Each strip is drawn into the target from row 0, and stripTop tells the shader where it lies in
  // the picture. Row 0 is the lowest in WebGL and is read back first, yet it was computed as the
  // strip's top, so the data runs from the top down without a flip.
  for (let top = 0; top < height; top += STRIP_ROWS) {
    const rows = Math.min(STRIP_ROWS, height - top)
    set('stripTop', top)
    gl.viewport(0, 0, width, rows)
    gl.drawArrays(gl.TRIANGLES, 0, 3)
    gl.readPixels(0, 0, width, rows, gl.RGBA, gl.FLOAT, data, top * width * 4)
  }
  gl.deleteFramebuffer(frame)
  gl.deleteTexture(target)
  if (gl.getError()) throw new Error('the shader could not be run')
  return { width, height, data }
}

/**
 * Colours are weighted by their alpha before averaging, so clear samples do not tint an edge: one
 * opaque red sample among four gives pure red with an alpha of 0.25. Where all are clear, the
 * plain average keeps a colour for the pixel.
 */
const MAIN = /* glsl */ `
out vec4 result;
void main() {
  vec4 sum = vec4(0.);
  vec3 plain = vec3(0.);
  for (float i = 0.; i < samples * samples; i++) {
    vec2 within = (vec2(mod(i, samples), floor(i / samples)) + .5) / samples;
    vec4 colour = picture((floor(gl_FragCoord.xy) + vec2(0., stripTop) + within) / pictureSize);
    sum += vec4(colour.rgb * colour.a, colour.a);
    plain += colour.rgb;
  }
  result = vec4(sum.a > 0. ? sum.rgb / sum.a : plain / (samples * samples), sum.a / (samples * samples));
}`

/**
 * Makes two functions for a texture, `name` and `nameSoft`. The width is in the rect's units: 0.25
 * at a scale of 9 covers 2.25 pixels and reads mipmap level 1.17, while anything under one pixel
 * reads level 0. Points outside the rect give clear black.
 */
const readerOf = ([name, { rect, scale }]) => /* glsl */ `
uniform sampler2D ${name}Texture;
vec4 ${name}Soft(vec2 p, float width) {
  vec2 uv = (p - ${glslVector(rect.slice(0, 2))}) / ${glslVector([rect[2] - rect[0], rect[3] - rect[1]])};
  return uv == clamp(uv, 0., 1.) ? textureLod(${name}Texture, uv, log2(max(1., width * ${glslFloat(scale)}))) : vec4(0.);
}
vec4 ${name}(vec2 p) { return ${name}Soft(p, 0.); }`

/**
 * The corners (-1, -1), (3, -1) and (-1, 3) make one triangle that covers the whole view, with no
 * vertex buffer to fill.
 */
const VERTEX = 'void main() { gl_Position = vec4(gl_VertexID == 1 ? 3. : -1., gl_VertexID == 2 ? 3. : -1., 0., 1.); }'
const programs = new Map()

/**
 * The whole source is the key, so scripts are compiled once and reused while just their uniforms
 * change. A number written into the source instead makes a new program, and these are kept.
 */
function programOf(fragment) {
  if (programs.has(fragment)) return programs.get(fragment)
  const program = gl.createProgram()
  for (const [kind, source] of [
    [gl.VERTEX_SHADER, VERTEX],
    [gl.FRAGMENT_SHADER, fragment],
  ]) {
    // The version must be the first line. Keeping the lines in a list lets an error at 0:12 be
    // shown with its text, lines[11].
    const lines = ['#version 300 es', 'precision highp float;', 'precision highp int;', ...source.split('\n')]
    const shader = gl.createShader(kind)
    gl.shaderSource(shader, lines.join('\n'))
    gl.compileShader(shader)
    if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS))
      throw new Error(
        gl.getShaderInfoLog(shader).replace(/0:(\d+):(.*)/g, (_, line, text) => `${text}\n    ${lines[line - 1]}`),
      )
    gl.attachShader(program, shader)
  }
  gl.linkProgram(program)
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(gl.getProgramInfoLog(program))
  programs.set(fragment, program)
  return program
}

/** A texture over `rect` from four linear numbers for each pixel. */
export function textureOf({ width, height, data }, rect) {
  const texture = gl.createTexture()
  gl.bindTexture(gl.TEXTURE_2D, texture)
  // Half floats can be filtered in WebGL 2 without a further extension, which full floats cannot.
  // The mipmaps made next are what the Soft readers blend.
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA16F, width, height, 0, gl.RGBA, gl.FLOAT, data)
  gl.generateMipmap(gl.TEXTURE_2D)
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR)
  for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) gl.texParameteri(gl.TEXTURE_2D, side, gl.CLAMP_TO_EDGE)
  return { texture, rect, scale: width / (rect[2] - rect[0]) }
}

/**
 * Turns a byte of the canvas into linear light by a power of 2.2: 128 becomes about 0.22.
 */
const LINEAR = Array.from({ length: 256 }, (_, byte) => (byte / 255) ** 2.2)

/** Paints each of `{ name: { rect, scale, paint } }` on a canvas and makes a texture of it. */
export function paintTextures(drawings = {}, ...given) {
  const painted = Object.entries(drawings).map(([name, { rect, scale, paint }]) => {
    const [x0, y0, x1, y1] = rect
    const surface = newSurface((x1 - x0) * scale, (y1 - y0) * scale)
    // Lets `paint` work in the rect's own units: with x0 = -70 and a scale of 28, x = -70 lands on
    // pixel 0.
    surface.setTransform(scale, 0, 0, scale, -x0 * scale, -y0 * scale)
    paint(surface, ...given)
    const { width, height, data: bytes } = bytesOf(surface.canvas)
    const data = new Float32Array(bytes.length)
    // `at | 3` is the index of the same pixel's alpha, such as 7 for 5. Colours are multiplied by
    // it so that filtering brings no fringe from clear pixels, and the alpha itself is just
    // divided by 255.
    for (let at = 0; at < bytes.length; at++) data[at] = ((at % 4 === 3 ? 1 : LINEAR[bytes[at]]) * bytes[at | 3]) / 255
    return [name, textureOf({ width, height, data }, rect)]
  })
  return Object.fromEntries(painted)
}

/**
 * Frees the memory on the graphics card. The textures must not be handed to `shade` afterwards.
 */
export function releaseTextures(textures) {
  for (const { texture } of Object.values(textures)) gl.deleteTexture(texture)
}

export function canvasOf({ width, height, data }) {
  const surface = newSurface(width, height)
  const pixels = surface.createImageData(width, height)
  // The pixel array rounds and clamps, so 1.2 ends as 255. No curve is applied: the data must
  // already be meant for display, with colours not multiplied by alpha.
  for (let at = 0; at < data.length; at++) pixels.data[at] = 255 * data[at]
  surface.putImageData(pixels, 0, 0)
  return surface.canvas
}

export const bytesOf = (canvas) => canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height)

export function resized(canvas, width, height = (canvas.height * width) / canvas.width) {
  const surface = newSurface(width, height)
  surface.drawImage(canvas, 0, 0, surface.canvas.width, surface.canvas.height)
  return surface.canvas
}

/**
 * A data URL has a header up to its comma, and the part after it is the base64 text that
 * `saveAsset` is given.
 */
export const base64Of = (canvas, type, quality) => canvas.toDataURL(type, quality).split(',')[1]

/** A quality of 1 loses nothing. */
export const saveWebp = (path, canvas, quality) => globalThis.saveAsset(path, base64Of(canvas, 'image/webp', quality))
export const savePicture = (name, canvas, quality = 0.82) => saveWebp(`desk/${name}.webp`, canvas, quality)
