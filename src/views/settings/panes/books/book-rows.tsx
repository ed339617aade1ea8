// One planner in the list: with buttons on the desktop, to be tapped, swiped and held in the touch forms.
import type { ReactNode } from 'react'
import { useWrittenDayCount } from '../../../../ui/state/written-days.ts'
import { paletteColour } from '../../../../core/page/colours.ts'
import type { BookEntry } from '../../../../core/records/types.ts'
import { bookDateText } from '../../../../core/settings/planner-list.ts'
import { plannerPeriodText, plannerPeriodWithDays } from '../../../../core/texts/planner-period.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { PlannerMiniature } from '../../../../paper/cover/planner-miniature.tsx'
import { type LongPressPoint, useLongPress } from '../../../../paper/gestures/long-press.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { KitIcon } from '../../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'
import { FlatRow, Row } from '../../../../ui/lists/grouped.tsx'
import { type SwipeAction, SwipeRow } from '../../../../ui/lists/swipe-row.tsx'
import { openWindowMenu, type WindowMenuRow } from '../../../../ui/overlays/window-menu.ts'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { useToday } from '../../../../ui/state/today.ts'

interface BookRowProps {
  readonly book: BookEntry
  /**
   * True for the one planner whose id is the active one; at most this row can show a count of
   * written days.
   */
  readonly open: boolean
  /** Why it cannot be deleted; null when it can. */
  readonly deleteRefusal: string | null
  readonly onOpen: () => void
  readonly onEdit: () => void
  /**
   * In the shelf's list, onEdit and onDelete only open a dialog. Nothing is deleted until that
   * dialog is confirmed, which is why a swipe or a menu row may call onDelete directly.
   */
  readonly onDelete: () => void
}

/**
 * The two forms are separate components, so each can call its own hooks without breaking React's
 * rule that hooks run in the same order on every render.
 */
export const BookRow = (props: BookRowProps) =>
  isTouchForm() ? <TouchBookRow {...props} /> : <DeskBookRow {...props} />

/** Only those of the open planner are counted. */
const useRecordDays = (book: BookEntry, open: boolean) => useWrittenDayCount(open ? book : undefined)

const sampleNote = () => translate('마음껏 써 보고 지워도 돼요')

function DeskBookRow({ book, open, deleteRefusal, onOpen, onEdit, onDelete }: BookRowProps) {
  // Worked out for samples as well, although they show the sample note instead, because the hooks
  // in this line must run on every render.
  const status = plannerPeriodText(book, useRecordDays(book, open), useToday())
  // For a closed planner this is false, which React draws as nothing.
  const badge = open && (
    <BookBadge filled={paletteColour(book.cover).accent} title={translate('지금 이 플래너가 펼쳐져 있어요')}>
      {translate('펼침')}
    </BookBadge>
  )
  return (
    <FlatRow label={book.name}>
      <BookFacts
        book={book}
        open={open}
        badge={badge}
        lines={[plannerPeriodWithDays(book), book.isSample ? sampleNote() : status]}
      />
      <span className="bk-buttons">
        {!open && (
          <KitButton small title={translate('이 플래너를 펼쳐서 써요')} onClick={onOpen}>
            {translate('펼치기')}
          </KitButton>
        )}
        <KitButton kind="icon" icon="pencil" title={translate('이름, 기간, 표지 색 편집')} onClick={onEdit} />
        <KitButton
          kind="icon"
          icon="trash"
          title={deleteRefusal ?? (book.isSample ? translate('예시 플래너 지우기') : translate('이 플래너 지우기'))}
          disabled={deleteRefusal !== null}
          onClick={onDelete}
        />
      </span>
    </FlatRow>
  )
}

/**
 * The touch row has no buttons. Opening is a tap, editing and deleting are swipes, and a long
 * press offers all of them in a menu.
 */
function TouchBookRow({ book, open, deleteRefusal, onOpen, onEdit, onDelete }: BookRowProps) {
  const { name } = book
  const recordDays = useRecordDays(book, open)
  // A planner that may not be deleted simply lacks the action here, in the swipes and in the menu
  // alike. The desktop row keeps its button, disabled, with the refusal as its title.
  const deletable = deleteRefusal === null
  const swipes: SwipeAction[] = [
    { label: translate('편집'), spoken: translate('‘{name}’ 편집', { name }), tone: 'accent', onAction: onEdit },
  ]
  // Put in front of the edit action, so a deletable planner has delete, edit and any other has
  // edit alone.
  if (deletable)
    swipes.unshift({ label: translate('지우기'), spoken: translate('‘{name}’ 지우기', { name }), onAction: onDelete })

  // The menu opens at the point that was pressed, in window coordinates.
  function openMenu({ clientX: x, clientY: y }: LongPressPoint) {
    // Edit is the row that is always there, and the others are placed around it. A closed,
    // deletable planner gets open, edit, separator, delete; the open planner, when it cannot be
    // deleted, gets edit alone.
    const rows: WindowMenuRow[] = [{ label: translate('편집'), icon: 'pencilLine', run: onEdit }]
    if (!open) rows.unshift({ label: translate('펼치기'), icon: 'book', run: onOpen })
    // The separator is pushed together with the delete row, so the menu never ends in a bare line.
    if (deletable)
      rows.push({ type: 'separator' }, { label: translate('지우기…'), icon: 'trash', danger: true, run: onDelete })
    void openWindowMenu(rows, { x, y })
  }
  // The handlers go on a div around the row, apart from the row's own onClick for taps.
  const press = useLongPress(openMenu, { rightClick: true })
  const tap = () => {
    // The planner that is already open has nothing to open, so a tap edits it; the row's label
    // changes along with this.
    if (open) return onEdit()
    // Felt at once, before the command to open has answered.
    hapticFeedback.tap()
    onOpen()
  }
  // Only null means that there is no count. Zero is a count and is shown as 0 days, hence the
  // comparison with null and not a plain truth test. Without a count the note is false and the row
  // keeps just its line of dates.
  const note = book.isSample
    ? sampleNote()
    : recordDays !== null && translate('기록한 날 {recordDays}일', { recordDays })
  return (
    <SwipeRow actions={swipes} fullSwipe={false} label={name}>
      <div {...press}>
        <Row label={translate(open ? '{name}, 펼친 플래너 — 눌러서 편집' : '‘{name}’ 펼치기', { name })} onClick={tap}>
          <BookFacts book={book} open={open} lines={[bookDateText(book.start, book.end), ...(note ? [note] : [])]} />
          {open && (
            <KitIcon
              name="checkmarkCircleFill"
              size={24}
              title={translate('펼친 플래너')}
              style={{ color: paletteColour(book.cover).accent }}
            />
          )}
        </Row>
      </div>
    </SwipeRow>
  )
}

const BookFacts = ({
  book,
  open,
  badge,
  lines,
}: {
  book: BookEntry
  open: boolean
  badge?: ReactNode
  /**
   * Each line is also its React key, so the lines of one planner must differ from each other.
   */
  lines: readonly string[]
}) => (
  <>
    <PlannerMiniature book={book} width={34} ribbon={open} />
    <span className="bk-facts">
      <span className="bk-title">
        <b title={book.name}>{book.name}</b>
        {book.isSample && (
          <BookBadge title={translate('앱이 꽂아 둔 예시 플래너예요. 쓰는 법을 둘러보고 마음껏 고치거나 지워도 돼요.')}>
            {translate('예시')}
          </BookBadge>
        )}
        {badge}
      </span>
      {lines.map((line) => (
        <small key={line}>{line}</small>
      ))}
    </span>
  </>
)

/**
 * With a colour the badge gets the class "filled" and that background; without one the inline
 * background is undefined and the stylesheet decides.
 */
const BookBadge = ({ filled, title, children }: { filled?: string; title: string; children: string }) => (
  <span className={`bk-badge ${filled ? 'filled' : ''}`} style={{ background: filled }} title={title}>
    {children}
  </span>
)
