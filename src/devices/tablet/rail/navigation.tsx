// The rail's ways about: the planner, the kinds of page, the pages themselves, and the settings.
import { useLayoutEffect, useRef } from 'react'
import { galleryText } from '../../../core/gallery/texts.ts'
import { translate } from '../../../core/texts/translate.ts'
import { PlannerMiniature } from '../../../paper/cover/planner-miniature.tsx'
import { useLongPress } from '../../../paper/gestures/long-press.ts'
import { toolFoldLabel } from '../../../paper/tools/bar-entries.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { syncToneColour } from '../../../ui/look/sync-tones.ts'
import { openSettingsFor, useSyncStatus } from '../../../ui/state/sync-status.ts'
import { takeLongPress, toolbarActions, useActivePlanner, useKindChoices } from '../../touch/toolbar-actions.ts'
import { KindButton, PageSteps, Separator, ToolButton } from '../tool-button.tsx'
import { useRail } from './context.ts'

/**
 * A compact rail has one button for the kinds of page, which opens them as a popover anchored to
 * itself; otherwise the kinds stand in the rail as a radio group. The gallery button stays
 * disabled until the mirror is ready.
 */
export function RailNavigation() {
  const { rail, open } = useRail()
  const ready = useMirror((mirror) => mirror.ready)
  const gallery = galleryText('title')
  return (
    <div className="tb-section" role="group" aria-label={translate('길잡이')}>
      <RailBookButton />
      <Separator />
      {rail.compact ? <KindButton on onClick={(event) => open('kind', event.currentTarget)} /> : <RailKindChoices />}
      <Separator />
      <PageSteps />
      <ToolButton
        label={gallery}
        title={`${gallery} (G)`}
        glyph="magnifyingglass"
        data-tour="chrome.gallery"
        disabled={!ready}
        onClick={toolbarActions.gallery}
      />
    </div>
  )
}

/**
 * A click tries the shelf first, and the planner popover opens if that returns something falsy. A
 * long press or a right click goes straight to the popover.
 */
function RailBookButton() {
  const { open } = useRail()
  const book = useActivePlanner()
  const button = useRef<HTMLButtonElement>(null)
  const longPress = useLongPress(
    ({ pointerType }) => {
      // Only touch and pen presses are taken here; one made with the mouse goes on to the popover
      // without this step.
      if (pointerType !== 'mouse') takeLongPress()
      open('book', button.current!)
    },
    { rightClick: true },
  )
  // With no active planner the general word stands in for the name, and label and title then drop
  // their hints.
  const name = book?.name ?? translate('플래너')
  return (
    <ToolButton
      ref={button}
      className="tb-rb tb-book"
      label={book ? translate('플래너: {name} — 눌러서 책장 보기, 길게 눌러서 메뉴', { name }) : name}
      title={book ? translate('{name} — 플래너 바꾸기 · 손과 펜 · 설정', { name }) : name}
      data-tour="chrome.book"
      onClick={() => toolbarActions.shelf() || open('book', button.current!)}
      {...longPress}
    >
      {book && <PlannerMiniature book={book} width={20} ribbon />}
      <FittedName name={name} />
    </ToolButton>
  )
}

/** A long name gets smaller, down to what can still be read; then it is cut. */
function FittedName({ name }: { name: string }) {
  const label = useRef<HTMLSpanElement>(null)
  // A layout effect measures and sets the size before the browser paints, so a long name is not
  // seen at full size first.
  useLayoutEffect(() => {
    const element = label.current!
    const fit = () => {
      // The old factor has to go before measuring. Otherwise a name that was already shrunk would
      // seem to fit and would jump back to full size on the next run.
      element.style.removeProperty('--fit')
      // Text of 60 px in a box of 50 px gives 1.2; 98 / 1.2 is 81.6, floored to 81, so the factor
      // is 0.81 and the text takes about 48.6 px. A ratio of 1.6 would give 0.61 and is held at
      // 0.7. Up to 1.01 nothing is set, which leaves room for the rounding of the two widths.
      const ratio = element.scrollWidth / element.clientWidth
      if (ratio > 1.01) element.style.setProperty('--fit', String(Math.max(0.7, Math.floor(98 / ratio) / 100)))
    }
    fit()
    // A font that arrives later changes the width of the text, so the name is fitted again once
    // loading is done.
    document.fonts.addEventListener('loadingdone', fit)
    // Must be given the same function that was added, or the listener would outlive the label.
    return () => document.fonts.removeEventListener('loadingdone', fit)
  }, [name])
  return (
    <span ref={label} className="touch-caption">
      {name}
    </span>
  )
}

/**
 * The key taken from a choice is the shortcut shown in the title; React's own key is the kind.
 */
function RailKindChoices() {
  const shown = useShared((shared) => shared.kind)
  return (
    <div className="tb-section" role="radiogroup" aria-label={translate('쪽')} data-tour="chrome.kind">
      {useKindChoices().map(({ kind, name, glyph, key }) => (
        <ToolButton
          key={kind}
          role="radio"
          label={name()}
          title={`${name()} (${key})`}
          glyph={glyph}
          caption={name()}
          on={kind === shown}
          onClick={() => toolbarActions.kind(kind)}
        />
      ))}
    </div>
  )
}

/**
 * The rail can be on screen while collapsed is true, namely when it only peeks out. The button
 * then calls fold(false) and so makes the rail stay. A compact rail leaves this button out.
 */
export function RailSystem() {
  const { rail, side } = useRail()
  const collapsed = useShared((shared) => shared.paletteCollapsed)
  const { label, hint, glyph } = toolFoldLabel(side, collapsed)
  return (
    <div className="tb-section tb-system" role="group" aria-label={translate('설정')}>
      <Separator />
      <RailSettingsButton />
      {!rail.compact && (
        <ToolButton label={label} title={hint} glyph={glyph} onClick={() => toolbarActions.fold(!collapsed)} />
      )}
    </div>
  )
}

/**
 * Without a sync status there is no badge and the title describes the settings instead. The status
 * goes along with the click, so what opens can depend on it.
 */
function RailSettingsButton() {
  const status = useSyncStatus()
  const settings = translate('설정')
  return (
    <ToolButton
      label={status ? `${settings}, ${status.spoken}` : settings}
      title={
        status ? `${settings}\n${status.spoken}` : translate('설정 — 플래너, 형광펜 이름·색, 기본 컬러, D-day, 동기화')
      }
      glyph="gear"
      data-tour="chrome.settings"
      onClick={() => openSettingsFor(status)}
    >
      {status && (
        <span className="tb-sync" data-tone={status.tone} style={{ color: syncToneColour(status.tone) }}>
          <KitIcon name="sync" size={10} />
        </span>
      )}
    </ToolButton>
  )
}
