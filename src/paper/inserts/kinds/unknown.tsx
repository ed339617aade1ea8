// A page that a later version wrote. It stays in the planner, and can be deleted.

import { insertText } from '../../../core/inserts/texts.ts'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { INSERT_PAGE_METRICS as M } from '../../../core/page/regions.ts'
import type { InsertKindRow } from './kind.ts'

export const unknownKind: InsertKindRow = { head: 'INSERT', Body: UnknownInsert }

function UnknownInsert() {
  return (
    <div
      style={{
        position: 'absolute',
        left: M.left,
        top: 960,
        width: M.right - M.left,
        font: `30px ${FONT_STACKS.ui}`,
        color: PAPER_INK.soft,
        textAlign: 'center',
      }}
    >
      {insertText('unknownKind')}
    </div>
  )
}
