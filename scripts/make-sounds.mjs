// Makes the samples of assets/sounds, then decodes each again and checks it. They are committed; no start, build or test
// makes them, and nothing plays them so far.
import { mkdirSync, writeFileSync } from 'node:fs'
import { chromium } from 'playwright'
import { runnerImport } from 'vite'
import { createOggEncoder } from 'wasm-media-encoders'
import { fileURLToPath } from 'node:url'
import { findBrowser } from './browser.mjs'
import { RATE, SAMPLES } from './sounds/samples.mjs'

const MOST_BYTES = 250_000
const PEAK_DB = -7
const folder = new URL('../assets/sounds/', import.meta.url)
const randomFile = fileURLToPath(new URL('../src/core/base/random.ts', import.meta.url))
const { mulberry32 } = (await runnerImport(randomFile)).module

const peakOf = (sound) => sound.reduce((most, value) => Math.max(most, Math.abs(value)), 0)
const decibels = (level) => 20 * Math.log10(level)

const faults = []
let bytes = 0
const encoder = await createOggEncoder()
const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined })
try {
  const page = await browser.newPage()
  mkdirSync(folder, { recursive: true })
  for (const [index, [name, make]] of Object.entries(SAMPLES).entries()) {
    const file = encoded(make(mulberry32(index + 1)), index + 1)
    writeFileSync(new URL(`${name}.ogg`, folder), file)
    bytes += file.length
    const heard = await page.evaluate(decoded, [[...file], RATE])
    faults.push(...faultsOf(heard, name.endsWith('-loop')).map((fault) => `${name} ${fault}`))
  }
} finally {
  await browser.close()
}
if (bytes > MOST_BYTES) faults.push('the samples are too large together')
console.log([`${Math.round(bytes / 1000)} KB in all`, ...faults].join('\n'))
process.exitCode = faults.length ? 1 : 0

/** Without a serial number the encoder would draw one, and every run would change the files. */
function encoded(sound, oggSerialNo) {
  const gain = 10 ** (PEAK_DB / 20) / peakOf(sound)
  encoder.configure({ sampleRate: RATE, channels: 1, vbrQuality: 4, oggSerialNo })
  // The encoder writes each answer over the last one.
  const body = Buffer.from(encoder.encode([sound.map((value) => value * gain)]))
  return Buffer.concat([body, encoder.finalize()])
}

/** Runs in the browser. */
async function decoded([file, rate]) {
  const sound = await new OfflineAudioContext(1, 1, rate).decodeAudioData(Uint8Array.from(file).buffer)
  return [...sound.getChannelData(0)]
}

function faultsOf(sound, loops) {
  const [length, peak] = [sound.length / RATE, decibels(peakOf(sound))]
  const steps = sound.slice(1).map((value, at) => Math.abs(value - sound[at]))
  const usualStep = steps.reduce((sum, step) => sum + step) / steps.length
  const ends = decibels(peakOf([...sound.slice(0, RATE / 1000), ...sound.slice(-RATE / 1000)]))
  return [
    (loops ? Math.abs(length - 2) > 0.001 : length < 0.1 || length > 1) && `lasts ${length.toFixed(3)} s`,
    !(peak >= -12 && peak <= -3) && `peaks at ${peak.toFixed(1)} dB`,
    !loops && ends > -50 && `has ${ends.toFixed(1)} dB at an end`,
    loops && Math.abs(sound[0] - sound.at(-1)) > 3 * usualStep && 'has a step where it repeats',
  ].filter(Boolean)
}
