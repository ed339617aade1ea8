// What holds a week or a month in the ledger look.
import type { HTMLAttributes } from 'react'
import { keepWritingKeys } from '../../../ui/input/focus.ts'

export function LedgerSpread(props: HTMLAttributes<HTMLDivElement>) {
  return <div style={{ position: 'absolute', inset: 0 }} onKeyDown={keepWritingKeys} {...props} />
}
