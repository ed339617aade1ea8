// The open planner's recent page work, with the one step that can be undone and the one that can be redone.

import { useState } from 'react'
import { journalRows } from '../../core/journal/journal.ts'
import { redateText as text } from '../../core/page-work/redate-texts.ts'
import { recentRowText } from '../../core/page-work/sentences.ts'
import { useJournal } from '../../store/journal/keeper.ts'
import { useToday } from '../../ui/state/today.ts'
import { runRecentEntry } from './page-work.ts'

/**
 * With five rows, three are shown and the button below names all five; with exactly three there is
 * no such button.
 */
const FIRST_ROWS = 3

/**
 * Takes its rows from `journalRows`, which also settles which of them get a button; a row without
 * an `action` is text only.
 */
export function RecentPageWork({ onClose }: { readonly onClose: () => void }) {
  const journal = useJournal()
  const today = useToday()
  const [expanded, setExpanded] = useState(false)
  const rows = journal ? journalRows(journal) : []
  // Stands after the hooks, which have to run on each render, also while there is no journal.
  if (!rows.length) return null
  return (
    <section className="pt-recent" aria-label={text('recentTitle')}>
      <h3>{text('recentTitle')}</h3>
      {rows.slice(0, expanded ? rows.length : FIRST_ROWS).map(({ entry, action, older }) => {
        // Also put into the button's label, so that a screen reader can tell which row an undo
        // belongs to.
        const said = recentRowText(entry, today)
        return (
          <div key={entry.id} className={older ? 'older' : entry.state} title={older ? text('olderFirst') : undefined}>
            <span>
              {said}
              {older && <span className="qm-hidden-text">, {text('olderFirst')}</span>}
            </span>
            {action && (
              <button
                type="button"
                className="qm-ui"
                data-step=""
                aria-label={`${said}, ${text(action)}`}
                onClick={() => {
                  // The panel goes first, because the step may open a page or ask a question of
                  // its own.
                  onClose()
                  // Passes the id and the expected way. The row is looked up again there, and
                  // nothing runs if its action is a different one by then.
                  runRecentEntry(entry.id, action)
                }}
              >
                {text(action)}
              </button>
            )}
          </div>
        )
      })}
      {!expanded && rows.length > FIRST_ROWS && (
        <button type="button" className="qm-ui pt-link" data-step="" onClick={() => setExpanded(true)}>
          {text('seeAll', { n: rows.length })}
        </button>
      )}
    </section>
  )
}
