// What is copied from a spreadsheet or a list, as rows and lines.
import { withoutBreaks, withPlainBreaks } from './text.ts'

/**
 * Rows of cells, as spreadsheets copy them: a cell that holds a line break, a tab or quotation marks stands in quotation marks of its own.
 * Other texts keep theirs.
 */
export function cellsOf(copied: string): string[][] {
  // A cell may hold such signs without quotation marks.
  const text = copied.includes('\t') ? copied : withPlainBreaks(copied)
  const quotes = /\t|""/.test(text)
  const cell = quotes ? /(?:"((?:[^"]|"")*)"|([^\t\r\n]*))(\t|\r\n?|\n|$)/g : /()([^\r\n]*)(\r\n?|\n|$)/g
  const rows: string[][] = [[]]
  for (const [whole, quoted, plain, end] of text.matchAll(cell)) {
    const isCell = quoted && /[\t\r\n"]/.test(quoted)
    const words = isCell ? quoted.replaceAll('""', '"') : (plain ?? whole.slice(0, whole.length - end!.length))
    rows.at(-1)!.push(withPlainBreaks(words.trim()))
    if (!end) break
    if (end !== '\t') rows.push([])
  }
  return rows.filter((cells) => cells.some(Boolean))
}

/** A row of cells for a line of a list. */
const lineOfCells = (cells: readonly string[]) => withoutBreaks(cells.filter(Boolean).join('\n'))

/** What is pasted, as lines of a list. */
export const listOf = (text: string): string[] => cellsOf(text).map(lineOfCells)
