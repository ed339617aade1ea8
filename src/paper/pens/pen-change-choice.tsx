// Asks what becomes of the days that a pen has painted, when its name or colour changes.

import { translate } from '../../core/texts/translate.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { AlertDialog } from '../../ui/overlays/sheet.tsx'
import './pens.css'

/**
 * Nothing is decided or stored in here: a press only calls back, and the caller settles the
 * change. The title names the pen where the question could be taken for that of another one.
 */
interface PenChangeChoiceProps {
  readonly title?: string
  readonly onForward: () => void
  readonly onAll: () => void
  readonly onCancel: () => void
}

/**
 * A function rather than a constant, so that the texts are looked up at each render instead of
 * once on import, and both forms ask in the same words.
 */
const texts = () => ({
  question: translate('이미 칠한 칸은 어떻게 할까요?'),
  help: translate('앞으로만 바꾸면 지난 칸 · 할 일은 예전 이름과 색 그대로 남아요.'),
  forward: translate('앞으로만 바꾸기'),
  all: translate('지난 기록까지 바꾸기'),
  cancel: translate('취소'),
})

export function PenChangeChoice({ title, onForward, onAll, onCancel }: PenChangeChoiceProps) {
  const { question, help, forward, all, cancel } = texts()
  return (
    <div className="pn-choice" role="group" aria-label={question}>
      {title && <strong>{title}</strong>}
      <p>{question}</p>
      <small>{help}</small>
      <div>
        <KitButton small kind="primary" onClick={onForward}>
          {forward}
        </KitButton>
        <KitButton small onClick={onAll}>
          {all}
        </KitButton>
        <KitButton small kind="plain" onClick={onCancel}>
          {cancel}
        </KitButton>
      </div>
    </div>
  )
}

/** The same over the paper of a touch form. */
export function PenChangeAlert({
  title,
  onAway,
  onForward,
  onAll,
  onCancel,
}: PenChangeChoiceProps & { readonly onAway: () => void }) {
  // Going away is not the same as cancelling: the popover host answers onAway by changing the pen
  // from now on, with a notice, while onCancel drops the change altogether.
  const { question, help, forward, all, cancel } = texts()
  return (
    <AlertDialog
      title={question}
      message={
        <>
          <strong>{title}</strong>
          <br />
          {help}
        </>
      }
      onCancel={onAway}
      actions={[
        { label: forward, kind: 'primary', onClick: onForward },
        { label: all, kind: 'tinted', onClick: onAll },
        { label: cancel, kind: 'cancel', onClick: onCancel },
      ]}
    />
  )
}
