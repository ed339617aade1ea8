// A pen that is being made or changed: the colours and names offered for a new one, and a change that waits for a decision.

import { DEFAULT_CATEGORIES } from '../records/planner.ts'
import type { Category } from '../records/types.ts'
import { translate } from '../texts/translate.ts'

export const MAX_PEN_NAME = 30

const pastels =
  'B9E4A8 FFC98C 9ED3F4 F5A7BA D6C4F3 F7E07A A7E3D1 FFB4A0 CBE28A B5C2F6 F2C3E0 E6D2AE 9FDFE3 FFD8A6'.split(' ')

/** The colours to choose from. */
export const PEN_SWATCHES: readonly string[] = [
  ...new Set([...DEFAULT_CATEGORIES.map((pen) => pen.hex), ...pastels]),
].slice(0, 18)

function bytesOf(colour: string): readonly [number, number, number] {
  const value = Number.parseInt(colour.replace('#', ''), 16) || 0
  return [(value >> 16) & 255, (value >> 8) & 255, value & 255]
}

/** How far apart two colours look. */
function colourDistance(one: string, other: string): number {
  const [r1, g1, b1] = bytesOf(one)
  const [r2, g2, b2] = bytesOf(other)
  const red = (r1 + r2) / 2
  return Math.sqrt((2 + red / 256) * (r1 - r2) ** 2 + 4 * (g1 - g2) ** 2 + (2 + (255 - red) / 256) * (b1 - b2) ** 2)
}

/** The colour that looks least like those in use. */
export function pickNewPenColour(used: readonly string[]): string {
  const nearest = (colour: string) => Math.min(...used.map((other) => colourDistance(colour, other)))
  return pastels.reduce((best, colour) => (nearest(colour) > nearest(best) ? colour : best))
}

export function newPenName(names: readonly string[]): string {
  const name = translate('새 형광펜')
  if (!names.includes(name)) return name
  for (let n = 2; ; n++) if (!names.includes(`${name} ${n}`)) return `${name} ${n}`
}

/** A new name or colour of a pen that days were painted with: it waits until a person says what becomes of those. */
export interface PenPendingChange {
  readonly name?: string
  readonly hex?: string
}

/** Null when nothing is left that differs from the pen. */
export function mergePendingPenChange(
  pen: Pick<Category, 'name' | 'hex'>,
  pending: PenPendingChange | null,
  patch: PenPendingChange,
): PenPendingChange | null {
  const { name, hex } = { ...pending, ...patch }
  const colour = hex?.replace('#', '').toUpperCase()
  const change = {
    ...(name !== undefined && name !== pen.name && { name }),
    ...(colour !== undefined && colour !== pen.hex.toUpperCase() && { hex: colour }),
  }
  return Object.keys(change).length ? change : null
}
