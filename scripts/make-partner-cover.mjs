// Paints assets/partner-cover.jpg: navy book cloth in soft light, a double rule and a laurel in gold, and a quiet middle for stickers.
import { writeFileSync } from 'node:fs'
import { chromium } from 'playwright'
import { findBrowser } from './browser.mjs'

const MOST_BYTES = 500_000

/**
 * The page runs this from its source text, so it can use nothing from the module around it,
 * neither imports nor MOST_BYTES. Its answer is a string, which crosses back to Node without loss.
 */
function paint(width, height) {
  const canvas = Object.assign(globalThis.document.createElement('canvas'), { width, height })
  const surface = canvas.getContext('2d')
  let seed = 718
  // A fixed seed gives the same cloth on every run. `>>> 0` keeps the state an unsigned 32-bit
  // number, so the result is at least 0 and below 1. One call more or less shifts every draw after
  // it.
  const random = () => (seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0) / 2 ** 32
  const blend = (gradient, colours) => {
    colours.forEach((colour, at) => gradient.addColorStop(at / (colours.length - 1), colour))
    return gradient
  }
  surface.fillStyle = blend(surface.createRadialGradient(600, 700, 0, 800, 1200, 2300), [
    '#31446f',
    '#223257',
    '#141e38',
  ])
  surface.fillRect(0, 0, width, height)

  // Threads of uneven strength, and here and there a thicker stretch.
  const thread = () => (random() < 0.5 ? `rgba(200,215,255,${0.04 * random()})` : `rgba(0,4,20,${0.13 * random()})`)
  // One counter serves both directions up to the height, so upright threads beyond x = 1916 fall
  // outside the canvas but still use up random numbers.
  for (let at = 0; at < height; at += 8) {
    surface.fillStyle = thread()
    surface.fillRect(0, at, width, 4)
    surface.fillStyle = thread()
    surface.fillRect(at, 0, 4, height)
  }
  for (let count = 0; count < 1500; count++) {
    const length = 30 + random() * 130
    surface.fillStyle = thread()
    surface.fillRect(
      8 * Math.floor((random() * width) / 8),
      8 * Math.floor((random() * height) / 8),
      ...(count % 2 ? [length, 4] : [4, length]),
    )
  }

  const gold = blend(surface.createLinearGradient(0, 0, width, height), [
    '#c9a45a',
    '#f1dca0',
    '#bf974c',
    '#e6cb88',
    '#a9823f',
  ])
  Object.assign(surface, {
    strokeStyle: gold,
    fillStyle: gold,
    shadowColor: 'rgba(0,0,12,0.6)',
    shadowBlur: 3,
    shadowOffsetY: 2,
  })
  for (const [inset, thick] of [
    [130, 7],
    [156, 2.5],
  ]) {
    surface.lineWidth = thick
    // The left margin is 30 wider: with inset 130 the rule runs from x = 160 to 1786, around the
    // middle 973. The laurel's `width / 2 + 15` is that same 973.
    surface.strokeRect(inset + 30, inset, width - 2 * inset - 30, height - 2 * inset)
  }

  const leaf = (turn, length) => {
    surface.save()
    surface.rotate(turn)
    surface.beginPath()
    surface.moveTo(0, 0)
    surface.quadraticCurveTo(-length * 0.5, -length * 0.32, -length, 0)
    surface.quadraticCurveTo(-length * 0.5, length * 0.32, 0, 0)
    surface.fill()
    surface.restore()
  }
  Object.assign(surface, { strokeStyle: '#dcc07c', fillStyle: '#dcc07c', lineWidth: 4, lineCap: 'round' })
  for (const side of [1, -1]) {
    // This replaces the former transform instead of adding to it; side -1 mirrors the same branch.
    surface.setTransform(side, 0, 0, 1, width / 2 + 15, 520)
    surface.beginPath()
    surface.arc(0, 0, 150, Math.PI / 2 + 0.04, Math.PI / 2 + 2.35)
    surface.stroke()
    for (let pair = 0; pair < 9; pair++) {
      surface.save()
      // Turning and then moving 150 down puts the origin on the arc. The last pair turns by 0.27 +
      // 8 * 0.26 = 2.35, just where the arc ends, and has a single leaf.
      surface.rotate(0.27 + pair * 0.26)
      surface.translate(0, 150)
      for (const turn of pair === 8 ? [0.12] : [-0.52, 0.8]) leaf(turn, 62 - pair * 1.6)
      surface.restore()
    }
  }
  return canvas.toDataURL('image/jpeg', 0.74).split(',')[1]
}

const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  const page = await browser.newPage()
  const bytes = Buffer.from(await page.evaluate(`(${paint})(1916, 3000)`), 'base64')
  // Thrown before the write, so a cover that is too large leaves the old file as it was.
  if (bytes.length > MOST_BYTES) throw new Error(`The cover takes ${bytes.length} bytes`)
  writeFileSync(new URL('../assets/partner-cover.jpg', import.meta.url), bytes)
} finally {
  await browser.close()
}
