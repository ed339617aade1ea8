/*
 * Builds the page of pads for an inserted page and hands it to the shared items layer, which takes
 * presses only while the insert is both live and known.
 */
import { useMemo } from 'react'
import type { InsertProps } from '../../inserts/shown-insert.ts'
import { usePhotoGuests } from '../../photos/guests.tsx'
import { insertPaperPage } from '../page-in-front.ts'
import { PaperItemsLayer } from './paper-items-layer.tsx'

/** The pads, stickers and photos of an inserted page. */
export function InsertPaperItems({ page: shown }: InsertProps) {
  const { entry, pageId, days, live, known } = shown
  const page = useMemo(() => insertPaperPage(entry, pageId, days), [entry, pageId, days])
  return <PaperItemsLayer page={page} interactive={live && known} guests={usePhotoGuests(shown)} />
}
