/*
 * Runs `publishMirror` on fake timers against a bus made by hand, which collects what is posted
 * and lets the test speak as another window. The bridge must be in place before publishing starts,
 * and the timers and bridge are put back at the end.
 */
import { expect, test, vi } from 'vitest'
import type { Bridge, BusMessage } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import { MIRROR_MSG, MIRROR_REQUEST } from '../../bridge/mirror-messages.ts'
import { plannerStore } from '../planner-store.ts'
import { bookEntry, plannerWith } from '../testing.ts'
import type { ShellMirror } from './mirror.ts'
import { publishMirror } from './publish-mirror.ts'

test('a burst of edits reaches the other windows once, with what they count to', async () => {
  vi.useFakeTimers()
  const posted: BusMessage[] = []
  // Does nothing until `on` swaps in the publisher's listener.
  let hear = (_message: BusMessage) => {}
  const bus = {
    post: (message: BusMessage) => posted.push(message),
    on: (listener: typeof hear) => ((hear = listener), () => {}),
  }
  useBridge({ bus, storage: { dataDir: async () => '/data' } } as unknown as Bridge)
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  const stop = publishMirror()
  await vi.advanceTimersByTimeAsync(100)
  // Drops what the start posted, so that only the burst is counted.
  posted.length = 0

  // Ten edits, 3 ms apart, span 30 ms and must end in one message.
  for (let n = 0; n < 10; n++) {
    plannerStore.setComment('2026-03-02', `비 ${n}`)
    await vi.advanceTimersByTimeAsync(3)
  }
  await vi.advanceTimersByTimeAsync(1000)
  expect(posted).toHaveLength(1)
  expect(posted[0]).toMatchObject({ type: MIRROR_MSG, payload: { stats: { recordKeys: ['2026-03-02'] } } })
  expect(posted[0]!.payload).not.toHaveProperty('books')

  // Another letter changes nothing that they show; a window that opens asks for everything.
  plannerStore.setComment('2026-03-02', '비 !')
  await vi.advanceTimersByTimeAsync(1000)
  expect(posted).toHaveLength(1)
  // The answer is expected at once, without moving the timers.
  hear({ type: MIRROR_REQUEST })
  expect(posted[1]).toMatchObject({ payload: { ready: true, dataDir: '/data', stats: { recordKeys: ['2026-03-02'] } } })
  expect((posted[1]!.payload as ShellMirror).books).toHaveLength(1)
  stop()
  useBridge(null)
  vi.useRealTimers()
})
