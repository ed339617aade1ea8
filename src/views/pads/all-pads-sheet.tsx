// The list of every memo pad of the open planner, wherever it lies, and of the stickers that have lost their place.
import { type UIEvent, useEffect, useMemo, useState } from 'react'
import { rectXYWH } from '../../core/base/rect.ts'
import { padListText } from '../../core/pads/desk/list-texts.ts'
import { allPadsList, offersPutBack } from '../../core/pads/desk/lists.ts'
import { daysOfView } from '../../core/pads/on-page.ts'
import { sideText } from '../../core/pads/side-texts.ts'
import { padText } from '../../core/pads/texts.ts'
import { useHasDeskLink } from '../../paper/pads/desk-link.ts'
import { closeAllPadsSheet, useAllPadsOpen } from '../../paper/pads/desk/all-pads-store.ts'
import { deskUndo, shownPageView } from '../../paper/pads/desk/requests.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { AnchoredPopover } from '../../ui/overlays/popovers.tsx'
import { useToday } from '../../ui/state/today.ts'
import { undoWayOf } from '../keys/key-rules.ts'
import { PadRow } from './pad-row.tsx'
import './all-pads.css'

/**
 * The key gives every planner a sheet of its own: when another one is opened, the number of rows
 * drawn and whatever the rows hold start afresh.
 */
export function AllPadsHost() {
  const bookId = usePlannerStore(({ dataOf }) => dataOf)
  return useAllPadsOpen() && bookId && <AllPadsSheet key={bookId} bookId={bookId} onClose={closeAllPadsSheet} />
}

const WIDTH = 360
/** Years of pads would take a second to draw; more come as the list is scrolled. */
const ROWS_AT_A_TIME = 40

/**
 * The order here is the order of the sections and also that in which rows are drawn bit by bit.
 * The first word is both the field of the list and the kind its entries carry, so the two must
 * stay equal.
 */
const groups = [
  ['pinned', 'list.top'],
  ['day', 'list.bottom'],
  ['paper', 'list.paper'],
] as const

export function AllPadsSheet({ bookId, onClose }: { bookId: string; onClose: () => void }) {
  const data = usePlannerStore((planner) => planner.data)
  const today = useToday()
  // The shown page is read when the sheet mounts and again when today changes; it is not a
  // subscription. The days feed the list and decide which rows offer to put a pad back.
  const days = useMemo(() => daysOfView(shownPageView(), today), [today])
  const hasDesk = useHasDeskLink()
  // The list also carries lostStickers, which belong to none of the groups. The total in the
  // heading leaves them out, and the note for an empty list can stand above their footer.
  const list = useMemo(() => allPadsList(data, days), [data, days])
  const [most, setMost] = useState(ROWS_AT_A_TIME)
  const all = groups.flatMap(([kind]) => list[kind])
  // The cut runs across the groups, not within each one. With 30 pinned pads and 25 of the day,
  // the first 40 rows are all of the pinned and 10 of the day, and the paper section is not there
  // yet.
  const shown = all.slice(0, most)
  const onScroll = ({ currentTarget: { scrollTop, scrollHeight, clientHeight } }: UIEvent) => {
    // The difference includes the part in view, so more rows come once less than one height of the
    // list remains below it. In a list 500 high with 2400 of content that is past 1400. The first
    // condition stops the growth when every row is drawn.
    if (most < all.length && scrollHeight - scrollTop < 2 * clientHeight) setMost(most + ROWS_AT_A_TIME)
  }

  // An open sheet holds the window's keys; those of undo still reach the pads.
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      const way = undoWayOf(event)
      // The key is taken from the browser only when deskUndo reports that it did something;
      // otherwise it keeps its usual effect.
      if (way && deskUndo({ redo: way === 'redo' })) event.preventDefault()
    }
    addEventListener('keydown', onKey)
    // The listener sits on the window, so it has to go with the sheet, or undo would be handled
    // again for each sheet opened before.
    return () => removeEventListener('keydown', onKey)
  }, [])

  // Leaves 8 at either side of a narrow window: at 320 the sheet is 304 wide and its anchor starts
  // at 8. From 376 on it keeps its full 360.
  const width = Math.min(WIDTH, innerWidth - 16)
  return (
    <AnchoredPopover
      anchor={rectXYWH((innerWidth - width) / 2, 72, width, 1)}
      width={width}
      label={padText('allPads')}
      onClose={onClose}
    >
      <div className="all-pads">
        <h2>
          {padText('allPads')}
          {all.length > 0 && <span>{all.length}</span>}
        </h2>
        <div className="all-pads-list" onScroll={onScroll}>
          {all.length === 0 && <p className="all-pads-empty">{padListText(hasDesk ? 'empty' : 'emptyOnPaper')}</p>}
          {groups.map(([kind, title]) => {
            // Filtered from the rows drawn so far, so a group without any of them shows no heading
            // either.
            const entries = shown.filter((entry) => entry.kind === kind)
            return (
              entries.length > 0 && (
                <section key={kind}>
                  <h3>{sideText(title)}</h3>
                  <ul>
                    {entries.map((entry) => (
                      <PadRow
                        key={`${entry.ns} ${entry.id}`}
                        {...{ entry, bookId, hasDesk, onClose }}
                        putBack={offersPutBack(entry, days)}
                      />
                    ))}
                  </ul>
                </section>
              )
            )
          })}
        </div>
        {list.lostStickers.length > 0 && (
          <footer>
            {padText('list.lostStickers', { n: list.lostStickers.length })}
            <KitButton small onClick={() => plannerStore.pads.gatherLostStickers(bookId, today)}>
              {padText('list.stickToToday')}
            </KitButton>
          </footer>
        )}
      </div>
    </AnchoredPopover>
  )
}
