// The repeating tasks of the open planner. They are made on the pages; here they are changed and stopped.
import { useState } from 'react'
import { paletteColour } from '../../../core/page/colours.ts'
import type { DayKey, RepeatRule } from '../../../core/records/types.ts'
import type { RepeatingTask } from '../../../core/repeats/repeating-tasks.ts'
import { LIST_SEP } from '../../../core/repeats/rule-texts.ts'
import { isValidRepeatRule, nextOccurrences } from '../../../core/repeats/rules.ts'
import { repeatPreview, repeatSummary, repeatText } from '../../../core/repeats/texts.ts'
import { RepeatEditorBody, RepeatEditorSheet } from '../../../paper/repeats/editor.tsx'
import { inAccent } from '../../../paper/repeats/look.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { sendCommand } from '../../../ui/commands.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { SettingsSection } from '../../../ui/lists/setting-rows.tsx'
import { SwipeRow } from '../../../ui/lists/swipe-row.tsx'
import { DeskModal } from '../../../ui/overlays/dialogs.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { useToday } from '../../../ui/state/today.ts'
import { PerPlannerNote } from '../per-planner-note.tsx'
import './repeats.css'

/**
 * Lists the repeating tasks held in the mirror and lets each be changed or stopped. A row only
 * reports which action was asked for. The pane keeps that answer as an action and an id, and looks
 * the task up afresh in the current rules at each render, so a dialog works on the task as it
 * stands now. The rules are not edited here: changes leave as commands, and the list follows the
 * mirror. The days on which a task is gone come from the mirror too, and serve both the preview in
 * a row and the editor.
 */
export function RepeatPane() {
  const rules = useMirror((mirror) => mirror.repeatRules)
  const { accent } = paletteColour(useMirror((mirror) => mirror.defaultTheme))
  const today = useToday()
  // One value holds both the kind of dialog and its task, so the editor and the stop question
  // cannot be open together.
  const [open, setOpen] = useState<{ what: 'edit' | 'stop'; id: string } | null>(null)
  const close = () => setOpen(null)
  // With nothing open the id compared is undefined, no rule matches, and neither dialog is drawn.
  const chosen = rules.find(({ id }) => id === open?.id)
  // Stopped in the planner window meanwhile; its dialog must not return with an undo there.
  if (open && !chosen) close()
  return (
    <div {...inAccent(accent, 'rp-list')}>
      <SettingsSection
        title={repeatText('listTitle')}
        trailing={rules.length || null}
        action={isTouchForm() && <PerPlannerNote />}
        footer={repeatText('footnote')}
      >
        {rules.length === 0 && (
          <KitRow>
            <Badge />
            <KitRowText title={repeatText('empty')} detail={repeatText('emptyDetail')} />
          </KitRow>
        )}
        {rules.map((task) => (
          <RuleRow key={task.id} task={task} today={today} ask={(what) => setOpen({ what, id: task.id })} />
        ))}
      </SettingsSection>
      {chosen && open?.what === 'edit' && <RuleEditor task={chosen} today={today} accent={accent} onClose={close} />}
      {chosen && open?.what === 'stop' && (
        <ConfirmDialog
          danger
          cancelIsDefault
          title={repeatText('stopTitle')}
          message={repeatText('stopListDetail')}
          confirmLabel={repeatText('stop')}
          onCancel={close}
          onConfirm={() => {
            // The command is not awaited: the dialog closes at once, whatever becomes of it.
            sendCommand('repeat.stop', { id: chosen.id })
            close()
          }}
        />
      )}
    </div>
  )
}

const Badge = () => (
  <span className="rp-badge">
    <KitIcon name="refresh" size={15} />
  </span>
)

interface RuleProps {
  readonly task: RepeatingTask
  readonly today: DayKey
}

/**
 * Gives a test for the days on which this task is gone. A task without an entry has no list at
 * all, and the comparison with true turns that undefined into a plain false.
 */
function useIsGone(id: string): (day: DayKey) => boolean {
  const days = useMirror(({ stats }) => stats.repeatsGone?.[id])
  return (day) => days?.includes(day) === true
}

function RuleRow({ task: { id, text, rule }, today, ask }: RuleProps & { ask: (what: 'edit' | 'stop') => void }) {
  const name = text || repeatText('untitled')
  const summary = repeatSummary(rule, today)
  const isGone = useIsGone(id)
  // Only one day is asked for, and the test turns down days that are gone, so a removed day is not
  // announced as the next one. The result can be empty; then the detail is the summary alone,
  // without a separator.
  const next = nextOccurrences(rule, today, 1, (day) => !isGone(day))
  const remove = repeatText('removeNamed', { name })
  const words = (
    <>
      <Badge />
      <KitRowText title={name} detail={next.length ? summary + LIST_SEP + repeatPreview(next, today) : summary} />
    </>
  )
  // In the touch forms the row itself opens the editor and removal sits behind a swipe. A rule
  // that fails the validity check gets neither chevron nor tap, but it can still be removed.
  if (isTouchForm())
    return (
      <SwipeRow
        fullSwipe={false}
        actions={[{ label: repeatText('remove'), spoken: remove, onAction: () => ask('stop') }]}
      >
        <KitRow
          label={`${name}, ${summary}`}
          {...(isValidRepeatRule(rule) && { chevron: true, onClick: () => ask('edit') })}
        >
          {words}
        </KitRow>
      </SwipeRow>
    )
  return (
    <KitRow>
      {words}
      <KitButton small onClick={() => ask('edit')}>
        {repeatText('edit')}
      </KitButton>
      <KitButton small kind="icon" icon="trash" title={remove} onClick={() => ask('stop')} />
    </KitRow>
  )
}

function RuleEditor({ task, today, accent, onClose }: RuleProps & { accent: string; onClose: () => void }) {
  // Sends the whole new rule under the id of the stored task, then closes without waiting for a
  // result.
  const onSubmit = (rule: RepeatRule) => {
    sendCommand('repeat.update', { id: task.id, rule })
    onClose()
  }
  const isGone = useIsGone(task.id)
  const editor = { day: today, title: task.text, stored: task, accent, isGone, onSubmit, onCancel: onClose }
  if (isTouchForm()) return <RepeatEditorSheet {...editor} />
  // The dialog frame gets onClose besides the editor's own onCancel, so closing the frame and
  // cancelling end the same way.
  return (
    <DeskModal label={repeatText('editorTitle')} width={340} onClose={onClose}>
      <RepeatEditorBody {...editor} />
    </DeskModal>
  )
}
