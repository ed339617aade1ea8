// The head of a day's column: its date, which opens the day's own page, and small tags.

import { memo, type MouseEvent } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { civilOfKey } from '../../core/calendar/day-key.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { highlightStroke } from '../../core/lettering/hand-shapes.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import { WEEKLY_GEOMETRY as G, type WeeklyColumn } from '../../core/weekly/layout.ts'
import { baseFaceOfDay, dayFace, hasLayout, sameBaseFaceAllWeek, shownChoice } from '../../core/page-plan/faces.ts'
import { hiddenDayTags } from '../../core/page-plan/hidden-day-texts.ts'
import { pageKindName } from '../../core/page-plan/kind-names.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { isUnderVeil, type WeekDayState } from '../../core/weekly/days.ts'
import { weekText } from '../../core/weekly/texts.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { unlessEscaped } from '../../ui/overlays/until-escape.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { useMarksToday, usePaperColour } from '../frame/page-context.ts'
import { handStyleOf, PageDrawing } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'
import { useToday } from '../../ui/state/today.ts'
import { useHand } from '../text/use-hand-font.ts'
import { openDayToWrite } from '../tasks/row-editing.ts'
import { finishWriting, openDateMenu, rectOf } from '../tools/open-date-menu.ts'
import type { DayVeil } from './day-column.tsx'
import type { OpenWeekMenu } from './week-menu.ts'

/**
 * Draws the head of one day's column and routes the presses on it. A press opens the day for
 * writing and the context menu gets its rows on demand, but a day under the veil hands both to the
 * veil's own handlers. `DayHead` derives `covered` and `opens` from the state, and the class,
 * title, arrow and ellipsis button follow from these two. `Tags` reads the planner for itself and
 * places its tags from the right edge leftwards through `WordTag` and `Tag`, with `namedKind`
 * deciding whether the kind of page is worth a tag.
 */
export interface DayHeadProps {
  readonly day: DayKey
  readonly g: WeeklyColumn
  readonly accent: string
  readonly state: WeekDayState
  readonly interactive: boolean
  readonly veil: DayVeil
  readonly openMenu: OpenWeekMenu
}

/**
 * Pixels within the head. The date and the arrow are centred on `middle`: each takes `middle` less
 * half its own size as its top, so the arrow of 13 starts at 29 - 6.5 = 22.5.
 */
const left = 16
const middle = 29
const dateSize = 40
const arrowSize = 13

export const DayHead = memo(function DayHead(props: DayHeadProps) {
  const hand = useHand()
  const { day, g, accent, state, interactive, veil, openMenu } = props
  const planner = usePlanner()
  const isToday = useToday() === day
  const marksToday = useMarksToday()
  const paper = usePaperColour()
  // The year is skipped, so the seventh of March reads 3/7. Where `civilOfKey` has no answer, the
  // empty array lets both defaults apply and the head shows 0/0 instead of throwing.
  const [, month = 0, date = 0] = civilOfKey(day) ?? []
  const text = `${month}/${date}`
  const px = handFontSize(dateSize, hand)
  // The arrow, the ellipsis button and the highlight stroke are all placed from this width, so it
  // has to be measured for the same hand that draws the date. It takes the nominal size, while the
  // drawn text takes `px`.
  const width = TextFit.width(text, dateSize, hand.id)
  const covered = isUnderVeil(state)
  const opens = interactive && !covered

  // `interactive` is asked first here, so on a page that is only looked at even a covered day
  // stays silent. `onMenu` asks in the other order.
  const press = () => {
    if (!interactive) return
    if (covered) return veil.explain()
    // The running edit ends before another day is opened for writing, so the two never overlap.
    endEdit()
    openDayToWrite(planner, day)
  }
  const onMenu = (event: MouseEvent) => {
    // The veil comes before the `interactive` test and gets the event as it is. Whether the
    // browser's own menu appears over a covered day is therefore up to `veil.openMenu`.
    if (covered) return veil.openMenu(event)
    // This stands above the `interactive` test, so the browser's menu is held back on an uncovered
    // head even where no menu of ours follows.
    event.preventDefault()
    if (!interactive) return
    finishWriting()
    // The rectangle and the pointer are read before `showMenu` waits for its import, since
    // `currentTarget` is gone once the event has been handled.
    void showMenu(rectOf(event.currentTarget), event.clientX, event.clientY)
  }
  const showMenu = async (anchor: Rect, x: number, y: number) => {
    // The rows' module is loaded when a menu is first asked for. An empty answer from
    // `unlessEscaped` means that no menu opens.
    const rows = await unlessEscaped(import('../tools/date-menu-items.ts'))
    if (!rows) return
    const items = rows.pageDateMenuItems({ day, where: 'weekHead', anchor }, planner)
    // Read from the planner after the wait, so the label fits the day as it is when the menu
    // opens. Only a day in the state 'kept' gets the row, after a separator.
    const hide = hiddenDayTags(planner.getState().data, day).hideThisDay
    if (state === 'kept')
      items.push({ kind: 'separator' }, { label: hide, onSelect: () => void planner.setDayShown(day, false) })
    openMenu({ kind: 'day', x, y, items })
  }
  const help = datePageText('weekHeadHelp')

  // The same element is drawn twice: under the date, and again on the half-clear sheet of a
  // covered day, which would otherwise pale it. It reaches 6 pixels past the date on both sides:
  // it starts at 10 where the text starts at 16, and ends at 10 + width + 12 = 16 + width + 6. On
  // days other than today it is false and draws nothing.
  const stroke = isToday && marksToday && (
    <PageDrawing style={{ mixBlendMode: 'multiply' }}>
      <path
        d={highlightStroke({ x: 10, y: middle + px / 2 - 16, width: width + 12, height: 13 }, false, false)}
        fill={hexWithAlpha(PAPER_INK.pen, 0.62 * 0.78)}
      />
    </PageDrawing>
  )

  return (
    <div
      className={opens ? 'wk-head opens' : 'wk-head'}
      title={opens && !isTouchForm() ? datePageText('weekHeadHint', { open: weekText('openDay'), help }) : veil.hint}
      onClick={press}
      onContextMenu={onMenu}
      style={{ width: g.width, height: G.dayHeadH }}
    >
      {stroke}
      <div style={{ position: 'absolute', left, top: middle - px / 2, ...handStyleOf(hand, px) }}>{text}</div>
      {opens && (
        <span className="wk-arrow" style={{ left: left + width + 9, top: middle - arrowSize / 2 }}>
          <KitIcon name="arrowRight" size={arrowSize} />
        </span>
      )}
      {opens && !isTouchForm() && (
        <button
          type="button"
          className="qm-ui wk-more"
          data-week-more=""
          tabIndex={-1}
          aria-haspopup="dialog"
          aria-label={`${dayLabel(day)}, ${help}`}
          title={help}
          style={{ left: width + 46, top: middle - 15 }}
          onClick={(event) => {
            // The button lies inside the head, whose own click handler is `press`. Without this,
            // the menu would open and the day with it.
            event.stopPropagation()
            openDateMenu({ day, where: 'weekHead', anchor: rectOf(event.currentTarget) })
          }}
        >
          <KitIcon name="ellipsis" size={22} />
        </button>
      )}
      {covered && state !== 'outside' && (
        <div style={{ position: 'absolute', inset: 0, background: hexWithAlpha(paper, 0.6) }}>{stroke}</div>
      )}
      <Tags day={day} right={g.width - 15} accent={accent} state={state} />
    </div>
  )
})

const tagGap = 6
const grey = '#8F8B93'

interface TagsProps {
  readonly day: DayKey
  /** Where the last tag ends. */
  readonly right: number
  readonly accent: string
  readonly state: WeekDayState
}

/**
 * The grey tag and the tag of the kind share the place `beside`. They cannot collide, because a
 * covered day forces `kind` to null.
 */
function Tags({ day, right, accent, state }: TagsProps) {
  const dayOff = usePlannerStore((planner) => planner.day(day).dayOff)
  // A day in the state 'outside' counts as not covered here: it gets no grey tag, and may still
  // name its kind.
  const covered = isUnderVeil(state) && state !== 'outside'
  const kind = usePlannerStore((planner) => (covered ? null : namedKind(planner.data, day)))
  const hidden = usePlannerStore((planner) =>
    covered && state === 'off' ? hiddenDayTags(planner.data, day).tag : null,
  )

  // Size, weight and tracking must match what `Tag` draws for 'print', or the frame no longer fits
  // the words. The 8.8 is the room at both ends together.
  const offWidth = dayOff ? measureText('DAY OFF', 'print', 10, 700, 1.2) + 8.8 : 0
  // DAY OFF keeps the right edge and moves its neighbour left by its width and the gap. With
  // `right` at 200 and a tag 60 wide, the next one ends at 200 - 66 = 134.
  const beside = right - (dayOff ? offWidth + tagGap : 0)
  const swap = kind === null ? null : weekText('swapTag', { kind: pageKindName(kind) })
  return (
    <PageDrawing>
      {dayOff && (
        <Tag text="DAY OFF" right={right} width={offWidth} height={16.06} colour={accent} font="print" size={10} />
      )}
      {covered && (
        <WordTag
          text={hidden ?? weekText('skippedTag')}
          label={hidden ? weekText('hiddenDay', { text: hidden }) : weekText('skippedDay')}
          right={beside}
          colour={grey}
          fill={0.1}
        />
      )}
      {kind !== null && swap !== null && (
        <WordTag text={pageKindName(kind)} label={swap} right={beside} colour={accent} />
      )}
    </PageDrawing>
  )
}

interface WordTagProps {
  readonly text: string
  readonly label: string
  readonly right: number
  readonly colour: string
  readonly fill?: number
}

/**
 * Measures the words as `Tag` sets them in 'ui', with 5 pixels of room at each end. A missing
 * `fill` is passed on as undefined, so the default in `Tag` applies.
 */
function WordTag(props: WordTagProps) {
  const width = measureText(props.text, 'ui', 11, 700, 0.6) + 10
  return <Tag {...props} width={width} height={17.426} font="ui" size={11} />
}

interface TagProps {
  readonly text: string
  readonly label?: string
  readonly right: number
  readonly width: number
  readonly height: number
  readonly colour: string
  readonly fill?: number
  readonly font: 'print' | 'ui'
  readonly size: number
}

function Tag({ text, label = text, right, width, height, colour, fill = 0.08, font, size }: TagProps) {
  // Letter spacing also follows the last letter, which makes centred text sit half a spacing too
  // far left. The text's `x` adds that half again: 0.6 for 'print', 0.3 for 'ui'. These values
  // must agree with those given to `measureText`.
  const tracking = font === 'print' ? 1.2 : 0.6
  return (
    <g role="img" aria-label={label}>
      <rect
        x={right - width}
        y={G.dayOffTagMidY - height / 2}
        width={width}
        height={height}
        rx={3}
        fill={hexWithAlpha(colour, fill)}
        stroke={colour}
        strokeWidth={1.1}
      />
      <text
        x={right - width / 2 + tracking / 2}
        y={G.dayOffTagMidY + size * 0.36}
        textAnchor="middle"
        fontFamily={FONT_STACKS[font]}
        fontSize={size}
        fontWeight={700}
        letterSpacing={tracking}
        fill={colour}
      >
        {text}
      </text>
    </g>
  )
}

/** The kind of page that the day shows, where that is worth telling: it differs from its rule, or from other weekdays. */
function namedKind(data: PlannerData, day: DayKey): string | null {
  // Without a layout in the data there is no face to compare, and so no tag.
  const face = hasLayout(data) ? dayFace(data, day) : null
  if (!face) return null
  // What is written on a day may keep another page there than the one that was chosen.
  const shown = face.known ? shownChoice(data, day) : 'unknown'
  // A day without a rule of its own counts as 'daily'.
  const usual = baseFaceOfDay(data, day)?.choice ?? 'daily'
  // A page that departs from its rule is named, even if it is 'daily'. If the rule says 'daily'
  // and the day shows another kind, that kind is the tag; if the day's own choice equals the rule,
  // the next line decides.
  if (!face.base && shown !== usual) return shown
  // A page that follows its rule is named only if it is not 'daily' and the rule differs between
  // the weekdays. The same kind all week would repeat one tag on every column.
  return shown !== 'daily' && !sameBaseFaceAllWeek(data, day) ? shown : null
}
