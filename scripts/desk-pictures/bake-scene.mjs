// Makes all pictures of a scene from its one world, so that no seam shows between them.
import { luminance } from '../../src/core/desk/light/colour.ts'
import { DESK_SCENE_CONSTANTS } from '../../src/core/desk/light/constants.ts'
import { goboVisibility } from '../../src/core/desk/light/gobos.ts'
import { irradianceAt, lightRigFor } from '../../src/core/desk/light/model.ts'
import { isImageScene } from '../../src/core/desk/light/rigs.ts'
import { sceneMetaOf } from '../../src/core/desk/scene-pictures.ts'
import { DESK_TIMES } from '../../src/core/desk/themes.ts'
import { checkMean, checkOverlap, checkUnclipped, checkWraps } from './checks.mjs'
import {
  canvasOf,
  paintTextures,
  releaseTextures,
  resized,
  savePicture,
  saveWebp,
  settings,
  shade,
  textureOf,
} from './shader.mjs'

/**
 * Draws a world's GLSL once for each time of the desk, as plates, a panorama, standing things and
 * a tile, and for image scenes also as fields of light. `bakeScene` builds one `render` for each
 * time, which puts the world between the shared code before and after it and closes with a body
 * from `PICTURES`. An area in centimetres, or in degrees for the panorama, picks what is seen. The
 * exposure has to be measured first, since the plates and the fields depend on it, and the
 * textures live until that time's last picture.
 */
const PX_PER_CM = { far: 4, wide: 10, near: 30, detail: 50, standing: 30 }
/**
 * Sets the panorama's size and also the pixel width that `groundSeen` reckons with. It must be
 * whole, because the GLSL puts a decimal point behind it.
 */
const PX_PER_DEGREE = 20
/** From this latitude down the plates always lie over the panorama, where detail would only cost bytes. */
const COVERED_BELOW = -21
const PLATE_QUALITY = { far: 0.75, wide: 0.7, near: 0.7, detail: 0.66 }
const NEAR_FIELD = [-100, -60, 100, 60]
/**
 * Left, top, right and bottom in centimetres. An image scene needs an entry under its id, for its
 * far field and for its meta file.
 */
const FAR_FIELDS = {
  camp: [-230, -230, 280, 320],
  picnic: [-130, -100, 130, 160],
  pool: [-1200, -1135, 1200, 320],
  space: [-170, -66, 170, 170],
}

/**
 * `lit` is declared ahead because a world may call `groundSeen` before `lit` has its body. Lookups
 * of the rig stop at 299, just inside the texture's edge at 300. Seen straight down from 50 cm, a
 * pixel covers 50 * radians(1/20), about .044 cm. The limits on `ray.z` keep a ray along the
 * horizon from dividing by 0.
 */
const BEFORE_WORLD = /* glsl */ `
vec3 lit(vec2 p, float px);
vec3 rigLight(vec2 p) { return rigField(clamp(p, -299., 299.)).rgb; }
/** The lit ground where a ray that points down meets it. */
vec3 groundSeen(vec3 eye, vec3 ray) {
  float far = -eye.z / min(ray.z, -1e-4);
  return lit(eye.xy + far * ray.xy, far * radians(1. / ${PX_PER_DEGREE}.) / sqrt(max(-ray.z, 1e-4)));
}`

/**
 * Relies on the world for `ground`, `light` and `glow`, so it must follow it. Evening halves the
 * lit ground but not what glows.
 */
const AFTER_WORLD = /* glsl */ `
/** At night the eye is used to the bright paper, and the ground beside it looks darker. */
vec3 lit(vec2 p, float px) { return ground(p, px) * light(p) * exposure * (1. - .5 * evening) + glow(p, px); }
vec2 placeOf(vec2 uv) { return mix(area.xy, area.zw, uv); }
float pixelWidth() { return abs(area.z - area.x) / pictureSize.x; }`

/**
 * Bodies of `picture`, by kind. `field` alone skips `display`, as its linear light is encoded
 * later. In `tile`, four places share each pixel: at the right edge its own place has share 0 and
 * the one a tile back has share 1, which is the left edge again.
 */
const PICTURES = {
  plate: /* glsl */ `
    vec2 p = placeOf(uv), margin = min(p - area.xy, area.zw - p);
    return vec4(display(lit(p, pixelWidth())), feather > 0. ? ramp(0., feather, margin.x) * ramp(0., feather, margin.y) : 1.);`,
  field: /* glsl */ `return vec4(light(placeOf(uv)) * exposure, 1.);`,
  panorama: /* glsl */ `
    vec2 angle = radians(placeOf(uv));
    return vec4(display(beyond(panoramaEye, vec3(sin(angle.x) * cos(angle.y), -cos(angle.x) * cos(angle.y), sin(angle.y)))), 1.);`,
  standing: /* glsl */ `vec4 lamp = standing(placeOf(uv)); return vec4(display(lamp.rgb), lamp.a);`,
  // Towards its right and bottom edges it becomes what lies beyond its left and top ones.
  tile: /* glsl */ `
    vec2 over = vec2(ramp(.8, 1., uv.x), ramp(.8, 1., uv.y));
    vec3 colour = vec3(0.);
    for (float i = 0.; i < 4.; i++) {
      vec2 back = vec2(mod(i, 2.), floor(i / 2.)), share = mix(1. - over, over, back), p = placeOf(uv - back);
      if (share.x * share.y > 0.) colour += share.x * share.y * (ground(p, pixelWidth()) * (1. - .9 * evening) + glow(p, pixelWidth()));
    }
    return vec4(display(colour), 1.);`,
}

export async function bakeScene(theme, world) {
  const tmax = {}
  for (const time of DESK_TIMES) {
    const evening = time === 'evening' ? 1 : 0
    const { pano, standing, ...plates } = sceneMetaOf(theme.id)[time]
    const textures = { rigField: rigTexture(theme.id, time), ...paintTextures(world.textures, evening) }
    const uniforms = { evening, exposure: 1, feather: 0, panoramaEye: pano.eye }
    const render = (kind, area, scale, own) =>
      shade({
        width: Math.ceil(Math.abs(area[2] - area[0]) * scale * settings.size),
        height: Math.ceil(Math.abs(area[3] - area[1]) * scale * settings.size),
        glsl: [BEFORE_WORLD, world.glsl, AFTER_WORLD, `vec4 picture(vec2 uv) { ${PICTURES[kind]} }`].join('\n'),
        textures,
        // A world smooths its own edges, by the width of a pixel.
        samples: 1,
        uniforms: { ...uniforms, area, ...own },
      })
    // Scales the light so that the middle of the paper reaches the luminance set for this time: a
    // target of .8 over a measured .4 gives 2. The measuring itself runs with exposure 1. `render`
    // spreads `uniforms` anew at each call, so later pictures get the new value.
    uniforms.exposure = DESK_SCENE_CONSTANTS.field.exposure[time] / luminance(render('field', [-1, -1, 1, 1], 0.5).data)

    await bakePlates(plates, render)
    await bakePanorama(pano, render)
    // The area runs from `h` down to 0, which puts the top of the thing in the first row.
    for (const { file, w, h } of standing)
      await savePicture(file, canvasOf(render('standing', [-w / 2, h, w / 2, 0], PX_PER_CM.standing)), 0.9)
    const tile = evening ? theme.tileEvening : theme.tile
    if (tile) await bakeTile(tile, theme.tileCm ?? 40, theme[time].tokens.desk, render)
    if (isImageScene(theme.id)) tmax[time] = await bakeFields(theme.id, time, render)
    releaseTextures(textures)
  }
  if (!isImageScene(theme.id)) return
  const bounds = ([x0, y0, x1, y1]) => ({ x0, y0, x1, y1 })
  const meta = { version: 'v1', id: theme.id, tmax, near: bounds(NEAR_FIELD), far: bounds(FAR_FIELDS[theme.id]) }
  // `btoa` takes only characters up to U+00FF, so the meta must hold no others. Its `tmax` is
  // needed to turn the bytes of the fields back into light.
  await globalThis.saveAsset(`bg/${theme.id}/meta.json`, btoa(`${JSON.stringify(meta, null, 2)}\n`))
}

/**
 * Goes from the lowest plate to the topmost, because each is compared with the one beneath it;
 * `far` has none. Only `near` and `detail` fade out at their edges.
 */
async function bakePlates(plates, render) {
  let lower
  for (const part of ['far', 'wide', 'near', 'detail']) {
    const { file, rect } = plates[part]
    const feather = part === 'near' || part === 'detail' ? plates[part].feather : 0
    const plate = { file, rect, feather, canvas: canvasOf(render('plate', rect, PX_PER_CM[part], { feather })) }
    checkUnclipped(file, plate.canvas)
    if (lower) checkOverlap(lower, plate)
    await savePicture(file, plate.canvas, PLATE_QUALITY[part])
    lower = plate
  }
}

async function bakePanorama({ file, lon, latMin, latMax }, render) {
  const canvas = canvasOf(render('panorama', [-lon, latMax, lon, latMin], PX_PER_DEGREE))
  // Degrees below the top times the real pixels per degree, so it holds at other picture sizes
  // too. With `latMax` 39 and 20 pixels a degree, the blur starts at row 1200.
  blurBelow(canvas, ((latMax - COVERED_BELOW) * canvas.width) / (2 * lon))
  await savePicture(file, canvas, 0.8)
  await savePicture(`${file}_s`, resized(canvas, 512))
}

/**
 * Shrinking to a sixteenth and stretching back blurs the picture; the clip leaves the rows above
 * untouched.
 */
function blurBelow(canvas, row) {
  const surface = canvas.getContext('2d')
  const coarse = resized(resized(canvas, canvas.width / 4), canvas.width / 16)
  surface.beginPath()
  surface.rect(0, row, canvas.width, canvas.height)
  surface.clip()
  surface.drawImage(coarse, 0, 0, canvas.width, canvas.height)
}

/**
 * The scale cancels the size, so a tile of any width comes to about 1024 pixels at full size: 40
 * cm gives 25.6 pixels per cm.
 */
async function bakeTile(name, sizeCm, deskColour, render) {
  const canvas = canvasOf(render('tile', [-sizeCm / 2, -sizeCm / 2, sizeCm / 2, sizeCm / 2], 1024 / sizeCm))
  checkWraps(name, canvas)
  checkMean(name, canvas, deskColour)
  await savePicture(name, canvas, 0.6)
}

/** Answers the light that a byte of 255 stands for. */
async function bakeFields(id, time, render) {
  const far = FAR_FIELDS[id]
  // The near field has 2 pixels per cm, while the far one is about 192 wide whatever ground it
  // spans.
  const fields = { near: render('field', NEAR_FIELD, 2), far: render('field', far, 192 / (far[2] - far[0])) }
  // Alpha is among the values and is 1 in a field, so `tmax` lies between 1 and 8.
  const brightest = ({ data }) => data.reduce((most, value) => Math.max(most, value), 0)
  // Under a lantern it may be a hundred times brighter than on the paper, which would leave the paper few steps.
  const tmax = Number(Math.min(8, Math.max(brightest(fields.near), brightest(fields.far))).toFixed(4))
  for (const [part, field] of Object.entries(fields)) {
    // Light is stored as a share of `tmax` with a gamma of 2.2, which gives dim light more steps.
    // With `tmax` 4, a light of 1 becomes .25 ** (1 / 2.2), about .53. `tmax` is rounded
    // beforehand, so the meta names the very number used here.
    const data = field.data.map((value, at) => (at % 4 === 3 ? 1 : (Math.max(0, value) / tmax) ** (1 / 2.2)))
    await saveWebp(`bg/${id}/field_${part}_${time}.webp`, canvasOf({ ...field, data }), 1)
  }
  return tmax
}

/**
 * Works out the rig's light, gobos included, on the plane of height 0 over a square of 600 cm
 * round the middle, so that shaders can look it up.
 */
function rigTexture(id, time) {
  const light = lightRigFor(id, time)
  const size = Math.round((isImageScene(id) ? 100 : 1200) * settings.size)
  const data = new Float32Array(size * size * 4)
  for (let cell = 0; cell < size * size; cell++) {
    // Takes the middle of a cell: with 100 cells of 6 cm, the first lies at -297 and the last at
    // 297.
    const point = [cell % size, Math.floor(cell / size)].map((index) => ((index + 0.5) / size) * 600 - 300).concat(0)
    const { v, fab } = goboVisibility(light.rig, point)
    data.set([...irradianceAt(light, point, v, fab).map((value) => value * light.expo), 1], 4 * cell)
  }
  return textureOf({ width: size, height: size, data }, [-300, -300, 300, 300])
}
