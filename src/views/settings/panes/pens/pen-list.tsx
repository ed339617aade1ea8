// The pens of the planner as rows of the desktop window.
import { type MouseEvent, useState } from 'react'
import { MAX_PEN_NAME } from '../../../../core/pens/new-pen.ts'
import { MAX_CATEGORIES } from '../../../../core/pens/pens.ts'
import type { Category } from '../../../../core/records/types.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { ColourField, PenSwatch } from '../../../../paper/pens/pen-art.tsx'
import { PenChangeChoice } from '../../../../paper/pens/pen-change-choice.tsx'
import { KitTextField } from '../../../../ui/adaptive.tsx'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { FlatKeyCap } from '../../../../ui/controls/keys.tsx'
import { addAndName, useIsNamedNow } from '../../../../ui/controls/named-row.ts'
import { FlatCheck } from '../../../../ui/controls/switches.tsx'
import { isEditableTarget } from '../../../../ui/input/focus.ts'
import { FlatCard, FlatFooter, FlatSectionHead } from '../../../../ui/lists/grouped.tsx'
import { openWindowMenu } from '../../../../ui/overlays/window-menu.ts'
import { addPenTitle, type PenEdits, type PenListProps } from './pen-edits.ts'
import { useRowDrag } from './use-row-drag.ts'

/** The number keys choose the first pens. */
export const KEYED_PENS = 7

/**
 * The key that ties a new pen to its name field. addPenAndName hands it out and PenNameField asks
 * for it through useIsNamedNow, so both must build it here or the new row would not be recognised.
 */
const rowOf = (id: number) => `pen ${id}`

export const addPenAndName = (edits: PenEdits): Promise<void> =>
  addAndName(async () => {
    // A null id means the pen was not added, so there is no row to name. Otherwise the name goes
    // through write and not change: a pen this new has no painted past to ask about.
    const id = await edits.add()
    return id === null ? null : { id: rowOf(id), rename: (name) => edits.write(id, { name }) }
  })

export function PenList({ edits, onRemove }: PenListProps) {
  const { pens, pending } = edits
  // The drag works with positions and the commands with ids, so onMove looks the id up in the list
  // as it was at this render. The handlers go to the inner row and not to the wrapper, which keeps
  // the question below a pen outside the part that starts a drag.
  const drag = useRowDrag(pens.length, {
    slop: 4,
    makesRoom: true,
    onMove: (index, delta) => edits.move(pens[index]!.id, delta),
  })
  return (
    <section>
      <FlatSectionHead
        title={translate('펜 목록')}
        trailing={`${pens.length}/${MAX_CATEGORIES}`}
        action={
          <KitButton
            small
            icon="plus"
            disabled={pens.length >= MAX_CATEGORIES}
            title={addPenTitle(pens.length)}
            onClick={() => void addPenAndName(edits)}
          >
            {translate('형광펜 추가')}
          </KitButton>
        }
      />
      <FlatCard>
        <div className={drag.dragging ? 'pp-list dragging' : 'pp-list'}>
          {pens.map((pen, index) => (
            <div
              key={pen.id}
              data-pen-row={pen.id}
              className={drag.isDragged(index) ? 'pp-row dragged' : 'pp-row'}
              style={drag.style(index)}
            >
              <PenListRow
                {...{ edits, pen, index, onRemove }}
                place={drag.placeOf(index)}
                handlers={drag.handlers(index)}
              />
              {pending[pen.id] && <PendingChoice edits={edits} pen={pen} />}
            </div>
          ))}
        </div>
      </FlatCard>
      <FlatFooter>
        {translate(
          '줄을 끌거나 ↑ ↓ 로 순서를 바꿔요 (줄을 오른쪽 클릭해 ‘위로 옮기기 · 아래로 옮기기’ 도 돼요). 숫자 키 1–7 은 위에서부터 일곱 개의 펜을, E 는 지우개를 골라요 (타임테이블 칠하기). 할 일의 분류는 펜을 고르지 않아도 돼요 — 다 쓴 뒤 할 일 왼쪽 칸(주간은 왼쪽 색 막대)을 눌러 고르고, 끝낸(○) 일에 그 색 형광펜이 그어져요. TOTAL TIME 에 포함하지 않은 펜(개인, 휴식 같은)은 하루 합계에서 빠져요. 팔레트의 펜을 두 번 눌러도 이름과 색을 바꿀 수 있어요.',
        )}
      </FlatFooter>
    </section>
  )
}

interface RowProps extends PenListProps {
  readonly pen: Category
  /**
   * Unlike place, index is the position in the pens as they are stored. The move buttons, the menu
   * and the label of the name field go by it.
   */
  readonly index: number
  /** Where the row stands while the list is being put in order. */
  readonly place: number
  readonly handlers: object
}

function PenListRow({ edits, pen, index, place, handlers, onRemove }: RowProps) {
  const { pens } = edits
  // A waiting name or colour is laid over the stored one, so the row shows what was asked for
  // before it is decided. The stored pen itself is kept beside it, because cancelling sends its
  // name and hex back.
  const shown = { ...pen, ...edits.pending[pen.id] }
  // The first pen can't go up, the last can't go down, and a sole pen can't be removed. The
  // buttons and the menu both follow these three.
  const [isFirst, isLast, isOnly] = [index === 0, index === pens.length - 1, pens.length === 1]

  const openMenu = (event: MouseEvent) => {
    // This must come before preventDefault: a right click inside the name field then keeps the
    // menu of the text field, with no pen menu over it.
    if (isEditableTarget(event.target)) return
    event.preventDefault()
    const { clientX: x, clientY: y } = event
    void openWindowMenu(
      [
        { label: translate('위로 옮기기'), enabled: !isFirst, run: () => edits.move(pen.id, -1) },
        { label: translate('아래로 옮기기'), enabled: !isLast, run: () => edits.move(pen.id, 1) },
        { type: 'separator' },
        { label: translate('지우기…'), enabled: !isOnly, danger: true, run: () => onRemove(pen) },
      ],
      { x, y },
    )
  }
  // The key cap follows place, so its number changes while a row is dragged. Place 6 shows 7, and
  // place 7 is hidden because just seven pens have a key. Hiding by visibility keeps the column,
  // so the swatches stay in line.
  return (
    <div className="pp-pen" {...handlers} onContextMenu={openMenu}>
      <span className="pp-grip" title={translate('끌어서 순서 바꾸기')} aria-hidden>
        ≡
      </span>
      <KitButton
        small
        kind="icon"
        icon="chevronUp"
        title={translate('위로 옮기기')}
        disabled={isFirst}
        onClick={() => edits.move(pen.id, -1)}
      />
      <KitButton
        small
        kind="icon"
        icon="chevronDown"
        title={translate('아래로 옮기기')}
        disabled={isLast}
        onClick={() => edits.move(pen.id, 1)}
      />
      <span
        className="pp-key"
        style={{ visibility: place < KEYED_PENS ? undefined : 'hidden' }}
        title={translate('숫자 키 {0}: 이 펜 고르기', { 0: place + 1 })}
      >
        <FlatKeyCap compact label={String(place + 1)} />
      </span>
      <PenSwatch hex={shown.hex} />
      <PenNameField edits={edits} pen={pen} shown={shown.name} index={index} />
      <FlatCheck
        on={pen.counts}
        label={translate('TOTAL TIME 에 포함')}
        title={translate('켜면 이 펜으로 칠한 시간이 하루 TOTAL TIME 에 더해져요')}
        onChange={(counts) => edits.write(pen.id, { counts })}
      />
      <ColourField
        hex={shown.hex}
        title={translate('색 바꾸기')}
        label={translate('{name} 색', { name: pen.name })}
        onChange={(hex) => edits.change(pen, { hex })}
      />
      <KitButton
        small
        kind="icon"
        icon="trash"
        title={isOnly ? translate('형광펜은 적어도 하나는 있어야 해요') : translate('이 형광펜 지우기')}
        disabled={isOnly}
        onClick={() => onRemove(pen)}
      />
    </div>
  )
}

interface NameFieldProps {
  readonly edits: PenEdits
  readonly pen: Category
  readonly shown: string
  readonly index: number
}

/** A pen in use takes its name when the field is left: each letter would ask what becomes of the past. */
export function PenNameField({ edits, pen, shown, index }: NameFieldProps) {
  // Used as the key of the field. Raising it mounts a new field, which starts from the stored
  // value and drops the blank text the old one still holds.
  const [fills, setFills] = useState(0)
  const isNamed = useIsNamedNow(rowOf(pen.id))
  return (
    <KitTextField
      key={fills}
      autoFocus={isNamed}
      selects
      value={shown}
      live={!edits.isUsed(pen.id)}
      maxLength={MAX_PEN_NAME}
      placeholder={translate('이름')}
      label={translate('형광펜 {0} 이름', { 0: index + 1 })}
      onCommit={(name) => name.trim() && edits.change(pen, { name })}
      onBlur={(name) => {
        // onCommit passes over a blank name, so it is dealt with here, on leaving the field. The
        // pen is then named by its row, without a question: the third row has index 2 and gets
        // number 3. A name with letters in it needs nothing more.
        if (name.trim()) return
        edits.write(pen.id, { name: translate('형광펜 {0}', { 0: index + 1 }) })
        setFills(fills + 1)
      }}
    />
  )
}

/** The question opens under its pen's row, which may be the last one in view. */
const reveal = (question: HTMLElement | null) => void question?.scrollIntoView({ block: 'nearest' })

/**
 * Forward and all send the waiting patch with that scope, and null takes it back. The ref is a
 * function of the module, so React calls it on mounting and unmounting and not at each render;
 * made inline, it would scroll the list again whenever the row is drawn. On unmounting it gets
 * null, hence its optional call.
 */
export function PendingChoice({ edits, pen }: { edits: PenEdits; pen: Category }) {
  return (
    <div ref={reveal} className="pp-pending">
      <PenChangeChoice
        onForward={() => edits.decide(pen, 'forward')}
        onAll={() => edits.decide(pen, 'all')}
        onCancel={() => edits.decide(pen, null)}
      />
    </div>
  )
}
