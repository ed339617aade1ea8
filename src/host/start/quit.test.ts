import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { createHandClock } from '../../services/clock.ts'
import { createRecordedDesktop } from '../desktop/recorded.ts'
import { runHost } from '../main.ts'

test.each([true, false])(
  'a first window that cannot open is a failure, unless the program is ended meanwhile: %s',
  async (ends) => {
    const root = await mkdtemp(join(tmpdir(), 'host-'))
    onTestFinished(() => rm(root, { recursive: true, force: true, maxRetries: 10 }))
    const desktop = createRecordedDesktop()
    desktop.windows.open = async () => {
      if (ends) desktop.program.quit()
      throw new Error('the browser has ended')
    }
    const surroundings = { dataFolder: root, args: [], env: { QUILLMOOR_NO_NEWS: '1' }, clock: createHandClock(0) }
    const running = runHost({ ...surroundings, startDesktop: async () => desktop })
    if (!ends) await expect(running).rejects.toThrow('the browser has ended')
    else {
      await running
      await expect.poll(() => desktop.asked('program.end')).toHaveLength(1)
    }
  },
)
