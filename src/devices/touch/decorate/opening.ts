// The ways to the pads and stickers of a touch form. They load nothing of the sticker book.
import { padText } from '../../../core/pads/texts.ts'
import { closePadDrawer, padDrawerStore } from '../../../paper/pads/drawer/drawer-store.ts'
import { openSheet } from '../../../ui/state/phone-ui.ts'

/** Everything asks for the drawer. A tablet shows its menu for that; a phone answers with its sheet. The answer ends it. */
export function openPanelForDrawer(): () => void {
  return padDrawerStore.subscribe(({ open }) => {
    if (!open) return
    closePadDrawer()
    void import('../../../store/stickers/book.ts').then(({ setBookTab }) => {
      setBookTab(open === 'deco' ? 'stickers' : 'pads')
      openSheet('decorate')
    })
  })
}

export const decorateEntry = () => ({ label: `${padText('touch.decorate')}…`, glyph: 'noteText' }) as const
