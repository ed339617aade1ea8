// Renders the photos of the demo planners into assets/demo-photos, with their index. Each is a fragment shader in
// scripts/demo-photos, drawn many times from slightly different points of the lens and averaged.
// node scripts/make-demo-photos.mjs [sea cake …] renders only those; without a graphics card all six take some minutes.
import { createHash } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { chromium } from 'playwright'
import { findBrowser } from './browser.mjs'

const MOST_BYTES = 150_000
const [WIDE, TALL] = [
  { w: 1080, h: 810 },
  { w: 810, h: 1080 },
]

/**
 * The shaders of a photo are joined in this order behind the camera's. GLSL needs a name declared
 * before its use, so shared pieces come first.
 */
const photos = {
  sky: { ...WIDE, passes: 8, shaders: ['sky'] },
  sea: { ...WIDE, passes: 18, shaders: ['sea'] },
  cafe: { ...TALL, passes: 18, shaders: ['table', 'cafe'] },
  cake: { ...WIDE, passes: 18, shaders: ['table', 'cake'] },
  walk: { ...TALL, passes: 12, shaders: ['walk'] },
  ticket: { ...WIDE, passes: 18, shaders: ['table', 'ticket'] },
}

const shader = (name) => readFileSync(new URL(`demo-photos/${name}.glsl`, import.meta.url), 'utf8')
const asset = (name) => new URL(`../assets/demo-photos/${name}`, import.meta.url)

/** Runs in the page. Answers the best JPEG that is small enough, in base64. */
function render({ w, h, passes, source, mostBytes }) {
  const canvas = () => Object.assign(globalThis.document.createElement('canvas'), { width: w, height: h })
  const gl = canvas().getContext('webgl2')
  // WebGL 2 can't draw into 32-bit float buffers without this extension.
  gl.getExtension('EXT_color_buffer_float')
  const program = gl.createProgram()
  // The corners are (-1,-1), (3,-1) and (-1,3): one triangle that covers the whole picture and
  // needs no vertex buffer.
  const triangle = '#version 300 es\nvoid main(){gl_Position=vec4(gl_VertexID==1?3.:-1.,gl_VertexID==2?3.:-1.,0,1);}'
  for (const [type, text] of [
    [gl.VERTEX_SHADER, triangle],
    [gl.FRAGMENT_SHADER, source],
  ]) {
    const stage = gl.createShader(type)
    gl.shaderSource(stage, text)
    gl.compileShader(stage)
    if (!gl.getShaderParameter(stage, gl.COMPILE_STATUS)) throw new Error(gl.getShaderInfoLog(stage))
    gl.attachShader(program, stage)
  }
  gl.linkProgram(program)
  gl.useProgram(program)
  const film = gl.createRenderbuffer()
  gl.bindRenderbuffer(gl.RENDERBUFFER, film)
  // Floats keep light brighter than 1, which the tone curve below still needs; bytes would cut it
  // off before averaging.
  gl.renderbufferStorage(gl.RENDERBUFFER, gl.RGBA32F, w, h)
  gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer())
  gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.RENDERBUFFER, film)
  gl.uniform2f(gl.getUniformLocation(program, 'size'), w, h)
  gl.uniform1f(gl.getUniformLocation(program, 'passes'), passes)

  // `light` gathers the average of all passes, `once` holds the pass just read.
  const [light, once] = [new Float32Array(w * h * 4), new Float32Array(w * h * 4)]
  for (let pass = 0; pass < passes; pass++) {
    gl.uniform1f(gl.getUniformLocation(program, 'pass'), pass)
    gl.drawArrays(gl.TRIANGLES, 0, 3)
    gl.readPixels(0, 0, w, h, gl.RGBA, gl.FLOAT, once)
    // A pixel that came out as NaN counts as dark in this pass; added as it is, it would spoil the
    // sum for good. With 18 passes each gives an eighteenth.
    for (let at = 0; at < once.length; at++) light[at] += (once[at] || 0) / passes
  }
  // WebGL calls don't throw when the context is lost, so without this question a black or half-lit
  // photo would pass as finished.
  if (gl.isContextLost()) throw new Error('the browser gave up on the shader')

  // One film for all six: warm, with soft highlights, lifted blacks and darker corners.
  const [warmth, black] = [
    [1.04, 1, 0.93],
    [9, 7, 7],
  ]
  const picture = new globalThis.ImageData(w, h)
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      // 1 in the middle, falling to 1 - 0.5 × (0.25 + 0.25) = 0.75 in the corners.
      const corner = 1 - 0.5 * ((x / w - 0.5) ** 2 + (y / h - 0.5) ** 2)
      for (let channel = 0; channel < 3; channel++) {
        // WebGL reads rows from the bottom up and ImageData counts from the top, so row 0 takes
        // the film's row h - 1.
        const lit = Math.max(0, light[((h - 1 - y) * w + x) * 4 + channel]) * warmth[channel] * corner
        // The curve presses bright light together: 0 stays 0 and 1 becomes 2.57 / 3.29, about
        // 0.78. Very bright light would pass 1, hence the cap.
        const exposed = Math.min(1, (lit * (2.51 * lit + 0.06)) / (lit * (2.43 * lit + 0.7) + 0.16))
        // The power turns linear light into screen values, which are then spread from the lifted
        // black up to 254.
        picture.data[(y * w + x) * 4 + channel] = black[channel] + (254 - black[channel]) * exposed ** (1 / 2.2)
      }
      picture.data[(y * w + x) * 4 + 3] = 255
    }
  const print = canvas()
  print.getContext('2d').putImageData(picture, 0, 0)
  // Goes down from the best quality and stops at the first that fits. Four base64 characters stand
  // for three bytes, so 200,000 characters are the 150,000 bytes allowed.
  for (let quality = 0.86; quality > 0.3; quality -= 0.04) {
    const jpeg = print.toDataURL('image/jpeg', quality).split(',')[1]
    if (jpeg.length * 0.75 <= mostBytes) return jpeg
  }
  throw new Error('the photo is too fine for its size')
}

const asked = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(photos)
const browser = await chromium.launch({
  executablePath: findBrowser(),
  args: ['--enable-unsafe-swiftshader', '--disable-gpu-watchdog'],
})
try {
  const page = await browser.newPage()
  for (const name of asked) {
    // The page needs the finished source and not the names of its pieces, so these are taken out
    // of what is sent.
    const { shaders, ...photo } = photos[name]
    const source = ['camera', ...shaders].map(shader).join('\n')
    const bytes = Buffer.from(await page.evaluate(render, { ...photo, source, mostBytes: MOST_BYTES }), 'base64')
    writeFileSync(asset(`demo-${name}.jpg`), bytes)
    console.log(`${name}: ${bytes.length} bytes`)
  }
} finally {
  await browser.close()
}

/**
 * The index is rebuilt from the files on disk for all photos, including those not rendered now;
 * each must therefore have been rendered once, or reading it throws.
 */
const index = Object.entries(photos).map(([name, { w, h }]) => {
  const bytes = readFileSync(asset(`demo-${name}.jpg`))
  return [`demo-${name}`, { w, h, bytes: bytes.length, sha256: createHash('sha256').update(bytes).digest('hex') }]
})
writeFileSync(asset('demo-photos.json'), `${JSON.stringify(Object.fromEntries(index), null, 2)}\n`)
