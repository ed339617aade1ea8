// The planner whose statistics are shown: the open one as it changes, any other as its file has it.
import { type CSSProperties, useEffect, useState } from 'react'
import type { BookEntry, PlannerData } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import type { StatsPress } from '../../../paper/stats/hits.tsx'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { holdPicturesFor } from '../../../ui/first-need.tsx'
import { Icon } from '../../../ui/icons/icon.tsx'
import { sameBookId } from '../planners.ts'
import './stats.css'

/** What the dialog of the desktop and the sheet of the touch forms are given. */
export interface StatsFrameProps {
  readonly book: BookEntry
  /** As the shelf lists it. */
  readonly name: string
  readonly onClose: () => void
  /** Opens the planner where that is another, and then does what the press means. */
  readonly onPress: (press: StatsPress) => void
}

type Waiting = 'loading' | 'unreadable'

export function useStatsSource({ id }: BookEntry): { open: boolean; data: PlannerData | Waiting } {
  const live = usePlannerStore(({ dataOf, data }) => (sameBookId(dataOf, id) ? data : null))
  const open = live !== null
  const [read, setRead] = useState<PlannerData | Waiting>('loading')
  useEffect(() => {
    if (open) return
    let current = true
    holdPicturesFor(plannerStore.peekBook(id).then((data) => current && setRead(data ?? 'unreadable')))
    return () => void (current = false)
  }, [id, open])
  return { open, data: live ?? read }
}

export const statsTitle = (name: string) => translate('{name} 통계', { name })

export const StatsMessage = ({ state }: { state: Waiting }) => (
  <p className="sx-message" role="status">
    {state === 'loading' ? translate('통계를 읽고 있어요…') : translate('이 플래너 파일을 읽지 못했어요')}
  </p>
)

export function StatsCorner({ open, onClose, style }: { open: boolean; onClose: () => void; style: CSSProperties }) {
  const note = !open && translate('펼치지 않은 플래너예요 — 누르면 이 플래너를 펼치고 그 장으로 가요')
  return (
    <div className="sx-corner no-drag" style={style}>
      {note && <span className="qm-hidden-text">{note}</span>}
      <button
        type="button"
        className="qm-ui sx-close"
        title={[translate('닫기 (Esc)'), note].filter(Boolean).join(' · ')}
        onClick={onClose}
      >
        <Icon name="xmark" font={10} weight="semibold" />
        {translate('닫기')}
      </button>
    </div>
  )
}
