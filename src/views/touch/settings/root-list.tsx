// The first page of the touch settings: the open planner, the few options of the device, and the rows that lead to panes.
import { useWrittenDayCount } from '../../../ui/state/written-days.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { translate } from '../../../core/texts/translate.ts'
import { useActivePlanner } from '../../../devices/touch/toolbar-actions.ts'
import { BookMiniature } from '../../../paper/cover/book-miniature.tsx'
import { PlannerMiniature } from '../../../paper/cover/planner-miniature.tsx'
import { Icon, SettingsTile } from '../../../ui/icons/icon.tsx'
import { Row, RowText, RowValue, Section } from '../../../ui/lists/grouped.tsx'
import { settingsPaneOf } from '../../settings/pane-choice.ts'
import {
  AskBeforeSection,
  BridgeHolidaysSection,
  WeekStartSection,
} from '../../settings/panes/books/device-options.tsx'
import { LanguageChoices } from '../../settings/panes/language.tsx'
import { TOUCH_EXTRA_ICONS } from '../../settings/touch-panes.ts'
import { type HelpAction, helpActions, touchPaneIcon, touchPaneTitle, touchSettingsGroups } from './panes.ts'
import { useRowSummaries } from './summaries.ts'
import { guideTourShowing, useTourPresence } from '../../../store/tours/presence.ts'

/**
 * `open` takes the id of a pane. The row of the planner opens 'books', and the rows below open
 * their own id or run an action of their own. The summaries are read once here and handed down as
 * plain text, so that no row has to know where its value comes from.
 */
export function SettingsRootList({ open }: { open: (id: string) => void }) {
  const summaries = useRowSummaries()
  // Goes into the making of the groups, so the rows and footers are worked out anew when a tour
  // starts or ends.
  const touring = useTourPresence(({ guidePhase }) => guidePhase === 'running')
  return (
    <nav className="ts-list" aria-label={translate('설정 항목')}>
      <Section>
        <PlannerRow onClick={() => open('books')} />
      </Section>
      <LanguageChoices />
      <WeekStartSection />
      <BridgeHolidaysSection />
      <AskBeforeSection />
      {touchSettingsGroups(touring).map(({ title, footer, rows }) => (
        <Section key={title} title={title} footer={footer}>
          {rows.map((id) => {
            // An id with an entry among the help actions runs that action and never reaches
            // `open`. The lookup has to come first, or such an id would be asked for as a pane.
            const action = helpActions[id]
            if (action) return <HelpRow key={id} {...action} />
            // Not every id has a summary. The empty text stands for none, and PaneRow then leaves
            // the value out.
            return <PaneRow key={id} id={id} value={summaries[id] ?? ''} onClick={() => open(id)} />
          })}
        </Section>
      ))}
    </nav>
  )
}

function PlannerRow({ onClick }: { onClick: () => void }) {
  const book = useActivePlanner()
  // Stands before the early return because hooks must run in the same order at every drawing, so
  // it is also called while no planner is open.
  const recorded = useWrittenDayCount(book)
  if (!book)
    return (
      <Row chevron label={translate('플래너')} onClick={onClick}>
        <span className="ts-cover none">
          <BookMiniature cover={0} width={46} />
        </span>
        <RowText title={translate('펼친 플래너가 없어요')} />
      </Row>
    )
  // A count of null leaves the number out, while 0 is still written as a number, since the test
  // below is for null and not for falsy.
  return (
    <Row chevron label={translate('펼친 플래너 {name}, 플래너 관리', { name: book.name })} onClick={onClick}>
      <span className="ts-cover">
        <PlannerMiniature book={book} width={46} ribbon />
      </span>
      <span className="qm-row-text ts-planner">
        <strong>{book.name}</strong>
        <small>{plannerPeriodLabel(book)}</small>
        <small>
          {recorded === null
            ? translate('펼친 플래너')
            : translate('펼친 플래너 · 기록한 날 {recorded}일', { recorded })}
        </small>
      </span>
    </Row>
  )
}

function PaneRow({ id, value, onClick }: { id: string; value: string; onClick: () => void }) {
  // An icon among the extra ones wins, and only an id without one there asks touchPaneIcon.
  const { icon, tint } = TOUCH_EXTRA_ICONS[id] ?? touchPaneIcon(id)
  // The capital letter matters: JSX takes `Dot` for a component only when it is written so. It is
  // undefined where the pane is not found or brings no dot.
  const Dot = settingsPaneOf(id)?.Dot
  // Asked for every row, though it counts for 'tutorials' alone, because a hook may not hang on
  // the id.
  const touring = useTourPresence(guideTourShowing)
  return (
    <Row chevron disabled={touring && id === 'tutorials'} onClick={onClick}>
      <SettingsTile icon={icon} tint={tint} />
      <RowText title={<span data-settings-row={id}>{touchPaneTitle(id)}</span>} />
      {value && <RowValue>{value}</RowValue>}
      {Dot && <Dot />}
    </Row>
  )
}

/**
 * `title` and `leaves` are functions, called at each drawing. Where `leaves` exists it gives the
 * label and adds the arrow, while the visible text stays the title. In `disabled` the hook must
 * remain on the left of `&&`, or it would be skipped for rows that replay nothing.
 */
const HelpRow = ({ title, leaves, icon, tint, replays, run }: HelpAction) => (
  <Row label={(leaves ?? title)()} disabled={useTourPresence(guideTourShowing) && replays === true} onClick={run}>
    <SettingsTile icon={icon} tint={tint} />
    <RowText title={title()} />
    {leaves && (
      <span className="qm-row-chevron">
        <Icon name="arrowUpRight" font={12} weight="semibold" />
      </span>
    )}
  </Row>
)
