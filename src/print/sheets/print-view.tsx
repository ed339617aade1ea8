// The hidden window of a run: draws the sheets that the host asks for, from a planner that it holds in memory only.
import { useEffect, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { PrintRenderRequest } from '../../bridge/members/print.ts'
import { messageOf } from '../../core/base/errors.ts'
import { bookHandFont } from '../../core/lettering/current-font.ts'
import { sheetSizeOf } from '../../core/print/layouts.ts'
import { parseBookText } from '../../core/records/planner.ts'
import type { DayKey } from '../../core/records/types.ts'
import { sharedOthersStore } from '../../paper/tasks/sharing/running.ts'
import { waitPaperFonts } from '../../paper/text/font-waits.ts'
import { applyBookHandFont, loadHandFontOnce } from '../../paper/text/hand-font-loader.ts'
import { handOfPlanner } from '../../paper/text/use-hand-font.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setMarkerItems } from '../../store/shared/markers.ts'
import { PrintDocument } from './document.tsx'
import { printCss } from './sheets.tsx'

/** Longer than a window waits: a print in another handwriting cannot be put right afterwards. */
const HAND_MS = 60_000

/**
 * Listens for requests of the host and shows their sheets in a PrintDocument, which reports back
 * under the token of the request. Nothing is drawn before the first request.
 */
export function PrintView() {
  const [shown, show] = useState<Omit<PrintRenderRequest, 'snapshot'> | null>(null)
  const { print } = getBridge()
  useEffect(() => {
    const stop = print?.onRender(async ({ snapshot, ...request }) => {
      try {
        // The sheets draw from the store, so the planner has to be in place before they are shown.
        // A request without a snapshot uses the one loaded before.
        if (snapshot) await loadPrintSnapshot(snapshot, request.today)
        // Sheets to append go behind those already shown; all else, the token too, comes from the
        // new request.
        show((before) =>
          request.append && before ? { ...request, sheets: [...before.sheets, ...request.sheets] } : request,
        )
      } catch (error) {
        // Without this the host would get no answer, as no document is shown that could report.
        print.rendered(request.token, messageOf(error))
      }
    })
    // Told only after the listener is in place, so that no request comes too early.
    print?.viewReady()
    return stop
  }, [print])
  return (
    shown && (
      <PrintDocument
        {...shown}
        css={printCss(sheetSizeOf(shown.layout))}
        onRendered={(...told) => print?.rendered(...told)}
      />
    )
  )
}

/**
 * Fills the stores first and settles only when the fonts have been waited for, since the
 * handwriting is chosen by the planner's own data.
 */
export async function loadPrintSnapshot(
  snapshot: NonNullable<PrintRenderRequest['snapshot']>,
  today: DayKey,
): Promise<void> {
  const { book, data, linked, markers } =
    'sample' in snapshot
      ? { ...(await import('./sample-book.ts')).sampleBook(today), linked: undefined, markers: null }
      : { ...snapshot, data: parseBookText(snapshot.data) }
  plannerStore.useMemoryBook(book, data)
  // Replaces the whole state instead of merging, so that nothing of an earlier snapshot stays.
  sharedOthersStore.setState(linked ?? { others: {}, names: {} }, true)
  setMarkerItems(markers ?? null)
  await loadHandFontOnce(handOfPlanner(data.ext), HAND_MS)
  await applyBookHandFont(bookHandFont(data.ext))
  await waitPaperFonts()
}
