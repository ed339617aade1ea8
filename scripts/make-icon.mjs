// Draws the program's icon in every size that a system asks for, into assets/icon/icon.ico. Run it when the drawing has changed.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright'
import { PNG } from 'pngjs'
import { findBrowser } from './browser.mjs'
import { projectFolder } from './prepare.mjs'

/** Those up to this size are kept as plain pixels, which the tray under X11 takes without a decoder. */
const largestPlain = 64
const sizes = [16, 20, 24, 32, 40, 48, 64, 128, 256]

const drawing = readFileSync(join(projectFolder, 'src/views/start/icon.svg'), 'utf8')
const browser = await chromium.launch({ executablePath: findBrowser() })
const page = await browser.newPage()
await page.setContent(`<style>body { margin: 0 } svg { display: block; width: 100vw; height: 100vh }</style>${drawing}`)
const pictures = []
for (const size of sizes) {
  await page.setViewportSize({ width: size, height: size })
  const png = await page.screenshot({ omitBackground: true })
  pictures.push(size > largestPlain ? png : bitmapOf(PNG.sync.read(png)))
}
await browser.close()

const list = Buffer.alloc(6 + 16 * sizes.length)
list.writeUInt16LE(1, 2)
list.writeUInt16LE(sizes.length, 4)
let offset = list.length
for (const [index, size] of sizes.entries()) {
  const at = 6 + 16 * index
  // 256 is written as 0.
  list.fill(size % 256, at, at + 2)
  list.writeUInt16LE(1, at + 4)
  list.writeUInt16LE(32, at + 6)
  list.writeUInt32LE(pictures[index].length, at + 8)
  list.writeUInt32LE(offset, at + 12)
  offset += pictures[index].length
}
writeFileSync(join(projectFolder, 'assets/icon/icon.ico'), Buffer.concat([list, ...pictures]))

/** Rows from the bottom up in blue, green, red and cover; then a mask that hides nothing, which counts into the height. */
function bitmapOf({ width: size, data }) {
  const bitmap = Buffer.alloc(40 + 4 * size * size + 4 * Math.ceil(size / 32) * size)
  bitmap.writeUInt32LE(40, 0)
  bitmap.writeInt32LE(size, 4)
  bitmap.writeInt32LE(2 * size, 8)
  bitmap.writeUInt16LE(1, 12)
  bitmap.writeUInt16LE(32, 14)
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) {
      const [red, green, blue, cover] = data.subarray(4 * (y * size + x))
      bitmap.set([blue, green, red, cover], 40 + 4 * ((size - 1 - y) * size + x))
    }
  return bitmap
}
