/*
 * Runs whole hosts with the recorded desktop to see how a start and an end meet: a window that
 * fails to open, a second start while the planner closes, and a file request that never returns.
 * The first two go through runHost, the last calls leaveSilentDrives directly with faked timers
 * and a mocked kill.
 */
import { execFileSync } from 'node:child_process'
import { mkdtemp, open, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createHandClock } from '../../services/clock.ts'
import { createRecordedDesktop } from '../desktop/recorded.ts'
import { runHost } from '../main.ts'
import { leaveSilentDrives } from './quit.ts'
import { startTestHost } from './test-host.ts'

test.each([true, false])(
  'a first window that cannot open is a failure, unless the program is ended meanwhile: %s',
  async (ends) => {
    const root = await mkdtemp(join(tmpdir(), 'host-'))
    onTestFinished(() => rm(root, { recursive: true, force: true, maxRetries: 10 }))
    const desktop = createRecordedDesktop()
    // Where the program is to end, quit is asked for before the window fails, so runHost must
    // already know of it when the error arrives.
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

test('a start while the planner closes waits: a planner that stays comes to the front, one that goes leaves it the folder', async () => {
  const { planner, desktop, startAgain, end } = await startTestHost()
  const startWhileClosing = async () => {
    // One close only begins the closing. The page then decides: "window.stay" keeps the planner, a
    // second "window.close" lets it go.
    planner.send('window.close')
    const start = startAgain()
    // A refused start asks again after 20 ms, so one still open after 100 ms has been put off and
    // not answered.
    const waits = new Promise((done) => setTimeout(done, 100, 'waits'))
    expect(await Promise.race([start, waits])).toBe('waits')
    return { start }
  }
  const refused = await startWhileClosing()
  // Minimized first, so that the false below shows that the waiting start brought the planner to
  // the front.
  planner.minimize()
  planner.send('window.stay')
  expect([await refused.start, planner.state().minimized]).toEqual([null, false])

  const closed = await startWhileClosing()
  planner.send('window.close')
  const next = await closed.start
  // By then nothing of this program uses the folder any more.
  expect(desktop.asked('program.end')).toHaveLength(1)
  await next!.release()
  await end()
})

// A pipe without a writer answers as little as a drive that is gone.
test.runIf(process.platform === 'linux')('the program ends though a drive never answers', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quit-'))
  const pipe = join(folder, 'pipe')
  execFileSync('mkfifo', [pipe])
  // The real call would end the test run. Throwing also breaks the loop in leaveSilentDrives,
  // which would otherwise go on looking.
  const kill = vi.spyOn(process, 'kill').mockImplementation(() => {
    throw new Error('killed')
  })
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // Opening a pipe to read waits for a writer, which keeps a file request of Node active.
  const waiting = open(pipe, 'r')
  onTestFinished(async () => {
    vi.useRealTimers()
    vi.restoreAllMocks()
    // The writer opened here lets the waiting open finish, so that both ends can be closed.
    for (const file of await Promise.all([waiting, open(pipe, 'w')])) await file.close()
    await rm(folder, { recursive: true })
  })

  const end = expect(leaveSilentDrives()).rejects.toThrow('killed')
  // The limit is 5000 ms in looks of 50 ms: after 4000 ms nothing may be killed yet, after 6000 ms
  // it must have happened.
  await vi.advanceTimersByTimeAsync(4000)
  expect(kill).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  await end
  expect(kill).toHaveBeenCalledWith(process.pid, 'SIGKILL')
})
