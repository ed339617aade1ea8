import { type ReactElement, useState } from 'react'

type Rows = readonly (ReactElement | null)[]

/**
 * The rows of a day in an order in which React never moves the element of the one that is written, or was written last: a field that is moved
 * loses the syllable that is being composed in it, and a button beside it the press that ends the writing. On paper each has its place whatever
 * their order is.
 */
export function useSteadyRows(rows: Rows, written: string | null): Rows {
  const [order] = useState(() => new SteadyOrder())
  return order.of(rows, written)
}

class SteadyOrder {
  private own: string | null = null
  private keys: readonly (string | null | undefined)[] = []

  of(rows: Rows, written: string | null): Rows {
    this.own = written ?? this.own
    const at = rows.findIndex((row) => row?.key === this.own)
    const before = this.keys.indexOf(this.own)
    const behind = before < 0 ? [] : this.keys.slice(before + 1)
    // What now stands above it on paper stays behind it here.
    const passed = rows.slice(0, Math.max(0, at)).filter((row) => behind.includes(row?.key))
    const ordered = [...rows.slice(0, at + 1).filter((row) => !passed.includes(row)), ...passed, ...rows.slice(at + 1)]
    this.keys = ordered.map((row) => row?.key)
    return ordered
  }
}
