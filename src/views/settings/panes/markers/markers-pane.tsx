// The pane about timetable markers, which all planners share, and two choices of the open planner about its totals.
import { useState } from 'react'
import { paletteColour } from '../../../../core/page/colours.ts'
import { currentLanguage } from '../../../../core/texts/translate.ts'
import { headlineText, sleepNightText } from '../../../../core/timetable/day-options.ts'
import {
  liveMarkers,
  MAX_MARKER_NAME,
  MAX_MARKERS,
  type MarkerCatalog,
  markerDisplayName,
  newCustomMarkerKey,
  sanitizeMarkerName,
} from '../../../../core/timetable/marker-catalog.ts'
import type { MarkerIcon } from '../../../../core/timetable/marker-pictures.ts'
import { MARKER_PRESETS, markerPaneText } from '../../../../core/timetable/marker-pane-texts.ts'
import { useMarkerCatalog } from '../../../../store/shared/markers.ts'
import { useMirror } from '../../../../store/shared/mirror.ts'
import { KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { sendCommand } from '../../../../ui/commands.ts'
import { FormField } from '../../../../ui/controls/fields.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { keptForm, useStandingForm } from '../../../../ui/state/form.ts'
import { OptionsRow, SettingsRowLine, SettingsSection, SwitchRow } from '../../../../ui/lists/setting-rows.tsx'
import { changeMarkers, SharedChangeRefusal } from '../shared-change.tsx'
import { MarkerIconPicker, MarkerListBadge, MarkerPicture } from './marker-icons.tsx'
import { MarkerRow } from './marker-row.tsx'
import './markers.css'

/**
 * Lists the live markers, offers a form for new ones while there is room, and shows two choices
 * about totals when a planner is open. The catalog comes from a shared store, and the rows and the
 * form send their changes through changeMarkers instead of editing it. The totals take another
 * way: they are read from the mirror and changed by commands. The whole catalog goes to the form,
 * because new keys must avoid entries that the live list may leave out.
 */
export function MarkersPane() {
  const catalog = useMarkerCatalog()
  const live = liveMarkers(catalog)
  const { accent } = paletteColour(useMirror((mirror) => mirror.defaultTheme))
  const hasPlanner = useMirror((mirror) => mirror.activeId !== null)
  return (
    <>
      <SettingsSection title={markerPaneText('listTitle')} trailing={`${live.length} / ${MAX_MARKERS}`}>
        {live.map((entry) => (
          <MarkerRow key={entry.key} entry={entry} live={live} accent={accent} />
        ))}
      </SettingsSection>
      <SharedChangeRefusal />
      <SettingsSection title={markerPaneText('newTitle')} footer={markerPaneText('footnote')}>
        {live.length < MAX_MARKERS ? (
          <NewMarker catalog={catalog} accent={accent} />
        ) : (
          <KitRow>
            <KitRowText title={markerPaneText('full')} />
          </KitRow>
        )}
      </SettingsSection>
      {hasPlanner && <PlannerTotals />}
    </>
  )
}

/**
 * Adds a marker from a preset or from a typed name and a picked icon. Presets are added at once
 * and leave the typed form as it is.
 */
function NewMarker({ catalog, accent }: { catalog: MarkerCatalog; accent: string }) {
  // These first values are made in state initialisers, so that a new render neither begins the
  // form again nor overwrites what has been typed.
  const [kept] = useState(() => keptForm('marker'))
  const [begun] = useState(() => kept.begin<{ name: string; icon: MarkerIcon }>({ name: '', icon: 'cup' }, 'name'))
  const [name, setName] = useState(begun.name)
  const [icon, setIcon] = useState(begun.icon)
  // Counts the typed markers added. It is the name field's key, and since it starts at 0 the field
  // does not take the focus when the pane opens.
  const [added, setAdded] = useState(0)
  const language = currentLanguage()
  const names = liveMarkers(catalog).map((entry) => markerDisplayName(entry, language))
  // Presets are matched by the name shown in the current language. Renaming a marker that came
  // from a preset therefore brings its button back.
  const presets = MARKER_PRESETS.filter((preset) => !names.includes(preset.name[language]))
  // Sends the new marker and answers a function that takes this same marker out again by its key.
  const add = (marker: { name: string; icon: MarkerIcon }) => {
    // Takes the keys of the whole catalog, not just of the live markers, so that a new key cannot
    // clash with one of the others.
    const used = catalog.map((entry) => entry.key)
    const key = newCustomMarkerKey(used, Math.random)
    void changeMarkers({ op: 'add', key, ...marker })
    return () => void changeMarkers({ op: 'remove', key })
  }
  // A name counts only if something is left of it after cleaning. This one test governs the
  // button, the Enter key and whether the form is touched.
  const named = sanitizeMarkerName(name) !== null
  const addTyped = () => {
    // Enter gets here even while the button is disabled, so the test is needed again.
    if (!named) return
    add({ name, icon })
    kept.forget()
    // Only the name is emptied; the icon stays picked for the next marker.
    setName('')
    setAdded(added + 1)
  }
  // Picking an icon alone does not make the form touched, since that depends on the name. The take
  // callback adds and clears as the button does, then answers true. The keep callback only adds,
  // leaves the fields alone and hands back the function that undoes the addition.
  useStandingForm({
    kept,
    entered: () => ({ name, icon }),
    isTouched: () => named,
    take: () => (addTyped(), true),
    keep: () => add({ name, icon }),
  })
  return (
    <>
      {presets.length > 0 && (
        <SettingsRowLine wrap>
          <KitRowText title={markerPaneText('quickAdd')} />
          <div className="sr-options">
            {presets.map((preset) => (
              <SmallButton key={preset.icon} onClick={() => add({ name: preset.name[language], icon: preset.icon })}>
                <MarkerPicture icon={preset.icon} size={14} colour={accent} />
                {`+ ${preset.name[language]}`}
              </SmallButton>
            ))}
          </div>
        </SettingsRowLine>
      )}
      <SettingsRowLine>
        <MarkerListBadge icon={icon} colour={accent} />
        {/* Made anew after each marker, so that it has the focus for the next. */}
        <FormField
          key={added}
          value={name}
          maxLength={MAX_MARKER_NAME}
          label={markerPaneText('name')}
          placeholder={markerPaneText('name')}
          autoFocus={added > 0}
          style={{ textAlign: 'start' }}
          onChange={setName}
          onEnter={addTyped}
        />
        <SmallButton tone="primary" disabled={!named} onClick={addTyped}>
          {markerPaneText('add')}
        </SmallButton>
      </SettingsRowLine>
      <MarkerIconPicker value={icon} accent={accent} onPick={setIcon} />
    </>
  )
}

/**
 * Each id is both the value sent with the command and the key of its label.
 */
const headlines = ['time', 'tasks'] as const

/**
 * Holds no state: both controls show the mirror, so a choice appears once the command has changed
 * it there.
 */
function PlannerTotals() {
  const sleepNight = useMirror((mirror) => mirror.sleepNight)
  const headline = useMirror((mirror) => mirror.statsHeadline)
  return (
    <>
      <SettingsSection footer={sleepNightText('help')}>
        <SwitchRow
          title={sleepNightText('choice')}
          on={sleepNight}
          onChange={(on) => sendCommand('prefs.sleepNight.set', { on })}
        />
      </SettingsSection>
      <SettingsSection footer={headlineText('note')}>
        <OptionsRow
          title={headlineText('title')}
          options={headlines}
          nameOf={(id) => headlineText(id)}
          value={headline}
          onChange={(value) => sendCommand('prefs.statsHeadline.set', { value })}
        />
      </SettingsSection>
    </>
  )
}
