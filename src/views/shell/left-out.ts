// Says what a window that kept crashing came back without.
import type { Suspect } from '../../bridge/left-out.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../../store/planner-store.ts'

/**
 * Pictures decide the wording: with 'pictures' in the list the message names pictures and link
 * previews together. Any other list, even an empty one, gets the text about link previews alone.
 */
export function tellLeftOut(out: readonly Suspect[]): void {
  plannerStore.pushNotice({
    level: 'warning',
    title: translate('플래너가 여러 번 멈췄어요'),
    message: out.includes('pictures')
      ? translate('사진과 링크 미리보기를 빼고 다시 열었어요. 모두 그대로 있고, 앱을 완전히 닫았다가 다시 열면 보여요.')
      : translate(
          '링크 미리보기를 빼고 다시 열었어요. 적은 것은 모두 그대로 있고, 앱을 완전히 닫았다가 다시 열면 보여요.',
        ),
  })
}
