// One marker of the list: its picture and name, whether it counts, its place, and hiding or deleting it.
import { useState } from 'react'
import { currentLanguage } from '../../../../core/texts/translate.ts'
import {
  MAX_MARKER_NAME,
  type MarkerCatalog,
  markerDisplayName,
  type MarkerEntry,
  sanitizeMarkerName,
} from '../../../../core/timetable/marker-catalog.ts'
import { markerPaneText } from '../../../../core/timetable/marker-pane-texts.ts'
import { ConfirmDialog, KitSwitch, KitTextField } from '../../../../ui/adaptive.tsx'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { SettingsRowLine } from '../../../../ui/lists/setting-rows.tsx'
import { kitColors } from '../../../../ui/look/colours.ts'
import { changeMarkers } from '../shared-change.tsx'
import { MarkerIconPicker, MarkerListBadge } from './marker-icons.tsx'

/**
 * Draws one marker with the controls that change it. The row keeps only which extra part is open;
 * name, place, total and visibility come from the entry and the live list, and edits leave through
 * changeMarkers as operations that carry the marker's key. Moving is the exception, as it sends
 * the keys of the whole live list in their new order. Only custom markers can be deleted or open
 * the icon picker here.
 */
interface MarkerRowProps {
  readonly entry: MarkerEntry
  /**
   * Has to hold the very same object as entry, because the row finds its place by identity.
   */
  readonly live: MarkerCatalog
  readonly accent: string
}

export function MarkerRow({ entry, live, accent }: MarkerRowProps) {
  const { key, custom, hidden } = entry
  // One state for both parts, so the icon picker and the delete question can never be open
  // together.
  const [open, setOpen] = useState<'icons' | 'question' | null>(null)
  // The name field compares against this: a rename is sent only if the cleaned text differs from
  // it. What is sent is the text as typed, not the cleaned one.
  const name = markerDisplayName(entry, currentLanguage())
  const place = live.indexOf(entry)
  // Keeps at least one marker visible. With three markers of which two are hidden, the count is 1,
  // so the visible one cannot be hidden, while the hidden ones can still be shown.
  const isLastShown = !hidden && live.filter((other) => !other.hidden).length <= 1
  // Swaps this marker with a neighbour. For keys a, b, c and c moving up, place is 2 and other is
  // 1: the first with() gives a, b, b and the second a, c, b. Both work on copies. An index
  // outside the list would make with() throw, which is why the buttons are disabled at both ends.
  const swapWith = (other: number) => {
    const keys = live.map((each) => each.key)
    void changeMarkers({ op: 'reorder', keys: keys.with(place, keys[other]!).with(other, key) })
  }
  // A marker without an icon of its own is drawn by its key, which MarkerPicture also accepts.
  const badge = <MarkerListBadge icon={entry.icon ?? key} colour={hidden ? kitColors.secondary : accent} />
  return (
    <>
      <SettingsRowLine wrap>
        <div className="mk-who">
          {custom ? (
            <button
              type="button"
              className="qm-ui mk-badge-button"
              title={markerPaneText('icon')}
              aria-label={markerPaneText('icon')}
              aria-expanded={open === 'icons'}
              onClick={() => setOpen(open === 'icons' ? null : 'icons')}
            >
              {badge}
            </button>
          ) : (
            badge
          )}
          <KitTextField
            value={name}
            maxLength={MAX_MARKER_NAME}
            label={markerPaneText('name')}
            placeholder={custom ? markerPaneText('name') : name}
            onCommit={(text) => sanitizeMarkerName(text) !== name && changeMarkers({ op: 'rename', key, name: text })}
          />
          {hidden && <span className="mk-tag">{markerPaneText('hidden')}</span>}
        </div>
        <div className="mk-controls">
          <label className="mk-total" title={markerPaneText('totalHelp')}>
            {markerPaneText('total')}
            <KitSwitch
              on={entry.total}
              label={`${name} ${markerPaneText('total')}`}
              onChange={(on) => void changeMarkers({ op: 'total', key, on })}
            />
          </label>
          <KitButton
            kind="icon"
            small
            icon="chevronUp"
            title={markerPaneText('moveUp')}
            disabled={place === 0}
            onClick={() => swapWith(place - 1)}
          />
          <KitButton
            kind="icon"
            small
            icon="chevronDown"
            title={markerPaneText('moveDown')}
            disabled={place === live.length - 1}
            onClick={() => swapWith(place + 1)}
          />
          <span className="mk-hide">
            <SmallButton disabled={isLastShown} onClick={() => void changeMarkers({ op: 'hide', key, on: !hidden })}>
              {markerPaneText(hidden ? 'show' : 'hide')}
            </SmallButton>
          </span>
          <KitButton
            kind="icon"
            small
            icon="trash"
            title={markerPaneText('delete')}
            disabled={!custom}
            style={{ visibility: custom ? 'visible' : 'hidden' }}
            onClick={() => setOpen('question')}
          />
        </div>
      </SettingsRowLine>
      {open === 'icons' && (
        <MarkerIconPicker
          value={entry.icon}
          accent={accent}
          onPick={(icon, how) => {
            void changeMarkers({ op: 'icon', key, icon })
            // Arrow keys save each icon they pass but leave the picker open, so that one can go on
            // through the icons; a press ends the choice.
            if (how === 'press') setOpen(null)
          }}
        />
      )}
      {open === 'question' && (
        <ConfirmDialog
          danger
          title={markerPaneText('deleteTitle', { name })}
          message={markerPaneText('deleteMessage')}
          confirmLabel={markerPaneText('delete')}
          onCancel={() => setOpen(null)}
          onConfirm={() => {
            void changeMarkers({ op: 'remove', key })
            setOpen(null)
          }}
        />
      )}
    </>
  )
}
