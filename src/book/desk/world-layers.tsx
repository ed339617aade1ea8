// The layers round the paper of a touch form: the desk that goes on beyond the screen, what stands behind it, and its light.
import { type CSSProperties, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { messageOf } from '../../core/base/errors.ts'
import type { Rect } from '../../core/base/rect.ts'
import { deskEdgeStyle } from '../../core/desk/backdrops.ts'
import { groundBeyond, sceneMetaOf, sceneRectToView, timeLayers } from '../../core/desk/scene-pictures.ts'
import { deskWorldScale } from '../../core/desk/tilt-camera.ts'
import { FRAME_CLOCK } from '../book3d/clocks.ts'
import { FLAT_PAPER_CSS } from '../book3d/flat-paper.ts'
import { deskAssetUrl } from './assets.ts'
import { releaseCanvas } from './canvas.ts'
import { watchDeskTilt } from './desk-watch.ts'
import { nextIdle } from './idle.ts'
import { type DeskLitField, useDeskSceneState } from './scene-store.ts'
import type { DeskTiltAdapter } from './tilt-adapter.ts'
import { RESTING_CHROME_CSS } from './tilt-chrome.ts'
import { useDeskTiltUi } from './tilt-ui.ts'
import { deskTilt } from './tilt.ts'
import { measureWorld, useDeskWorld } from './world-store.ts'
import { deskWorldTextures, worldLightCanvas, type WorldTile } from './world-textures.ts'
import './world.css'

/**
 * Stacks the backdrop, the far ground, a default desk and the painted tiles under the paper, and
 * gives its light as a layer of its own. `DeskWorld` has the camera measured into the world store;
 * the other layers read the world from there and the light from the scene store, and paint again
 * when either changes. World and light hand their elements to the camera through `useFollowing`.
 * Finished canvases are put into the page by `showTiles`, outside React's own children, so the
 * effects must also take them out again.
 */
interface WorldProps {
  readonly camera: DeskTiltAdapter
}

/** Lies over the form's plain desk and under its paper. `frameKey` changes with the place of the fitted page. */
export function DeskWorld({ camera, frameKey }: WorldProps & { readonly frameKey: string }) {
  useEffect(() => watchDeskTilt(camera), [camera])
  useEffect(() => {
    // The camera learns of a new layout after this.
    const frame = FRAME_CLOCK.request(() => measureWorld(camera))
    return () => FRAME_CLOCK.cancel(frame)
  }, [camera, frameKey])
  // Kept apart from the effect above: clearing the world in that one's cleanup would throw the
  // tiles away at each new `frameKey`, even where the measures stay the same.
  useEffect(() => () => measureWorld(null), [])
  return (
    <div className="fw-back" aria-hidden>
      <style>{FLAT_PAPER_CSS + RESTING_CHROME_CSS}</style>
      <TiltBackdrop />
      <DeskWorldLayer camera={camera} />
    </div>
  )
}

export function DeskLight({ camera }: WorldProps) {
  const layer = useFollowing(camera)
  const world = useDeskWorld((desk) => desk.world)
  const field = useDeskSceneState((desk) => desk.light)
  // A layout effect, so that the new light is in place before the browser paints.
  useLayoutEffect(() => {
    if (!world || !field) return undefined
    const tiles = [{ ...world, canvas: worldLightCanvas(field, world) }]
    showTiles(layer.current!, tiles)
    // Held for the cleanup, because React may have emptied the ref by the time it runs.
    const element = layer.current!
    return () => showTiles(element, [])
  }, [layer, world, field])
  return (
    <div className="fw-light-host" hidden={!field} aria-hidden>
      <div ref={layer} className="fw-light" />
    </div>
  )
}

function TiltBackdrop() {
  const host = useRef<HTMLDivElement>(null)
  const canvas = useDeskTiltUi(({ scene }) => scene?.canvas)
  const view = useDeskTiltUi((ui) => ui.view)
  useLayoutEffect(() => {
    deskTilt.bindScene(host.current)
    return () => deskTilt.bindScene(null)
  }, [])
  // The scene's canvas itself is moved in, not a copy; without one the host is emptied.
  useLayoutEffect(() => host.current!.replaceChildren(...(canvas ? [canvas] : [])), [canvas])
  return <div ref={host} className="fw-scene" style={{ width: view.width, height: view.height }} />
}

function DeskWorldLayer({ camera }: WorldProps) {
  const layer = useFollowing(camera)
  const tiles = useRef<HTMLDivElement>(null)
  const { world, view, zMin } = useDeskWorld((desk) => desk)
  const field = useDeskSceneState((desk) => desk.light)
  // Tiles in another light may stay until the new ones are there; those of another world would lie askew.
  useEffect(() => {
    const host = tiles.current!
    return () => showTiles(host, [])
  }, [world])
  useEffect(() => {
    const host = tiles.current!
    if (!world || !field) return showTiles(host, [])
    let stale = false
    const scale = deskWorldScale({ world, zMin, screenScale: devicePixelRatio || 1 })
    // An answer of null, when the wish went stale, leaves the tiles that are there. The painter
    // has then released its own canvases. A failure is reported only while the wish still holds.
    nextIdle(500)
      .then(() => (stale ? null : deskWorldTextures({ world, scale, field }, () => stale)))
      .then((painted) => painted && showTiles(host, painted))
      .catch((error: unknown) => stale || console.warn(`[desk] ${messageOf(error)}`))
    // Runs before the next painting starts, so a slow older one cannot replace the tiles of a
    // newer.
    return () => void (stale = true)
  }, [world, zMin, field])

  // The centre of the view is given from the world's own corner: with a view 1000 wide and
  // `world.x` at -600, `--fw-cx` is 1100px. The line grows as `zMin` falls: 0.5 makes it 3px.
  const look = world && {
    ...placed(world),
    '--fw-cx': `${view.width / 2 - world.x}px`,
    '--fw-cy': `${view.height / 2 - world.y}px`,
    '--fw-line': `${1.5 / zMin}px`,
    '--fw-edge-day': deskEdgeStyle({ theme: 'default', w: 0, pageH: 0 }).color,
    '--fw-edge-evening': deskEdgeStyle({ theme: 'default', w: 1, pageH: 0 }).color,
  }
  return (
    <div ref={layer} className="fw-world">
      {field && world && <FarGround field={field} world={world} />}
      {/* It also stands in for a tile that is not painted yet. */}
      {look && !sceneMetaOf(field?.theme ?? '') && <div className="fw-world-default" style={look as CSSProperties} />}
      <div ref={tiles} />
    </div>
  )
}

/** A landscape's ground beyond the world, fading into the distance. */
function FarGround({ field, world }: { field: DeskLitField; world: Rect }) {
  const pictures = sceneMetaOf(field.theme)
  if (!pictures) return null
  // Each time of day brings its own pictures, laid over one another by their `alpha`. The top of
  // the world is first turned into the scene's units, which `groundBeyond` takes.
  return timeLayers(field.w).flatMap(({ time, alpha }) =>
    groundBeyond(pictures[time], (world.y - field.cy) / field.k).map(({ plate, fadeShare }) => {
      // A `fadeShare` of 0.25 gives 25.0%: clear at the picture's top, full from a quarter of its
      // height downwards.
      const maskImage = `linear-gradient(transparent, #000 ${(100 * fadeShare).toFixed(1)}%)`
      const style = { ...placed(sceneRectToView(plate, field)), opacity: alpha, maskImage }
      return <img key={plate.file} src={deskAssetUrl(plate.file)} alt="" style={style} />
    }),
  )
}

function useFollowing(camera: DeskTiltAdapter): RefObject<HTMLDivElement | null> {
  const element = useRef<HTMLDivElement>(null)
  // Runs once for each camera, so the element must be there from the first render on. `DeskLight`
  // therefore has its host hidden, not left out, while there is no light.
  useEffect(() => camera.follow(element.current!), [camera])
  return element
}

const placed = ({ x, y, width, height }: Rect) => ({
  left: `${x}px`,
  top: `${y}px`,
  width: `${width}px`,
  height: `${height}px`,
})

/** Empties the canvases that showed before. */
function showTiles(host: HTMLElement, tiles: readonly WorldTile[]): void {
  // Releasing comes first, so `tiles` must not hold a canvas that already stands in this host: it
  // would be emptied and then shown.
  for (const old of host.querySelectorAll('canvas')) releaseCanvas(old)
  for (const tile of tiles) Object.assign(tile.canvas.style, placed(tile))
  host.replaceChildren(...tiles.map(({ canvas }) => canvas))
}
