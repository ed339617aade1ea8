// Draws the grain of all paper into assets/paper-grain.png: one small picture of specks that is tiled. Every start would take longer if
// the windows drew it.
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { PNG } from 'pngjs'
import { projectFolder } from './prepare.mjs'

const size = 180
let state = 11400714819323198485n

function draw(below) {
  state = BigInt.asUintN(64, state * 6364136223846793005n + 1442695040888963407n)
  return Number((state >> 33n) % BigInt(below))
}

/**
 * A thin black over the paper. It darkens what lies below exactly as if it were multiplied with specks of the drawn brightness, and is
 * shown in half the time: multiplying makes the browser draw the paper into a layer of its own.
 */
const picture = new PNG({ width: size, height: size })
for (let at = 3; at < picture.data.length; at += 4) {
  const drawn = draw(1000)
  if (drawn < 160) picture.data[at] = Math.round((18 + (drawn % 40)) * (1 - (200 + (drawn % 56)) / 255))
}
writeFileSync(
  join(projectFolder, 'assets/paper-grain.png'),
  PNG.sync.write(picture, { colorType: 4, deflateLevel: 9, deflateStrategy: 0, filterType: 0 }),
)
