// The card of news: a dialog on the desktop, a sheet on the touch forms.
import { useEffect, useRef, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { NewsCard } from '../../core/news/rules.ts'
import { formatNewsDate, newsText } from '../../core/news/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { lockedNow } from '../../store/shared/lock.ts'
import { Button } from '../../ui/controls/buttons.tsx'
import { keepFromPage } from '../../ui/input/still-writing.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { useFocusReturn } from '../../ui/overlays/floating.tsx'
import { Sheet, useSheetContext } from '../../ui/overlays/sheet.tsx'
import { isTouchForm, useDeviceKind } from '../../ui/state/device.ts'
import { newsCardKeys, scrollNewsByKey } from './card-keys.ts'
import { closeNewsCard, useNewsCardState } from './turns.ts'
import { NewsWords } from './words.tsx'
import './card.css'

/**
 * `today` is the day against which the caption's date is written. Both forms fall back on
 * `todayKey()` without it.
 */
interface CardProps {
  readonly card: NewsCard
  readonly today?: DayKey
}

/**
 * How long the dialog stays mounted with its `closing` class before the store lets go of the card.
 */
const CLOSING_MS = 140

/**
 * Draws whatever card the store holds, and nothing for null. Both forms end in `closeNewsCard`,
 * which sets the store back to null and so unmounts them; neither keeps an open state of its own.
 */
export function NewsCardView() {
  const card = useNewsCardState((state) => state.card)
  return card && (isTouchForm() ? <NewsCardSheet card={card} /> : <NewsCardDialog card={card} />)
}

const newsCaption = ({ type, date }: NewsCard, today: DayKey) =>
  type === 'whatsNew' ? newsText('whatsNewCaption') : newsText('noticeCaption', { date: formatNewsDate(date, today) })

/**
 * Does nothing on a bridge that has no `news`.
 */
const openNewsLink = (link: string) => getBridge().news?.openLink(link)

/** A `still` one is only pictured. */
export function NewsCardDialog({ card, today = todayKey(), still = false }: CardProps & { still?: boolean }) {
  const panel = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLDivElement>(null)
  const [closing, setClosing] = useState(false)
  // Names the primary button as the element for the focus. A pictured card names none, so that it
  // does not claim the focus of the page around it.
  useFocusReturn(panel, () => (still ? null : panel.current?.querySelector<HTMLElement>('.primary')))
  // Closing has two steps: the flag adds the class, and 140 ms later the timer empties the store.
  // Asking again meanwhile leaves the flag at true, so the timer does not start over. The cleanup
  // stops a timer that outlives the dialog from closing a later card.
  useEffect(() => {
    const timer = closing ? setTimeout(closeNewsCard, CLOSING_MS) : undefined
    return () => clearTimeout(timer)
  }, [closing])
  useEffect(() => {
    function onKey(event: KeyboardEvent) {
      // A pictured card and a locked app leave the key to the other listeners, so this has to come
      // before the event is stopped.
      if (still || lockedNow() || !panel.current || !body.current) return
      event.stopImmediatePropagation()
      // The stops of Tab: the text first, then the buttons in document order. The list is read
      // afresh at each key, since the link's button is there only for a card with a link. Index 0
      // is therefore the text, a higher one a button, and -1 means that the focus is outside the
      // card.
      const ring = [body.current, ...panel.current.querySelectorAll('button')]
      const at = ring.findIndex((element) => element === document.activeElement)
      const action = newsCardKeys(event, at < 0 ? 'outside' : at === 0 ? 'body' : 'button')
      if (action === 'rest') return keepFromPage(event)
      // A `native` key keeps its default, such as Enter pressing the focused button or an arrow
      // scrolling the focused text.
      if (action !== 'native') event.preventDefault()
      if (action === 'close') setClosing(true)
      if (action === 'scroll') scrollNewsByKey(body.current, event.key)
      // With three stops, Tab on the last one gives (2 + 1) % 3 = 0, the text. From outside, -1 +
      // 1 = 0 leads there too.
      if (action === 'next') ring[(at + 1) % ring.length]!.focus()
      // From the text, 0 - 1 = -1, which `at` reads as the last button. `Math.max` makes outside
      // behave the same; without it, -1 - 1 = -2 would skip the last one.
      if (action === 'prev') ring.at(Math.max(at, 0) - 1)!.focus()
    }
    // The capture phase on the window comes before any handler on an element, so the card can stop
    // a key before the page beneath gets it.
    addEventListener('keydown', onKey, true)
    return () => removeEventListener('keydown', onKey, true)
  }, [still])

  const { type, title, link } = card
  function learnMore() {
    // The button stays in place while the dialog closes, so a second click within those 140 ms
    // must not open the link again.
    if (link && !closing) openNewsLink(link)
    setClosing(true)
  }
  return (
    <div
      className={`news-backdrop no-drag ${still ? 'still' : ''} ${closing ? 'closing' : ''}`}
      style={{ zIndex: LAYERS.news }}
      onMouseDown={(event) => event.target === event.currentTarget && !still && setClosing(true)}
    >
      <div
        ref={panel}
        className="news-card"
        data-news-card={type}
        role="dialog"
        aria-modal="true"
        aria-labelledby="quillmoor-news-title"
        aria-describedby="quillmoor-news-body"
      >
        <p className="news-caption">{newsCaption(card, today)}</p>
        <h2 id="quillmoor-news-title">{title}</h2>
        {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex */}
        <div ref={body} id="quillmoor-news-body" className="news-body" tabIndex={0}>
          <NewsWords text={card.body} />
        </div>
        <footer>
          <small>{type === 'whatsNew' && newsText('whatsNewFoot')}</small>
          {link && (
            <button type="button" title={link} onClick={learnMore}>
              {newsText('learnMore')}
            </button>
          )}
          <button type="button" className="primary" onClick={() => setClosing(true)}>
            {newsText('ok')}
          </button>
        </footer>
      </div>
    </div>
  )
}

export function NewsCardSheet({ card, today = todayKey() }: CardProps) {
  const phone = useDeviceKind() === 'phone'
  return (
    <Sheet label={card.title} width={480} sheetHeight={phone ? 'medium' : 'auto'} onClose={closeNewsCard}>
      <NewsCardSheetContent card={card} today={today} />
    </Sheet>
  )
}

/**
 * A component of its own because `close` comes from the sheet's context, which can only be read
 * beneath `Sheet`. The buttons close through it, and the store is emptied by the `onClose` given
 * to the sheet.
 */
function NewsCardSheetContent({ card, today }: Required<CardProps>) {
  const { close } = useSheetContext()
  const { type, title, body, link } = card
  function learnMore() {
    if (link) openNewsLink(link)
    close()
  }
  return (
    <div className="news-sheet" data-news-card={type}>
      <p className="news-caption">{newsCaption(card, today)}</p>
      <h2>{title}</h2>
      <div className="news-body">
        <NewsWords text={body} />
      </div>
      {type === 'whatsNew' && <small>{newsText('whatsNewFoot')}</small>}
      <footer>
        {link && (
          <Button variant="quiet" onClick={learnMore}>
            {newsText('learnMore')}
          </Button>
        )}
        <Button variant="filled" onClick={close}>
          {newsText('ok')}
        </Button>
      </footer>
    </div>
  )
}
