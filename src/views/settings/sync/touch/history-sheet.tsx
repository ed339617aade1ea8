// The earlier versions, in a sheet over the settings.
import { touchPaneText as text } from '../../../../core/sync/pane/touch-texts.ts'
import { GlassButton } from '../../../../ui/controls/buttons.tsx'
import { DateChip, showPickerOnClick } from '../../../../ui/controls/dates.tsx'
import { Segmented } from '../../../../ui/controls/switches.tsx'
import { Icon } from '../../../../ui/icons/icon.tsx'
import { Row, RowText, Section, SectionHead } from '../../../../ui/lists/grouped.tsx'
import { LAYERS } from '../../../../ui/look/layers.ts'
import { NavBar, Sheet } from '../../../../ui/overlays/sheet.tsx'
import { SyncStack } from '../blocks.tsx'
import { type HistoryProps, useHistoryChoice, Versions } from '../history.tsx'

/**
 * Lets a person pick a planner, a day or a week, and a date, and lists the versions kept for that
 * choice. The choice lives in useHistoryChoice: each control hands `choose` only the part it
 * changes, and the page and label that come back feed the list below. The layer lies ten above the
 * settings, and the pane's flow sheet uses it too.
 */
export const SYNC_SHEET_LAYER = LAYERS.settings + 10

/**
 * `initial` is where the choice starts. The pane gives the sheet a key from the history's id, so
 * another opening begins with fresh state.
 */
export function VersionHistorySheet({ initial, onClose }: HistoryProps) {
  const { bookId, kind, date, planners, choose, page, label } = useHistoryChoice(initial)
  // The ids double as the value given to `choose` and as the end of the `history.date.…` text key.
  // `as const` keeps them literal, which the typed keys rely on.
  const kinds = [
    { id: 'day', title: text('history.day') },
    { id: 'week', title: text('history.week'), help: text('history.weekHelp') },
  ] as const
  const close = (
    <GlassButton strong onClick={onClose}>
      {text('close')}
    </GlassButton>
  )
  // The visible planner name is hidden from screen readers because the select carries the label
  // and value; otherwise it would be read twice. A bookId that matches no planner shows a dash,
  // and an empty one leaves the list of versions out.
  return (
    <Sheet label={text('history.title')} sheetHeight="tall" stacked zIndex={SYNC_SHEET_LAYER} onClose={onClose}>
      <NavBar title={text('history.title')} trailing={close} />
      <SyncStack>
        <Section footer={text('history.how')}>
          <Row>
            <RowText title={text('history.planner')} />
            <span className="sy-titled sy-chosen" aria-hidden>
              <span>{planners.find(({ id }) => id === bookId)?.name ?? '—'}</span>
              <Icon name="chevronUpDown" font={13} />
            </span>
            <select
              aria-label={text('history.planner')}
              value={bookId}
              onClick={showPickerOnClick}
              onChange={(event) => choose({ bookId: event.target.value })}
            >
              {planners.map(({ id, name }) => (
                <option key={id} value={id}>
                  {name}
                </option>
              ))}
            </select>
          </Row>
          <Row>
            <Segmented
              label={text('history.of')}
              options={kinds}
              value={kind}
              onChange={(id) => choose({ kind: id })}
            />
          </Row>
          <Row>
            <RowText title={text(`history.date.${kind}`)} />
            <DateChip value={date} ariaLabel={text(`history.date.${kind}`)} onChange={(day) => choose({ date: day })} />
          </Row>
        </Section>
        <section>
          <SectionHead title={label} />
          <SyncStack>{bookId && <Versions page={page} label={label} />}</SyncStack>
        </section>
      </SyncStack>
    </Sheet>
  )
}
