// This week's pages in their order, and the way to arranging them.
import type { CSSProperties } from 'react'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { insertRow } from '../../../core/inserts/table.ts'
import { composeEntryText } from '../../../core/page-plan/entry-texts.ts'
import { compositionText, kindLabel } from '../../../core/page-plan/rule-texts.ts'
import { weekdayShort } from '../../../core/page-plan/wizard-texts.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import type { PreviewPage } from '../../../store/summaries/composition-view.ts'
import { KitFooter, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { SettingsSection } from '../../../ui/lists/setting-rows.tsx'
import { openComposerEdit } from '../../../ui/state/composer.ts'
import './composition.css'

/**
 * The pane shows the order and changes nothing itself; the button hands over to the composer.
 */
export function CompositionPane() {
  // Undefined and empty are told apart: without a composition just the footer text appears, while
  // an empty preview still gets the heading and the button, without the list.
  const pages = useMirror(({ composition }) => composition?.preview)
  if (!pages) return <KitFooter>{compositionText('noPlanner')}</KitFooter>
  return (
    <SettingsSection>
      <KitRow>
        <KitRowText title={compositionText('weekOrder')} detail={compositionText('fromTodayNote')} />
      </KitRow>
      {pages.length > 0 && (
        <KitRow>
          <ol className="cp-week">
            {pages.map((page, at) => (
              <PageChip key={at} {...page} />
            ))}
          </ol>
        </KitRow>
      )}
      <KitRow>
        <span className="cp-end">
          <SmallButton tone="primary" onClick={() => openComposerEdit()}>
            {composeEntryText('menu')}
          </SmallButton>
        </span>
      </KitRow>
    </SettingsSection>
  )
}

/**
 * The list uses the position as key, since a week can hold several pages of one kind. The chip
 * keeps no state, so reordering can't mix anything up.
 */
function PageChip({ kind, day, hidden, face, look }: PreviewPage) {
  // Pages other than daily ones show their kind in its own colour, or in grey where the table has
  // no row for it. They return early because the weekday below is worked out for daily pages
  // alone.
  if (kind !== 'daily')
    return (
      <li className="insert" style={{ '--cp-kind': insertRow(kind)?.colour ?? '#9A96A0' } as CSSProperties}>
        {kindLabel(kind, look)}
      </li>
    )
  // The day key becomes a weekday number and then its short name. A hidden day stays in the list
  // struck through, so the order remains complete.
  const weekday = weekdayShort(isoWeekdayOfKey(day))
  return (
    <li>
      {hidden ? <s>{weekday}</s> : <b>{weekday}</b>}
      {face && kindLabel(face)}
    </li>
  )
}
