// What is said of a task that stands in several planners.
import { textTable } from '../texts/text-table.ts'

/**
 * Pairs Korean with English, and some entries are pieces of one sentence. In removeNote, {task}
 * suits thisTask or thatTask, and {planners} suits others or otherNamed: “This task is also
 * written in other planners.” Korean needs a particle after the task, which thisTask already ends
 * with and thatTask takes through {josa}, so removeNote adds none itself; English has no such
 * slot. The promise in note that highlighters and rows stay separate matches writeSettledTask,
 * which writes neither cat nor row.
 */
export const sharedTaskText = textTable({
  menu: ['다른 플래너에도…', 'Add to other planners…'],
  title: ['다른 플래너에도 적기', 'Add to other planners'],
  note: [
    '글과 체크 표시(○△×→)는 모든 플래너에서 같이 바뀌어요. 형광펜과 줄은 플래너마다 따로예요.',
    'Text and marks (○△×→) stay the same in every planner. Highlighters and rows stay per planner.',
  ],
  done: ['완료', 'Done'],
  period: ['기간 밖', 'Outside its dates'],
  hidden: ['생략한 날', 'Skipped day'],
  noPage: ['할 일이 보이는 쪽이 없어요', 'None of its pages shows tasks'],
  unreadable: ['열 수 없는 플래너', 'Can’t open this planner'],
  unlinked: ['같은 할 일이 연결 없이 있어요', 'Already has this task, unlinked'],
  sharing: ['같이 쓰는 중', 'Shared'],
  leaving: ['완료를 누르면 이 플래너에서만 빼요', 'Done removes it from this planner only'],
  none: [
    '다른 플래너가 없어요. 설정 › 플래너에서 새 플래너를 만들 수 있어요.',
    'There are no other planners. You can make one in Settings › Planners.',
  ],
  untitled: ['이름 없는 플래너', 'Untitled planner'],
  askTitle: ['다른 플래너에도 있는 할 일이에요', 'This task is in other planners too'],
  onlyHere: ['이 플래너에서만 빼기', 'Remove from this planner only'],
  everywhere: ['모든 플래너에서 지우기', 'Delete from all planners'],
  cancel: ['취소', 'Cancel'],
  dotsPrefix: ['다른 플래너에도 있어요', 'Also in'],
  thisTask: ['이 할 일은', 'This task'],
  thatTask: ['‘{task}’{josa}', '‘{task}’'],
  others: ['다른 플래너', 'other planners'],
  otherNamed: ['다른 플래너({names})', 'other planners ({names})'],
  removeNote: [
    '{task} {planners}에도 적혀 있어요. 이 플래너에서만 빼면 다른 플래너에는 그대로 남아요.',
    '{task} is also written in {planners}. Removing it from this planner leaves it in the others.',
  ],
})
