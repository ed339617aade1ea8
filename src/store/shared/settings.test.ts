/*
 * Runs the settings code against files held in memory, where a write counts only if it names the
 * current revision. The first tests go through the update loop alone: read, change, write, and
 * start again when the revision has moved. The test of changes taken back goes through the bridge
 * and the window's store, which outlive a single test.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../../bridge/contract.ts'
import { useBridge } from '../../bridge/current.ts'
import { readSharedPenSets } from '../../core/pens/shared-pen-sets.ts'
import { markerCatalogStore, setMarkerItems } from './markers.ts'
import {
  applySharedSettingsChange,
  loadSharedSettings,
  readSharedFrom,
  type SettingsStorage,
  sharedSettingsStore,
  updateSharedIn,
} from './settings.ts'

const damaged = { status: 'unreadable', error: 'not JSON', quarantined: null, revision: 'unreadable' } as const

/** One file, and a storage for each window that asks. */
function sharedFile(text: string) {
  // Each write that succeeds raises the revision by one, so a writer that read 3 is refused once
  // the file stands at 4.
  const file = { text, revision: 0 }
  const open = (): SettingsStorage => ({
    readShared: async () => ({ status: 'ok', text: file.text, revision: `${file.revision}` }),
    async writeShared(next, revision) {
      if (revision !== `${file.revision}`) return null
      file.text = next
      return `${++file.revision}`
    },
  })
  return { file, open }
}
/**
 * Without publishing, the update touches neither the window's store nor the bus, so no bridge is
 * needed.
 */
const set = (storage: SettingsStorage, key: string) =>
  updateSharedIn(storage, (settings) => ({ ...settings, [key]: true }), { publish: false })

test('when two windows change fifty settings each at once, all arrive', async () => {
  const { file, open } = sharedFile('{}')
  // The second window is slower, and so loses every race.
  const slow = open()
  // Updates queue by storage object. Two objects over one file give two queues that race; a single
  // one would run all hundred in turn.
  const windows: SettingsStorage[] = [
    open(),
    {
      ...slow,
      async writeShared(text, revision) {
        for (let turn = 0; turn < 20; turn++) await Promise.resolve()
        return slow.writeShared!(text, revision)
      },
    },
  ]
  await Promise.all(
    windows.flatMap((storage, at) => Array.from({ length: 50 }, (_, count) => set(storage, `${at}.${count}`))),
  )
  expect(Object.keys(JSON.parse(file.text))).toHaveLength(100)
})

// The revision stays 0, so the loop stops at the eleventh read, after ten refused writes.
test('a storage that refuses every write is given up', async () =>
  expect(await set({ ...sharedFile('{}').open(), writeShared: async () => null }, 'a')).toBe(null))

test.each([
  ['on a full disk', { writeShared: () => Promise.reject(new Error('the disk is full')) }, 'the disk is full'],
  ['to a damaged file', { readShared: async () => damaged }, '파일이 상했어요'],
])('a change %s is taken back, and the person is told why', async (_, broken, why) => {
  // A copy that the bridge holds by reference: the first load succeeds, and the method replaced
  // afterwards breaks only the change.
  const storage = { ...sharedFile('{"penset.a":1}').open() }
  useBridge({ storage, bus: { post: () => {} } } as unknown as Bridge)
  onTestFinished(() => useBridge(null))
  await loadSharedSettings(true)
  Object.assign(storage, broken)
  const change = applySharedSettingsChange((settings) => ({ ...settings, 'penset.b': 2 }))
  // Looked at before awaiting, since the change shows in the store before anything is written.
  expect(Object.keys(sharedSettingsStore.getState().settings)).toEqual(['penset.a', 'penset.b'])
  await change
  const { settings, refusal } = sharedSettingsStore.getState()
  expect([settings, refusal]).toEqual([{ 'penset.a': 1 }, expect.stringContaining(why)])
})

test('a window that reads no settings keeps the markers that it was told of when a change fails', () => {
  const markers = { 'tmark.meal': { h: 1 } }
  setMarkerItems(markers)
  sharedSettingsStore.setState({ refusal: 'the disk is full' })
  expect(markerCatalogStore.getState().items).toEqual(markers)
})

const penSet = (name: string, hex: string) => `{"name":"${name}","pens":[{"name":"펜","hex":${hex}}]}`

test.each([
  ['a pen whose colour is a record', `"penset.b":${penSet('b', '{"toString":1}')}`],
  ['a pen whose colour is nested 20,000 deep', `"penset.b":${penSet('b', '['.repeat(20_000) + ']'.repeat(20_000))}`],
  ['a value nested 20,000 deep', `"tmark.b":${'{"a":[1,'.repeat(10_000)}"\\""${'],"b":null}'.repeat(10_000)}`],
])('%s is skipped and stays in the file, and the other settings go on working', async (_, entry) => {
  const { file, open } = sharedFile(`{${entry},"penset.a":${penSet('a', '"F5A7BA"')}}`)
  // Adding a key makes the whole file be written anew, so the odd entry has to survive being read
  // and written out again.
  await set(open(), 'later')
  const settings = (await readSharedFrom(open()))!
  expect([readSharedPenSets(settings).map(({ name }) => name), settings.later, file.text.includes(entry)]).toEqual([
    ['a'],
    true,
    true,
  ])
})
