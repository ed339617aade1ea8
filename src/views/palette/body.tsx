// The open palette: one column beside the page, or one row above or below it.
import { type ComponentType, type Ref, useEffect, useLayoutEffect, useRef } from 'react'
import { EDGE_HANDLE, oppositeSide } from '../../core/window/palette-edge.ts'
import { translate } from '../../core/texts/translate.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { ledgerToolsShow } from '../../ui/state/ledger-tools.ts'
import { usePaperToolsMirror } from '../../ui/state/paper-tools.ts'
import { PaletteArrow } from './art.tsx'
import { PaletteMarkerTool, PaletteTextTool } from './chips.tsx'
import { usePaletteCard } from './context.ts'
import { PaletteDayColour } from './day-colour.tsx'
import { PaletteDecorateButton } from './decorate.tsx'
import { PaletteLedgerTools } from './ledger-tools.tsx'
import { PalettePaperTools } from './paper-tools.tsx'
import { PaletteEraser, PalettePens } from './pens.tsx'
import { PaletteBookButton } from './planner-button.tsx'
import type { PaletteFit } from './size.ts'
import { PaletteFoldAndSettings } from './side-fold.tsx'
import { PaletteSpread } from './spread.tsx'
import { PaletteKinds, PaletteSteps } from './steps.tsx'

/** In this order, a thin line before each group but the first. What a planner can't use yet has no row. */
const groups: readonly (readonly ComponentType[])[] = [
  [PaletteBookButton, PaletteKinds, PaletteSpread, PaletteSteps],
  [PaletteDayColour],
]
const tools: readonly ComponentType[] = [PaletteEraser, PaletteTextTool, PaletteMarkerTool]
const foot: readonly ComponentType[] = [PaletteDecorateButton, PaletteFoldAndSettings]

export interface PaletteBodyProps {
  ref?: Ref<HTMLDivElement>
  /** Open until the person collapses it, and not just for a look. */
  pinned: boolean
  /** Absent for a palette that always stays open. */
  onArrow?: (() => void) | undefined
  column?: PaletteFit['column']
}

export function PaletteBody({ ref, pinned, onArrow, column }: PaletteBodyProps) {
  const { isRow } = usePaletteCard()
  const atHome = useShared(({ ext }) => ext.deskHome === true)
  const ledger = useShared(ledgerToolsShow)
  const paper = usePaperToolsMirror()
  const upper = useRef<HTMLDivElement>(null)
  useScrollMore(upper, column !== undefined)
  useUnseen(upper, '.pal-pens, .pal-tools, .pal-ledger', ledger)
  useUnseen(upper, '.pal-paper, .pal-foot', paper?.shown ? paper.diary : null)
  return (
    <div
      ref={ref}
      className={`pal-body${isRow ? ' row' : ''}${ledger ? ' ledger' : ''}`}
      style={isRow ? { height: EDGE_HANDLE.thickness } : { width: EDGE_HANDLE.thickness, maxHeight: column?.height }}
    >
      {onArrow && !isRow && <PaletteCollapseButton pinned={pinned} onPress={onArrow} />}
      <div ref={upper} className="pal-upper">
        <div data-natural="upper">
          {groups.map((group, index) => (
            <div key={index} className="pal-group">
              {group.map((Control, at) => (
                <Control key={at} />
              ))}
            </div>
          ))}
          <div className="pal-group" inert={atHome}>
            <PalettePens height={column?.pens} />
          </div>
        </div>
      </div>
      <div className="pal-group pal-tools" inert={atHome}>
        {tools.map((Control, index) => (
          <Control key={index} />
        ))}
      </div>
      <PalettePaperTools />
      {foot.length > 0 && (
        <div className="pal-group pal-foot">
          {foot.map((Control, index) => (
            <Control key={index} />
          ))}
        </div>
      )}
      {ledger && <PaletteLedgerTools inert={atHome} />}
      {onArrow && isRow && <PaletteCollapseButton pinned={pinned} onPress={onArrow} />}
    </div>
  )
}

/** Collapses a palette that stays open; keeps one open that only shows itself. */
function PaletteCollapseButton({ pinned, onPress }: { pinned: boolean; onPress: () => void }) {
  const { side } = usePaletteCard()
  const label = pinned ? translate('팔레트 접기') : translate('팔레트 펼친 채로 두기')
  return (
    <button
      type="button"
      className={`qm-ui pal-collapse at-${side}`}
      title={`${label} (Ctrl+\\)`}
      aria-label={label}
      onClick={onPress}
    >
      <PaletteArrow toward={pinned ? oppositeSide[side] : side} />
    </button>
  )
}

/** Sooner nobody has seen that others stand there. */
const UNSEEN_MS = 500

/** The tools change with the page in front, perhaps under a hand that reaches for one: such a press takes none of the others. */
function useUnseen(upper: { readonly current: HTMLElement | null }, tools: string, shown: unknown): void {
  const seen = useRef(shown)
  useLayoutEffect(() => {
    if (seen.current === shown) return
    seen.current = shown
    for (const each of upper.current!.parentElement!.querySelectorAll(tools))
      each.animate({ pointerEvents: ['none', 'none'] }, { id: 'qm-unseen', duration: UNSEEN_MS })
  }, [upper, tools, shown])
}

/** Marks the ends of a list beyond which there is more of it. */
function useScrollMore(scroller: { readonly current: HTMLElement | null }, on: boolean): void {
  useEffect(() => {
    const lists = scroller.current
      ? [scroller.current, ...scroller.current.querySelectorAll<HTMLElement>('.pal-pens')]
      : []
    const mark = (list: HTMLElement) => {
      const below = list.scrollHeight - list.clientHeight - list.scrollTop
      list.toggleAttribute('data-more-start', on && list.scrollTop > 1)
      list.toggleAttribute('data-more-end', on && below > 1)
    }
    const markAll = () => lists.forEach(mark)
    markAll()
    if (!on) return
    const sizes = new ResizeObserver(markAll)
    for (const list of lists) {
      list.addEventListener('scroll', markAll, { passive: true })
      for (const each of [list, ...list.children]) sizes.observe(each)
    }
    return () => {
      sizes.disconnect()
      for (const list of lists) list.removeEventListener('scroll', markAll)
    }
  }, [scroller, on])
}
