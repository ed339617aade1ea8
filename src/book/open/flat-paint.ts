// A flat turn as it is seen: the pages themselves swing about the hinge, or the next ones fade in.

import { coilRingSpan } from '../../core/page/coil.ts'
import type { TurnPlan } from './book-place.ts'
import { type BookStage, clipCoil, layerOf } from './book-stage.ts'
import {
  evenOddClip,
  faceAngles,
  hingeMid,
  leafPerspectiveScale,
  leafTransforms,
  projectLeafOutline,
  trimFromHinge,
  TURN_PERSPECTIVE_FACTOR,
  turnShading,
} from './leaf-turn.ts'

/**
 * Paints one moment of a turn by writing inline styles straight onto the layers under the root,
 * for an angle from 0 to 180. A fading plan changes only stacking and opacity and ends there.
 * Otherwise both faces of the leaf swing about the hinge, the coil is clipped to match the leaf's
 * outline, and a shadow strip is set on one side. These styles stay until resetFlatTurn clears
 * them.
 */
export function paintFlatTurn(stage: BookStage, { dir, pages, fade }: TurnPlan, angle: number): void {
  const { root, geo, u } = stage
  // A place without a page, or whose layer is not in the document, becomes null, which style
  // passes over.
  const [front, back, revealed] = [pages.front, pages.back, pages.revealed].map((page) => page && layerOf(root, page))
  if (fade) {
    const shown = angle / 180
    for (const layer of [back, revealed]) style(layer, { zIndex: '3', opacity: String(shown) })
    // The old front fades out only when no page is revealed in its place; at 45 degrees it is down
    // to 0.75 while the back is at 0.25.
    if (!pages.revealed) style(front, { opacity: String(1 - shown) })
    return
  }
  const length = geo.gutter / 2 + (geo.axis === 'h' ? geo.recto.width : geo.recto.height)
  const perspective = TURN_PERSPECTIVE_FACTOR * length
  const transforms = leafTransforms(geo.axis, dir, angle, perspective)
  const shading = turnShading(angle)
  const hinge = hingeMid(geo)
  // At exactly 90 degrees the back is already the visible face.
  const seen = angle < 90 ? 'front' : 'back'
  for (const [face, layer] of [['front', front] as const, ['back', back] as const]) {
    style(layer, {
      transform: transforms[face],
      transformOrigin: `${hinge.x}px ${hinge.y}px`,
      zIndex: '3',
      opacity: face === seen ? '1' : '0',
    })
    style(layer?.querySelector(':scope > .tb-leaf-shade'), { opacity: shading[face].toFixed(3) })
  }

  const { side } = pages[seen]
  // The cut takes paper away at the hinge before the outline is projected. The wires behind get
  // the whole leaf, those in front a leaf shortened by the span of a ring.
  const outline = (cut: number) => {
    const paper = trimFromHinge(geo[side], side, geo.axis, cut)
    return evenOddClip(projectLeafOutline(geo.axis, faceAngles(geo.axis, dir, angle)[seen], perspective, hinge, paper))
  }
  clipCoil(root, outline(0), outline(coilRingSpan(u)))

  const edge = leafPerspectiveScale(angle, length, perspective)
  const shaded = edge.side === 'lifted' ? pages.front.side : pages.back.side
  for (const strip of root.querySelectorAll<HTMLElement>(':scope > .tb-cast > .strip')) {
    const on = strip.parentElement!.dataset.side === shaded
    // The edge is measured from the hinge, but the strip moves from the inner edge of its page,
    // half a gutter further out. An edge at 300 with a gutter of 40 gives 280 on the recto and
    // -280 on the verso.
    const away = (shaded === 'recto' ? 1 : -1) * (edge.at - geo.gutter / 2)
    const along = geo.axis === 'h' ? 'X' : 'Y'
    style(strip, {
      opacity: on ? String(shading.cast) : '',
      transform: `translate${along}(${away}px) scale${along}(${shading.castWidth})`,
    })
  }
}

export function resetFlatTurn({ root }: BookStage): void {
  const moved = ':scope > .tb-page, :scope > .tb-page > .tb-leaf-shade, :scope > .tb-cast > .strip'
  // An empty string removes the inline value, so the stylesheet's own applies again.
  for (const element of root.querySelectorAll<HTMLElement>(moved))
    style(element, { transform: '', transformOrigin: '', zIndex: '', opacity: '' })
  clipCoil(root, '', '')
}

function style(element: HTMLElement | null | undefined, values: Partial<CSSStyleDeclaration>): void {
  if (element) Object.assign(element.style, values)
}
