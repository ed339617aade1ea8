/*
 * Runs takeSnapshots on a recorded desktop, while the test plays the view that lists scenes and
 * reports them ready. Of two scenes the first lets its minute pass and reports only once the
 * second is loaded. The timeouts are faked, but the pictures are written to a real folder.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createHostBridge } from '../bridge/calls.ts'
import { createRecordedDesktop } from '../desktop/recorded.ts'
import { takeSnapshots } from './run.ts'

test('a scene that gets ready after its time is not taken for the next one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const folder = await mkdtemp(join(tmpdir(), 'snap-'))
  onTestFinished(() => {
    vi.useRealTimers()
    return rm(folder, { recursive: true })
  })
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'log').mockReturnValue()
  const desktop = createRecordedDesktop()
  const bridge = createHostBridge({ windows: desktop.windows.all, snapshots: true })
  desktop.serveViews(bridge)
  const taken = takeSnapshots(folder, { desktop, bridge, env: {} })
  await vi.waitFor(() => expect(desktop.windows.all()).toHaveLength(1))
  const [window] = desktop.windows.all()
  const loads = () => desktop.asked('load').length
  let drawn = ''
  desktop.answer('picture', () => Buffer.from(drawn))

  const scene = (name: string) => ({ name, file: 'a-scene.tsx', width: 10, height: 10 })
  window!.send('snap.list', [scene('late'), scene('next')])
  await vi.waitFor(() => expect(loads()).toBe(1))
  await vi.advanceTimersByTimeAsync(60_000)
  await vi.waitFor(() => expect(loads()).toBe(2))
  window!.send('snap.ready', 'late')
  // Longer than the pause before a picture: had 'late' counted for the second scene, next.png
  // would now be written from the empty `drawn`.
  await vi.advanceTimersByTimeAsync(1000)
  drawn = 'the next scene'
  window!.send('snap.ready', 'next')
  await vi.advanceTimersByTimeAsync(1000)
  // The one failure is 'late', which ran out of time.
  expect(await taken).toBe(1)
  expect(await readFile(join(folder, 'next.png'), 'utf8')).toBe(drawn)
})
