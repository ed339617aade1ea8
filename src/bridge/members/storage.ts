// The files of the data folder: the library, the planners, the shared settings and their backups.
import { oneOf, textUpTo, uuid } from '../checks.ts'
import type { ReadResult, SharedReadResult, TextInPieces } from '../records.ts'
import { all, call, mayBeAbsent, plannerText, snapshots, write, type RulesOf } from '../rule.ts'

/** The files that nothing can be saved in while they cannot be read: of all planners together, and of this device. */
export type DamagedFile = 'library' | 'shared' | 'settings'

export interface StorageService {
  readLibrary(): Promise<ReadResult>
  readBook(id: string): Promise<ReadResult>
  /** Ids of the planner files found, in upper case. */
  listBooks(): Promise<string[]>
  /** Fails with a message when the file was not written. */
  writeLibrary(text: string): Promise<void>
  writeBook(id: string, text: string | TextInPieces): Promise<void>
  /** What the open planner has beyond its file, until that is written. */
  keepEdits(id: string, edits: string): Promise<void>
  /** This text is about to be written, for the first time: the write will be short. */
  prepareBook?(id: string, text: string | TextInPieces): Promise<void>
  /** Moves the file to the deleted planners of the backups. */
  deleteBook(id: string): Promise<void>
  readShared(): Promise<SharedReadResult>
  /** The new revision, or null when the file has changed since the given one: read and apply again. */
  writeShared(text: string, revision: string): Promise<string | null>
  /** Keeps a damaged file under another name, so that it can be written anew. Answers what a backup has of its content, if anything. */
  setAside(file: DamagedFile): Promise<string | null>
  /** The settings of this device could not be read at the start: changes last for this run only. */
  settingsDamaged(): Promise<boolean>
  dataDir(): Promise<string>
  revealDataDir(): Promise<void>
  /** Makes a further backup named by date and time; the path of its folder, or null without data. */
  snapshotNow(): Promise<string | null>
}

const unreadable = { status: 'unreadable', error: 'refused', quarantined: null }

export const storageRules: RulesOf<StorageService> = {
  readLibrary: call(['main', 'onboarding'], [], unreadable, snapshots),
  readBook: call(['main', 'onboarding'], [uuid], unreadable, snapshots),
  listBooks: call(['main', 'onboarding'], [], [], snapshots),
  writeLibrary: write(['main', 'onboarding'], plannerText),
  writeBook: write(['main', 'onboarding'], uuid, plannerText),
  keepEdits: write(['main'], uuid, plannerText),
  prepareBook: mayBeAbsent(write(['main'], uuid, plannerText)),
  deleteBook: write(['main', 'onboarding'], uuid),
  readShared: call(all, [], { ...unreadable, revision: '' }),
  writeShared: write(['main', 'settings'], plannerText, textUpTo(200)),
  setAside: write(['main'], oneOf('library', 'shared', 'settings')),
  settingsDamaged: call(['main'], [], false),
  dataDir: call(['main', 'settings'], [], '', { fails: true, ...snapshots }),
  revealDataDir: call(['main', 'settings', 'onboarding'], [], undefined),
  snapshotNow: write(['main']),
}
