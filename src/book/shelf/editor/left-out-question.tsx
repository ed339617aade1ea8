// Asks before a new period takes written pages out of sight.
import { type ReactNode, useState } from 'react'
import type { BookEntry } from '../../../core/records/types.ts'
import { leftOutBy, type PlannerValues } from '../../../core/shelf/planner-form.ts'
import { translate } from '../../../core/texts/translate.ts'
import { ConfirmDialog } from '../../../ui/adaptive.tsx'
import { askWrittenPages } from '../../../ui/state/written-days.ts'

/**
 * Turns a dialog into an answer that can be awaited. mayMove stores the title together with the
 * resolver of its promise, the dialog is drawn from that state, and its buttons settle the
 * promise. The caller must therefore render `question`, or mayMove would wait forever once it has
 * something to ask.
 */
interface Question {
  readonly title: string
  readonly answer: (isSure: boolean) => void
}

/** `mayMove` answers whether the planner gets that period; its `question` is shown by the dialog that wants to know. */
export function useLeftOutQuestion(): {
  readonly mayMove: (book: BookEntry, period: Pick<PlannerValues, 'start' | 'end'>) => Promise<boolean>
  readonly question: ReactNode
} {
  const [asked, setAsked] = useState<Question | null>(null)
  return {
    async mayMove(book, period) {
      const leftOut = leftOutBy(await askWrittenPages(book.id), book, period)
      // Nothing would go out of sight, so the period is granted without a dialog.
      if (!leftOut) return true
      const { days, spans, back } = leftOut
      // Only the first count that is not 0 is named, in the order days, spans, back. With 0 days,
      // 3 spans and 2 at the back, the question speaks of the 3.
      const title = days
        ? translate('적은 날 {n}일이 보이지 않게 돼요. 기간을 바꿀까요?', { n: days })
        : spans
          ? translate('주간·월간에 적은 {n}장이 보이지 않게 돼요. 기간을 바꿀까요?', { n: spans })
          : translate('책 끝에 쓴 속지 {n}장이 보이지 않게 돼요. 기간을 바꿀까요?', { n: back })
      const isSure = await new Promise<boolean>((answer) => setAsked({ title, answer }))
      // Takes the dialog away after either answer, before the caller goes on.
      setAsked(null)
      return isSure
    },
    question: asked && (
      <ConfirmDialog
        title={asked.title}
        message={translate('기록은 지워지지 않지만, 기간을 다시 넓히기 전까지는 그 장을 펼칠 수 없어요.')}
        confirmLabel={translate('기간 바꾸기')}
        cancelIsDefault
        onCancel={() => asked.answer(false)}
        onConfirm={() => asked.answer(true)}
      />
    ),
  }
}
