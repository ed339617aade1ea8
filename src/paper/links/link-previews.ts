// What the host found out about the linked pages: asked once for each address, and kept as long as the window lives.

import { useEffect, useSyncExternalStore } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { leftOut } from '../../bridge/left-out.ts'
import type { DayLink } from '../../core/links/day-links.ts'
import { iconKeyOf, normaliseDayLink } from '../../core/links/links.ts'
import type { DayKey } from '../../core/records/types.ts'
import { type PlannerStore, usePlanner } from '../../store/planner-store.ts'
import { holdPicturesFor } from '../../ui/first-need.tsx'

/** A page that told nothing is asked again after this time. */
const RETRY_MS = 600_000

/** Absent where the host has none, and in a window that does without. */
const previews = () => (leftOut().includes('previews') ? undefined : getBridge().links)

/** Null where the host has none. */
const pictures = new Map<string, string | null>()
const askedPictures = new Set<string>()
const running = new Set<string>()
const known = new Map<string, Pick<DayLink, 't' | 'i'>>()
/** Cards that were given their title. Only once, or undoing it would bring it back. */
const served = new Set<string>()
const emptySince = new Map<string, number>()
const siteNames = new Map<string, string>()

let version = 0
const listeners = new Set<() => void>()

function changed(): void {
  version++
  for (const listener of listeners) listener()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export async function loadLinkImage(id: string): Promise<void> {
  const links = previews()
  if (!links || askedPictures.has(id)) return
  askedPictures.add(id)
  const picture = await links.image(id).catch(() => null)
  if (picture === null && pictures.has(id)) return
  pictures.set(id, picture)
  changed()
}

/** The picture as a data address, null when there is none, undefined while nobody knows. */
export function useLinkImage(id: string | undefined): string | null | undefined {
  const picture = useSyncExternalStore(subscribe, () => (id ? pictures.get(id) : null))
  useEffect(() => {
    if (id && !askedPictures.has(id)) holdPicturesFor(loadLinkImage(id))
  }, [id])
  return previews() ? picture : null
}

const iconIds = new Map<string, string>()

export function useSiteIcon(host: string): string | null | undefined {
  let id = iconIds.get(host)
  if (!id) iconIds.set(host, (id = iconKeyOf(host)))
  return useLinkImage(id)
}

/** What the site calls itself, and whether its page is being read. */
export function useLinkState(address: string): { readonly site: string | undefined; readonly loading: boolean } {
  useSyncExternalStore(subscribe, () => version)
  return { site: siteNames.get(address), loading: running.has(address) }
}

/** Asks the host for the page behind a link, and keeps its title and picture with every such link of the day. */
export async function fetchLinkPreview(planner: PlannerStore, day: DayKey, link: DayLink): Promise<void> {
  const links = previews()
  const address = normaliseDayLink(link.u)
  const book = planner.getState().dataOf
  if (!links || address === null || book === null || running.has(address)) return
  running.add(address)
  changed()
  try {
    const preview = await links.preview(address)
    if (!preview) return void emptySince.set(address, Date.now())
    const { title, site, image, icon } = preview
    const found = { ...(title && { t: title }), ...(image && { i: image }) }
    known.set(address, found)
    if (site) siteNames.set(address, site)
    // A picture may have been renewed under the same id.
    for (const id of [image, icon])
      if (id) {
        askedPictures.delete(id)
        void loadLinkImage(id)
      }
    giveToCard(planner, book, day, link, found)
  } catch {
    // The card stays as it is.
    emptySince.set(address, Date.now())
  } finally {
    running.delete(address)
    changed()
  }
}

function giveToCard(
  planner: PlannerStore,
  book: string,
  day: DayKey,
  link: DayLink,
  found: Pick<DayLink, 't' | 'i'>,
): void {
  const card = [book, day, link.at, link.u].join(' ')
  if (served.has(card)) return
  served.add(card)
  planner.noteLinkPreview(book, day, link.u, found)
}

/** Not for the card in which somebody writes: half an address may be that of another site. */
export function useLinkPreviews(
  day: DayKey,
  links: readonly DayLink[],
  live: boolean,
  writtenSlot: number | null,
): void {
  const planner = usePlanner()
  useEffect(() => {
    if (!live) return
    for (const [slot, link] of links.entries()) {
      const address = normaliseDayLink(link.u)
      const book = planner.getState().dataOf
      if (address === null || book === null || slot === writtenSlot) continue
      const found = known.get(address)
      if (found && !link.t && !link.i) giveToCard(planner, book, day, link, found)
      if (!found && Date.now() - (emptySince.get(address) ?? -Infinity) >= RETRY_MS)
        void fetchLinkPreview(planner, day, link)
    }
  }, [planner, day, links, live, writtenSlot])
}
