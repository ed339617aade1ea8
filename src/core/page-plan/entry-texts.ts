// The rows and buttons that lead to arranging a planner. They are apart from the wizard's texts, which load with the wizard.
import { textTable } from '../texts/text-table.ts'

export const composeEntryText = textTable({
  name: ['플래너 구성하기', 'Arrange Planner'],
  menu: ['플래너 구성하기…', 'Arrange Planner…'],
  section: ['속지 · 구성', 'Pages & Layout'],
  rowDetail: ['1주 · 1달 구성 보기 · 주말 · 하루 묶음', 'Week and month pages · weekends · the pages of a day'],
  cover: ['표지 제목 · 무늬', 'Cover Title & Pattern'],
  coverDetail: ['제목 글씨체 · 자리 · 부제 · 무늬 · 스티커', 'Title font · position · subtitle · pattern · stickers'],
  decorate: ['꾸미기…', 'Decorate…'],
  notOpen: ['펼친 플래너만 구성할 수 있어요', 'Only the open planner can be arranged'],
  openAndCompose: ['펼치고 구성하기', 'Open and Arrange'],
  paneSubtitle: [
    '주말을 끄고, 일간 장 사이에 일기 · 주간 계획 · 정리 같은 속지를 끼워요. 플래너마다 따로 있어요.',
    'Turn off weekends, and slip inserts such as a diary or a week plan in between the daily pages. Each planner has its own.',
  ],
})
