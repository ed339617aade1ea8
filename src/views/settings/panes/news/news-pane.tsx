// The news and the note of this version, and whether news are fetched at all.
import { useEffect, useRef, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { NewsRow } from '../../../../core/news/rules.ts'
import { formatNewsDate, newsText } from '../../../../core/news/texts.ts'
import type { DayKey } from '../../../../core/records/types.ts'
import { usageCount, usageSettingChanged } from '../../../../core/usage/usage.ts'
import { NewsDot, type NewsView, useNewsView } from '../../../../online/news/list.tsx'
import { NewsWords } from '../../../../online/news/words.tsx'
import { KitFooter, KitRow } from '../../../../ui/adaptive.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { ActionRow } from '../../../../ui/lists/grouped.tsx'
import { SettingsSection, SwitchRow } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'
import './news.css'

/**
 * Shows the news as rows that open one at a time, with a switch for fetching when there is a feed
 * host. Opening the pane is counted once per mount, even if there is no view yet. The list
 * remembers which rows were unseen before it reports them as seen to the host, so their highlight
 * outlasts that report.
 */
export function NewsPane() {
  const view = useNewsView()
  useEffect(() => usageCount('news.open'), [])
  return view && <NewsList view={view} />
}

/** Marks the list as seen, and answers the ids that were new while the pane was open: they keep that look. */
function useFreshRows({ rows, dot, syncOn }: NewsView): readonly string[] {
  const [fresh, setFresh] = useState<readonly string[]>([])
  // Setting state while rendering makes React render again at once, and the check against fresh
  // ends the repetition. With a unseen and b seen, the first pass adds a and the second finds
  // nothing more. Ids are never taken out, so a stays fresh after its unseen flag has gone.
  const more = rows.filter(({ id, unseen }) => unseen && !fresh.includes(id))
  if (more.length) setFresh([...fresh, ...more.map(({ id }) => id)])
  // A ref and not state, since it only has to stop a second report and nothing on screen depends
  // on it.
  const marked = useRef(false)
  useEffect(() => {
    // While syncOn is null nothing is reported, and the effect tries again when it changes.
    if (marked.current || syncOn === null) return
    // Set before dot is looked at, so the single attempt is used up even when there is no dot and
    // nothing is sent.
    marked.current = true
    if (dot)
      getBridge()
        .news?.markListSeen({ syncOn, ids: rows.map(({ id }) => id) })
        .catch(() => {})
  }, [rows, dot, syncOn])
  return fresh
}

function NewsList({ view }: { view: NewsView }) {
  const { rows, today, fetchEnabled, feedHost: host } = view
  const fresh = useFreshRows(view)
  // Holds one id at most, so opening a row closes the one before it.
  const [opened, setOpened] = useState<string | null>(null)
  return (
    <>
      <SettingsSection>
        {rows.map((row) => (
          <Item
            key={row.id}
            row={row}
            today={today}
            fresh={fresh.includes(row.id)}
            open={row.id === opened}
            toggle={() => setOpened(row.id === opened ? null : row.id)}
          />
        ))}
        {!rows.length && (
          <KitRow>
            <span className="nw-empty">{newsText('empty')}</span>
          </KitRow>
        )}
      </SettingsSection>
      {host !== null && <FetchSwitch host={host} on={fetchEnabled} />}
      <KitFooter>{newsText('paneNote')}</KitFooter>
    </>
  )
}

/**
 * The detail goes below the section on touch forms and inside the row elsewhere, never in both
 * places.
 */
function FetchSwitch({ host, on }: { host: string; on: boolean }) {
  const detail = on ? newsText('fetchOn', { host }) : newsText('fetchOff')
  const touch = isTouchForm()
  // The switch keeps showing the value from the view, so a failed call, whose error is dropped,
  // does not move it.
  function change(next: boolean) {
    usageSettingChanged('news')
    getBridge()
      .news?.setFetchEnabled(next)
      .catch(() => {})
  }
  return (
    <SettingsSection footer={touch && detail}>
      <SwitchRow title={newsText('fetchSwitch', { host })} detail={!touch && detail} on={on} onChange={change} />
    </SettingsSection>
  )
}

interface ItemProps {
  readonly row: NewsRow
  readonly today: DayKey
  readonly fresh: boolean
  readonly open: boolean
  readonly toggle: () => void
}

/**
 * The row's parts depend on the form: the link is a small button inside the body, or on touch a
 * full row below it. Both appear only while the item is open and has a link.
 */
function Item({ row: { id, date, kind, title, body, link }, today, fresh, open, toggle }: ItemProps) {
  const touch = isTouchForm()
  const caption = [formatNewsDate(date, today), newsText(kind === 'update' ? 'kindUpdate' : 'kindNotice')]
  // The dot says nothing to a screen reader by itself, so a fresh row's label begins with the word
  // for unseen, then date and kind, then the title, parted by commas.
  const label = [...(fresh ? [newsText('unseen')] : []), caption.join(' '), title].join(', ')
  const learnMore = newsText('learnMore')
  const follow = () => link && getBridge().news?.openLink(link)
  return (
    <div className={`nw-item ${touch ? 'touch' : ''} ${fresh ? 'fresh' : ''}`} data-news-row={id}>
      <KitRow last label={label} expanded={open} onClick={toggle}>
        <span className="nw-dot">{fresh && <NewsDot size={touch ? 8 : 7} />}</span>
        <span className="nw-head">
          <small>{caption.join(' · ')}</small>
          {title}
        </span>
      </KitRow>
      {open && (
        <div className="nw-body">
          <NewsWords text={body} />
          {link && !touch && (
            <SmallButton icon="arrowUpRight" title={link} onClick={follow}>
              {learnMore}
            </SmallButton>
          )}
        </div>
      )}
      {open && link && touch && (
        <ActionRow
          icon="arrowUpRight"
          label={learnMore}
          spoken={newsText('opensOutside', { learnMore })}
          onClick={follow}
        />
      )}
    </div>
  )
}
