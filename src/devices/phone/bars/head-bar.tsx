// The phone's row of page controls. What does not fit is tucked away step by step, and the planner's menu then offers it.
import { useEffect, useRef } from 'react'
import type { PageKind } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import type { PaperGeometry } from '../../../core/touch/camera-aims.ts'
import { phoneTopBarRect } from '../../../core/touch/phone-bars.ts'
import { PlannerMiniature } from '../../../paper/cover/planner-miniature.tsx'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { useLongPress } from '../../../paper/gestures/long-press.ts'
import { measureText } from '../../../paper/text/role-text.ts'
import { ddayPasteEntry, openDDayPaste } from '../../../paper/tools/bar-entries.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { goToday, switchKind } from '../../../store/nav/open.ts'
import { weekOf } from '../../../store/nav/position.ts'
import { TouchIconButton } from '../../../ui/controls/buttons.tsx'
import { TouchSegmented } from '../../../ui/controls/switches.tsx'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { syncToneColour } from '../../../ui/look/sync-tones.ts'
import { openGalleryList } from '../../../ui/state/gallery.ts'
import { openSheet, phoneUiStore, usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { openSettingsFor, useSyncStatus } from '../../../ui/state/sync-status.ts'
import { useToday } from '../../../ui/state/today.ts'
import { toolbarActions, useActivePlanner, useKindChoices } from '../../touch/toolbar-actions.ts'
import { ColourConceptButton } from './colour-button.tsx'
import { holdsChildren, overflows, useFitLevel } from './fit-level.ts'
import { PhoneZoomedHead } from './zoomed-head.tsx'
import './head-bar.css'

export function PhoneHeadBar({ geometry: { kind, front, screen } }: { geometry: PaperGeometry }) {
  // Only the daily page has a zoomed head. The front and the other kinds keep the ordinary row
  // whatever the view is.
  const zoomed = usePhoneUi((ui) => ui.view !== 'page') && kind === 'daily' && !front
  const rect = phoneTopBarRect(screen)
  return (
    <header className="ph-head touch-glass" style={{ ...rectStyle(rect), position: 'fixed' }}>
      {zoomed ? <PhoneZoomedHead width={rect.width} /> : <PhoneHead kind={kind} front={front} width={rect.width} />}
    </header>
  )
}

type ChipMode = 'name' | 'cover'

/** Tried in this order. From level 1 on the row is tight, 2 tucks the gallery away, 3 the other extras; 4 has small letters. */
const LAYOUTS: readonly (readonly [level: number, chip: ChipMode])[] = [
  [0, 'name'],
  [1, 'name'],
  [2, 'name'],
  [2, 'cover'],
  [3, 'name'],
  [3, 'cover'],
  [4, 'cover'],
]
/**
 * In CSS pixels, of the room for the words alone. A name with less is not cut; the next layout is
 * tried.
 */
const NARROWEST_NAME = 36
/** With less for cover and name, the cover stands alone. */
const NARROWEST_CHIP = 60

/** A name ends in "…" only where more than its first word stays, or two letters of a single one, and not before the row is tight. */
function mayBeCut(words: Element, name: string, level: number): boolean {
  // The visible width of the element, which is smaller than the text when the name overflows.
  const room = words.clientWidth
  if (level === 0 || room < NARROWEST_NAME) return false
  // For "My planner" the least that must stay is "My p": the first word, the space and one more
  // letter. For "Notes" it is "No".
  const [first = ''] = name.split(/\s+/)
  const least = document.createRange()
  least.setStart(words.firstChild!, 0)
  // Math.min matters for a name of one letter, since an offset beyond the text's end throws.
  least.setEnd(words.firstChild!, first === name ? Math.min(2, name.length) : first.length + 2)
  // The dots are measured in the size that the name has at this moment, because small letters
  // change it.
  const dots = measureText('…', 'ui', Number.parseFloat(getComputedStyle(words).fontSize), 650)
  return least.getBoundingClientRect().width + dots <= room
}

/**
 * Draws the row in the layout that useFitLevel has reached, lets it measure the result, and tells
 * the rest of the phone's controls what had to go. Any change of width, kind, number of kinds or
 * name starts again from the roomiest layout, so buttons return when there is space.
 */
function PhoneHead({ kind, front, width }: { kind: PageKind; front: boolean; width: number }) {
  const row = useRef<HTMLDivElement>(null)
  const kinds = useKindChoices()
  const name = useActivePlanner()?.name.trim() ?? ''
  // `tried` is an index into LAYOUTS and not a level: index 3 is level 2 with the cover alone. The
  // last index, 6, is used without a test, so there is always a result.
  const step = useFitLevel(0, LAYOUTS.length - 1, `${width} ${kind} ${kinds.length} ${name}`, (tried) => {
    // Null when the chip shows only its cover. Then nothing can overflow, and only the test of the
    // row's children decides.
    const words = row.current!.querySelector('.ph-bookchip > b')
    // The room holds cover and name together. Below 60 pixels this layout is refused even if
    // nothing overflows, which leads on to one with the cover alone.
    if (words && words.closest('.ph-chip-room')!.clientWidth < NARROWEST_CHIP) return false
    // The order guards the call: overflows(null) is false, so mayBeCut is reached only with an
    // element. A name that overflows is still accepted if enough of it would stay.
    return holdsChildren(row.current!) && (!overflows(words) || mayBeCut(words!, name, LAYOUTS[tried]![0]))
  })
  const [level, chip] = LAYOUTS[step]!
  // Publishes what is tucked away. At level 2 that is the gallery, from level 3 the extras too.
  // The cleanup takes it back when the level changes or the row goes, as it does when the zoomed
  // head replaces it; otherwise the menu would go on offering entries for a row that is not there.
  useEffect(() => {
    phoneUiStore.setState({ headerTuck: { gallery: level >= 2, extras: level >= 3 } })
    return () => phoneUiStore.setState({ headerTuck: { gallery: false, extras: false } })
  }, [level])
  // Supplies the texts of the button on weekly pages, which disappears from level 3 on.
  const dday = ddayPasteEntry()
  return (
    <div ref={row} className={`ph-head-row ${level > 0 ? 'tight' : ''} ${level > 3 ? 'micro' : ''}`}>
      <div data-tour="chrome.kind">
        <TouchSegmented
          label={translate('페이지 종류')}
          items={kinds.map((choice) => ({ key: choice.kind, label: choice.name() }))}
          value={kind}
          onPick={(picked) => {
            hapticFeedback.tap()
            switchKind(picked)
          }}
        />
      </div>
      <PlannerChip name={name} mode={name ? chip : 'cover'} />
      <ColourConceptButton key={kind} />
      {kind === 'weekly' && level < 3 && (
        <button
          type="button"
          className="qm-ui ph-dday-btn ph-press"
          aria-label={dday.label}
          aria-description={dday.hint}
          aria-haspopup="dialog"
          onClick={() => openDDayPaste()}
        >
          <Icon name="flagFill" font={11} />
          {dday.title}
        </button>
      )}
      {kind === 'daily' && level < 3 && (
        <span data-tour="chrome.share">
          <TouchIconButton
            name="shareTray"
            size={16}
            label={translate('이미지로 공유')}
            onClick={() => openSheet('share')}
          />
        </span>
      )}
      {level < 2 && (
        <TouchIconButton
          name="magnifyingglass"
          size={16}
          label={translate('페이지 모아보기')}
          onClick={() => openGalleryList()}
        />
      )}
      <TodayButton kind={kind} front={front} />
      <SettingsGearButton />
    </div>
  )
}

/**
 * A tap closes the planner's menu if it is open. Otherwise it tries the shelf and, where that
 * answers with nothing truthy, opens the menu instead. A long press or right click goes to the
 * menu directly.
 */
function PlannerChip({ name, mode }: { name: string; mode: ChipMode }) {
  const book = useActivePlanner()
  const open = usePhoneUi((ui) => ui.sheet === 'book')
  const openMenu = () => {
    hapticFeedback.tap()
    openSheet('book')
  }
  // Shares openMenu with the tap, so both give the same haptic feedback and the same sheet.
  const hold = useLongPress(openMenu, { rightClick: true })
  return (
    <div className="ph-chip-room">
      <button
        type="button"
        className="qm-ui ph-bookchip ph-press"
        data-mode={mode}
        data-tour="chrome.book"
        aria-label={translate('플래너: {0} — 눌러서 책장 보기, 길게 눌러서 플래너 메뉴', {
          0: name || translate('플래너'),
        })}
        aria-haspopup="menu"
        aria-expanded={open}
        {...hold}
        onClick={() => (open ? openSheet(null) : toolbarActions.shelf() || openMenu())}
      >
        {book && <PlannerMiniature book={book} width={13} />}
        {mode !== 'cover' && <b>{name}</b>}
      </button>
    </div>
  )
}

function TodayButton({ kind, front }: { kind: PageKind; front: boolean }) {
  const today = useToday()
  // A weekly page is compared by its week and a daily one by its day. For other kinds it is false,
  // so the button never lights up there. Being on the front also keeps it unlit, although the
  // position behind it may be today's.
  const there = useNav(({ day, week }) =>
    kind === 'weekly' ? week === weekOf(today) : kind === 'daily' && day === today,
  )
  return (
    <button
      type="button"
      className={`qm-ui ph-today ph-press ${there && !front ? 'on' : ''}`}
      data-tour="chrome.today"
      aria-label={translate(kind === 'weekly' ? '이번 주로' : '오늘로')}
      onClick={() => {
        hapticFeedback.tap()
        goToday()
      }}
    >
      {translate('오늘')}
    </button>
  )
}

function SettingsGearButton() {
  const status = useSyncStatus()
  // A status with an empty line is treated like none: no badge, the plain label, and null passed
  // on when the settings are opened.
  const synced = status?.line ? status : null
  // The spoken words go into the label because the badge shows the state only by its colour.
  const label = synced ? translate('설정 — {words}', { words: synced.spoken }) : translate('설정')
  return (
    <span data-tour="chrome.settings">
      <TouchIconButton name="gear" size={17} label={label} onClick={() => openSettingsFor(synced)}>
        {synced && (
          <span className="ph-gear-badge" data-tone={synced.tone} style={{ color: syncToneColour(synced.tone) }}>
            <Icon name="sync" font={8} weight="bold" />
          </span>
        )}
      </TouchIconButton>
    </span>
  )
}
