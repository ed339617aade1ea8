// What a drawing is handed to its renderers as: operations in order, with colours and paths already worked out.
import { BASE_PACK } from './base-pack.ts'
import type { PackItem, PackPath } from './pack.ts'
import { parseSvgPath, type Path, rectPath, scalePath } from './path.ts'

/** Colours are six hexadecimal digits without "#". A clip holds until its restore; clips nest. */
export type ArtOp =
  | { readonly op: 'fill'; readonly color: string; readonly a?: number; readonly d: Path }
  | {
      readonly op: 'stroke'
      readonly color: string
      readonly a?: number
      readonly w: number
      readonly cap: 'round' | 'butt'
      readonly join: 'round' | 'miter'
      readonly dash?: readonly [length: number, gap: number]
      readonly d: Path
    }
  | { readonly op: 'clip'; readonly d: Path }
  | { readonly op: 'restore' }
  | {
      readonly op: 'image'
      readonly url: string
      readonly x: number
      readonly y: number
      readonly w: number
      readonly h: number
    }

const { colors } = BASE_PACK
const isColour = (text: unknown): text is string => typeof text === 'string' && /^[0-9A-F]{6}$/.test(text)

export function resolvePadColour(token: unknown, item: PackItem | null, accent?: string | null): string {
  if (token === 'accent') return isColour(accent) ? accent : colors.accentDefault
  if (token === 'bg') return item?.bg ?? colors.missingBg
  if (token === 'glue') return item?.glue ?? colors.missingGlue
  if (typeof token === 'string' && Object.hasOwn(colors, token)) return colors[token as keyof typeof colors]
  return isColour(token) ? token : colors.ink
}

export function patternColourOf(item: PackItem | null, fallback: string): string {
  return isColour(item?.patternColor) ? item.patternColor : fallback
}

export function packShapePaths(
  path: PackPath,
  item: PackItem | null,
  accent: string | null,
  scale: number,
  dx = 0,
  dy = 0,
): ArtOp[] {
  const parsed = packPath(path.d)
  if (!parsed) return []
  const drawn = { d: scalePath(parsed, scale, dx, dy), ...(path.a === undefined ? {} : { a: path.a }) }
  const ops: ArtOp[] = []
  if (path.fill) ops.push({ op: 'fill', color: resolvePadColour(path.fill, item, accent), ...drawn })
  if (path.stroke) {
    const pen = { w: (path.w ?? 0) * scale, cap: path.cap ?? 'round', join: path.join ?? 'round' }
    ops.push({ op: 'stroke', color: resolvePadColour(path.stroke, item, accent), ...pen, ...drawn })
  }
  return ops
}

/** Only the packs' own texts come here, so the map cannot grow past them. */
const parsedPaths = new Map<string, Path | null>()

export function packPath(text: string): Path | null {
  if (!parsedPaths.has(text)) parsedPaths.set(text, parseSvgPath(text))
  return parsedPaths.get(text) ?? null
}

/** How many path texts this window has read so far. */
export function parsedPathCount(): number {
  return parsedPaths.size
}

export function ruledStroke(color: string, w: number, d: Path): Extract<ArtOp, { op: 'stroke' }> {
  return { op: 'stroke', color, w, cap: 'butt', join: 'miter', d }
}

/** The dashed line, just inside the box, around what this device has no art for. */
export function missingFrame(x: number, y: number, w: number, h: number, scale: number): ArtOp {
  const line = BASE_PACK.pad.missing.w * scale
  const dash = BASE_PACK.pad.missing.dash * scale
  const frame = rectPath(x + line / 2, y + line / 2, w - line, h - line)
  return { ...ruledStroke(colors.missingLine, line, frame), dash: [dash, dash] }
}
