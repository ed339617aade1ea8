// The tag on the pen case, which names the tool in hand.
import { useEffect, useState } from 'react'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { translate } from '../../../core/texts/translate.ts'
import { readableTint } from '../../../core/touch/pen-tint.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { MarkerIcon } from '../../touch/tool-art.tsx'
import { useCurrentToolLook, usePlannerCategories, useToolInHand } from '../../touch/tool-look.ts'

/**
 * How long, in milliseconds, a hint stays after a pick.
 */
const HINT_MS = 2200

/**
 * Shared by the tag and the chips' spoken labels, so what is read out matches what is shown.
 */
export const toolHint = (tool: 'note' | 'meal'): string =>
  translate(tool === 'note' ? '칸을 끌어 메모' : '누르면 한 시간 · 끌면 끈 만큼')

/**
 * A tool without a tint here keeps the style sheet's colours. The pen is missing because its tint
 * comes from its own colour.
 */
const TINTS = {
  eraser: undefined,
  note: { background: '#3A3A44', color: '#FFFFFF' },
  meal: { background: PAPER_INK.paper, color: '#B3323A', borderColor: 'rgba(224, 71, 76, 0.8)' },
}

/** `picks` counts how often a tool was picked: each time its hint shows for a moment. */
export function PenTag({ picks }: { picks: number }) {
  const { word, pen: inHand } = useToolInHand()
  // With no tool word the tag borrows the note's look. The hint below tests `word` itself and so
  // stays away.
  const tool = word ?? 'note'
  const { look, name } = useCurrentToolLook()
  const pen = usePlannerCategories().find(({ id }) => id === inHand)
  // Starts level with `picks`, so no hint shows at first. A pick from 3 to 4 leaves this at 3, and
  // the hint stays until the timer sets it to 4.
  const [hinted, setHinted] = useState(picks)
  // A new pick clears the old timer, so the hint's time begins again.
  useEffect(() => {
    const timer = setTimeout(() => setHinted(picks), HINT_MS)
    return () => clearTimeout(timer)
  }, [picks])
  const hint = (word === 'note' || word === 'meal') && hinted !== picks && toolHint(word)
  // That a pen is left out of the total goes before any hint.
  const extra = pen?.counts === false ? translate('합계 제외') : hint
  return (
    <div
      className="ph-tag"
      role="status"
      data-tour="tools.capsule"
      style={tool === 'pen' ? ('pen' in look ? readableTint(look.pen) : undefined) : TINTS[tool]}
    >
      <span key={`${tool} ${name}`} className="ph-tag-text">
        {'marker' in look ? (
          <MarkerIcon marker={look.marker} font={10} />
        ) : (
          <Icon
            name={tool === 'eraser' ? 'eraser' : tool === 'note' ? 'pencilLine' : 'highlighter'}
            font={10}
            weight="semibold"
          />
        )}
        <span className="ph-tag-name">{name || translate('형광펜')}</span>
        {extra && <span className="ph-tag-extra">· {extra}</span>}
      </span>
    </div>
  )
}
