// A strip of the painted desk, repeated under a bar so that the paper slides away beneath it.
import { useLayoutEffect, useRef } from 'react'
import { useDeskSceneState } from './scene-store.ts'

interface DeskStripProps {
  readonly y: number
  readonly height: number
  /** The background of the plain strip that it stands in for. */
  readonly mask?: string
}

export function DeskStripCanvas({ y, height, mask }: DeskStripProps) {
  const strip = useRef<HTMLCanvasElement>(null)
  const desk = useDeskSceneState(({ canvas }) => canvas)
  const width = useDeskSceneState((scene) => scene.width)
  useLayoutEffect(() => {
    const canvas = strip.current
    if (!canvas || !desk?.width) return
    const ratio = desk.width / width
    const top = Math.max(0, Math.round(y * ratio))
    canvas.width = desk.width
    canvas.height = Math.max(1, Math.min(Math.round(height * ratio), desk.height - top))
    canvas.getContext('2d')?.drawImage(desk, 0, -top)
  }, [desk, width, y, height])
  if (!desk || !(height > 0)) return null
  const style = { display: 'block', width, height, maskImage: mask && flattenDeskColourMix(mask) }
  return <canvas ref={strip} className="qm-desk-strip" aria-hidden style={style} />
}

/** A background in the desk's colour as a mask of the same strength. */
export const flattenDeskColourMix = (background: string): string =>
  background
    .replace(
      /color-mix\(in srgb, var\(--qm-desk\) ([\d.]+)%, transparent\)/g,
      (_, share) => `rgba(0, 0, 0, ${share / 100})`,
    )
    .replaceAll('var(--qm-desk)', '#000')
