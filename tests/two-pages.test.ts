// Two pages in a real window, as the display shows them.
import { expect, onTestFinished, test } from 'vitest'
import x11, { type ServerDisplay } from 'x11'
import { canHaveDisplay, onOwnDisplay, stopOwnDisplay } from './bench/display.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

/**
 * Starts the program twice on the same folder, over a desktop painted in one flat colour, and
 * reads single pixels of the screen. Wherever a pixel has exactly that colour, the window lets the
 * desktop through. The first run makes the planner and switches the spread on; the second does
 * neither, so what it shows must have been stored.
 */
const DESKTOP = 0x4d7ea8
/**
 * The image format in which X sends each pixel as one value instead of plane by plane.
 */
const WHOLE_PIXELS = 2

/** Paints the desktop, and answers how to read a pixel of the screen. */
async function paintDesktop(): Promise<(x: number, y: number) => Promise<number>> {
  const { client, screen } = await new Promise<ServerDisplay>((done, fail) =>
    x11.createClient((error, display) => (error ? fail(error) : done(display))),
  )
  onTestFinished(() => client.terminate())
  const { root } = screen[0]!
  client.ChangeWindowAttributes(root, { backgroundPixel: DESKTOP })
  // A new background shows only when the window is cleared. A width and height of 0 reach to its
  // far edges.
  client.ClearArea(root, 0, 0, 0, 0, 0)
  // The lowest byte comes first: a8 7e 4d is read as 0x4d7ea8, which can be compared with DESKTOP
  // directly.
  return (x, y) =>
    new Promise((done, fail) =>
      client.GetImage(WHOLE_PIXELS, root, Math.round(x), Math.round(y), 1, 1, 0xffffff, (error, image) =>
        error ? fail(error) : done(image.data.readUIntLE(0, 3)),
      ),
    )
}

const hasNoDisplay = !canHaveDisplay()

test.skipIf(hasNoDisplay)(
  'the desktop shows in the gutter and in place of a missing page, also after a restart',
  async () => {
    const folder = newDataFolder()
    onTestFinished(folder.remove)
    onTestFinished(stopOwnDisplay)
    await onOwnDisplay(async () => {
      const pixelAt = await paintDesktop()
      for (const first of [true, false]) {
        const program = await startProgram(folder.path, { QUILLMOOR_HEADLESS: '0' })
        try {
          const window = await program.window('main')
          /** On the left page, in the gutter and on the right page, above the first ring. */
          const desktopShows = async () => {
            // With a width of 1000 the points lie 300, 500 and 700 to the right of the window's
            // left edge.
            const [x, y, width] = await window.evaluate(() => [screenX, screenY, innerWidth] as const)
            return Promise.all(
              [0.3, 0.5, 0.7].map(async (share) => (await pixelAt(x + share * width, y + 20)) === DESKTOP),
            )
          }
          if (first) {
            await makeFirstPlanner(window)
            await (await program.window('palette')).click('[data-spread-toggle]')
          }
          await window.waitForSelector('[data-see-through]')
          await expect.poll(desktopShows).toEqual([false, true, false])
          // `finally` still ends the program here, before the next round starts it on the same
          // folder.
          if (first) continue
          // Each turn has to come to rest before the next press. At spread 0 there is no left
          // page, so the desktop shows there as well as in the gutter.
          for (const spread of [1, 0]) {
            await window.click('[data-turn="prev"]')
            await window.waitForSelector(`[data-spread="${spread}"]:not(.turning)`)
          }
          await expect.poll(desktopShows).toEqual([true, true, false])
        } finally {
          await program.end()
        }
      }
    })
  },
)
