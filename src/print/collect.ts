// The planner window's share in a run: it hands over the open planner as it is at that moment.
import { getBridge } from '../bridge/current.ts'
import type { PrintSnapshot } from '../bridge/members/print.ts'
import type { TextInPieces } from '../bridge/records.ts'
import { messageOf } from '../core/base/errors.ts'
import type { PrintRequest } from '../core/print/plan.ts'
import { translate } from '../core/texts/translate.ts'
import { sharedOthersStore } from '../paper/tasks/sharing/running.ts'
import { bookFile } from '../store/files/book-file.ts'
import { plannerStore } from '../store/planner-store.ts'
import { markerCatalogStore } from '../store/shared/markers.ts'
import { endEdit } from '../ui/state/editing.ts'

type Collected = PrintSnapshot & { readonly data?: TextInPieces }

export function followPrintCollect(): (() => void) | undefined {
  const { print } = getBridge()
  return print?.onCollect(async (id, asked) => {
    const { data = '', ...snapshot } = await printDataProvider(asked).catch((error: unknown): Collected => ({
      error: messageOf(error),
    }))
    print.snapshot(id, snapshot, data)
  })
}

/** With what is still being typed or drawn. */
export async function printDataProvider(asked: PrintRequest): Promise<Collected> {
  endEdit()
  plannerStore.writeDrafts()
  // A field hands over its last syllable only after it has been left.
  await new Promise((left) => setTimeout(left))
  const { printText } = await import('../core/print/texts.ts')
  const { status, blocked, data, activeBook } = plannerStore.getState()
  if (status !== 'ready') return { error: printText('stillLoading') }
  if (blocked !== null) return { error: printText('unreadable') }
  const book = activeBook()
  if (!book) return { error: translate('펼친 플래너가 없어요.') }
  const markers = markerCatalogStore.getState().items
  const linked = sharedOthersStore.getState()
  const { furtherSheetCounts } = await import('./further-counts.ts')
  const further = await furtherSheetCounts(data, book, asked)
  return { book, data: await bookFile(data), linked, markers, further }
}
