// The earlier versions, in a dialog over the settings.
import { paneText as text } from '../../../../core/sync/pane/texts.ts'
import { FlatOptionButton, KitButton } from '../../../../ui/controls/buttons.tsx'
import { FlatDateChip } from '../../../../ui/controls/dates.tsx'
import { DeskModal } from '../../../../ui/overlays/dialogs.tsx'
import { SyncStack } from '../blocks.tsx'
import { type HistoryProps, useHistoryChoice, Versions } from '../history.tsx'

/**
 * Draws the choice and keeps none of it: planner, kind and date live in `useHistoryChoice`, which
 * also gives the page of versions and its label. Each control hands `choose` only the field it
 * changes, so picking a week, for example, sends `{ kind: 'week' }` and says nothing of the
 * planner or the date.
 */
export function VersionHistoryPanel({ initial, onClose }: HistoryProps) {
  // `initial` is what the dialog opens with. An empty `bookId` means that no planner is chosen,
  // and then the list of versions is left out while the controls stay.
  const { bookId, kind, date, planners, choose, page, label } = useHistoryChoice(initial)
  // The name of the date chip is looked up by kind, as `history.date.day` or `history.date.week`,
  // so a new kind needs a text of its own. The close button takes the focus, and both it and the
  // dialog end in `onClose`.
  return (
    <DeskModal label={text('history.title')} width={560} onClose={onClose}>
      <div className="kit-confirm sy-history">
        <SyncStack>
          <header>
            <h2>{text('history.title')}</h2>
            <p>{text('history.how')}</p>
          </header>
          <div className="sy-buttons">
            <select
              className="qm-ui kit-field"
              aria-label={text('history.planner')}
              value={bookId}
              onChange={(event) => choose({ bookId: event.target.value })}
            >
              {planners.map(({ id, name }) => (
                <option key={id} value={id}>
                  {name}
                </option>
              ))}
            </select>
            <div className="sy-buttons" role="group" aria-label={text('history.of')}>
              <FlatOptionButton
                title={text('history.day')}
                on={kind === 'day'}
                onClick={() => choose({ kind: 'day' })}
              />
              <FlatOptionButton
                title={text('history.week')}
                help={text('history.weekHelp')}
                on={kind === 'week'}
                onClick={() => choose({ kind: 'week' })}
              />
            </div>
            <FlatDateChip
              value={date}
              ariaLabel={text(`history.date.${kind}`)}
              onChange={(day) => choose({ date: day })}
            />
          </div>
          {bookId && <Versions page={page} label={label} />}
          <div className="sy-actions">
            <KitButton kind="primary" autoFocus onClick={onClose}>
              {text('close')}
            </KitButton>
          </div>
        </SyncStack>
      </div>
    </DeskModal>
  )
}
