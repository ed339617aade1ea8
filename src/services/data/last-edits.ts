// The last edits of a planner, beside its file. That of ten years takes a slow computer longer than a person pauses; they are a few
// records, and on the disk at once. Should the program end before the file has them, whoever reads that next finds them in it.
import type { TextInPieces } from '../../bridge/records.ts'
import { messageOf } from '../../core/base/errors.ts'
import { isRecord, jsonOrNull } from '../../core/base/json.ts'
import { withBookEdits } from '../../core/records/book-edits.ts'
import { findFile, textOrNull } from './files.ts'
import { bookPath, editsPath } from './names.ts'
import { type PendingWork, Queues } from './pending.ts'
import { type Reading, setAside } from './read.ts'

interface Kept {
  readonly text: string
  /** On their way to the disk when the edits came, which go with these, too. */
  readonly coming: readonly ComingFile[]
}

/** Known by its length: it has no time before it is there. */
interface ComingFile {
  readonly length: number
}

/** What lies beside a planner's file: what that was then, how long those were that were to follow it, and each text on top of the last. */
interface EditsFile {
  readonly size: number | undefined
  readonly mtime: number | undefined
  readonly coming: readonly number[]
  readonly edits: readonly string[]
}

interface Planner {
  kept: Kept | null
  readonly coming: Set<ComingFile>
  /** What a run before had, in a file that the disk has no room to write anew. */
  left: readonly string[]
}

export class LastEdits {
  readonly #reading: Reading
  readonly #pending: PendingWork
  readonly #queues = new Queues()
  readonly #planners = new Map<string, Planner>()

  constructor(reading: Reading, pending: PendingWork) {
    this.#reading = reading
    this.#pending = pending
  }

  /** All that the planner has beyond its file, and beyond the one that is on its way there. */
  keep(id: string, text: string): Promise<void> {
    const planner = this.#planner(id)
    planner.kept = { text, coming: [...planner.coming] }
    return this.#write(id)
  }

  /** The planner is about to get this file. Answers what to call once it has it, or will not get it. */
  fileComes(id: string, file: string | TextInPieces): (hasLanded: boolean) => void {
    const planner = this.#planner(id)
    const { kept } = planner
    const pieces = typeof file === 'string' ? [file] : file.pieces
    const coming = { length: pieces.reduce((sum, piece) => sum + piece.length, 0) }
    planner.coming.add(coming)
    return (hasLanded) => {
      planner.coming.delete(coming)
      if (!hasLanded) return
      planner.left = []
      // What came since is not in it.
      if (planner.kept === kept) planner.kept = null
      // Those that fail to go are those of another file by now.
      this.#write(id).catch(() => {})
    }
  }

  /** Into the planner's file, which lies at `found`. Nothing may write it meanwhile. */
  putIn(id: string, found: string): Promise<void> {
    const { files, check, locked } = this.#reading
    return this.#change(id, async (path, planner) => {
      const kept = jsonOrNull(await textOrNull(files, path))
      if (!isRecord(kept)) return
      const [file, base] = [await files.readText(found), await files.stat(found)]
      // Whoever reads that hears what is wrong with it.
      if (file.status === 'error') return
      planner.left = []
      try {
        const { size, mtime, coming, edits } = kept as unknown as EditsFile
        const isSame = base?.size === size && base?.mtime === mtime
        // Any other was put there by somebody else, or has them already.
        if (file.status === 'ok' && (isSame || coming.includes(file.text.length))) {
          const text = edits.reduce(withBookEdits, file.text)
          const fault = await check('book', text)
          if (fault !== null) throw new Error(fault)
          planner.left = edits
          await files.writeAtomic(found, text)
          locked.know(found, await files.stat(found))
        }
        Object.assign(planner, { kept: null, left: [] })
        await files.remove(path)
      } catch (error) {
        console.warn(`[storage] the last edits were not put in: ${messageOf(error)}`)
        if (!planner.left.length) await setAside(this.#reading, path).catch(() => {})
      }
    })
  }

  /** A planner as it is read. */
  withLeft(id: string, file: string): string {
    return this.#planner(id).left.reduce(withBookEdits, file)
  }

  hasLeft(id: string): boolean {
    return this.#planner(id).left.length > 0
  }

  /** The planner was deleted. */
  forget(id: string): Promise<void> {
    Object.assign(this.#planner(id), { kept: null, left: [] })
    return this.#write(id)
  }

  /** As they are when their turn comes. */
  #write(id: string): Promise<void> {
    const { files } = this.#reading
    return this.#change(id, async (path, { kept, coming, left }) => {
      if (!kept) return files.remove(path)
      const base = await files.stat(await findFile(files, bookPath(id)))
      const file: EditsFile = {
        size: base?.size,
        mtime: base?.mtime,
        coming: kept.coming.filter((file) => coming.has(file)).map(({ length }) => length),
        edits: [...left, kept.text],
      }
      await files.writeAtomic(path, JSON.stringify(file))
    })
  }

  #change(id: string, work: (path: string, planner: Planner) => Promise<void>): Promise<void> {
    const path = editsPath(id)
    return this.#pending.track(this.#queues.run(path, () => work(path, this.#planner(id))))
  }

  #planner(id: string): Planner {
    const path = editsPath(id)
    const planner = this.#planners.get(path) ?? { kept: null, coming: new Set(), left: [] }
    this.#planners.set(path, planner)
    return planner
  }
}
