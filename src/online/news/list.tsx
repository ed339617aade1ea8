// The list of news as the host has it now, and the dot that says there is something new in it.
import { useEffect, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { NewsList } from '../../bridge/members/news.ts'
import { newsText } from '../../core/news/texts.ts'
import { useSyncView } from '../../store/shared/sync-view.ts'
import { NoticeDot } from '../../ui/controls/notice-dot.tsx'

export interface NewsView extends NewsList {
  /** What it was listed for; null while that is not known, and items for devices that sync may be missing. */
  readonly syncOn: boolean | null
}

const NO_NEWS: NewsView = { rows: [], dot: false, fetchEnabled: false, today: '', feedHost: null, syncOn: null }

/** Null before the first answer. */
export function useNewsView(): NewsView | null {
  const syncOn = useSyncView(({ ready, known, available, inGroup }) =>
    ready && (known || !available) ? inGroup : null,
  )
  const [view, setView] = useState(getBridge().news ? null : NO_NEWS)
  useEffect(() => {
    const { news } = getBridge()
    let wanted = true
    const list = () =>
      void news
        ?.list({ syncOn: syncOn === true })
        .then((listed) => wanted && listed && setView({ ...listed, syncOn }))
        .catch(() => {})
    list()
    const stop = news?.onChange(list)
    return () => {
      wanted = false
      stop?.()
    }
  }, [syncOn])
  return view
}

export const NewsDot = ({ size }: { size?: number }) => (
  <NoticeDot data-news-dot="" size={size} label={newsText('unseen')} />
)

export function NewsRowDot() {
  return useNewsView()?.dot ? <NewsDot /> : null
}
