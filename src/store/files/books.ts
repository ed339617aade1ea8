// Reading planner files and showing them.
import { decodePlannerData, emptyPlannerData, parseBookText } from '../../core/records/planner.ts'
import type { BookEntry, Library, PlannerData } from '../../core/records/types.ts'
import type { Kernel } from '../kernel.ts'
import { migrateLoadedBook } from './migrate.ts'
import type { Writer } from './save.ts'
import { messageOf } from '../../core/base/errors.ts'
import { translate } from '../../core/texts/translate.ts'
import type { FailureRecord } from '../types.ts'
import { backupsNotice } from './backups-notice.ts'

/** A planner as it was read, ready to be shown. */
export interface ReadBook {
  readonly entry: BookEntry
  readonly data: PlannerData
  readonly missing: boolean
  /** What its file still holds, where it was brought up to date and should be written again. */
  readonly outdated: PlannerData | null
}

export interface Books {
  /** `ahead` may have the content of the file. What is wrong with it is then said by the file itself. */
  read(entry: BookEntry, ahead?: (id: string) => Promise<unknown>): Promise<ReadBook | FailureRecord>
  /** Shows a planner that was read, with a library that has it. Nothing unsaved may be left of the last one. */
  open(book: ReadBook, library: Library): void
  noteFailure(failure: FailureRecord): void
}

export function isFailure(result: ReadBook | FailureRecord): result is FailureRecord {
  return 'error' in result
}

export function createBooks(kernel: Kernel, writer: Writer): Books {
  return {
    async read(entry, ahead) {
      if (!kernel.adapter) return { entry, data: emptyPlannerData(), missing: false, outdated: null }
      const failed = (error: string, quarantined: string | null): FailureRecord => ({
        what: 'book',
        bookId: entry.id,
        name: entry.name,
        error,
        quarantined,
      })
      const read = (file: PlannerData, missing = false): ReadBook => {
        const { data, migrated } = migrateLoadedBook(file, entry, new Date(kernel.env.now()))
        return { entry, missing, data, outdated: migrated ? file : null }
      }
      const content = await ahead?.(entry.id)
      if (content !== undefined)
        try {
          return read(decodePlannerData(content))
        } catch {
          // The file itself says what is wrong with it.
        }
      // In its turn, so that a write that is still on its way is in what is read.
      const file = await writer.inOrder((adapter) => adapter.readBook(entry.id))
      if (file.status === 'unreadable') return failed(file.error, file.quarantined)
      try {
        return file.status === 'missing' ? read(emptyPlannerData(), true) : read(parseBookText(file.text))
      } catch (error) {
        return failed(messageOf(error), null)
      }
    },
    open({ entry, data: read, missing, outdated }, library) {
      const data = kernel.left.asLeft(entry.id, read)
      const { [entry.id]: _, ...unreadableBooks } = kernel.get().unreadableBooks
      const { missingFiles } = kernel.get()
      const isNews = missing && !Object.hasOwn(missingFiles, entry.id)
      writer.cancelTimer()
      kernel.opened = data
      kernel.commit({
        status: 'ready',
        library: { ...library, activeID: entry.id },
        data,
        dataOf: entry.id,
        unreadableBooks,
        ...(missing && { missingFiles: { ...missingFiles, [entry.id]: true } }),
      })
      if (isNews && !kernel.inSyncGroup)
        kernel.pushNotice(
          backupsNotice(
            translate('‘{name}’의 파일을 찾지 못했어요', { name: entry.name }),
            translate('그래서 빈 플래너로 펼쳤어요.'),
          ),
        )
      writer.bookOpened(outdated)
    },
    noteFailure(failure) {
      const { unreadableBooks } = kernel.get()
      if (failure.bookId) kernel.set({ unreadableBooks: { ...unreadableBooks, [failure.bookId]: failure } })
    },
  }
}
