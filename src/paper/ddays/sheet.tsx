// Which D-days a day carries: those on it, the saved ones to pick from, and a new one.
import { type ReactNode, useState } from 'react'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { ddayName, MAX_DDAYS } from '../../core/ddays/ddays.ts'
import { ddayText, longDateText } from '../../core/ddays/texts.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { taskSettingText } from '../../core/tasks/settings-texts.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { GlassButton, KitButton } from '../../ui/controls/buttons.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { NavBar } from '../../ui/overlays/sheet.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { useToday } from '../../ui/state/today.ts'
import { inAccent } from '../repeats/look.ts'
import { AttachedDDayRow } from './attached-row.tsx'
import { DDayCreateForm } from './create-form.tsx'
import type { DDayDraft } from './draft.ts'
import { SavedDDayChoices } from './saved-choices.tsx'
import './ddays.css'

/**
 * The sheet does not read the draft itself; it only passes it on to the form for a new D-day.
 */
interface DDaySheetProps {
  readonly day: DayKey
  readonly draft: DDayDraft
  readonly onClose: () => void
}

/**
 * The three sections all work on the same day: rows for what is attached, choices from the saved
 * ones, and the form for a new one. They pass nothing to each other. What the sheet shows of the
 * attached D-days comes from the planner store, so an edit in one section reaches the others
 * through it.
 */
export function DDaySheet({ day, draft, onClose }: DDaySheetProps) {
  // The rows, the count in the section title and the limit below all derive from this one list, so
  // they cannot disagree.
  const attached = usePlannerStore((planner) => planner.day(day).ddays)
  // The theme of the day comes first, and the default from the settings stands in when the day has
  // none. The accent colours the whole sheet through inAccent.
  const { accent } = usePlannerStore((planner) =>
    paletteColour(planner.day(day).theme ?? planner.data.prefs.defaultTheme),
  )
  const today = useToday()
  /** The D-day whose repeating is edited: one at most. */
  const [edited, edit] = useState<string | null>(null)
  // At or above the limit, so a day that already holds more than MAX_DDAYS counts as full too. It
  // locks the saved choices, is passed to the form, and swaps the note at the foot.
  const full = attached.length >= MAX_DDAYS
  const most = { n: MAX_DDAYS }
  // Because the edited row is held as one id, opening the repeat editor of a second row closes the
  // first. An id whose row has gone matches nothing, so no editor is left standing. The touch form
  // has its own bar with a done button in place of the header, and so does not show the limit at
  // the top.
  return (
    <div {...inAccent(accent, 'dd-sheet')}>
      {isTouchForm() ? (
        <NavBar
          title="D-DAY"
          trailing={
            <GlassButton strong onClick={onClose}>
              {ddayText('done')}
            </GlassButton>
          }
        />
      ) : (
        <header>
          <h2>{ddayText('title')}</h2>
          <small>{ddayText('most', most)}</small>
          <KitButton small kind="icon" icon="close" title={ddayText('closeHelp')} onClick={onClose} />
        </header>
      )}
      <p className="dd-day">
        {day === today && `${ddayText('today')} · `}
        {longDateText(day)}
      </p>
      <Section title={ddayText('attached')} trailing={`${attached.length} / ${MAX_DDAYS}`}>
        {attached.length === 0 && <NothingAttached day={day} />}
        {attached.map((dday) => (
          <AttachedDDayRow
            key={dday.id}
            dday={dday}
            day={day}
            editsRepeat={edited === dday.id}
            editRepeat={(on) => edit(on ? dday.id : null)}
          />
        ))}
      </Section>
      <Section title={ddayText('pick')}>
        <SavedDDayChoices day={day} full={full} />
      </Section>
      <Section title={ddayText('create')}>
        <DDayCreateForm day={day} draft={draft} full={full} />
      </Section>
      <p className="rp-note dd-foot">{full ? ddayText('fullNote', most) : taskSettingText('ddayEditorNote')}</p>
    </div>
  )
}

/**
 * A heading with its content. "trailing" is left out when it is missing or empty; the attached
 * section uses it for its count, as in "2 / 5" for two D-days under a limit of five.
 */
function Section({ title, trailing, children }: { title: string; trailing?: string; children: ReactNode }) {
  return (
    <section>
      <h3>
        {title}
        {trailing && <span>{trailing}</span>}
      </h3>
      {children}
    </section>
  )
}

/**
 * Stands in for the rows while the day has none, and offers to take over those of the day before.
 * It goes away by itself once the copy puts something on the day.
 */
function NothingAttached({ day }: { day: DayKey }) {
  // Read only for the label and to decide whether the button is there at all: an empty day before
  // gives no button. The copy itself is asked for with the day that receives the D-days, not with
  // the one they come from.
  const before = usePlannerStore((planner) => planner.day(addDaysToKey(day, -1)).ddays)
  return (
    <>
      <p className="rp-note">{ddayText('noneAttached')}</p>
      {before.length > 0 && (
        <button
          type="button"
          className="qm-ui dd-yesterday"
          title={ddayText('likeYesterdayHelp')}
          onClick={() => plannerStore.copyPreviousDDays(day)}
        >
          {isTouchForm() ? <KitIcon name="plus" /> : <span aria-hidden>↳</span>}
          <span className="rp-cut">{ddayText('likeYesterday', { join: before.map(ddayName).join(', ') })}</span>
        </button>
      )}
    </>
  )
}
