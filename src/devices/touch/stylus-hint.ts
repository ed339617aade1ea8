// Tells a finger why it does not paint while a stylus is in use.
import { translate } from '../../core/texts/translate.ts'
import { onPenRefusal, setPenMode } from '../../ui/input/pen-mode.ts'
import type { Toast } from '../../ui/overlays/toast.ts'

export const stylusToast = (text: string, ms: number): Toast => ({
  glyph: 'stylus',
  text,
  action: { label: translate('손가락으로도 칠하기'), run: () => setPenMode('off') },
  ms,
})

/** Each time: nothing else says why the finger does nothing. Returns a function that ends it. */
export const hintAtStylus = (show: (toast: Toast) => void): (() => void) =>
  onPenRefusal(() => show(stylusToast(translate('칠하기와 체크 표시는 펜으로 해요.'), 4000)))
