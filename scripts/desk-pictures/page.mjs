// What make-desk-pictures.mjs asks of its page.
import { isImageScene } from '../../src/core/desk/light/rigs.ts'
import { sceneMetaOf } from '../../src/core/desk/scene-pictures.ts'
import { DESK_THEMES, DESK_TIMES, deskThemeById } from '../../src/core/desk/themes.ts'
import { bakeDesk } from './bake-desk.mjs'
import { bakeScene } from './bake-scene.mjs'
import { settings } from './shader.mjs'

export { derive } from './derive.mjs'

/**
 * Each glob maps a path to a function that imports the module when called, so `paint` loads just
 * the one it needs. The keys are the paths as written here, and the lookups must spell them alike.
 */
const desks = import.meta.glob('./desks/*.mjs')
const scenes = import.meta.glob('./scenes/*.mjs')

export const themeIds = () => DESK_THEMES.map(({ id }) => id)

export async function paint(id, { quick }) {
  // This changes the shared `settings` and nothing here sets them back, so later calls on the same
  // page stay quick.
  if (quick) Object.assign(settings, { samples: 1, size: 0.45 })
  const theme = deskThemeById(id)
  if (sceneMetaOf(id)) await bakeScene(theme, await scenes[`./scenes/${id}.mjs`]())
  else if (theme.tile) await bakeDesk(theme, await desks[`./desks/${id}.mjs`]())
}

/** Below `assets`. */
export function filesInUse(id) {
  const theme = deskThemeById(id)
  const names = [theme.tile, theme.tileEvening, ...[...theme.overlays, ...theme.props].map(({ asset }) => asset)]
  const baked = isImageScene(id) ? ['meta.json'] : []
  for (const time of DESK_TIMES) {
    names.push(theme[time].preview, ...Object.values(theme[time].maps ?? {}).map(({ desk }) => desk))
    // `standing` is a list of plates and is taken out first; the other entries are single plates
    // with a `file`.
    const { standing = [], ...plates } = sceneMetaOf(id)?.[time] ?? {}
    names.push(
      ...[...standing, ...Object.values(plates)].map(({ file }) => file),
      plates.pano && `${plates.pano.file}_s`,
    )
    if (isImageScene(id)) baked.push(`field_near_${time}.webp`, `field_far_${time}.webp`)
  }
  // Absent pictures are dropped before the names become paths, or `desk/undefined.webp` would be
  // listed.
  return [...names.filter(Boolean).map((name) => `desk/${name}.webp`), ...baked.map((file) => `bg/${id}/${file}`)]
}
