// The canvas of a touch form's curl over its page, and the hidden place where other pages are laid out for their pictures.

import { useLayoutEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { createStore, type StoreApi } from 'zustand/vanilla'
import { clamp } from '../../core/base/numbers.ts'
import type { Rect } from '../../core/base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import { usePagePlace } from '../../paper/frame/page-frame.tsx'
import { PageFace } from '../../paper/page-face.tsx'
import { positionKey } from '../../store/nav/position.ts'
import type { HeldRegion } from '../curl/outline.ts'
import type { RasterHost } from '../snapshots/bitmap-cache.ts'
import type { WantedPage } from '../snapshots/picture-cache.ts'
import { type MeasuredPage, RasterCurl } from './raster-curl.ts'
import { ringsElementOf } from './rings-copy.ts'

type Mounts = StoreApi<{ readonly pages: readonly WantedPage[]; readonly onDrawn?: (place: HTMLElement) => void }>

/** Stands beside the page's layer and its rings. A camera marks what it moves with `data-in-motion`. */
export function RasterPaperCurl({ kind }: { kind: PageKind }) {
  const place = useRef<HTMLDivElement>(null)
  const [mounts] = useState<Mounts>(() => createStore(() => ({ pages: [] })))
  const { x, y, width, height } = usePagePlace(kind)
  const page = useRef({ kind, rect: { x, y, width, height } })
  const curl = useRef<RasterCurl | null>(null)

  useLayoutEffect(() => {
    const box = place.current!
    // A canvas that has given its GPU back cannot get it again.
    const canvas = document.createElement('canvas')
    canvas.style.cssText = 'position: absolute; visibility: hidden'
    curl.current = RasterCurl.createRaster(canvas, {
      measure: () => measurePage(box, page.current.kind, page.current.rect),
      isMoving: () => box.closest('[data-in-motion]') !== null,
      raster: rasterHost(box, mounts),
      cover: (region) => hideRingsUnder(region, ringsElementOf(box), page.current.rect),
    })
    if (curl.current) box.append(canvas)
    const onResize = () => curl.current?.prewarmIn(450)
    addEventListener('resize', onResize)
    return () => {
      removeEventListener('resize', onResize)
      curl.current?.dispose()
      canvas.remove()
    }
  }, [mounts])
  useLayoutEffect(() => {
    page.current = { kind, rect: { x, y, width, height } }
    curl.current?.setKind(kind)
    curl.current?.land()
    curl.current?.remeasure()
  }, [kind, x, y, width, height])

  const style = { ...rectStyle({ x, y, width, height }), position: 'fixed', zIndex: 4, pointerEvents: 'none' } as const
  return (
    <>
      <div ref={place} data-curl-overlay="" style={style} />
      <MountedPages mounts={mounts} />
    </>
  )
}

function MountedPages({ mounts }: { mounts: Mounts }) {
  const { pages, onDrawn } = useStore(mounts)
  const place = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => onDrawn?.(place.current!), [onDrawn])
  return (
    <div
      ref={place}
      data-curl-mounts=""
      inert
      aria-hidden
      style={{ position: 'fixed', inset: 0, zIndex: -1, contain: 'strict', opacity: 0 }}
    >
      {pages.map(({ key, position: { kind, day, week, front, slot = 0 } }) => (
        <div key={key} data-raster-key={key}>
          <PageFace kind={kind} day={day} week={week} front={front} slot={slot} interactive={false} tabs />
        </div>
      ))}
    </div>
  )
}

const MOUNT_MS = 1500

function rasterHost(beside: HTMLElement, mounts: Mounts): RasterHost {
  return {
    element(position) {
      const live = beside.parentElement?.querySelector<HTMLElement>(':scope > [data-page] [data-page-kind]')
      return live?.dataset.pagePos === positionKey(position) ? live : null
    },
    mount: (pages) =>
      new Promise((answer) => {
        const giveUp = setTimeout(() => answer(new Map()), MOUNT_MS)
        const found = (place: HTMLElement) =>
          [...place.querySelectorAll<HTMLElement>('[data-raster-key]')].flatMap((box) => {
            const page = box.querySelector<HTMLElement>('[data-page-kind]')
            return page ? [[box.dataset.rasterKey!, page] as const] : []
          })
        // One frame more, for what a page paints after it is laid out.
        const onDrawn = (place: HTMLElement) =>
          void requestAnimationFrame(() => {
            clearTimeout(giveUp)
            answer(new Map(found(place)))
          })
        mounts.setState({ pages, onDrawn }, true)
      }),
    unmount: () => mounts.setState({ pages: [] }, true),
  }
}

/** Zoomed in this far, more than two device pixels for each of the screen are not seen in a turn. */
const CLOSE_ZOOM = 0.42
/** Every GPU takes a picture of this length. */
const LONGEST_PICTURE = 4096

function measurePage(box: HTMLElement, kind: PageKind, rect: Rect): MeasuredPage | null {
  const shown = box.getBoundingClientRect()
  if (!(shown.width > 0 && rect.width > 0)) return null
  const zoom = shown.width / rect.width
  const close = shown.width / PAGE_DESIGN_SIZE[kind].width > CLOSE_ZOOM
  const ratio = close ? Math.min(2, devicePixelRatio) : devicePixelRatio
  const scale = Math.min(zoom * ratio, LONGEST_PICTURE / Math.max(rect.width, rect.height))
  const seen = (start: number, room: number, size: number) => {
    const from = clamp(Math.floor((-start / zoom) * scale) / scale, 0, size)
    return [from, clamp((room + 1 - start) / zoom, 0, size) - from] as const
  }
  const [x, width] = seen(shown.x, innerWidth, rect.width)
  const [y, height] = seen(shown.y, innerHeight, rect.height)
  return { rect, scale, visible: width > 0 && height > 0 ? { x, y, width, height } : { ...rect, x: 0, y: 0 } }
}

/** The rings lie over the curl's canvas, so they are cut away where the lifted paper is above them. */
function hideRingsUnder(region: HeldRegion, rings: HTMLElement | null, page: Rect): void {
  if (!rings) return
  const [left = 0, top = 0] = [rings.style.left, rings.style.top].map((px) => Number.parseFloat(px) || 0)
  rings.style.clipPath = region.clipOut({ x: left - page.x, y: top - page.y })
  // On a layer of their own only the mask is drawn anew at each frame.
  rings.style.willChange = region.isEmpty ? '' : 'transform'
}
