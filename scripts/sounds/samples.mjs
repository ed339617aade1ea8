// The paper's sounds, from seeded noise. Times are in seconds and pitches in hertz.

export const RATE = 44_100

/** A band of the noise, whose middle may move. `pitchAt` is given the share of the length that has passed. */
function band(noise, pitchAt, sharpness) {
  let [low, middle] = [0, 0]
  return noise.map((value, at) => {
    const step = 2 * Math.sin((Math.PI * pitchAt(at / noise.length)) / RATE)
    low += step * middle
    middle += step * (value - low - middle / sharpness)
    return middle
  })
}

const silence = (length) => new Float32Array(Math.round(length * RATE))
const hiss = (random, length) => silence(length).map(() => 2 * random() - 1)
const shaped = (sound, gainAt) => sound.map((value, at) => value * gainAt(at / sound.length))
/** Rises to 1 at `top` and falls again. */
const swell = (top) => (t) => Math.sin((Math.PI / 2) * (t < top ? t / top : (1 - t) / (1 - top))) ** 2
const struck = (t) => Math.min(1, t * 150) * Math.exp(-7 * t) * (1 - t)

/** Each part is when it begins, its gain and its sound. */
function mixed(length, parts) {
  const sum = silence(length)
  for (const [start, gain, sound] of parts) {
    const first = Math.round(start * RATE)
    sound.subarray(0, sum.length - first).forEach((value, at) => (sum[first + at] += gain * value))
  }
  return sum
}

const knock = (random, length, pitch) =>
  shaped(
    band(hiss(random, length), () => pitch, 1.2),
    struck,
  )

/** Damped tones: the higher ones are fainter and die sooner. */
function tones(length, pitches) {
  const partial = (pitch, index) => {
    const wave = silence(length / (1 + index / 2)).map((_, at) => Math.sin((2 * Math.PI * pitch * at) / RATE))
    return [0, 1 / (1 + index), shaped(wave, struck)]
  }
  return mixed(length, pitches.map(partial))
}

const crackles = (random, count, from, to) =>
  Array.from({ length: count }, () => [
    from + (to - from) * random(),
    0.6 * random() ** 2,
    knock(random, 0.012, 2500 + 2500 * random()),
  ])

function pageTurn(random, length) {
  const top = 2600 + 1200 * random()
  const sweep = band(hiss(random, length * 0.85), (t) => 700 + top * Math.sin(Math.PI * t ** 1.3), 1.3)
  return mixed(length, [
    [0, 0.5, shaped(sweep, swell(0.45 + 0.2 * random()))],
    ...crackles(random, Math.round(50 * length), 0.05 * length, 0.7 * length),
    [0.74 * length, 1, knock(random, 0.22 * length, 520)],
  ])
}

function ringRustle(random) {
  const tick = (_, index) => {
    const pitch = 2700 + 900 * random()
    return [0.01 + 0.017 * index + 0.012 * random(), 0.8 ** index, tones(0.07, [pitch, pitch * 1.62, pitch * 2.41])]
  }
  return mixed(0.22, [
    [
      0,
      0.15,
      shaped(
        band(hiss(random, 0.18), () => 4200, 2),
        swell(0.25),
      ),
    ],
    ...Array.from({ length: 7 }, tick),
  ])
}

function bookClose(random) {
  const pitch = 78 + 24 * random()
  return mixed(0.45, [
    [
      0,
      0.25,
      shaped(
        band(hiss(random, 0.14), (t) => 400 + 900 * t, 1),
        swell(0.85),
      ),
    ],
    [0.12, 1, tones(0.32, [pitch, pitch * 1.7, pitch * 2.9])],
    [0.12, 1.6, knock(random, 0.1, 650)],
  ])
}

const placing = (length, pitches, clack) => (random) =>
  mixed(length, [
    [0.01, 0.6, tones(length - 0.02, pitches)],
    [0.01, 0.7, tones(0.14, [130, 215])],
    [0.01, 1, knock(random, 0.04, clack)],
    [0.055, 0.3, knock(random, 0.04, clack)],
  ])

const shelfPick = (random) =>
  mixed(0.36, [
    [0.01, 0.12, tones(0.08, [240, 410])],
    [
      0.02,
      0.6,
      shaped(
        band(hiss(random, 0.32), (t) => 500 + 1500 * t, 1.5),
        swell(0.6),
      ),
    ],
    ...crackles(random, 5, 0.08, 0.26),
  ])

/** The noise is filtered twice over and the second half kept, so that the end runs into the beginning. */
const scratch = (pitch, sharpness, strokes) => (random) => {
  const noise = hiss(random, 2)
  const wavering = (t) => pitch * (1 + 0.12 * Math.sin(4 * Math.PI * strokes * t))
  const loop = band(Float32Array.from([...noise, ...noise]), wavering, sharpness).subarray(noise.length)
  return shaped(loop, (t) => 1 + 0.2 * Math.sin(2 * Math.PI * strokes * t) + 0.12 * Math.sin(2 * Math.PI * 17 * t))
}

/** Each is given its own source of numbers from 0 to below 1. */
export const SAMPLES = {
  'page-turn-1': (random) => pageTurn(random, 0.46),
  'page-turn-2': (random) => pageTurn(random, 0.5),
  'page-turn-3': (random) => pageTurn(random, 0.55),
  'page-turn-fast': (random) => pageTurn(random, 0.24),
  'page-turn-slow': (random) => pageTurn(random, 0.9),
  'ring-rustle-1': ringRustle,
  'ring-rustle-2': ringRustle,
  'ring-rustle-3': ringRustle,
  'book-close-1': bookClose,
  'book-close-2': bookClose,
  'shelf-place-glass': placing(0.5, [1480, 2630, 4110, 5890], 3000),
  'shelf-place-wood': placing(0.22, [230, 470, 810, 1260], 1100),
  'shelf-pick': shelfPick,
  'pen-loop': scratch(3800, 1.6, 7),
  'highlighter-loop': scratch(1500, 3.5, 3),
}
