// The end of a list: an edit that can go on nowhere.
import { translate } from '../../core/texts/translate.ts'
import { tellWhoTypesOn } from '../../ui/input/still-writing.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { endEdit } from '../../ui/state/editing.ts'

/** Whoever types on learns why nothing is written. */
export function endAtLastLine(why = translate('여기에는 더 쓸 줄이 없어요.')): void {
  tellWhoTypesOn(() => showInfo(why))
  endEdit()
}
