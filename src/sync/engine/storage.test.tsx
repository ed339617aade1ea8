/*
 * Runs one scenario against the three storages, so that they stay interchangeable for the engine.
 * Each kind hands out a function that opens the same content again, and what was written through
 * one instance is checked through a fresh one.
 */
import { expect, test } from 'vitest'
import { DatabaseSyncStorage, MemorySyncStorage, type SyncStorage, TextFileSyncStorage } from './storage.ts'

/** Each gives a function that opens the same content again, as after a restart. */
const kinds: Record<string, () => () => SyncStorage> = {
  database() {
    const name = crypto.randomUUID()
    return () => new DatabaseSyncStorage(name)
  },
  text() {
    let text: string | null = null
    return () => new TextFileSyncStorage({ read: async () => text, write: async (next) => void (text = next) })
  },
  memory() {
    const storage = new MemorySyncStorage()
    return () => storage
  },
}

for (const [kind, make] of Object.entries(kinds))
  test(`the ${kind} storage keeps many records in the order of the writes, until it is cleared`, async () => {
    const open = make()
    const storage = open()
    expect(await storage.load()).toEqual({ meta: null, records: [] })
    // One more than two full reads of 500, so the database has to go on to a third. The keys rise,
    // so key order and insertion order agree.
    const put = Array.from({ length: 1001 }, (_, at) => [`k${1000 + at}`, '{"seq":1}'] as const)
    await Promise.all([
      storage.write({ put, meta: '{"head":1}' }),
      storage.write({ put: [['k1000', '{"seq":2}']] }),
      storage.write({ meta: '{"head":2}' }),
    ])
    expect(await open().load()).toEqual({ meta: '{"head":2}', records: [['k1000', '{"seq":2}'], ...put.slice(1)] })
    const long = (characters: number) => [['long', JSON.stringify('글'.repeat(characters))]] as const
    await storage.write({ put: long(100_000) })
    // With its quotes the text goes from 100,002 characters to 200,002, 70,002 and 12: in the
    // database 4 pieces, then 7, 3 and 1.
    for (const characters of [200_000, 70_000, 10]) {
      const later = open()
      // Loading comes before writing: the text storage rejects otherwise, and the database learns
      // here how many pieces it may have to delete.
      expect((await later.load()).records).toHaveLength(1002)
      await later.write({ put: long(characters) })
      expect((await open().load()).records.at(-1)).toEqual(long(characters)[0])
    }
    await storage.clear()
    expect(await open().load()).toEqual({ meta: null, records: [] })
  })
