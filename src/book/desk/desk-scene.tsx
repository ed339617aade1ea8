// The painted desk under the paper of a touch form, and its light over both.
import { type RefObject, useEffect, useInsertionEffect, useLayoutEffect, useRef } from 'react'
import type { DeskLayout } from '../../core/desk/layout.ts'
import { deskThemeCss } from '../../core/desk/theme-css.ts'
import { setDeskLayout, watchDeskBackdrop } from './backdrop.ts'
import { useDeskSceneState } from './scene-store.ts'
import './desk-scene.css'

/** Keeps an element under the transform of the paper; the answer lets it go. */
type Follow = (element: HTMLElement) => () => void

interface DeskSceneHostProps {
  /** The form's class for its plain desk, which shows where nothing is painted. */
  readonly className: string
  readonly layout: DeskLayout
  readonly follow: Follow
}

export function DeskSceneHost({ className, layout, follow }: DeskSceneHostProps) {
  const desk = useRef<HTMLDivElement>(null)
  const host = useRef<HTMLDivElement>(null)
  useInsertionEffect(installThemeRules, [])
  useLayoutEffect(watchDeskBackdrop, [])
  useLayoutEffect(() => setDeskLayout(layout), [layout])
  useEffect(() => follow(desk.current!), [follow])
  useDeskSceneCanvas(host, 'canvas')
  return (
    <div ref={desk} className={className} aria-hidden>
      <div ref={host} className="qm-desk-scene" />
    </div>
  )
}

export function DeskLightLayer({ form, follow }: { readonly form: 'phone' | 'tablet'; readonly follow: Follow }) {
  const host = useRef<HTMLDivElement>(null)
  const lit = useDeskSceneCanvas(host, 'veil')
  const width = useDeskSceneState((desk) => desk.width)
  const height = useDeskSceneState((desk) => desk.height)
  useEffect(() => follow(host.current!), [follow])
  return (
    <div ref={host} className="qm-desk-light" data-form={form} hidden={!lit} style={{ width, height }} aria-hidden />
  )
}

/** Makes that canvas of the desk the host's only child. Answers whether there is one. */
function useDeskSceneCanvas(host: RefObject<HTMLElement | null>, part: 'canvas' | 'veil'): boolean {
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
