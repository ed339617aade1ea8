// A look's pattern as a plain background, for cards and swatches that are too small or too many for its art.
import { BASE_PACK } from '../../../core/art/base-pack.ts'

const { rule, grid, dot } = BASE_PACK.colors

/** `pitch` is the distance between ruled lines, `cell` that between dots or the lines of a grid. Pixels. */
export function padPatternBackground(pattern: string | undefined, pitch: number, cell = 20): string | undefined {
  const tile = `0 0 / ${cell}px ${cell}px`
  const gridLines = (way: string) => `linear-gradient(to ${way}, #${grid} 1px, transparent 1px) ${tile}`
  if (pattern === 'lined') return `repeating-linear-gradient(transparent 0 ${pitch - 1}px, #${rule} 0 ${pitch}px)`
  if (pattern === 'grid') return `${gridLines('bottom')}, ${gridLines('right')}`
  return pattern === 'dot' ? `radial-gradient(circle, #${dot} 1.1px, transparent 1.3px) ${tile}` : undefined
}
