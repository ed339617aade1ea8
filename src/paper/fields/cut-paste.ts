// A text that was pasted and is longer than its field.
import { charCount } from '../../core/base/text.ts'
import { translate } from '../../core/texts/translate.ts'
import { showInfo } from '../../ui/overlays/toast.ts'

/** Whoever types sees that a letter finds no room. */
export function tellCutPaste(before: string, typed: string): void {
  if (charCount(typed) - charCount(before) > 1) showInfo(translate('글이 길어서 들어가는 만큼만 적었어요.'))
}
