/*
 * Draws real books through the renderer and judges them by canvas pixels, draw counts, memory
 * counts and the ids of what is on show. Most tests get a renderer from `rendererOf`, choose a
 * layout, wait for `ready` when the model matters, and then pose and render with `draw`. What is
 * drawn before that wait is the procedural book. Other tests feed the loader damaged bytes or look
 * at the baked light sets by themselves.
 */
import { MeshBasicMaterial } from 'three'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type Point, rectXYWH } from '../../../core/base/rect.ts'
import { BAKED_LIGHT_VALUES } from '../../../core/book3d/baked-values.ts'
import { type BookLayout, layoutSizeCm } from '../../../core/book3d/layouts.ts'
import { lightSetFor } from '../../../core/book3d/light-sets.ts'
import { tiltCamera } from '../../../core/desk/tilt-camera.ts'
import { cssTransform3d } from '../../../core/desk/tilt-transform.ts'
import { modelEntryFor } from '../assets.ts'
import { bakedLightSetFor, blendBakedLight, crossFadeLightSets, hasBakedLights } from '../baked-light.ts'
import { force3d, pixelsOfCanvas } from '../testing.ts'
import { Book3DRenderer, type BookRendererOptions } from './book-renderer.ts'
import { loadBookModel } from './model-loader.ts'

beforeEach(force3d)

const layouts: BookLayout[] = ['daily', 'weekly', 'dailySpread', 'weeklySpread']
const view = { width: 400, height: 500 }

/**
 * The live page is the default here, and the options may override it. Disposal is registered at
 * once, so it also happens when a test fails.
 */
function rendererOf(options: BookRendererOptions = {}): Book3DRenderer {
  const renderer = new Book3DRenderer({ livePage: true, ...options })
  onTestFinished(() => renderer.dispose())
  return renderer
}

/**
 * The paper has 10 view pixels to the centimetre, with its corner at (50, 90). `pixel` reads the
 * canvas's own pixels, so a caller with a higher pixel ratio must multiply its coordinates.
 */
function draw(renderer: Book3DRenderer, layout: BookLayout, p: number) {
  const [width, height] = layoutSizeCm(layout)
  const paper = rectXYWH(50, 90, 10 * width, 10 * height)
  const pose = tiltCamera({ view, paper, p })
  renderer.setPose(pose, view, paper, p)
  renderer.render()
  return { paper, pose, pixel: pixelsOfCanvas(renderer.stage.canvas) }
}

test('each layout is built at once, then replaced by its model, within the budget and leaving nothing behind', async () => {
  const renderer = rendererOf()
  const held: object[] = []
  // The second round repeats the first, so that equal memory counts can show that nothing piles
  // up.
  for (const layout of [...layouts, ...layouts]) {
    renderer.setLayout(layout)
    draw(renderer, layout, 1)
    expect([renderer.source, renderer.last.drawCalls]).toEqual(['procedural', layout.endsWith('Spread') ? 10 : 8])
    await renderer.ready
    renderer.setBakedLight(await bakedLightSetFor(layout, 'cafe', 'evening'))
    draw(renderer, layout, 1)
    expect([renderer.source, renderer.bakedId]).toEqual(['model', `${layout}:cafe:evening`])
    expect(renderer.last.drawCalls).toBeLessThanOrEqual(6)
    expect(renderer.last.tris).toBeLessThanOrEqual(48_000)
    expect(renderer.last.textureMB).toBeLessThanOrEqual(30)
    // Copied, because three keeps updating the one `memory` object; without the copy all entries
    // would be equal whatever was left behind.
    held.push({ ...renderer.stage.gl.info.memory })
  }
  // Entry 4 is `daily` again, now after the other layouts, and must match entry 0; likewise for
  // the rest.
  expect(held.slice(4)).toEqual(held.slice(0, 4))
})

test('the top page ends within half a pixel of where the browser draws the tilted paper', async () => {
  // With four canvas pixels to a view pixel, the half pixel allowed below is two canvas pixels.
  // Antialiasing is off to keep the edge hard.
  const ratio = 4
  const renderer = rendererOf({ pixelRatio: ratio, livePage: false, antialias: false })
  renderer.setLayout('daily')
  await renderer.ready
  // A plain red page can be told from boards, page edges and shadow by colour alone.
  const red = Object.assign(document.createElement('canvas'), { width: 4, height: 4 })
  Object.assign(red.getContext('2d')!, { fillStyle: '#f00' }).fillRect(0, 0, 4, 4)
  renderer.setPage(red)
  for (const p of [0.15, 0.6, 1]) {
    const { paper, pose, pixel } = draw(renderer, 'daily', p)
    const matrix = new DOMMatrix(cssTransform3d(pose, view))
    const onScreen = (across: number, down: number): Point => {
      // The matrix has perspective, so x and y are places on the screen only after division by w.
      const { x, y, w } = matrix.transformPoint({ x: paper.x + across * paper.width, y: paper.y + down * paper.height })
      return { x: x / w, y: y / w }
    }
    // Offsets are in view pixels. Half a pixel inwards must be red and opaque, half a pixel
    // outwards must not be.
    const isPage = ({ x, y }: Point, dx: number, dy: number) => {
      const [r, g, , a] = pixel((x + dx) * ratio, (y + dy) * ratio)
      return r! > 128 && g! < 30 && a === 255
    }
    // Both ends of each edge, from inside and from outside.
    for (const along of [0.02, 0.98])
      for (const [point, dx, dy] of [
        [onScreen(0, along), 0.5, 0],
        [onScreen(1, along), -0.5, 0],
        [onScreen(along, 0), 0, 0.5],
        [onScreen(along, 1), 0, -0.5],
      ] as const)
        expect([isPage(point, dx, dy), isPage(point, -dx, -dy)], `${p} ${along} ${dx} ${dy}`).toEqual([true, false])
  }
})

test('the live page shows through, and at the hand-off the boards have slipped under it', async () => {
  const renderer = rendererOf()
  renderer.setLayout('dailySpread')
  await renderer.ready
  const alphaBeside = (p: number) => {
    const { pose, pixel } = draw(renderer, 'dailySpread', p)
    // The second and third corners bound the right-hand edge, and their midpoint is the place to
    // look beside.
    const [, far, near] = pose.quad
    const [x, y] = [(far.x + near.x) / 2, (far.y + near.y) / 2]
    // First the alpha 30 pixels inside the page, where the hole must leave 0; then whether the
    // book is opaque 1.2 pixels outside it. The boards stick out at 0.15 and no longer do at 0.02.
    return [pixel(x - 30, y)[3], pixel(x + 1.2, y)[3] === 255]
  }
  expect([alphaBeside(0.15), alphaBeside(0.02)]).toEqual([
    [0, true],
    [0, false],
  ])
})

test('only the newest load is taken, and a late one leaves the book as it looks', async () => {
  const onChange = vi.fn()
  const [renderer, calm] = [rendererOf({ onChange }), rendererOf()]
  // `ready` is read right after each `setLayout`, before the next call replaces it. The first and
  // third loads are both for `daily`, so the layout alone could not tell the stale one from the
  // newest.
  const loads = (['daily', 'weekly', 'daily'] as const).map((layout) => (renderer.setLayout(layout), renderer.ready))
  calm.setLayout('daily')
  await Promise.all([...loads, calm.ready])
  // `calm` loaded only once; the same image from both means the dropped loads left no trace.
  const [seen, wanted] = [renderer, calm].map((each) => (draw(each, 'daily', 1), each.stage.canvas.toDataURL()))
  expect([onChange.mock.calls.length, seen === wanted]).toEqual([1, true])
})

test('a model that is cut off leaves the procedural book, and one without pictures is refused', async () => {
  const entry = modelEntryFor('weekly')!
  // Fetched before `fetch` is spied on, so these are the model's real bytes.
  const bytes = new Uint8Array(await (await fetch(entry.glb)).arrayBuffer())
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const serve = vi.spyOn(window, 'fetch')
  onTestFinished(() => void vi.restoreAllMocks())
  serve.mockResolvedValueOnce(new Response(bytes.slice(0, 5000)))
  const renderer = rendererOf()
  renderer.setLayout('weekly')
  // The load fails, yet this wait must not throw: `ready` resolves and the failure is only warned
  // about.
  await renderer.ready
  expect([renderer.source, warn.mock.calls[0]![0]]).toEqual(['procedural', expect.stringContaining('did not load')])

  // Changes the first letter of the property name, so the loader no longer finds a picture there.
  // The length stays the same, which keeps the file's chunk sizes true, and latin1 gives one
  // character per byte, so the index found is a byte offset.
  bytes.set(new TextEncoder().encode('x'), new TextDecoder('latin1').decode(bytes).indexOf('baseColorTexture'))
  serve.mockResolvedValueOnce(new Response(bytes))
  const any = new MeshBasicMaterial()
  const loading = loadBookModel('weekly', entry, { cover: any, top: any, topVerso: any, rings: any })
  await expect(loading).rejects.toThrow("the model's Cover has no picture")
})

// Nothing is awaited, so the procedural book is judged. The pixel lies 3 below the near edge of
// the page, and its red must rise by more than 40 when the light comes from the other set.
test('a desk without baked pictures still turns the light on the page edges', () => {
  const renderer = rendererOf()
  renderer.setLayout('daily')
  const [behind, inFront] = [lightSetFor('library', 'evening'), lightSetFor('linen', 'evening')].map((set) => {
    renderer.setLightSet(set)
    const { pose, pixel } = draw(renderer, 'daily', 1)
    return pixel(view.width / 2, pose.quad[2].y + 3)[0]!
  })
  expect(inFront).toBeGreaterThan(behind! + 40)
})

test('every drawn desk has its pictures, and a shadow keeps its strength through the dusk', async () => {
  const desks = Object.keys(BAKED_LIGHT_VALUES).map((name) => name.split('-')[0]!)
  expect(layouts.every((layout) => desks.every((desk) => hasBakedLights(layout, desk)))).toBe(true)
  expect(await blendBakedLight('daily', 'pool', 0)).toBeNull()
  // The id carries 0.02 although 0.01 was asked for, so the mix is not taken as given.
  expect((await blendBakedLight('daily', 'beach', 0.01))!.id).toBe('daily:beach:0.02')
  const day = await bakedLightSetFor('daily', 'default', 'day')
  const underBook = ({ shadow }: typeof day) => pixelsOfCanvas(shadow)(shadow.width / 2, shadow.height / 2)[3]!
  // A set faded halfway into its own copy must look unchanged. Laying two half-strength layers
  // over each other would thin the shadow: 0.8 would become 0.4 + 0.4 × 0.6 = 0.64. The 2 allowed
  // of 255 leaves room for rounding.
  const dusk = crossFadeLightSets(day, { ...day, id: 'other' }, 0.5)
  expect(Math.abs(underBook(dusk) - underBook(day))).toBeLessThanOrEqual(2)
})
