// The question before a file that a person has named is written over.
import { translate, translateInContext } from '../../core/texts/translate.ts'
import type { DesktopWindow } from '../desktop/contract.ts'

export async function mayReplace(window: Pick<DesktopWindow, 'ask'>, name: string): Promise<boolean> {
  const pressed = await window.ask({
    kind: 'question',
    text: translate('‘{name}’ 파일이 이미 있어요. 바꿀까요?', { name }),
    detail: translate('바꾸면 그 파일의 지금 내용은 사라져요.'),
    buttons: [translateInContext('file', '바꾸기'), translate('취소')],
    main: 1,
    cancel: 1,
  })
  return pressed === 0
}
