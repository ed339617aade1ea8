// Asks what becomes of the days that a pen has painted, when its name or colour changes.

import { translate } from '../../core/texts/translate.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import './pens.css'

interface PenChangeChoiceProps {
  readonly title?: string
  readonly onForward: () => void
  readonly onAll: () => void
  readonly onCancel: () => void
}

export function PenChangeChoice({ title, onForward, onAll, onCancel }: PenChangeChoiceProps) {
  const question = translate('이미 칠한 칸은 어떻게 할까요?')
  return (
    <div className="pn-choice" role="group" aria-label={question}>
      {title && <strong>{title}</strong>}
      <p>{question}</p>
      <small>{translate('앞으로만 바꾸면 지난 칸 · 할 일은 예전 이름과 색 그대로 남아요.')}</small>
      <div>
        <KitButton small kind="primary" onClick={onForward}>
          {translate('앞으로만 바꾸기')}
        </KitButton>
        <KitButton small onClick={onAll}>
          {translate('지난 기록까지 바꾸기')}
        </KitButton>
        <KitButton small kind="plain" onClick={onCancel}>
          {translate('취소')}
        </KitButton>
      </div>
    </div>
  )
}
