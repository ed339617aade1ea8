// Says in the list of panes that a changed pen waits for the answer about its past, which the planner window may ask unseen.
import { translate } from '../../../../core/texts/translate.ts'
import { usePenChanges } from '../../../../paper/pens/kept-changes.ts'
import { useMirror } from '../../../../store/shared/mirror.ts'
import { NoticeDot } from '../../../../ui/controls/notice-dot.tsx'

export function PenQuestionDot() {
  const pens = useMirror((mirror) => mirror.categories)
  const changes = usePenChanges(useMirror((mirror) => mirror.activeId))
  return pens.some(({ id }) => changes[id]) ? <NoticeDot label={translate('이미 칠한 칸은 어떻게 할까요?')} /> : null
}
