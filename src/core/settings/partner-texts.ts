// What the settings say about the links that partners' study plans have, and what is told once one has ended.
import { textTable } from '../texts/text-table.ts'
import { currentLanguage } from '../texts/translate.ts'

/**
 * Korean comes first and English second in each pair. `{partner}` and `{n}` are filled in by the
 * caller, and where a pair has a placeholder, both languages have it, so a new wording must keep
 * it in both. The English of `leftOut` puts the number after a colon, which reads right for 1 as
 * for 12. `receiving` starts in lower case in English because `partnerLinkLiveText` sets it behind
 * `connected` and a dot.
 */
export const partnerLinkText = textTable({
  title: ['{partner} 연결', '{partner} connection'],
  off: ['연결이 끊겼어요', 'Disconnected'],
  disconnect: ['연결 끊기', 'Disconnect'],
  askTitle: ['{partner} 연결을 끊을까요?', 'Disconnect from {partner}?'],
  askMessage: [
    '플래너와 표시는 그대로 남아요. {partner}의 새 공부 기록은 더 이상 받지 않아요.',
    'Your planner and its marks stay as they are. New study records from {partner} will no longer come in.',
  ],
  askUnused: ['{partner}의 공부 기록을 더 이상 받지 않아요.', 'Study records from {partner} will no longer come in.'],
  failed: ['연결을 끊지 못했어요. 잠시 뒤 다시 해 보세요.', 'Could not disconnect. Please try again in a moment.'],
  note: [
    '플래너에 적은 내용은 {partner}에 보내지 않아요.',
    'What you write in your planner is never sent to {partner}.',
  ],
  connected: ['연결됨', 'Connected'],
  receiving: ['공부 기록을 받아요', 'receiving your study records'],
  unused: ['연결됨 · 이 플랜의 플래너는 없어요', 'Connected · there is no planner for this plan'],
  unsure: [
    '연결됐는지 {partner}의 답을 받지 못했어요. 연결을 끊어 두면 확실해요.',
    '{partner} has not answered whether it is connected. Disconnecting makes sure that it is not.',
  ],
  leftOut: [
    '이름이 없거나 이 플래너에 자리가 없는 플랜의 할 일 {n}개는 넣지 않았어요.',
    'Items of the plan that were left out, having no name or no place in this planner: {n}.',
  ],
  unheard: ['이 기기에서는 공부 기록을 받지 않아요', 'No study records come in on this device'],

  again: ['{partner} 연결을 다시 이었어요', 'Connected to {partner} again'],
  ended: ['{partner} 연결을 끊었어요', 'Disconnected from {partner}'],
  notEnded: [
    '{partner} 연결을 아직 끊지 못했어요. 설정 → 플래너에서 다시 끊을 수 있어요',
    'Still connected to {partner}. You can try again in Settings → Planners',
  ],
  leftLinked: [
    '{partner} 연결은 그대로예요. 설정 → 플래너에서 끊을 수 있어요',
    'You are still connected to {partner}. You can disconnect in Settings → Planners',
  ],
  leftUnsure: [
    '{partner} 연결이 됐는지 답을 받지 못했어요. 설정 → 플래너에서 끊을 수 있어요',
    '{partner} has not answered whether you are connected. You can disconnect in Settings → Planners',
  ],
  withPlanner: ['{partner} 연결도 끊어요.', 'This also disconnects you from {partner}.'],
})

/** Only the English names the partner once more. */
export function partnerLinkLiveText(partner: string): string {
  // The name goes between two table texts, so it is added here and not by a placeholder. For a
  // partner called Abc the English reads "Connected to Abc · receiving your study records"; the
  // Korean stays "연결됨 · 공부 기록을 받아요".
  const to = currentLanguage() === 'en' ? ` to ${partner}` : ''
  return `${partnerLinkText('connected')}${to} · ${partnerLinkText('receiving')}`
}
