// Sheets that tell when they are ready to be printed, or that they never will be.
import { useEffect, useRef } from 'react'
import { messageOf } from '../../core/base/errors.ts'
import { sheetSizeOf } from '../../core/print/layouts.ts'
import { pagesDrawn } from '../../paper/picture/drawn.ts'
import { type PlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { Boundary, FailureListener } from '../../ui/boundary.tsx'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { PrintSheets, type SheetsProps, windowPrintCss } from './sheets.tsx'

export interface DocumentProps extends SheetsProps {
  /** Stands for these sheets. Those that another token has replaced are not reported. */
  readonly token: number
  readonly onRendered: (token: number, error?: string) => void
}

export function PrintDocument({ token, onRendered, ...sheets }: DocumentProps & { readonly css: string }) {
  const holder = useRef<HTMLDivElement>(null)
  const report = useLatest(onRendered)
  // On screen a part that fails stops alone; on paper nobody would see that it is missing.
  const failure = useRef<string | undefined>(undefined)
  const fail = (error: unknown) => {
    if (failure.current === undefined) onRendered(token, (failure.current = messageOf(error)))
  }
  useEffect(() => {
    let current = true
    void pagesDrawn(holder.current!).then(() => current && failure.current === undefined && report.current(token))
    return () => void (current = false)
  }, [token, report])
  return (
    <div ref={holder}>
      <FailureListener value={fail}>
        <Boundary name="sheets">
          <PrintSheets {...sheets} />
        </Boundary>
      </FailureListener>
    </div>
  )
}

/** For a window that prints itself; it goes into a child of the body with the id `WINDOW_PRINT_ID`. */
export function WindowPrintDocument({ store, ...props }: DocumentProps & { readonly store: PlannerStore }) {
  return (
    <PlannerStoreContext value={store}>
      <PrintDocument {...props} css={windowPrintCss(sheetSizeOf(props.layout))} />
    </PlannerStoreContext>
  )
}
