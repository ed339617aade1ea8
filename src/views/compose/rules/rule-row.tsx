// One rule with all that can be done to it.
import { isRetiredKind } from '../../../core/inserts/kinds.ts'
import { comesWithEnd } from '../../../core/inserts/places.ts'
import { compositionText, kindLabel, placeTitle } from '../../../core/page-plan/rule-texts.ts'
import { tidyWeekdayList } from '../../../core/page-plan/rules.ts'
import { weekdayShort } from '../../../core/page-plan/wizard-texts.ts'
import type { DayKey, ExtRecord } from '../../../core/records/types.ts'
import { monthDaySlash } from '../../../core/texts/dates.ts'
import type { RuleView } from '../../../store/summaries/composition-view.ts'
import { KitRow, KitSwitch } from '../../../ui/adaptive.tsx'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { MenuButton, placeItems, startItems } from './menu-button.tsx'

/**
 * Draws one rule and turns its controls into patches and calls for the list, holding no state of
 * its own. The rule decides what is offered: a retired kind can only be removed, and one that is
 * not `drawn` shows its place and start as plain text. The menus report 'changed', while the
 * switch tells which way it went, so that the list can word the step.
 */
interface RuleRowProps {
  readonly rule: RuleView
  /**
   * Written as `from` when the start is changed to today.
   */
  readonly today: DayKey
  /** Of the planner. */
  readonly hasEnd: boolean
  /** Absent at the ends of the list. */
  readonly onUp: (() => void) | undefined
  readonly onDown: (() => void) | undefined
  /**
   * Takes only the fields that change; `said` chooses the words under which the step can be
   * undone.
   */
  readonly onPatch: (patch: ExtRecord, said: 'changed' | 'turnedOn' | 'turnedOff') => void
  /**
   * Whether to ask first is up to the list.
   */
  readonly onRemove: () => void
}

/**
 * The place menu needs a drawn rule of another kind than 'wplan', and the look menu appears for
 * 'note' alone. The switch is locked when the rule is neither drawn nor `base`. A rule that is off
 * is faded like a retired one, but keeps its arrows and its switch. The remark about the end
 * appears only while the planner has none.
 */
export function RuleRow({ rule, today, hasEnd, onUp, onDown, onPatch, onRemove }: RuleRowProps) {
  const { k, look, on, from, drawn, base, written } = rule
  const kind = kindLabel(k, look)
  // The weekdays are part of the place text, so they also show on the label of the place menu.
  const place = placeTitle(rule) + weekdaysOf(rule)
  // A rule without `from` holds from the start; the menu below ticks its item by the same test.
  const start = from ? compositionText('fromDay', { day: monthDaySlash(from) }) : compositionText('fromStart')
  const change = (patch: ExtRecord) => onPatch(patch, 'changed')
  const retired = isRetiredKind(k)
  const looks = (['line', 'grid', 'blank'] as const).map((id) => ({
    label: compositionText(`look.${id}`),
    checked: id === look,
    // The ruled look is stored as null and not by name: picking 'line' writes null, picking 'grid'
    // writes 'grid'.
    onSelect: () => change({ look: id === 'line' ? null : id }),
  }))
  return (
    <KitRow>
      <div className={`wz-rule ${retired || !on ? 'faded' : ''}`}>
        {!retired && (
          <span className="wz-moves">
            <MoveButton way="up" onClick={onUp} />
            <MoveButton way="down" onClick={onDown} />
          </span>
        )}
        <div className="wz-rule-text">
          <b>{rule.name ?? kind}</b>
          <p>
            {retired ? (
              `${place} · ${compositionText('retired')}`
            ) : (
              <>
                {drawn && k !== 'wplan' ? (
                  <MenuButton label={place} items={placeItems(rule, (to) => change({ place: to }))} />
                ) : (
                  <span>{place}</span>
                )}
                {k === 'note' && <MenuButton label={compositionText(`look.${look}`)} items={looks} />}
                {drawn ? (
                  <MenuButton
                    label={start}
                    items={startItems(!from, (fromStart) => change({ from: fromStart ? null : today }))}
                  />
                ) : (
                  <span>{start}</span>
                )}
              </>
            )}
            {!retired && !hasEnd && comesWithEnd(rule) && <span>{compositionText('comesWithEnd')}</span>}
            {written > 0 && <span>{compositionText('written', { written })}</span>}
          </p>
        </div>
        <SmallButton plain onClick={onRemove}>
          {compositionText(retired ? 'removeRetired' : 'remove')}
        </SmallButton>
        {!retired && (
          <KitSwitch
            on={on}
            label={kind}
            disabled={!drawn && !base}
            onChange={(to) => onPatch({ on: to }, to ? 'turnedOn' : 'turnedOff')}
          />
        )}
      </div>
    </KitRow>
  )
}

/** At an end it is not disabled outright: the focus would be lost with the move that brought it there. */
const MoveButton = ({ way, onClick }: { way: 'up' | 'down'; onClick: (() => void) | undefined }) => (
  <button type="button" className="qm-ui" aria-label={compositionText(way)} aria-disabled={!onClick} onClick={onClick}>
    <KitIcon name={way === 'up' ? 'arrowUp' : 'arrowDown'} size={12} />
  </button>
)

/**
 * Weekdays count only for rules of each day. Null adds nothing to the place, but an empty list is
 * a choice of its own: its joined names are an empty text, so the words for no days take their
 * place.
 */
function weekdaysOf({ every, item }: RuleView): string {
  const days = every === 'day' ? tidyWeekdayList(item.wd) : null
  return days ? ` · ${days.map(weekdayShort).join(' ') || compositionText('noDays')}` : ''
}
