// What holds a week or a month in the ledger look.
import type { HTMLAttributes } from 'react'
import { keepWritingKeys } from '../../../ui/input/focus.ts'

export function LedgerSpread(props: HTMLAttributes<HTMLDivElement>) {
  return <div style={{ position: 'absolute', inset: 0 }} onKeyDown={keepWritingKeys} {...props} />
}

/** What is only drawn from there on downward. Whoever has pressed it goes on with Tab in the texts that come behind it. */
export const DrawnPart = ({ top }: { readonly top: number }) => (
  <div data-ledger-drawn="" style={{ position: 'absolute', inset: `${top}px 0 0` }} />
)
