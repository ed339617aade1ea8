// What holds a week or a month in the ledger look.
import type { HTMLAttributes } from 'react'
import { isComposing } from '../../../ui/input/composition.ts'
import { isEditableTarget } from '../../../ui/input/focus.ts'

export function LedgerSpread(props: HTMLAttributes<HTMLDivElement>) {
  return (
    <div
      style={{ position: 'absolute', inset: 0 }}
      onKeyDown={(event) => {
        // In an empty field the arrow keys would turn the page.
        const plain = !event.ctrlKey && !event.metaKey && !isComposing(event)
        if (plain && isEditableTarget(event.target)) event.stopPropagation()
      }}
      {...props}
    />
  )
}
