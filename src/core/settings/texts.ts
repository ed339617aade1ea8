// What the settings say around their panes.
import { textTable } from '../texts/text-table.ts'

/**
 * The `Touch` variants differ in more than length: `blockedTouch` names the section “Data &
 * Backup” where `blocked` says “Data”, so each must match the menu it sends the reader to.
 * `onlyOpen` and `onlyOpenTouch` need `{name}` from the caller. The line breaks in `onlyOpenHelp`
 * part its three sentences, in both languages alike.
 */
export const settingsText = textTable({
  list: ['설정 항목', 'Settings'],
  manage: ['플래너 관리…', 'Manage Planners…'],
  connecting: ['플래너 창과 연결하는 중이에요…', 'Connecting to the planner window…'],
  blocked: [
    '플래너 파일을 읽지 못해서 지금은 고칠 수 없어요. 원본은 그대로 두었어요. ‘데이터’에서 자동 백업을 확인해 보세요.',
    'The planner file couldn’t be read, so nothing can be changed right now. The original was left as it is. Check the automatic backups under “Data”.',
  ],
  blockedTouch: [
    '플래너 파일을 읽지 못해서 지금은 고칠 수 없어요. 원본은 그대로 두었어요. ‘데이터와 백업’에서 자동 백업을 확인해 보세요.',
    'The planner file couldn’t be read, so nothing can be changed right now. The original was left as it is. Check the automatic backups under “Data & Backup”.',
  ],
  failed: [
    '이 설정을 보여 주지 못했어요. 다른 항목은 그대로 쓸 수 있어요.',
    'These settings couldn’t be shown. The other sections still work.',
  ],
  onlyOpen: ['지금 펼친 ‘{name}’에만 적용돼요', 'Applies only to the open planner, “{name}”'],
  onlyOpenTouch: ['‘{name}’에만 적용돼요', 'Only for “{name}”'],
  onlyOpenHelp: [
    '플래너마다 형광펜, 기본 컬러, D-day 가 따로 있어요.\n새 플래너는 지금 쓰는 형광펜과 기본 컬러를 이어받아요.\n다른 플래너를 펼치면 그 플래너의 설정이 보여요.',
    'Each planner has its own highlighters, default color and D-days.\nA new planner starts with a copy of your highlighters and default color.\nOpen another planner to see its settings.',
  ],
})
