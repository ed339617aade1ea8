// Trees and grass, seen from the side with the sun at the upper left. y runs down.
import { blade, dab, gradient, line, placed, shape, times, toneOf, TURN } from './brushes.mjs'

/**
 * From dark to light, an order the painters rely on: they ask `toneOf` for more light by a higher
 * number, and `fir` takes entry 0 for its dark core.
 */
export const LEAF_GREENS = ['#27472F', '#345A36', '#47713D', '#5F8A45', '#7FA450', '#A3BF64', '#C6D685']

/** Clumps of leaves, each lit on its own, so that the outline is ragged and the inside has depth. */
export function crown(surface, between, palette, [x, y, rx, ry], leaf) {
  const radius = 0.34 * Math.min(rx, ry)
  // The count follows the clump's area measured in leaves, up to 420: a radius of 0.48 with leaves
  // of 0.16 gives about 26.
  const leaves = Math.min(420, 2.2 * (radius / leaf) ** 2 + 6)
  times(Math.round((30 * Math.max(rx, ry)) / Math.min(rx, ry)), (_, front) => {
    // The root spreads clumps evenly over the ellipse instead of crowding its middle. Later ones,
    // which lie in front, keep further in: at most 0.9 of the way out at first, 0.7 at last.
    const [angle, out] = [between(0, TURN), Math.sqrt(between()) * (0.9 - 0.2 * front)]
    const [u, v] = [out * Math.cos(angle), out * Math.sin(angle)]
    times(leaves, () => {
      const [way, reach] = [between(0, TURN), between() ** 0.6 * 1.15]
      const [du, dv] = [reach * Math.cos(way), reach * Math.sin(way)]
      // Right and down are darker, for the clump in the crown and for the leaf in its clump. With
      // `front` at 1, a clump's middle has 0.69 at u = v = -0.5 and 0.35 at 0.5, before the random
      // part.
      const light = 0.4 + 0.12 * front - 0.14 * u - 0.2 * v - 0.1 * du - 0.22 * dv + between(-0.12, 0.12)
      const at = [x + u * rx + du * radius * 1.25, y + v * ry + dv * radius * 0.85]
      dab(surface, toneOf(palette, light), ...at, leaf * between(0.7, 1.3), leaf * 0.62, between(-1, 1))
    })
  })
}

export function tree(surface, between, palette, [x, foot, height], leaf) {
  placed(surface, [x, foot, height], () => {
    const bark = gradient(surface, [-0.04, 0, 0.04, 0], ['#8A735A', '#54432F', '#372D24'])
    shape(surface, bark, 'M-.055 0Q-.02-.04-.022-.5H.022Q.02-.04.055 0Q0 .012-.055 0')
    for (const side of [-1, 1])
      line(surface, '#4A3B2C', 0.018, `M0 ${between(-0.28, -0.18)}Q${side * 0.12}-.3 ${side * 0.22}-.52`)
    // Inside `placed` a unit is the tree's height, so the leaf is divided by it to keep the size
    // that the caller gave.
    crown(surface, between, palette, [0, -0.64, 0.52, 0.37], leaf / height)
  })
}

export function fir(surface, between, palette, [x, foot, height]) {
  placed(surface, [x, foot, height], () => {
    shape(surface, '#4A3A2C', 'M-.013 0L0-.95L.013 0')
    shape(surface, palette[0], 'M-.11-.14L0-.9L.11-.14')
    const tiers = Math.round(9 + height * 0.7)
    // Tiers go from the bottom up, so that each overlaps the one below. The root in `reach` pushes
    // boughs out to the silhouette, which narrows from 0.222 to 0.012.
    times(tiers, (_, up) =>
      times(7, () => {
        const side = between(-1, 1)
        const reach = Math.sign(side) * Math.abs(side) ** 0.5 * (0.21 * (1 - up) + 0.012)
        const root = -0.2 - 0.79 * up + between(-0.015, 0.015)
        times(3 + height * 0.9 * (1.15 - up), () => {
          const along = between(0.15, 1)
          const y = root + Math.sin(along * 2) * 0.07 * (1.1 - up)
          const light = 0.16 + 0.36 * along - 0.3 * side * along + between(-0.14, 0.14)
          // The added 0.1 / height comes to 0.1 in the caller's units, which keeps the needles of
          // small, distant firs from vanishing.
          const [angle, length] = [TURN / 4 - side * between(0.4, 1.5), between(0.02, 0.04) + 0.1 / height]
          blade(surface, toneOf(palette, light), reach * along, y, angle, length, length * 0.22)
        })
      }),
    )
  })
}

/** A palm's leaf. `droop` is how much it hangs: 0 when seen from above. */
export function frond(surface, between, palette, [x, y, length, angle], droop) {
  const light = between(0.2, 0.7) - 0.2 * Math.cos(angle)
  const at = (along) => [x + length * along * Math.cos(angle), y + length * along * (Math.sin(angle) + droop * along)]
  times(30, (_, along) => {
    // The direction of the curve in `at`: the derivative of droop * along² is 2 * droop * along.
    const heading = Math.atan2(Math.sin(angle) + 2 * droop * along, Math.cos(angle))
    // Leaflets are longest near the middle: the sine is 0.43 at the base, 1 at about 0.49 and 0.38
    // at the tip.
    const size = length * 0.27 * Math.sin(0.45 + 2.3 * along)
    line(surface, toneOf(palette, light), length * 0.009, `M${at(along)}L${at(along + 0.035)}`)
    for (const side of [-1, 1]) {
      const way = heading + side * (1.05 - 0.6 * along) + between(-0.08, 0.08)
      const hanging = Math.atan2(Math.sin(way) + droop, Math.cos(way))
      const colour = toneOf(palette, light + between(-0.15, 0.2))
      blade(surface, colour, ...at(0.05 + along * 0.97), hanging, size, length * 0.019)
    }
  })
}

export function palm(surface, between, [x, foot, height], lean) {
  times(70, (ring, up) => {
    // The square lets the trunk leave the ground upright and bend more as it rises. At the top the
    // shift is lean * height, the point from which the leaves below start.
    const [across, radius] = [x + lean * height * up * up, height * (0.024 - 0.011 * up ** 0.5)]
    const bark = gradient(
      surface,
      [across - radius, 0, across + radius, 0],
      [ring % 3 ? '#C4AC8A' : '#9A8266', '#64513F'],
    )
    dab(surface, bark, across, foot - height * up, radius, height * 0.014)
  })
  times(17, (index) => {
    const leaf = [
      x + lean * height,
      foot - height,
      height * between(0.32, 0.43),
      -TURN / 4 + 2.1 * Math.sin(index * 2.4),
    ]
    frond(surface, between, LEAF_GREENS, leaf, 0.55)
  })
}

export function tuft(surface, between, palette, [x, foot, height]) {
  times(9, () => {
    const [angle, length] = [-TURN / 4 + between(-0.5, 0.5), height * between(0.5, 1)]
    const colour = toneOf(palette, between(0.3, 1))
    blade(surface, colour, x + between(-0.4, 0.4) * height, foot, angle, length, height * 0.07, between(-0.3, 0.3))
  })
}
