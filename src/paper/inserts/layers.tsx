// What lies on an inserted page, from the paper upwards. A subject that draws on these pages adds its rows here.

import type { ComponentType } from 'react'
import { holdPaperTools } from '../../ui/state/paper-tools.ts'
import { InsertPaperItems } from '../pads/layer/insert-items.tsx'
import { InsertTextBoxes } from '../boxes/text-boxes.tsx'
import { insertInkCanvas, InsertInkLayer } from '../ink/insert-ink.tsx'
import { InsertDateHeader } from './date-header.tsx'
import { InsertRuling } from './ruling.tsx'
import type { InsertProps, ShownInsert } from './shown-insert.ts'

export interface InsertLayer {
  readonly name: string
  readonly Layer: ComponentType<InsertProps>
  /** On every page without it. */
  readonly on?: (page: ShownInsert) => boolean
  /** Runs when the page comes to the front, and its answer when it leaves. */
  readonly hold?: (page: ShownInsert) => () => void
}

const isKnown = ({ known }: ShownInsert) => known

/** Paint and marker ink go below the body; text boxes, pen ink, pads and the surface that takes ink above it, in that order. */
export const INSERT_LAYERS: readonly InsertLayer[] = [
  { name: 'ruling', Layer: InsertRuling },
  { name: 'paint', Layer: insertInkCanvas('paint'), on: ({ kind }) => kind.painted === true },
  { name: 'marker', Layer: insertInkCanvas('marker'), on: isKnown },
  { name: 'body', Layer: InsertKindBody },
  { name: 'text boxes', Layer: InsertTextBoxes, on: isKnown },
  { name: 'pen', Layer: insertInkCanvas('pen'), on: isKnown },
  { name: 'ink', Layer: InsertInkLayer, on: ({ known, live }) => known && live, hold: holdPaperTools },
  { name: 'date', Layer: InsertDateHeader },
  { name: 'pads and stickers', Layer: InsertPaperItems },
]

function InsertKindBody({ page }: InsertProps) {
  const { Body } = page.kind
  return Body && <Body page={page} />
}
