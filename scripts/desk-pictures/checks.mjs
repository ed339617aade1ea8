// What a picture must satisfy. A fault is reported at the end; the picture is written all the same, to be looked at.
import { bytesOf as colourBytes } from '../../src/core/page/colours.ts'
import { bytesOf } from './shader.mjs'

const demand = (holds, fault) => holds || globalThis.reportFault(fault)

/** From the last line to the first it changes no more than between the lines beside them. */
export function checkWraps(name, canvas) {
  const { width, height, data } = bytesOf(canvas)
  for (const [lines, length, lineStep, step] of [
    [width, height, 4, 4 * width],
    [height, width, 4 * width, 4],
  ]) {
    const change = (line) => {
      let sum = 0
      for (let at = 0; at < length; at++)
        sum += Math.abs(
          data[(line % lines) * lineStep + at * step + 1] - data[((line + 1) % lines) * lineStep + at * step + 1],
        )
      return sum / length
    }
    const usual = Math.max(...[-5, -4, -3, -2, 0, 1, 2, 3].map((line) => change(lines + line)))
    demand(change(lines - 1) <= 1.5 * usual + 1, `${name} has a step where it repeats`)
  }
}

/** The desk's colour is that of the tile under its light, so the two only have to be of a kind. */
export function checkMean(name, canvas, colour) {
  const mean = meanOf(canvas, [0, 0, 1, 1])
  const off = Math.max(...colourBytes(colour).map((byte, channel) => Math.abs(byte - mean[channel])))
  demand(off <= 80, `${name} is ${Math.round(off)} of 255 off its desk's colour ${colour}`)
}

export function checkUnclipped(name, canvas) {
  const { data } = bytesOf(canvas)
  let clipped = 0
  for (let at = 0; at < data.length; at += 4) {
    const peak = Math.max(data[at], data[at + 1], data[at + 2])
    if (data[at + 3] === 255 && (peak === 255 || peak === 0)) clipped++
  }
  demand(clipped < data.length / 400, `more than 1 % of ${name} is clipped`)
}

/** Two plates show the same where both are opaque. */
export function checkOverlap(lower, upper) {
  const ends = (index, sign) => [lower, upper].map(({ rect, feather }) => rect[index] + sign * feather)
  const shared = [Math.max(...ends(0, 1)), Math.max(...ends(1, 1)), Math.min(...ends(2, -1)), Math.min(...ends(3, -1))]
  if (shared[2] <= shared[0] || shared[3] <= shared[1]) return
  const [a, b] = [lower, upper].map(({ rect, canvas }) =>
    meanOf(
      canvas,
      shared.map((value, index) => (value - rect[index % 2]) / (rect[2 + (index % 2)] - rect[index % 2])),
    ),
  )
  const off = Math.max(...a.map((value, channel) => Math.abs(value - b[channel])))
  demand(off <= 3, `${upper.file} is ${off.toFixed(1)} of 255 off ${lower.file}`)
}

function meanOf(canvas, [u0, v0, u1, v1]) {
  const { width, height } = canvas
  const { data } = canvas.getContext('2d').getImageData(u0 * width, v0 * height, (u1 - u0) * width, (v1 - v0) * height)
  const sums = [0, 0, 0, 0]
  for (let at = 0; at < data.length; at++) sums[at % 4] += data[at]
  return sums.slice(0, 3).map((sum) => sum / (data.length / 4))
}
