// Shows the sheet that the phone asks for, and keeps a closed one until it has slid out.
import { useEffect, useState } from 'react'
import { ShareSheet } from '../../../print/share/open.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { SheetClosingContext } from '../../../ui/overlays/bottom-sheet.tsx'
import { useClosedWithPage } from '../../../ui/overlays/floating.tsx'
import { openSheet, usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { openPanelForDrawer } from '../../touch/decorate/opening.ts'
import { PhoneBookMenu } from './book-menu.tsx'
import { PhoneDateSheet } from './date-sheet.tsx'

const PhoneDecorateSheet = onFirstNeed(async () => (await import('../../touch/decorate/panel.tsx')).PhoneDecorateSheet)

const close = () => openSheet(null)

export function PhoneSheets() {
  const asked = usePhoneUi(({ sheet }) => sheet)
  const [shown, setShown] = useState(asked)
  useEffect(openPanelForDrawer, [])
  // Whoever decorates may do so on page after page.
  useClosedWithPage(() => asked !== 'decorate' && close())
  // A menu has no way out to wait for.
  if (asked !== shown && (asked !== null || shown === 'book')) setShown(asked)
  return (
    <SheetClosingContext value={asked === null ? () => setShown(null) : null}>
      {shown === 'book' && <PhoneBookMenu onClose={close} />}
      {shown === 'date' && <PhoneDateSheet onClose={close} />}
      {shown === 'decorate' && <PhoneDecorateSheet onClose={close} />}
      {shown === 'share' && <ShareSheet onClose={close} />}
    </SheetClosingContext>
  )
}
