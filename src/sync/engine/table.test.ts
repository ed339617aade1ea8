/*
 * Checks how a flush of the table behaves while its storage is slow or fails. The storage's
 * `write` is replaced twice, first to fail midway and then to let changes arrive between two
 * records, before the real one stores the result.
 */
import { expect, test, vi } from 'vitest'
import { Hlc } from '../../core/sync/clock.ts'
import { extKey } from '../../core/sync/keys.ts'
import { bookId } from '../../store/testing.ts'
import { MemorySyncStorage } from './storage.ts'
import { PROTOCOL_VERSION, RecordTable } from './table.ts'

test('records are stored as one whole, with what is touched meanwhile, and the head after the last of them', async () => {
  const storage = new MemorySyncStorage()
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
  const touch = (month: number) =>
    table.touch(table.entry(extKey(bookId(1), `ink-2026-0${month}`)), { shadow: { s: { month }, c: {} } })
  for (let month = 1; month <= 3; month++) touch(month)

  // Takes one record and breaks off. That one is then among the refused, the other two are still
  // touched, and the next flush must bring all three.
  const write = vi.spyOn(storage, 'write').mockImplementationOnce(async ({ put }) => {
    for (const _ of put!) throw new Error('full')
  })
  await expect(table.flush()).rejects.toThrow()
  expect(storage.records.size).toBe(0)

  write.mockImplementationOnce(async (changes) => {
    const taken = []
    for (const record of changes.put!) {
      if (!taken.length) {
        // Touched while the first record is being taken, so the running generator still has to
        // yield it.
        touch(4)
        table.meta.head = 9
      }
      taken.push(record)
      await Promise.resolve()
    }
    // The meta text is made only when read here, after the last record, and so has head 9.
    await storage.write({ put: taken, meta: changes.meta! })
  })
  await table.flush()
  expect([storage.records.size, table.isBehind, JSON.parse(storage.meta!).head]).toEqual([4, false, 9])
  // Nothing is touched and the meta text is unchanged, so this flush must not write.
  await table.flush()
  expect(storage.writes).toBe(1)
})
