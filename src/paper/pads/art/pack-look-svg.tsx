// A drawing's operations as elements of a vector picture.
import { type RefCallback, useCallback } from 'react'
import type { ArtOp } from '../../../core/art/ops.ts'
import { compactJoin, mapPath, type Path } from '../../../core/art/path.ts'
import { twoDecimals } from '../../../core/base/numbers.ts'
import { remembered } from '../../../core/base/produce.ts'

// A crowded page has hundreds of these elements, and making them is a good part of what it costs to open. So a page takes them over,
// as they are, from one that no longer shows them, and React knows only the element that they hang in.
/** The `ref` of the element in which the drawing is to stand, below all else there. */
export function useDrawnArt(ops: readonly ArtOp[]): RefCallback<SVGElement> {
  return useCallback(
    (holder: SVGElement | null) => {
      const drawing = takeSpare(ops) ?? drawingOf(ops)
      holder?.prepend(drawing)
      return () => {
        drawing.remove()
        keepSpare(ops, drawing)
      }
    },
    [ops],
  )
}

/** As many as two crowded pages have. */
const MOST_SPARE = 80

const spare: { readonly ops: readonly ArtOp[]; readonly drawing: SVGElement }[] = []

function takeSpare(ops: readonly ArtOp[]): SVGElement | undefined {
  const at = spare.findIndex((one) => one.ops === ops)
  return at < 0 ? undefined : spare.splice(at, 1)[0]!.drawing
}

function keepSpare(ops: readonly ArtOp[], drawing: SVGElement): void {
  spare.push({ ops, drawing })
  if (spare.length > MOST_SPARE) spare.shift()
}

/** Attributes without a value are left out. */
function element(name: string, attributes: Readonly<Record<string, string | number | undefined>>): SVGElement {
  const made = document.createElementNS('http://www.w3.org/2000/svg', name)
  for (const [key, value] of Object.entries(attributes)) if (value !== undefined) made.setAttribute(key, `${value}`)
  return made
}

let clips = 0

/** What most paths share stands on their group, and a filled shape with an outline is one element. */
function drawingOf(ops: readonly ArtOp[]): SVGElement {
  const drawing = element('g', { fill: 'none', 'stroke-linecap': 'round', 'stroke-linejoin': 'round' })
  const groups = [drawing]
  for (let next = 0; next < ops.length; next++) {
    const op = ops[next]!
    const group = groups.at(-1)!
    if (op.op === 'restore') {
      if (groups.length > 1) groups.pop()
    } else if (op.op === 'clip') {
      const id = `pack-clip-${clips++}`
      const [clip, clipped] = [element('clipPath', { id }), element('g', { 'clip-path': `url(#${id})` })]
      clip.append(element('path', { d: compactJoin(op.d) }))
      group.append(clip, clipped)
      groups.push(clipped)
    } else if (op.op === 'image') {
      const { url: href, x, y, w: width, h: height } = op
      group.append(element('image', { href, x, y, width, height, preserveAspectRatio: 'none' }))
    } else {
      const after = ops[next + 1]
      const outline = op.op === 'fill' && after?.op === 'stroke' && after.d === op.d ? after : null
      if (outline) next++
      const stroke = op.op === 'stroke' ? op : outline
      group.append(
        element('path', {
          d: pathText(op.d),
          ...(op.op === 'fill' && { fill: `#${op.color}`, 'fill-opacity': op.a }),
          ...(stroke && {
            stroke: `#${stroke.color}`,
            'stroke-opacity': stroke.a,
            'stroke-width': stroke.w,
            'stroke-linecap': stroke.cap === 'round' ? undefined : stroke.cap,
            'stroke-linejoin': stroke.join === 'round' ? undefined : stroke.join,
            'stroke-dasharray': stroke.dash?.join(' '),
          }),
        }),
      )
    }
  }
  return drawing
}

/** Writing a path out costs more than drawing it, and every star on a page is the same star. */
const pathText = remembered((path: Path) => compactJoin(mapPath(path, (x, y) => [twoDecimals(x), twoDecimals(y)])))
