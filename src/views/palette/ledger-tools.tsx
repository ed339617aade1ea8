// The ledger's tools lie over the pens and the other tools, which keep their room: the palette's size never changes for them.
import { onFirstNeed } from '../../ui/first-need.tsx'
import { usePaletteCard } from './context.ts'

const LedgerToolGroup = onFirstNeed(
  async () => (await import('../../paper/ledger/tools/tool-group.tsx')).LedgerToolGroup,
)

export function PaletteLedgerTools({ inert }: { inert: boolean }) {
  const { isRow } = usePaletteCard()
  return (
    <div className="pal-ledger" inert={inert}>
      <LedgerToolGroup variant="palette" axis={isRow ? 'h' : 'v'} />
    </div>
  )
}
