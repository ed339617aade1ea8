// Asks before a new period takes written pages out of sight.
import { translate } from '../../../core/texts/translate.ts'
import { ConfirmDialog } from '../../../ui/adaptive.tsx'

interface LeftOutQuestionProps {
  /** So many written days. */
  readonly days: number
  readonly onAnswer: (isSure: boolean) => void
}

export const LeftOutQuestion = ({ days, onAnswer }: LeftOutQuestionProps) => (
  <ConfirmDialog
    title={translate('적은 날 {n}일이 보이지 않게 돼요. 기간을 바꿀까요?', { n: days })}
    message={translate('기록은 지워지지 않지만, 기간을 다시 넓히기 전까지는 그 장을 펼칠 수 없어요.')}
    confirmLabel={translate('기간 바꾸기')}
    cancelIsDefault
    onCancel={() => onAnswer(false)}
    onConfirm={() => onAnswer(true)}
  />
)
