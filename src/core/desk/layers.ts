// What a desk is painted from, from the bottom up.
import { clamp01 } from '../base/numbers.ts'
import type { Rect, Size } from '../base/rect.ts'
import { formFactorOf } from '../shelf/touch-layout.ts'
import { deskBookRect, type DeskLayout, deskPlaceOf } from './layout.ts'
import { placeDeskProps } from './props.ts'
import type { Blend, DeskLightMap, DeskTheme } from './themes.ts'

export interface TileLayer {
  readonly kind: 'tile'
  readonly asset: string
  /** Pixels from one repeat to the next. */
  readonly period: number
  readonly blend: Blend
  readonly opacity: number
}

export interface PropLayer extends Rect {
  readonly kind: 'prop'
  readonly asset: string
  readonly blend: Blend
}

export interface LightLayer {
  readonly kind: 'light'
  readonly day: string
  readonly evening: string
  readonly w: number
  readonly px: DeskLightMap['px']
}

export type BackdropLayer = TileLayer | PropLayer | LightLayer

export interface Backdrop extends Size {
  /**
   * The type demands a tile at the bottom, so there is always something for the other layers to
   * blend with.
   */
  readonly layers: readonly [TileLayer, ...BackdropLayer[]]
}

/** Smaller changes of the light are not worth a new picture. */
export const quantiseDeskWeight = (w: number): number => Math.round(clamp01(w) * 64) / 64

/** `k` is the pixels of a centimetre. Null for the plain desk. */
export function baseTileOf({ tile, tileEvening, tileCm }: DeskTheme, w: number, k: number): TileLayer | null {
  // The plain desk has no tile, and null here makes `backdropLayers` return null as well.
  if (!tile) return null
  return {
    kind: 'tile',
    asset: (w >= 0.5 && tileEvening) || tile,
    period: tileCm ? tileCm * k : 512,
    blend: 'normal',
    opacity: 1,
  }
}

/**
 * The period is a fixed number from the theme, so overlays keep their size while a base tile with
 * `tileCm` grows with the book.
 */
export const overlayLayers = ({ overlays }: DeskTheme): TileLayer[] =>
  overlays.map(({ periodPt, ...overlay }) => ({ kind: 'tile', period: periodPt, ...overlay }))

export function backdropLayers(theme: DeskTheme, layout: DeskLayout, w: number): Backdrop | null {
  const base = baseTileOf(theme, w, deskPlaceOf(deskBookRect(layout)).k)
  if (!base) return null
  const props = placeDeskProps(theme.props, layout).map(({ prop: { asset, blend }, ...rect }): PropLayer => ({
    kind: 'prop',
    asset,
    blend,
    ...rect,
  }))
  // Both times of day are looked up for the form factor of this layout. If either map is missing,
  // the light layer is dropped whole, since the blend needs two ends.
  const [day, evening] = [theme.day, theme.evening].map(({ maps }) => maps?.[formFactorOf(layout)])
  const light: LightLayer[] =
    day && evening
      ? [{ kind: 'light', day: day.desk, evening: evening.desk, w: quantiseDeskWeight(w), px: day.px }]
      : []
  return { width: layout.width, height: layout.height, layers: [base, ...overlayLayers(theme), ...props, ...light] }
}

/**
 * Light maps are left out, because which of them is needed depends on the weight.
 */
export const layerAssets = ({ layers }: Backdrop): string[] =>
  layers.flatMap((layer) => (layer.kind === 'light' ? [] : layer.asset))

/**
 * Names only the light maps that show: day alone at weight 0, evening alone at 1, both in between.
 * The weight is already rounded to 64ths, so 0.005 counts as 0 and does not ask for the evening
 * map.
 */
export function backdropAssets(backdrop: Backdrop): string[] {
  const light = backdrop.layers.find((layer) => layer.kind === 'light')
  return [
    ...layerAssets(backdrop),
    ...(light && light.w < 1 ? [light.day] : []),
    ...(light && light.w > 0 ? [light.evening] : []),
  ]
}
