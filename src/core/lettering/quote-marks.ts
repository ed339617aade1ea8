// Large quotation marks drawn by hand, around the motto and around quotes.
import { twoDecimals } from '../base/numbers.ts'

export const QUOTE_MARK_SIZE = { width: 94, height: 77 } as const

/** Between the two commas of a mark. */
const commaStep = 52
const commaWidth = QUOTE_MARK_SIZE.width - commaStep

type Point = readonly [x: number, y: number]

/** A round head whose tail runs down to the left. */
const comma: readonly [command: string, ...points: Point[]][] = [
  ['M', [27.5, 33]],
  ['C', [18, 34.5], [8.5, 31.5], [4, 24.5]],
  ['C', [-0.5, 17], [2.5, 4], [14, 1]],
  ['C', [26, -2.2], [41, 4], [41.6, 21]],
  ['C', [42.4, 43], [30.5, 62.5], [5.8, 77]],
  ['L', [1, 70]],
  ['C', [17.5, 59.5], [27.2, 48], [27.5, 33]],
]

/** One comma in its box; turned round it belongs to an opening mark. */
export function quoteCommaPath(x: number, y: number, turned: boolean): string {
  const place = ([px, py]: Point) =>
    turned ? [x + commaWidth - px, y + QUOTE_MARK_SIZE.height - py] : [x + px, y + py]
  return `${comma.map(([command, ...points]) => command + points.flatMap(place).map(twoDecimals).join(' ')).join('')}Z`
}

export function quoteMarkPath(kind: 'open' | 'close', x: number, y: number): string {
  return quoteCommaPath(x, y, kind === 'open') + quoteCommaPath(x + commaStep, y, kind === 'open')
}
