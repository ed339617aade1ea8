// The engine's way to the planners: the open one through the store, so that undo takes the change in; the others as files.
import type { Bridge } from '../../bridge/contract.ts'
import { sameJson } from '../../core/base/same.ts'
import { ledgerConfigOf } from '../../core/ledger/records.ts'
import { ledgerText } from '../../core/ledger/texts.ts'
import type { BookEntry, Library, PlannerData } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { bookFile, bookOfFile } from '../../store/files/book-file.ts'
import { migrateLoadedBook } from '../../store/files/migrate.ts'
import { findBook, isEditable } from '../../store/kernel.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import {
  readSharedFrom,
  type SettingsStorage,
  type SharedUpdateOptions,
  updateSharedIn,
} from '../../store/shared/settings.ts'
import type { StorageAdapter } from '../../store/types.ts'
import { writing } from '../../ui/state/editing.ts'
import type { BookChange, Found, LostHere, SyncHost, SyncLog, UpdateOutcome } from '../engine/types.ts'
import type { LeftPages, OpenPages } from './left-page.ts'
import type { Yielding } from './yielding.ts'

/** Raise it when days, weeks or preferences get a new member, so that what other devices sent for it is applied. */
const APP_MODEL = 3
const NOTICE_MS = 4000

export type SyncBackend = StorageAdapter & SettingsStorage & Pick<Bridge['storage'], 'snapshotNow' | 'prepareBook'>

export interface AdapterParts extends OpenPages {
  readonly store: PlannerStore
  /** The plain one: what is written here is not reported back as an edit. */
  readonly backend: SyncBackend
  readonly log: SyncLog
  readonly shared?: SharedUpdateOptions
}

/**
 * Reads and changes go one of two ways, by whether the planner is open: through the store's state,
 * or through its file under the store's lock. Outcomes are 'saved', 'skipped' when nothing was to
 * be done or could be asked, and 'failed'.
 */
export function createSyncHost(
  { store, backend, log, shared }: AdapterParts,
  yielding: Yielding,
  leftPages: LeftPages,
): SyncHost {
  const state = store.getState
  const isReady = () => state().status === 'ready' && state().blocked === null
  // Ids are compared without regard to case here and in `isAmong`, so that one planner is not
  // taken for two.
  const isOpen = (id: string) => state().dataOf?.toUpperCase() === id.toUpperCase()
  const isAmong = (ids: object, id: string) =>
    Object.keys(ids).some((known) => known.toUpperCase() === id.toUpperCase())
  const isMissing = (id: string) => isAmong(state().missingFiles, id)
  const savedNow = async (): Promise<UpdateOutcome> => ((await store.saveNow()) ? 'saved' : 'failed')

  // `onDisk` is false while the store has unsaved changes, so the caller can tell a value that is
  // only in memory.
  function readLibrary(): Found<Library> | null {
    return isReady() && !state().libraryUnreadable ? { value: state().library, onDisk: store.isSaved() } : null
  }

  // Null also when the planner is open but its file was missing: what is shown then must not pass
  // for the planner's content.
  function readOpenBook(id: string): Found<PlannerData> | null {
    return isOpen(id) && isEditable(state()) && !isMissing(id) ? { value: state().data, onDisk: store.isSaved() } : null
  }

  // 'missing' and null differ: without a file there is nothing to overwrite, while null means that
  // there is something which could not be read and has to be left alone. What the store wrote last
  // is preferred to reading the file again.
  async function readFile(id: string): Promise<PlannerData | 'missing' | null> {
    if (isAmong(state().unreadableBooks, id)) return null
    const written = store.lastWritten(id)
    if (written) return written
    const file = await backend.readBook(id)
    if (file.status !== 'ok') return file.status === 'missing' ? 'missing' : null
    try {
      const data = await bookOfFile(file.text)
      const entry = findBook(state(), id)
      return entry ? migrateLoadedBook(data, entry, new Date()).data : data
    } catch {
      // The failure would quote the file.
      log('warn', `a planner's file cannot be read (${id.slice(0, 8)}…)`)
      return null
    }
  }

  // `change` gets null for a planner whose file was missing, and skips the update by returning
  // nothing.
  async function updateOpen(id: string, change: BookChange): Promise<UpdateOutcome> {
    if (!isEditable(state())) return 'skipped'
    const data = change({ value: isMissing(id) ? null : state().data, onDisk: store.isSaved(), inMemory: true })
    if (!data) return 'skipped'
    const before = state().data
    leftPages.note(id, before, data, true)
    // The save is awaited only at the end, so the notice and the note about the missing file do
    // not wait for the disk.
    const saved = store.syncApplyOpenBook(() => data)
    tellCurrency(id, before, data)
    store.syncNoteMissing(id)
    return (await saved) ? 'saved' : 'failed'
  }

  async function updateClosed(id: string, change: BookChange): Promise<UpdateOutcome> {
    const before = await readFile(id)
    // Null stops here and nothing is written. 'missing' goes on, with null as the value given to
    // `change`.
    const data = before && change({ value: before === 'missing' ? null : before, onDisk: true, inMemory: false })
    if (!data) return 'skipped'
    // Compared by identity: a `change` that hands back the same object causes no write, yet counts
    // as saved.
    if (data !== before) {
      if (before !== 'missing') {
        tellCurrency(id, before, data)
        leftPages.note(id, before, data, false)
      }
      const file = await bookFile(data)
      // Forgotten before the write and noted only after it. If the write fails, `readFile` goes to
      // the file again instead of trusting a remembered copy.
      store.forgetWritten()
      await backend.writeBook(id, file)
      yielding.noteWrite()
      store.noteBookWritten(id, data)
    }
    store.syncNoteMissing(id)
    return 'saved'
  }

  // Turns a rejected write into an outcome, so that callers of the update methods get an answer
  // instead of an error.
  function failed(error: unknown): UpdateOutcome {
    log('warn', 'a write failed', error)
    return 'failed'
  }

  function tell(message: string): void {
    const id = store.pushNotice({ level: 'info', message })
    setTimeout(() => store.dismissNotice(id), NOTICE_MS)
  }

  /** The amounts keep their numbers, and whoever wrote them meant others. */
  function tellCurrency(id: string, before: PlannerData, after: PlannerData): void {
    const [was, now] = [before, after].map((data) => ledgerConfigOf(data).cur)
    // Silent when either side has no currency set: only a change from one to another alters what
    // the existing numbers mean.
    if (!was || !now || was === now) return
    const name = findBook(state(), id)?.name ?? ''
    const notice = store.pushNotice({ level: 'warning', message: ledgerText(`ledgerCounts.${now}`, { name }) })
    // It goes once somebody has set another one.
    const stop = store.subscribe(() => {
      // Another planner being open says nothing about this one's currency, so the notice stays
      // until this one is open with a different one.
      if (!isOpen(id) || ledgerConfigOf(state().data).cur === now) return
      stop()
      store.dismissNotice(notice)
    })
  }

  return {
    supportsExt: true,
    appModel: APP_MODEL,
    libraryRecreated: () => state().libraryCreated,
    isComposing: () => writing.composing,
    readLibrary,
    readOpenBook,
    async readBook(id) {
      if (!isReady()) return null
      if (isMissing(id)) return 'missing'
      // Reading takes time, and the planner may be opened meanwhile. It is therefore asked again
      // below, where the store's state outranks the file that was just read.
      const file = isOpen(id) ? null : await readFile(id)
      if (isOpen(id)) return isMissing(id) ? 'missing' : readOpenBook(id)
      return file === null || file === 'missing' ? file : { value: file, onDisk: true }
    },
    applyLive(id, change) {
      const found = readOpenBook(id)
      if (found === null) return false
      // `change` runs inside the store's call, and the left pages are noted with the values before
      // and after it. The currency is compared afterwards, with what the store then really holds.
      const isApplied = store.syncApplyLive(() => {
        const data = change(found)
        leftPages.note(id, found.value, data, true)
        return data
      })
      tellCurrency(id, found.value, state().data)
      return isApplied
    },
    async updateBook(id, change) {
      if (!isReady()) return 'skipped'
      // Asked again under the lock: it may have been opened while this waited.
      const update = () => (isOpen(id) ? updateOpen : updateClosed)(id, change)
      return (isOpen(id) ? update() : store.withBookLock(id, update)).catch(failed)
    },
    async prepareBook(id, data) {
      if (!backend.prepareBook) return
      // Not awaited: a failure here is only logged and does not hold up the caller.
      backend.prepareBook(id, await bookFile(data)).catch((error) => log('warn', 'a planner was not made ready', error))
    },
    // A planner that the library still lists, or whose file cannot be read, is skipped. One whose
    // file is already missing counts as saved, as there is nothing left to delete.
    deleteBook: (id) =>
      store
        .withBookLock(id, async (): Promise<UpdateOutcome> => {
          const file = findBook(state(), id) ? null : await readFile(id)
          store.forgetWritten()
          if (file !== null && file !== 'missing') await backend.deleteBook(id)
          return file === null ? 'skipped' : 'saved'
        })
        .catch(failed),
    async updateLibrary(change) {
      // Waits before reading the library, so that `change` starts from the state after the store's
      // pending work.
      await store.settled()
      const found = readLibrary()
      if (!found) return 'skipped'
      const next = change(found)
      // Samples are left out: their absence from the new list is not reported as a deletion.
      const gone = found.value.books.filter((book) => !book.isSample && !next.books.some(({ id }) => id === book.id))
      const open = gone.find(({ id }) => isOpen(id))
      // The open planner leaves through the store, which saves it for the backups and opens another.
      if (!sameJson(next, found.value)) store.syncSetLibrary(open ? { ...next, books: [...next.books, open] } : next)
      // The open planner was kept in the list above for this call to remove. If that fails, the
      // update ends as failed and no notice is shown.
      if (open && !(await store.deleteBook(open.id))) return 'failed'
      if (open) store.pushNotice({ level: 'warning', message: openBookDeletedNotice(), action: 'showBackups' })
      else if (gone.length) tell(deletedElsewhereNotice(gone))
      // With no planner open, the first one that is no sample is opened, such as one that this
      // update has just brought.
      const first = state().dataOf === null && state().userBooks()[0]
      if (first) await store.activate(first.id)
      return savedNow()
    },
    readSharedSettings: () => readSharedFrom(backend),
    async updateSharedSettings(change) {
      // Tells two empty answers apart: if `change` was never reached, the settings could not be
      // read and the update is skipped; if it was, the write failed.
      let wasRead = false
      const update = updateSharedIn(backend, (settings) => ((wasRead = true), change(settings)), shared)
      return update
        .then((settings) => (settings ? 'saved' : wasRead ? 'failed' : 'skipped'), failed)
        .finally(() => yielding.noteWrite())
    },
    missingNoted: store.syncNoteMissing,
    backUp: () => yielding.backUp(),
    beforeEdits: (key) => yielding.before(key),
  }
}

export const openBookDeletedNotice = (): string =>
  translate('다른 기기에서 지운 플래너라 다른 플래너를 펼쳤어요. 여기서 적은 글은 자동 백업의 ‘지운 플래너’에 있어요.')

/**
 * Gives a message for each list that has something in it, so from none to three. An empty list
 * joins to an empty string, which the filter drops.
 */
export function lostNotices({ texts, painted, brought }: LostHere): string[] {
  const [written, times, had] = [texts, painted, brought].map((list) => list.join(', ')) as [string, string, string]
  return [
    written &&
      translate('다른 기기에서도 같은 칸에 적어서 나중 것이 남았어요. 여기서 적은 것: {texts}', { texts: written }),
    times && translate('다른 기기에서도 같은 시간을 고쳐서 나중 것이 남았어요. 여기서 칠한 것: {times}', { times }),
    had && translate('그룹에 다른 값이 있어서 그룹의 것이 남았어요. 이 기기에 있던 것: {texts}', { texts: had }),
  ].filter(Boolean)
}

/**
 * Needs at least one planner in `gone`. With three it names the first and counts the other two.
 */
export function deletedElsewhereNotice(gone: readonly Pick<BookEntry, 'name'>[]): string {
  const first = gone[0]!.name
  return gone.length === 1
    ? translate('다른 기기에서 ‘{first}’ 플래너를 지웠어요.', { first })
    : translate('다른 기기에서 ‘{first}’ 외 {0}권의 플래너를 지웠어요.', { first, 0: gone.length - 1 })
}
