// The bar over the soft keyboard: what is being written, the steps to the lines beside it, and the end of writing.
import { type SyntheticEvent, useEffect } from 'react'
import { inkText } from '../../../core/ink/texts.ts'
import { findInsertPage } from '../../../core/inserts/pages.ts'
import { isInsertKind } from '../../../core/inserts/kinds.ts'
import { insertKindName } from '../../../core/inserts/texts.ts'
import { type LineAlign, nextAlign } from '../../../core/lettering/ruled-text.ts'
import { padText } from '../../../core/pads/texts.ts'
import { dayWithWeekday } from '../../../core/texts/dates.ts'
import { translate } from '../../../core/texts/translate.ts'
import { keyboardBarRect, type PhoneScreen } from '../../../core/touch/phone-bars.ts'
import { applyAlignToTarget, useAlignTarget } from '../../../paper/fields/align-target.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { readyBookId } from '../../../paper/pads/page-in-front.ts'
import { askToTasks } from '../../../paper/pads/to-tasks.ts'
import { type FieldRef, parseFieldKey } from '../../../store/edit-keys.ts'
import { shownInsert } from '../../../store/nav/shown-insert.ts'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { TouchIconButton } from '../../../ui/controls/buttons.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { keyboardTopOf, useDevice } from '../../../ui/state/device.ts'
import { endEdit, useEditKey } from '../../../ui/state/editing.ts'
import { useLingering } from '../lingering.ts'
import { lineStep } from './line-steps.ts'
import { TaskTools } from './task-tools.tsx'
import './keyboard-bar.css'

/** It waits a moment for a next field, then fades. */
const LINGER_MS = 150 + 180

/**
 * A press would by default move the focus to the bar, and the field would lose its keyboard. The
 * click still follows, so the buttons work.
 */
const keepFocus = (event: SyntheticEvent) => event.preventDefault()

/**
 * Two keys are at work: the current one, and a lingering one that still names the last field after
 * the current one is null. In that time the bar stays drawn but is inert, so a late tap does
 * nothing.
 */
export function PhoneKeyboardBar({ screen }: { screen: PhoneScreen }) {
  const current = useEditKey()
  const key = useLingering(current, LINGER_MS)
  const keyboardTop = useDevice(keyboardTopOf)
  const up = key !== null
  // It ticks when the bar comes up, not on a step from field to field, as the flag stays true
  // then. The void keeps the effect from returning a value that React would take for a cleanup.
  useEffect(() => void (up && hapticFeedback.tick()), [up])
  if (key === null) return null
  const field = parseFieldKey(key)
  // The width also decides whether the highlighter's name is shown: from 364 on, as 364 + 16 =
  // 380.
  const rect = keyboardBarRect(screen, keyboardTop)
  return (
    <div
      data-tour="keyboard.bar"
      className={`ph-kbar touch-glass ${current === null ? 'leaving' : ''}`}
      role="toolbar"
      aria-label={translate('쓰기 도구')}
      inert={current === null}
      style={{ ...rectStyle(rect), position: 'fixed' }}
      onPointerDown={keepFocus}
      onMouseDown={keepFocus}
    >
      {field?.kind === 'task' ? (
        <TaskTools day={field.day} id={field.id} wide={rect.width + 16 >= 380} />
      ) : (
        <span className="ph-kbar-title">{keyboardBarTitle(key, field)}</span>
      )}
      {(field?.kind === 'task' || field?.kind === 'comment') && (
        <>
          <StepButton field={field} down={false} />
          <StepButton field={field} down />
        </>
      )}
      <AlignButton fieldKey={key} />
      {field?.kind === 'pad' && (
        <button type="button" className="qm-ui ph-done ph-press quiet" onClick={() => padToTasks(field)}>
          {padText('keyboardBar.toTasks')}
        </button>
      )}
      <button
        type="button"
        className="qm-ui ph-done ph-press"
        data-kbar-done=""
        aria-label={translate('쓰기 완료')}
        onClick={finish}
      >
        {padText('keyboardBar.done')}
      </button>
    </div>
  )
}

function finish(): void {
  hapticFeedback.tap()
  endEdit()
}

/**
 * The edit is ended before the book is looked up and the question is put. Without a ready book
 * nothing is asked, but the writing has ended all the same.
 */
function padToTasks({ ns, id }: { ns: string; id: string }): void {
  finish()
  const bookId = readyBookId()
  if (bookId) askToTasks({ kind: 'pad', bookId, ns, id })
}

function StepButton({ field, down }: { field: FieldRef; down: boolean }) {
  // The selector gives a boolean, not the step itself: lineStep makes a new function on each call,
  // which would look like a change every time.
  const possible = usePlannerStore(() => lineStep(field, down) !== null)
  return (
    <TouchIconButton
      name={down ? 'chevronDown' : 'chevronUp'}
      size={16}
      weight="semibold"
      className="ph-kbar-step"
      label={translate(down ? '아랫줄 쓰기' : '윗줄 쓰기')}
      disabled={!possible}
      keep
      onClick={() => {
        hapticFeedback.tick()
        // The step is worked out again at the press, so it starts from the rows as they are now.
        // Where there is no line any more, nothing happens.
        lineStep(field, down)?.()
      }}
    />
  )
}

/**
 * The button is there only for a field that has an alignment. Its label names the alignment a
 * press leads to, its title the present one.
 */
function AlignButton({ fieldKey }: { fieldKey: string }) {
  const align = useAlignTarget(fieldKey)?.align
  if (!align) return null
  // Where each line of the picture begins, in a drawing 20 wide with a margin of 1. The line of
  // width 8 begins at 1 on the left, at (20 - 8) / 2 = 6 centred and at 19 - 8 = 11 on the right.
  const left: Record<LineAlign, (width: number) => number> = { l: () => 1, c: (w) => (20 - w) / 2, r: (w) => 19 - w }
  return (
    <button
      type="button"
      className="qm-ui ph-ib ph-press"
      data-kbar-align={align}
      aria-label={inkText(`align.${nextAlign(align)}`)}
      title={inkText(`align.${align}`)}
      onClick={() => applyAlignToTarget() && hapticFeedback.tick()}
    >
      <svg width={20} height={16} fill="currentColor" aria-hidden>
        {[18, 11, 15, 8].map((width, line) => (
          <rect key={line} x={left[align](width)} y={1 + 4 * line} width={width} height={2} rx={1} />
        ))}
      </svg>
    </button>
  )
}

/**
 * Functions, so that the texts are translated when the title is drawn and not once on loading.
 * Tasks have no entry because the bar shows their tools instead of a title.
 */
const titles: Partial<Record<FieldRef['kind'], () => string>> = {
  comment: () => 'COMMENT',
  memo: () => 'MEMO',
  note: () => translate('타임테이블 메모'),
  goal: () => translate('이번 주 목표'),
  motto: () => translate('하고 싶은 말'),
  dday: () => 'D-day',
  pad: () => padText('keyboardBar.pad'),
}

/**
 * A key that parses to a field takes its title from the table. The others are told apart by their
 * parts, from the particular names to the kind of sheet, and an unknown prefix gives an empty
 * title.
 */
function keyboardBarTitle(key: string, field: FieldRef | null): string {
  if (field) return titles[field.kind]?.() ?? ''
  // Missing parts become empty strings, so the tests below can run on them. The key 'ins|p1|task3'
  // gives the page 'p1' and the name 'task3', and so the title for a task list.
  const [prefix, page = '', name = ''] = key.split('|')
  // The line of a task for a day of the month lies at the top of the sheet, whichever day it is for.
  if (prefix === 'ma') return dayWithWeekday(name)
  if (prefix === 'wr' || (prefix === 'ins' && name === 'review')) return translate('한 주 돌아보기')
  if (prefix !== 'ins') return ''
  if (name === 'title') return translate('속지 제목')
  // Only d0 to d7 match; a name such as d10 goes on to the tests below.
  if (/^d[0-7]$/.test(name)) return translate('주간 계획')
  if (name.startsWith('task')) return translate('할 일 목록')
  const sheet = findInsertPage(plannerStore.getState().data, page)?.item
  // Beside its amount or category the item of a row may lie beyond the side of the screen.
  const item = sheet?.k === 'ledger' && /^l[ac]\d/.test(name) && sheet[`li${name.slice(2)}`]
  // In a ledger the names la3 and lc3 both look up li3, the item of the same row. A blank item
  // falls through to the name of the sheet's kind.
  if (typeof item === 'string' && item.trim()) return item
  // When the page isn't found in the planner, the insert that is shown stands in for its kind.
  const kind = sheet?.k ?? shownInsert()?.kind
  return isInsertKind(kind) && (name === 'text' || kind === 'ledger') ? insertKindName(kind) : translate('속지')
}
