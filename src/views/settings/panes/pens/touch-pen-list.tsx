// The pens of the planner as rows of the touch forms.
import { useCallback, useRef, useState } from 'react'
import { MAX_CATEGORIES } from '../../../../core/pens/pens.ts'
import type { Category } from '../../../../core/records/types.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { ColourField, PenSwatch } from '../../../../paper/pens/pen-art.tsx'
import { GlassButton, TouchIconButton } from '../../../../ui/controls/buttons.tsx'
import { KeyCap } from '../../../../ui/controls/keys.tsx'
import { Switch } from '../../../../ui/controls/switches.tsx'
import { Icon } from '../../../../ui/icons/icon.tsx'
import { nowMs } from '../../../../ui/input/motion.ts'
import { ActionRow, Footer, Group, SectionHead } from '../../../../ui/lists/grouped.tsx'
import { rowMoveMenu } from '../../../../ui/lists/row-drag.ts'
import { PopupMenu } from '../../../../ui/overlays/menus.tsx'
import { useSettingsAction } from '../../action-slot.ts'
import { PerPlannerNote } from '../../per-planner-note.tsx'
import { addPenTitle, type PenListProps } from './pen-edits.ts'
import { addPenAndName, KEYED_PENS, PendingChoice, PenNameField } from './pen-list.tsx'
import { useRowDrag } from './use-row-drag.ts'

/** The click that the browser sends after a drag opens no menu. */
const CLICK_AFTER_DRAG_MS = 400

/**
 * Shows the pens from `edits` and changes them through it, except that removal is left to
 * `onRemove`. Editing mode adds the minus buttons and puts a handle where the number key stands. A
 * handle offers two ways to reorder, dragging it or choosing from the menu that a click opens, and
 * both end in edits.move with a pen id and a number of places.
 */
export function TouchPenList({ edits, onRemove }: PenListProps) {
  const { pens, pending } = edits
  const [editing, setEditing] = useState(false)
  // Where the menu opens, in window coordinates, and the index of the pen it moves.
  const [menu, setMenu] = useState<{ x: number; y: number; index: number } | null>(null)
  // A ref, since a change needs no new render. Starting at -Infinity makes the elapsed time
  // infinite, so a click before the first drag is let through.
  const draggedAt = useRef(-Infinity)
  // Movement of 5 pixels is still a press, 6 start a drag. With makesRoom false the other rows
  // stand still and only the dragged one follows. The row height is measured on the element with
  // data-pen-row, so that attribute must stay on the row.
  const drag = useRowDrag(pens.length, {
    slop: 6,
    makesRoom: false,
    onMove(index, delta) {
      // Set on pointer-up, before the browser sends its click, so that the click handler can see
      // it.
      draggedAt.current = nowMs()
      edits.move(pens[index]!.id, delta)
    },
  })
  // The button is handed to the settings action slot instead of being drawn below. useCallback
  // keeps the function the same between renders until `editing` changes; without that dependency
  // the button would keep its old label and set the same value again.
  useSettingsAction(
    useCallback(
      () => (
        <GlassButton strong={editing} onClick={() => setEditing(!editing)}>
          {editing ? translate('완료') : translate('편집')}
        </GlassButton>
      ),
      [editing],
    ),
  )
  // Disables the add row and makes its label the text from addPenTitle.
  const isFull = pens.length >= MAX_CATEGORIES
  // Drawn only in editing mode. The `true` tells useRowDrag that the press comes from a handle;
  // the handle is itself a button, and a press on a button would otherwise not start a drag.
  const handle = (pen: Category, index: number) => (
    <button
      {...drag.handlers(index, true)}
      type="button"
      className="qm-ui pp-handle"
      aria-label={translate('‘{name}’ 순서 바꾸기', { name: pen.name })}
      onClick={(event) => {
        // After a move at 1000 ms, a click at 1200 ms is ignored, while one at 1500 ms opens the
        // menu.
        if (nowMs() - draggedAt.current < CLICK_AFTER_DRAG_MS) return
        // The menu is anchored at the lower right corner of the handle, not at the pointer, so the
        // place does not depend on where the handle was hit.
        const { right, bottom } = event.currentTarget.getBoundingClientRect()
        setMenu({ x: right, y: bottom, index })
      }}
    >
      <Icon name="grip" font={18} />
    </button>
  )
  return (
    <section>
      <SectionHead
        title={translate('펜 목록 · {n} / {MAX_CATEGORIES}', { n: pens.length, MAX_CATEGORIES })}
        action={<PerPlannerNote />}
      />
      <Group>
        {pens.map((pen, index) => {
          // Lays a change that still waits for its answer over the stored pen. With a pending hex
          // the swatch shows the new colour, while the name stays the stored one. Labels and the
          // total time switch use `pen` itself, as that switch writes directly.
          const shown = { ...pen, ...pending[pen.id] }
          return (
            <div key={pen.id} data-pen-row={pen.id} className="pp-touch" style={drag.style(index)}>
              <div className="pp-touch-row">
                {editing && (
                  <TouchIconButton
                    name="minusCircleFill"
                    size={20}
                    className="pp-minus"
                    disabled={pens.length === 1}
                    label={
                      pens.length === 1
                        ? translate('형광펜은 적어도 하나는 있어야 해요')
                        : translate('‘{name}’ 형광펜 지우기', { name: pen.name })
                    }
                    onClick={() => onRemove(pen)}
                  />
                )}
                <ColourField
                  hex={shown.hex}
                  title={translate('색 바꾸기')}
                  label={translate('{name} 색 바꾸기', { name: pen.name })}
                  onChange={(hex) => edits.change(pen, { hex })}
                />
                <div className="pp-touch-words">
                  <div>
                    <PenSwatch hex={shown.hex} width={38} height={13} />
                    <PenNameField edits={edits} pen={pen} shown={shown.name} index={index} />
                  </div>
                  <div className={pen.counts ? '' : 'off'}>
                    <span>{translate('TOTAL TIME 에 포함')}</span>
                    <Switch
                      on={pen.counts}
                      label={translate('{name}: TOTAL TIME 에 포함', { name: pen.name })}
                      onChange={(counts) => edits.write(pen.id, { counts })}
                    />
                  </div>
                </div>
                {editing
                  ? handle(pen, index)
                  : index < KEYED_PENS && (
                      <span aria-label={translate('키보드 {0}', { 0: index + 1 })}>
                        <KeyCap label={String(index + 1)} />
                      </span>
                    )}
              </div>
              {pending[pen.id] && <PendingChoice edits={edits} pen={pen} />}
            </div>
          )
        })}
        <ActionRow
          icon="plusCircleFill"
          disabled={isFull}
          label={isFull ? addPenTitle(pens.length) : translate('형광펜 추가')}
          onClick={() => void addPenAndName(edits)}
        />
      </Group>
      <Footer>
        {translate(
          '편집을 눌러 순서를 바꿔요. 위에서부터 일곱 개는 키보드 숫자 1–7 로 고를 수 있어요. TOTAL TIME 에 포함하지 않은 펜(개인, 휴식 같은)은 하루 합계에서 빠져요.',
        )}
      </Footer>
      {menu && (
        <PopupMenu
          x={menu.x}
          y={menu.y}
          items={rowMoveMenu(menu.index, pens.length, (delta) => edits.move(pens[menu.index]!.id, delta))}
          onClose={() => setMenu(null)}
        />
      )}
    </section>
  )
}
