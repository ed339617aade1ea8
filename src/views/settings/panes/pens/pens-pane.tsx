// The pane about highlighter pens: the sets, the pens of the open planner, and how tasks follow them.
import { useState } from 'react'
import type { Category } from '../../../../core/records/types.ts'
import { groupPensText } from '../../../../core/tasks/row-texts.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { useMirror } from '../../../../store/shared/mirror.ts'
import { featureOn } from '../../../../store/shared/features.ts'
import { ConfirmDialog, KitFooter, KitRow, KitRowText, KitSection, KitSwitch } from '../../../../ui/adaptive.tsx'
import { sendCommand } from '../../../../ui/commands.ts'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { usePenEdits } from './pen-edits.ts'
import { PenList } from './pen-list.tsx'
import { PenSetLibrary } from './set-library.tsx'
import { TouchPenList } from './touch-pen-list.tsx'
import './pens-pane.css'

export function PensPane() {
  // Called once here, so the list and the dialog go by the same answer about which pens are used.
  // Until that answer comes each pen counts as used, and the dialog then speaks of painted cells
  // that stay.
  const edits = usePenEdits()
  // The bin or menu of a row just puts its pen here, which opens the dialog. Nothing is removed
  // before the person confirms, and cancelling sets it back to null.
  const [leaving, setLeaving] = useState<Category | null>(null)
  // Both lists take the same props, so the form changes the layout and not what an edit does.
  const List = isTouchForm() ? TouchPenList : PenList
  return (
    <div className="pp-pane">
      {featureOn('penSets') && <PenSetLibrary pens={edits.pens} />}
      <List edits={edits} onRemove={setLeaving} />
      <GroupPensOption />
      {leaving && (
        <ConfirmDialog
          danger
          title={translate('‘{name}’ 형광펜을 지울까요?', { name: leaving.name })}
          message={
            edits.isUsed(leaving.id)
              ? translate('펜은 목록에서 빠지지만, 이미 칠한 칸 · 할 일 · 통계는 그 색 그대로 남아요.')
              : translate('아직 이 펜으로 칠한 칸이나 할 일이 없어요.')
          }
          confirmLabel={translate('지우기')}
          onCancel={() => setLeaving(null)}
          onConfirm={() => {
            edits.remove(leaving.id)
            setLeaving(null)
          }}
        />
      )}
    </div>
  )
}

function GroupPensOption() {
  // The switch keeps no state of its own: a click sends a command, and it moves once the mirror
  // brings the new value.
  const on = useMirror((mirror) => mirror.groupPens)
  return (
    <section>
      <KitSection>
        <KitRow last>
          <KitRowText title={groupPensText('title')} />
          <KitSwitch
            on={on}
            label={groupPensText('title')}
            onChange={(next) => sendCommand('prefs.groupPens.set', { on: next })}
          />
        </KitRow>
      </KitSection>
      <KitFooter>{groupPensText('note')}</KitFooter>
    </section>
  )
}
