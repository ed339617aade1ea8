// The planners of a plain browser. The last edits of one lie beside its file, which is long and is written less often: whatever ends the
// page, they are found there.
import { messageOf } from '../core/base/errors.ts'
import { withBookEdits } from '../core/records/book-edits.ts'
import type { BrowserFiles, StoredFile } from './browser-files.ts'

/** What a planner has beyond its file: each text on top of the last. */
interface LastEdits {
  /** The times of that file and of those that were on their way then. To any other they do not belong, or it has them already. */
  readonly follow: readonly number[]
  readonly edits: readonly string[]
}

const fileOf = (id: string) => `books/${id.toUpperCase()}.json`
const editsOf = (id: string) => `last-edits/${id.toUpperCase()}.json`

export function openBrowserPlanners(files: BrowserFiles) {
  /** What edits that come now follow. Those that a page before has left stay with them until a file has them. */
  const bases = new Map<string, LastEdits>()
  const baseOf = (id: string): LastEdits => bases.get(fileOf(id)) ?? { follow: [], edits: [] }

  async function editsLeft(id: string, file: StoredFile): Promise<readonly string[]> {
    const kept = await files.read(editsOf(id))
    const { follow, edits }: LastEdits = kept ? JSON.parse(kept.text) : baseOf(id)
    return follow.includes(file.changed) ? edits : []
  }

  return {
    info: (id: string) => files.read(fileOf(id)),
    names: async () => (await files.names()).flatMap((name) => /^books\/(.+)\.json$/.exec(name)?.[1] ?? []),

    async read(id: string): Promise<StoredFile | null> {
      const file = await files.read(fileOf(id))
      if (!file) return null
      const edits = await editsLeft(id, file)
      if (!bases.has(fileOf(id))) bases.set(fileOf(id), { follow: [file.changed], edits })
      try {
        return { ...file, text: edits.reduce(withBookEdits, file.text) }
      } catch (error) {
        // Whoever reads the file hears what is wrong with it.
        console.warn(`[browser] the last edits were not put in: ${messageOf(error)}`)
        return file
      }
    },

    async write(id: string, text: string): Promise<void> {
      const { follow, edits } = baseOf(id)
      const changed = Math.max(Date.now(), 1 + (follow.at(-1) ?? 0))
      bases.set(fileOf(id), { follow: [...follow, changed], edits })
      await files.write(fileOf(id), text, changed)
      bases.set(fileOf(id), { follow: baseOf(id).follow.filter((time) => time >= changed), edits: [] })
    },

    keepEdits(id: string, text: string): Promise<void> {
      const { follow, edits } = baseOf(id)
      return files.write(editsOf(id), JSON.stringify({ follow, edits: [...edits, text] } satisfies LastEdits))
    },

    async remove(id: string): Promise<void> {
      await files.remove(fileOf(id))
      await files.remove(editsOf(id))
    },
  }
}
