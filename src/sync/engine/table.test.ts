import { expect, test, vi } from 'vitest'
import { Hlc } from '../../core/sync/clock.ts'
import { extKey } from '../../core/sync/keys.ts'
import { bookId } from '../../store/testing.ts'
import { MemorySyncStorage } from './storage.ts'
import { PROTOCOL_VERSION, RecordTable } from './table.ts'

test('long records are stored a few at a time, and the head only with the last of them', async () => {
  const storage = new MemorySyncStorage()
  const write = vi.spyOn(storage, 'write')
  const nodeId = '0'.repeat(16)
  const meta = {
    v: 1,
    nodeId,
    hlc: null,
    head: 5,
    imported: true,
    lastSyncAt: null,
    pv: PROTOCOL_VERSION,
    ek: 1,
  } as const
  const table = new RecordTable(storage, { ...meta }, new Hlc(nodeId, null, Date.now))
  for (let month = 1; month <= 5; month++) {
    const shadow = { s: { picture: 'x'.repeat(300_000) }, c: {} }
    table.touch(table.entry(extKey(bookId(1), `ink-2026-0${month}`)), { shadow })
  }
  await table.flush()
  expect(write.mock.calls.map(([{ put, meta }]) => [put!.length, meta !== undefined])).toEqual([
    [2, false],
    [2, false],
    [1, true],
  ])
  expect(storage.records.size).toBe(5)
})
