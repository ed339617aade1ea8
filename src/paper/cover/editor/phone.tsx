// The cover editor on a phone: the stage, over it the tools of the selected layer or a sheet with its panel.
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { coverText } from '../../../core/cover/texts.ts'
import { useCoverEditor } from '../../../store/cover-editor/state.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { useScrollEdges } from '../../../ui/lists/scroll-edges.ts'
import { layerTools } from './actions.ts'
import { selectionLabel } from './context.ts'
import { StatusLine } from './foot.tsx'
import { CoverPanel, type PanelProps } from './panels/panel.tsx'

/**
 * Lays out the cover editor for a phone, where the stage shares one column with either a sheet or
 * a toolbar. The parent owns the sheet's height, with null for closed; this component measures its
 * own body and turns the two into an inset. That inset goes to the stage as a number and to the
 * styles as a custom property, so both leave the same room free. A tool of the selected layer can
 * open the sheet at half height, and the grab button then switches between half and full.
 */
export type SheetHeight = 'half' | 'full' | null

/**
 * Shares of the measured body height, not of the window: at 600 pixels half takes 252 and full
 * takes 330.
 */
const SHEET_SHARE = { half: 0.42, full: 0.55 }
const TOOLS_HEIGHT = 64

interface PhoneBodyProps extends PanelProps {
  /** Is given the room that it must leave free at its bottom. */
  readonly stage: (inset: number) => ReactNode
  readonly sheet: SheetHeight
  readonly setSheet: (height: SheetHeight) => void
}

export function PhoneBody({ stage, sheet, setSheet, ...panel }: PhoneBodyProps) {
  const body = useRef<HTMLDivElement>(null)
  const [height, setHeight] = useState(600)
  useLayoutEffect(() => {
    // Watches the body itself, so the inset follows whatever changes its height. Exactly one
    // element is observed, which is why the first entry is enough.
    const watcher = new ResizeObserver(([entry]) => setHeight(entry!.contentRect.height))
    watcher.observe(body.current!)
    return () => watcher.disconnect()
  }, [])
  // Hides the toolbar while a crop, a background adjustment or writing is going on, even though a
  // layer is still selected.
  const idle = useCoverEditor(({ mode, writing }) => mode === 'select' && !writing)
  // Without a sheet the toolbar's room is kept free even when no toolbar shows, so selecting a
  // layer does not resize the stage.
  const inset = sheet ? Math.round(height * SHEET_SHARE[sheet]) : TOOLS_HEIGHT
  const { selected, cover } = panel
  const edges = useScrollEdges()
  return (
    <div ref={body} className="ce-phone-body" style={{ '--ce-inset': `${inset}px` } as CSSProperties}>
      {stage(inset)}
      <StatusLine />
      {sheet ? (
        <CoverPanel {...panel} onClose={() => setSheet(null)}>
          <button
            type="button"
            className="qm-ui ce-grab"
            aria-label={coverText(sheet === 'full' ? 'sheetSmaller' : 'sheetLarger')}
            onClick={() => setSheet(sheet === 'full' ? 'half' : 'full')}
          />
        </CoverPanel>
      ) : (
        selected &&
        idle && (
          <div
            ref={edges}
            className="ce-tools qm-scroll-x"
            role="toolbar"
            aria-label={selectionLabel(selected, cover.model)}
          >
            {layerTools(selected, () => setSheet('half')).map(({ label, icon, danger, onSelect }) => (
              <button key={icon} type="button" className={danger ? 'qm-ui danger' : 'qm-ui'} onClick={onSelect}>
                <KitIcon name={icon} size={21} />
                {label}
              </button>
            ))}
          </div>
        )
      )}
    </div>
  )
}
