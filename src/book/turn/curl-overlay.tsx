// The canvas over the open page on which its curl is drawn, and the hidden one in which pages are pictured.

import { useLayoutEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { PageKind } from '../../core/records/types.ts'
import { usePagePlace } from '../../paper/frame/page-frame.tsx'
import { usePixelRatio } from '../../paper/frame/rings.tsx'
import { CaptureCanvas } from '../snapshots/capture-canvas.tsx'
import { PaperCurl } from './paper-curl.ts'

export function CapturePaperCurl({ kind }: { kind: PageKind }) {
  const place = useRef<HTMLDivElement>(null)
  const [made] = useState(() => createStore<{ curl: PaperCurl | null }>(() => ({ curl: null })))
  const curl = useStore(made, (state) => state.curl)
  const { x, y, width, height } = usePagePlace(kind)
  const ratio = usePixelRatio()

  useLayoutEffect(() => {
    // A canvas that has given its GPU back cannot get it again.
    const canvas = document.createElement('canvas')
    canvas.style.cssText = 'display: block; width: 100%; height: 100%; visibility: hidden'
    const created = PaperCurl.create(canvas)
    if (created) place.current?.append(canvas)
    made.setState({ curl: created })
    return () => {
      created?.dispose()
      canvas.remove()
    }
  }, [made])
  useLayoutEffect(() => curl?.setKind(kind), [curl, kind])
  useLayoutEffect(() => curl?.layout({ x, y, width, height }, ratio), [curl, x, y, width, height, ratio])

  return (
    <>
      <div
        ref={place}
        data-curl-overlay=""
        style={{ position: 'fixed', left: x, top: y, width, height, zIndex: 4, pointerEvents: 'none' }}
      />
      {curl && <CaptureCanvas snapshots={curl.snapshots} />}
    </>
  )
}
