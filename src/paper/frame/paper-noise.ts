// The grain of all paper: one small picture of specks, tiled. `scripts/make-grain.mjs` draws it.
import texture from '../../../assets/paper-grain.png?inline'

const size = 180

/** The grain as a data address: the picture of a turning page cannot fetch a file. */
export const paperNoiseTexture = (): string => texture

/** The size of a tile in page units: one speck stays one screen pixel at every zoom. */
export function grainTileSize(scale: number): number {
  return size / (Number.isFinite(scale) && scale > 0 ? scale : 1)
}
