import { useMemo } from 'react'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { insertPaperPage } from '../page-in-front.ts'
import { PaperItemsLayer } from './paper-items-layer.tsx'

/** The pads and stickers of an inserted page. */
export function InsertPaperItems({ page: { entry, pageId, live, known } }: InsertProps) {
  const page = useMemo(() => insertPaperPage(entry, pageId), [entry, pageId])
  return <PaperItemsLayer page={page} interactive={live && known} />
}
