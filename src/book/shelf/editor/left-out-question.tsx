// Asks before a new period takes written pages out of sight.
import { translate } from '../../../core/texts/translate.ts'
import { ConfirmDialog } from '../../../ui/adaptive.tsx'

interface LeftOutQuestionProps {
  /** So many written days, and pages at the back of the book. */
  readonly days: number
  readonly back: number
  readonly onAnswer: (isSure: boolean) => void
}

export const LeftOutQuestion = ({ days, back, onAnswer }: LeftOutQuestionProps) => (
  <ConfirmDialog
    title={
      days > 0
        ? translate('적은 날 {n}일이 보이지 않게 돼요. 기간을 바꿀까요?', { n: days })
        : translate('책 끝에 쓴 속지 {n}장이 보이지 않게 돼요. 기간을 바꿀까요?', { n: back })
    }
    message={translate('기록은 지워지지 않지만, 기간을 다시 넓히기 전까지는 그 장을 펼칠 수 없어요.')}
    confirmLabel={translate('기간 바꾸기')}
    cancelIsDefault
    onCancel={() => onAnswer(false)}
    onConfirm={() => onAnswer(true)}
  />
)
