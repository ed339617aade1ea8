// Two versions of the program in one group, which make different texts of the same edits.
import { expect, test, vi } from 'vitest'
import { longTexts } from './long-texts.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { prepareRandomRuns, repeatably } from './random-runs.ts'
import { groupOf } from './testing.ts'

/** Whether it is the earlier version that runs just now. It corrects whoever makes another text. */
const now = vi.hoisted(() => ({ isEarlier: false }))
const turned = (text: string) => (now.isEarlier ? text.split(/\s/).reverse().join(' ') : text)

vi.mock('../core/joint-text/merge-words.ts', async (load) => {
  const { mergeWords } = await load<typeof import('../core/joint-text/merge-words.ts')>()
  const merge: typeof mergeWords = (ours, base, theirs, ...how) => {
    const line = mergeWords(ours, base, theirs, ...how)
    return line === ours || line === theirs ? line : turned(line)
  }
  return { mergeWords: merge }
})
vi.mock('../core/joint-text/logs.ts', async (load) => {
  const logs = await load<typeof import('../core/joint-text/logs.ts')>()
  return { ...logs, textOf: (...how: Parameters<typeof logs.textOf>) => turned(logs.textOf(...how)) }
})
vi.mock('../core/sync/state.ts', async (load) => {
  const state = await load<typeof import('../core/sync/state.ts')>()
  const hasNews: typeof state.hasNews = (...states) => now.isEarlier || state.hasNews(...states)
  return { ...state, hasNews }
})

prepareRandomRuns()

for (const { what, write, read } of [...oneLineTexts, ...longTexts])
  test(`two versions that read a ${what} differently do not correct each other for ever`, () =>
    repeatably(1, 10, async () => {
      const { devices, group } = await groupOf(3, undefined, (device) => (device.options = { auto: false }))
      const [earlier, other] = devices
      async function syncAll(rounds = 3): Promise<void> {
        for (let round = 0; round < rounds; round++)
          for (const device of devices) {
            now.isEarlier = device === earlier
            await device.sync()
          }
        now.isEarlier = false
      }
      earlier.edit((data) => write(data, 'milk'))
      await syncAll()
      earlier.edit((data) => write(data, 'milk tea'))
      other.edit((data) => write(data, 'oat milk'))
      await syncAll()
      const { head } = group
      await syncAll()
      expect(group.head).toBe(head)
      for (const { data } of devices) for (const word of ['oat', 'milk', 'tea']) expect(read(data)).toContain(word)
    }))
