import { afterAll, expect, onTestFinished, test } from 'vitest'
import { canHaveDisplay, onOwnDisplay, stopOwnDisplay } from '../../../../tests/bench/display.ts'
import { openXConnection } from './x11-connection.ts'
import { connectX11 } from './x11.ts'

afterAll(stopOwnDisplay)

test.runIf(canHaveDisplay())('a window revealed just when the browser asks for its frame gets one', () =>
  onOwnDisplay(async () => {
    const display = (await connectX11())!
    const { answer, atom, client, root } = (await openXConnection())!
    onTestFinished(() => (display.close(), client.terminate()))
    const hints = await atom('_MOTIF_WM_HINTS')
    const setFrame = (window: number) => client.ChangeProperty(0, window, hints, hints, 32, [2, 0, 1, 0, 0])
    async function hasFrame(window: number) {
      const { data } = await answer<{ data: Buffer }>((done) => client.GetProperty(0, window, hints, 0, 0, 5, done))
      return data.length === 0 ? null : data.readUInt32LE(8) === 1
    }
    const turn = () => new Promise(setImmediate)
    // What the display says of the browser's wish and the reveal cross each other at one of these moments.
    for (let round = 0; round < 60; round++) {
      const window = client.AllocID()
      display.openUnseen(window)
      await display.pointer()
      client.CreateWindow(window, root, 0, 0, 50, 50, 0, 0, 0, 0, {})
      while ((await hasFrame(window)) !== false) await turn()
      setFrame(window)
      for (let turns = round % 10; turns > 0; turns--) await turn()
      display.openUnseen(null)
      // By then all that was on its way has been answered.
      for (let answers = 0; answers < 5; answers++) await display.pointer()
      expect(await hasFrame(window)).toBe(true)
    }
  }),
)
