// The painted desk under the paper of a touch form, and its light over both.
import { type RefObject, useEffect, useInsertionEffect, useLayoutEffect, useRef } from 'react'
import type { DeskLayout } from '../../core/desk/layout.ts'
import { deskThemeCss } from '../../core/desk/theme-css.ts'
import { setDeskLayout, watchDeskBackdrop } from './backdrop.ts'
import { useDeskSceneState } from './scene-store.ts'
import './desk-scene.css'

export function DeskSceneHost({ layout }: { readonly layout: DeskLayout }) {
  useInsertionEffect(installThemeRules, [])
  useLayoutEffect(watchDeskBackdrop, [])
  useLayoutEffect(() => setDeskLayout(layout), [layout])
  const host = useRef<HTMLDivElement>(null)
  useDeskSceneCanvas(host, 'canvas')
  return <div ref={host} className="qm-desk-scene" aria-hidden />
}

interface DeskLightLayerProps {
  readonly form: 'phone' | 'tablet'
  /** Keeps the element under the transform of the paper; the answer lets it go. */
  readonly follow?: (element: HTMLElement) => () => void
}

export function DeskLightLayer({ form, follow }: DeskLightLayerProps) {
  const host = useRef<HTMLDivElement>(null)
  const lit = useDeskSceneCanvas(host, 'paper')
  const width = useDeskSceneState((desk) => desk.width)
  const height = useDeskSceneState((desk) => desk.height)
  useEffect(() => follow?.(host.current!), [follow])
  return (
    <div ref={host} className="qm-desk-light" data-form={form} hidden={!lit} style={{ width, height }} aria-hidden />
  )
}

/** Makes that canvas of the desk the host's only child. Answers whether there is one. */
function useDeskSceneCanvas(host: RefObject<HTMLElement | null>, part: 'canvas' | 'paper'): boolean {
  const canvas = useDeskSceneState((desk) => desk[part])
  useLayoutEffect(() => host.current!.replaceChildren(...(canvas ? [canvas] : [])), [host, canvas])
  return canvas !== null
}

function installThemeRules(): () => void {
  const sheet = document.head.appendChild(
    Object.assign(document.createElement('style'), { textContent: deskThemeCss() }),
  )
  return () => sheet.remove()
}
