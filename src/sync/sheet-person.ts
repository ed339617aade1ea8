// People who write in the rows of one ledger's sheet, letter by letter, as the fields of a window have them.
import { vi } from 'vitest'
import { besideOthers } from '../core/base/text.ts'
import { type LedgerKind, rowsBelow, SHEET_ROWS, signOfFirstWords, textOf } from '../core/ledger/rows.ts'
import { extPatch, extRecord } from '../core/records/ext-bag.ts'
import { insertEditKey } from '../store/edit-keys.ts'
import { bookId } from '../store/testing.ts'
import { settleLines, type TestDevice } from './testing.ts'

export const SHEET = bookId(70)
export const NS = 'ins-2026-03'
export const MS_PER_TURN = 10
export const ROWS = rowsBelow(SHEET_ROWS)
export const COLUMNS = ['li', 'lc', 'la'] as const

export const wait = (ms: number) => settleLines(Math.max(1, Math.round(ms / MS_PER_TURN)))
export const textAt = ({ data }: TestDevice, field: string) => textOf(extRecord(data, NS, SHEET)?.[field])

/** What stands there after each key. */
const formsOf = (letter: string) => {
  const parts = letter.normalize('NFD')
  return Array.from(parts, (_, at) => parts.slice(0, at + 1).normalize('NFC'))
}

export class Person {
  readonly device: TestDevice
  kind: LedgerKind
  #field = ''
  #text = ''
  #caret = 0

  constructor(device: TestDevice, kind: LedgerKind = 'e') {
    this.device = device
    this.kind = kind
    const { store } = device
    const { setTypingScope, stepEdit } = store
    let next: string | null = null
    vi.spyOn(store, 'setTypingScope').mockImplementation((key) => {
      setTypingScope.call(store, key)
      const field = /l[ica]\d+$/.exec(key ?? '')?.[0]
      if (field) [this.#field, next] = [field, key]
    })
    // As in a window, the caret goes along once the line is there.
    vi.spyOn(store, 'stepEdit').mockImplementation((...step) => {
      const result = stepEdit.apply(store, step)
      if (next) device.focus(next)
      next = null
      return result
    })
  }

  get row(): number {
    return Number(this.#field.slice(2))
  }

  press(field: string, caret: (text: string) => number): void {
    this.#field = field
    this.device.focus(insertEditKey(SHEET, field))
    this.#text = textAt(this.device, field)
    this.#caret = caret(this.#text)
  }

  leave = () => this.device.focus(null)

  /** Whoever has pressed a free row and finds it taken begins in the next one. */
  #isFree = (row: number) => COLUMNS.every((column) => !textAt(this.device, column + row))

  /** False where the sheet is full. */
  pressFree(): boolean {
    const row = ROWS.find(this.#isFree)
    if (row !== undefined) this.press(`li${row}`, () => 0)
    return row !== undefined
  }

  /** False where nothing could be written, as no row is free any more. */
  async type(
    words: string,
    how: { over?: boolean; begins?: boolean; ends?: boolean },
    keyMs: number,
  ): Promise<boolean> {
    let takesAll = how.over
    if (how.begins && !this.#isFree(this.row) && !this.pressFree()) return false
    this.#look()
    // Behind what somebody else is just writing there.
    if (how.ends) this.#caret = this.#text.length
    for (const letter of words)
      for (const [at, form] of formsOf(letter).entries()) {
        this.#look()
        const from = takesAll ? 0 : this.#caret - Math.min(at, 1)
        const rest = takesAll ? '' : this.#text.slice(this.#caret)
        takesAll = false
        this.#text = this.#text.slice(0, from) + form + rest
        this.#caret = from + form.length
        this.device.edit((data) => {
          const sign = signOfFirstWords(extRecord(data, NS, SHEET)!, this.#field, this.#text, this.kind)
          extPatch(data, NS, SHEET, { [this.#field]: this.#text, ...sign })
        })
        await wait(keyMs)
      }
    return true
  }

  #look(): void {
    const now = textAt(this.device, this.#field)
    if (now !== this.#text) ({ text: this.#text, caret: this.#caret } = besideOthers(this.#text, this.#caret, now))
  }
}
