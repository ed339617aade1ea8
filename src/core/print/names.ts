// What a PDF and its file are called.
import type { DayKey } from '../records/types.ts'
import type { PrintLayout } from './layouts.ts'
import { inOrder } from './plan.ts'
import { printText } from './texts.ts'

const NAMELESS = 'Quillmoor'
const MOST_LETTERS = 150
/** File systems take 255; the ending and that of the temporary file need the rest. */
const MOST_BYTES = 220
/** Leaves a long name room for the period behind it. */
const MOST_PLANNER_BYTES = 165

export function safeFileStem(text: string): string {
  // eslint-disable-next-line no-control-regex
  const stem = text.replace(/[/\\:*?"<>|\u0000-\u001f]/g, '-')
  return stem.replace(/[. ]+$/, '').trim() || NAMELESS
}

/** A name that can be saved, of whatever a window asks for. */
export function userPdfFileName(wanted: string): string {
  const last = wanted.split(/[/\\]/).at(-1)!
  return `${safeFileStem(cut(safeFileStem(last.replace(/\.pdf$/i, '')), MOST_BYTES))}.pdf`
}

export function pdfFileName(layout: PrintLayout, plannerName: string, from: DayKey, to: DayKey): string {
  const period = inOrder(from, to).map((day) => day.replaceAll('-', '').slice(0, layout === 'monthly' ? 6 : 8))
  return `${cut(safeFileStem(plannerName), MOST_PLANNER_BYTES)} ${printText(`file.${layout}`)} ${period.join('-')}.pdf`
}

export const pdfDocumentTitle = (layout: PrintLayout, plannerName: string): string =>
  `${plannerName || NAMELESS} — ${printText(`label.${layout}`)}`

function cut(text: string, mostBytes: number): string {
  let bytes = 0
  return Array.from(text)
    .slice(0, MOST_LETTERS)
    .filter((letter) => (bytes += bytesOf(letter.codePointAt(0)!)) <= mostBytes)
    .join('')
}

const bytesOf = (codePoint: number) => (codePoint < 0x80 ? 1 : codePoint < 0x800 ? 2 : codePoint < 0x10000 ? 3 : 4)
