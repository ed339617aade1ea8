// A sticker as a picture of its own, or as a piece of another one.
import { type CSSProperties, memo, type SVGAttributes } from 'react'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { useStickerDrawing } from './kept-drawings.ts'
import { useDrawnArt } from './pack-look-svg.tsx'

interface StickerProps {
  /** The sticker's reference. */
  k: string | null
  /** Its size in percent. */
  s?: number
  scale: number
  /** Six upper-case hexadecimal digits without "#". */
  accent?: string | null
}

/** Centred on the origin. Some stickers are wider than the usual 180, so the picture around it must not clip. */
export const StickerArtInner = memo(function StickerArtInner({
  k,
  s = 100,
  scale,
  r = 0,
  accent = null,
  ...handling
}: StickerProps & { r?: number } & Pick<SVGAttributes<SVGGElement>, 'onPointerDown' | 'style'>) {
  const { known, name, w, h, ops, image, label } = useStickerDrawing(k, accent)
  return (
    <g ref={useDrawnArt(ops)} transform={`${r === 0 ? '' : `rotate(${r}) `}scale(${(s / 100) * scale})`} {...handling}>
      {!known && <title>{name}</title>}
      {image && <image href={image} x={-w / 2} y={-h / 2} width={w} height={h} />}
      {label && (
        <text
          x={label.x}
          y={label.y}
          fill={`#${label.color}`}
          textAnchor="middle"
          dominantBaseline="central"
          style={{ font: `${label.weight} ${label.size}px ${FONT_STACKS.ui}`, letterSpacing: 0 }}
        >
          {label.s}
        </text>
      )}
    </g>
  )
})

export const StickerArt = memo(function StickerArt({
  r = 0,
  style,
  className,
  ...sticker
}: StickerProps & { r?: number; style?: CSSProperties; className?: string }) {
  const drawing = useStickerDrawing(sticker.k, sticker.accent ?? null)
  const unit = ((sticker.s ?? 100) / 100) * sticker.scale
  const [w, h] = [drawing.w * unit, drawing.h * unit]
  return (
    <svg
      className={className}
      width={w}
      height={h}
      viewBox={`${-w / 2} ${-h / 2} ${w} ${h}`}
      style={{ overflow: 'visible', transform: r === 0 ? undefined : `rotate(${r}deg)`, ...style }}
      data-pack-sticker={drawing.known ? sticker.k : 'missing'}
      aria-hidden
    >
      <StickerArtInner {...sticker} />
    </svg>
  )
})
