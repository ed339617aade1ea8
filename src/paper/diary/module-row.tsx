// The band under a diary's title with its one or two modules.
import { type ComponentType, type MouseEvent, useEffect } from 'react'
import {
  ddaySlots,
  DIARY_ICON_ROW,
  DIARY_METRICS as M,
  DIARY_MODULE_BAND as BAND,
  type DiaryModuleSlot,
  diaryModuleSlots,
} from '../../core/diary/layout.ts'
import {
  clampComment,
  ddaysToShow,
  DIARY_MODULE_LABELS,
  type DiaryModule,
  plannerDiaryMods,
  readDiaryMods,
} from '../../core/diary/modules.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { INSERT_LIMITS } from '../../core/inserts/kinds.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { dayOfInsertAnchor } from '../../core/inserts/shown.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { WritingRegion } from '../../core/page/regions.ts'
import { insertEditKey } from '../../store/edit-keys.ts'
import { useLiveDays } from '../../store/nav/live-days.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { onEditKeyChange } from '../../ui/state/editing.ts'
import { openDDays } from '../ddays/open.ts'
import { RuledTextField } from '../fields/ruled-field.tsx'
import { handStyleOf, PageDrawing, rectStyle } from '../frame/page-drawing.tsx'
import { InsertLabel } from '../inserts/ruling.tsx'
import type { InsertProps } from '../inserts/shown-insert.ts'
import { insertFieldPlace, pickInsertField, useInsertText } from '../inserts/writing.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { useHand } from '../text/use-hand-font.ts'
import { diaryDDays, diaryModuleItems } from './menu.ts'
import { StampButtons, StampRow } from './stamp-row.tsx'

/**
 * Draws the band of a diary page and, where the page is live, makes it usable. The row works out
 * which modules apply and where their slots lie, then gives each slot to the component that the
 * table names for its id. Those components read their values from the insert's text or the
 * planner; stamps and comment write back through the insert's field helpers, while a press on the
 * D-days opens them elsewhere. One context menu, made by the row, is shared by the bare band and
 * the modules on it.
 */
interface ModuleProps extends InsertProps {
  readonly slot: DiaryModuleSlot
  readonly onContextMenu: (event: MouseEvent) => void
}

export function DiaryModuleRow({ page }: InsertProps) {
  // Subscribed to the store, so a change of the planner's usual modules reaches this row too.
  const usual = usePlannerStore(({ data }) => plannerDiaryMods(data))
  const slots = diaryModuleSlots(readDiaryMods(page.settings.mods, usual))
  // The items are built on opening, not on rendering, so their ticks match the state at that
  // moment.
  const openMenu = (event: MouseEvent) =>
    page.openMenu(event, [{ kind: 'header', label: diaryText('mod.menu') }, ...diaryModuleItems(page)])
  // Two units are left free above and below, hence the 4 off the height: a band from 100 to 200
  // gives y 102 and height 96.
  const band = { x: M.left, y: BAND.top + 2, width: M.right - M.left, height: BAND.bottom - BAND.top - 4 }
  return (
    <>
      <PageDrawing>
        {slots.map(({ id, x }) => (
          <InsertLabel
            key={id}
            text={DIARY_MODULE_LABELS[id]}
            x={x + 1}
            baseline={BAND.middle + 6}
            size={17}
            fill={PAPER_INK.soft}
          />
        ))}
      </PageDrawing>
      {page.live && <div data-diary-band="" style={rectStyle(band)} onContextMenu={openMenu} />}
      {slots.map((slot) => {
        // The capital is needed: JSX takes a lower-case tag for an HTML element. The table stands
        // further down, which works because it is read only on rendering.
        const Module = modules[slot.id]
        return <Module key={slot.id} page={page} slot={slot} onContextMenu={openMenu} />
      })}
    </>
  )
}

/**
 * The Record type makes the compiler demand a component for each module id. Weather and mood share
 * one, which tells them apart by the slot.
 */
const modules: Record<DiaryModule, ComponentType<ModuleProps>> = {
  wx: StampModule,
  mood: StampModule,
  dday: DDayModule,
  cm: CommentModule,
}

function StampModule({ page, slot, onContextMenu }: ModuleProps) {
  const field = slot.id === 'wx' ? 'wx' : 'mood'
  const chosen = useInsertText(page, field)
  const { size, step } = DIARY_ICON_ROW
  // Shared by the drawing and the buttons, so that each button lies over its stamp. Here x is a
  // centre, not an edge: a slot starting at 100 with stamps of size 40 gives 120.
  const row = { field, chosen, x: slot.text.left + size / 2, y: BAND.middle, step } as const
  const choose = (kind: string) => {
    // Read at the press rather than taken from the last render, since the comparison decides
    // between setting and clearing: a second press on the same stamp writes the empty string
    // instead of the kind.
    const seen = page.planner.asSeen((data) => findInsertPage(data, page.pageId)?.item[field] as string | undefined)
    pickInsertField(page, field, kind === seen ? '' : kind)
  }
  return (
    <>
      <StampRow {...row} size={size} ink={page.accent} fill={`${page.accent}55`} />
      {page.live && <StampButtons {...row} height={84} onPress={choose} onContextMenu={onContextMenu} />}
    </>
  )
}

function DDayModule({ page, slot: { text: room }, onContextMenu }: ModuleProps) {
  // May be null. The hooks below must still run in the same order on each render, so they are
  // given an empty list or an undefined result instead of being skipped.
  const day = dayOfInsertAnchor(page.entry.at)
  // A diary may stand in the place of the daily page, which would have them written.
  useLiveDays(day ? [day] : [], page.live && day !== null)
  const stored = usePlannerStore((planner) => (day ? planner.day(day).ddays : undefined))
  const shown = ddaysToShow(diaryDDays(day, stored), useInsertText(page, 'dd'))
  // Asked for as many slots as there are lines, because the lines below take theirs by index.
  const slots = ddaySlots(room, shown.length)
  const none = diaryText('mod.ddayNone')
  // One button spans all the lines, reaching 52 above and below the middle of the band. With no
  // D-day shown, a small button with a label takes its place.
  const lines = { x: room.left, y: BAND.middle - 52, width: room.width, height: 104 }
  return (
    <>
      {shown.map(({ id, text }, index) => (
        <DiaryDDayLine key={id} text={text} slot={slots[index]!} colour={page.accent} />
      ))}
      {page.live && (
        <button
          type="button"
          className={shown.length ? 'qm-ui diary-press' : 'qm-ui diary-no-dday'}
          style={shown.length ? rectStyle(lines) : { left: room.left, top: BAND.middle - 22 }}
          title={shown.length ? undefined : diaryText('mod.ddayAdd')}
          aria-label={diaryText('a11y.mod.dday', { text: shown.map(({ text }) => text).join(' · ') || none })}
          disabled={!day}
          onClick={() => openDDays(day)}
          onContextMenu={onContextMenu}
        >
          {!shown.length && `+ ${none}`}
        </button>
      )}
    </>
  )
}

function DiaryDDayLine({ text, slot, colour }: { text: string; slot: WritingRegion; colour: string }) {
  const hand = useHand()
  useFontsVersion()
  // The fit may shrink the writing, so its scale goes into the font size: a slot size of 20 at
  // scale 0.8 asks for 16. The line height stays the slot's pitch, whatever the scale. The line
  // ignores the pointer, leaving presses to the button.
  const { line, scale } = TextFit.oneLineFit(text, slot.fs, slot.width, 0.6, hand.id)
  const place = rectStyle({ x: slot.left, y: slot.top, width: slot.width, height: slot.pitch })
  const writing = handStyleOf(hand, handFontSize(slot.fs * scale, hand), colour)
  return (
    <div style={{ ...place, ...writing, lineHeight: `${slot.pitch}px`, overflowX: 'clip', pointerEvents: 'none' }}>
      {line}
    </div>
  )
}

function CommentModule({ page, slot, onContextMenu }: ModuleProps) {
  const value = useInsertText(page, 'cm')
  const fieldKey = insertEditKey(page.pageId, 'cm')
  const placeholder = diaryText('mod.cmPlaceholder')
  useEffect(() => {
    // Spaces at its ends stay while it is typed.
    const tidy = clampComment(value)
    // Listens only while there is something to tidy, and writes once the edit key moves away from
    // this field. The returned function lets React drop the listener before the next value gets
    // its own; otherwise an older listener could write outdated text over newer.
    if (page.live && tidy !== value)
      return onEditKeyChange((previous) => previous === fieldKey && insertFieldPlace(page).write('cm', tidy))
  }, [page, fieldKey, value])
  return (
    <RuledTextField
      value={value}
      onChange={(text) => insertFieldPlace(page).write('cm', text)}
      fieldKey={fieldKey}
      slots={slot.text}
      max={INSERT_LIMITS.cm}
      interactive={page.live}
      oneLine
      fitOneLine
      placeholder={placeholder}
      label={diaryText('a11y.mod.cm', { text: value || placeholder })}
      onContextMenu={onContextMenu}
    />
  )
}
