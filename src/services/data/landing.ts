// A text that is written beside its place and checked meanwhile. It takes its place only when it is told to.
import type { TextInPieces } from '../../bridge/records.ts'
import { explainFailure } from './failures.ts'
import type { FileKind } from './faults.ts'
import { folderOf } from './files.ts'
import type { Reading } from './read.ts'

export interface Landing {
  /** Fails when the text is no file of its kind or cannot be written; the old file stays then. */
  land(): Promise<void>
  giveUp(): void
}

export function approach(
  { files, check }: Reading,
  path: string,
  kind: FileKind,
  text: string | TextInPieces,
): Landing {
  let [tell, refuse]: ((reason?: Error) => void)[] = []
  const told = new Promise<unknown>((resolve, reject) => ([tell, refuse] = [resolve, reject]))
  const checked = check(kind, text).then((fault) => {
    if (fault !== null) throw new Error(fault)
  })
  const mayLand = Promise.all([checked, told])
  const written = files.mkdirs(folderOf(path)).then(() => files.writeAtomic(path, text, mayLand))
  // Whoever has it land hears of it.
  for (const each of [mayLand, written]) each.catch(() => {})
  return {
    async land() {
      tell!()
      try {
        await written
      } catch (error) {
        await checked
        throw explainFailure(error)
      }
    },
    giveUp: () => refuse!(new Error('given up')),
  }
}
