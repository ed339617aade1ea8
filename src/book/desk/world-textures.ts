// The desk far beyond the screen, painted in pieces during the view's pauses.
import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import { deskEdgeStyle, type DeskEdgeStyle } from '../../core/desk/backdrops.ts'
import { DESK_VIEW } from '../../core/desk/desk-view.ts'
import { baseTileOf, overlayLayers } from '../../core/desk/layers.ts'
import { sceneMetaOf } from '../../core/desk/scene-pictures.ts'
import { deskThemeById } from '../../core/desk/themes.ts'
import { inBands, newSurface, releaseCanvas } from './canvas.ts'
import { deskTileCanvas } from './edge-band.ts'
import { nextIdle, runIdleJob, type Stale } from './idle.ts'
import { drawFieldRegion, paperLightCanvas } from './lit-field.ts'
import { loadScenePictures } from './pictures.ts'
import { loadScenePlates } from './scene-painter.ts'
import type { DeskLitField } from './scene-store.ts'
import { litColour, paintTile } from './tiles.ts'

/**
 * Paints the desk as a grid of canvases, each with its rectangle in the world's units.
 * `deskWorldTextures` gets one painter for the whole job from `painterOf`, then waits for an idle
 * moment before each tile and sets a transform, so that painters can draw in world units. The
 * light is made apart from this, as a single canvas. Where `edgeOf` answers a blend, both are
 * faded at the far edge by `fadeFarEdge`.
 */
const WORLD_TILE_PX = 2048
/** Neighbours overlap by this, or the gap between two would show as a hair line in perspective. */
const OVERLAP_PX = 4

export interface WorldTile extends Rect {
  readonly canvas: HTMLCanvasElement
}

export interface WorldWish {
  readonly world: Rect
  /** Pixels for each unit of the world. */
  readonly scale: number
  readonly field: DeskLitField
}

/** Null when stale. Fails when a picture is missing. */
export async function deskWorldTextures({ world, scale, field }: WorldWish, stale: Stale): Promise<WorldTile[] | null> {
  const paint = await painterOf(world, field)
  const edge = edgeOf(field)
  const [columns, rows] = [Math.ceil(world.width * scale), Math.ceil(world.height * scale)]
  const tiles: WorldTile[] = []
  // Steps of 2044: 3000 columns make one tile of 2048 at 0 and one of 956 at 2044, which share
  // four columns.
  for (let top = 0; top < rows; top += WORLD_TILE_PX - OVERLAP_PX)
    for (let left = 0; left < columns && !stale(); left += WORLD_TILE_PX - OVERLAP_PX) {
      await nextIdle(200)
      const [width, height] = [Math.min(WORLD_TILE_PX, columns - left), Math.min(WORLD_TILE_PX, rows - top)]
      const area = rectXYWH(world.x + left / scale, world.y + top / scale, width / scale, height / scale)
      const surface = newSurface(width, height, { alpha: edge.kind === 'blend' })
      // Listed before it is painted, so that a tile given up halfway is released with the others
      // below.
      tiles.push({ ...area, canvas: surface.canvas })
      // Brings the tile's corner to pixel 0: at scale 2 with `area.x` 100, the world's 150 lands
      // on 300 - 200 = 100.
      surface.setTransform(scale, 0, 0, scale, -area.x * scale, -area.y * scale)
      await paint(surface, area, stale)
      if (edge.kind === 'blend') fadeFarEdge(surface, world, edge.fade, 'destination-out')
    }
  // Asked once more at the end, since painting may have stopped partway through the last tile.
  if (!stale()) return tiles
  for (const { canvas } of tiles) releaseCanvas(canvas)
  return null
}

/** To be multiplied over the world. Where the desk blends into a landscape, the light ends as softly. */
export function worldLightCanvas(field: DeskLitField, world: Rect): HTMLCanvasElement {
  const canvas = paperLightCanvas(field, world)
  const edge = edgeOf(field)
  // The surface still draws in the units of the world.
  if (edge.kind === 'blend') fadeFarEdge(canvas.getContext('2d')!, world, edge.fade, 'source-over')
  return canvas
}

const edgeOf = ({ theme, w, k }: DeskLitField): DeskEdgeStyle =>
  deskEdgeStyle({ theme, w, pageH: DESK_VIEW.pageCm * k })

async function painterOf(world: Rect, field: DeskLitField) {
  const { theme: id, w, k } = field
  // Takes neither area nor `stale`: the canvas cuts off what lies outside the tile, and the loop
  // looks for staleness only afterwards.
  if (sceneMetaOf(id)) return (surface: CanvasRenderingContext2D) => loadScenePlates(surface, id, w, field)
  const theme = deskThemeById(id)
  const [base, overlays] = [baseTileOf(theme, w, k)!, overlayLayers(theme)]
  const pictures = await loadScenePictures([base, ...overlays].map(({ asset }) => asset))
  const grain = await litColour(pictures.get(base.asset)!, id, w)
  return (surface: CanvasRenderingContext2D, area: Rect, stale: Stale) => {
    const paintAll = () => {
      paintTile(surface, grain, base, area)
      for (const overlay of overlays) paintTile(surface, pictures.get(overlay.asset)!, overlay, area)
      deskTileCanvas(surface, id, world, k, 'band', w)
      // Stays set for what is drawn next, so the grain, the overlays and the band have to be down
      // before it.
      surface.globalCompositeOperation = 'hard-light'
      if (field.D) drawFieldRegion(surface, field, field.D, area)
      deskTileCanvas(surface, id, world, k, 'highlight', w)
    }
    return runIdleJob(inBands(surface, paintAll), stale)
  }
}

function fadeFarEdge(
  surface: CanvasRenderingContext2D,
  world: Rect,
  fade: number,
  mode: GlobalCompositeOperation,
): void {
  // Strongest at the world's top and gone `fade` further down. With 'destination-out' it cuts the
  // tile away towards that edge; with 'source-over' it whitens the light, and multiplying by white
  // changes nothing.
  const ramp = surface.createLinearGradient(0, world.y, 0, world.y + fade)
  ramp.addColorStop(0, '#fff')
  ramp.addColorStop(1, '#fff0')
  surface.globalCompositeOperation = mode
  surface.fillStyle = ramp
  surface.fillRect(world.x, world.y, world.width, fade)
}
