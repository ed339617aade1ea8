// The lists that the menu of a page's date leads on to: page types, inserts to add, and date styles.

import { Fragment, type ReactNode } from 'react'
import { bookDateLang, DATE_STYLE_NAMES, dateStyleOf } from '../../core/calendar/date-style.ts'
import { DATE_STYLES, dateStyleParts } from '../../core/calendar/date-texts.ts'
import type { SwapChoice } from '../../core/edits/date-menu.ts'
import { insertHint, insertName } from '../../core/inserts/catalog-texts.ts'
import { pageKindName } from '../../core/page-plan/kind-names.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { addInsertFromMenu, addInsertGroups, chooseDateStyle, type Group } from './date-actions.ts'

/**
 * Draws the lists that take the place of the date menu's rows. Page types and date styles are
 * radio groups built from Choice, while the inserts to add are plain buttons; page types and
 * inserts get their headings from Groups. Each button carries data-step, by which PageDateMenu
 * finds the steps for its arrow keys and first focus. SwapScreen only reports the choice, because
 * the menu may have to ask first, whereas the other two lists act themselves.
 */
export function SwapScreen(props: { groups: readonly Group<SwapChoice>[]; onChoose: (choice: string) => void }) {
  return (
    <div role="radiogroup" aria-label={datePageText('swap')}>
      <Groups groups={props.groups}>
        {({ choice, current, written, unknownKind }) => (
          <Choice key={choice} checked={current} disabled={unknownKind} onChoose={() => props.onChoose(choice)}>
            <span className="pt-name">{pageKindName(unknownKind ? 'unknown' : choice)}</span>
            {written && <small className="pt-written">{datePageText('written')}</small>}
            {current && <small>{datePageText('current')}</small>}
          </Choice>
        )}
      </Groups>
    </div>
  )
}

/**
 * The hint is cut after each " · ", and the separator stays with the part before it: "a · b" gives
 * "a · " and "b", each in a span. The parts serve as keys, so they must differ within a hint.
 */
export function AddScreen({ day, onClose }: { day: DayKey; onClose: () => void }) {
  return (
    <Groups groups={addInsertGroups()}>
      {(item) => (
        <button
          key={item.id}
          type="button"
          className={item.star ? 'qm-ui pt-row starred' : 'qm-ui pt-row'}
          data-step=""
          onClick={() => {
            // The menu closes before the insert is added, the same order in which pick in
            // PageDateMenu closes and then acts.
            onClose()
            addInsertFromMenu(day, item)
          }}
        >
          <span className="pt-name">{insertName(item.id)}</span>
          <small>
            {insertHint(item.id)
              .split(/(?<= · )/)
              .map((part) => (
                <span key={part}>{part}</span>
              ))}
          </small>
        </button>
      )}
    </Groups>
  )
}

export function DateStyleScreen({ day, title }: { day: DayKey; title: string }) {
  // Subscribed to the store, so the check mark follows the planner's style while the list stays
  // open; choosing does not close it.
  const present = usePlannerStore(({ data }) => dateStyleOf(data))
  return (
    <div role="radiogroup" aria-label={title}>
      {DATE_STYLES.map((style) => (
        <Choice key={style} checked={style === present} onChoose={() => chooseDateStyle(style)}>
          <span className="pt-name cut">
            <StyledDate day={day} style={style} />
          </span>
          <small>{DATE_STYLE_NAMES[style][currentLanguage()]}</small>
        </Choice>
      ))}
    </div>
  )
}

/** In the planner's own style unless one is named. */
export function StyledDate({ day, style }: { day: DayKey; style?: string }) {
  const present = usePlannerStore(({ data }) => dateStyleOf(data))
  // The fallback stands outside the selector, as the current language is not part of the planner's
  // data.
  const language = usePlannerStore(({ data }) => bookDateLang(data)) ?? currentLanguage()
  const { pre, wd, post } = dateStyleParts(day, style ?? present, language)
  return (
    <>
      {pre}
      <em>{wd}</em>
      {post}
    </>
  )
}

/**
 * The heading is the fragment's key, so headings must differ between groups. The keys of the items
 * have to come from the render function that is passed in.
 */
function Groups<Item>({ groups, children }: { groups: readonly Group<Item>[]; children: (item: Item) => ReactNode }) {
  return groups.map(({ heading, items }) => (
    <Fragment key={heading}>
      {heading && <div className="pt-level">{heading}</div>}
      {items.map(children)}
    </Fragment>
  ))
}

/**
 * A disabled choice cannot be clicked and also drops out of the arrow keys' round, because the
 * menu collects enabled steps only. The span for the check mark is there even when it is empty, so
 * rows have the same parts whether chosen or not.
 */
function Choice(props: { checked: boolean; disabled?: true | undefined; onChoose: () => void; children: ReactNode }) {
  const { checked, disabled, onChoose, children } = props
  return (
    <button
      type="button"
      role="radio"
      className="qm-ui pt-row"
      data-step=""
      aria-checked={checked}
      disabled={disabled}
      onClick={onChoose}
    >
      <span className="pt-check">{checked && <KitIcon name="checkmark" size={13} />}</span>
      {children}
    </button>
  )
}
