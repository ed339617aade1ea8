// The step that puts pages in between the days.
import { useState } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import type { Rect } from '../../../core/base/rect.ts'
import { isoWeekdayOrder } from '../../../core/calendar/weeks.ts'
import { comesWithEnd, INSERT_PLACES, type InsertPlaceName } from '../../../core/inserts/places.ts'
import { INSERT_CARDS, type InsertCard, PAGES_AT_THE_END } from '../../../core/page-plan/page-plan.ts'
import { INSERT_CARD_IDS, withInsertPick } from '../../../core/page-plan/placements.ts'
import { MAX_BOOK_PAGES } from '../../../core/page-plan/rules.ts'
import {
  insertCardName,
  insertChipText,
  insertPlaceText,
  weekdayShort,
  wizardText,
} from '../../../core/page-plan/wizard-texts.ts'
import { cardPreview } from '../../../core/samples/previews/blank-pages.ts'
import { PageThumb } from '../../../paper/page-thumb.tsx'
import { Radios } from '../../../ui/controls/radios.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { PopoverOrSheet } from '../../../ui/overlays/popovers.tsx'
import { type StepRoom, useFirstWeekday, useHasEnd, usePageOrder, useSession, useWizard } from '../wizard/context.ts'
import { PageOrderRow } from './order-row.tsx'
import { columnWidth, PagesWithoutEnd } from './parts.tsx'
import { previewOf } from './previews.ts'

/**
 * Shows a grid of cards for the pages that can be put in, with the order of the coming pages
 * beneath it. Pressing a card or one of its chips stores a Placing in the step, and that opens the
 * popover. There a local copy of the pick is edited, and the plan changes when it is applied or
 * removed. Picks have no id of their own: they are known by their position in plan.inserts, so an
 * index is good only for the list it was taken from.
 */
const PAGES_STEP = 5

/**
 * What the popover works on. The step holds one at a time, and null closes the popover.
 */
interface Placing {
  readonly card: InsertCard
  /** Of the pick that is changed; null for a new one. */
  readonly index: number | null
  /**
   * The rectangle of the whole card, not of the button that was pressed.
   */
  readonly anchor: Rect
}

export function InsertsStep({ phone, width, onAdvanced }: StepRoom & { readonly onAdvanced: () => void }) {
  // Undefined without a base, and then the link is left out. Zero shows the plain text, a higher
  // number the text with the count.
  const advanced = useWizard(({ base }) => base?.advanced)
  const [placing, setPlacing] = useState<Placing | null>(null)
  // Three columns on a phone or below 440, five from 760 on, four between.
  const columns = phone || width < 440 ? 3 : width >= 760 ? 5 : 4
  // The cap of 56 or 70 holds in most rooms; only narrow ones go below it. At a width of 290 a
  // column is (290 - 20) / 3 = 90, which leaves 66 for the picture.
  const thumb = Math.min(phone ? 56 : 70, columnWidth(width, columns, 10) - 24)
  return (
    <>
      <div className="wz-grid wz-inserts" style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
        {INSERT_CARD_IDS.map((card) => (
          <Card key={card} card={card} thumb={thumb} onPlace={setPlacing} />
        ))}
      </div>
      <PagesWithoutEnd />
      <div className="wz-heading-row">
        <h2 className="wz-heading">{wizardText('weekRow')}</h2>
        {advanced !== undefined && (
          <button type="button" className="qm-ui wz-link" onClick={onAdvanced}>
            {advanced ? wizardText('advancedN', { n: advanced }) : wizardText('advanced')}
            <KitIcon name="chevronRight" size={11} />
          </button>
        )}
      </div>
      <PageOrderRow pages={usePageOrder(7)} width={phone ? 40 : 48} />
      {placing && <PlacePopover {...placing} onClose={() => setPlacing(null)} />}
    </>
  )
}

function Card({ card, thumb, onPlace }: { card: InsertCard; thumb: number; onPlace: (placing: Placing) => void }) {
  const inserts = useWizard(({ plan }) => plan.inserts)
  const weekStart = useFirstWeekday()
  // The index has to be the one in the whole list, since the popover changes or removes by it. If
  // the first and third insert are of this card, the picks carry 0 and 2; filtering first would
  // number them 0 and 1.
  const picks = inserts.flatMap((pick, index) =>
    pick.card === card ? { index, text: insertChipText(pick, weekStart) } : [],
  )
  // Never empty: a card without picks gets one chip with a null index, which stands for adding.
  // The large button relies on this, as it takes its label and its index from the first chip.
  const chips = picks.length ? picks : [{ index: null, text: wizardText('add') }]
  const { store, pages } = previewOf(`card|${card}`, (clock) => cardPreview(card, clock))
  // The parent is the card because both kinds of button are its direct children. Another element
  // around a button would move the popover's anchor to that element.
  const place = (index: number | null, button: Element) =>
    onPlace({ card, index, anchor: button.parentElement!.getBoundingClientRect() })
  const name = insertCardName(card)
  return (
    <div className={`wz-card ${picks.length ? 'on' : ''}`} data-card={card}>
      <PageThumb store={store} {...pages[0]!} width={thumb} />
      <button
        type="button"
        className="qm-ui wz-over"
        aria-label={`${name} — ${chips[0]!.text}`}
        onClick={(event) => place(chips[0]!.index, event.currentTarget)}
      >
        <b>{name}</b>
      </button>
      {chips.map(({ index, text }, at) => (
        <button key={at} type="button" className="qm-ui wz-chip" onClick={(event) => place(index, event.currentTarget)}>
          {index === null && <KitIcon name="plus" size={10} />}
          <span>{text}</span>
          {index !== null && <KitIcon name="chevronDown" size={10} />}
        </button>
      ))}
    </div>
  )
}

/**
 * Edits stay in its own state until the button at the foot applies them; closing it in another way
 * drops them. It stays open if tryPlan does not accept the plan.
 */
function PlacePopover({ card, index, anchor, onClose }: Placing & { readonly onClose: () => void }) {
  const session = useSession()
  const plan = useWizard((state) => state.plan)
  // Also the order in which chosen days are kept, because a press filters this list anew. In a
  // week that starts with day 1, pressing 3 on [1, 3] leaves [1], and pressing 5 gives [1, 3, 5].
  // With no day left the apply button is disabled.
  const weekdays = isoWeekdayOrder(useFirstWeekday())
  const { usual, places } = INSERT_CARDS[card]
  const hasEnd = useHasEnd()
  // Whether pages at this place would be in the book. Places that fail this are still offered,
  // with a note that explains it.
  const comes = (name: InsertPlaceName) => hasEnd || !comesWithEnd(INSERT_PLACES[name])
  // Later spreads win: first general values, so that wd and n are there for any place, then what
  // is usual for the card. If the usual place needs an end that is lacking, the first of the
  // card's places is taken instead. A pick that is being changed overrides all of this; for a new
  // one the lookup at -1 finds undefined, which spreads to nothing.
  const [pick, setPick] = useState({
    card,
    wd: [1],
    n: PAGES_AT_THE_END,
    ...usual,
    ...(!comes(usual.place) && { place: places[0]! }),
    ...plan.inserts[index ?? -1],
  })
  const { place, wd, n } = pick
  const title = wizardText('placeAsk', { name: insertCardName(card) })
  // One button for each way, in steps of five held between 1 and MAX_BOOK_PAGES. From 3, minus
  // gives -2 and is raised to 1; plus from there gives 6, so the numbers need not be multiples of
  // five.
  const stepper = (way: 1 | -1) => (
    <button
      type="button"
      className="qm-ui wz-round"
      aria-label={wizardText(way > 0 ? 'morePages' : 'fewerPages')}
      onClick={() => setPick({ ...pick, n: clamp(n + way * PAGES_STEP, 1, MAX_BOOK_PAGES) })}
    >
      <KitIcon name={way > 0 ? 'plus' : 'minus'} size={12} />
    </button>
  )
  // Drops by position, so an equal pick elsewhere in the list stays. Its button is drawn only for
  // an existing pick; a null index would match nothing.
  function remove() {
    session.setPlan({ ...plan, inserts: plan.inserts.filter((_, at) => at !== index) })
    onClose()
  }
  return (
    <PopoverOrSheet anchor={anchor} width={340} label={title} onClose={onClose}>
      <div className="wz-pop">
        <h2>{title}</h2>
        <Radios
          className="wz-places"
          label={title}
          options={places}
          value={place}
          draw={(id) => insertPlaceText({ card, place: id })}
          onPick={(id) => setPick({ ...pick, place: id })}
        />
        {/* It has its room from the start: whoever chooses a place is about to press the button below. */}
        {places.some((id) => id === 'wdAfter' || id === 'bookEnd') && (
          <div className="wz-place-more">
            {place === 'wdAfter' &&
              weekdays.map((weekday) => (
                <button
                  key={weekday}
                  type="button"
                  className="qm-ui wz-round"
                  aria-pressed={wd.includes(weekday)}
                  onClick={() =>
                    setPick({ ...pick, wd: weekdays.filter((day) => wd.includes(day) !== (day === weekday)) })
                  }
                >
                  {weekdayShort(weekday)}
                </button>
              ))}
            {place === 'bookEnd' && (
              <>
                {stepper(-1)}
                <output>{wizardText('chip.bookEnd', { n })}</output>
                {stepper(1)}
              </>
            )}
          </div>
        )}
        {!places.every(comes) && <p className="wz-note">{wizardText('comesWithEnd')}</p>}
        <div className="wz-pop-foot">
          {index !== null && (
            <button type="button" className="qm-ui wz-button danger" onClick={remove}>
              {wizardText('remove')}
            </button>
          )}
          <button
            type="button"
            className="qm-ui wz-button primary"
            disabled={place === 'wdAfter' && !wd.length}
            onClick={() => session.tryPlan(withInsertPick(plan, pick, index)) && onClose()}
          >
            {wizardText('placeApply')}
          </button>
        </div>
      </div>
    </PopoverOrSheet>
  )
}
