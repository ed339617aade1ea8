// What the settings say about a partner's study plan that is linked to the open planner.
import { textTable } from '../texts/text-table.ts'
import { currentLanguage } from '../texts/translate.ts'

export const partnerLinkText = textTable({
  title: ['{partner} 연결', '{partner} connection'],
  off: ['연결이 끊겼어요', 'Disconnected'],
  disconnect: ['연결 끊기', 'Disconnect'],
  askTitle: ['{partner} 연결을 끊을까요?', 'Disconnect from {partner}?'],
  askMessage: [
    '이 플래너와 표시는 그대로 남아요. {partner}의 새 공부 기록은 더 이상 받지 않아요.',
    'This planner and its marks stay as they are. New study records from {partner} will no longer come in.',
  ],
  failed: ['연결을 끊지 못했어요. 잠시 뒤 다시 해 보세요.', 'Could not disconnect. Please try again in a moment.'],
  note: [
    '플래너에 적은 내용은 {partner}에 보내지 않아요.',
    'What you write in your planner is never sent to {partner}.',
  ],
  connected: ['연결됨', 'Connected'],
  receiving: ['공부 기록을 받아요', 'receiving your study records'],
})

/** Only the English names the partner once more. */
export function partnerLinkLiveText(partner: string): string {
  const to = currentLanguage() === 'en' ? ` to ${partner}` : ''
  return `${partnerLinkText('connected')}${to} · ${partnerLinkText('receiving')}`
}
